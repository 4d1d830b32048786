#include "store/sales/TargetedSaleEntry.h"

#include "assets/UIResourceManager.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/MurmurHash3.h"
#include "base/Text.h"
#include "collection/cards/ShowCardOnHover.h"
#include "config/GameManager.h"
#include "engine/Answer.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "store/packs/PackAssetData.h"
#include "store/shop/ShopAccess.h"
#include "store/shop/StoreImageUtils.h"
#include "ui/controls/SpriteOutlineGlow.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/WindowUtils.h"

DESCRIBE(TargetedSaleEntry, _image, _headerText, _subheaderText, _tooltipTrigger, _showCrossInCountLabel);

namespace {

using Icons = UIResourceManager;
using Rarity = TargetedSaleEntry::Rarity;
using Type = ContentEntryType;

constexpr Rarity GlowsOfPacks[] = {Rarity::Regular, Rarity::Legendary, Rarity::Premium};

const PackAssetData::Kind* FindPack(Type type) {
    return PackAssetData::Find(static_cast<int32_t>(type));
}

struct RarityRow {
    CardRarity Of;
    const char* CardIcon;
    Rarity CardGlow;
    const char* TitleIcon;
    Rarity TitleGlow;
};

constexpr RarityRow Rarities[] = {
    {CardRarity::Common, Icons::RewardDisplayKey_SingleCardCommon_, Rarity::Regular,
     Icons::RewardDisplayKey_TitleCommon_, Rarity::Regular},
    {CardRarity::Rare, Icons::RewardDisplayKey_SingleCardRare_, Rarity::Rare, Icons::RewardDisplayKey_TitleRare_,
     Rarity::Rare},
    {CardRarity::Epic, Icons::RewardDisplayKey_SingleCardEpic_, Rarity::Epic, Icons::RewardDisplayKey_TitleEpic_,
     Rarity::Epic},
    // Legendary titles look like epic ones.
    {CardRarity::Legendary, Icons::RewardDisplayKey_SingleCardLegendary_, Rarity::Legendary,
     Icons::RewardDisplayKey_TitleEpic_, Rarity::Epic},
};

// By a word in the name of the content type.
constexpr std::pair<const char*, const char*> TitlesOfPuzzles[] = {{"market", "cardback.puzzle.set3.title"},
                                                                   {"kitchen", "cardback.puzzle.set2.title"}};

Colour GetRarityColor(Rarity modifier) {
    if (modifier == Rarity::Rare)
        return {0.05f, 0.17f, 0.25f, 1};
    return modifier == Rarity::Epic ? Colour{0.14f, 0.06f, 0.17f, 1} : Colour{0.25f, 0.21f, 0, 1};
}

// What content lacks is told in place of the name.
std::string NameKeyOf(const std::string& itemKey, const LocalizedStringKey* name) {
    if (!name)
        return "NO DATA:" + itemKey;
    return name->RawKey.empty() ? "NO LOC:" + itemKey : name->RawKey;
}

void ShowKey(const Ref<LocalizeScrivenTelvo>& label, const std::string& key) {
    if (label)
        label->SetKey(key);
}

void ShowText(const Ref<LocalizeScrivenTelvo>& label, const std::string& text) {
    if (label)
        label->SetLocalizedText(text);
}

template <class Preview>
Preview& PreviewOf(SceneObject& row) {
    Ref<Preview> preview = row.GetComponent<Preview>();
    return preview ? *preview : *row.AddComponent<Preview>();
}

}  // namespace

bool TargetedSaleEntry::IsPack(ContentEntryType contentType) {
    return FindPack(contentType) != nullptr;
}

Ptr<CatalogItem> TargetedSaleEntry::GetCatalogItem(int32_t itemKeyHash) {
    return Lists::Find(ShopAccess::Items(), itemKeyHash,
                       [](const auto& each) { return MurmurHash3::Hash(each->itemKey); });
}

void TargetedSaleEntry::Fill(ScrollView& list, std::span<const ContentEntry> contents,
                             Ref<Rectangle> hoverTransform) const {
    SceneObject& parent = list.Content()->Object();
    WindowUtils::RemoveChildren(parent);
    for (const ContentEntry& entry : contents) {
        auto row = SceneObject::Copy(Object(), &parent)->GetComponent<TargetedSaleEntry>();
        row->Object().SetName("Entry");
        row->SetHoverTransform(hoverTransform);
        row->SetData(entry);
        row->Object().SetActive(true);
    }
    list.SetVerticalPosition(1);
}

void TargetedSaleEntry::SetData(const ContentEntry& contentEntry) {
    _contentEntry = contentEntry;
    UpdateUi();
}

void TargetedSaleEntry::UpdateUi() {
    if (!_contentEntry || !IsActiveAndEnabled())
        return;
    // Removes what the row has shown before, also a picture that is still loading.
    _iconLoad.Stop();
    SceneObject::Destroy(_glow);
    if (_image)
        _image->Object().SetActive(false);
    ShowKind();
    if (_tooltipTrigger)
        UpdateTooltip();
}

// --- The kinds of rows ---

void TargetedSaleEntry::ShowKind() {
    const Type type = _contentEntry->ContentType;
    switch (type) {
        case Type::EventTicket:
            return ShowCounted(_contentEntry->Count < 2 ? "Rewards.ArenaTicket" : "store.ArenaTickets",
                               Icons::RewardDisplayKey_Tickets_);
        case Type::SoulGem:
            return ShowCounted("campaign.scenario.rewards.SoulGemsReward", Icons::RewardDisplayKey_GemBag_);
        case Type::Gold:
            return ShowCounted("campaign.scenario.rewards.GoldReward", Icons::RewardDisplayKey_GoldBag_);
        case Type::Card:
            return ShowCard();
        case Type::GenericInventory:
            return ShowCosmetic();
        default:
            break;
    }
    const std::string name = Text::ToLower(ToString(type));
    if (const PackAssetData::Kind* pack = FindPack(type))
        ShowCounted(pack->Set.PackNameKey(pack->Tier), pack->Set.RewardIcon(),
                    GlowsOfPacks[static_cast<size_t>(pack->Tier)]);
    else if (name.starts_with("collection_"))
        ShowCollection();
    else if (name.starts_with(ShopAccess::DeckPrefix))
        ShowDeck(name);
    else if (name.starts_with("puzzle_"))
        ShowPuzzle(name);
    else if (name.starts_with("story_"))
        ShowStoryAct(name);
    else
        ShowUnexpected();
}

void TargetedSaleEntry::ShowCounted(const std::string& nameKey, const std::string& icon, Rarity glow) {
    SetCountString(_contentEntry->Count);
    ShowKey(_subheaderText, nameKey);
    LoadIcon(icon, glow);
}

void TargetedSaleEntry::ShowCard() {
    Ptr<Card> card = GameManager::Instance().GetCard(_contentEntry->CardTypeHash);
    if (!card) {
        Log::Error(
            Format("TargetedSaleEntry found no card {0} and shows only the count.", _contentEntry->CardTypeHash));
        SetCountString(_contentEntry->Count);
        return ShowText(_subheaderText, "");
    }
    const RarityRow* found = Lists::Find(Rarities, card->Rarity, &RarityRow::Of);
    const RarityRow& row = found ? *found : Rarities[0];
    ShowCounted(card->NameKey.RawKey, row.CardIcon, row.CardGlow);
}

void TargetedSaleEntry::ShowCosmetic() {
    const std::string& category = _contentEntry->GenericInventoryCategory;
    const std::string& key = _contentEntry->GenericInventoryItemKey;
    if (category == "title")
        return ShowTitle();
    if (category != "cardback") {
        Log::Error(
            Format("Unexpected Generic Inventory Item found in the targeted sale list. Category:{0}, ItemKey:{1}",
                   category, key));
        ShowText(_headerText, Localized(category));
        return ShowKey(_subheaderText, key);
    }
    Ptr<CardBackData> back = GameManager::Instance().Config->CardSharedGraphics->FindCardBackData(key);
    ShowKey(_headerText, "loginReward.cardBack.description");
    ShowKey(_subheaderText, NameKeyOf(key, back ? &back->NameTextKey : nullptr));
    LoadIcon(Icons::RewardDisplayKey_CardBack2_);
}

void TargetedSaleEntry::ShowTitle() {
    const std::string& key = _contentEntry->GenericInventoryItemKey;
    Ptr<TitleData> title = FindById(GameManager::Instance().Config->Titles, MurmurHash3::Hash(key));
    ShowKey(_headerText, "gauntlet.header.title");
    ShowKey(_subheaderText, NameKeyOf(key, title ? &title->Title : nullptr));
    if (!title)
        return;
    if (const RarityRow* row = Lists::Find(Rarities, title->Rarity, &RarityRow::Of))
        LoadIcon(row->TitleIcon, row->TitleGlow);
}

void TargetedSaleEntry::ShowCollection() {
    const auto hash = static_cast<int32_t>(_contentEntry->ContentType);
    Ptr<CatalogItem> item = GetCatalogItem(hash);
    if (!item)
        return Log::Error("Unable to locate Card Collection Shop Catalog Item for TargetedSaleEntry: " +
                          std::to_string(hash));
    ShowText(_headerText, item->detailsTitle);
    ShowText(_subheaderText, item->detailsDescription);
    _iconLoad = StartRoutine(StoreImageUtils::LoadInto(_image, StoreImageUtils::SourceOf(*item)));
}

void TargetedSaleEntry::ShowDeck(const std::string& name) {
    Ptr<DeckInfo> deck = ShopAccess::FindDeck(name);
    if (!deck)
        return Log::Error("Deck not found in targetedSaleEntry for " + name);
    int32_t cards = 0;
    for (const DeckInfo::CardInfo& line : deck->Cards)
        cards += line.Count;
    ShowText(_headerText, Localized("targetedSales.items.premade_deck", cards));
    ShowKey(_subheaderText, deck->DisplayName);
}

void TargetedSaleEntry::ShowPuzzle(const std::string& name) {
    for (const auto& [word, titleKey] : TitlesOfPuzzles) {
        if (name.find(word) != name.npos)
            ShowKey(_headerText, titleKey);
    }
    ShowKey(_subheaderText, "story.puzzles.name");
    LoadIcon(Icons::RewardDisplayKey_Puzzle);
}

void TargetedSaleEntry::ShowStoryAct(const std::string& name) {
    // The last character of an act's name is its number.
    ShowText(_headerText, Localized("targetedSales.items.single_act", name.back() - '0'));
    if (const CardSetGoods* story = CardSetGoods::FindStory(name)) {
        ShowKey(_subheaderText, story->Story.ShortTitleKey);
        LoadIcon(story->RewardIcon());
    }
}

void TargetedSaleEntry::ShowUnexpected() {
    const std::string type = ToString(_contentEntry->ContentType),
                      modifier = ToString(_contentEntry->ContentTypeModifier);
    Log::Error(Format("Unexpected Targeted Sale entry found: type {0}, modifier{1}, count {2}", type, modifier,
                      _contentEntry->Count));
    ShowText(_headerText, type);
    ShowText(_subheaderText, modifier);
}

// --- Their parts ---

void TargetedSaleEntry::SetCountString(int32_t count) {
    ShowText(_headerText, (_showCrossInCountLabel ? "x " : "") + std::to_string(count));
}

void TargetedSaleEntry::LoadIcon(const std::string& icon, Rarity glow) {
    if (_image)
        _iconLoad = StartRoutine(ShowIcon(icon, glow));
}

Routine TargetedSaleEntry::ShowIcon(std::string icon, Rarity glow) {
    Answer<Asset<Sprite>> sprite;
    UIResourceManager::Instance()->GetRewardIcon(icon, false, sprite);
    co_await sprite;
    _image->SetSprite(sprite.Value());
    _image->Object().SetActive(true);
    UpdateModifierFx(glow);
}

void TargetedSaleEntry::UpdateModifierFx(Rarity modifier) {
    if (modifier == Rarity::Regular)
        return;
    SceneObject::Destroy(_glow);
    _glow = SpriteOutlineGlow::Create(_image, GetRarityColor(modifier), 3);
}

void TargetedSaleEntry::UpdateTooltip() {
    const ContentEntry& entry = *_contentEntry;
    const TooltipShowSettings& tooltip = _tooltipTrigger->TooltipSettings;
    const HoverPreviewPlace place{.CardParentTransform = _hoverTransform,
                                  .AnchorEdge = tooltip.anchorEdge,
                                  .DistanceFromAnchor = tooltip.distanceFromAnchor};
    const bool isCard = entry.CardTypeHash != 0;
    const bool isCardBack =
        !isCard && entry.ContentType == Type::GenericInventory && entry.GenericInventoryCategory == "cardback";
    // Tables use their rows again, also for another kind of content.
    if (!isCard)
        SceneObject::Destroy(GetComponent<ShowCardOnHover>());
    if (!isCardBack)
        SceneObject::Destroy(GetComponent<ShowCardBackOnHover>());
    _tooltipTrigger->SetLocalizedMessages({});

    if (isCard) {
        PreviewOf<ShowCardOnHover>(Object()).SetData(entry.CardTypeHash,
                                                     entry.ContentTypeModifier == ContentEntryModifier::Premium, place);
    } else if (isCardBack) {
        PreviewOf<ShowCardBackOnHover>(Object()).SetData(entry.GenericInventoryItemKey, place);
    } else if (_headerText && _subheaderText) {
        // A preview has taken the tooltip to its own side.
        _tooltipTrigger->SetAnchorRectTransform(&Rectangle::Of(*_tooltipTrigger));
        _tooltipTrigger->SetLocalizedMessages({_headerText->GetLocalizedText(), _subheaderText->GetLocalizedText()});
    }
}
