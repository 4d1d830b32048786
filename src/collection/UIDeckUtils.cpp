#include "collection/UIDeckUtils.h"

#include <algorithm>
#include <limits>
#include <set>

#include "assets/UIResourceManager.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/Text.h"
#include "config/GameManager.h"
#include "config/cards/CustomDeck.h"
#include "config/cards/DeckInfo.h"
#include "config/modes/SoloArenaData.h"
#include "engine/device/Clipboard.h"
#include "engine/draw/Markup.h"
#include "engine/ui/Image.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Events.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"

namespace UIDeckUtils {
namespace {

struct AttributeRow {
    ColorSubType Color;
    CardSubtype Subtype;
};
constexpr AttributeRow Attributes[] = {
    {ColorSubType::Strength, CardSubtype::Strength},   {ColorSubType::Intelligence, CardSubtype::Intelligence},
    {ColorSubType::Willpower, CardSubtype::Willpower}, {ColorSubType::Agility, CardSubtype::Agility},
    {ColorSubType::Endurance, CardSubtype::Endurance}, {ColorSubType::Neutral, CardSubtype::Neutral},
};

template <class Key>
AttributeRow FindAttribute(Key AttributeRow::* field, Key key) {
    auto row = std::ranges::find(Attributes, key, field);
    return row != std::end(Attributes) ? *row : AttributeRow{ColorSubType::None, CardSubtype::None};
}

const GameConfiguration& Config() {
    return *GameManager::Instance().Config;
}

Ptr<Deck> MakeMatchDeck(const std::string& name) {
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

Ptr<DeckArtData> FindArtOfClass(int32_t arenaClassId) {
    return Lists::Find(Config().DeckArt, arenaClassId,
                       [](const Ptr<DeckArtData>& entry) { return entry->ArenaClassId.resourceId; });
}

// The class with just the deck's attributes.
Ptr<ArenaClass> FindClassOf(const InventoryDeck& deck) {
    auto isInDeck = [&](CardSubtype color) {
        return color == CardSubtype::Neutral || deck.HasColor(GetInventorySubtypeFromQUVRAColorSubtype(color));
    };
    const auto& classes = Config().SoloArenaData->ArenaClasses;
    auto found = std::ranges::find_if(classes, [&](const Ptr<ArenaClass>& candidate) {
        return std::ssize(candidate->Colors) == NonNeutralColorCount(deck) &&
               std::ranges::all_of(candidate->Colors, isInDeck);
    });
    return found == classes.end() ? nullptr : *found;
}

struct NameParts {
    std::string_view Base;
    std::string_view Count = "0";
};

NameParts SplitName(std::string_view name) {
    size_t open = name.rfind(" (");
    if (open == name.npos || !name.ends_with(')'))
        return {name};
    std::string_view digits = name.substr(open + 2, name.size() - open - 3);
    if (digits.empty() || digits.find_first_not_of("0123456789") != digits.npos)
        return {name};
    return {name.substr(0, open), digits};
}

// None for a count that has no successor.
std::optional<int32_t> CountOf(std::string_view name) {
    std::optional<int32_t> count = Text::ToInt(SplitName(name).Count);
    return count == std::numeric_limits<int32_t>::max() ? std::nullopt : count;
}

}  // namespace

// --- Look-ups ---

Ref<Inventory> ReadyInventory() {
    auto services = ServicesManager::Instance();
    return services && services->Inventory && services->Inventory->IsReady() ? services->Inventory : nullptr;
}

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
    return Lists::Find(Config().DeckInfo, typeNameHash, &DeckInfo::TypeNameHash);
}

// --- Attributes ---

CardSubtype GetQUVRAColorSubtypeFromInventorySubtype(ColorSubType color) {
    return FindAttribute(&AttributeRow::Color, color).Subtype;
}

ColorSubType GetInventorySubtypeFromQUVRAColorSubtype(CardSubtype subtype) {
    return FindAttribute(&AttributeRow::Subtype, subtype).Color;
}

std::string GetAttributeNameKey(ColorSubType color) {
    return Format("Glossary.{0}.Name", color);
}

std::vector<ColorSubType> ColorsOf(const InventoryDeck& deck) {
    std::vector<ColorSubType> colors;
    for (const auto& [color, count] : deck.colorCountDictionary)
        colors.push_back(color);
    return colors;
}

int32_t NonNeutralColorCount(const InventoryDeck& deck) {
    return deck.GetColorCount() - (deck.HasColor(ColorSubType::Neutral) ? 1 : 0);
}

void UpdateDeckAttributeImages(std::span<const ColorSubType> colors, std::span<const Ref<Image>> images,
                               bool hasContainer) {
    std::vector<ColorSubType> shown;
    for (ColorSubType color : AllAttributes) {
        if (color == ColorSubType::Neutral ? shown.empty() : std::ranges::count(colors, color) > 0)
            shown.push_back(color);
    }
    if (shown.size() > images.size())
        Log::Warning(Format("UI needs to support decks with {0} non-neutral colors", images.size()));
    for (size_t i = 0; i < images.size(); i++) {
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

// --- Lists and names ---

std::vector<int64_t> GetSortedInventoryDeckIds(bool includeEventDecks) {
    Ref<Inventory> inventory = ReadyInventory();
    if (!inventory)
        return {};
    std::vector<int64_t> valid, invalid, locked;
    for (const Ptr<InventoryDeck>& deck : inventory->InventoryDescription()->decks) {
        // Counts the deck anew, on which its validity depends.
        inventory->GetCardTypesForDeck(deck->id, false);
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

int32_t GetDefaultDeckArtHashForUserDeck() {
    Ptr<DeckArtData> art = FindArtOfClass(UniqueResourceId::InvalidResourceId_);
    return art ? art->ResourceId.Id : 0;
}

Ptr<DeckArtData> FindDeckArt(int32_t artTypeHash) {
    return FindById(Config().DeckArt, artTypeHash == 0 ? GetDefaultDeckArtHashForUserDeck() : artTypeHash);
}

std::string GetUnparsedDeckName(std::string_view displayName) {
    return Markup::Escape(displayName);
}

std::string GetDeckBaseName(std::string_view name) {
    return std::string(SplitName(name).Base);
}

bool DeckNamesMatch(std::string_view name, std::string_view other) {
    return SplitName(name).Base == SplitName(other).Base;
}

std::string GenerateUniqueDeckName(std::string_view name, std::span<const std::string> existingNames) {
    std::set<int64_t> taken;
    for (const std::string& other : existingNames) {
        if (auto count = Text::ToInt64(SplitName(other).Count); count && DeckNamesMatch(name, other))
            taken.insert(*count);
    }
    int64_t candidate = CountOf(name).value_or(-1) + 1;
    while (taken.contains(candidate))
        candidate++;
    return candidate == 0 ? GetDeckBaseName(name) : Format("{0} ({1})", GetDeckBaseName(name), candidate);
}

std::string GetValidDeckName(InventoryDeck& deck, std::span<const Ptr<InventoryDeck>> decks,
                             std::optional<std::string> attemptedName) {
    std::string name = attemptedName.value_or(deck.DisplayName());
    std::vector<std::string> others;
    for (const Ptr<InventoryDeck>& other : decks) {
        if (other->id != deck.id)
            others.push_back(other->DisplayName());
    }
    return std::ranges::count(others, name) == 0 ? name : GenerateUniqueDeckName(GetDeckBaseName(name), others);
}

std::string GetAutoDeckNameSingleAttribute(ColorSubType color) {
    return std::ranges::count(AllAttributes, color) == 0 ? "" : Format("deckEditor.autoDeckName.{0}", color);
}

std::optional<DeckDisplayData> GetDeckDisplayDataByClass(const InventoryDeck& deck) {
    Ptr<ArenaClass> arenaClass = FindClassOf(deck);
    if (Ptr<DeckArtData> art = arenaClass ? FindArtOfClass(arenaClass->ResourceId.Id) : nullptr)
        return DeckDisplayData{art->ResourceId.Id, arenaClass->Name.RawKey};
    for (ColorSubType color : AllAttributes) {
        if (deck.HasColor(color))
            return DeckDisplayData{.NameLocKey = GetAutoDeckNameSingleAttribute(color)};
    }
    return {};
}

// --- Ownership and events ---

bool IsCardTypeOwnedAndNew(const InventoryCardType& cardType, bool isPremium) {
    return cardType.IsNew(isPremium);
}

bool IsEventDeckRelevant(const Ptr<InventoryDeck>& deck, const Ptr<EventDescriptionStruct>& event) {
    return deck && event && event->isRegistered && event->eventId == deck->eventId;
}

bool AllowDeckUnownedCards(const Ptr<InventoryDeck>& deck, const Ptr<EventDescriptionStruct>& event) {
    return IsEventDeckRelevant(deck, event) && event->allowUnownedCards;
}

int32_t GetDeckPlayableCardCount(const Ptr<InventoryDeck>& deck, const Ptr<EventDescriptionStruct>& event) {
    if (!deck)
        return 0;
    return AllowDeckUnownedCards(deck, event) ? deck->TotalCardsWithGhosted() : deck->TotalCardsOwned();
}

void ShowCopyDeckPrompt(const std::string& deckCode) {
    Notices::Ask({.TitleText = Localized("deckbuilder.ui.copyDeck.header"),
                  .BodyText = Localized("deckView.ui.DeckDetected.body"),
                  .ConfirmBtnText = Localized("deckbuilder.ui.copyDeck.button"),
                  .CancelBtnText = Localized("common.dialog.cancel"),
                  .ConfirmCallback = [deckCode] { Clipboard::SetText(deckCode); }});
}

}  // namespace UIDeckUtils
