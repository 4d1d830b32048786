/*
 * Keeps a card's own record in step with its zone, lane and definition. ChangeZone is the main
 * path: it stores the new zone, owner and lane, then RecordArrival writes journals and match
 * statistics, and ShedOnZoneChange drops what may not go along. The lists of the zones are not
 * touched here; the catalog moves the card's id between them first. When a card dies,
 * FinishCemeteryCreation hands its history to the copy in the cemetery.
 */
#include <algorithm>

#include "config/GameManager.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCard.h"

// True for zones that content hides from everybody.
static bool IsHiddenZone(GameZoneName name) {
    const Ptr<GameConfiguration>& config = GameManager::Instance().Config;
    // Without a configuration, or for a zone it does not list, the answer is no, and the card
    // keeps its uid.
    if (!config)
        return false;
    for (const Ptr<GameZone>& zone : config->Zones) {
        if (zone->Name == name)
            return zone->Visibility == GameZone::VisibilityRule::Hidden;
    }
    return false;
}

// The order matters: journals count for the new owner, and what a card sheds depends on where it lies now.
void ServerCard::ChangeZone(const GameZone& newZone, int32_t newLaneIndex, PlayerState& newZoneOwner,
                            CardNetUid cardNetUid, bool transformed) {
    // Both comparisons need the old values, which are overwritten below.
    const bool typeChanged = CurrentGameZoneType != newZone.ZoneType;
    const bool ownerChanged = OwnerNetId != newZoneOwner.NetId;
    const int32_t healthBefore = CurrentHealth;

    // What was hidden must not be recognised by its earlier uid.
    if (IsHiddenZone(CurrentGameZoneName))
        NetUid = cardNetUid;
    // The check for a hidden zone reads the old zone name, so it has to stay above these lines.
    PreviousGameZoneType = CurrentGameZoneType;
    CurrentGameZoneType = newZone.ZoneType;
    CurrentGameZoneName = newZone.Name;
    IsInDynamicZone = dynamic_cast<const DynamicGameZone*>(&newZone) != nullptr;
    OwnerNetId = newZoneOwner.NetId;
    // Needs the new zone type set above: BoardLaneIndex follows the lane only on the board, so a
    // card that leaves keeps the lane it last stood in.
    ChangeLane(newZone, newLaneIndex);

    // A stolen creature starts again at zero turns, although it goes from board to board.
    if (typeChanged || ownerChanged)
        NumTurns = 0;
    if (typeChanged) {
        SummonLaneIndex = BoardLaneIndex;
        // Only a card that comes from Purgatory stays revealed; any other change of zone type
        // hides it again.
        IsRevealed &= PreviousGameZoneType == GameZoneType::Purgatory;
        OrderOfPlayIndex = cardNetUid.Id;
    }
    RecordArrival(newZoneOwner, ownerChanged, transformed);
    ShedOnZoneChange();
    ReportTriggers();
    if (typeChanged && CurrentGameZoneType == GameZoneType::Board)
        PowerOnArrival = Value(AttributeType::Attack);

    // A card that sheds its changes is healed, which no move may do for a player.
    if (HasSubtype(CardSubtype::Avatar))
        CurrentHealth = healthBefore;
}

void ServerCard::RecordArrival(PlayerState& owner, bool ownerChanged, bool transformed) {
    using enum GameZoneType;
    const GameZoneType from = PreviousGameZoneType;
    const GameZoneType to = CurrentGameZoneType;
    // A copy made for the cemetery comes from Purgatory and is left out here;
    // FinishCemeteryCreation writes its entry.
    if (to == Cemetery && (ownerChanged || (from != Purgatory && from != Cemetery)))
        AddToJournal(CardJournal::EnteredDiscard);
    // From here on only a new zone type counts, so a creature stolen on the board is not summoned
    // again.
    if (from == to)
        return;
    if ((from == Prophecy && !TransformedInHand) || (from != Board && to == Hand)) {
        AddToJournal(CardJournal::Drawn);
        // Cards drawn before the mulligan is complete get the journal entry but do not count in
        // the match statistics.
        if (owner.MulliganState == PlayerMulliganState::Mulligan_Complete)
            owner.AddToMatchStat(PlayerMatchStatType::CardsDrawn, 1);
    } else if (from == Board && to == Deathrattle) {
        AddToJournal(CardJournal::Died);
    }
    // Stands apart from the chain above: a card that goes from Prophecy straight to the creature
    // board counts as drawn and as summoned.
    if (!transformed && CurrentGameZoneName == GameZoneName::CreatureBoard) {
        AddToJournal(CardJournal::Summoned);
        owner.AddToMatchStat(PlayerMatchStatType::CreaturesSummoned, 1);
    }
}

void ServerCard::ShedOnZoneChange() {
    using enum GameZoneType;
    const GameZoneType from = PreviousGameZoneType;
    const GameZoneType to = CurrentGameZoneType;
    std::erase_if(Hangers, [&](const ServerCardHanger& hanger) {
        return (hanger.RemoveOnDiscard && to == Cemetery) ||
               (hanger.RemoveOnLeavingBoard && from == Board && to != Board);
    });

    // What dies on the board passes through Deathrattle first, and leaves play only from there.
    const bool leavesPlay = from == Deathrattle || (from == Board && to != Board && to != Deathrattle);
    const bool isDiscardedUnplayed = from != Board && from != Deathrattle && to == Cemetery;
    bool changed = false;
    // Board to Hand gets here at once. Board to Deathrattle does not; that card sheds on its next
    // step, from Deathrattle to Purgatory.
    if (leavesPlay) {
        ResetRareAttributes();
        ResetHuntStatus();
    }
    // Silence ends when the card leaves play, so its starting keywords are built afresh.
    if (leavesPlay && Silenced) {
        Silenced = false;
        StartingKeywordEnchantments.clear();
        BuildStartingKeywordEnchantmentList(StartingKeywordEnchantments, nullptr);
        changed = true;
    }
    if (leavesPlay || isDiscardedUnplayed) {
        // The two flags work in opposite ways: a permanent enchantment stays unless marked to
        // expire, an ordinary one goes unless marked to be kept.
        changed |= std::erase_if(PermanentEnchantments, [](const Ptr<EnchantmentInstance>& instance) {
                       return instance->Enchantment->PermanentExpiresOnLeavingBoard;
                   }) > 0;
        changed |= std::erase_if(Enchantments, [](const Ptr<EnchantmentInstance>& instance) {
                       return !instance->Enchantment->KeepWhenMovesOffBoard;
                   }) > 0;
    }
    const bool isOutOfReach = !IsInDynamicZone && to != Deathrattle;
    // Must follow the removals above, because an aura that is no longer among Enchantments is
    // dropped here too. Out of reach, all auras go.
    changed |= std::erase_if(AuraEnchantments, [&](const Ptr<EnchantmentInstance>& instance) {
                   return isOutOfReach || std::ranges::find(Enchantments, instance) == Enchantments.end();
               }) > 0;

    if (changed)
        RecalculateEnchantments();
    if (changed || leavesPlay || isDiscardedUnplayed)
        ResetInstanceProperties();
}

// Changes only the card's record, not its place in the zone. The index is not checked and must
// name a lane of the given zone.
void ServerCard::ChangeLane(const GameZone& zone, int32_t newLaneIndex) {
    UpdateLaneTypes(*zone.LaneList[static_cast<size_t>(newLaneIndex)]);
    CurrentLaneIndex = newLaneIndex;
    if (CurrentGameZoneType == GameZoneType::Board)
        BoardLaneIndex = newLaneIndex;
}

// These are copies, so this must be called again whenever the types of the card's lane change.
void ServerCard::UpdateLaneTypes(const ICardLane& lane) {
    CurrentLaneType = lane.LaneType;
    CurrentExtraLaneType = lane.ExtraLaneType;
}

// Gives the card a new CardId for good, whereas OverrideCardType changes the definition and leaves
// CardId as it is.
void ServerCard::ChangeCard(int32_t newCardId) {
    CardId = newCardId;
    SetDefinition(newCardId);
    std::erase_if(PermanentEnchantments, [](const Ptr<EnchantmentInstance>& instance) {
        return instance->Enchantment->PermanentExpiresOnChange;
    });
    ResetToDefinition();
}

void ServerCard::OverrideCardType(int32_t cardId) {
    if (cardId == UniqueResourceId::InvalidResourceId_)
        return;
    SetDefinition(cardId);
    ResetToDefinition();
}

void ServerCard::FinishCemeteryCreation(ServerCard& originalCard) {
    PreviousInstanceId = originalCard.InstanceId;
    // After the swap the original holds the copy's journals. EnteredDiscard is added only later,
    // or it would end up with the original.
    std::swap(_turnJournal, originalCard._turnJournal);
    std::swap(_gameJournal, originalCard._gameJournal);
    BoardLaneIndex = originalCard.BoardLaneIndex;
    // For a creature that died on the board this is Board, so the copy does not seem to come from
    // Purgatory.
    PreviousGameZoneType = originalCard.PreviousGameZoneType;
    StartedInDeck = originalCard.StartedInDeck;
    OriginalOwnerNetId = originalCard.OriginalOwnerNetId;
    Premium = originalCard.Premium;
    AddToJournal(CardJournal::EnteredDiscard);
    // The copy was made from CardId, so a definition that was overridden has to be applied again.
    if (originalCard._card && originalCard._card->ResourceId.Id != CardId)
        OverrideCardType(originalCard._card->ResourceId.Id);

    for (const Ptr<EnchantmentInstance>& instance : originalCard.Enchantments) {
        const EnchantmentList& auras = originalCard.AuraEnchantments;
        // Enchantments that come from auras stay behind, even if marked to be kept.
        if (instance->Enchantment->KeepWhenMovesOffBoard && std::ranges::find(auras, instance) == auras.end())
            AddEnchantmentWithSorting(
                Make<EnchantmentInstance>(instance->Enchantment, instance->Stacks,
                                          EnchantmentSource(instance->SourceCardId, instance->SourceId), *instance));
    }
    RecalculateEnchantments();
}
