#pragma once

#include "engine/Singleton.h"

// Leads a new player to the main menu, and through it.
// STAND-IN
class MenuOnboardingProgress : public Singleton<MenuOnboardingProgress> {
    DESCRIBED(MenuOnboardingProgress, Component)

public:
    static int32_t GetOnboardingCampaignId() { return 838862610; }

    bool CheckProgress_IsMainMenuUnlocked() const { return true; }
    bool CheckProgress_HasSeenMainMenu() const { return true; }
    bool CheckProgres_IsShopTutorialComplete() const { return true; }
    bool CheckProgres_IsPackOpenTutorialComplete() const { return true; }

    bool HasAnyVisibleDoinkers() const { return false; }
    void OnRankedResultWinShown(bool /*canLoseStars*/, bool /*isTopTier*/, bool /*hasBonus*/, bool /*isSerpent*/) {}
    void GoToNextState() {}
    void OnEnterMainMenuState() {}
    bool CanStartShopTutorial(bool /*showLogs*/) const { return false; }
    bool TryStartShopTutorial() { return false; }
    bool TryStartPackOpenTutorial() { return false; }

    // --- The deck builder ---

    bool CheckProgress_IsDeckBuilderNoviceComplete() const { return true; }
    bool CheckProgress_IsDeckBuilderAdvancedComplete() const { return true; }
    bool CheckProgress_IsAnyDeckBuilderTutorialActive() const { return false; }

    void OnCollectionShown(Ref<::Transform> /*deckTile*/) {}
    void OnDeckEditorActivated() {}
    void OnDeckEditorNewDeck() {}
    void OnDeckEditorCardAdded(bool /*isTriColorCard*/) {}
    void OnDeckEditorFirstCardAdded() {}
    void OnDeckEditorSecondCardAdded() {}
    void OnDeckEditorThirdCardAdded() {}
    void OnDeckEditorCardCountMeetsMinimumRequirement(Ref<::Transform> /*deckViewButton*/,
                                                      Ref<::Transform> /*doneButton*/) {}
    void OnDeckEditorCardRemoved(Ref<::Transform> /*doneButton*/) {}
    void OnDeckEditorFinished() {}
    void OnDeckEditorCancelled() {}
    void OnSoulSummonShown() {}
    void OnSoulSightViewShown(Ref<::Transform> /*trapAllExtrasButton*/) {}
};
