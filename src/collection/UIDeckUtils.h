#pragma once

#include <span>
#include <string>
#include <vector>

#include "base/Math.h"
#include "config/cards/Card.h"
#include "config/cards/DoubleCards.h"
#include "services/features/collection/Inventory.h"
#include "services/features/matches/EventDescription.h"

struct Deck;
struct DeckInfo;
struct PresetDeck;

// What all screens ask about cards and decks.
namespace UIDeckUtils {

// The one name under which all promotional sets are listed.
inline constexpr char SetNamePromo_[] = "Monthlies";

// --- Look-ups: each answers none while its service is not ready. A fetch replaces the records, so keep ids ---

Ref<Inventory> ReadyInventory();
Ptr<InventoryDeck> FindDeck(int64_t deckId);
Ptr<InventoryCardType> FindCardType(int32_t typeHash);
Ptr<EventDescriptionStruct> CurrentEvent();

Ptr<DeckInfo> FindDeckInfo(int32_t typeNameHash);
using DoubleCards::HalvesOf;

// --- Attributes ---

// Neutral is the last.
inline constexpr ColorSubType AllAttributes[] = {ColorSubType::Strength,  ColorSubType::Intelligence,
                                                 ColorSubType::Willpower, ColorSubType::Agility,
                                                 ColorSubType::Endurance, ColorSubType::Neutral};

CardSubtype GetQUVRAColorSubtypeFromInventorySubtype(ColorSubType color);
ColorSubType GetInventorySubtypeFromQUVRAColorSubtype(CardSubtype subtype);
// Black for what is no attribute, and no rarity.
Colour GetAttributeColor(CardSubtype subtype);
Colour GetRarityColor(CardRarity rarity);
// "Glossary.Strength.Name"
std::string GetAttributeNameKey(ColorSubType color);
std::vector<ColorSubType> ColorsOf(const InventoryDeck& deck);
int32_t NonNeutralColorCount(const InventoryDeck& deck);
// Neutral shows only where there is no other. With `hasContainer` the images' parents are shown and hidden.
void UpdateDeckAttributeImages(std::span<const ColorSubType> colors, std::span<const Ref<Image>> images,
                               bool hasContainer);

// --- Decks for matches ---

// Premium copies are left out.
Ptr<Deck> CreateGameConfigDeckFromInventoryDeck(InventoryDeck& deck);
Ptr<Deck> CreateGameConfigDeckFromCustomDeck(const PresetDeck& preset, const std::string& name);

// Cards by cost; the last place also counts all above it.
std::vector<int32_t> GetDeckMagicaCosts(std::span<const int32_t> cardIds, int32_t maxMagicaCostCutoff);

// --- Lists ---

// Valid, then invalid, then locked ones, as they were last counted.
std::vector<int64_t> GetSortedInventoryDeckIds(bool includeEventDecks = false);
int32_t GetNonEventDeckCount();

// --- Ownership and events ---

bool IsCardTypeOwnedAndNew(const InventoryCardType& cardType, bool isPremium);
int32_t GetCardOwnedCount(const InventoryCardType& cardType, bool usePremium);
// Whether the deck is the player's for an event that the player has entered.
bool IsEventDeckRelevant(const Ptr<InventoryDeck>& deck, const Ptr<EventDescriptionStruct>& event = CurrentEvent());
bool AllowDeckUnownedCards(const Ptr<InventoryDeck>& deck, const Ptr<EventDescriptionStruct>& event = CurrentEvent());
// The size that is compared with the minimum.
int32_t GetDeckPlayableCardCount(const Ptr<InventoryDeck>& deck,
                                 const Ptr<EventDescriptionStruct>& event = CurrentEvent());

// Offers to put a deck code on the clipboard.
void ShowCopyDeckPrompt(const std::string& deckCode);

}  // namespace UIDeckUtils
