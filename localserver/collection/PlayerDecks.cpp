/*
 * Keeps the decks of an account: it makes, checks, saves, reorders and removes them. Decks from
 * clients pass through ReadLines, which bounds the counts and merges lines. A stored deck may
 * still name cards that were withdrawn or that the player lacks; PlayablePartOf works out what is
 * left of it from the cards owned now, and IsValid judges that part. Reading goes through All and
 * writing through Change, and a reference into the list holds only until decks are next added,
 * moved or removed.
 */
#include "localserver/collection/PlayerDecks.h"

#include <algorithm>
#include <map>
#include <set>

#include "base/DateTime.h"
#include "base/Lists.h"
#include "base/Text.h"
#include "localserver/Content.h"
#include "localserver/matches/EventDeckRules.h"

namespace LocalServer {

namespace {

// Bounds the lines that a client may send, the count of each finish in a line, and the size of the
// whole deck.
constexpr int64_t MostCards = 100;

int64_t CopiesIn(const DeckLine& line) {
    return line.numRegular + line.numPremium;
}

// None for a card that clients no longer show, because players could not take it out of the deck.
Ptr<Card> CardOf(const DeckLine& line) {
    const Ptr<Card> card = Content().FindCardById(line.typeHash);
    return card && Possessions::CanBeCollected(*card) ? card : nullptr;
}

// Alternates count as their base card, so that a deck can't exceed MaxCopies by mixing them.
int32_t BaseOf(const Card& card) {
    return card.AlternateOfCard.resourceId != 0 ? card.AlternateOfCard.resourceId : card.ResourceId.Id;
}

// The attributes of a card, without Neutral.
std::set<CardSubtype> ColorsOf(const Card& card) {
    std::set<CardSubtype> colors;
    std::ranges::copy_if(card.Subtypes, std::inserter(colors, colors.end()), [](CardSubtype subtype) {
        return SubtypeUtils::IsColorSubtype(subtype) && subtype != CardSubtype::Neutral;
    });
    return colors;
}

std::string NameFrom(const std::string& text) {
    constexpr size_t MostCharacters = 100;
    return std::string(Text::First(text, MostCharacters));
}

// Also without those that an event forbids since an update: clients don't tell which cards those are.
StoredDeck WithoutWithdrawnCards(StoredDeck deck) {
    // Works on a copy, so the stored deck keeps these cards, and they return if they are allowed
    // again. They are lost once a client saves the deck as Describe sent it.
    std::erase_if(deck.cards, [&](const DeckLine& line) {
        const Ptr<Card> card = CardOf(line);
        return !card || (deck.eventId && !EventDeckRules::Allow(*card));
    });
    return deck;
}

// None for a deck with too many cards, whatever a client sends.
std::optional<std::vector<DeckLine>> ReadLines(const JsonValue& sent) {
    if (std::ssize(sent.Items()) > MostCards)
        return std::nullopt;
    std::vector<DeckLine> lines;
    int64_t size = 0;
    std::map<int32_t, int64_t> copies;
    for (const JsonValue& entry : sent.Items()) {
        const DeckLine line{.typeHash = static_cast<int32_t>(entry["typeHash"].AsInt()),
                            .numRegular = entry["numRegular"].AsInt(),
                            .numPremium = entry["numPremium"].AsInt()};
        const Ptr<Card> card = CardOf(line);
        // Only this line is dropped, so a deck with a withdrawn card can still be saved.
        if (!card)
            continue;
        // Checked before anything is added up, so the sums stay small: 100 lines of 200 copies at
        // most.
        if (std::min(line.numRegular, line.numPremium) < 0 || std::max(line.numRegular, line.numPremium) > MostCards)
            return std::nullopt;
        size += CopiesIn(line);
        // Both finishes and all alternates share one limit. With MaxCopies 4, 2 regular and 1
        // premium of a card and 2 of its alternate make 5, and the deck is refused.
        if ((copies[BaseOf(*card)] += CopiesIn(line)) > card->MaxCopies)
            return std::nullopt;
        // One line for each card, to compare with what the player owns.
        if (DeckLine* earlier = Lists::Find(lines, line.typeHash, &DeckLine::typeHash)) {
            // PlayablePartOf holds each line by itself against the copies owned. Two lines of 2
            // would both pass for a player who owns 2, and count as 4.
            earlier->numRegular += line.numRegular;
            earlier->numPremium += line.numPremium;
        } else {
            lines.push_back(line);
        }
    }
    return size > MostCards ? std::nullopt : std::optional(std::move(lines));
}

}  // namespace

// Presets hold regular copies only. The type hash stays with the deck, and DescribeWithLocked
// recognizes by it that the player has received the preset.
StoredDeck PlayerDecks::DeckOf(const DeckInfo& preset, int64_t id) {
    StoredDeck deck{.id = id,
                    .displayName = preset.DisplayNameLocKey,
                    .artTypeHash = preset.ArtTypeHash,
                    .deckTypeHash = preset.TypeNameHash};
    for (const DeckInfo::CardInfo& card : preset.Cards)
        deck.cards.push_back({.typeHash = card.Id, .numRegular = card.Count});
    return deck;
}

// An account without a list reads as one with no decks, and stays unchanged.
const std::vector<StoredDeck>& PlayerDecks::All() const {
    static const std::vector<StoredDeck> none;
    const auto& decks = _backend.AccountOf(_ouid).decks;
    return decks ? *decks : none;
}

// Creates the list if there is none yet. From then on GiveStart does nothing, so it has to run
// before anything else that writes decks.
std::vector<StoredDeck>& PlayerDecks::Change() {
    auto& decks = _backend.ChangeAccount(_ouid).decks;
    return decks ? *decks : decks.emplace();
}

const StoredDeck* PlayerDecks::Find(int64_t id) const {
    return Lists::Find(All(), id, &StoredDeck::id);
}

void PlayerDecks::GiveStart() {
    constexpr size_t StartingDecks = 3;
    // An empty list counts as well: whoever deletes all decks doesn't get the first ones again.
    if (_backend.AccountOf(_ouid).decks)
        return;
    std::vector<StoredDeck>& decks = Change();
    std::map<int32_t, int64_t> needed;
    for (const Ptr<DeckInfo>& preset : Content().DeckInfo) {
        if (!preset->IsProduction || preset->StartsLocked || decks.size() == StartingDecks)
            continue;
        decks.push_back(DeckOf(*preset, std::ssize(decks) + 1));
        // The highest count in any one deck is enough, because the same copies serve in several
        // decks: 4 in one and 2 in another need 4, not 6.
        for (const DeckInfo::CardInfo& card : preset->Cards)
            needed[card.Id] = std::max<int64_t>(needed[card.Id], card.Count);
    }
    for (const auto& [card, count] : needed) {
        _owned.AddCards(card, count);
        _backend.ChangeAccount(_ouid).seenCards[card].regular = true;
    }
}

JsonValue PlayerDecks::Describe() const {
    JsonValue::List decks;
    for (const StoredDeck& stored : All()) {
        const StoredDeck deck = WithoutWithdrawnCards(stored);
        decks.push_back(StoredForm::ToJson(deck).Set("hasBeenSeen", true).Set("isValid", IsValid(deck)));
    }
    return decks;
}

JsonValue PlayerDecks::DescribeWithLocked() const {
    constexpr int64_t FirstLockedId = 1'000'000;
    JsonValue decks = Describe();
    // Starts far above the ids of the player's own decks, which count up from 1. The id grows for
    // unlisted presets, too, so the third preset is 1,000,002 whether or not the first two are
    // locked.
    for (int64_t id = FirstLockedId; const Ptr<DeckInfo>& preset : Content().DeckInfo) {
        auto isOwned = [&](const DeckInfo::CardInfo& card) { return _owned.CopiesOf(card.Id).Total() >= card.Count; };
        // Whoever has melted a card of the deck since still has the deck.
        const bool isReceived = Lists::Contains(All(), preset->TypeNameHash, &StoredDeck::deckTypeHash);
        // Owning the cards in either finish unlocks a preset as well as having received it.
        if (preset->StartsLocked && !isReceived && !std::ranges::all_of(preset->Cards, isOwned))
            decks.Append(StoredForm::ToJson(DeckOf(*preset, id)).Set("hasBeenSeen", true).Set("isLocked", true));
        id++;
    }
    return decks;
}

bool PlayerDecks::Hold(int32_t card) const {
    return std::ranges::any_of(
        All(), [card](const StoredDeck& deck) { return Lists::Find(deck.cards, card, &DeckLine::typeHash); });
}

void PlayerDecks::ReplaceSold(int32_t card) {
    // What is left after the sale, so the copies must be gone from the collection before this is
    // called.
    const CardCopies owned = _owned.CopiesOf(card);
    for (StoredDeck& deck : Change()) {
        // Decks for events need no owned cards.
        if (deck.eventId)
            continue;
        for (DeckLine& line : deck.cards) {
            if (line.typeHash != card)
                continue;
            const CardCopies held = ReplaceMelted({line.numRegular, line.numPremium}, owned);
            line.numRegular = held.Regular;
            line.numPremium = held.Premium;
        }
    }
}

// Each finish is cut by itself: a line of 3 regular and 1 premium, with 2 regular and 4 premium
// owned, becomes 2 and 1. Lines that drop to zero stay in the deck, and IsValid still counts their
// attributes.
StoredDeck PlayerDecks::PlayablePartOf(const StoredDeck& stored) const {
    StoredDeck deck = WithoutWithdrawnCards(stored);
    if (deck.eventId)
        return deck;
    for (DeckLine& line : deck.cards) {
        const CardCopies owned = _owned.CopiesOf(line.typeHash);
        line.numRegular = std::min(line.numRegular, owned.Regular);
        line.numPremium = std::min(line.numPremium, owned.Premium);
    }
    return deck;
}

bool PlayerDecks::IsValid(const StoredDeck& deck) const {
    constexpr int64_t LeastCards = 50;
    constexpr int64_t LeastCardsWithThreeColors = 75;
    int64_t size = 0;
    std::set<CardSubtype> colors;
    bool hasCardOfThreeColors = false;
    for (const StoredDeck playable = PlayablePartOf(deck); const DeckLine& line : playable.cards) {
        // Never none, because PlayablePartOf has already removed the lines for which CardOf finds
        // no card.
        const Ptr<Card> card = CardOf(line);
        size += CopiesIn(line);
        // Those of cards that the player lacks count, too, as in clients.
        std::set<CardSubtype> colorsOfCard = ColorsOf(*card);
        // Must come before the merge, which moves attributes out of this set and so changes its
        // size.
        hasCardOfThreeColors |= colorsOfCard.size() == 3;
        colors.merge(colorsOfCard);
    }
    // In events, too, which have a least size of their own for fewer attributes only.
    if (colors.size() >= 3)
        return hasCardOfThreeColors && size >= LeastCardsWithThreeColors;
    return size >= (deck.eventId ? EventDeckRules::LeastCards : LeastCards);
}

// Ids of deleted decks are not given out again: with decks 1, 2 and 5 and 7 as the highest one
// deleted, the next is 8. A late call for a deleted deck thus can't reach a newer one.
int64_t PlayerDecks::NextId() const {
    int64_t id = _backend.AccountOf(_ouid).lastDeletedDeck + 1;
    for (const StoredDeck& deck : All())
        id = std::max(id, deck.id + 1);
    return id;
}

// The cards come on top of those already owned. MostDecks is not checked here, so an account can
// have more decks than that.
void PlayerDecks::AddPreset(const DeckInfo& preset) {
    for (const DeckInfo::CardInfo& card : preset.Cards)
        _owned.AddCards(card.Id, card.Count);
    StoredDeck deck = DeckOf(preset, NextId());
    // Quests that ask for a new deck go by this.
    deck.modified = DateTime::UtcNow().ToUnixSeconds();
    // In front, unlike other new decks, so that clients offer it for the next match.
    Change().insert(Change().begin(), std::move(deck));
}

// The reference is good until the list changes again, so callers fill in the deck at once.
StoredDeck& PlayerDecks::AddEmpty() {
    const int64_t id = NextId();
    return Change().emplace_back(StoredDeck{.id = id});
}

std::optional<int64_t> PlayerDecks::Add(const std::string& displayName) {
    if (std::ranges::count_if(All(), [](const StoredDeck& deck) { return !deck.eventId; }) >= MostDecks)
        return std::nullopt;
    StoredDeck& deck = AddEmpty();
    deck.displayName = NameFrom(displayName);
    return deck.id;
}

int64_t PlayerDecks::AddForEvent(int64_t eventId) {
    StoredDeck& deck = AddEmpty();
    deck.eventId = eventId;
    deck.displayName = "events.deck.name";
    return deck.id;
}

bool PlayerDecks::Save(const JsonValue& sent) {
    // Everything that can refuse is checked before the first change, so a failed save leaves the
    // account as it was.
    auto cards = ReadLines(sent["cards"]);
    const int64_t id = sent["id"].AsInt();
    if (!Find(id) || !cards)
        return false;
    // Players may change only the fields below.
    PutFirst(id);
    // PutFirst has just moved the deck here, or found it here. The fields that are not set below,
    // such as its event, keep their values.
    StoredDeck& deck = Change().front();
    deck.displayName = NameFrom(sent["displayName"].AsText());
    deck.renameFromUser = sent["renameFromUser"].AsBool();
    deck.artTypeHash = static_cast<int32_t>(sent["artTypeHash"].AsInt());
    deck.cards = std::move(*cards);
    deck.modified = DateTime::UtcNow().ToUnixSeconds();
    return true;
}

void PlayerDecks::PutFirst(int64_t id) {
    const StoredDeck* known = Find(id);
    // The test for an unknown deck has to come first, since an empty list has no front. Comparing
    // addresses works because Find points into the list of All.
    if (!known || known == &All().front())
        return;
    std::vector<StoredDeck>& decks = Change();
    const auto deck = std::ranges::find(decks, id, &StoredDeck::id);
    // The other decks keep their order: moving 3 to the front of 1, 2, 3, 4 gives 3, 1, 2, 4.
    std::rotate(decks.begin(), deck, deck + 1);
}

bool PlayerDecks::Remove(int64_t id) {
    if (!Find(id))
        return false;
    std::erase_if(Change(), [id](const StoredDeck& deck) { return deck.id == id; });
    int64_t& last = _backend.ChangeAccount(_ouid).lastDeletedDeck;
    // Decks are deleted in any order, and deleting 3 after 7 must leave 7 for NextId.
    last = std::max(last, id);
    return true;
}

}  // namespace LocalServer
