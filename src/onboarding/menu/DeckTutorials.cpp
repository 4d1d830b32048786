/*
 * Leads the player through the deck builder with hints and points out crafting when there is
 * something to do there. The novice tutorial covers a change to a deck, the advanced one a new
 * deck, and each has a progress object that takes its stages through OnStageAction. Most handlers
 * raise their hint only if that call accepts the stage, so events out of order pass without one.
 * The end of a tutorial is raised together with a profile flag, and leaving the editor early
 * resets what isn't finished.
 */
#include "onboarding/MenuOnboardingProgress.h"
#include "onboarding/menu/MenuOnboardingDoinkerManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/Crafting.h"

using enum DoinkerClientEventType;

constexpr int32_t ExtrasWorthAHint = 10;

// The profile flags and the local progress are asked separately, because the local progress may be
// complete before the backend has confirmed the flag. If neither pair is complete, visible hints
// decide.
bool MenuOnboardingProgress::CheckProgress_IsAnyDeckBuilderTutorialActive() const {
    if (CheckProgress_IsDeckBuilderNoviceComplete() && CheckProgress_IsDeckBuilderAdvancedComplete())
        return false;
    if (_deckBuilderNoviceTutorialProgress.IsComplete() && _deckBuilderAdvancedTutorialProgress.IsComplete())
        return false;
    return HasAnyVisibleDoinkers();
}

// A tutorial whose flag is set keeps its progress. The active hints all go as soon as one of the
// two flags is missing, whichever tutorial they belong to.
void MenuOnboardingProgress::ResetUnfinishedDeckBuilderTutorials() {
    if (!CheckProgress_IsDeckBuilderNoviceComplete())
        _deckBuilderNoviceTutorialProgress.Reset();
    if (!CheckProgress_IsDeckBuilderAdvancedComplete())
        _deckBuilderAdvancedTutorialProgress.Reset();
    if (!CheckProgress_IsDeckBuilderNoviceComplete() || !CheckProgress_IsDeckBuilderAdvancedComplete())
        _doinkerManager->DeactivateAllActiveDoinkers();
}

// --- Changing a deck ---

void MenuOnboardingProgress::OnCollectionShown(Target deckTile) {
    // The collection is back before the backend has answered to the flag.
    if (CheckProgress_IsDeckBuilderNoviceComplete() || _deckBuilderNoviceTutorialProgress.IsComplete())
        return;
    // Each return to the collection starts the novice tutorial again from its first stage, with
    // the old hints cleared before the new one is raised.
    _deckBuilderNoviceTutorialProgress.Reset();
    _doinkerManager->DeactivateAllActiveDoinkers();
    Raise(Menu_CollectionDeckBuilder_CollectionShown, {{TargetType::Menu_Collection_DeckList, deckTile}});
    _deckBuilderNoviceTutorialProgress.OnStageAction(NoviceStage::SeeCollection);
}

void MenuOnboardingProgress::OnDeckEditorActivated() {
    if (_deckBuilderNoviceTutorialProgress.OnStageAction(NoviceStage::ActivateDeckEditor))
        Raise(Menu_CollectionDeckBuilder_DeckBuilderActivated);
}

void MenuOnboardingProgress::OnDeckEditorCardAdded(bool isTriColorCard) {
    // The novice stage comes first, so one card can't raise both hints. The hint for three colors
    // waits until the novice flag is set.
    if (_deckBuilderNoviceTutorialProgress.OnStageAction(NoviceStage::AddCardToDeck))
        Raise(Menu_CollectionDeckBuilder_DeckBuilderAnyCardAdded);
    else if (isTriColorCard && CheckProgress_IsDeckBuilderNoviceComplete())
        RaiseOnce(Flag::HasMadeTriColorDeck, Menu_CollectionDeckBuilder_DeckBuilderTriColorCardAdded);
}

void MenuOnboardingProgress::OnDeckEditorCardRemoved(Target doneButton) {
    if (_deckBuilderNoviceTutorialProgress.OnStageAction(NoviceStage::RemoveCardFromDeck))
        Raise(Menu_CollectionDeckBuilder_DeckBuilderCardRemoved,
              {{TargetType::Menu_DeckEditor_DoneButton, doneButton}});
}

void MenuOnboardingProgress::OnDeckEditorFinished() {
    // With the novice flag set, only the advanced tutorial can still be under way. Without it, the
    // editor was either left at the right stage, which ends the novice tutorial, or too early,
    // which resets it.
    if (CheckProgress_IsDeckBuilderNoviceComplete()) {
        // Leaving before the deck has reached its minimum starts the advanced tutorial over. Once
        // the earlier stages are complete, nothing is reset and the hints stay.
        if (!_deckBuilderAdvancedTutorialProgress.ArePreviousStagesComplete(AdvancedStage::MinimumCardCountInDeck))
            ResetUnfinishedDeckBuilderTutorials();
    } else if (_deckBuilderNoviceTutorialProgress.OnStageAction(NoviceStage::FinishEditingDeck)) {
        RaiseOnce(Flag::IsDeckBuilderNoviceTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderFinished);
    } else {
        ResetUnfinishedDeckBuilderTutorials();
    }
}

// --- A new deck ---

void MenuOnboardingProgress::OnDeckEditorNewDeck() {
    // Has to come before the stage action, because it would wipe out the stage just reached. It
    // also drops a novice tutorial that was left halfway.
    ResetUnfinishedDeckBuilderTutorials();
    if (_deckBuilderAdvancedTutorialProgress.OnStageAction(AdvancedStage::ActivateNewDeckBuilder))
        Raise(Menu_CollectionDeckBuilder_DeckBuilderNewDeck);
}

// This stage is also the condition for the hint at the minimum card count, so without it the
// advanced tutorial can't end.
void MenuOnboardingProgress::OnDeckEditorFirstCardAdded() {
    if (_deckBuilderAdvancedTutorialProgress.OnStageAction(AdvancedStage::AddFirstCardToDeck))
        Raise(Menu_CollectionDeckBuilder_DeckBuilderFirstCardAdded);
}

void MenuOnboardingProgress::OnDeckEditorSecondCardAdded() {
    if (_deckBuilderAdvancedTutorialProgress.OnStageAction(AdvancedStage::AddSecondCardToDeck))
        Raise(Menu_CollectionDeckBuilder_DeckBuilderSecondCardAdded);
}

void MenuOnboardingProgress::OnDeckEditorThirdCardAdded() {
    if (_deckBuilderAdvancedTutorialProgress.OnStageAction(AdvancedStage::AddThirdCardToDeck))
        Raise(Menu_CollectionDeckBuilder_DeckBuilderThirdCardAdded);
}

// A deck that is filled up for the player skips the second and the third card.
void MenuOnboardingProgress::OnDeckEditorCardCountMeetsMinimumRequirement(Target deckViewButton, Target doneButton) {
    DeckBuilderAdvancedTutorialProgress& progress = _deckBuilderAdvancedTutorialProgress;
    // The count can be met in a deck that didn't go through this tutorial, so at least the first
    // card must have been added within it. The check for completion keeps the end from being
    // raised again.
    if (progress.IsComplete() || !progress.IsStageComplete(AdvancedStage::AddFirstCardToDeck))
        return;
    progress.SkipAll();
    RaiseOnce(Flag::IsDeckBuilderAdvancedTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderMinimumCardCountMet,
              {{TargetType::Menu_DeckEditor_DeckViewButton, deckViewButton},
               {TargetType::Menu_DeckEditor_DoneButton, doneButton}});
}

// --- Crafting ---

void MenuOnboardingProgress::OnSoulSummonShown() {
    Ref<Crafting> crafting = ServicesManager::Instance()->Crafting;
    // No card type may be chosen yet, and a type that can't be crafted gives no reason for the
    // hint. The flag stays unset then, so a later visit can still show it.
    if (crafting && crafting->CurrentCardType() && crafting->CurrentCardType()->CanCraft)
        RaiseOnce(Flag::HasSeenSoulSummon, Menu_CollectionDeckBuilder_SoulSummonShown);
}

void MenuOnboardingProgress::OnSoulSightViewShown(Target trapAllExtrasButton) {
    // Checked first to spare the report, which is generated anew on each call below.
    if (Has(Flag::HasSeenSoulTrapExtras))
        return;
    Crafting& crafting = *ServicesManager::Instance()->Crafting;
    crafting.GenerateSoulTrapExtrasReport(Crafting::SoulTrapPriority::TrapAll);
    const auto& extras = crafting.SoulTrapExtrasReport();
    // Extras of all four rarities count alike: 6 common, 3 rare and 1 epic make 10 and raise the
    // hint, while 9 don't.
    if (extras.numCommon + extras.numRare + extras.numEpic + extras.numLegendary >= ExtrasWorthAHint) {
        RaiseOnce(Flag::HasSeenSoulTrapExtras, Menu_CollectionDeckBuilder_SoulSightViewShown,
                  {{TargetType::Menu_DeckEditor_SoulTrapExtraButton, trapAllExtrasButton}});
    }
}
