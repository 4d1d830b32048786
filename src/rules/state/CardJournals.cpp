#include "rules/state/ServerCard.h"

#include "rules/NotBuilt.h"

void ServerCard::AddToJournal(CardJournal type) {
    NotBuilt("ServerCard.AddToJournal");
}

int32_t ServerCard::QueryTurnJournalCount(CardJournal type) const {
    return NotBuilt<int32_t>("ServerCard.QueryTurnJournalCount");
}

int32_t ServerCard::QueryGameJournalCount(CardJournal type) const {
    return NotBuilt<int32_t>("ServerCard.QueryGameJournalCount");
}

int32_t ServerCard::QueryTurnJournalCount(PlayerUniqueId playerId, CardJournal type) const {
    return NotBuilt<int32_t>("ServerCard.QueryTurnJournalCount");
}

int32_t ServerCard::QueryGameJournalCount(PlayerUniqueId playerId, CardJournal type) const {
    return NotBuilt<int32_t>("ServerCard.QueryGameJournalCount");
}

void ServerCard::CreateLink(ServerCard* otherCard, bool hiddenFromOwner, bool hiddenFromOpponent, LinkType linkType,
                            LinkBreakExceptions sourceExceptions, LinkBreakExceptions targetBreakExceptions) {
    NotBuilt("ServerCard.CreateLink");
}

bool ServerCard::HasLinkType(LinkType linkType, LinkedCard::LinkRole linkRole) const {
    return NotBuilt<bool>("ServerCard.HasLinkType");
}

CardNetUid ServerCard::GetFirstLinkedCard(LinkType linkType, LinkedCard::LinkRole linkRole) const {
    return NotBuilt<CardNetUid>("ServerCard.GetFirstLinkedCard");
}

std::vector<CardNetUid> ServerCard::GetLinkedCards(LinkType linkType, LinkedCard::LinkRole linkRole) const {
    return NotBuilt<std::vector<CardNetUid>>("ServerCard.GetLinkedCards");
}

bool ServerCard::IsLinkedTo(const ServerCard* card, LinkType linkType, LinkedCard::LinkRole role) const {
    return NotBuilt<bool>("ServerCard.IsLinkedTo");
}

void ServerCard::RemoveLinks(ServerCardCatalog& cardCatalog, LinkBreakReasons reason, HistoryLog* log) {
    NotBuilt("ServerCard.RemoveLinks");
}

void ServerCard::RemoveLinksByType(ServerCardCatalog& cardCatalog, LinkType linkType, LinkedCard::LinkRole linkRole,
                                   LinkBreakReasons reason, HistoryLog* log) {
    NotBuilt("ServerCard.RemoveLinksByType");
}

HuntState& ServerCard::GetHuntStatus(TreasureHuntType huntType) {
    throw std::logic_error("Not built: ServerCard.GetHuntStatus");
}

bool ServerCard::HasTreasureHunts() const {
    return NotBuilt<bool>("ServerCard.HasTreasureHunts");
}

bool ServerCard::HasActiveTreasureHunts() const {
    return NotBuilt<bool>("ServerCard.HasActiveTreasureHunts");
}
