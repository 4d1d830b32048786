/*
 * Keeps three kinds of card state: counts of events per owner, links between cards and the
 * progress of treasure hunts. A count goes up in the turn and the game journal together, and the
 * queries sum it over owners or read that of one player. A link is stored twice, once on each card
 * with opposite roles, so making and breaking one must handle both lists. The removal methods
 * differ in their predicate and share BreakLinks, which also drops notes about the link and writes
 * to the history log.
 */
#include <algorithm>

#include "match/protocol/PlayerService.pb.h"
#include "rules/history/HistoryLog.h"
#include "rules/state/ServerCardCatalog.h"

// The count goes to whoever owns the card at this moment, so a card that changes sides has a tally
// per owner. The type is itself the index, so callers must pass one below CardJournal::CountOf.
void ServerCard::AddToJournal(CardJournal type) {
    auto counter = static_cast<size_t>(type);
    _turnJournal[OwnerNetId][counter]++;
    _gameJournal[OwnerNetId][counter]++;
}

template <class JournalByOwner>
static int32_t CountOfAll(const JournalByOwner& journals, CardJournal type) {
    int32_t count = 0;
    for (const auto& [owner, journal] : journals)
        count += journal[static_cast<size_t>(type)];
    return count;
}

template <class JournalByOwner>
static int32_t CountOf(const JournalByOwner& journals, PlayerUniqueId playerId, CardJournal type) {
    // Find leaves the journals as they are, and an owner without an entry counts as 0.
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
    // Newer content may ask for events that are not counted here.
    if (static_cast<size_t>(type) >= static_cast<size_t>(CardJournal::CountOf))
        return 0;
    // Whatever is not ThisGame reads the turn journal. An invalid player id asks for the sum over
    // owners: with 2 under one and 1 under the other, the answer is 3.
    const JournalByOwner& journals = timeWindow == CardJournalTimeFrame::ThisGame ? _gameJournal : _turnJournal;
    return playerId.IsValid() ? CountOf(journals, playerId, type) : CountOfAll(journals, type);
}

// Stores one entry on each card. If uid 5 links to uid 9, the first gets Source with 9 and the
// second gets Target with 5. Calling this twice stores the pair twice.
void ServerCard::CreateLink(ServerCard* otherCard, LinkType linkType, const LinkRules& rules) {
    if (!otherCard)
        return;
    LinkedCard link{.Role = LinkedCard::LinkRole::Source,
                    .LinkType = linkType,
                    .LinkedToNetId = otherCard->NetUid,
                    .LinkOwnerNetId = OwnerNetId,
                    .HiddenFromOwner = rules.HiddenFromOwner,
                    .HiddenFromOpponent = rules.HiddenFromOpponent,
                    .BreakExceptions = rules.SourceExceptions};
    LinkedCards.push_back(link);
    // The entry for the other end keeps the type, the hidden flags and the link owner, which stays
    // the owner of the source.
    link.Role = LinkedCard::LinkRole::Target;
    link.LinkedToNetId = NetUid;
    link.BreakExceptions = rules.TargetExceptions;
    otherCard->LinkedCards.push_back(link);
}

bool ServerCard::HasLinkType(LinkType linkType, LinkedCard::LinkRole linkRole) const {
    return GetFirstLinkedCard(linkType, linkRole).IsValid();
}

CardNetUid ServerCard::GetFirstLinkedCard(LinkType linkType, LinkedCard::LinkRole linkRole) const {
    std::vector<CardNetUid> cards = GetLinkedCards(linkType, linkRole);
    return cards.empty() ? CardNetUid::GetInvalid() : cards.front();
}

// The uids come as they were when the links were made, the oldest link first.
std::vector<CardNetUid> ServerCard::GetLinkedCards(LinkType linkType, LinkedCard::LinkRole linkRole) const {
    std::vector<CardNetUid> cards;
    for (const LinkedCard& link : LinkedCards) {
        if (link.LinkType == linkType && link.Role == linkRole)
            cards.push_back(link.LinkedToNetId);
    }
    return cards;
}

bool ServerCard::IsLinkedTo(const ServerCard* card, LinkType linkType, LinkedCard::LinkRole role) const {
    return card && std::ranges::any_of(LinkedCards, [&](const LinkedCard& link) {
               return link.LinkedToNetId == card->NetUid && link.LinkType == linkType && link.Role == role;
           });
}

SanitizeRule LinkedCard::WhoMustNotSee() const {
    // Both flags must be tested together first, or the next test would hide the link from the
    // owner alone.
    if (HiddenFromOwner && HiddenFromOpponent)
        return SanitizeRule::RemoveAll;
    if (HiddenFromOwner)
        return SanitizeRule::RemoveFriendly;
    return HiddenFromOpponent ? SanitizeRule::RemoveOpponent : SanitizeRule::Default;
}

void ServerCard::RemoveLinks(ServerCardCatalog& cardCatalog, LinkBreakReasons reason, HistoryLog* log) {
    BreakLinks(cardCatalog, log, [&](const LinkedCard& link) { return link.BreaksFor(reason); });
}

void ServerCard::RemoveLinksByType(ServerCardCatalog& cardCatalog, LinkType linkType, LinkedCard::LinkRole linkRole,
                                   LinkBreakReasons reason, HistoryLog* log) {
    BreakLinks(cardCatalog, log, [&](const LinkedCard& link) {
        return link.LinkType == linkType && link.Role == linkRole && link.BreaksFor(reason);
    });
}

// Drops a text that only names the linked card.
static bool DropNoteAbout(const ServerCard& linked, EnchantmentList& enchantments) {
    auto namesIt = [&](const DynamicTagReference& tag) {
        return tag.ResourceReference.GetSpecificCardId() == linked.CardId;
    };
    // Looks for an enchantment that changes nothing and names the linked card by CardId. One that
    // also modifies or grants something stays, and a single call erases at most one.
    auto note = std::ranges::find_if(enchantments, [&](const Ptr<EnchantmentInstance>& instance) {
        const Enchantment& enchantment = *instance->Enchantment;
        return enchantment.AttributeModifications.empty() && enchantment.GrantedEffects.empty() &&
               enchantment.GrantedAuras.empty() && std::ranges::any_of(enchantment.TagReferences, namesIt);
    });
    if (note == enchantments.end())
        return false;
    enchantments.erase(note);
    return true;
}

void ServerCard::BreakLinks(const ServerCardCatalog& cardCatalog, HistoryLog* log,
                            FunctionRef<bool(const LinkedCard& link)> breaks) {
    HistoryItemPtr item;
    std::vector<const ServerCard*> changed;
    auto dropNotes = [&](ServerCard& card, const ServerCard& linked, bool isSource) {
        // Hangers name the exact instance, whereas texts name a CardId that several cards may
        // share.
        const auto isAboutLink = [&](const ServerCardHanger& note) { return note.LinkedTo == linked.InstanceId; };
        const bool hadHanger = std::erase_if(card.Hangers, isAboutLink) > 0;
        // Only who has made the link keeps a text about it. Others may hold another card of that name.
        const bool hadText = isSource && DropNoteAbout(linked, card.Enchantments);
        if ((hadHanger || hadText) && card.CurrentGameZoneType == GameZoneType::Board)
            changed.push_back(&card);
    };
    // Each link is looked for anew: one to the card itself takes its other end out of this list, too.
    for (;;) {
        auto last = std::find_if(LinkedCards.rbegin(), LinkedCards.rend(), breaks);
        if (last == LinkedCards.rend())
            break;
        // Copied, because the steps below still read the link after its entry is erased.
        const LinkedCard link = *last;
        // The base of a reverse iterator lies one element further on: for index 2, last.base()
        // gives 3 and this gives 2.
        LinkedCards.erase(std::next(last).base());
        ServerCard* other = cardCatalog.FindCardByFormerNetUid(link.LinkedToNetId);
        if (!other)
            continue;
        // The role is not compared, so entries of this type in both directions leave the other
        // list.
        std::erase_if(other->LinkedCards, [&](const LinkedCard& back) {
            return back.LinkedToNetId == NetUid && back.LinkType == link.LinkType;
        });
        dropNotes(*this, *other, !link.IsLinkTarget());
        dropNotes(*other, *this, link.IsLinkTarget());
        if (!log)
            continue;
        // Made at the first broken link whose other card is found, so a call that breaks none logs
        // nothing.
        if (!item) {
            item = NewHistoryItem(CcgRpc::ACTION_REMOVE_LINK, FindOverrideOrDefaultAssetHash(CardFxAction::RemoveLink));
            item->set_acting_player_instance_id(link.LinkOwnerNetId.Id);
            item->set_actor_card_net_uid(NetUid.Id);
            item->set_sanitize_rule(static_cast<CcgRpc::SanitizeRule>(link.WhoMustNotSee()));
        }
        // Clients know the link by the uid that the card had before it left a hidden zone. Which card it is now is told
        // only where everybody has seen it come back.
        if (other->NetUid != link.LinkedToNetId)
            item->add_affected_cards_array()->set_card_net_uid(link.LinkedToNetId.Id);
        // For a link to uid 12 whose card is now uid 30, 12 is listed, and the card itself only if
        // it is on the board.
        if (other->NetUid == link.LinkedToNetId || other->CurrentGameZoneType == GameZoneType::Board)
            AddMinimalCard(*item, *other, cardCatalog);
    }
    if (item)
        log->AddInstant(item);
    if (!log || changed.empty())
        return;
    HistoryItemPtr refresh = NewHistoryItem(CcgRpc::ACTION_FULL_CARD_REFRESH);
    refresh->set_ignored_by_client_log(true);
    for (const ServerCard* card : changed)
        AddFullCard(*refresh, *card, cardCatalog);
    log->AddInstant(refresh);
}

// Adds a state at the first request for a type, so asking can change what HasActiveTreasureHunts
// looks at.
HuntState& ServerCard::GetHuntStatus(TreasureHuntType huntType) {
    auto hunt = std::ranges::find(HuntStatus, huntType, &HuntState::HuntType);
    return hunt == HuntStatus.end() ? HuntStatus.emplace_back(HuntState{.HuntType = huntType}) : *hunt;
}

bool ServerCard::HasTreasureHunts() const {
    return !Silenced && _card && !_card->HuntTypes.empty();
}

bool ServerCard::HasActiveTreasureHunts() const {
    // Without recorded states the card's own hunts decide, and Silenced counts. Once there are
    // states, one unfinished hunt is enough.
    if (HuntStatus.empty())
        return HasTreasureHunts();
    return std::ranges::any_of(HuntStatus, [](const HuntState& hunt) { return !hunt.HuntComplete; });
}
