#include "localserver/collection/PlayerDecks.h"

#include <algorithm>
#include <map>
#include <set>

#include "base/DateTime.h"
#include "base/Text.h"
#include "localserver/Content.h"
#include "localserver/matches/EventDeckRules.h"

namespace LocalServer {

namespace {

constexpr int64_t MostCards = 100;

int64_t IdOf(const JsonValue& deck) {
    return deck["id"].AsInt();
}

int64_t CopiesIn(const JsonValue& line) {
    return line["numRegular"].AsInt() + line["numPremium"].AsInt();
}

Ptr<Card> CardOf(const JsonValue& line) {
    return Content().FindCardById(static_cast<int32_t>(line["typeHash"].AsInt()));
}

int32_t BaseOf(const Card& card) {
    return card.AlternateOfCard.resourceId != 0 ? card.AlternateOfCard.resourceId : card.ResourceId.Id;
}

// Without neutral.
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

// Only what a line is made of. Cards that the content has no longer are left out: players could not take them out.
JsonValue LinesFrom(const JsonValue& deck) {
    JsonValue lines{JsonValue::List()};
    for (const JsonValue& line : deck["cards"].Items()) {
        if (CardOf(line))
            lines.Append(JsonValue()
                             .Set("typeHash", line["typeHash"].AsInt())
                             .Set("numRegular", line["numRegular"].AsInt())
                             .Set("numPremium", line["numPremium"].AsInt()));
    }
    return lines;
}

// Whatever a client sends: not too many cards.
bool CanExist(const JsonValue& deck) {
    if (std::ssize(deck["cards"].Items()) > MostCards)
        return false;
    int64_t size = 0;
    std::map<int32_t, int64_t> copies;
    for (const JsonValue& line : deck["cards"].Items()) {
        Ptr<Card> card = CardOf(line);
        if (!card)
            continue;
        if (line["numRegular"].AsInt() < 0 || line["numPremium"].AsInt() < 0 || CopiesIn(line) > MostCards)
            return false;
        size += CopiesIn(line);
        if ((copies[BaseOf(*card)] += CopiesIn(line)) > card->MaxCopies)
            return false;
    }
    return size <= MostCards;
}

}  // namespace

JsonValue PlayerDecks::DeckOf(const DeckInfo& preset, int64_t id) {
    JsonValue lines{JsonValue::List()};
    for (const DeckInfo::CardInfo& card : preset.Cards)
        lines.Append(JsonValue().Set("typeHash", card.Id).Set("numRegular", card.Count).Set("numPremium", 0));
    return JsonValue()
        .Set("id", id)
        .Set("displayName", preset.DisplayNameLocKey)
        .Set("artTypeHash", preset.ArtTypeHash)
        .Set("deckTypeHash", preset.TypeNameHash)
        .Set("cards", lines);
}

void PlayerDecks::Keep(JsonValue::List decks) {
    _backend.ChangeState("accounts", _ouid).Set("decks", std::move(decks));
}

void PlayerDecks::GiveStart() {
    constexpr size_t StartingDecks = 3;
    if (_backend.State("accounts")[_ouid].Has("decks"))
        return;
    JsonValue::List decks;
    std::map<int32_t, int64_t> needed;
    for (const Ptr<DeckInfo>& preset : Content().DeckInfo) {
        if (!preset->IsProduction || preset->StartsLocked || decks.size() == StartingDecks)
            continue;
        decks.push_back(DeckOf(*preset, std::ssize(decks) + 1));
        for (const DeckInfo::CardInfo& card : preset->Cards)
            needed[card.Id] = std::max<int64_t>(needed[card.Id], card.Count);
    }
    JsonValue seen = _backend.State("accounts")[_ouid]["seenCards"];
    for (const auto& [card, count] : needed) {
        _owned.AddCards(card, count, false);
        seen.Member(std::to_string(card)).Set("regular", true);
    }
    _backend.ChangeState("accounts", _ouid).Set("seenCards", seen);
    Keep(std::move(decks));
}

JsonValue PlayerDecks::Describe() const {
    JsonValue::List decks = Decks();
    for (JsonValue& deck : decks)
        deck.Set("cards", LinesFrom(deck)).Set("hasBeenSeen", true).Set("isValid", IsValid(deck));
    return decks;
}

JsonValue PlayerDecks::DescribeWithLocked() const {
    constexpr int64_t FirstLockedId = 1'000'000;
    JsonValue decks = Describe();
    for (int64_t id = FirstLockedId; const Ptr<DeckInfo>& preset : Content().DeckInfo) {
        auto isOwned = [&](const DeckInfo::CardInfo& card) { return _owned.CopiesOf(card.Id).Total() >= card.Count; };
        if (preset->StartsLocked && !std::ranges::all_of(preset->Cards, isOwned))
            decks.Append(DeckOf(*preset, id).Set("hasBeenSeen", true).Set("isValid", false).Set("isLocked", true));
        id++;
    }
    return decks;
}

bool PlayerDecks::Hold(int32_t card) const {
    return std::ranges::any_of(Decks(), [card](const JsonValue& deck) {
        return std::ranges::any_of(deck["cards"].Items(),
                                   [card](const JsonValue& line) { return line["typeHash"].AsInt() == card; });
    });
}

void PlayerDecks::ReplaceSold(int32_t card) {
    const CardCopies owned = _owned.CopiesOf(card);
    JsonValue::List decks = Decks();
    for (JsonValue& deck : decks) {
        // Those of events need no owned cards.
        if (deck.Has("eventId"))
            continue;
        JsonValue::List lines = deck["cards"].Items();
        for (JsonValue& line : lines) {
            if (line["typeHash"].AsInt() != card)
                continue;
            const CardCopies held = ReplaceMelted({line["numRegular"].AsInt(), line["numPremium"].AsInt()}, owned);
            line.Set("numRegular", held.Regular).Set("numPremium", held.Premium);
        }
        deck.Set("cards", std::move(lines));
    }
    Keep(std::move(decks));
}

bool PlayerDecks::IsValid(const JsonValue& deck) const {
    constexpr int64_t LeastCards = 50;
    constexpr int64_t LeastCardsWithThreeColors = 75;
    int64_t size = 0;
    std::set<CardSubtype> colors;
    bool hasCardOfThreeColors = false;
    const bool isForEvent = deck.Has("eventId");
    for (const JsonValue& line : deck["cards"].Items()) {
        Ptr<Card> card = CardOf(line);
        if (!card)
            continue;
        if (isForEvent && !EventDeckRules::Allow(*card))
            return false;
        auto owned = _owned.CopiesOf(card->ResourceId.Id);
        size += isForEvent ? CopiesIn(line)
                           : std::min(owned.Regular, line["numRegular"].AsInt()) +
                                 std::min(owned.Premium, line["numPremium"].AsInt());
        std::set<CardSubtype> colorsOfCard = ColorsOf(*card);
        hasCardOfThreeColors |= colorsOfCard.size() == 3;
        colors.merge(colorsOfCard);
    }
    if (colors.size() >= 3)
        return hasCardOfThreeColors && size >= LeastCardsWithThreeColors;
    return size >= (isForEvent ? EventDeckRules::LeastCards : LeastCards);
}

int64_t PlayerDecks::NextId() const {
    int64_t id = 1;
    for (const JsonValue& deck : Decks())
        id = std::max(id, IdOf(deck) + 1);
    return id;
}

void PlayerDecks::AddPreset(const DeckInfo& preset) {
    for (const DeckInfo::CardInfo& card : preset.Cards)
        _owned.AddCards(card.Id, card.Count, false);
    JsonValue::List decks = Decks();
    decks.insert(decks.begin(), DeckOf(preset, NextId()));
    Keep(std::move(decks));
}

std::optional<int64_t> PlayerDecks::Add(const std::string& displayName) {
    JsonValue::List decks = Decks();
    auto isForEvent = [](const JsonValue& deck) { return deck.Has("eventId"); };
    if (std::ssize(decks) - std::ranges::count_if(decks, isForEvent) >= MostDecks)
        return std::nullopt;
    const int64_t id = NextId();
    decks.push_back(
        JsonValue().Set("id", id).Set("displayName", NameFrom(displayName)).Set("cards", JsonValue::List()));
    Keep(std::move(decks));
    return id;
}

int64_t PlayerDecks::AddForEvent(int64_t eventId) {
    const int64_t id = NextId();
    JsonValue::List decks = Decks();
    decks.push_back(JsonValue()
                        .Set("id", id)
                        .Set("eventId", eventId)
                        .Set("displayName", "events.deck.name")
                        .Set("cards", JsonValue::List()));
    Keep(std::move(decks));
    return id;
}

bool PlayerDecks::Save(const JsonValue& deck) {
    JsonValue::List decks = Decks();
    auto known = std::ranges::find(decks, IdOf(deck), &IdOf);
    if (known == decks.end() || !CanExist(deck))
        return false;
    // The rest is not for the player to change.
    known->Set("displayName", NameFrom(deck["displayName"].AsText()))
        .Set("renameFromUser", deck["renameFromUser"].AsBool())
        .Set("artTypeHash", deck["artTypeHash"].AsInt())
        .Set("cards", LinesFrom(deck))
        .Set("modified", DateTime::UtcNow().ToUnixSeconds());
    std::rotate(decks.begin(), known, known + 1);
    Keep(std::move(decks));
    return true;
}

void PlayerDecks::PutFirst(int64_t id) {
    JsonValue::List decks = Decks();
    auto deck = std::ranges::find(decks, id, &IdOf);
    if (deck == decks.begin() || deck == decks.end())
        return;
    std::rotate(decks.begin(), deck, deck + 1);
    Keep(std::move(decks));
}

bool PlayerDecks::Remove(int64_t id) {
    JsonValue::List decks = Decks();
    if (std::erase_if(decks, [id](const JsonValue& deck) { return IdOf(deck) == id; }) == 0)
        return false;
    Keep(std::move(decks));
    return true;
}

}  // namespace LocalServer
