/*
 * Starts the loads of all card, status and glow templates named in the shared graphics, holds them
 * by card type and kind, and copies them into scene objects on request. Initialize must have run
 * to its end before the making methods can count on a template; until then they answer null or a
 * shorter list. The held loads are the shared state: Initialize fills them, the making methods
 * read them and Flush drops them.
 */
#include "cards/effects/FXFactory.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "base/Text.h"
#include "cards/effects/CardEffects.h"
#include "config/GameManager.h"
#include "engine/content/ObjectTemplate.h"

DESCRIBE(FXFactory, prophecyVisuals);

static AssetCatalog::LoadOperation BeginLoad(const std::string& path) {
    return AssetCatalog::Instance()->LoadAssetFromPathAsync<ObjectTemplate>(path);
}

static bool IsUnderWay(const HeldLoad& load) {
    return load.Operation && !load.Operation->IsDone();
}

static Asset<ObjectTemplate> TemplateOf(const HeldLoad& load) {
    return load.Operation ? load.Operation->GetAsset<ObjectTemplate>() : nullptr;
}

static Ref<SceneObject> CopyIfLoaded(const Asset<ObjectTemplate>& original, SceneObject* parent) {
    return original ? SceneObject::Copy(original, parent) : nullptr;
}

// What decorates a card is also named as its template.
static Ref<SceneObject> CopyWithNameIfLoaded(const Asset<ObjectTemplate>& original, SceneObject& parent) {
    Ref<SceneObject> copy = CopyIfLoaded(original, &parent);
    if (copy)
        copy->SetName(original->Root().Name());
    return copy;
}

void FXFactory::OnRegistration() {
    Object().KeepOverSceneChanges();
}

// Templates must not outlive the engine.
void FXFactory::Destroyed() {
    // As long as another factory is registered as the instance, the destruction of this one leaves
    // the templates alone.
    if (!Instance())
        CardEffects::Get().ForgetTemplates();
}

Routine FXFactory::Initialize() {
    const auto& config = GameManager::Instance().Config;
    // Ends without loading anything while the catalog or the configuration is not ready. The lists
    // stay as they are, so a later call can still fill them.
    if (!AssetCatalog::IsReady() || !config || !config->CardSharedGraphics)
        co_return;
    const CardSharedGraphics& graphics = *config->CardSharedGraphics;
    // Filled lists are not loaded again, so a repeated call just waits for what is under way.
    // After a Flush both are loaded anew.
    if (_fxAssetList.empty()) {
        for (const CardVisualElementAssets& assets : graphics.CardVisualElementAssets) {
            for (const CardStatusFxAsset& status : assets.StatusFxAssets)
                LoadFxAssets(assets.CardType, status.Type, status.Assets);
            for (const CardMouseOverFxAsset& glow : assets.MouseOverFxAssets)
                LoadFxAssets(assets.CardType, glow.Type, glow.Assets);
        }
    }
    if (_cardPrefabList.empty())
        LoadCardPrefabs(graphics.CardPrefabAssets);
    co_await WaitUntil([this] { return !IsLoading(); });
}

void FXFactory::LoadFxAssets(CardPrefabType type, FxKind kind, const std::vector<ListString>& paths) {
    for (const ListString& path : paths) {
        if (!path.Value.empty())
            AddLoadingFxAsset(type, kind, BeginLoad(path.Value));
    }
}

void FXFactory::AddLoadingFxAsset(CardPrefabType type, FxKind kind, AssetCatalog::LoadOperation load) {
    // Several templates may share a type and kind; each is added to the list, and each gives an
    // object of its own later.
    _fxAssetList[{type, kind}].emplace_back(std::move(load));
}

const std::list<HeldLoad>& FXFactory::FindFxAssets(CardPrefabType type, FxKind kind) const {
    // A shared empty list, so that a reference can be returned for unknown keys without adding
    // them to the map.
    static const std::list<HeldLoad> none;
    auto found = _fxAssetList.find({type, kind});
    return found == _fxAssetList.end() ? none : found->second;
}

void FXFactory::LoadCardPrefabs(const std::vector<CardPrefabAsset>& cards) {
    for (const CardPrefabAsset& card : cards) {
        if (card.Asset.empty())
            continue;
        // Tested before the insertion, because BeginLoad is an argument and would start a load
        // even if the type were already taken.
        if (_cardPrefabList.contains(card.Type))
            Log::Error(Format("Cards of the type {0} have two templates. The first one counts.", card.Type));
        else
            _cardPrefabList.try_emplace(card.Type, BeginLoad(card.Asset));
    }
}

bool FXFactory::IsLoading() const {
    // A load without an operation counts as finished, so it cannot hold up Initialize.
    return std::ranges::any_of(_cardPrefabList, [](const auto& card) { return IsUnderWay(card.second); }) ||
           std::ranges::any_of(_fxAssetList, [](const auto& fx) { return std::ranges::any_of(fx.second, IsUnderWay); });
}

void FXFactory::Flush() {
    _fxAssetList.clear();
    _cardPrefabList.clear();
}

Asset<ObjectTemplate> FXFactory::FindCardPrefabAsset(CardPrefabType type) const {
    auto found = _cardPrefabList.find(type);
    return found == _cardPrefabList.end() ? nullptr : TemplateOf(found->second);
}

Ref<SceneObject> FXFactory::GetCardInstance(CardPrefabType type, SceneObject* parent) const {
    return CopyIfLoaded(FindCardPrefabAsset(type), parent);
}

Ref<SceneObject> FXFactory::CreateProphecyVisuals(SceneObject& parent) const {
    return CopyWithNameIfLoaded(prophecyVisuals, parent);
}

std::vector<Ref<SceneObject>> FXFactory::CreateStatusEffectInstances(CardPrefabType type, CardVisualStatusType status,
                                                                     SceneObject& parent) const {
    return Instantiate(type, status, parent);
}

std::vector<Ref<SceneObject>> FXFactory::GetCardGlow(CardPrefabType type, CardVisualGlowType glow,
                                                     SceneObject& parent) const {
    auto glows = Instantiate(type, glow, parent);
    // Cuts the card type in square brackets out of the name taken from the template, so that the
    // glow's name does not depend on the type.
    for (const auto& object : glows)
        object->SetName(Text::Replace(object->Name(), Format("[{0}]", type), ""));
    return glows;
}

std::vector<Ref<SceneObject>> FXFactory::Instantiate(CardPrefabType type, FxKind kind, SceneObject& parent) const {
    std::vector<Ref<SceneObject>> objects;
    // Templates that have not arrived are left out, so the result can be shorter than the list of
    // loads and may be empty.
    for (const HeldLoad& load : FindFxAssets(type, kind)) {
        if (auto object = CopyWithNameIfLoaded(TemplateOf(load), parent)) {
            // Cameras pick what they draw by layer, so the whole copy has to move to the parent's
            // layer to be seen along with it.
            object->SetLayerOfTree(parent.Layer());
            objects.push_back(object);
        }
    }
    return objects;
}
