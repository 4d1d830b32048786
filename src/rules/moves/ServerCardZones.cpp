#include <algorithm>

#include "config/GameManager.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCard.h"

// As content lays the zones out.
static bool IsHiddenZone(GameZoneName name) {
    const Ptr<GameConfiguration>& config = GameManager::Instance().Config;
    if (!config)
        return false;
    for (const Ptr<GameZone>& zone : config->Zones) {
        if (zone->Name == name)
            return zone->Visibility == GameZone::VisibilityRule::Hidden;
    }
    return false;
}

// What dies on the board passes through Deathrattle first, and leaves play only from there.
static bool LeavesPlay(GameZoneType from, GameZoneType to) {
    using enum GameZoneType;
    return from == Deathrattle || (from == Board && to != Board && to != Deathrattle);
}

void ServerCard::ChangeZone(const GameZone& newZone, CardLaneType newLaneType, CardLaneType newExtraLaneType,
                            PlayerState& newZoneOwner, int32_t newLaneIndex, CardNetUid cardNetUid, bool transformed) {
    using enum GameZoneType;
    const GameZoneType from = CurrentGameZoneType;
    const GameZoneType to = newZone.ZoneType;
    const GameZoneName fromName = CurrentGameZoneName;
    const bool ownerChanged = OwnerNetId != newZoneOwner.NetId;
    const int32_t healthBefore = CurrentHealth;

    // What was hidden must not be told from its earlier uid.
    if (IsHiddenZone(fromName))
        NetUid = cardNetUid;
    PreviousGameZoneType = from;
    CurrentGameZoneType = to;
    CurrentGameZoneName = newZone.Name;
    IsInDynamicZone = dynamic_cast<const DynamicGameZone*>(&newZone) != nullptr;
    OwnerNetId = newZoneOwner.NetId;
    ChangeLane(newLaneType, newExtraLaneType, newLaneIndex);

    if (from != to || ownerChanged)
        NumTurns = 0;
    if (to == Cemetery && (ownerChanged || (from != Purgatory && from != Cemetery)))
        AddToJournal(CardJournal::EnteredDiscard);
    if (from != to) {
        SummonLaneIndex = BoardLaneIndex;
        if (from != Purgatory)
            IsRevealed = false;
        RecordArrival(from, newZoneOwner);
        if (!transformed && fromName != GameZoneName::CreatureBoard && newZone.Name == GameZoneName::CreatureBoard) {
            AddToJournal(CardJournal::Summoned);
            newZoneOwner.AddToMatchStat(PlayerMatchStatType::CreaturesSummoned, 1);
        }
        if (LeavesPlay(from, to)) {
            ResetRareAttributes();
            ResetHuntStatus();
        }
        OrderOfPlayIndex = cardNetUid.Id;
    }
    ShedOnZoneChange(from, newZone);
    ReportTriggers();
    if (from != to && to == Board)
        PowerOnArrival = Value(AttributeType::Attack);

    // A card that sheds its changes is healed, which no move may do for a player.
    if (HasSubtype(CardSubtype::Avatar))
        CurrentHealth = healthBefore;
}

void ServerCard::RecordArrival(GameZoneType from, PlayerState& owner) {
    using enum GameZoneType;
    if ((from == Prophecy && !TransformedInHand) || (from != Board && CurrentGameZoneType == Hand)) {
        AddToJournal(CardJournal::Drawn);
        if (owner.MulliganState == PlayerMulliganState::Mulligan_Complete)
            owner.AddToMatchStat(PlayerMatchStatType::CardsDrawn, 1);
    } else if (from == Board && CurrentGameZoneType == Deathrattle) {
        AddToJournal(CardJournal::Died);
    }
}

void ServerCard::ShedOnZoneChange(GameZoneType from, const GameZone& newZone) {
    using enum GameZoneType;
    const GameZoneType to = newZone.ZoneType;
    std::erase_if(Hangers, [&](const ServerCardHanger& hanger) {
        return (hanger.RemoveOnDiscard && to == Cemetery) ||
               (hanger.RemoveOnLeavingBoard && from == Board && to != Board);
    });

    const bool isCleansed = LeavesPlay(from, to);
    const bool isDiscardedUnplayed = from != Board && from != Deathrattle && to == Cemetery;
    bool changed = false;
    if (isCleansed && Silenced) {
        Silenced = false;
        StartingKeywordEnchantments.clear();
        BuildStartingKeywordEnchantmentList(StartingKeywordEnchantments, nullptr);
        changed = true;
    }
    if (isCleansed || isDiscardedUnplayed) {
        changed |= std::erase_if(PermanentEnchantments, [](const Ptr<EnchantmentInstance>& instance) {
                       return instance->Enchantment->PermanentExpiresOnLeavingBoard;
                   }) > 0;
        changed |= std::erase_if(Enchantments, [](const Ptr<EnchantmentInstance>& instance) {
                       return !instance->Enchantment->KeepWhenMovesOffBoard;
                   }) > 0;
    }
    const bool isOutOfReach = !IsInDynamicZone && to != Deathrattle;
    changed |= std::erase_if(AuraEnchantments, [&](const Ptr<EnchantmentInstance>& instance) {
                   return isOutOfReach || std::ranges::find(Enchantments, instance) == Enchantments.end();
               }) > 0;

    if (changed)
        RecalculateEnchantments();
    if (changed || isCleansed || isDiscardedUnplayed)
        ResetInstanceProperties();
}

void ServerCard::ChangeLane(CardLaneType newLaneType, CardLaneType newExtraLaneType, int32_t newLaneIndex) {
    UpdateLaneTypes(newLaneType, newExtraLaneType);
    CurrentLaneIndex = newLaneIndex;
    if (CurrentGameZoneType == GameZoneType::Board)
        BoardLaneIndex = newLaneIndex;
}

void ServerCard::UpdateLaneTypes(CardLaneType newLaneType, CardLaneType newExtraLaneType) {
    CurrentLaneType = newLaneType;
    CurrentExtraLaneType = newExtraLaneType;
}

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
    std::swap(_turnJournal, originalCard._turnJournal);
    std::swap(_gameJournal, originalCard._gameJournal);
    BoardLaneIndex = originalCard.BoardLaneIndex;
    PreviousGameZoneType = originalCard.PreviousGameZoneType;
    StartedInDeck = originalCard.StartedInDeck;
    OriginalOwnerNetId = originalCard.OriginalOwnerNetId;
    Premium = originalCard.Premium;
    AddToJournal(CardJournal::EnteredDiscard);
    if (originalCard._card && originalCard._card->ResourceId.Id != CardId)
        OverrideCardType(originalCard._card->ResourceId.Id);

    for (const Ptr<EnchantmentInstance>& instance : originalCard.Enchantments) {
        const EnchantmentList& auras = originalCard.AuraEnchantments;
        if (instance->Enchantment->KeepWhenMovesOffBoard && std::ranges::find(auras, instance) == auras.end())
            AddEnchantmentWithSorting(Make<EnchantmentInstance>(instance->Enchantment, instance->Stacks,
                                                                instance->SourceCardId, instance->SourceId, *instance));
    }
    RecalculateEnchantments();
}
