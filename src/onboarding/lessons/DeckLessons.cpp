/*
 * Turns the moments that MenuHints reports into steps of two staged lessons about decks, and
 * raises a hint when a step counts. HandleOnTold is the entry: most moments go through
 * OnStageAction, which accepts a stage once and in its turn, so a moment that comes early or twice
 * brings no hint. Progress is kept here in memory and wiped when the player breaks off, while the
 * flags of NewPlayer tell what the backend has confirmed. The two may differ for a while, which is
 * why several checks ask both.
 */
#include "onboarding/lessons/DeckLessons.h"

#include "menu/StateMachine.h"

using enum DoinkerClientEventType;
using NewPlayer::Flag;
using TargetType = DoinkerArrowTargetType;

DESCRIBE(DeckLessons, MenuStateMachine);

void DeckLessons::Created() {
    _hints = GetComponent<MenuHints>();
    _hints->OnTold.Add(this, &DeckLessons::HandleOnTold);
    // Answers from the progress kept here and not from the backend's flags, so a lesson counts as
    // complete as soon as its last stage is done.
    _hints->AreDeckLessonsComplete = [this] {
        return _deckBuilderNoviceTutorialProgress.IsComplete() && _deckBuilderAdvancedTutorialProgress.IsComplete();
    };
    // Leaving a menu state breaks a lesson off, and a half-finished one begins anew.
    MenuStateMachine->OnStateExited.Add(this, &DeckLessons::ResetUnfinishedDeckBuilderTutorials);
}

Routine DeckLessons::SkipWhatIsLearnt() {
    // Before the flags are known, the checks below could not tell a learnt lesson from a new one.
    co_await WaitUntil(&NewPlayer::IsKnown);
    if (NewPlayer::CheckProgress_IsDeckBuilderNoviceComplete())
        _deckBuilderNoviceTutorialProgress.SkipAll();
    if (NewPlayer::CheckProgress_IsDeckBuilderAdvancedComplete())
        _deckBuilderAdvancedTutorialProgress.SkipAll();
}

void DeckLessons::HandleOnTold(Moment moment, const Target& target, const Target& second) {
    // Both lambdas raise the hint that belongs to the moment, but only if the stage was accepted.
    // Removing a card before one was added, for example, finds AddCardToDeck undone, so neither
    // the progress nor the hints change.
    auto novice = [&](NoviceStage stage, std::initializer_list<MenuHints::Anchor> at = {}) {
        if (_deckBuilderNoviceTutorialProgress.OnStageAction(stage))
            _hints->Raise(MenuHints::HintEvent(moment), at);
    };
    auto advanced = [&](AdvancedStage stage) {
        if (_deckBuilderAdvancedTutorialProgress.OnStageAction(stage))
            _hints->Raise(MenuHints::HintEvent(moment));
    };
    switch (moment) {
        case MenuHints::OnCollectionShown:
            return OnCollectionShown(target);
        case MenuHints::OnDeckEditorActivated:
            return novice(NoviceStage::ActivateDeckEditor);
        case MenuHints::OnDeckEditorCardAdded:
            return novice(NoviceStage::AddCardToDeck);
        case MenuHints::OnDeckEditorCardRemoved:
            return novice(NoviceStage::RemoveCardFromDeck, {{TargetType::Menu_DeckEditor_DoneButton, target}});
        case MenuHints::OnDeckEditorNewDeck:
            // The reset has to come first. After a first new deck that was left unfinished,
            // ActivateNewDeckBuilder would still be done, and the call below would be refused
            // without a hint.
            ResetUnfinishedDeckBuilderTutorials();
            return advanced(AdvancedStage::ActivateNewDeckBuilder);
        case MenuHints::OnDeckEditorFirstCardAdded:
            return advanced(AdvancedStage::AddFirstCardToDeck);
        case MenuHints::OnDeckEditorSecondCardAdded:
            return advanced(AdvancedStage::AddSecondCardToDeck);
        case MenuHints::OnDeckEditorThirdCardAdded:
            return advanced(AdvancedStage::AddThirdCardToDeck);
        case MenuHints::OnDeckEditorCardCountMeetsMinimumRequirement:
            return OnDeckEditorCardCountMeetsMinimumRequirement(target, second);
        case MenuHints::OnDeckEditorFinished:
            return OnDeckEditorFinished();
        case MenuHints::OnDeckEditorCancelled:
        case MenuHints::OnDeckEditorEditDeckCancelled:
            return ResetUnfinishedDeckBuilderTutorials();
        default:
            return;
    }
}

void DeckLessons::OnCollectionShown(const Target& deckTile) {
    // The player may be back in the collection before the backend has confirmed the flag, so both are asked.
    if (NewPlayer::CheckProgress_IsDeckBuilderNoviceComplete() || _deckBuilderNoviceTutorialProgress.IsComplete())
        return;
    // The hint of the collection is not tied to an accepted stage: until the lesson is complete,
    // each visit starts it over and shows the hint again.
    _deckBuilderNoviceTutorialProgress.Reset();
    _hints->DeactivateAllActiveDoinkers();
    _hints->Raise(Menu_CollectionDeckBuilder_CollectionShown, {{TargetType::Menu_Collection_DeckList, deckTile}});
    // The novice progress may skip its first stage, so ActivateDeckEditor is accepted even if this
    // one was not reached.
    _deckBuilderNoviceTutorialProgress.OnStageAction(NoviceStage::SeeCollection);
}

// When the rest of the deck is filled up automatically, the stages of the second and third card are skipped.
void DeckLessons::OnDeckEditorCardCountMeetsMinimumRequirement(const Target& deckViewButton, const Target& doneButton) {
    DeckBuilderAdvancedTutorialProgress& progress = _deckBuilderAdvancedTutorialProgress;
    // The first card is accepted only after ActivateNewDeckBuilder, so this also keeps out a deck
    // that was opened for editing and happens to reach the minimum.
    if (progress.IsComplete() || !progress.IsStageComplete(AdvancedStage::AddFirstCardToDeck))
        return;
    progress.SkipAll();
    _hints->RaiseOnce(Flag::IsDeckBuilderAdvancedTutorialComplete,
                      Menu_CollectionDeckBuilder_DeckBuilderMinimumCardCountMet,
                      {{TargetType::Menu_DeckEditor_DeckViewButton, deckViewButton},
                       {TargetType::Menu_DeckEditor_DoneButton, doneButton}});
}

void DeckLessons::OnDeckEditorFinished() {
    // The hints of that moment speak of the open deck.
    _hints->ResetDoinkersByClientEventType(Menu_CollectionDeckBuilder_DeckBuilderMinimumCardCountMet);
    // Stays true once the lesson is complete, so this block runs again for later decks, whereas
    // OnStageAction returns true just the first time.
    if (_deckBuilderNoviceTutorialProgress.ArePreviousStagesComplete(NoviceStage::FinishEditingDeck)) {
        // After a refused flag, each further deck asks for it again.
        const bool endsNow = _deckBuilderNoviceTutorialProgress.OnStageAction(NoviceStage::FinishEditingDeck);
        _hints->RaiseOnce(Flag::IsDeckBuilderNoviceTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderFinished);
        // Hints of other subjects may still be read.
        if (endsNow)
            return;
    }
    // Hints are left standing only if the novice lesson is complete and the advanced one has come
    // at least as far as the third card.
    if (!_deckBuilderNoviceTutorialProgress.IsComplete() ||
        !_deckBuilderAdvancedTutorialProgress.ArePreviousStagesComplete(AdvancedStage::MinimumCardCountInDeck))
        ResetUnfinishedDeckBuilderTutorials();
}

// A finished lesson stays so while its flag is still asked for, and when that was refused.
void DeckLessons::ResetUnfinishedDeckBuilderTutorials() {
    const bool isNovice = !NewPlayer::CheckProgress_IsDeckBuilderNoviceComplete();
    const bool isAdvanced = !NewPlayer::CheckProgress_IsDeckBuilderAdvancedComplete();
    if (isNovice && !_deckBuilderNoviceTutorialProgress.IsComplete())
        _deckBuilderNoviceTutorialProgress.Reset();
    if (isAdvanced && !_deckBuilderAdvancedTutorialProgress.IsComplete())
        _deckBuilderAdvancedTutorialProgress.Reset();
    // Goes by the flags and not by the progress. If the novice lesson is finished here but its
    // flag was refused, the progress is kept and the hints still go.
    if (isNovice || isAdvanced)
        _hints->DeactivateAllActiveDoinkers();
}
