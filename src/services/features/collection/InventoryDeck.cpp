/*
 * Keeps a deck's card lines in step with its counts and judges them by the deck rules.
 * SetupForEdit has to run before editing: it rebuilds the counts and the marks on the card types
 * from the lines. From then on AddCardType and RemoveCardType change a line, its mark and the
 * counts together, one copy at a time, and refresh isValid. The marks that say which cards still
 * fit change only in UpdateValidAdditions. Card types are shared between decks, so editing a deck
 * that wasn't set up last would mix up their marks.
 */
#include "services/features/collection/InventoryDeck.h"

#include <unordered_map>

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/Text.h"
#include "services/core/ServicesManager.h"
#include "services/core/neighbours/ClientTexts.h"
#include "services/features/matches/Events.h"

DESCRIBE(InventoryDeck::DeckCard, typeHash, numRegular, numPremium);
DESCRIBE(InventoryDeck, id, displayName, hasBeenSeen, isValid, isLocked, renameFromUser, artTypeHash, deckTypeHash,
         cards, eventId);
DESCRIBE(InventoryDeck::Content, displayName, renameFromUser, artTypeHash, cards);

static bool HasThreeColors(const InventoryCardType& cardType) {
    return cardType.ColorSubTypes.size() == 3;
}

// --- Its name ---

static std::string LocalizedNameOf(std::string& storedName) {
    // Long names are made of a text's key of this length and a suffix, such as a number.
    constexpr size_t LongKey = 46;
    std::string text;
    // Only the first 46 characters are looked up, and the rest is put back behind the translation:
    // a name of 48 keeps its last two. Without a match the stored name is shown.
    if (Text::Length(storedName) >= LongKey) {
        std::string key(Text::First(storedName, LongKey));
        return ClientTexts::Get().TryGetText(key, text) ? text + storedName.substr(key.size()) : storedName;
    }
    if (ClientTexts::Get().TryGetText(storedName, text))
        return text;
    if (!storedName.starts_with("EventDeck-"))
        return storedName;
    // Such a name is replaced in the deck as well, not only on the screen.
    storedName = "deck.defaultName";
    return ClientTexts::Get().GetText(storedName);
}

// Looks the name up only when none is cached or the language has changed. The lookup may rewrite
// displayName, and with it what GetContent returns.
const std::string& InventoryDeck::DisplayName() {
    LanguageCode language = ServicesManager::Instance()->CurrentLanguage();
    if (!localizedDisplayName || localizedDisplayNameLang != language) {
        localizedDisplayName = LocalizedNameOf(displayName);
        localizedDisplayNameLang = language;
    }
    return *localizedDisplayName;
}

void InventoryDeck::SetDisplayName(const std::string& name) {
    displayName = name;
    // Shown as typed, without a lookup, until the language changes.
    localizedDisplayName = name;
    localizedDisplayNameLang = ServicesManager::Instance()->CurrentLanguage();
}

void InventoryDeck::SetUnlocalizedName(const std::string& key) {
    displayName = key;
    localizedDisplayName.reset();
}

// --- Editing ---

InventoryDeck::Content InventoryDeck::GetContent() const {
    return {.displayName = displayName, .renameFromUser = renameFromUser, .artTypeHash = artTypeHash, .cards = cards};
}

// Leaves counts, marks and isDirty as they were, so a deck in use needs SetupForEdit afterwards.
void InventoryDeck::SetContent(const Content& content) {
    SetUnlocalizedName(content.displayName);
    renameFromUser = content.renameFromUser;
    artTypeHash = content.artTypeHash;
    cards = content.cards;
}

void InventoryDeck::SetupForEdit(const CardTypes& cardTypes) {
    ClearCounts();
    // A loop of its own, because arts share the count of their base type: resetting inside the
    // counting loop would wipe copies of an alternate that came before its base.
    for (const Ptr<CardType>& cardType : cardTypes) {
        cardType->SetNumBaseTypeUsedInDeck(0);
        cardType->numRegularUsedInDeck = 0;
        cardType->numPremiumUsedInDeck = 0;
        // A card of which a deck may hold only one stays that rare in events, too.
        if (cardType->MaxCopiesOrig >= 2)
            cardType->maxCopiesOverride = maxCardTypeCopiesAllowed;
    }

    std::unordered_map<int32_t, const DeckCard*> lines;
    for (const DeckCard& line : cards)
        lines.try_emplace(line.typeHash, &line);
    for (const Ptr<CardType>& cardType : cardTypes) {
        if (!cardType->ClientCardData) {
            Log::Warning(Format("Inventory.Deck.SetupForEdit() cardType:{0}/{1} has null clientCardData, skipping.",
                                cardType->TypeHash, cardType->TypeName));
            continue;
        }
        auto line = lines.find(cardType->TypeHash);
        if (line == lines.end())
            continue;
        // The marks must be set before the owned copies are worked out from them. With 3 regular
        // copies in the deck and 2 owned, 3 are counted, 2 of them as owned.
        cardType->numRegularUsedInDeck = line->second->numRegular;
        cardType->numPremiumUsedInDeck = line->second->numPremium;
        CountCopies(*cardType, line->second->numRegular + line->second->numPremium,
                    cardType->NumRegularUsedInDeckOwned() + cardType->NumPremiumUsedInDeckOwned());
    }
    UpdateValidAdditions(cardTypes);
    UpdateValidity();
}

void InventoryDeck::AddCardType(CardType& cardType, DeckAddition copy) {
    if (!cardType.ClientCardData || !IsValidAddition(cardType, copy))
        return;
    if (!HoldsCard(cardType.TypeHash))
        cards.push_back({.typeHash = cardType.TypeHash});
    auto line = std::ranges::find(cards, cardType.TypeHash, &DeckCard::typeHash);
    (copy.isPremium ? line->numPremium : line->numRegular)++;
    // Asked before the mark goes up: with 2 owned, the second copy finds 1 < 2 and is owned, and
    // the third finds 2 < 2 false and is not.
    bool isOwned = cardType.HasFreeCopy(copy.isPremium);
    cardType.UsedInDeck(copy.isPremium)++;
    CountCopies(cardType, 1, isOwned ? 1 : 0);
    UpdateValidity();
    isDirty = true;
}

void InventoryDeck::RemoveCardType(CardType& cardType, bool isPremium) {
    auto line = std::ranges::find(cards, cardType.TypeHash, &DeckCard::typeHash);
    if (cardType.UsedInDeck(isPremium) == 0 || line == cards.end())
        return;
    (isPremium ? line->numPremium : line->numRegular)--;
    if (line->numRegular == 0 && line->numPremium == 0)
        cards.erase(line);
    // Lowered before the question below, as the mirror of adding, so unowned copies leave first:
    // with 2 owned, going from 3 to 2 removes an unowned copy, and from 2 to 1 an owned one.
    cardType.UsedInDeck(isPremium)--;
    bool wasOwned = cardType.HasFreeCopy(isPremium);
    CountCopies(cardType, -1, wasOwned ? -1 : 0);
    UpdateValidity();
    isDirty = true;
}

bool InventoryDeck::HoldsCard(int32_t typeHash) const {
    return Lists::Contains(cards, typeHash, &DeckCard::typeHash);
}

// --- Counts ---

void InventoryDeck::ClearCounts() {
    magicaHistogram = {};
    trackedSubTypeHistogram = {};
    colorCountDictionary.clear();
    triColorCount = 0;
    neutralColorCount = 0;
    _totalCardsOwned = 0;
    _totalCardsWithGhosted = 0;
}

void InventoryDeck::CountCopies(CardType& cardType, int32_t count, int32_t owned) {
    Tally(cardType, count, owned);
    cardType.SetNumBaseTypeUsedInDeck(cardType.NumBaseTypeUsedInDeck() + count);
}

void InventoryDeck::Tally(const CardType& cardType, int32_t count, int32_t owned) {
    const ClientCardData& data = *cardType.ClientCardData;
    const int32_t shown = allowUnownedCards ? count : owned;
    // Costs beyond the last slot share it: with 30 slots, a cost of 35 lands in slot 29.
    const int32_t highestCost = static_cast<int32_t>(magicaHistogram.size()) - 1;
    magicaHistogram[static_cast<size_t>(std::clamp(data.ManaCost, 0, highestCost))] += shown;
    for (auto kind : data.TrackedSubTypes)
        trackedSubTypeHistogram[static_cast<size_t>(kind)] += shown;
    CountColors(cardType, count);
    _totalCardsOwned += owned;
    _totalCardsWithGhosted += count;
}

void InventoryDeck::CountColors(const CardType& cardType, int32_t count) {
    for (ColorSubType color : cardType.ColorSubTypes) {
        // Colors at zero are erased because HasColor and DistinctColors go by which keys exist.
        // Unowned copies count here, too.
        if ((colorCountDictionary[color] += count) <= 0)
            colorCountDictionary.erase(color);
    }
    // DistinctColors subtracts Neutral by this number, so it has to follow the dictionary.
    neutralColorCount = GetColorCount(ColorSubType::Neutral);
    if (HasThreeColors(cardType))
        triColorCount += count;
}

int32_t InventoryDeck::GetColorCount(ColorSubType color) const {
    return Lists::ValueAt(colorCountDictionary, color);
}

// --- The rules ---

bool InventoryDeck::IsValidAddition(const CardType& cardType, DeckAddition copy) const {
    if (_totalCardsWithGhosted >= MaxDeckSize_ || cardType.NumBaseTypeUsedInDeck() >= cardType.MaxCopiesForDeckEdit())
        return false;
    int32_t baseHash = cardType.AlternateOfCardTypeHash != 0 ? cardType.AlternateOfCardTypeHash : cardType.TypeHash;
    if (eventDeckAllowedCardTypes && !eventDeckAllowedCardTypes->contains(baseHash))
        return false;
    if (copy.noGhosting && !cardType.HasFreeCopy(copy.isPremium))
        return false;

    auto newColors = std::ranges::count_if(cardType.ColorSubTypes, [this](ColorSubType color) {
        return color != ColorSubType::Neutral && !HasColor(color);
    });
    if (newColors == 0)
        return true;
    // A deck of two colors refuses a plain card of a third, as 2 + 1 > 2, but takes its first
    // three-color card that shares both, as 3 <= 3. From then on cards of that third color bring
    // nothing new and pass above, while a fourth color fails.
    bool allowsThree = copy.ignoreTriColorRules || (triColorCount == 0 && HasThreeColors(cardType));
    return DistinctColors() + newColors <= (allowsThree ? 3 : 2);
}

void InventoryDeck::UpdateValidAdditions(const CardTypes& cardTypes) const {
    for (const Ptr<CardType>& cardType : cardTypes)
        cardType->SetIsValidInDeck(IsValidAddition(*cardType));
}

void InventoryDeck::UpdateValidity() {
    constexpr int32_t UsualSize = 50;
    constexpr int32_t UsualSizeWithThreeColors = 75;
    // Three colors raise the usual minimum from 50 to 75 and need at least one three-color card.
    // Removing the last such card can therefore make a deck invalid even when it is large enough.
    bool hasThreeColors = DistinctColors() >= 3;
    int32_t usualSize = hasThreeColors ? UsualSizeWithThreeColors : UsualSize;
    int32_t sizeOverride = hasThreeColors ? minDeckSizeTriOverride : minDeckSizeOverride;
    _minimumRequiredCards = sizeOverride >= 1 ? sizeOverride : usualSize;
    int32_t size = allowUnownedCards ? _totalCardsWithGhosted : _totalCardsOwned;
    isValid = size >= _minimumRequiredCards && (!hasThreeColors || triColorCount > 0);
}

bool InventoryDeck::IsOfAllegianceEvent() const {
    const auto& events = ServicesManager::Instance()->Events;
    return events && events->IsReady() && events->EventDescription()->eventId == eventId &&
           events->EventDescription()->allegianceDeckMode;
}

std::vector<ColorSubType> InventoryDeck::GetValidColorSubTypes() const {
    std::vector<ColorSubType> colors;
    // With fewer than two colors any other can still join, so all are listed. An allegiance event
    // already settles on the first one.
    if (DistinctColors() >= 2 || (DistinctColors() == 1 && IsOfAllegianceEvent())) {
        for (const auto& [color, count] : colorCountDictionary)
            colors.push_back(color);
    } else {
        for (const EnumInfo::Member& color : DescribeEnum(ColorSubType()).Members())
            colors.push_back(static_cast<ColorSubType>(color.Value));
    }
    // Removed and put back in front, so Neutral appears exactly once even when the deck has none.
    std::erase(colors, ColorSubType::Neutral);
    colors.insert(colors.begin(), ColorSubType::Neutral);
    return colors;
}
