/*
 * Turns decks and the collection into short clipboard texts, and reads deck texts back. Exports
 * sort card codes by number of copies and put a two-character count before each group; ReadGroup
 * undoes that with a map from code to type hash. An import needs an empty active deck: the text is
 * parsed first, then the deck is renamed and filled through AddImportedCard. Alternate arts are
 * written under their base type's code, so a text doesn't tell which art was used.
 */
#include <span>

#include "base/Format.h"
#include "base/Log.h"
#include "base/OrderedMap.h"
#include "base/Text.h"
#include "config/cards/ExportCode.h"
#include "engine/device/Clipboard.h"
#include "services/core/neighbours/ClientTexts.h"
#include "services/features/collection/Inventory.h"

// A deck code is "KX", then for 1, 2, 3 ... copies: how many cards there are with so many copies, and their codes.
// After "~" the deck's name may follow. A collection code is the same for 1 to 3 copies, with greater numbers and no
// name.

static constexpr size_t CodeLength = 2;
static constexpr bool ForDeck = false, ForCollection = true;

// --- Numbers and cards as two characters ---

namespace {

struct Digits {
    char Zero;
    int32_t Base;
};
constexpr Digits DeckDigits{'A', 26};
constexpr Digits CollectionDigits{'!', 90};

}  // namespace

std::string Inventory::CountToCode(int32_t count, bool forCollection) {
    const Digits& digits = forCollection ? CollectionDigits : DeckDigits;
    // A two-digit number in the chosen base, high digit first. For a deck, 27 gives 27 / 26 = 1
    // and 27 % 26 = 1, so BB; 3 gives AD. Two digits reach 675 in a deck code and 8099 in a
    // collection code.
    return {static_cast<char>(digits.Zero + count / digits.Base), static_cast<char>(digits.Zero + count % digits.Base)};
}

int32_t Inventory::CodeToCount(std::string_view code, bool forCollection) {
    if (code.size() < CodeLength)
        return 0;
    const Digits& digits = forCollection ? CollectionDigits : DeckDigits;
    // A character below the zero digit reads as a negative number, which is why the result is
    // clamped: A! in a deck code gives -32 and becomes 0, and ZZ gives 675 and becomes 100.
    auto read = [&](char digit) { return static_cast<unsigned char>(digit) - digits.Zero; };
    int32_t count = digits.Base * read(code[0]) + read(code[1]);
    return forCollection ? std::max(0, count) : std::clamp(count, 0, Deck::MaxDeckSize_);
}

std::string Inventory::GetExportCodeFromIndex(int32_t index) {
    return ExportCodeOf(index);
}

void Inventory::BuildCodeLookups() {
    _hashToCodeCached.clear();
    _codeToHashCached.clear();
    for (const Ptr<CardType>& cardType : _inventoryDescription->cardTypes) {
        if (cardType->ExportCode.empty())
            continue;
        _hashToCodeCached[cardType->TypeHash] = cardType->ExportCode;
        // If two card types share a code, the first in the list keeps it.
        _codeToHashCached.try_emplace(cardType->ExportCode, cardType->TypeHash);
    }
}

// --- Writing ---

// One group for each number of copies, from 1 on: the codes of the cards with so many.
static void SetClipboard(std::span<const std::string> groups, bool forCollection) {
    std::string text(Inventory::ExportFormatVersion_);
    for (const std::string& group : groups)
        text += Inventory::CountToCode(static_cast<int32_t>(group.size() / CodeLength), forCollection) + group;
    Clipboard::SetText(text);
}

bool Inventory::ExportDeckToClipboard(const Deck& deck) const {
    if (!IsReady())
        return false;
    constexpr int32_t FewestGroups = 3;
    // Indexed by copies. Entry 0 is not written out, but at least three groups are, even empty
    // ones: a deck with just two copies of a card QR becomes KX, AA, ABQR, AA.
    std::array<std::string, MaxCardsOfTypeRange_> codes;
    int32_t groups = FewestGroups;
    for (const Deck::DeckCard& line : deck.cards) {
        Ptr<CardType> cardType = FindCardType(line.typeHash);
        int32_t copies = line.numRegular + line.numPremium;
        if (!cardType || cardType->BaseType().ExportCode.empty() || copies < 0 || copies > MaxCardsOfType_)
            return false;
        groups = std::max(groups, copies);
        codes[static_cast<size_t>(copies)] += cardType->BaseType().ExportCode;
    }
    SetClipboard(std::span(codes).subspan(1, static_cast<size_t>(groups)), ForDeck);
    return true;
}

bool Inventory::ExportCollectionToClipboard() const {
    if (!IsReady())
        return false;
    OrderedMap<std::string, int32_t> copiesByCode;
    for (const Ptr<CardType>& cardType : _inventoryDescription->cardTypes) {
        const std::string& code = cardType->BaseType().ExportCode;
        int32_t owned = cardType->numRegular + cardType->numPremium;
        if (owned == 0 || code.empty())
            continue;
        int32_t& copies = copiesByCode[code];
        // Arts of one card add up under the shared code, and the sum stops at the card's limit: 2
        // of the base and 2 of an alternate with a limit of 3 count as 3.
        copies = std::min(copies + owned, cardType->MaxCopiesOrig);
    }

    constexpr size_t Groups = 3;
    std::array<std::string, Groups + 1> codes;
    for (const auto& [code, copies] : copiesByCode) {
        if (copies > static_cast<int32_t>(Groups))
            return false;
        if (copies > 0)
            codes[static_cast<size_t>(copies)] += code;
    }
    SetClipboard(std::span(codes).subspan(1), ForCollection);
    return true;
}

// --- Reading ---

// None when the group is broken; `rest` stays then.
static std::optional<std::vector<int32_t>> ReadGroup(std::string_view& rest,
                                                     const std::unordered_map<std::string, int32_t>& hashes) {
    // Works on a copy, so a group that breaks off halfway consumes nothing and the caller still
    // finds the text where the group began.
    std::string_view left = rest;
    auto take = [&left] {
        std::string_view code = left.substr(0, CodeLength);
        left.remove_prefix(code.size());
        return code;
    };
    std::string_view count = take();
    if (count.size() < CodeLength)
        return std::nullopt;
    std::vector<int32_t> cards;
    for (int32_t i = Inventory::CodeToCount(count, ForDeck); i > 0; i--) {
        // At the end of the text this takes a short or empty code, which isn't in the map, so a
        // count that promises too many cards makes the group fail.
        auto card = hashes.find(std::string(take()));
        if (card == hashes.end())
            return std::nullopt;
        cards.push_back(card->second);
    }
    rest = left;
    return cards;
}

std::optional<Inventory::ImportedDeck> Inventory::ImportDeckFromString(const std::string& text) const {
    // The prefix and three empty groups: 2 + 3 * 2 characters.
    constexpr size_t ShortestCode = 8;
    if (Text::Length(text) < ShortestCode || !text.starts_with(ExportFormatVersion_))
        return std::nullopt;
    ImportedDeck deck;
    std::string_view rest = std::string_view(text).substr(ExportFormatVersion_.size());
    for (size_t copies = 1; copies < deck.cards.size(); copies++) {
        auto group = ReadGroup(rest, CodeToHashLookup());
        // The ~ before a name ends the loop as well: read as a count it is cut to 100 cards, which
        // a name doesn't supply, so the group fails and the rest still starts at ~. Groups read
        // before a broken one are kept.
        if (!group)
            break;
        deck.cards[copies] = std::move(*group);
    }
    if (rest.starts_with('~'))
        deck.displayName = Text::First(Text::MakeValid(std::string(rest.substr(1))), MaxDeckNameLength_);
    return deck;
}

bool Inventory::CheckForDeckInClipboard() const {
    return IsActiveDeckEmpty() && CheckForDeckInString(Clipboard::Text());
}

bool Inventory::ImportDeckFromClipboard() {
    constexpr size_t LongestText = 10240;
    if (!IsActiveDeckEmpty())
        return false;
    std::string text = Clipboard::Text();
    auto deck = Text::Length(text) <= LongestText ? ImportDeckFromString(text) : std::nullopt;
    if (!deck)
        return false;
    // Whatever name the code holds.
    _activeDeck->SetDisplayName(ClientTexts::Get().GetText("deck.defaultName"));

    struct ImportedCard {
        Ptr<CardType> Type;
        int32_t Count;
    };
    std::vector<ImportedCard> imported;
    for (size_t copies = 1; copies < deck->cards.size(); copies++) {
        for (int32_t typeHash : deck->cards[copies]) {
            if (Ptr<CardType> cardType = FindCardType(typeHash))
                imported.push_back({cardType, static_cast<int32_t>(copies)});
            else
                Log::Info(Format("Cardtype hash {0} not found for import. Skipping", typeHash));
        }
    }
    // A card with three attributes goes first: only in a deck that has one do cards of its third attribute fit.
    auto first = std::ranges::find_if(imported, [](const auto& card) { return card.Type->ColorSubTypes.size() == 3; });
    if (first != imported.end())
        std::rotate(imported.begin(), first, first + 1);
    for (const ImportedCard& card : imported)
        AddImportedCard(*card.Type, card.Count);
    return true;
}

void Inventory::AddImportedCard(CardType& cardType, int32_t count) {
    auto hasFreeCopy = [](const Ptr<CardType>& art) { return art->HasFreeCopy(true) || art->HasFreeCopy(false); };
    // Picks the art anew for each copy, since an added copy uses up a free one. Alternates with a
    // free copy go first and the base type takes the rest, owned or not: 3 copies with one free
    // alternate give 1 alternate and 2 base.
    for (int32_t i = std::min(count, cardType.MaxCopiesForDeckEdit()); i > 0; i--) {
        auto alternate = std::ranges::find_if(cardType.alternates, hasFreeCopy);
        CardType& art = alternate == cardType.alternates.end() ? cardType : **alternate;
        AddCardToDeck(_activeDeck->id, art, {.isPremium = art.HasFreeCopy(true), .ignoreTriColorRules = true});
    }
}
