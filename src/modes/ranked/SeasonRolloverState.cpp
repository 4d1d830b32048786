/*
 * Shows the player's final rank in each ladder whose season has ended, then asks the backend to
 * begin the next season and goes on to the rewards. `EnterIfDue` refreshes the profile and decides
 * whether to enter the state. Once enabled, the state saves the camera and starts `Run`, which for
 * each ladder sets the sky, flies in, waits for a press at the title and flies out. `Disabled`
 * puts the camera back. `_hasFailed` is shared by the check and by `Run`, and makes both skip the
 * show.
 */
#include "modes/ranked/SeasonRolloverState.h"

#include "assets/HeldLoad.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/Answer.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/motion/Path.h"
#include "engine/motion/Tween.h"
#include "menu/StateLoading.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "social/ranks/Seasons.h"
#include "store/rewards/RewardsState.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/IdlePress.h"
#include "ui/windows/Notices.h"
#include "ui/windows/QuorrinWindow.h"

namespace {

// The ladders are shown in this order, and the log names them by their index.
constexpr RankLadders::Ladder Ladders[] = {RankLadders::RankedLadder, RankLadders::ArenaLadder};
constexpr float FlightSeconds = 3;
constexpr float BlackoutSeconds = 1;

bool HasEnded(const RankLadders::Ladder& ladder) {
    const auto season = Seasons::GetSeasonRollOverStruct(ladder.RankMode);
    return season && season->status == RolloverStatus::Ready;
}

void LogInitialising(size_t ladder) {
    Log::Info(Format("SeasonRolloverState.InitializeRatingMode() {0}", ladder));
}

bool HasRank(const RankLadders::Ladder& ladder) {
    return Ranks::FindRating(Seasons::OwnRatings(), ladder.RankMode) != nullptr;
}

}  // namespace

// --- The sky ---

DESCRIBE(SeasonRollover3d, CamSpline, Constellations, Materials, FloorBlackout, PvpColors, VsArenaColors);

// Brings the neighbours of a rank back into range. `Lowest` becomes 1, `Lowest` + 1 becomes 2, and
// -1 becomes `Lowest` - 1.
int32_t SeasonRollover3d::GetRankIndex(int32_t rank) {
    if (rank >= RankLadders::Lowest)
        return rank - (RankLadders::Lowest - 1);
    return rank < 0 ? rank + RankLadders::Lowest : rank;
}

// Slot 0 shows the rank itself, slots 1 and 2 the next two numbers, and slot 3 the one before.
// `Constellations` needs these four slots, and `Materials` an entry for each index that results.
void SeasonRollover3d::ShowRank(int32_t rank, bool isArena) {
    const int32_t ranks[] = {rank, GetRankIndex(rank + 1), GetRankIndex(rank + 2), GetRankIndex(rank - 1)};
    for (size_t slot = 0; slot < std::size(ranks); slot++) {
        const Asset<Material>& material = Materials[static_cast<size_t>(ranks[slot])];
        // The top tier keeps its own material, while the others are tinted in the colours of the
        // ladder.
        Constellations[slot]->SetSharedMaterial(ranks[slot] == RankLadders::TopTier
                                                    ? material
                                                    : Ranks::Tinted(*material, isArena ? VsArenaColors : PvpColors));
    }
}

// Has to run before `FlyOut`, which returns the blackout to the position remembered here. Both
// movements run at once, and the wait lasts as long as the longer one, the flight.
Routine SeasonRollover3d::FlyIn() {
    _blackoutStart = FloorBlackout->LocalPosition();
    Tween::LocalPosition(*FloorBlackout, {_blackoutStart.x, _blackoutStart.y, -3},
                         {.Seconds = BlackoutSeconds, .Curve = Curve::EaseIn});
    Tween::AlongPath(Camera::Main()->Transform(), *CamSpline, 1, true,
                     {.Seconds = FlightSeconds, .Curve = Curve::EaseInOut});
    co_await WaitSeconds(FlightSeconds);
}

Routine SeasonRollover3d::FlyOut() {
    // The delay is 3 - 1 = 2 seconds, so the blackout ends together with the flight.
    Tween::LocalPosition(
        *FloorBlackout, _blackoutStart,
        {.Seconds = BlackoutSeconds, .Delay = FlightSeconds - BlackoutSeconds, .Curve = Curve::EaseOut});
    Tween::AlongPath(Camera::Main()->Transform(), *CamSpline, 0, false,
                     {.Seconds = FlightSeconds, .Curve = Curve::EaseInOut});
    co_await WaitSeconds(FlightSeconds);
}

// --- The words ---

DESCRIBE(SeasonRolloverWin, LoadingUi, TitleWin, ClickAnywhereWin, SeasonLbl, TitleLbl, ClickAnywhereLbl);

void SeasonRolloverWin::Created() {
    if (PlatformUtils::IsMobilePlatform())
        ClickAnywhereLbl->SetKey("endGameWin.message.tapanywhere");
    QuorrinWindow& window = *GetComponent<QuorrinWindow>();
    // Submit and cancel do the same here, since there is nothing to cancel. The press is only
    // noted, and `ShowTitle` picks it up.
    window.CancelHandler = window.SubmitHandler = [this](UiEvent& event) {
        event.Use();
        _receivedGamepadContinueInput = true;
    };
}

Routine SeasonRolloverWin::ShowTitle(int32_t rank, int32_t legendRank, bool isArena) {
    SeasonLbl->SetKey(isArena ? "ranked.season.over.arena" : "ranked.season.over");
    // In the top tier the position among the legends is shown, because the rank number is the same
    // for all of them.
    if (rank == RankLadders::TopTier)
        TitleLbl->SetLocalizedText(Localized("rank.legendary", legendRank));
    else
        Ranks::SetRankLabelTitleOnly(*TitleLbl, rank);
    AnimationUtils::PlayStandardInAnimation(*TitleWin);
    AnimationUtils::PlayFadeInAnimation(*ClickAnywhereWin);

    // Forgets presses from before the title appeared, which would otherwise close it at once.
    _receivedGamepadContinueInput = false;
    co_await IdlePress(*this).Or([this] { return _receivedGamepadContinueInput; });
    // Nothing waits for these two, so the words fade while the camera already flies out.
    AnimationUtils::PlayStandardOutAnimation(*TitleWin);
    AnimationUtils::PlayFadeOutAnimation(*ClickAnywhereWin);
}

// --- The state ---

DESCRIBE(SeasonRolloverState, _seasonRolloverWin, _skyPath);

// Set when the sky can't be loaded, or when a ladder still counts as ended after the rollover.
// From then on the season rolls over without the show.
AccountWide<bool> SeasonRolloverState::_hasFailed;

SeasonRolloverState::Status SeasonRolloverState::CheckSeasonRolloverStatus() {
    Status status;
    for (const RankLadders::Ladder& ladder : Ladders) {
        // An ended ladder asks for the show if it has a rank and nothing has failed, and otherwise
        // just for the rollover.
        if (HasEnded(ladder))
            (HasRank(ladder) && !*_hasFailed ? status.shouldEnterState : status.shouldDoSeasonRollover) = true;
    }
    // The show ends with the rollover anyway, so it takes precedence. If the ranked ladder has a
    // rank to show and the arena has none, only `shouldEnterState` stays true.
    status.shouldDoSeasonRollover &= !status.shouldEnterState;
    return status;
}

Routine SeasonRolloverState::EnterIfDue(Ref<State> current) {
    {
        // The block ends the loading screen before the state changes or the notice appears.
        StateLoading loadingScreen(*current, {.HasClearBg = true});
        // The profile at hand may be of the old season.
        Answer<> refreshed;
        Services().Profile->Refresh(refreshed);
        co_await refreshed;
    }
    // Has to come after the refresh. If no ladder has ended by then, there is nothing to enter
    // for, and the player gets a notice instead.
    const auto [shouldDoSeasonRollover, shouldEnterState] = CheckSeasonRolloverStatus();
    // Without a rank to show the state leads straight to the rewards.
    if (shouldDoSeasonRollover || shouldEnterState)
        current->ChangeState("SeasonRolloverState");
    else
        Notices::InsistOnFailure("error.generic.title", Localized("error.generic.checkServerStatus"));
}

void SeasonRolloverState::Enabled() {
    constexpr float FurtherFarPlane = 100;
    Camera& camera = *Camera::Main();
    // The main camera is shared with other screens, and the flight moves it, so `Disabled` needs
    // these values to restore it.
    _cameraPosition = camera.Transform().LocalPosition();
    _cameraRotation = camera.Transform().LocalRotation();
    _originalCameraFarPlane = camera.FarPlane();
    camera.SetFarPlane(FurtherFarPlane);
    AnimationUtils::PlayFadeInAnimation(_seasonRolloverWin->Object());
    StartRoutine(Run());
}

void SeasonRolloverState::Disabled() {
    if (_seasonRollover3d)
        SceneObject::Destroy(&_seasonRollover3d->Object());
    if (_seasonRolloverWin)
        AnimationUtils::PlayFadeOutAnimation(_seasonRolloverWin->Object());
    // The tweens stop first, because a flight that is still under way would move the camera off
    // again after it was put back. The camera may be gone already.
    if (Ref<Camera> camera = Camera::Main()) {
        Tween::StopAll(camera->Transform());
        camera->Transform().SetLocalPosition(_cameraPosition);
        camera->Transform().SetLocalRotation(_cameraRotation);
        camera->SetFarPlane(_originalCameraFarPlane);
    }
}

// Goes through the ladders one after the other, and begins the next season once after all of them,
// even if none had a rank to show.
Routine SeasonRolloverState::Run() {
    bool isLastShown = false;
    for (size_t i = 0; i < std::size(Ladders); i++) {
        const RankLadders::Ladder& ladder = Ladders[i];
        LogInitialising(i);
        const bool hasEnded = HasEnded(ladder);
        // The same conditions as in `CheckSeasonRolloverStatus`, so the two must change together.
        // The value is set anew for each ladder and in the end tells only about the last one.
        isLastShown = hasEnded && HasRank(ladder) && !*_hasFailed;
        if (!isLastShown) {
            Log::Info(Format(hasEnded ? "SeasonRolloverState.InitializeRatingMode() rating data is null. "
                                        "ratingMode:{0}"
                                      : "SeasonRolloverState.InitializeRatingMode() seasonRolloverStruct for "
                                        "associated rating mode is not ready. ratingMode:{0}",
                             ladder.RankMode));
            continue;
        }
        // Loaded only once there is a rank to show, and then used again for the next ladder.
        if (!_seasonRollover3d)
            co_await LoadSky();
        // The sky is still null if loading failed. The player returns to the main menu, and the
        // flag makes the next attempt go straight to the rollover.
        if (!_seasonRollover3d) {
            *_hasFailed = true;
            co_return ChangeState("MainMenu");
        }
        const int32_t rank = Ranks::RatingOrDefault(Seasons::OwnRatings(), ladder.RankMode).rank;
        // A negative position becomes 0.
        const int32_t position = std::max(Ranks::FindPosition(Seasons::OwnRatings(), ladder.LegendMode), 0);
        // The `string_view` makes this compare the text and not the addresses.
        const bool isArena = ladder.RankMode == std::string_view(RankLadders::RANKED_VS_ARENA);
        _seasonRollover3d->ShowRank(rank, isArena);
        co_await _seasonRollover3d->FlyIn();
        co_await _seasonRolloverWin->ShowTitle(rank, position, isArena);
        co_await _seasonRollover3d->FlyOut();
    }
    if (!isLastShown)
        LogInitialising(std::size(Ladders));
    co_await BeginNextSeason();
}

// Reports failure only by leaving `_seasonRollover3d` null, which `Run` checks. The loading sign
// goes away in either case.
Routine SeasonRolloverState::LoadSky() {
    _seasonRolloverWin->SetIsLoading(true);
    HeldLoad load(AssetCatalog::Instance()->LoadAssetFromPathAsync<ObjectTemplate>(_skyPath));
    co_await load.Operation;
    _seasonRolloverWin->SetIsLoading(false);
    if (!load.Operation)
        Log::Warning("Asset catalog load failed. Attempting to load: " + _skyPath);
    else if (auto sky = load.Operation->GetAsset<ObjectTemplate>())
        _seasonRollover3d = SceneObject::Copy(sky)->GetComponent<SeasonRollover3d>();
    else
        Log::Error(Format("Could not load prefab with name {0} in SeasonRolloverState", _skyPath));
}

Routine SeasonRolloverState::BeginNextSeason() {
    if (_seasonRollover3d)
        SceneObject::Destroy(&_seasonRollover3d->Object());
    Log::Info("SeasonRolloverState.GoToNextState() show loading screen and call DoSeasonRollover()...");
    // Stays up while the backend answers, until this routine ends.
    StateLoading loadingScreen(*this);
    Answer<HTTPUtils::BaseResult> begun;
    Services().Profile->DoSeasonRollover(begun);
    co_await begun;
    // A ladder that is still ready to roll over after the answer counts as a failure. An earlier
    // failure is kept.
    Log::Info("SeasonRolloverState.GoToNextState() DoSeasonRollover() callback");
    *_hasFailed |= std::ranges::any_of(Ladders, HasEnded);
    // Leads to the rewards in either case.
    ChangeState(RewardsState::InfoFor(RewardsState::RewardDisplayMode::SeasonRollover));
}
