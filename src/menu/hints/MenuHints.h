#pragma once

#include <functional>
#include <initializer_list>

#include "engine/Singleton.h"
#include "menu/hints/MenuOnboardingDoinkerManager.h"
#include "menu/hints/NewPlayer.h"

class StateMachine;

// Hints for new players. Screens tell what happens on them, and need not know whether a hint is due.
class MenuHints : public Singleton<MenuHints> {
    DESCRIBED(MenuHints, Component)

public:
    // What a hint points at.
    using Target = Ref<::Transform>;
    using HintEvent = DoinkerClientEventType;
    // A target, with the name by which a hint's arrow knows it.
    using Anchor = MenuOnboardingDoinkerManager::Anchor;

    // What screens tell. Each moment is the event that shows its hints. The `SingleHints` of MenuHintsRules.cpp come by
    // themselves; all others belong to lessons of several steps, which listen to `OnTold`.
    enum Moment {
        OnEnterSoloArenaState = int32_t(HintEvent::Menu_EnterSoloArenaState),
        OnSoloArenaClassSelect = int32_t(HintEvent::Menu_SoloArenaState_ClassSelect),
        OnSoloArenaDraftFirstPick = int32_t(HintEvent::Menu_SoloArenaState_DraftFirstPick),
        OnSoloArenaDraftSecondPick = int32_t(HintEvent::Menu_SoloArenaState_DraftSecondPick),
        OnSoloArenaDraftPrizePick = int32_t(HintEvent::Menu_SoloArenaState_DraftPrizePick),
        OnSoloArenaPlayScreenFromNothing = int32_t(HintEvent::Menu_SoloArenaState_PlayScreenFromNothing),
        OnSoloArenaPlayScreenFromWin = int32_t(HintEvent::Menu_SoloArenaState_PlayScreenFromWin),
        OnSoloArenaPlayScreenFromLoss = int32_t(HintEvent::Menu_SoloArenaState_PlayScreenFromLoss),
        OnEnterPlayerProfileState = int32_t(HintEvent::Menu_EnterPlayerProfileState),
        OnRewardSoulGemShown = int32_t(HintEvent::Menu_Rewards_SoulGemShown),
        OnRewardTicketShown = int32_t(HintEvent::Menu_Rewards_TicketShown),
        OnSoulSummonShown = int32_t(HintEvent::Menu_CollectionDeckBuilder_SoulSummonShown),
        OnSoulSightViewShown = int32_t(HintEvent::Menu_CollectionDeckBuilder_SoulSightViewShown),
        OnDeckEditorTriColorCardAdded = int32_t(HintEvent::Menu_CollectionDeckBuilder_DeckBuilderTriColorCardAdded),

        OnEnterShopState = int32_t(HintEvent::Menu_EnterShopState),
        OnShopPackOptionsShown = int32_t(HintEvent::Menu_Shop_PackOptionsShown),
        OnShopIndividualPackPurchaseShown = int32_t(HintEvent::Menu_Shop_IndividualPackPurchaseShown),
        OnShopIndividualPackPurchaseBtnPressed = int32_t(HintEvent::Menu_Shop_IndividualPackPurchaseBtnPressed),
        // Only after a purchase that succeeded.
        OnShopPackPurchaseComplete = int32_t(HintEvent::Menu_Shop_IndividualPackPurchaseComplete),

        OnEnterPackOpenState = int32_t(HintEvent::Menu_EnterPackOpenState),
        OnUnopenedPackShown = int32_t(HintEvent::Menu_PackOpenState_UnopenedPackShown),
        OnUnopenedPackGrabbed = int32_t(HintEvent::Menu_PackOpenState_PackGrabbed),
        OnPackOpened = int32_t(HintEvent::Menu_PackOpenState_PackOpened),
        OnPackRevealed = int32_t(HintEvent::Menu_PackOpenState_PackCardsRevealed),

        OnCollectionShown = int32_t(HintEvent::Menu_CollectionDeckBuilder_CollectionShown),
        OnDeckEditorActivated = int32_t(HintEvent::Menu_CollectionDeckBuilder_DeckBuilderActivated),
        OnDeckEditorNewDeck = int32_t(HintEvent::Menu_CollectionDeckBuilder_DeckBuilderNewDeck),
        OnDeckEditorCardAdded = int32_t(HintEvent::Menu_CollectionDeckBuilder_DeckBuilderAnyCardAdded),
        OnDeckEditorFirstCardAdded = int32_t(HintEvent::Menu_CollectionDeckBuilder_DeckBuilderFirstCardAdded),
        OnDeckEditorSecondCardAdded = int32_t(HintEvent::Menu_CollectionDeckBuilder_DeckBuilderSecondCardAdded),
        OnDeckEditorThirdCardAdded = int32_t(HintEvent::Menu_CollectionDeckBuilder_DeckBuilderThirdCardAdded),
        // Told with what its hints point at: the deck's tile, and the button that ends the editor.
        OnDeckEditorCardCountMeetsMinimumRequirement =
            int32_t(HintEvent::Menu_CollectionDeckBuilder_DeckBuilderMinimumCardCountMet),
        OnDeckEditorCardRemoved = int32_t(HintEvent::Menu_CollectionDeckBuilder_DeckBuilderCardRemoved),
        OnDeckEditorFinished = int32_t(HintEvent::Menu_CollectionDeckBuilder_DeckBuilderFinished),

        // Moments without hints of their own: they only end or repeat a lesson.
        OnShopPackPurchaseRefused = -1,
        OnDeckEditorCancelled = -2,
        OnDeckEditorEditDeckCancelled = -3,
        // Many packs were to be opened at once, and have stayed closed.
        OnPackOpeningRefused = -4,
    };

    struct RankedResult {
        bool CanLoseStars = false;
        bool IsTopTier = false;
        bool HasBonus = false;
        bool IsSerpent = false;
    };

    // A hint of content/GameConfiguration/doinkers.json that no rule knows, once for each player on this device.
    static void ShowOnce(const std::string& hint, const Target& target = {});

    static void Tell(Moment moment, Target target = {}, Target second = {});
    static void OnStoryPickerWinShown(Target storyButton);
    static void OnStoryPickerWinHidden();
    static void OnRankedResultWinShown(RankedResult result);

    static bool HasAnyVisibleDoinkers() { return Instance() && Instance()->_doinkerManager->HasAnyVisibleDoinkers(); }
    static bool CheckProgress_IsAnyDeckBuilderTutorialActive();

    // --- For the lessons ---

    Event<Moment, const Target&, const Target&> OnTold;
    std::function<bool()> AreDeckLessonsComplete;

    void Raise(HintEvent event, std::initializer_list<Anchor> anchors = {});
    // Does nothing, and answers false, when the flag is set already.
    bool RaiseOnce(NewPlayer::Flag flag, HintEvent event, std::initializer_list<Anchor> anchors = {});
    // For targets that slide into place.
    void RaiseWhenAtRest(HintEvent event, Anchor anchor);
    void DeactivateAllActiveDoinkers();
    void ResetDoinkersByClientEventType(HintEvent event) { _doinkerManager->ResetDoinkersByClientEventType(event); }

private:
    void OnRegistration() override;
    void FirstFrame() override { StartRoutine(SetUpTutorials()); }
    Routine SetUpTutorials();
    void TellOnce(HintEvent event, const Target& target);
    Routine WaitForTargetTransformToStabilize(HintEvent event, Anchor anchor);

    // The rules of tutorials that the player has yet to see: MenuHintsRules.cpp.
    static std::vector<Ptr<DoinkerClientEventData>> PopulateDoinkerEvents();

    Ref<StateMachine> MenuStateMachine;

    Ref<MenuOnboardingDoinkerManager> _doinkerManager;
    RoutineHandle _targetWait;
};
