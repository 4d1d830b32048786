/*
 * Shows the wait for a match: time, tips and a cycle of faces, then the opponent. `Show` starts
 * two routines, `CycleAvatars` and `Seek`; `Seek` polls the matching service and ends either in
 * `Reveal` or, when the request is lost, in `GiveUp`. `_isOpen` guards against late callbacks and
 * double closing. Once a match is ready the search can no longer be cancelled.
 */
#include "modes/play/MatchSeekingWin.h"

#include <algorithm>
#include <span>
#include <utility>

#include "assets/LoadingUtilities.h"
#include "assets/UIResourceManager.h"
#include "audio/AudioAssetManager.h"
#include "audio/AudioPlaybackManager.h"
#include "audio/FxSfxAssetManager.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "base/Random.h"
#include "config/GameManager.h"
#include "config/match/ListShuffle.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/GameTime.h"
#include "engine/input/InputEvents.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "match/session/ChallengeFlow.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Friends.h"
#include "services/features/matches/Matching.h"
#include "social/friends/FriendsWin.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/WinManager.h"
#include "ui/windows/WindowUtils.h"

namespace {

constexpr int TipTextCount_ = 99;
// The number has at least two digits: tip 4 gives "vasket.matchmaking.inQueue.tip04".
constexpr const char* TipTextLocFormat_ = "vasket.matchmaking.inQueue.tip{0:D2}";
// Each list is left out of the other kind of wait, see `TipsFor`.
constexpr int TipIndicesSoloOnly_[] = {4, 11, 42};
constexpr int TipIndicesVsOnly_[] = {16};
// These have no text.
constexpr int TipIndicesBlacklist_[] = {63, 84, 86, 87, 88, 89, 90, 91, 92, 93};

constexpr const char* AudioLoopName_ = "ui_matchmakingwaitloop";
constexpr const char* MatchFoundAudioName_ = "ui_opponent_found";
constexpr const char* NextFaceAudioName = "ui_matchmaking_next_face";

constexpr double MinHoldSeconds = 1;
constexpr float FinalAvatarHoldSeconds = 2;
constexpr float AvatarCycleSeconds = 4;

bool IsMatchReady() {
    return Services().Matching->CurrentMatchReady() != nullptr;
}

// True when the backend has refused or dropped the request.
bool IsRequestLost() {
    // A ready match has to be ruled out, because a search that has ended with success is no longer
    // matching either.
    return !Services().Matching->IsLocalPlayerMatching() && !IsMatchReady();
}

template <class List>
void Shuffle(List& list) {
    // A new seed for each call, so the order differs between waits.
    RandomIntegerGenerator generator(Random::Below(10000));
    ListShuffle::Shuffle(list, generator);
}

}  // namespace

DESCRIBE(MatchSeekingWin, _cancelSearchBtn, _tipText, _estimatedWaitValue, _actualWaitValue, _avatarChangeFx,
         _avatarCycleImage, _seekTimesContainer, _leftHands, _rightHands, _challengeText, _titleText);

void MatchSeekingWin::Created() {
    _cancelSearchBtn->OnClick.Add(this, &MatchSeekingWin::CancelSearch);
    if (PlatformUtils::IsGamepadAllowed())
        _cancelSearchBtn->Object()
            .GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include)
            ->SetKey("common.dialog.cancel.gamepad");

    // A challenge can end from elsewhere. That closes this window only if it was opened for a
    // challenge.
    if (auto challenges = ChallengeFlow::Instance())
        challenges->OnEnded.Add(this, [this](const auto&) {
            if (_isForChallenge)
                ExternalHide();
        });

    // Avatars without a race are left out. The order is shuffled once, and later searches go on
    // from the face where the last one stopped.
    const AvatarCollection& all = *GameManager::Instance().Config->AvatarCollection;
    std::ranges::copy_if(all.Avatars, std::back_inserter(_validAvatars),
                         [&](const Ptr<AvatarData>& avatar) { return all.FindRace(*avatar) != nullptr; });
    Shuffle(_validAvatars);
}

void MatchSeekingWin::Disabled() {
    if (_avatarChangeFx)
        _avatarChangeFx->SetActive(false);
}

void MatchSeekingWin::EachFrame() {
    // Checked each frame, so the button and the way back go as soon as a match is there. `GiveUp`
    // makes the same test for a press that comes first.
    _cancelSearchBtn->SetInteractable(!IsMatchReady());
    if (IsMatchReady())
        _wayBack.reset();
}

// --- Waiting ---

void MatchSeekingWin::Show(MatchType matchType, const std::string& friendOuid) {
    _isForChallenge = matchType == MatchType::Challenge;
    // A solo match has no cancel button; its way back is set up below.
    _cancelSearchBtn->Object().SetActive(matchType != MatchType::Solo);
    _seekTimesContainer->SetActive(!_isForChallenge);
    _leftHands->SetActive(_isForChallenge);
    _challengeText->Object().Parent()->SetActive(_isForChallenge);
    if (_isForChallenge)
        ShowChallenge(friendOuid);
    _titleText->SetText(Localized(_isForChallenge ? "social.friendchallenge.waiting.header.label"
                                                  : "versus.matchmaking.dialog.header.looking"));
    // `ShowNextTip` steps before it shows, so the first tip is the one at index 1 of the shuffled
    // list.
    _tipIndex = 0;
    _validTipIndices = TipsFor(matchType);
    Shuffle(_validTipIndices);

    _isOpen = true;
    WinManager::Instance()->MoveToFront(Object());
    FriendsWin::StayInFrontOf(Object());
    AnimationUtils::PlayStandardInAnimation(Object());
    // Drops the screen that the last `Reveal` left standing.
    _loadingScreen.reset();
    // An invisible loading screen. When the wait is too long it offers a way back, because this window has no button to
    // cancel.
    if (matchType == MatchType::Solo) {
        _wayBack.emplace("MatchSeekingWin", LoadingScreenOptions{.HasClearBg = true, .HasClearFg = true});
        _wayBack->SetWayBack(Bound(this, &MatchSeekingWin::CancelSearch));
    }
    PlayLoop();
    // Ends what an earlier `Show` may have left running. It must come before the two starts below,
    // or it would stop them as well.
    StopAllRoutines();
    _avatarCycle = StartRoutine(CycleAvatars());
    StartRoutine(Seek());
}

void MatchSeekingWin::ShowChallenge(const std::string& friendOuid) {
    const auto& friends = Services().Friends->List();
    // A friend who is not in the list is shown with an empty name.
    auto found = std::ranges::find(friends, friendOuid, &Friends::FriendItem::ouid);
    _challengeText->SetPlain(true);
    _challengeText->SetText(Localized("social.friendchallenge.seeking", found == friends.end() ? "" : found->username));
}

// Of the 99 tips, 10 have no text. That leaves 88 for a solo match, without 1 more, and 86 for the
// others, without 3 more. The list is therefore never empty, which `ShowNextTip` needs for its
// modulo.
std::vector<int> MatchSeekingWin::TipsFor(MatchType matchType) {
    using Tips = std::span<const int>;
    const Tips unsuited = matchType == MatchType::Solo ? Tips(TipIndicesVsOnly_) : Tips(TipIndicesSoloOnly_);
    std::vector<int> tips;
    for (int tip = 0; tip < TipTextCount_; tip++) {
        if (std::ranges::count(TipIndicesBlacklist_, tip) + std::ranges::count(unsuited, tip) == 0)
            tips.push_back(tip);
    }
    return tips;
}

void MatchSeekingWin::PlayLoop() {
    // The wait may be over before the sound is there.
    auto play = Bound(this, [this](auto&&...) {
        // The exchange lets the loop start only once, even if several loads answer; `Hide` resets
        // the flag when it stops the sound.
        if (_isOpen && !std::exchange(_isLoopPlaying, true))
            AudioPlaybackManager::PlayGenericEvent(AudioLoopName_);
    });
    AudioAssetManager::Instance()->FxSfxManager->LoadFxSfx(AudioLoopName_, 0, play);
}

Routine MatchSeekingWin::Seek() {
    const double start = GameTime::RealSinceStart();
    ShowNextTip();
    double now = start;
    // `now` is taken at the start of a pass but judged after its wait. With a match ready at once,
    // the first pass reads about 0 s and waits until 1.001 s, the second reads just over 1 s and
    // waits until 2.001 s, and then the match is revealed.
    while (now - start <= MinHoldSeconds || !IsMatchReady()) {
        now = GameTime::RealSinceStart();
        const int seconds = static_cast<int>(now - start);
        ShowTimes(seconds);
        const int period = Services().Matching->CurrentMatchRefreshPeriodSeconds();
        // With a period of 30 the tip changes at 30, 60 and so on. The tests keep out second 0,
        // which already has a tip, and a division by zero.
        if (seconds > 0 && period != 0 && seconds % period == 0)
            ShowNextTip();

        // Looks again just after the clock shows the next second.
        const double nextPass = start + seconds + 1.001;
        co_await WaitUntil([nextPass] { return GameTime::RealSinceStart() >= nextPass || IsRequestLost(); });
        if (IsRequestLost()) {
            // Waits a frame, because the owner may still be busy with the beginning of the search.
            co_await NextFrame();
            // Closes without `OnMatchSeekCancel`, because it was not the player who ended the
            // search.
            GiveUp();
            co_return;
        }
    }
    co_await Reveal();
}

void MatchSeekingWin::ShowTimes(int elapsedSeconds) {
    const int estimate = Services().Matching->EstimatedWaitSeconds();
    // An estimate below 1 counts as none, and a challenge never shows one; the right hands then
    // take its place.
    const bool hasEstimate = estimate >= 1 && !_isForChallenge;
    _rightHands->SetActive(!hasEstimate);
    _estimatedWaitValue->Object().Parent()->SetActive(hasEstimate);
    _estimatedWaitValue->SetText(WindowUtils::MinutesAndSeconds(estimate));
    _actualWaitValue->SetText(WindowUtils::MinutesAndSeconds(elapsedSeconds));
}

void MatchSeekingWin::ShowNextTip() {
    _tipIndex = (_tipIndex + 1) % _validTipIndices.size();
    _tipText->SetKey(Format(TipTextLocFormat_, _validTipIndices[_tipIndex]));
}

// The last act of a successful wait: opponent, sound, hold, then a loading screen that covers the
// change to the match.
Routine MatchSeekingWin::Reveal() {
    // Otherwise the next face of the cycle could replace the opponent.
    _avatarCycle.Stop();
    GetComponent<Animator>()->Play("Found");
    // Without any image the last face simply stays.
    if (std::string image = FindOpponentImage(); !image.empty())
        ShowAvatar(image, true);
    if (!InputEvents::HasFocus())
        PlatformUtils::GameIconRequestUserAttention();
    AudioPlaybackManager::PlayFxSfxAudio(MatchFoundAudioName_, 0);
    co_await WaitSeconds(FinalAvatarHoldSeconds);

    constexpr float SecondsToCover = 0.5f;
    // Raised before the window hides, so that nothing bare shows in between. `Hide` leaves it up.
    _loadingScreen.emplace("MatchSeekingWin", LoadingScreenOptions{.FgDelay = 0});
    co_await WaitSeconds(SecondsToCover);
    // Has to be the last step, since `Hide` stops all routines, this one included.
    Hide();
}

// --- Avatars ---

Routine MatchSeekingWin::CycleAvatars() {
    // With no avatars the routine ends at once, which also keeps the modulo from dividing by zero.
    while (!_validAvatars.empty()) {
        _avatarIndex = (_avatarIndex + 1) % _validAvatars.size();
        ShowAvatar(_validAvatars[_avatarIndex]->Image, false);
        co_await WaitSeconds(AvatarCycleSeconds);
    }
}

// Looks for the name among the computer's opponents first and then among the avatars. An unknown
// name gets a random avatar, and an empty string comes back only when there are none.
std::string MatchSeekingWin::FindOpponentImage() const {
    const std::string& name = GameNetworkManager::Instance()->OpponentMatchingAvatarName();
    auto nameOf = [](const auto& each) { return each->ResourceId.UniqueName; };
    // The computer's opponents are painted with a background, and once more without it. Players' avatars have none.
    if (Ptr<AiOpponent> computer = Lists::Find(GameManager::Instance().Config->AiOpponents, name, nameOf))
        return LoadingUtilities::GetFigurePath(computer->Image);
    if (Ptr<AvatarData> avatar = Lists::Find(_validAvatars, name, nameOf))
        return avatar->Image;
    return _validAvatars.empty() ? "" : _validAvatars[Random::Below(static_cast<int>(_validAvatars.size()))]->Image;
}

void MatchSeekingWin::ShowAvatar(const std::string& path, bool isTrueAvatar) {
    // Only one load may be under way, or a slow older one could replace a newer picture.
    _avatarLoad.Stop();
    _avatarLoad = StartRoutine(LoadAvatar(path, isTrueAvatar));
}

Routine MatchSeekingWin::LoadAvatar(std::string path, bool isTrueAvatar) {
    Answer<Asset<Sprite>> loaded;
    // Loading starts before the fade, so the two overlap and the pause is only as long as the
    // slower one.
    StartRoutine(UIResourceManager::RequestImageSprite(path, loaded));
    SceneObject& picture = _avatarCycleImage->Object();
    // The first time there is no picture to fade, so it is hidden at once.
    AnimationUtils::PlayFadeOutAnimation(picture, {.Immediate = !_avatarCycleImage->Sprite(), .RemainActive = true});
    co_await WaitSeconds(AnimationUtils::defaultDuration);
    co_await loaded;
    // If loading fails, the picture stays faded out until the next face.
    if (!loaded.Value())
        co_return;
    if (isTrueAvatar) {
        // Off and on again restarts the effect.
        _avatarChangeFx->SetActive(false);
        _avatarChangeFx->SetActive(true);
    } else
        AudioPlaybackManager::PlayFxSfxAudio(NextFaceAudioName, 0);
    _avatarCycleImage->SetSprite(loaded.Value());
    AnimationUtils::PlayFadeInAnimation(picture);
}

// --- Ending ---

void MatchSeekingWin::Hide() {
    // Cleared first, so that a sound which finishes loading later does not start the loop.
    _isOpen = false;
    if (std::exchange(_isLoopPlaying, false))
        AudioPlaybackManager::StopEvent(AudioLoopName_);
    StopAllRoutines();
    AnimationUtils::PlayStandardOutAnimation(Object());
}

// Closes from outside or on giving up, and unlike `Hide` also takes down the loading screen and
// the way back. Does nothing when already closed.
void MatchSeekingWin::ExternalHide() {
    if (!_isOpen)
        return;
    _loadingScreen.reset();
    _wayBack.reset();
    Hide();
}

void MatchSeekingWin::CancelSearch() {
    // The owner hears of a cancel only if there was still a search to give up.
    if (GiveUp())
        OnMatchSeekCancel();
}

// Answers false when the window is closed or a match is already there, and changes nothing then.
bool MatchSeekingWin::GiveUp() {
    if (!_isOpen || IsMatchReady())
        return false;
    // When a challenge ends, it closes this window itself.
    if (!_isForChallenge || !ChallengeFlow::Instance()->HandleFlowCancelled()) {
        // Reached for an ordinary search, and for a challenge whose flow did not take the cancel
        // on itself. If it did, `OnEnded` closes the window.
        Services().Matching->MatchRequestCancel();
        ExternalHide();
    }
    return true;
}

bool MatchSeekingWin::HandleEscape() {
    if (_cancelSearchBtn->IsUsable())
        CancelSearch();
    // True even when the button cannot be used and nothing was cancelled.
    return true;
}
