/*
 * Fills a window about the present season: how far up the ladder the player stands, and which
 * reward is coming or when it will be told. ShowWindow looks up the season for the rating's mode
 * and closes the window if there is none. Otherwise it lights the way, places star and rank, shows
 * the reward and picks the arena or the other colours. What counts as pending or earned is decided
 * in Seasons, and the choice between card, tickets and date follows from those answers.
 */
#include "social/ranks/SeasonRewardWin.h"

#include "audio/AudioPlaybackManager.h"
#include "base/DateTime.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/cards/DeckCard.h"
#include "collection/cards/DeckCardContextHandler.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "social/ranks/Seasons.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/ranks/Ranks.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(SeasonRewardWin, _deckCard, _copy, _countTag, _ticketReward, _notRevealedGroup, _panelCardContainer, _closeBtn,
         _timeRemainingLbl, _progressSlider, _ownStar, _progressSliderRank, _help, _coloredObjects, _coloredTexts,
         _pvpObjectColor, _pvpTextColor, _vsArenaObjectColor, _vsArenaTextColor);

// Heights of the stars, from the middle of the way's picture. They are as far apart as the steps of the slider.
static constexpr float StarHeights[] = {-233, -255, -261, -245, -206, -146, -73, 2, 73, 138, 197, 249, 295};

void SeasonRewardWin::Created() {
    _closeBtn->OnClick.Add(this, &SeasonRewardWin::Close);
    // Only the height swings, between the panel's own and 60; x is passed back unchanged.
    Tween::AnchoredPosition(*_panelCardContainer, {_panelCardContainer->AnchoredPosition().x, 60},
                            {.Seconds = 2.5f, .Curve = Curve::EaseInOut, .GoesBackAndForth = true});
}

void SeasonRewardWin::Close() {
    WinManager::Instance()->HideAndDestroyWindow(WindowName, {.HasUsualMovement = true});
}

bool SeasonRewardWin::HandleEscape() {
    Close();
    return true;
}

void SeasonRewardWin::ShowWindow(const ProfileRating& rating) {
    auto season = Seasons::GetSeasonRollOverStruct(rating.ratingMode);
    if (!season) {
        Log::Info("SeasonRewardWin.UpdateUi() got null SeasonRolloverStruct.");
        return Close();
    }
    const bool isArena = rating.ratingMode == RankLadders::RANKED_VS_ARENA;
    constexpr int32_t Steps = RankLadders::Lowest + 1;
    // Rank 0 is the top, so steps run against ranks. If Steps were 13, like the heights above,
    // rank 3 would be step 9: ten of thirteen parts lit, and the star 9.5 / 13 - 0.5 = 0.23 of the
    // width right of the middle, at height 138. The clamp keeps the index within the steps, and
    // the table needs a height for each of them.
    const int32_t step = std::clamp(Steps - 1 - rating.rank, 0, Steps - 1);
    LightWay(1 - static_cast<float>(rating.rank) / Steps, step);
    const float fromMiddle = (static_cast<float>(step) + 0.5f) / Steps - 0.5f;
    _ownStar->SetAnchoredPosition({fromMiddle * Rectangle::Of(*_progressSlider).Width(), StarHeights[step]});
    // The position is looked up in the matching legend ladder, not in the rating that was passed
    // in.
    Ranks::SetRankLabel(
        *_progressSliderRank, rating.rank,
        Ranks::FindPosition(Seasons::OwnRatings(), isArena ? RankLadders::LEGEND_VS_ARENA : RankLadders::LEGEND));
    ShowReward(*season, isArena);
    for (const auto& graphic : _coloredObjects)
        graphic->SetColour(isArena ? _vsArenaObjectColor : _pvpObjectColor);
    for (const auto& text : _coloredTexts)
        text->SetColour(isArena ? _vsArenaTextColor : _pvpTextColor);
}

// Lights the way up to the player's rank, one star after another.
void SeasonRewardWin::LightWay(float part, int32_t stars) {
    constexpr float Start = 0.6f, SecondsPerStar = 0.05f;
    _progressSlider->SetFillAmount(0);
    // The steps count from 0, hence the + 1: step 9 takes 10 * 0.05, half a second.
    Tween::Value(*this, part, [this](float lit) { _progressSlider->SetFillAmount(lit); },
                 {.Seconds = SecondsPerStar * static_cast<float>(stars + 1), .Delay = Start, .OnBegin = [] {
                      AudioPlaybackManager::PlayFxSfxAudio("constellation_way", 0);
                  }});
}

void SeasonRewardWin::ShowReward(const SeasonRollOverStruct& season, bool isArena) {
    const bool hasTickets = Seasons::AreTicketsPending(season);
    const Ptr<Card> card = Seasons::FindPendingCard(season);
    const bool isEarned = Seasons::HasPlayed(season);
    if (!isEarned)
        _help->SetKey(isArena ? "ranked.season.oneArenaMatch" : "ranked.season.oneMatch");
    // The front place is for a card that the player has earned. One that is still to be earned is shown behind it.
    _deckCard->ToggleDisplay(card && isEarned);
    // An earned card with a count of 1 shows the front alone, with 3 both places; an unearned one
    // shows this place alone, whatever the count.
    _copy->ToggleDisplay(card && (!isEarned || season.pendingCardCount > 1));
    _countTag->SetActive(card != nullptr);
    _ticketReward->SetActive(hasTickets);
    _notRevealedGroup->SetActive(!card && !hasTickets);
    if (card) {
        // Relies on the switches above having been set, since a place that is not active gets no
        // card.
        for (const Ref<DeckCard>& shown : {_deckCard, _copy}) {
            if (shown->Object().IsActive())
                DeckCardContextHandler::SetContext(*shown, card);
        }
        _countTag->GetComponentInChildren<Label>(Inactive::Include)->SetText(Format("x {0}", season.pendingCardCount));
        const DeckCard& front = isEarned ? *_deckCard : *_copy;
        // The front place is hidden while the card is unearned, so the selection must go to the
        // copy then.
        GetComponent<QuorrinWindow>()->SelectAsDefault(&front.GetDefaultSelectable()->Object());
    } else if (hasTickets) {
        _timeRemainingLbl->SetLocalizedText(Localized("loginReward.eventTickets.description", season.pendingTickets));
    } else if (isArena) {
        _timeRemainingLbl->SetKey("ranked.unknownEventTicket.date");
    } else {
        // The time zone can change the day: 00:30 UTC on the 1st is still the last day of the
        // month before in New York.
        const DateTime preview = DateTime::FromUnixSeconds(season.monthlyPreviewUnixTimeUTC).ToLocal();
        _timeRemainingLbl->SetLocalizedText(
            Localized("ranked.unknowncard.date", preview.MonthAndDay(LocalizationManager::CurrentCultureName())));
    }
}
