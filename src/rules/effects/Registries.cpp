/*
 * Turns strings of class names into lists of ready objects, one list for each kind of action,
 * requirement or selector. Every StaticClassList takes the same path: its first call hands a
 * holder and the names to ListOf, which looks up each class and creates one object of it, and
 * later calls return that same list. Names are resolved at run time, so the compiler can't notice
 * a misspelt one. ClassInfo has to know the classes before the first call.
 */
#include "rules/effects/Registries.h"

#include <cassert>

#include "base/Text.h"

// The classes of one holder, by their names there.
template <class Interface>
static ClassList<Interface> ListOf(const std::string& holder, std::string_view names) {
    ClassList<Interface> list;
    // A space parts the names, which is why each line of a longer literal below, except its last,
    // ends with one. Without it the compiler would join SetOnBoardStats and BuffAttributeToValue
    // into a single name.
    for (const std::string& name : Text::Split(names, ' ')) {
        // The holder is part of the key: Damage is sought as CardActions.Damage. Two holders can
        // therefore use the same short name for different classes.
        const ClassInfo* info = ClassInfo::Find(holder + "." + name);
        // Stops at a name that finds no class, or one that can't be created. It works only in
        // builds with assertions on, so run such a build after changing a name.
        assert(info && info->CanCreate());
        // The list keeps the order of the names. Nothing here drops duplicates, so a name written
        // twice would give two entries.
        list.push_back(info->CreateRecord().template As<Interface>());
    }
    return list;
}

const ClassList<ICardAction>& CardActions::StaticClassList() {
    // The static is filled once, on the first call, and the language makes other threads wait
    // until that is done. Callers get a reference to this one list and share its objects, which is
    // why they are const.
    static const ClassList<ICardAction> list = ListOf<ICardAction>(
        "CardActions",
        "Damage Heal Destroy Cover RemoveCover Freeze Buff Debuff StackingBuff StackingDebuff SetOnBoardStats "
        "BuffAttributeToValue BuffTriggerAttributeToValue BuffAttributeByAttack BuffAttributeByHealth "
        "BuffStatsToEqual RemovePermanentEnchantments ModifyRareAttribute DistributeDamageRandomly Fight Drain "
        "ReturnToHand ReturnToHandNewOwner ReturnToBoard ReturnToBoardNewOwner ReturnToDeck ReturnToDeckNewOwner "
        "MoveToView Banish Consume TransformCard ChangeCard Silence PrepareAssemble BuildCustomUiServerCards "
        "ChangeLane SwapPositions CheckTreasureHunt GiveRandomKeywords CopyKeyword CopyAllKeywords CopyItems "
        "EquipItem EquipNewItem AddHanger PrepareRally Rally PayExaltCost RunDirectTrigger RunDirectTriggerOfTarget "
        "KestrithSpymasterSummon PellwynOrthesaResolve CreateLink RemoveLinksByType DrustaneBuff Devour "
        "ProgressRandomTreasureHunt AddTriggerToPendingQueue AddTriggerToActiveQueue "
        "CreateTokenRelativeToCardOnCreatureBoard EquipItemToSelectedCreature UpdateItemEnchants PrepareFerrowin "
        "ResolveFerrowin PrepareDrawFromDeck PrepareChooseFromGraveyard IncrementQuestProgress "
        "ManyKinChampionChoose SwapCombatStats PlayCustomFx TriggerIconFx ProcessDiscards PlaySuccessVO "
        "PlayFailureVO BrumondPickValue ChangeCardLaneType SplitDoubleCard SetLogMessageSourceCard "
        "ReturnToDiscardNewOwner SetRevealedState SetPremiumState");
    return list;
}

const ClassList<IPlayerAction>& PlayerActions::StaticClassList() {
    // ModifyRareAttribute and PlayCustomFx are also among the card actions. The holder keeps them
    // apart: here they are sought as PlayerActions.ModifyRareAttribute and
    // PlayerActions.PlayCustomFx.
    static const ClassList<IPlayerAction> list = ListOf<IPlayerAction>(
        "PlayerActions",
        "SetMana ModifyMana DrawCards DrawAndPlayCard DrawAndPlayMultipleCards RevealCards CustomDrawFromDeck "
        "CustomSummonToBoard CustomReturnToHand CustomBanishAll RefreshHand CreateToken CreateCardFromTemplate "
        "ShuffleCardsInZone StackDeck MoveCards SetAttribute ModifyRareAttribute ModifyMatchStat "
        "DamageAvatarOfPlayer BreakRunesOfPlayer IncrementShoutLevel HealRunes WinGame LoseGame ChangeLaneType "
        "Invade BuildCustomUiCards Fabricate CompleteFabricate ToggleDoinkers ShowDialogue VizozIrov "
        "ChangePlayerInfo RandomizePlayerAvatar CopyZoneToOtherPlayer PlayCustomFx RaiseHorde");
    return list;
}

const ClassList<ICardRequirement>& CardRequirements::StaticClassList() {
    // The names are keys and not text for display. The spelling of each, LinkedToRequirment
    // included, has to change together with that of its class.
    static const ClassList<ICardRequirement> list = ListOf<ICardRequirement>(
        "CardRequirements",
        "EventRoleRequirement SubtypeRequirement ZoneRequirement CurrentHealthValue AttributeValue "
        "RareAttributeValue RelationshipRequirement LaneTypeRequirement LaneTypeCountRequirement "
        "SameLaneRequirement IsDyingRequirement LaneRequirement CardPositionRequirement ItemRequirement "
        "CardsInLaneRequirement HasTriggerTypeRequirement NumTimesAbilityUsedRequirement HasSameNameRequirement "
        "LaneHasOpenCreatureSpotRequirement IsUniqueRequirement IsLegendaryRequirement IsEquippedWithRequirement "
        "IsEquippedRequirement MayAttackRequirement DamagedRequirement WeakenedRequirement SilencedRequirement "
        "AloneInLaneRequirement LinkedToRequirment SubtypeCountRequirement HasTreasureHuntRequirement "
        "HasItemSubtypeEquippedRequirement HasStandardKeywordRequirement HasAllStandardKeywordsRequirement "
        "TurnsInZoneRequirement MatchesCardRequirement IsDamageActionRequirement CheckActionLevelRequirement "
        "ActionCountThisTurnRequirement ZoneHasRoomRequirement ZoneTypeHasRoomRequirement IsDiscardCopyRequirement "
        "PreviousZoneRequirement StartedInCurrentOwnersDeckRequirement EnteredDiscardThisTurnRequirement "
        "SummonedThisTurnRequirement IsRevealedRequirement");
    return list;
}

const ClassList<IPlayerRequirement>& PlayerRequirements::StaticClassList() {
    // Neither the prefix Player nor the suffix Requirement is a rule: HasCreaturesRequirement
    // lacks the one and PlayerIsHuman the other. Copy the name from the class instead of deriving
    // it.
    static const ClassList<IPlayerRequirement> list = ListOf<IPlayerRequirement>(
        "PlayerRequirements",
        "PlayerEventRoleRequirement PlayerAttributeValueRequirement PlayerRareAttributeValueRequirement "
        "PlayerAttributeComparisonRequirement PlayerHealthComparisonRequirement "
        "PlayerCountOfSubtypeInZonetypeRequirement PlayerCountOfCardsInZonetypeRequirement "
        "PlayerCurrentTurnRequirement PlayerTopCardSubtypeInZoneRequirement PlayerNumCardsInHandRequirement "
        "HasCreaturesRequirement PlayerHasOpenCreatureSpot PlayerIsHuman PlayerIsMulliganDoneRequirement "
        "PlayerCompletedChapterEvent PlayerCanFireSweepRequirement PlayerCountOfJournalEventsRequirement "
        "PlayerCountOfCardsRequirement PlayerHasCreatureInLanesRequirement PlayerHasCreatureLanesRequirement "
        "PlayerFullHandRequirement PlayerStartingDeckAttributeCountRequirement PlayerWaxWaneRequirement "
        "PlayerNumOpenCreatureSpotsRequirement OpenTheGatesRequirement");
    return list;
}

const ClassList<ILaneRequirement>& LaneRequirements::StaticClassList() {
    // LaneTypeRequirement is also a card requirement. This entry is
    // LaneRequirements.LaneTypeRequirement and has to implement ILaneRequirement.
    static const ClassList<ILaneRequirement> list = ListOf<ILaneRequirement>(
        "LaneRequirements",
        "LaneCardCountRequirement LaneFullRequirement LaneOwnerRequirement LaneIndexRequirement "
        "RelativeCardCountRequirement CityGatesRequirement LaneTypeRequirement");
    return list;
}

const ClassList<ITriggerRequirement>& TriggerRequirements::StaticClassList() {
    // The names go without a suffix here, so the first is sought as
    // TriggerRequirements.TriggerValue.
    static const ClassList<ITriggerRequirement> list = ListOf<ITriggerRequirement>(
        "TriggerRequirements", "TriggerValue TriggerHuntValue TriggerAttribute TriggerAttributeIsKeyword");
    return list;
}

const ClassList<ILaneCardRequirement>& LaneCardRequirements::StaticClassList() {
    // A string without a space gives a list of one. A second name needs a space before it.
    static const ClassList<ILaneCardRequirement> list =
        ListOf<ILaneCardRequirement>("LaneCardRequirements", "CardInLaneRequirement");
    return list;
}

const ClassList<ICardConditionalExpression>& CardSelectors::StaticClassList() {
    // The holder is CardConditionals and differs from the namespace CardSelectors. A new selector
    // has to be findable under the holder's name, as Zone is under CardConditionals.Zone.
    static const ClassList<ICardConditionalExpression> list = ListOf<ICardConditionalExpression>(
        "CardConditionals",
        "Relationship Subtype CardRoleType Zone InSameLane AttributeValue RareAttributeValue InTargetedLane "
        "CurrentHealthValue InLane InLaneType InLaneTypeCount SameZoneType CardPosition IsDying HasItemEquipped "
        "HasThreeItems HasTriggerType NumTimesAbilityUsed HasSameName LaneHasOpenCreatureSpot IsFrozen IsUnique "
        "IsEquippedWith MayAttack Damaged Weakened Silenced AloneInLane LinkedTo SubtypeCount HasTreasureHunt "
        "HasItemSubtypeEquipped IsEquippedToRole IsEquipped HasStandardKeyword HasAllStandardKeywords "
        "ManyKinChampionMatch SharesCreatureType SharesCreatureTypeWithWielder SharesAttributeType "
        "MatchesCardResource IsDamageAction CheckActionLevel ActionCountThisTurn ZoneHasRoom ZoneTypeHasRoom "
        "IsDiscardCopy PreviousZone StartedInCurrentOwnersDeck EnteredDiscardThisTurn SummonedThisTurn IsRevealed");
    return list;
}

const ClassList<IPlayerConditionalExpression>& PlayerSelectors::StaticClassList() {
    // AttributeValue and RareAttributeValue recur from the card selectors, but the holder
    // PlayerConditionals leads to classes that test a player.
    static const ClassList<IPlayerConditionalExpression> list = ListOf<IPlayerConditionalExpression>(
        "PlayerConditionals",
        "PlayerRoleType AttributeValue RareAttributeValue AttributeComparison HealthComparison "
        "CountOfSubtypeInZonetype PlayerCurrentTurn TopCardSubtypeInZone IsHumanPlayer IsMulliganDone "
        "CompletedChapterEvent HasCreatureInBothLanes IsHandFull WaxWaneCheck NumOpenCreatureSpots");
    return list;
}

const ClassList<ICollectionConditionalExpression>& CollectionSelectors::StaticClassList() {
    // These selectors test a card of the content, while the card selectors test a card in the
    // match. Subtype, AttributeValue and IsUnique therefore stand in both lists, as separate
    // classes.
    static const ClassList<ICollectionConditionalExpression> list = ListOf<ICollectionConditionalExpression>(
        "CollectionConditionals", "Subtype AttributeValue Rarity IsUnique InPlayerZone InPlayerStartingDeck RoleType");
    return list;
}

const ClassList<ILaneConditionalExpression>& LaneSelectors::StaticClassList() {
    // LaneTypeCount belongs to this holder. The similar InLaneTypeCount is a card selector and
    // would not be found here.
    static const ClassList<ILaneConditionalExpression> list = ListOf<ILaneConditionalExpression>(
        "LaneConditionals", "CardCountInLane FullLane LaneOwner LaneIndex RelativeCardCountInLane LaneTypeCount");
    return list;
}

const ClassList<ILaneCardConditionalExpression>& LaneCardSelectors::StaticClassList() {
    // Here too the holder differs from the namespace: with LaneCardSelectors as the holder, the
    // lookup would seek LaneCardSelectors.CardInLane.
    static const ClassList<ILaneCardConditionalExpression> list =
        ListOf<ILaneCardConditionalExpression>("LaneCardConditionals", "CardInLane");
    return list;
}
