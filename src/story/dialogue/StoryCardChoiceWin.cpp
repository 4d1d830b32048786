/*
 * Shows two rewards side by side, takes one choice, plays its result and then reports the chosen
 * side. TryShow fills both sides and stores the callback; a press on either side reaches
 * OnChoiceMade, which blocks further input and starts the result animation. OnFinished follows at
 * the end of the narration, or at once when there is none, and it hides the window and calls back.
 * The input blocker doubles as the "already chosen" flag until the next successful TryShow, and
 * _lastChoice outlives the callback so that the next showing can rewind the animation that was
 * played.
 */
#include "story/dialogue/StoryCardChoiceWin.h"

#include "audio/AudioPlaybackManager.h"
#include "audio/TimelineAudioAssetReceiptHelper.h"
#include "base/Format.h"
#include "base/Log.h"
#include "cinematics/CinematicPlayer.h"
#include "collection/cards/DeckCard.h"
#include "collection/cards/DeckCardContextHandler.h"
#include "config/GameManager.h"
#include "engine/motion/Director.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "services/features/progress/CampaignService.h"
#include "story/StoryWidgets.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"

DESCRIBE(StoryCardChoiceSide, _text, _plate, _deckCard, _goldContainer, _goldText);
DESCRIBE(StoryCardChoiceWin, _sides, _resultAnimations, _cinematicPlayer, _backgroundImage, _inputBlocker);

// --- One side ---

void StoryCardChoiceSide::Created() {
    // The plate and the gold stand for exactly this side, while a press on the card goes out as
    // OnCardPressed, because the window treats equal cards differently.
    for (const Ref<Button>& button : {_plate, _goldContainer})
        button->OnClick.Add(this, [this] { OnPressed(); });
    // The choice is for good, so a finger that stays on the card only reads it.
    _deckCard->OnTap.Add(this, [this](DeckCard&, bool isRightClick) {
        if (!isRightClick)
            OnCardPressed();
    });
    // With a mouse or gamepad the press itself chooses. With touch it is left to OnTap.
    _deckCard->OnPress.Add(this, [this](DeckCard&, bool isRightClick) {
        if (!isRightClick && !SettingsManager::Instance()->UseTouchInput())
            OnCardPressed();
    });
}

bool StoryCardChoiceSide::TryUpdateChoiceUi(const GatedStoryDialogueOption& option) {
    _text->SetKey(option.ButtonTextKey.RawKey);
    // Gold wins over a card: with GoldChoice 50 the side shows "50" and the card id isn't looked
    // at. With 0 the card must be found, or the side fails.
    const bool isGold = option.GoldChoice > 0;
    _goldContainer->Object().SetActive(isGold);
    _deckCard->Object().SetActive(!isGold);
    if (isGold) {
        _goldText->SetText(std::to_string(option.GoldChoice));
        return true;
    }
    Ptr<Card> card = GameManager::Instance().Config->FindCardById(option.CardChoice.resourceId);
    if (!card) {
        Log::Warning(
            Format("StoryCardChoiceWin.TryUpdateChoiceUi() failed to find one reward choice data to display. "
                   "GoldChoice:{0}, CardChoice.resourceId:{1}",
                   option.GoldChoice, option.CardChoice.resourceId));
        return false;
    }
    DeckCardContextHandler::SetContext(*_deckCard, card);
    return true;
}

// Both card objects must be active, because a gold side leaves its hidden card untouched, and that
// may still hold the id from an earlier line.
bool StoryCardChoiceSide::OffersSameCardAs(const StoryCardChoiceSide& other) const {
    return _deckCard->Object().IsActiveSelf() && other._deckCard->Object().IsActiveSelf() &&
           _deckCard->GetCardId() == other._deckCard->GetCardId();
}

Ref<Selectable> StoryCardChoiceSide::GetSelectable() const {
    return _goldContainer->Object().IsActiveSelf() ? Ref<Selectable>(_goldContainer)
                                                   : _deckCard->GetDefaultSelectable();
}

// --- The window ---

void StoryCardChoiceWin::Created() {
    for (int32_t side = 0; side < std::ssize(_sides); side++) {
        // The index is captured by value, since the handler runs long after the loop variable is
        // gone.
        _sides[side]->OnPressed.Add(this, [this, side] { OnChoiceMade(side); });
        // Of two equal cards the first counts, whichever is pressed.
        _sides[side]->OnCardPressed.Add(
            this, [this, side] { OnChoiceMade(_sides[0]->OffersSameCardAs(*_sides[side]) ? 0 : side); });
    }
    _cinematicPlayer->OnVideoEnded.Add(this, &StoryCardChoiceWin::OnFinished);
    _cinematicPlayer->ToggleControlsEnabled(false);
}

void StoryCardChoiceWin::FirstFrame() {
    _sounds = AudioPlaybackManager::LoadPlayableDirectorsAudio(_resultAnimations);
}

bool StoryCardChoiceWin::OffersBoth(const StoryPlace& place, const StoryDialogueData& line) {
    if (!line.Option1 || !line.Option2) {
        Log::Warning(
            "StoryCardChoiceWin.UpdateUi() found a null option, It expects both to be non-null...otherwise wheres the "
            "card choice?");
        return false;
    }
    auto isOpen = [&](const GatedStoryDialogueOption& option) {
        return CampaignService::AreAllOutcomeRequirementsFulfilled(option.RequiredOutcomes, place.IsMastery,
                                                                   place.UserCampaign());
    };
    // Both are evaluated before the test, so that the warning can tell the state of each option.
    const bool first = isOpen(*line.Option1), second = isOpen(*line.Option2);
    if (!first || !second)
        Log::Warning(
            Format("UpdateUi.UpdateUi() at least one of the card choice outcomes weren't fulfilled, probably error in "
                   "campaign content setup?, option1OutcomesFulfilled:{0}, option2OutcomesFulfilled:{1}",
                   first, second));
    return first && second;
}

bool StoryCardChoiceWin::TryShow(const StoryPlace& place, const StoryDialogueData& line, Narrations narrations,
                                 std::function<void(int32_t side)> onChosen) {
    AnimationUtils::PlayStandardInAnimation(Object());
    // OffersBoth has to come first: it rules out null options before they are dereferenced here.
    // The in-animation is already running by now, so a refusal must hide the window at once.
    if (!OffersBoth(place, line) || !_sides[0]->TryUpdateChoiceUi(*line.Option1) ||
        !_sides[1]->TryUpdateChoiceUi(*line.Option2)) {
        StoryWidgets::HideAtOnce(Object());
        return false;
    }
    // The result animation of the last choice is still where it ended. Going to time 0 and
    // evaluating puts its objects back to their starting pose before it is stopped.
    if (std::optional<int32_t> last = std::exchange(_lastChoice, {})) {
        Director& result = *_resultAnimations[*last];
        result.SetTime(0);
        result.Evaluate();
        result.Stop();
    }
    // The background is the last picture of the chapter's film.
    if (Ptr<CinematicData> film =
            FindCinematic(CampaignService::GetChapterCinematicIdToLaunch(place, DialogueModalType::Intro)))
        StartRoutine(StoryWidgets::LoadPicture(_backgroundImage, film->EndImageFile));
    // Stored only after the checks, so the callback of a refused line is dropped without being
    // called.
    _narrations = std::move(narrations);
    _onChosen = std::move(onChosen);
    _cinematicPlayer->Object().SetActive(false);
    _inputBlocker->SetActive(false);

    // Has to follow TryUpdateChoiceUi, because GetSelectable answers gold or card by which of them
    // is active.
    UiSelectableUtils::NavigateInRow({_sides[0]->GetSelectable(), _sides[1]->GetSelectable()});
    GetComponent<QuorrinWindow>()->SelectAsDefault(&_sides[0]->GetSelectable()->Object());
    return true;
}

void StoryCardChoiceWin::Hide() {
    if (!Object().IsActiveSelf())
        return;
    DeckCard::HideHangers();
    AnimationUtils::PlayStandardOutAnimation(Object());
}

void StoryCardChoiceWin::SetBackgroundAlpha(float alpha) {
    Colour colour = _backgroundImage->Colour();
    colour.a = alpha;
    _backgroundImage->SetColour(colour);
}

void StoryCardChoiceWin::OnChoiceMade(int32_t side) {
    // A second press during the result would otherwise change _lastChoice and start the other
    // animation as well.
    if (_inputBlocker->IsActiveSelf())
        return;
    _inputBlocker->SetActive(true);
    _lastChoice = side;
    _resultAnimations[side]->Play();
    // The narration ends in OnVideoEnded, which leads to OnFinished. Without a narration no such
    // event is coming, so it is called directly.
    if (_narrations[side])
        StartRoutine(_cinematicPlayer->Initialize(_narrations[side], {.IgnoreVideo = true}));
    else
        OnFinished();
}

void StoryCardChoiceWin::OnFinished() {
    Hide();
    // The callback is taken out before it runs, so it is told once, and it may call TryShow again
    // without its new callback being cleared afterwards.
    if (auto tell = std::exchange(_onChosen, {}))
        tell(*_lastChoice);
}
