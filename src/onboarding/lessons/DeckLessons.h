/*
 * Declares the menu component that hears moments from MenuHints and advances two lessons, whose
 * progress its handlers share and which lasts no longer than the component.
 */
#pragma once

#include "menu/hints/MenuHints.h"
#include "onboarding/lessons/TutorialProgress.h"

class StateMachine;

// Teaches how to change a deck, and how to build one.
class DeckLessons : public Component {
    DESCRIBED(DeckLessons, Component)

    using Moment = MenuHints::Moment;
    using Target = MenuHints::Target;

    void Created() override;
    // The routine waits for the player's flags, so moments may reach HandleOnTold before the
    // learnt lessons are skipped.
    void FirstFrame() override { StartRoutine(SkipWhatIsLearnt()); }
    Routine SkipWhatIsLearnt();
    void HandleOnTold(Moment moment, const Target& target, const Target& second);
    void OnCollectionShown(const Target& deckTile);
    void OnDeckEditorCardCountMeetsMinimumRequirement(const Target& deckViewButton, const Target& doneButton);
    void OnDeckEditorFinished();
    void ResetUnfinishedDeckBuilderTutorials();

    Ref<StateMachine> MenuStateMachine;

    Ref<MenuHints> _hints;
    DeckBuilderNoviceTutorialProgress _deckBuilderNoviceTutorialProgress;
    DeckBuilderAdvancedTutorialProgress _deckBuilderAdvancedTutorialProgress;
};
