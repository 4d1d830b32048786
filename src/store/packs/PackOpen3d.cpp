/*
 * Makes the cards and pack models for the opening table, and runs the lights and sounds of the
 * place where a pack is dropped. EnsureLoaded() fills Cards with one card for each node, while
 * LoadPack() starts MakePack() for a model that is not there yet; both announce what they made
 * through events, so listeners must be added before the first call. The drop target is fed by
 * SetDragPack() during a drag and closed by OnDragComplete(), which reports whether the pack is to
 * be opened.
 */
#include "store/packs/PackOpen3d.h"

#include "assets/AssetCatalog.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "collection/cards/CardFactory.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/motion/Tween.h"
#include "store/OnTheTable.h"
#include "store/packs/Pack3D.h"
#include "store/packs/PackOpenCardButton.h"
#include "ui/animation/AnimationUtils.h"

DESCRIBE(PackOpen3d, packAttachment, CardNodes);

Routine PackOpen3d::EnsureLoaded() {
    if (!Cards.empty())
        co_return;
    Ref<CardFactory> factory = CardFactory::Instance();
    factory->SetEnabled(true);
    co_await WaitUntil([factory] { return AssetCatalog::IsReady() && factory->IsReady(); });
    for (const Ref<SceneObject>& node : CardNodes) {
        Ref<Card3D> card = factory->CloneCard();
        card->Transform().SetLocalScale(Vector3::One);
        // The button takes the card's local position as its resting place when it is created, so
        // the card is put under its node before the button is added.
        card->Object().SetParent(node.Get(), Placement::KeepLocal);
        card->Object().SetActive(true);
        auto button = card->Object().AddComponent<PackOpenCardButton>();
        // Neighbours sway against each other.
        button->Reverse = Cards.size() % 2 == 1;
        button->IsHangerSource = true;
        AnimationUtils::SetLayerRecursive(card->Object(), "3DUI");
        card->Object().SetActive(false);
        Cards.push_back(card);
        OnCardMade(*card);
    }
}

RoutineHandle PackOpen3d::LoadPack(const std::string& key) {
    // References into a std::map stay valid when other keys are added. After a failed load there
    // is neither a model nor a running routine, so the next call tries again.
    RoutineHandle& load = _loads[key];
    if (!FindPack(key) && !load.IsRunning())
        load = StartRoutine(MakePack(key));
    return load;
}

// The key is taken by value because the routine goes on after LoadPack() has returned.
Routine PackOpen3d::MakePack(std::string key) {
    const std::string& path = PackAssetData::GetPackTemplatePath(key);
    Answer<Ref<SceneObject>> model;
    co_await OnTheTable::Load(path, packAttachment, model);
    Ref<Pack3D> pack = model.Value() ? model.Value()->GetComponent<Pack3D>() : nullptr;
    if (!pack) {
        SceneObject::Destroy(model.Value());
        co_return Log::Error("Invalid Pack Found with path: " + path + " in PackOpen3d.");
    }
    pack->Object().SetActive(false);
    // Stored before the event is raised, so that a listener can already find the model by its key.
    Packs[key] = pack;
    OnPackMade(*pack);
}

// --- The drop target ---

DESCRIBE(PackOpenDropTarget, _renderer, _runeRenderer, _explodeRuneRenderer, _collider);

static constexpr float FadeSeconds = 0.5f;

void PackOpenDropTarget::SetDragPack(const Ref<Pack3D>& pack) {
    SetTargetActive(pack && _collider->WorldBounds().Intersects(pack->BoundsInHand()));
}

void PackOpenDropTarget::OnDragComplete(bool attemptOpen) {
    // Raised before the target is switched off, because switching it off clears the flag that is
    // read here.
    OnPackDrop(attemptOpen && _isTargetActive);
    SetTargetActive(false);
}

void PackOpenDropTarget::SetTargetActive(bool isActive) {
    constexpr const char* HoldSound = "Pack_Open_Hold_Lp";
    // SetDragPack() may come here again and again during a drag. Only a change gets past this
    // line, so the fades and the loop are not restarted each time.
    if (std::exchange(_isTargetActive, isActive) == isActive)
        return;
    if (!isActive) {
        // An invisible light still costs drawing time, so it is switched off after the fade.
        for (const Ref<MeshRenderer>& light : {_renderer, _runeRenderer}) {
            // The lights may be gone when the scene ends while the player carries a pack.
            if (light)
                Tween::MaterialFloat(light->OwnMaterial(), "_alpha", 0,
                                     {.Seconds = FadeSeconds, .OnEnd = [light] { light->SetEnabled(false); }});
        }
        return AudioPlaybackManager::FadeOutEvent(HoldSound);
    }
    OnPackOver();
    _renderer->SetEnabled(true);
    _runeRenderer->SetEnabled(true);
    Tween::MaterialFloat(_renderer->OwnMaterial(), "_alpha", 1, {.Seconds = FadeSeconds});
    Tween::MaterialFloat(_runeRenderer->OwnMaterial(), "_alpha", 1,
                         {.Seconds = FadeSeconds, .OnEnd = Bound(this, &PackOpenDropTarget::StartRunePulse)});
    AudioPlaybackManager::FadeInEvent(HoldSound);
}

void PackOpenDropTarget::StartRunePulse() {
    Tween::MaterialFloat(_runeRenderer->OwnMaterial(), "_alpha", 0.3f,
                         {.From = 1, .Seconds = 2, .Curve = Curve::EaseIn, .GoesBackAndForth = true});
}

// Runs for two fades of half a second: the rune appears with _radialalpha at 1, then
// EndExplodeAnimation() takes _radialalpha down to 0 and switches the object off.
void PackOpenDropTarget::StartExplodeAnimation() {
    _explodeRuneRenderer->Object().SetActive(true);
    Asset<Material> rune = _explodeRuneRenderer->OwnMaterial();
    rune->SetFloat("_radialalpha", 1);
    Tween::MaterialFloat(
        rune, "_alpha", 1,
        {.From = 0, .Seconds = FadeSeconds, .OnEnd = Bound(this, &PackOpenDropTarget::EndExplodeAnimation)});
}

void PackOpenDropTarget::EndExplodeAnimation() {
    Tween::MaterialFloat(
        _explodeRuneRenderer->OwnMaterial(), "_radialalpha", 0,
        {.Seconds = FadeSeconds, .OnEnd = [rune = _explodeRuneRenderer] { rune->Object().SetActive(false); }});
}
