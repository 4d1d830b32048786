/*
 * Dresses one lane with up to two looks, each made of a sign, an effect for placed cards and a
 * weather. A new pair of types starts one routine that lets the old weather leave, clears both
 * looks, and then starts separate loads for each new one. Requests to play an effect become
 * routines of their own, which poll the handles of the change and of the loads until these have
 * ended. Index 0 or 1 means the same look in the looks, the signs and their renderers, so the
 * three arrays must stay in step.
 */
#include "match/board/mat/BoardStateLanevisuals.h"

#include <algorithm>

#include "assets/HeldLoad.h"
#include "audio/AudioPlaybackManager.h"
#include "audio/TimelineAudioAssetReceiptHelper.h"
#include "audio/timeline/PlayableDirectorStateMachine.h"
#include "config/GameManager.h"
#include "config/looks/BoardVisuals.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/Director.h"
#include "ui/PlatformUtils.h"

DESCRIBE(BoardStateLanevisuals, IconYOffset, _typeIcons, _typeRenderers, _weatherHolder);

namespace {

using FxState = PlayableDirectorStateMachine::PlayableDirectorStateType;

template <class T>
AssetCatalog::LoadOperation BeginLoad(const std::string& path) {
    // An empty path gives no operation, which `ResultOf` turns into no asset, so that the loaders
    // below end quietly for a look that lacks this part.
    return path.empty() ? nullptr : AssetCatalog::Instance()->LoadAssetFromPathAsync<T>(path);
}

template <class T>
Asset<T> ResultOf(const HeldLoad& load) {
    return load.Operation ? load.Operation->GetAsset<T>() : nullptr;
}

}  // namespace

void BoardStateLanevisuals::SetData(CardLaneType type, CardLaneType extraType, ClientGameZonePosition position,
                                    WeatherStart weather) {
    // Only the types are compared. A call with the same pair but another position or weather start
    // changes nothing, while the same two types in swapped order count as a change.
    if (_looks[0].Type == type && _looks[1].Type == extraType)
        return;
    _looks[0].Type = type;
    _looks[1].Type = extraType;
    // A change still under way is dropped, so that two routines never clear and fill the looks at
    // once. The new one begins again with whatever weather still stands.
    _changing.Stop();
    _changing = StartRoutine(Change(position, weather));
}

Vector3 BoardStateLanevisuals::GetLaneIconPosition(IconPositionType icon) const {
    // The enum value is the array index, so it must be 0 or 1.
    return _typeIcons[static_cast<size_t>(icon)]->Transform().Position();
}

void BoardStateLanevisuals::ShowRefusal() {
    for (const Ref<SceneObject>& icon : _typeIcons) {
        if (icon->IsActive())
            icon->GetComponent<ClipPlayer>()->Play("Refuse");
    }
}

void BoardStateLanevisuals::PlayCardPlaceFx() {
    // The handle is not kept, so `ClearData` does not stop this routine. If the types change
    // meanwhile, it waits on and plays the effects of the new looks.
    StartRoutine(PlayCardPlaceFxWhenLoaded());
}

void BoardStateLanevisuals::PlayPersistentFxEnter(IconPositionType icon) {
    const auto index = static_cast<size_t>(icon);
    // The handle is kept so that `ClearData` can stop an entry that belongs to a look being
    // cleared.
    _looks[index].Entering = StartRoutine(EnterWhenLoaded(index));
}

void BoardStateLanevisuals::Created() {
    _areSignsInFrame = PlatformUtils::IsMobileLayout();
}

// On phones the cards need the whole field, so the signs are set into its frame, one above the other.
void BoardStateLanevisuals::LateFrame() {
    if (!_areSignsInFrame)
        return;
    constexpr float FrameX = 18.95f, Small = 0.82f;
    ::Transform& signs = _typeIcons[0]->Parent()->Transform();
    const Vector3 place = signs.Position();
    // Only x is replaced, with the sign of the lane's own x: a lane at -6 puts its signs at
    // -18.95, one at 6 at 18.95. The parent is moved, so the offsets from
    // `UpdateLaneIconPositions` still hold the signs apart.
    signs.SetPosition({std::copysign(FrameX, Transform().Position().x), place.y, place.z});
    signs.SetLocalRotation(Quaternion::Identity);
    for (const Ref<SceneObject>& icon : _typeIcons) {
        icon->Transform().SetLocalRotation(Quaternion::Identity);
        icon->Transform().SetLocalScale(Vector3::One * Small);
    }
}

// ---- Changing ----

Routine BoardStateLanevisuals::Change(ClientGameZonePosition position, WeatherStart weather) {
    // While either weather is still loading there is no exit to wait for: `ClearData` stops the
    // load and removes what is there at once.
    if (!IsAnyRunning(&Look::LoadingPersistentFx))
        co_await ExitPersistentFx();
    ClearData();
    UpdateLaneIconPositions();
    const Ptr<BoardVisuals>& visuals = GameManager::Instance().Config->BoardVisuals;
    for (size_t i = 0; i < _looks.size(); i++) {
        const BoardLaneTypeVisual* visual = visuals->FindLaneTypeVisual(_looks[i].Type);
        // A lane without a type shows nothing, even if the configuration has a visual for `None`.
        if (!visual || _looks[i].Type == CardLaneType::None)
            continue;
        _looks[i].LoadingIcon = StartRoutine(LoadIcon(visual->AssetReference, i));
        _looks[i].LoadingPlayFx = StartRoutine(LoadPlayFx(visual->PlayCardFxAsset, i));
        _looks[i].LoadingPersistentFx = StartRoutine(LoadPersistentFx(visual->GetPersisteFxAssetPath(position), i));
        // Otherwise the weather is loaded but stays unplayed until `PlayPersistentFxEnter` asks
        // for it.
        if (weather == WeatherStart::AtOnce)
            _looks[i].Entering = StartRoutine(EnterWhenLoaded(i));
    }
}

Routine BoardStateLanevisuals::ExitPersistentFx() {
    // Two passes, so that the exits overlap: the first starts them all, the second waits for each
    // to finish. With a single pass the second weather would stay until the first had gone.
    for (Look& look : _looks) {
        while (look.PersistentFx && look.PersistentFx->IsLoading())
            co_await NextFrame();
        if (look.PersistentFx)
            look.PersistentFx->Play(FxState::Exit);
    }
    for (Look& look : _looks) {
        while (look.PersistentFx) {
            co_await NextFrame();
            // The effect is asked for again because it may have been destroyed during the frame.
            // The loop condition then ends the wait.
            if (look.PersistentFx && look.PersistentFx->IsAnimatorStateComplete(FxState::Exit))
                break;
        }
    }
}

void BoardStateLanevisuals::ClearData() {
    for (size_t i = 0; i < _looks.size(); i++) {
        Look& look = _looks[i];
        // The routines stop before anything is removed, as a loader that went on could still fill
        // the look with parts of the old type.
        for (RoutineHandle* routine :
             {&look.LoadingIcon, &look.LoadingPlayFx, &look.LoadingPersistentFx, &look.Entering})
            routine->Stop();
        _typeIcons[i]->SetActive(false);
        if (look.PlayFx)
            SceneObject::Destroy(&look.PlayFx->Object());
        // The pointer is emptied along with the unloading, so clearing twice unloads the sounds
        // once.
        if (auto sounds = std::exchange(look.PlayFxSounds, nullptr))
            sounds->Unload();
        if (look.PersistentFx)
            SceneObject::Destroy(&look.PersistentFx->Object());
    }
}

void BoardStateLanevisuals::UpdateLaneIconPositions() {
    // A single sign sits in the middle. With two and an offset of 1, the first goes to y -1 and
    // the second to y 1.
    float offset = _looks[1].Type == CardLaneType::None ? 0 : IconYOffset;
    _typeIcons[0]->Transform().SetLocalPosition({0, -offset, 0});
    _typeIcons[1]->Transform().SetLocalPosition({0, offset, 0});
}

Routine BoardStateLanevisuals::LoadIcon(std::string path, size_t index) {
    HeldLoad load(BeginLoad<Material>(path));
    co_await load.Operation;
    Asset<Material> sign = ResultOf<Material>(load);
    if (!sign)
        co_return;
    _typeRenderers[index]->SetSharedMaterial(sign);
    // The sign appears only after its material is set, so the previous type's sign is not seen
    // again. If the load fails it stays hidden.
    _typeIcons[index]->SetActive(true);
}

Routine BoardStateLanevisuals::LoadPlayFx(std::string path, size_t index) {
    HeldLoad load(BeginLoad<ObjectTemplate>(path));
    co_await load.Operation;
    Asset<ObjectTemplate> original = ResultOf<ObjectTemplate>(load);
    if (!original)
        co_return;
    // Its particles start whenever the effect is activated, so it waits inactive.
    Ref<SceneObject> effect = SceneObject::Copy(original, &_typeRenderers[index]->Object());
    effect->SetActive(false);
    _looks[index].PlayFx = effect->GetComponent<Director>();
    _looks[index].PlayFxSounds = AudioPlaybackManager::LoadPlayableDirectorsAudio({_looks[index].PlayFx});
    // The routine keeps running until the sounds are ready, and so `PlayCardPlaceFxWhenLoaded`,
    // which watches its handle, waits for them too.
    while (!_looks[index].PlayFxSounds->AreSoundsReady())
        co_await NextFrame();
}

Routine BoardStateLanevisuals::LoadPersistentFx(std::string path, size_t index) {
    HeldLoad load(BeginLoad<ObjectTemplate>(path));
    co_await load.Operation;
    Asset<ObjectTemplate> original = ResultOf<ObjectTemplate>(load);
    if (!original)
        co_return;
    Ref<SceneObject> effect = SceneObject::Copy(original, _weatherHolder.Get());
    _looks[index].PersistentFx = effect->GetComponent<PlayableDirectorStateMachine>();
    if (_looks[index].PersistentFx)
        _looks[index].PersistentFx->Initialize();
}

// ---- Playing ----

bool BoardStateLanevisuals::IsAnyRunning(RoutineHandle Look::* load) const {
    return std::ranges::any_of(_looks, [load](const Look& look) { return (look.*load).IsRunning(); });
}

Routine BoardStateLanevisuals::WaitUntilLoaded(RoutineHandle Look::* load) {
    // At least one frame passes, even when nothing is loading. `_changing` is checked as well
    // because no load runs yet while the old weather is leaving, and the handles alone would end
    // the wait too early.
    do
        co_await NextFrame();
    while (_changing.IsRunning() || IsAnyRunning(load));
}

Routine BoardStateLanevisuals::PlayCardPlaceFxWhenLoaded() {
    co_await WaitUntilLoaded(&Look::LoadingPlayFx);
    for (const Look& look : _looks) {
        if (!look.PlayFx)
            continue;
        // Switching off and on restarts the particles when the effect is still active from the
        // card before.
        look.PlayFx->Object().SetActive(false);
        look.PlayFx->Object().SetActive(true);
        // Under an inactive parent the effect stays inactive in spite of the line above, and is
        // then not played.
        if (look.PlayFx->IsActiveAndEnabled())
            look.PlayFx->Play();
    }
}

Routine BoardStateLanevisuals::EnterWhenLoaded(size_t index) {
    co_await WaitUntilLoaded(&Look::LoadingPersistentFx);
    if (_looks[index].PersistentFx)
        _looks[index].PersistentFx->Play(FxState::Enter);
}
