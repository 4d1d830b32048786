#pragma once

#include <memory>

#include "engine/Singleton.h"

// Leads a new player to the main menu, and through it. Screens call its hooks at the telling moments; each hook knows
// by itself whether it is due.
class MenuOnboardingProgress : public Singleton<MenuOnboardingProgress> {
    DESCRIBED(MenuOnboardingProgress, Component)

public:
    // What a hint points at.
    using Target = Ref<::Transform>;

    static constexpr const char* ShopIndividualPackItemKey_ = "packs_core_1";

    static int32_t GetOnboardingCampaignId() { return 838862610; }

    bool CheckProgress_IsMainMenuUnlocked() const { return true; }
    bool CheckProgress_HasSeenMainMenu() const { return true; }
    bool CheckProgress_HasSelectedAvatar() const { return true; }
    bool CheckProgres_IsShopTutorialComplete() const { return true; }
    bool CheckProgres_IsPackOpenTutorialComplete() const { return true; }
    bool CheckProgress_IsDeckBuilderNoviceComplete() const { return true; }
    bool CheckProgress_IsDeckBuilderAdvancedComplete() const { return true; }
    bool CheckProgress_IsAnyDeckBuilderTutorialActive() const { return false; }
    bool IsOnboardingComplete() const { return true; }
    bool HasAnyVisibleDoinkers() const { return false; }

    void GoToNextState() {}
    void TransitionToIntroCinematic() {}
    void OnAvatarSelected() {}
    void OnEnterMainMenuState() {}
    bool TryStartDailyQuestTutorial() { return false; }

    bool CanStartShopTutorial(bool /*showLogs*/) const { return false; }
    bool TryStartShopTutorial() { return false; }
    void OnEnterShopState(Ref<SceneObject> /*storeWin*/) {}
    void OnShopPackOptionsShown(Target /*item*/) {}
    void OnShopIndividualPackPurchaseShown(Target /*goldPurchaseButton*/) {}
    void OnShopIndividualPackPurchaseBtnPressed() {}
    // Only after a purchase that succeeded.
    void OnShopPackPurchaseComplete() {}

    bool TryStartPackOpenTutorial() { return false; }
    void OnEnterPackOpenState() {}
    void OnUnopenedPackShown(Target /*pack*/) {}
    void OnUnopenedPackGrabbed(Target /*dropTarget*/) {}
    void OnPackOpened() {}
    void OnPackRevealed() {}

    void OnCollectionShown(Target /*deckTile*/) {}
    void OnDeckEditorActivated() {}
    void OnDeckEditorNewDeck() {}
    void OnDeckEditorCardAdded(bool /*isTriColorCard*/) {}
    void OnDeckEditorFirstCardAdded() {}
    void OnDeckEditorSecondCardAdded() {}
    void OnDeckEditorThirdCardAdded() {}
    void OnDeckEditorCardCountMeetsMinimumRequirement(Target /*deckViewButton*/, Target /*doneButton*/) {}
    void OnDeckEditorCardRemoved(Target /*doneButton*/) {}
    void OnDeckEditorFinished() {}
    void OnDeckEditorCancelled() {}
    void OnSoulSummonShown() {}
    void OnSoulSightViewShown(Target /*trapAllExtrasButton*/) {}

    void OnEnterSoloArenaState() {}
    void OnSoloArenaClassSelect() {}
    void OnSoloArenaDraftFirstPick() {}
    void OnSoloArenaDraftSecondPick() {}
    void OnSoloArenaDraftPrizePick() {}
    void OnSoloArenaPlayScreenFromNothing() {}
    void OnSoloArenaPlayScreenFromWin() {}
    void OnSoloArenaPlayScreenFromLoss() {}
    void OnSoloArenaComplete() {}
    void OnEnterPlayerProfileState(Target /*titlesTab*/) {}
    void OnRewardSoulGemShown() {}
    void OnRewardTicketShown() {}
    void OnStoryPickerWinShown(Target /*storyButton*/) {}
    void OnStoryPickerWinHidden() {}
    void OnRankedResultWinShown(bool /*canLoseStars*/, bool /*isTopTier*/, bool /*hasBonus*/, bool /*isSerpent*/) {}

    static bool IsNPEQuest(int32_t /*questHash*/) { return false; }
    bool HasSeenAllOnboardingQuests() const { return true; }
    // 0 for none.
    int32_t GetNewQuestToShow() const { return 0; }
    void OnNewQuestSeen(int32_t /*questId*/) {}
};
