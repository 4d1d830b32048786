#include "match/board/mat/BoardStateLanevisuals.h"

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
class LookLoad {
public:
    explicit LookLoad(const std::string& path)
        : _held(path.empty() ? nullptr : AssetCatalog::Instance()->LoadAssetFromPathAsync<T>(path)) {}

    bool IsDone() const { return !_held.Operation || _held.Operation->IsDone(); }
    Asset<T> Get() const { return _held.Operation ? _held.Operation->template GetAsset<T>() : nullptr; }

private:
    HeldLoad _held;
};

}  // namespace

void BoardStateLanevisuals::SetData(CardLaneType type, CardLaneType extraType, ClientGameZonePosition position,
                                    WeatherStart weather) {
    if (_looks[0].Type == type && _looks[1].Type == extraType)
        return;
    _looks[0].Type = type;
    _looks[1].Type = extraType;
    _changing.Stop();
    _changing = StartRoutine(Change(position, weather));
}

Vector3 BoardStateLanevisuals::GetLaneIconPosition(IconPositionType icon) const {
    return _typeIcons[static_cast<size_t>(icon)]->Transform().Position();
}

void BoardStateLanevisuals::ShowRefusal() {
    for (const Ref<SceneObject>& icon : _typeIcons) {
        if (icon->IsActive())
            icon->GetComponent<ClipPlayer>()->Play("Refuse");
    }
}

void BoardStateLanevisuals::PlayCardPlaceFx() {
    StartRoutine(PlayCardPlaceFxWhenLoaded());
}

void BoardStateLanevisuals::PlayPersistentFxEnter(IconPositionType icon) {
    StartRoutine(EnterWhenLoaded(static_cast<size_t>(icon)));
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
    signs.SetPosition({std::copysign(FrameX, Transform().Position().x), place.y, place.z});
    signs.SetLocalRotation(Quaternion::Identity);
    for (const Ref<SceneObject>& icon : _typeIcons) {
        icon->Transform().SetLocalRotation(Quaternion::Identity);
        icon->Transform().SetLocalScale(Vector3::One * Small);
    }
}

// ---- Changing ----

Routine BoardStateLanevisuals::Change(ClientGameZonePosition position, WeatherStart weather) {
    if (!_looks[0].Loading.IsRunning() && !_looks[1].Loading.IsRunning())
        co_await ExitPersistentFx();
    ClearData();
    UpdateLaneIconPositions();
    const Ptr<BoardVisuals>& visuals = GameManager::Instance().Config->BoardVisuals;
    for (size_t i = 0; i < _looks.size(); i++) {
        const BoardLaneTypeVisual* visual = visuals->FindLaneTypeVisual(_looks[i].Type);
        if (!visual || _looks[i].Type == CardLaneType::None)
            continue;
        _looks[i].Loading = StartRoutine(LoadLook(*visual, position, i));
        if (weather == WeatherStart::AtOnce)
            StartRoutine(EnterWhenLoaded(i));
    }
}

Routine BoardStateLanevisuals::ExitPersistentFx() {
    for (Look& look : _looks) {
        while (look.PersistentFx && look.PersistentFx->IsLoading())
            co_await NextFrame();
        if (look.PersistentFx)
            look.PersistentFx->Play(FxState::Exit);
    }
    for (Look& look : _looks) {
        while (look.PersistentFx) {
            co_await NextFrame();
            if (look.PersistentFx && look.PersistentFx->IsAnimatorStateComplete(FxState::Exit))
                break;
        }
    }
}

void BoardStateLanevisuals::ClearData() {
    for (size_t i = 0; i < _looks.size(); i++) {
        _looks[i].Loading.Stop();
        _typeIcons[i]->SetActive(false);
        if (_looks[i].PlayFx)
            SceneObject::Destroy(&_looks[i].PlayFx->Object());
        if (auto sounds = std::exchange(_looks[i].PlayFxSounds, nullptr))
            sounds->Unload();
        if (_looks[i].PersistentFx)
            SceneObject::Destroy(&_looks[i].PersistentFx->Object());
    }
}

void BoardStateLanevisuals::UpdateLaneIconPositions() {
    float offset = _looks[1].Type == CardLaneType::None ? 0 : IconYOffset;
    _typeIcons[0]->Transform().SetLocalPosition({0, -offset, 0});
    _typeIcons[1]->Transform().SetLocalPosition({0, offset, 0});
}

Routine BoardStateLanevisuals::LoadLook(BoardLaneTypeVisual visual, ClientGameZonePosition position, size_t index) {
    LookLoad<Material> sign(visual.AssetReference);
    LookLoad<ObjectTemplate> playFx(visual.PlayCardFxAsset);
    LookLoad<ObjectTemplate> weather(visual.GetPersisteFxAssetPath(position));
    while (!sign.IsDone() || !playFx.IsDone() || !weather.IsDone())
        co_await NextFrame();

    Look& look = _looks[index];
    if (sign.Get()) {
        _typeRenderers[index]->SetSharedMaterial(sign.Get());
        _typeIcons[index]->SetActive(true);
    }
    if (playFx.Get()) {
        // Its particles start whenever the effect is activated, so it waits inactive.
        Ref<SceneObject> effect = SceneObject::Copy(playFx.Get(), &_typeRenderers[index]->Object());
        effect->SetActive(false);
        look.PlayFx = effect->GetComponent<Director>();
        look.PlayFxSounds = AudioPlaybackManager::LoadPlayableDirectorsAudio({look.PlayFx});
    }
    if (weather.Get())
        look.PersistentFx =
            SceneObject::Copy(weather.Get(), _weatherHolder.Get())->GetComponent<PlayableDirectorStateMachine>();
    if (look.PersistentFx)
        look.PersistentFx->Initialize();
    while (look.PlayFxSounds && !look.PlayFxSounds->AreSoundsReady())
        co_await NextFrame();
}

// ---- Playing ----

Routine BoardStateLanevisuals::WaitUntilLoaded() {
    do
        co_await NextFrame();
    while (_changing.IsRunning() || _looks[0].Loading.IsRunning() || _looks[1].Loading.IsRunning());
}

Routine BoardStateLanevisuals::PlayCardPlaceFxWhenLoaded() {
    co_await WaitUntilLoaded();
    for (const Look& look : _looks) {
        if (!look.PlayFx)
            continue;
        // A card that lands also sets off its lane's rule, often a few frames later: one flash and one sound for both.
        constexpr float SameMoment = 0.3f;
        if (look.PlayFx->IsPlaying() && look.PlayFx->Time() < SameMoment)
            continue;
        look.PlayFx->Object().SetActive(false);
        look.PlayFx->Object().SetActive(true);
        if (look.PlayFx->IsActiveAndEnabled())
            look.PlayFx->Play();
    }
}

Routine BoardStateLanevisuals::EnterWhenLoaded(size_t index) {
    co_await WaitUntilLoaded();
    if (_looks[index].PersistentFx)
        _looks[index].PersistentFx->Play(FxState::Enter);
}
