#pragma once

#include <initializer_list>

#include "engine/Event.h"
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
    using Anchor = MenuOnboardingDoinkerManager::Anchor;

    // A hint that comes once is a line of MenuHints.cpp. The others belong to lessons of several steps.
    enum Moment {
        OnEnterSoloArenaState,
        OnSoloArenaClassSelect,
        OnSoloArenaDraftFirstPick,
        OnSoloArenaDraftSecondPick,
        OnSoloArenaDraftPrizePick,
        OnSoloArenaPlayScreenFromNothing,
        OnSoloArenaPlayScreenFromWin,
        OnSoloArenaPlayScreenFromLoss,
        OnEnterPlayerProfileState,
        OnRewardSoulGemShown,
        OnRewardTicketShown,
        OnSoulSummonShown,
        OnSoulSightViewShown,
        OnDeckEditorTriColorCardAdded,

        OnEnterShopState,
        OnShopPackOptionsShown,
        OnShopIndividualPackPurchaseShown,
        OnShopIndividualPackPurchaseBtnPressed,
        // Only after a purchase that succeeded; else it was refused.
        OnShopPackPurchaseComplete,
        OnShopPackPurchaseRefused,

        OnEnterPackOpenState,
        OnUnopenedPackShown,
        OnUnopenedPackGrabbed,
        OnPackOpened,
        OnPackRevealed,

        OnCollectionShown,
        OnDeckEditorActivated,
        OnDeckEditorNewDeck,
        OnDeckEditorCardAdded,
        OnDeckEditorFirstCardAdded,
        OnDeckEditorSecondCardAdded,
        OnDeckEditorThirdCardAdded,
        // With the button of the deck's view, and the one that ends.
        OnDeckEditorCardCountMeetsMinimumRequirement,
        OnDeckEditorCardRemoved,
        OnDeckEditorFinished,
        OnDeckEditorCancelled,
    };

    // A hint of content/game/doinkers.json that no rule knows, once for each player on this device.
    static void ShowOnce(const std::string& hint, const Target& target = {});

    static void Tell(Moment moment, Target target = {}, Target second = {});
    static void OnStoryPickerWinShown(Target storyButton);
    static void OnStoryPickerWinHidden();
    static void OnRankedResultWinShown(bool canLoseStars, bool isTopTier, bool hasBonus, bool isSerpent);

    static bool HasAnyVisibleDoinkers();
    static bool CheckProgress_IsAnyDeckBuilderTutorialActive();

    // --- For the lessons ---

    Event<Moment, const Target&, const Target&> OnTold;

    void Raise(HintEvent event, std::initializer_list<Anchor> anchors = {});
    // True when the flag was not set.
    bool RaiseOnce(NewPlayer::Flag flag, HintEvent event, std::initializer_list<Anchor> anchors = {});
    // For a hint about a dialog that has just opened.
    void ShowWithDialog(NewPlayer::Flag flag, HintEvent event, std::initializer_list<Anchor> anchors);
    // For targets that slide into place.
    void RaiseWhenAtRest(HintEvent event, Anchor anchor);
    void DeactivateAllActiveDoinkers();
    void ResetDoinkersByClientEventType(HintEvent event);

private:
    void OnRegistration() override;
    void FirstFrame() override { StartRoutine(SetUpTutorials()); }
    Routine SetUpTutorials();
    void TellOnce(Moment moment, const Target& target);
    Routine WaitForTargetTransformToStabilize(HintEvent event, Anchor anchor);

    // Those of the tutorials that the player has yet to see: MenuHintsRules.cpp.
    static std::vector<Ptr<DoinkerClientEventData>> PopulateDoinkerEvents();

    Ref<StateMachine> MenuStateMachine;

    Ref<MenuOnboardingDoinkerManager> _doinkerManager;
    RoutineHandle _targetWait;
};
