/*
 * Holds the menu's hints as two tables and turns them into behaviour. Rules says which event shows
 * or ends which hint, and under which flag; PopulateDoinkerEvents hands the rules that the player
 * still needs to the hint manager. SingleHints lists the events that need no lesson, and TellOnce
 * raises such an event when its conditions hold. The tables are joined by the event: TellOnce
 * takes the flag to set from Rules, so an event in SingleHints needs a rule there as well.
 */
#include "menu/hints/MenuHints.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/Crafting.h"

namespace {

using NewPlayer::Flag;
using enum DoinkerClientEventType;
using TargetType = DoinkerArrowTargetType;

// Goes into TurnCount and marks a rule as the continuation of an event whose first box has been
// confirmed. Each event with such rules also has one with the default 0, which opens the sequence.
// Several continuations may share the step, as DoinkerMenuProfileTitleStats2 and
// DoinkerMenuProfileTitleStats3 do.
constexpr int32_t AfterConfirm = 1;

// The rules of lessons. A hint stays on the screen when a later rule names it in `Hide`; that rule ends it.
constexpr struct {
    // The rule holds for players without it.
    Flag Seen;
    // Several rules may share an event, but then they must share the flag too, because TellOnce
    // reads it from the first rule that matches.
    DoinkerClientEventType Event;
    // The unique name of the hint in the content, from which PopulateDoinkerEvents gets the id.
    const char* Show;
    // More than one rule may end the same hint, and the first of their events to come does it.
    // DoinkerMenuShopBtnCTA, for example, is ended by Menu_EnterShopState or by
    // Menu_Shop_PackOptionsShown, whichever the player reaches first.
    const char* Hide = "";
    int32_t TurnCount = 0;
} Rules[] = {
    {Flag::HasSeenMainMenu, Menu_EnterMainMenuState, "DoinkerMenuMainMenuPlayBtn"},
    {Flag::HasSeenMainMenu, Menu_MainMenuWelcomePopupClosed, "", "DoinkerMenuMainMenuPlayBtn"},
    {Flag::IsDailyQuestTutorialComplete, Menu_DailyQuestTutorialStarted, "DoinkerMenuDailyQuests1"},
    {Flag::IsDailyQuestTutorialComplete, Menu_DailyQuestTutorialStarted, "DoinkerMenuDailyQuests2", "", AfterConfirm},
    {Flag::HasSeenPlayerProfile, Menu_EnterPlayerProfileState, "DoinkerMenuProfileTitleStats1"},
    {Flag::HasSeenPlayerProfile, Menu_EnterPlayerProfileState, "DoinkerMenuProfileTitleStats2", "", AfterConfirm},
    {Flag::HasSeenPlayerProfile, Menu_EnterPlayerProfileState, "DoinkerMenuProfileTitleStats3", "", AfterConfirm},
    {Flag::HasSeenSoloArenaIntro, Menu_EnterSoloArenaState, "DoinkerMenuArenaIntro"},
    {Flag::HasSeenSoloArenaClassSelect, Menu_SoloArenaState_ClassSelect, "DoinkerMenuArenaClassSelect"},
    {Flag::HasSeenSoloArenaDraftScreen, Menu_SoloArenaState_DraftFirstPick, "DoinkerMenuArenaDraftFirstPick"},
    {Flag::HasSeenSoloArenaDraftSecondPick, Menu_SoloArenaState_DraftSecondPick, "DoinkerMenuArenaDraftSecondPick"},
    {Flag::HasSeenSoloArenaPlayScreen, Menu_SoloArenaState_PlayScreenFromNothing, "DoinkerMenuArenaPlayScreenIntro"},
    {Flag::HasSeenSoloArenaDraftPrize, Menu_SoloArenaState_DraftPrizePick, "DoinkerMenuArenaDraftPrize"},
    {Flag::HasSeenSoloArenaPlayScreenAfterWin, Menu_SoloArenaState_PlayScreenFromWin, "DoinkerMenuArenaPlayScreenWin"},
    {Flag::HasSeenSoloArenaPlayScreenAfterLoss, Menu_SoloArenaState_PlayScreenFromLoss,
     "DoinkerMenuArenaPlayScreenLose"},
    {Flag::IsShopTutorialComplete, Menu_ShopTutorialStarted, "DoinkerMenuShopBtnCTA"},
    {Flag::IsShopTutorialComplete, Menu_EnterShopState, "", "DoinkerMenuShopBtnCTA"},
    {Flag::IsShopTutorialComplete, Menu_Shop_PackOptionsShown, "DoinkerMenuShopIndividualPacks",
     "DoinkerMenuShopBtnCTA"},
    {Flag::IsShopTutorialComplete, Menu_Shop_IndividualPackPurchaseShown, "DoinkerMenuShopPurchasePack",
     "DoinkerMenuShopIndividualPacks"},
    {Flag::IsShopTutorialComplete, Menu_Shop_IndividualPackPurchaseBtnPressed, "", "DoinkerMenuShopPurchasePack"},
    {Flag::IsPackOpenTutorialComplete, Menu_PackOpenTutorialStarted, "DoinkerMenuOpenPacks"},
    {Flag::IsPackOpenTutorialComplete, Menu_EnterPackOpenState, "", "DoinkerMenuOpenPacks"},
    {Flag::IsPackOpenTutorialComplete, Menu_PackOpenState_UnopenedPackShown, "DoinkerMenuPackOpenUnopenedPack",
     "DoinkerMenuOpenPacks"},
    {Flag::IsPackOpenTutorialComplete, Menu_PackOpenState_PackGrabbed, "DoinkerMenuPackOpenOpenLocation",
     "DoinkerMenuPackOpenUnopenedPack"},
    {Flag::IsPackOpenTutorialComplete, Menu_PackOpenState_PackCardsRevealed, "DoinkerMenuBackButton",
     "DoinkerMenuPackOpenOpenLocation"},
    {Flag::IsPackOpenTutorialComplete, Menu_PackOpenState_PackOpened, "", "DoinkerMenuPackOpenOpenLocation"},
    {Flag::IsPackOpenTutorialComplete, Menu_ExitPackOpenState, "", "DoinkerMenuBackButton"},
    {Flag::IsDeckBuilderNoviceTutorialComplete, Menu_CollectionDeckBuilder_CollectionShown,
     "DoinkerMenuCollectionEditDeck"},
    {Flag::IsDeckBuilderNoviceTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderActivated,
     "DoinkerMenuDeckEditorModDeck1Split1", "DoinkerMenuCollectionEditDeck"},
    {Flag::IsDeckBuilderNoviceTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderActivated,
     "DoinkerMenuDeckEditorModDeck1Split2", "DoinkerMenuDeckEditorModDeck1Split1", AfterConfirm},
    // There is no hint ModDeck1 to hide. The box before this one has ended with its confirmation.
    {Flag::IsDeckBuilderNoviceTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderActivated,
     "DoinkerMenuDeckEditorModDeck2", "DoinkerMenuDeckEditorModDeck1", AfterConfirm},
    {Flag::IsDeckBuilderNoviceTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderAnyCardAdded,
     "DoinkerMenuDeckEditorModDeck3", "DoinkerMenuDeckEditorModDeck2"},
    {Flag::IsDeckBuilderNoviceTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderCardRemoved,
     "DoinkerMenuDeckEditorModDeck4", "DoinkerMenuDeckEditorModDeck3"},
    {Flag::IsDeckBuilderNoviceTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderFinished, "",
     "DoinkerMenuDeckEditorModDeck4"},
    {Flag::IsDeckBuilderAdvancedTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderNewDeck,
     "DoinkerMenuDeckEditorNewDeck1"},
    {Flag::IsDeckBuilderAdvancedTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderFirstCardAdded,
     "DoinkerMenuDeckEditorNewDeck2", "DoinkerMenuDeckEditorNewDeck1"},
    {Flag::IsDeckBuilderAdvancedTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderSecondCardAdded,
     "DoinkerMenuDeckEditorNewDeck3", "DoinkerMenuDeckEditorNewDeck2"},
    {Flag::IsDeckBuilderAdvancedTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderThirdCardAdded, "",
     "DoinkerMenuDeckEditorNewDeck3"},
    {Flag::IsDeckBuilderAdvancedTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderMinimumCardCountMet,
     "DoinkerMenuDeckEditorNewDeck4", "DoinkerMenuDeckEditorNewDeck3"},
    {Flag::IsDeckBuilderAdvancedTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderMinimumCardCountMet, "",
     "DoinkerMenuDeckEditorNewDeck2"},
    {Flag::IsDeckBuilderAdvancedTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderMinimumCardCountMet,
     "DoinkerMenuDeckEditorNewDeck5A", "", AfterConfirm},
    {Flag::IsDeckBuilderAdvancedTutorialComplete, Menu_CollectionDeckBuilder_DeckBuilderMinimumCardCountMet,
     "DoinkerMenuDeckEditorNewDeck5B", "", AfterConfirm},
    {Flag::HasSeenQuest_CompleteKVLAct2, Menu_Rewards_NewQuestShown, "DoinkerFirstQuestShown"},
    {Flag::HasSeenRewardSoulGem, Menu_Rewards_SoulGemShown, "DoinkerMenuRewardSoulGem"},
    {Flag::HasSeenSoulSummon, Menu_CollectionDeckBuilder_SoulSummonShown, "DoinkerMenuDeckEditorSoulSummon"},
    {Flag::HasSeenSoulTrapExtras, Menu_CollectionDeckBuilder_SoulSightViewShown, "DoinkerMenuDeckEditorSoulTrapExtras"},
    {Flag::HasSeenRewardTicket, Menu_Rewards_TicketShown, "DoinkerMenuRewardTicket"},
    {Flag::HasSeenStoryPickerWin, Menu_StoryPickerWinShown, "DoinkerMenuStoryPickerWinButton"},
    {Flag::HasMadeTriColorDeck, Menu_CollectionDeckBuilder_DeckBuilderTriColorCardAdded,
     "DoinkerMenuDeckEditorTriColorDeck"},
    {Flag::HasSeenRankedResult, Menu_HasSeenRankedResult, "DoinkerMenuTutorialRanked01"},
    {Flag::HasSeenRankedLossEnabledStar, Menu_HasSeenRankedLossEnabledStar, "DoinkerMenuTutorialRanked02"},
    {Flag::HasSeenRankedLegendary, Menu_HasSeenRankedLegendary, "DoinkerMenuTutorialRanked03"},
    {Flag::HasSeenRankedSerpent, Menu_HasSeenRankedSerpent, "DoinkerMenuTutorialRanked04_01"},
    {Flag::HasSeenRankedBonus, Menu_HasSeenRankedBonus, "DoinkerMenuTutorialRanked05"},
};

// False as long as no card is chosen. TellOnce then leaves before the flag is requested, so the
// hint is not used up and gets another chance when the moment is told again.
bool CanCraft() {
    Ref<Crafting> crafting = ServicesManager::Instance()->Crafting;
    return crafting && crafting->CurrentCardType() && crafting->CurrentCardType()->CanCraft;
}

// The report has to be generated before it is read, as the counts come from the crafting service's
// stored result. All four rarities are added up: 6 common, 3 rare and 1 epic make 10 and the hint
// is due, while 9 in all are too few.
bool HasManyExtras() {
    constexpr int32_t ExtrasWorthAHint = 10;
    Crafting& crafting = *ServicesManager::Instance()->Crafting;
    crafting.GenerateSoulTrapExtrasReport(Crafting::SoulTrapPriority::TrapAll);
    const auto& extras = crafting.SoulTrapExtrasReport();
    return extras.numCommon + extras.numRare + extras.numEpic + extras.numLegendary >= ExtrasWorthAHint;
}

// What comes by itself, once. All other events are raised by the lessons of several steps.
constexpr struct {
    // Must also occur in Rules: TellOnce looks the event up there and uses what it finds without a
    // test.
    DoinkerClientEventType Event;
    // The hint is only for players who have this flag.
    Flag Needed = Flag::None;
    // With None the event is raised without an anchor, and a target that the screen passed along
    // is ignored.
    TargetType PointsAt = TargetType::None;
    // Asked each time the moment is told, not when the rules are built, so it can depend on what
    // the player has at that time. Entries that leave it out are always due.
    bool (*IsDue)() = [] { return true; };
} SingleHints[] = {
    {Menu_EnterSoloArenaState, Flag::HasUnlockedSoloArena},
    {Menu_SoloArenaState_ClassSelect, Flag::HasUnlockedSoloArena},
    {Menu_SoloArenaState_DraftFirstPick, Flag::HasUnlockedSoloArena},
    {Menu_SoloArenaState_DraftSecondPick, Flag::HasUnlockedSoloArena},
    {Menu_SoloArenaState_DraftPrizePick, Flag::HasUnlockedSoloArena},
    {Menu_SoloArenaState_PlayScreenFromNothing, Flag::HasUnlockedSoloArena},
    {Menu_SoloArenaState_PlayScreenFromWin, Flag::HasUnlockedSoloArena},
    {Menu_SoloArenaState_PlayScreenFromLoss, Flag::HasUnlockedSoloArena},
    {Menu_EnterPlayerProfileState, Flag::HasUnlockedMenu, TargetType::Menu_PlayerProfileState_TitleStats},
    {Menu_Rewards_SoulGemShown},
    {Menu_Rewards_TicketShown},
    {Menu_CollectionDeckBuilder_SoulSummonShown, Flag::None, TargetType::None, CanCraft},
    {Menu_CollectionDeckBuilder_SoulSightViewShown, Flag::None, TargetType::Menu_DeckEditor_SoulTrapExtraButton,
     HasManyExtras},
    {Menu_CollectionDeckBuilder_DeckBuilderTriColorCardAdded, Flag::IsDeckBuilderNoviceTutorialComplete},
};

}  // namespace

// Called once, when the player's flags are known, so the choice reflects that moment. A flag set
// later does not take its rules out of the list; RaiseOnce therefore tests the flag again. A
// player with HasSeenMainMenu but without IsShopTutorialComplete loses the two rules of the main
// menu and keeps those of the shop.
std::vector<Ptr<DoinkerClientEventData>> MenuHints::PopulateDoinkerEvents() {
    std::vector<Ptr<DoinkerClientEventData>> events;
    for (const auto& rule : Rules) {
        if (NewPlayer::Has(rule.Seen))
            continue;
        // Refers to the event data itself, not to its place in the vector, so it is not affected
        // when the vector grows.
        DoinkerClientEventData& event = *events.emplace_back(Make<DoinkerClientEventData>());
        event.EventType = rule.Event;
        event.DoinkerToShow = {UniqueResourceId::FromName(rule.Show).Id};
        // Both fields are filled for each rule, also when it only shows or only ends a hint.
        event.DoinkerToHide = {UniqueResourceId::FromName(rule.Hide).Id};
        // Copied as it stands: AfterConfirm for continuations, else 0.
        event.TurnCount = rule.TurnCount;
    }
    return events;
}

// Follows one event through both tables. Menu_EnterPlayerProfileState, for instance, has an entry
// in SingleHints that needs HasUnlockedMenu; its first rule gives HasSeenPlayerProfile as the
// flag. If the player has the former but not the latter, the event is raised with the target as
// Menu_PlayerProfileState_TitleStats, and HasSeenPlayerProfile is requested.
void MenuHints::TellOnce(HintEvent event, const Target& target) {
    auto hint = std::ranges::find(SingleHints, event, [](const auto& each) { return each.Event; });
    // The normal way out for moments that belong to lessons; Tell still passes them on through
    // OnTold.
    if (hint == std::end(SingleHints))
        return;
    const Flag seen = std::ranges::find(Rules, event, [](const auto& rule) { return rule.Event; })->Seen;
    // The flag is tested first, so that HasManyExtras does not generate its report again for a
    // hint already seen. Leaving here sets no flag, and a hint that is not yet due, or whose
    // needed flag is missing, can still come later.
    if (NewPlayer::Has(seen) || !hint->IsDue() || (hint->Needed != Flag::None && !NewPlayer::Has(hint->Needed)))
        return;
    // The anchor pairs the target with the type by which the hint's arrow looks for it.
    if (hint->PointsAt == TargetType::None)
        RaiseOnce(seen, event);
    else
        RaiseOnce(seen, event, {{hint->PointsAt, target}});
}
