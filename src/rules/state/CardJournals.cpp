/*
 * Counts journal events of a card, once for the current turn and once for the whole game, with
 * separate counters for each owner. `AddToJournal` writes both journals together, and the queries
 * read one of them, either for one player or summed over all owners. Clearing the turn journal is
 * not done here. The methods for links and treasure hunts don't touch the journals and do no more
 * than report their own names.
 */
#include "rules/state/ServerCard.h"

#include "rules/NotBuilt.h"

// Counts under whoever owns the card at this moment, and the enum value serves as the index of the
// counter. If a card counts 2 events under player A and 1 more after its owner has become B, the
// sum is 3, while a query for A gives 2 and for B gives 1.
void ServerCard::AddToJournal(CardJournal type) {
    auto counter = static_cast<size_t>(type);
    _turnJournal[OwnerNetId][counter]++;
    _gameJournal[OwnerNetId][counter]++;
}

// Works on either journal. One without entries gives 0.
template <class JournalByOwner>
static int32_t CountOfAll(const JournalByOwner& journals, CardJournal type) {
    int32_t count = 0;
    for (const auto& [owner, journal] : journals)
        count += journal[static_cast<size_t>(type)];
    return count;
}

// A player under whom the card has counted nothing has no entry, which reads as 0 and not as an
// error.
template <class JournalByOwner>
static int32_t CountOf(const JournalByOwner& journals, PlayerUniqueId playerId, CardJournal type) {
    const auto* journal = journals.Find(playerId);
    return journal ? (*journal)[static_cast<size_t>(type)] : 0;
}

int32_t ServerCard::QueryTurnJournalCount(CardJournal type) const {
    return CountOfAll(_turnJournal, type);
}

int32_t ServerCard::QueryGameJournalCount(CardJournal type) const {
    return CountOfAll(_gameJournal, type);
}

int32_t ServerCard::QueryTurnJournalCount(PlayerUniqueId playerId, CardJournal type) const {
    return CountOf(_turnJournal, playerId, type);
}

int32_t ServerCard::QueryGameJournalCount(PlayerUniqueId playerId, CardJournal type) const {
    return CountOf(_gameJournal, playerId, type);
}

int32_t ServerCard::QueryJournalCount(CardJournalTimeFrame timeWindow, CardJournal type,
                                      PlayerUniqueId playerId) const {
    // Any time frame other than `ThisGame` reads the turn journal, so a new enum value would
    // silently do so too.
    const JournalByOwner& journals = timeWindow == CardJournalTimeFrame::ThisGame ? _gameJournal : _turnJournal;
    // An invalid player id asks for the sum over all owners.
    return playerId.IsValid() ? CountOf(journals, playerId, type) : CountOfAll(journals, type);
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

// Returns a reference, for which there is no neutral value to hand back, so it throws directly and
// a caller gets no result.
HuntState& ServerCard::GetHuntStatus(TreasureHuntType huntType) {
    throw std::logic_error("Not built: ServerCard.GetHuntStatus");
}

bool ServerCard::HasTreasureHunts() const {
    return NotBuilt<bool>("ServerCard.HasTreasureHunts");
}

bool ServerCard::HasActiveTreasureHunts() const {
    return NotBuilt<bool>("ServerCard.HasActiveTreasureHunts");
}
