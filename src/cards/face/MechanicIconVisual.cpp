/*
 * Drives a single icon: Show switches on the mesh of the wanted shape and gives it the texture,
 * and the triggers play its directors. Initialize has to come first, because IsPlayingFx and Clear
 * work on the directors that it collects. Effects that stay are loaded by a coroutine the first
 * time they are asked for. Clear stops all of this and leaves the object inactive until the next
 * Show.
 */
#include "cards/face/MechanicIconVisual.h"

#include "assets/HeldLoad.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Lists.h"
#include "cards/effects/MasterMaterialUtils.h"
#include "engine/CoroutineHandler.h"
#include "engine/SceneObject.h"
#include "engine/content/ObjectTemplate.h"

DESCRIBE(MechanicIconMeshShape, Type, ShapeObject, ShapeRenderer, IconFlash);
DESCRIBE(MechanicIconVisual, _playableDirector, _shapes);

void MechanicIconVisual::Initialize() {
    _allPlayableDirectors = Object().GetComponentsInChildren<Director>(Inactive::Include);
    _fxSfxHelper = AudioPlaybackManager::LoadPlayableDirectorsAudio(_allPlayableDirectors);
}

void MechanicIconVisual::Destroyed() {
    if (_fxSfxHelper)
        _fxSfxHelper->Unload();
}

void MechanicIconVisual::Show(CardMechanicTypeShape shape, const Asset<Texture>& texture,
                              UIGameMechanicTypes mechanic) {
    _type = shape;
    MechanicType = mechanic;
    Object().SetActive(true);
    for (const MechanicIconMeshShape& each : _shapes) {
        if (each.ShapeObject)
            each.ShapeObject->SetActive(each.Type == shape);
        if (each.Type != shape || !each.ShapeRenderer)
            continue;
        // Without a texture the mesh is not drawn, though its object stays active.
        each.ShapeRenderer->SetEnabled(texture != nullptr);
        MasterMaterialUtils::SetMaterialTexture(each.ShapeRenderer, "_Diffuse", texture);
    }
}

void MechanicIconVisual::Clear() {
    // The load goes first, because it uses _persistentFx whenever it resumes.
    _persistentFxRoutine.Stop();
    SceneObject::Destroy(_persistentFx);
    // A flash that is cut off would keep its last pose.
    for (const Ref<Director>& director : _allPlayableDirectors) {
        if (!director->IsPlaying())
            continue;
        director->Stop();
        director->Evaluate();
    }
    Object().SetActive(false);
}

void MechanicIconVisual::SetPersistentFxEnabled(const CardMechanicKeywordStyle* style, bool enabled) {
    if (!style || style->PersistentFx.empty())
        return;
    // The holder exists before its effects have loaded, so it can be switched at once and the
    // copies simply arrive beneath it. Loading starts even when `enabled` is false.
    if (!_persistentFx) {
        _persistentFx = SceneObject::Make("PersistentFx", &Object());
        _persistentFxRoutine = CoroutineHandler::Start(LoadPersistentFx(style->PersistentFx));
    }
    _persistentFx->SetActive(enabled);
}

// Takes the paths by value, since the coroutine outlives the call that started it. A path that
// yields no template is passed over.
Routine MechanicIconVisual::LoadPersistentFx(std::vector<ListString> paths) {
    for (const ListString& path : paths) {
        HeldLoad load(AssetCatalog::Instance()->LoadAssetFromPathAsync<ObjectTemplate>(path.Value));
        if (!load.Operation)
            continue;
        co_await load.Operation;
        if (auto effect = load.Operation->GetAsset<ObjectTemplate>())
            SceneObject::Copy(effect, _persistentFx.Get());
    }
    // Done once after the last copy, so that it reaches all the effects.
    _persistentFx->SetLayerOfTree(Object().Layer());
}

bool MechanicIconVisual::IsPlayingFx() const {
    return std::ranges::any_of(_allPlayableDirectors, &Director::IsPlaying);
}

void MechanicIconVisual::TriggerMechanicIcon() {
    // An entry of the right shape but without a flash is skipped; if none is left, nothing plays.
    if (auto shape = Lists::FindIf(_shapes, [&](const auto& each) { return each.Type == _type && each.IconFlash; }))
        shape->IconFlash->Play();
}

void MechanicIconVisual::TriggerPowerOfFiveFx() {
    if (_playableDirector)
        _playableDirector->Play();
}
