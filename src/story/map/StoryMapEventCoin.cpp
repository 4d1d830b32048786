/*
 * Moves one coin between the map and a dialogue window, with the animator setting the pace and
 * routines doing the steps. A new move starts in BeginMove, which stops the one before and locks
 * the button; EnterMap alone unlocks it, so the lock also tells IsMoving that a coin is under way.
 * The way back from a dialogue is held in _return and the other moves in _move, because several
 * methods must know whether a return is running. The picture loads in a routine of its own, and
 * EnterMap waits for it.
 */
#include "story/map/StoryMapEventCoin.h"

#include "assets/LoadingUtilities.h"
#include "assets/UIResourceManager.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Log.h"
#include "engine/draw/Layers.h"
#include "engine/draw/Material.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Selectable.h"
#include "ui/settings/SettingsManager.h"

namespace {

constexpr const char* AnimStateEnter_ = "StoryCoin_Enter";
constexpr const char* AnimStateEnterIdle_ = "StoryCoin_Enter_Idle";
constexpr const char* AnimStateEnterUIPt2_ = "StoryCoin_Enter_UI_Pt2";
constexpr const char* AnimStateEnterUIIdle_ = "StoryCoin_Enter_UI_Idle";
constexpr const char* AnimStateExit_ = "StoryCoin_Exit";
constexpr const char* AnimStateExitIdle_ = "StoryCoin_Exit_Idle";
constexpr const char* AnimTriggerStartExitMap_ = "StartExitMap";
constexpr const char* AnimTriggerStartEnterUI_ = "StartEnterUI";
constexpr const char* AnimTriggerStartExitUI_ = "StartExitUI";
constexpr const char* AnimTriggerStartFloating_ = "StartFloating";
constexpr const char* AnimTriggerStopFloating_ = "StopFloating";

const AnimatorNeeds mapCoinNeeds("story/MapCoin",
                                 {AnimStateEnter_, AnimStateEnterIdle_, AnimStateEnterUIPt2_, AnimStateEnterUIIdle_,
                                  AnimStateExit_, AnimStateExitIdle_},
                                 {AnimTriggerStartExitMap_, AnimTriggerStartEnterUI_, AnimTriggerStartExitUI_,
                                  AnimTriggerStartFloating_, AnimTriggerStopFloating_});
// Shorter than the list above, because a coin that is only for dialogues turns back before
// EnterMap and ExitMap, which play the entrance and set StartExitMap.
const AnimatorNeeds modalCoinNeeds("story/ModalCoin", {AnimStateEnterUIPt2_, AnimStateEnterUIIdle_, AnimStateExitIdle_},
                                   {AnimTriggerStartEnterUI_, AnimTriggerStartExitUI_, AnimTriggerStartFloating_,
                                    AnimTriggerStopFloating_});

bool UsesTouch() {
    return SettingsManager::Instance()->UseTouchInput();
}

}  // namespace

DESCRIBE(StoryMapEventCoin, _button3d, _coinImage, _incompleteFx, _hoverFx, _puzzleFrame, _steam, _animator,
         _mapCoinAnimatorController, _modalOnlyCoinAnimatorController, _clickSound, _hoverSound,
         _modalToMapSmoothDuration);

void StoryMapEventCoin::Created() {
    // Taken while the coin still hangs at its place on the map side. ComeHome needs it once
    // FlyToModal has moved the coin under the window.
    _3dTransformParent = Object().Parent();
    _button3d->onClick.Add(this, [this] { OnCoinPressed(); });
    _button3d->onGamepadSubmit.Add(this, [this] { OnCoinPressed(); });
    // Entering only raises the event, and the coin does not light up until someone calls
    // ShowCoinHover. Leaving is handled here at once.
    _button3d->onMouseEnter.Add(this, [this] {
        if (!UsesTouch())
            OnCoinPointerEnter();
    });
    _button3d->onMouseExit.Add(this, [this] {
        // The player may have taken up a finger while the mouse still lay here.
        if (!UsesTouch() || _hoverFx->IsActiveSelf())
            ShowCoinAtRest();
    });
    _button3d->onSelectionChange.Add(this, [this](bool isSelected) {
        if (SettingsManager::UseGamepad())
            isSelected ? OnCoinGamepadSelected() : ShowCoinAtRest();
    });
}

void StoryMapEventCoin::Enabled() {
    // Catches up on a picture that was asked for while the coin was inactive.
    TryLoadImage();
    // The coin is in a dialogue that is shown, or shown again after another window: it rests there.
    if (_modalDestinationTransform && Object().Parent() == _modalDestinationTransform)
        _animator->Play(AnimStateEnterUIIdle_);
}

// Leaves the coin in place but locked; StartMapIntroAnimation has to bring it in. The kind of coin
// and its position are set first, since LayOnMap and UpdateCompletedUi read them.
void StoryMapEventCoin::Initialize(const ChapterEvent& chapterEvent, bool isEventComplete, const Vector3& worldPosition,
                                   bool isPuzzle) {
    _isModalOnlyCoin = chapterEvent.IsHiddenFromMap;
    _mapWorldPosition = _isModalOnlyCoin ? Vector3() : worldPosition;
    _animator->SetController(_isModalOnlyCoin ? _modalOnlyCoinAnimatorController : _mapCoinAnimatorController);
    _puzzleFrame->SetActive(isPuzzle);
    _steam->SetActive(isPuzzle);
    // Must come before UpdateImage, as TryLoadImage starts nothing on an inactive coin.
    Object().SetActive(true);
    BeginMove();
    LayOnMap();
    UpdateImage(chapterEvent.CoinImage);
    UpdateCompletedUi(isEventComplete);
}

void StoryMapEventCoin::InitializeChapterCoin() {
    _isModalOnlyCoin = true;
    _animator->SetController(_modalOnlyCoinAnimatorController);
    // Stays locked for good, since a coin of this kind never gets as far as EnterMap.
    _button3d->SetDisabledOverride(true);
    Object().SetActive(false);
}

// --- Looks ---

void StoryMapEventCoin::UpdateCompletedUi(bool isEventComplete) {
    _isEventComplete = isEventComplete;
    _incompleteFx->SetActive(!isEventComplete && !_isModalOnlyCoin);
}

void StoryMapEventCoin::ShowCoinPressed() {
    _hoverFx->SetActive(false);
    AudioPlaybackManager::PlayGenericEvent(_clickSound);
}

void StoryMapEventCoin::ShowCoinHover() {
    _hoverFx->SetActive(true);
    AudioPlaybackManager::PlayGenericEvent(_hoverSound);
    SetAnimTrigger(AnimTriggerStartFloating_);
}

void StoryMapEventCoin::ShowCoinAtRest() {
    _hoverFx->SetActive(false);
    SetAnimTrigger(AnimTriggerStopFloating_);
}

// Clears both floating triggers first. If the mouse enters and leaves at once, a start that the
// animator has not taken up yet would otherwise remain beside the stop.
void StoryMapEventCoin::SetAnimTrigger(std::string_view triggerName) {
    _animator->ResetTrigger(AnimTriggerStartFloating_);
    _animator->ResetTrigger(AnimTriggerStopFloating_);
    _animator->SetTrigger(triggerName);
}

bool StoryMapEventCoin::IsVisibleOnMap() const {
    return Object().IsActive() && !_isModalOnlyCoin && _animator->IsIn(AnimStateEnterIdle_);
}

bool StoryMapEventCoin::IsVisibleInUI() const {
    // Just after the return begins, the animator is still in the resting state of the dialogue, so
    // the running return has to be ruled out too.
    return Object().IsActive() && _animator->IsIn(AnimStateEnterUIIdle_) && !_return.IsRunning();
}

bool StoryMapEventCoin::IsMoving() const {
    // The lock lasts from BeginMove to the end of EnterMap, so a map coin that rests in a dialogue
    // or still waits for its entrance counts as well.
    return !_isModalOnlyCoin && Object().IsActive() && _button3d->IsDisableOverride();
}

// --- Moves: each takes the place of the one before ---

void StoryMapEventCoin::BeginMove() {
    // An older move left running could shift the coin or unlock the button in the middle of the
    // new one. A move stopped here never calls its Done.
    _move.Stop();
    _return.Stop();
    Tween::StopAll(Transform());
    _button3d->SetDisabledOverride(true);
    _hoverFx->SetActive(false);
}

void StoryMapEventCoin::ComeHome() {
    // Keeps the place in the world, so that the flight back starts where the coin was last seen.
    if (_3dTransformParent)
        Object().SetParent(_3dTransformParent.Get(), Placement::KeepWorld);
}

void StoryMapEventCoin::LayOnMap() {
    // The parent comes first, because the turn and scale below are relative to it.
    ComeHome();
    Object().SetLayerOfTree(_isModalOnlyCoin ? Layers::UI : Layers::UI3D);
    Transform().SetLocalRotation(Quaternion::Identity);
    Transform().SetLocalScale({1, 1, 1});
    Transform().SetPosition(_mapWorldPosition);
}

void StoryMapEventCoin::StartMapIntroAnimation(Done onAnimationComplete) {
    if (_isModalOnlyCoin)
        return onAnimationComplete();
    // The coin is on its way back from a dialogue, so it needs no entrance.
    if (_return.IsRunning()) {
        // The return ends in EnterMap by itself, so the caller is only told when it is over.
        // BeginMove would stop that return.
        _move = StartRoutine(CallAfter(_return, std::move(onAnimationComplete)));
        return;
    }
    BeginMove();
    _incompleteFx->SetActive(!_isEventComplete);
    _move = StartRoutine(EnterMap(std::move(onAnimationComplete)));
}

Routine StoryMapEventCoin::CallAfter(RoutineHandle move, Done done) {
    co_await move;
    done();
}

Routine StoryMapEventCoin::EnterMap(Done done) {
    LayOnMap();
    // Without its new picture, the coin would still show that of the last chapter.
    co_await WaitUntil([this] { return !_imageLoadCoroutine.IsRunning(); });
    _animator->Play(AnimStateEnter_);
    co_await _animator->WaitWhileIn(AnimStateEnter_);
    // Unlocked before the callback, so that a listener which asks IsMoving already gets false.
    _button3d->SetDisabledOverride(false);
    // StartMapToModalAnimation switched this off, and a coin that returns from a dialogue does not
    // pass through StartMapIntroAnimation.
    _incompleteFx->SetActive(!_isEventComplete);
    done();
}

void StoryMapEventCoin::StartMapOutroAnimation(Done onAnimationComplete) {
    if (_isModalOnlyCoin)
        return onAnimationComplete();
    BeginMove();
    _move = StartRoutine(ExitMap(std::move(onAnimationComplete)));
}

Routine StoryMapEventCoin::ExitMap(Done done) {
    // A coin that is not on the map yet has nothing to leave.
    if (!_animator->IsIn(AnimStateExitIdle_)) {
        SetAnimTrigger(AnimTriggerStartExitMap_);
        co_await _animator->WaitUntilIn(AnimStateExitIdle_);
    }
    done();
}

void StoryMapEventCoin::StartMapToModalAnimation() {
    BeginMove();
    _incompleteFx->SetActive(false);
    ShowCoinAtRest();
    // An inactive coin is locked and put at rest, but sets out on no flight.
    if (Object().IsActive())
        _move = StartRoutine(FlyToModal());
}

Routine StoryMapEventCoin::FlyToModal() {
    _animator->SetTrigger(AnimTriggerStartEnterUI_);
    // While the coin is out of sight, it moves from the world into the window.
    co_await _animator->WaitUntilIn(AnimStateEnterUIPt2_);
    // The window may open later than the coin vanishes, or its holder may not be known yet.
    co_await WaitUntil([this] { return _modalDestinationTransform && _modalDestinationTransform->IsActive(); });
    Object().SetLayerOfTree(Layers::UI);
    Object().SetParent(_modalDestinationTransform.Get(), Placement::KeepLocal);
    Transform().SetLocalPosition({});
    Transform().SetLocalRotation(Quaternion::Identity);
    Transform().SetLocalScale({1, 1, 1});
    // Goes straight to the resting state, which FlyToMap later takes as the sign that the coin had
    // arrived.
    _animator->Play(AnimStateEnterUIIdle_);
}

void StoryMapEventCoin::StartModalToMapAnimation() {
    BeginMove();
    // Comes before the check, so that the coin is judged by its parent on the map side and not by
    // a window that may be closed.
    ComeHome();
    if (Object().IsActive())
        _return = StartRoutine(FlyToMap());
}

Routine StoryMapEventCoin::FlyToMap() {
    // The dialogue may close before the coin has arrived. Then the coin need not leave it.
    if (_animator->IsIn(AnimStateEnterUIIdle_)) {
        SetAnimTrigger(AnimTriggerStartExitUI_);
        Tween flight = Tween::Position(Transform(), _mapWorldPosition, {.Seconds = _modalToMapSmoothDuration});
        co_await _animator->WaitUntilIn(AnimStateExitIdle_);
        // The animation decides when the flight is over. If it ends after 0.5 of the default 0.75
        // seconds, the tween would go on pulling at the coin after LayOnMap has placed it.
        flight.Stop();
    }
    if (_isModalOnlyCoin) {
        // Set by hand, because a coin that had not arrived has skipped the exit above.
        _animator->Play(AnimStateExitIdle_);
        LayOnMap();
        co_return;
    }
    Done tell = [this] { OnCoinLandedOnMap(); };
    co_await EnterMap(tell);
}

// --- Its picture ---

void StoryMapEventCoin::UpdateImage(const std::string& imageName) {
    // The same name again changes nothing, be it loaded or still loading. An empty name goes on
    // and shows the picture for what is missing.
    if (imageName == _imageName && !imageName.empty())
        return;
    // Otherwise the older picture could arrive late and cover the new one.
    _imageLoadCoroutine.Stop();
    _imageName = imageName;
    _isImagePending = !imageName.empty();
    if (imageName.empty())
        ShowTexture(nullptr);
    TryLoadImage();
}

void StoryMapEventCoin::TryLoadImage() {
    if (_isImagePending && Object().IsActive() && !_imageLoadCoroutine.IsRunning())
        _imageLoadCoroutine = StartRoutine(LoadPendingCoinImage());
}

Routine StoryMapEventCoin::LoadPendingCoinImage() {
    AssetCatalog::LoadOperation load = LoadingUtilities::LoadCardImageAsync<Texture>(_imageName);
    if (load)
        co_await load;
    else
        Log::Warning("StoryMapEventCoin.LoadPendingCoinImage() tried to load path:\"" + _imageName +
                     "\", but operation is null");
    const Asset<Texture> texture = load ? load->GetAsset<Texture>() : nullptr;
    ShowTexture(texture);
    // Cleared after a failure too, so that Enabled does not repeat the load. Only a new call of
    // UpdateImage does, which the emptied name below lets through.
    _isImagePending = false;
    // After a bad line it may be there the next time.
    if (!texture)
        _imageName.clear();
}

void StoryMapEventCoin::ShowTexture(const Asset<Texture>& texture) {
    static const PropertyName MainTexture("_MainTex");
    _coinImage->OwnMaterial()->SetTexture(
        MainTexture, texture ? texture : UIResourceManager::Instance()->invalidImageSprite->Texture());
}
