#pragma once

#include "config/ResourceIds.h"

// The hints that lead a new player: arrows, text boxes, voice lines and highlights, and when they come and go.

// The arrow points this way, so it stands on the other side of its target.
ENUM(DoinkerArrowDirection, int32_t, Right, Down, Left, Up);

ENUM(DoinkerArrowTargetType, int32_t, None, HandCard, HandCardLast, DragCard, OpponentAvatarHealth, PlayerAvatarHealth,
     EndTurnButton, MagicaIndicator, MagicaRing, LanePlayerLeft, LanePlayerRight, LanePlayerBoth, LaneOpponentLeft,
     LaneOpponentRight, LaneOppontentBoth, OpponentBoardCards, OpponentBoardCardAnyAttack, PlayerBoardCards,
     HandInspectionCardAny, HandInspectionCardSpecific, OpponentBoardInspectionCardAny,
     OpponentBoardInspectionCardSpecific, Menu_BackButton, Menu_PackOpenState_UnopenedPack,
     Menu_PackOpenState_OpenLocation, Menu_MainMenuState_ProfileButton, Menu_PlayerProfileState_TitleStats,
     Menu_PlayWin_EditDeckButton, Menu_Collection_DeckList, Menu_DeckEditor_DoneButton, Menu_DeckEditor_DeckViewButton,
     Menu_DeckEditor_SoulTrapExtraButton, Menu_StoryPicker_StoryButton, Menu_Shop_IndividualPacksButton,
     Menu_Shop_PurchasePackButton, Menu_TopBar_OpenPacksButton, Menu_ShopButton, Menu_PlayBtn, Menu_DailyQuests);

// `Confirm` waits for its button, the others end with any click.
ENUM(TutorialTextBoxStyle, int32_t, None, Basic, Negative, Confirm, Glow);

ENUM(TutorialVisualElementMode, int32_t, None, Blocker, Highlight);

// Events of `SoloArenaState` also happen in the versus arena.
ENUM(DoinkerClientEventType, int32_t, None, HandSetDragCard, EndTurnButtonPressed, PlayerStartTargetingDrag,
     AttemptEndTurnButtonPress, AttemptBoardStartTargetingDrag, AttemptAttackCard, Menu_EnterMainMenuState,
     Menu_EnterSoloArenaState, Menu_EnterPackOpenState, Menu_ExitPackOpenState, Menu_EnterPlayerProfileState,
     Menu_EnterShopState, Menu_PackOpenState_UnopenedPackShown, Menu_PackOpenState_PackGrabbed,
     Menu_PackOpenState_PackOpened, Menu_PackOpenState_PackCardsRevealed, Menu_SoloArenaState_ClassSelect,
     Menu_SoloArenaState_DraftFirstPick, Menu_SoloArenaState_DraftSecondPick, Menu_SoloArenaState_DraftPrizePick,
     Menu_SoloArenaState_PlayScreenFromNothing, Menu_SoloArenaState_PlayScreenFromWin,
     Menu_SoloArenaState_PlayScreenFromLoss, Menu_PlayWinShown, Menu_StoryPickerWinShown,
     Menu_CollectionDeckBuilder_CollectionShown, Menu_CollectionDeckBuilder_DeckBuilderActivated,
     Menu_CollectionDeckBuilder_DeckBuilderFirstCardAdded, Menu_CollectionDeckBuilder_DeckBuilderSecondCardAdded,
     Menu_CollectionDeckBuilder_DeckBuilderThirdCardAdded, Menu_CollectionDeckBuilder_DeckBuilderAnyCardAdded,
     Menu_CollectionDeckBuilder_DeckBuilderCardRemoved, Menu_CollectionDeckBuilder_DeckBuilderFinished,
     Menu_CollectionDeckBuilder_DeckBuilderNewDeck, Menu_CollectionDeckBuilder_DeckBuilderMinimumCardCountMet,
     Menu_CollectionDeckBuilder_DeckBuilderTriColorCardAdded, Menu_CollectionDeckBuilder_SoulSummonShown,
     Menu_CollectionDeckBuilder_SoulSightViewShown, Menu_Rewards_SoulGemShown, Menu_Rewards_TicketShown,
     Menu_Rewards_NewQuestShown, Menu_ShopTutorialStarted, Menu_Shop_PackOptionsShown,
     Menu_Shop_IndividualPackPurchaseShown, Menu_Shop_IndividualPackPurchaseBtnPressed,
     Menu_Shop_IndividualPackPurchaseComplete, Menu_PackOpenTutorialStarted, Menu_MainMenuWelcomePopupClosed,
     Menu_DailyQuestTutorialStarted, Menu_HasSeenRankedResult, Menu_HasSeenRankedLossEnabledStar,
     Menu_HasSeenRankedLegendary, Menu_HasSeenRankedSerpent, Menu_HasSeenRankedBonus, Menu_EarlyVsAttempt);

// What must hold for an input to pass.
ENUM(ClientRestrictionRequirement, int32_t, None, HandExhausted, BoardAttacksExhausted, OnlyAttackCreature,
     OnlyAttackAvatar);

// Switches an element of a menu while a hint is active.
struct TutorialVisualElementData {
    DESCRIBED(TutorialVisualElementData)

    std::string ElementName;
    TutorialVisualElementMode Mode = TutorialVisualElementMode::None;
};

// Places count from the canvas's middle; its edges lie at 1 and -1.
struct DoinkerData : Record {
    DESCRIBED(DoinkerData, Record)

    UniqueResourceId ResourceId;
    DoinkerArrowTargetType ArrowTargetType = DoinkerArrowTargetType::None;
    DoinkerArrowDirection ArrowDirection = DoinkerArrowDirection::Right;
    TutorialTextBoxStyle TextBoxStyle = TutorialTextBoxStyle::None;
    float TextBoxXLocation = 0;
    float TextBoxYLocation = 0;
    bool HasMobileLocation = false;
    float MobileTextBoxXLocation = 0;
    float MobileTextBoxYLocation = 0;
    LocalizedStringKey TextBoxContentsKey;
    std::string AudioReference;
    uint32_t ContentPackIndex = 0;
    // The card that a target for one specific card means.
    int32_t IntValue1 = 0;
    std::vector<TutorialVisualElementData> VisualElementData;
};

// Shows a hint, hides another, or both, when something happens.
struct DoinkerClientEventData : Record {
    DESCRIBED(DoinkerClientEventData, Record)

    DoinkerClientEventType EventType = DoinkerClientEventType::None;
    // In which turn of a match it happens; 0 = in any.
    int32_t TurnCount = 0;
    UniqueResourceReference DoinkerToShow;
    UniqueResourceReference DoinkerToHide;
};

// Refuses an input of a scripted match and explains why.
struct ClientRestrictionData {
    DESCRIBED(ClientRestrictionData)

    DoinkerClientEventType EventType = DoinkerClientEventType::None;
    ClientRestrictionRequirement RequirementType = ClientRestrictionRequirement::None;
    // 0 for any turn.
    int32_t TurnCount = 0;
    UniqueResourceReference DoinkerToShow;
};
