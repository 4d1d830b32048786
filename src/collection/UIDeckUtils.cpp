/*
 * Helpers for decks that keep no state of their own: look-ups in services and configuration,
 * translation between the two colour types, decks for matches, and lists and counts for the
 * screens. Whatever asks the inventory goes through ReadyInventory and gives null, an empty list
 * or 0 while it isn't ready. The rules for events build on each other: IsEventDeckRelevant decides
 * for AllowDeckUnownedCards, which in turn decides how GetDeckPlayableCardCount counts.
 */
#include "collection/UIDeckUtils.h"

#include <algorithm>

#include "assets/UIResourceManager.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "config/cards/CustomDeck.h"
#include "config/cards/DeckInfo.h"
#include "engine/device/Clipboard.h"
#include "engine/ui/Image.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Events.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"

namespace UIDeckUtils {
namespace {

// Takes channels from 0 to 255 and brings them to 0 to 1, fully opaque: Rgb(255, 91, 54) becomes
// about 1, 0.357, 0.212.
constexpr Colour Rgb(float red, float green, float blue) {
    return {red / 255, green / 255, blue / 255, 1};
}

struct AttributeRow {
    ColorSubType Color;
    CardSubtype Subtype;
    Colour Tint;
};
// Searched by Color as well as by Subtype, so each value should stand in one row only; of two
// equal ones the first would win.
constexpr AttributeRow Attributes[] = {
    {ColorSubType::Strength, CardSubtype::Strength, Rgb(255, 91, 54)},
    {ColorSubType::Intelligence, CardSubtype::Intelligence, Rgb(2, 118, 190)},
    {ColorSubType::Willpower, CardSubtype::Willpower, Rgb(138, 104, 0)},
    {ColorSubType::Agility, CardSubtype::Agility, Rgb(3, 100, 24)},
    {ColorSubType::Endurance, CardSubtype::Endurance, Rgb(99, 52, 149)},
    {ColorSubType::Neutral, CardSubtype::Neutral, Rgb(116, 117, 116)},
};

// `field` says which column is searched, so one function serves both directions. A key without a
// row gives None for both types and black.
template <class Key>
AttributeRow FindAttribute(Key AttributeRow::* field, Key key) {
    auto row = std::ranges::find(Attributes, key, field);
    return row != std::end(Attributes) ? *row : AttributeRow{ColorSubType::None, CardSubtype::None, Rgb(0, 0, 0)};
}

Ptr<Deck> MakeMatchDeck(const std::string& name) {
    // The wolf. The decks of a collection name no avatar.
    constexpr int32_t AvatarCardId = 1264418727;
    auto deck = Make<Deck>();
    deck->Name = name;
    deck->AvatarCardId = AvatarCardId;
    return deck;
}

void AddCopies(Deck& deck, int32_t cardId, int32_t count) {
    for (int32_t i = 0; i < count; i++)
        deck.AddCard(cardId);
}

}  // namespace

// --- Look-ups ---

Ref<Inventory> ReadyInventory() {
    // The order of the tests matters, because each pointer is checked before it is used.
    auto services = ServicesManager::Instance();
    return services && services->Inventory && services->Inventory->IsReady() ? services->Inventory : nullptr;
}

// Null may merely mean that the inventory isn't ready yet, so it doesn't prove that the deck is
// gone.
Ptr<InventoryDeck> FindDeck(int64_t deckId) {
    Ref<Inventory> inventory = ReadyInventory();
    return inventory ? inventory->InventoryDescription()->FindDeck(deckId) : nullptr;
}

Ptr<InventoryCardType> FindCardType(int32_t typeHash) {
    Ref<Inventory> inventory = ReadyInventory();
    return inventory ? inventory->FindCardType(typeHash) : nullptr;
}

Ptr<EventDescriptionStruct> CurrentEvent() {
    auto services = ServicesManager::Instance();
    return services && services->Events ? services->Events->EventDescription() : nullptr;
}

Ptr<DeckInfo> FindDeckInfo(int32_t typeNameHash) {
    return Lists::Find(GameManager::Instance().Config->DeckInfo, typeNameHash, &DeckInfo::TypeNameHash);
}

// --- Attributes ---

CardSubtype GetQUVRAColorSubtypeFromInventorySubtype(ColorSubType color) {
    return FindAttribute(&AttributeRow::Color, color).Subtype;
}

ColorSubType GetInventorySubtypeFromQUVRAColorSubtype(CardSubtype subtype) {
    return FindAttribute(&AttributeRow::Subtype, subtype).Color;
}

Colour GetAttributeColor(CardSubtype subtype) {
    return FindAttribute(&AttributeRow::Subtype, subtype).Tint;
}

Colour GetRarityColor(CardRarity rarity) {
    constexpr Colour ByRarity[] = {Rgb(255, 255, 255), Rgb(43, 50, 193), Rgb(123, 43, 193), Rgb(240, 173, 30)};
    const auto index = static_cast<size_t>(rarity);
    // The rarity's number is the index, so the colours must follow the order of the enum: 1 gives
    // Rgb(43, 50, 193). A negative number turns into a huge index and ends as black, like one that
    // is too high.
    return index < std::size(ByRarity) ? ByRarity[index] : Rgb(0, 0, 0);
}

std::string GetAttributeNameKey(ColorSubType color) {
    return Format("Glossary.{0}.Name", color);
}

std::vector<ColorSubType> ColorsOf(const InventoryDeck& deck) {
    std::vector<ColorSubType> colors;
    // The counts are not looked at: a colour that is listed with 0 cards is returned, too.
    for (const auto& [color, count] : deck.colorCountDictionary)
        colors.push_back(color);
    return colors;
}

// Strength, Agility and Neutral give 3 - 1 = 2.
int32_t NonNeutralColorCount(const InventoryDeck& deck) {
    return deck.GetColorCount() - (deck.HasColor(ColorSubType::Neutral) ? 1 : 0);
}

void UpdateDeckAttributeImages(std::span<const ColorSubType> colors, std::span<const Ref<Image>> images,
                               bool hasContainer) {
    std::vector<ColorSubType> shown;
    for (ColorSubType color : AllAttributes) {
        // The order comes from AllAttributes, not from `colors`. Neutral is taken only if nothing
        // has been found before it, so it must stand last there. Neutral with Agility shows
        // Agility alone; an empty `colors` shows Neutral.
        if (color == ColorSubType::Neutral ? shown.empty() : std::ranges::count(colors, color) > 0)
            shown.push_back(color);
    }
    for (size_t i = images.size(); i < shown.size() && shown[i] != ColorSubType::Neutral; i++)
        Log::Warning(Format("UI needs to support decks with {0} non-neutral colors", i));
    for (size_t i = 0; i < images.size(); i++) {
        // With a container, the image's parent is switched, so that whatever surrounds the icon
        // comes and goes with it. Images beyond the shown colours are switched off and keep their
        // old sprite.
        SceneObject& holder = hasContainer ? *images[i]->Object().Parent() : images[i]->Object();
        holder.SetActive(i < shown.size());
        if (i < shown.size()) {
            images[i]->SetSprite(
                UIResourceManager::Instance()->GetAttributeIcon(shown[i], UIResourceManager::AttributeIconSize::Small));
        }
    }
}

// --- Decks for matches ---

Ptr<Deck> CreateGameConfigDeckFromInventoryDeck(InventoryDeck& deck) {
    Ptr<Deck> result = MakeMatchDeck(deck.DisplayName());
    for (const InventoryDeck::DeckCard& line : deck.cards)
        AddCopies(*result, line.typeHash, line.numRegular);
    return result;
}

Ptr<Deck> CreateGameConfigDeckFromCustomDeck(const PresetDeck& preset, const std::string& name) {
    Ptr<Deck> result = MakeMatchDeck(name);
    for (const DeckCardInfo& line : preset.Cards)
        AddCopies(*result, line.Id, line.Count);
    return result;
}

// Counts cards by cost, one slot for each cost, with the last slot taking everything above it.
// With a cutoff of 8, a cost of 3 goes to slot 3, while 7 and 12 both go to slot 7. An id that is
// listed twice counts twice; unknown cards and negative costs are left out. The cutoff must be at
// least 1, or there is no slot to count in.
std::vector<int32_t> GetDeckMagicaCosts(std::span<const int32_t> cardIds, int32_t maxMagicaCostCutoff) {
    std::vector<int32_t> counts(static_cast<size_t>(maxMagicaCostCutoff));
    for (int32_t id : cardIds) {
        Ptr<Card> card = GameManager::Instance().GetCard(id);
        if (!card)
            continue;
        const int32_t cost = card->GetIntegerAttribute(AttributeType::ManaCost);
        if (cost < 0)
            Log::Error(Format("Card's shouldn't have a negative magica cost:{0}", cost));
        else
            counts.at(static_cast<size_t>(std::min(cost, maxMagicaCostCutoff - 1)))++;
    }
    return counts;
}

// --- Lists ---

std::vector<int64_t> GetSortedInventoryDeckIds(bool includeEventDecks) {
    Ref<Inventory> inventory = ReadyInventory();
    if (!inventory)
        return {};
    std::vector<int64_t> valid, invalid, locked;
    for (const Ptr<InventoryDeck>& deck : inventory->InventoryDescription()->decks) {
        // An eventId of 0 marks a deck that belongs to no event. Being locked outweighs being
        // valid. Decks 1 (invalid), 2 (locked), 3 and 4 (valid) come out as 3, 4, 1, 2: within a
        // group the inventory's order stays.
        if (deck->eventId == 0 || includeEventDecks)
            (deck->isLocked ? locked : deck->isValid ? valid : invalid).push_back(deck->id);
    }
    valid.insert(valid.end(), invalid.begin(), invalid.end());
    valid.insert(valid.end(), locked.begin(), locked.end());
    return valid;
}

int32_t GetNonEventDeckCount() {
    Ref<Inventory> inventory = ReadyInventory();
    if (!inventory)
        return 0;
    return int32_t(std::ranges::count_if(inventory->InventoryDescription()->decks,
                                         [](const Ptr<InventoryDeck>& deck) { return deck->eventId == 0; }));
}

// --- Ownership and events ---

bool IsCardTypeOwnedAndNew(const InventoryCardType& cardType, bool isPremium) {
    return cardType.IsNew(isPremium);
}

int32_t GetCardOwnedCount(const InventoryCardType& cardType, bool usePremium) {
    return cardType.Owned(usePremium);
}

bool IsEventDeckRelevant(const Ptr<InventoryDeck>& deck, const Ptr<EventDescriptionStruct>& event) {
    // A missing deck or event gives false, so callers needn't test for either first.
    return deck && event && event->isRegistered && event->eventId == deck->eventId;
}

bool AllowDeckUnownedCards(const Ptr<InventoryDeck>& deck, const Ptr<EventDescriptionStruct>& event) {
    return IsEventDeckRelevant(deck, event) && event->allowUnownedCards;
}

int32_t GetDeckPlayableCardCount(const Ptr<InventoryDeck>& deck, const Ptr<EventDescriptionStruct>& event) {
    if (!deck)
        return 0;
    // Ghosted cards count only in a deck of the current event, and only if that event allows
    // unowned cards. The same deck may thus reach the minimum inside its event and miss it
    // elsewhere.
    return AllowDeckUnownedCards(deck, event) ? deck->TotalCardsWithGhosted() : deck->TotalCardsOwned();
}

void ShowCopyDeckPrompt(const std::string& deckCode) {
    // The callback holds its own copy of the code, because it runs after this function has
    // returned. Cancelling leaves the clipboard as it was.
    Notices::Ask({.TitleText = Localized("deckbuilder.ui.copyDeck.header"),
                  .BodyText = Localized("deckView.ui.DeckDetected.body"),
                  .ConfirmBtnText = Localized("deckbuilder.ui.copyDeck.button"),
                  .CancelBtnText = Localized("common.dialog.cancel"),
                  .ConfirmCallback = [deckCode] { Clipboard::SetText(deckCode); }});
}

}  // namespace UIDeckUtils
