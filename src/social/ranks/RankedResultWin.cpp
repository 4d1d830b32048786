/*
 * Shows how the player's rank has moved since it was last seen, after a match or from the profile.
 * ShowWindow copies the rating, fills in the season in profile mode and starts AnimateRank, which
 * plays the way out of the old rank, puts up the new figure and sends it to the present star. The
 * figures share one pool of stars, and `_rating.rankStarsSeen` is rewritten on the way, so the
 * order of these steps matters. HandleOnCloseBtn ends it all, except while a reward preview runs.
 */
#include "social/ranks/RankedResultWin.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/cards/DeckCard.h"
#include "collection/cards/DeckCardContextHandler.h"
#include "collection/cards/DeckCardSmall.h"
#include "config/GameManager.h"
#include "engine/Guarded.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "menu/hints/MenuHints.h"
#include "menu/hints/TutorialTextBoxManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "social/ranks/SeasonRewardWin.h"
#include "social/ranks/Seasons.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"
#include "ui/windows/WindowUtils.h"

static constexpr float SmallScale = 0.4f;

static void Move(const Component& figure, float fromScale, float toScale, float height, float seconds) {
    Rectangle& rectangle = Rectangle::Of(figure);
    Tween::Scale(rectangle, {toScale, toScale, 1},
                 {.From = Vector3(fromScale, fromScale, 1), .Seconds = seconds, .Curve = Curve::EaseOut});
    Tween::AnchoredPosition(rectangle, {0, height}, {.Seconds = seconds, .Curve = Curve::EaseOut});
}

DESCRIBE(RankedResultWin, _page, _profileUi, _endGameUi, continueBtn, closeBtn, _constellationLbl, _legendRankLbl,
         _timeRemainingLbl, _questionMarkLbl, _rewardBtn, _rewardCardSmall, _tooltipDeckCard, _flashFx,
         _rankedConstellations, _theSerpent, _starParent, _starPool, _pvpColors, _vsArenaColors, _debugRank,
         _debugRankSeen, _debugRankStars, _debugRankStarsSeen);

void RankedResultWin::Created() {
    continueBtn->OnClick.Add(this, &RankedResultWin::HandleOnCloseBtn);
    closeBtn->OnClick.Add(this, &RankedResultWin::HandleOnCloseBtn);

    auto preview = [this](auto&&...) {
        if (!_preview.IsRunning())
            _preview = StartRoutine(PreviewReward());
    };
    _rewardBtn->OnClick.Add(preview);
    _rewardCardSmall->AddCardPressedCallback(preview);
    _rewardCardSmall->AddCardHoverCallbacks([this](auto&&...) { ShowTooltipCard(false); },
                                            [this] { HideTooltipCard(); });
    _rewardCardSmall->AddInspectChangeRequestedCallback([this](int32_t, bool, Rectangle&, bool isInspecting) {
        isInspecting ? ShowTooltipCard(true) : HideTooltipCard();
    });
}

Routine RankedResultWin::ShowAfterMatch(bool isArena) {
    auto shown = WinManager::Instance()->ShowWindow("RankedResultWin", {}, {.IsFront = true});
    co_await shown;
    if (!shown.Value())
        co_return;
    Ref<RankedResultWin> window = shown.Value()->GetComponent<RankedResultWin>();
    window->ShowWindow(DisplayMode::END_GAME, isArena ? RankLadders::ArenaLadder : RankLadders::RankedLadder);
    co_await WaitUntil([window] { return !window || window->IsFinished(); });
}

void RankedResultWin::ShowWindow(DisplayMode mode, const RankLadders::Ladder& ladder) {
    Log::Info(Format("RankedResultWin.ShowWindow() {0}/{1}/{2}", mode, ladder.RankMode, ladder.LegendMode));
    _isFinished = false;
    _ladder = ladder;
    _rating = Ranks::RatingOrDefault(Seasons::OwnRatings(), ladder.RankMode);
    // The hints get the rating before the debug values below replace it. A rise from 1 star to 3
    // counts as a bonus, one from 1 to 2 does not.
    if (!ladder.IsArena)
        MenuHints::OnRankedResultWinShown(
            {.CanLoseStars = _rating.rankStars >= 2 && _rating.rank < RankLadders::LastSafeRank,
             .IsTopTier = _rating.rank == RankLadders::TopTier,
             .HasBonus = _rating.rankStars - _rating.rankStarsSeen > 1,
             .IsSerpent = _rating.rankStarsSeen < 0});
    for (auto [debug, shown] :
         {std::pair(_debugRank, &_rating.rank), std::pair(_debugRankSeen, &_rating.rankSeen),
          std::pair(_debugRankStars, &_rating.rankStars), std::pair(_debugRankStarsSeen, &_rating.rankStarsSeen)}) {
        if (debug != -1)
            *shown = debug;
    }

    const bool isProfile = mode == DisplayMode::PROFILE;
    _endGameUi->SetActive(!isProfile);
    _profileUi->SetActive(isProfile);
    if (isProfile) {
        auto season = Seasons::GetSeasonRollOverStruct(ladder.RankMode);
        if (!season) {
            Log::Info("RankedREsultWin.UpdateUi() got null SeasonRolloverStruct.");
            return HandleOnCloseBtn();
        }
        ShowSeason(*season);
    }
    // ShowSeason decides whether the card is active, so this choice has to come after it.
    SceneObject& reward =
        (_rewardCardSmall->Object().IsActiveSelf() ? _rewardCardSmall->Object() : _rewardBtn->Object());
    GetComponent<QuorrinWindow>()->SelectAsDefault(isProfile ? &reward : &continueBtn->Object());
    StartRoutine(AnimateRank());
}

// --- The season ---

void RankedResultWin::ShowSeason(const SeasonRollOverStruct& season) {
    constexpr int32_t SecondsPerDay = 86'400;
    _timeRemainingLbl->Object().Parent()->SetActive(true);
    // Whole days are rounded down: 86,399 seconds give 0 and start the ticking countdown, 86,400
    // give 1 and the singular text. The text in days is set once and does not tick.
    if (const int32_t days = season.SecondsUntilSeasonEnd() / SecondsPerDay; days < 1)
        StartRoutine(CountDown(season));
    else
        _timeRemainingLbl->SetText(Localized(days == 1 ? "ranked.timerdialog.day" : "ranked.timerdialog", days));

    const bool hasTickets = Seasons::AreTicketsPending(season);
    const Ptr<Card> card = Seasons::FindPendingCard(season);
    _pendingCardCount = season.pendingCardCount;
    _rewardCardSmall->Object().SetActive(card != nullptr);
    if (card)
        _rewardCardSmall->SetData(card, _pendingCardCount);
    // A card takes precedence: the number of tickets, or else a question mark, is seen only when
    // there is no card.
    _questionMarkLbl->Object().SetActive(!card);
    _questionMarkLbl->SetText(hasTickets ? Localized("loginReward.eventTickets.description", season.pendingTickets)
                                         : "?");
}

// Takes the season by value, because the one in ShowWindow is gone while this waits. The time left
// is asked anew on each turn, so late frames add up to no error.
Routine RankedResultWin::CountDown(SeasonRollOverStruct season) {
    while (season.SecondsUntilSeasonEnd() >= 1) {
        _timeRemainingLbl->SetText(
            Localized("ranked.timerdialog.quorrin") + " " +
            WindowUtils::GetQuorrinString(TimeSpan::FromSeconds(season.SecondsUntilSeasonEnd())));
        co_await WaitSeconds(1);
    }
    _timeRemainingLbl->Object().Parent()->SetActive(false);
}

void RankedResultWin::ShowTooltipCard(bool instantHangers) {
    Ptr<Card> card = GameManager::Instance().GetCard(_rewardCardSmall->GetCardId());
    if (_isFinished || !card)
        return;
    _tooltipDeckCard->ToggleDisplay(true);
    _tooltipDeckCard->ToggleRootRaycastTarget(false);
    DeckCardContextHandler::SetContext(*_tooltipDeckCard, card);
    _tooltipDeckCard->SetOwnedCount(_pendingCardCount);
    _tooltipDeckCard->ShowHangers(instantHangers);
}

void RankedResultWin::HideTooltipCard() {
    _tooltipDeckCard->ToggleDisplay(false);
    DeckCard::HideHangers();
}

Routine RankedResultWin::PreviewReward() {
    auto shown =
        WinManager::Instance()->ShowWindow(SeasonRewardWin::WindowName, {}, {.FadeInOnly = true, .IsFront = true});
    co_await shown;
    if (!shown.Value())
        co_return;
    HideTooltipCard();
    // The page only fades: an inactive object would end the animation of the rank.
    AnimationUtils::PlayFadeOutAnimation(*_page, {.RemainActive = true});
    auto preview = shown.Value()->GetComponent<SeasonRewardWin>();
    // If the preview cannot show something, the player still comes back here when it closes.
    Guarded(Name(), [&] { preview->ShowWindow(_rating); });
    // The page fades in as soon as the preview no longer counts as there, but this routine lives
    // on until the preview is destroyed. Till then HandleOnCloseBtn does nothing and no second
    // preview can start.
    co_await WaitUntil([preview] { return !preview || !WindowUtils::IsThere(preview->Object()); });
    AnimationUtils::PlayFadeInAnimation(*_page);
    co_await WaitUntil([preview] { return !preview; });
}

// --- The rank ---

// One about the page behind this window is covered, and stays until the player is back there.
static bool IsHintInSight() {
    return MenuHints::HasAnyVisibleDoinkers() && !TutorialTextBoxManager::Instance()->IsCovered();
}

// The stars make way for every hint.
void RankedResultWin::LateFrame() {
    // Decided anew on each call, so switching the star parent elsewhere would not last. The stars
    // keep their own states under it. `_activeConstellation` is empty until AnimateRank has chosen
    // a figure.
    const bool isHintShown = IsHintInSight();
    _starParent->SetActive(!isHintShown && !_isFinished);
    _theSerpent->SetTrailsAlphaOut(isHintShown);
    if (_activeConstellation)
        _activeConstellation->SetTrailsAlphaOut(isHintShown);
}

Routine RankedResultWin::AnimateRank() {
    // Both are taken before LeaveSeenRank, which may set `rankStarsSeen` to 0; `wasInSerpent` must
    // still hold afterwards to choose the little serpent.
    const bool wasInSerpent = _rating.rankStarsSeen < 0, isInSerpent = _rating.rankStars < 0;
    const bool hasChanged = _rating.rank != _rating.rankSeen || wasInSerpent != isInSerpent;
    co_await WaitSeconds(0.3f);
    Flash("constellation_rank_header_reveal");
    if (hasChanged) {
        co_await LeaveSeenRank();
        Flash("constellation_star_burst");
        AudioPlaybackManager::PlayFxSfxAudio("roofs_oh", 0);
    }

    ShowConstellation(_rating.rank);
    SetSerpentMode(isInSerpent ? SerpentMode::Big : wasInSerpent ? SerpentMode::Little : SerpentMode::None, false);
    // A smaller number is a higher rank, so going from 5 to 4 is celebrated. Appear switches the
    // paths on, so this has to come before they are switched off beside the serpent.
    if (_rating.rank < _rating.rankSeen)
        Celebrate();
    // Beside the large serpent, only its own path is lit.
    if (isInSerpent)
        _activeConstellation->SetTrailsActive(false);
    _legendRankLbl->Object().SetActive(_rating.rank == RankLadders::TopTier);
    Ranks::SetRankLabelNoWords(*_legendRankLbl, _rating.rank,
                               Ranks::FindPosition(Seasons::OwnRatings(), _ladder.LegendMode));
    // Gives Appear and the move beside the serpent their half second, as SetData stops a running
    // Appear. SetData also switches the serpent on again when LeaveSeenRank has hidden it and the
    // mode stays `Big`.
    co_await WaitSeconds(0.5f);
    (isInSerpent ? _theSerpent : _activeConstellation)->SetData(_rating.rankStars, _rating.rankStarsSeen, _starPool);
}

// Shows the way out of the old rank's constellation. `rankStarsSeen` is then where the new one begins.
Routine RankedResultWin::LeaveSeenRank() {
    const bool wasInSerpent = _rating.rankStarsSeen < 0, isInSerpent = _rating.rankStars < 0;
    ShowConstellation(_rating.rankSeen);
    SetSerpentMode(wasInSerpent ? SerpentMode::Big : SerpentMode::None, true);
    co_await WaitSeconds(0.3f);

    const Ref<RankedConstellation> first = wasInSerpent ? _theSerpent : _activeConstellation;
    // After a rise, or on leaving the serpent, the old path is lit to its end and the new one
    // starts at its first star. A fall between ranks outside the serpent takes neither branch: the
    // old figure is just put away.
    if (_rating.rank < _rating.rankSeen || (wasInSerpent && !isInSerpent)) {
        first->ShowPass(_starPool);
        co_await WaitSeconds(1);
        _rating.rankStarsSeen = 0;
    } else if (!wasInSerpent && isInSerpent) {
        _rating.rankStarsSeen = first->HasSerpent() ? RankedConstellation::SERPENT_STAR_COUNT - 1 : 0;
        // The player's star goes back to the first place and then vanishes. Animate has set the
        // stars by then and has no step left to make, so nothing brings it back.
        first->SetData(0, 0, _starPool);
        co_await WaitSeconds(0.5f);
        _starPool.front()->Object().SetActive(false);
        co_await WaitSeconds(0.5f);
    }
    // Animate must have ended before the stars are put away, as it sets them at each step.
    co_await WaitUntil([first] { return !first->IsAnimating(); });
    first->SetTrailsActive(false);
    first->Object().SetActive(false);
    for (const auto& star : _starPool)
        star->Object().SetActive(false);
}

void RankedResultWin::ShowConstellation(int32_t rank) {
    const Ref<RankedConstellation> next = _rankedConstellations[static_cast<size_t>(rank)];
    if (_activeConstellation && _activeConstellation != next) {
        _activeConstellation->Object().SetActive(false);
        // With a big serpent, the old figure stands small above it. The new one takes over that
        // place and scale, since SetSerpentMode moves nothing when the mode stays the same.
        next->Transform().SetLocalPosition(_activeConstellation->Transform().LocalPosition());
        next->Transform().SetLocalScale(_activeConstellation->Transform().LocalScale());
    }
    _activeConstellation = next;
    if (rank != RankLadders::TopTier)
        next->UpdateConstelationImage(_ladder.IsArena ? _vsArenaColors : _pvpColors);
    next->Object().SetActive(true);
    Ranks::SetRankLabelTitleOnly(*_constellationLbl, rank);
}

// Moves `_activeConstellation` too, so ShowConstellation has to run first.
void RankedResultWin::SetSerpentMode(SerpentMode mode, bool isImmediate) {
    if (std::exchange(_serpentMode, mode) == mode)
        return;
    _theSerpent->Object().SetActive(mode != SerpentMode::None);
    if (mode == SerpentMode::None)
        return;
    const bool isBig = mode == SerpentMode::Big;
    const float seconds = isImmediate ? 0.01f : 0.5f;
    // The small figure goes twice as far to the other side. `Big` puts the serpent at -100 and the
    // constellation at 200; `Little` puts the constellation at 100 and the serpent at -200. The
    // stars go with the figure in front.
    const float frontHeight = isBig ? -100 : 100;
    Move(*(isBig ? _theSerpent : _activeConstellation), SmallScale, 1, frontHeight, seconds);
    Move(_starParent->Transform(), SmallScale, 1, frontHeight, seconds);
    Move(*(isBig ? _activeConstellation : _theSerpent), 1, SmallScale, -2 * frontHeight, seconds);
    _theSerpent->SetTrailsActive(isBig);
    _activeConstellation->SetTrailsActive(!isBig);
}

void RankedResultWin::Celebrate() {
    constexpr float SecondsToAppear = 0.5f;
    _activeConstellation->Appear(SecondsToAppear);
    _page->GetComponent<Animator>()->Play("Promotion");
    AudioPlaybackManager::PlayFxSfxAudio("crowd_cheer", 0);
}

void RankedResultWin::Flash(const char* sound) {
    // Off and on again, so that the effect restarts when it is still active from the last flash.
    _flashFx->SetActive(false);
    _flashFx->SetActive(true);
    AudioPlaybackManager::PlayFxSfxAudio(sound, 0);
}

// --- Closing ---

bool RankedResultWin::HandleEscape() {
    HandleOnCloseBtn();
    return true;
}

void RankedResultWin::HandleOnCloseBtn() {
    // The preview is checked first, so a refused close leaves `_isFinished` unset. After that just
    // the first call gets through; ShowAfterMatch and LateFrame react to the flag.
    if (_preview.IsRunning() || std::exchange(_isFinished, true))
        return;
    if (Ref<Profile> profile = ServicesManager::Instance()->Profile; profile->IsReady())
        profile->SetSeen([](const auto&) {});
    // The routines stop before the figures are hidden, since AnimateRank could otherwise switch
    // them on again.
    StopAllRoutines();
    HideTooltipCard();
    for (const auto& constellation : {_activeConstellation, _theSerpent}) {
        if (constellation)
            constellation->Object().SetActive(false);
    }
    WinManager::Instance()->HideAndDestroyWindow("RankedResultWin", {.HasUsualMovement = true});
}
