/*
 * Answers how a card should look by searching the lists of the shared graphics record for a type.
 * A card back can also be asked for by key or by the key's hash: the key is hashed, the hash is
 * turned into a type, and the type is searched for in the list. The table from hashes to types is
 * built once from the names of the enum and shared by all records.
 */
#include "config/looks/CardSharedGraphics.h"

#include <unordered_map>

#include "base/Lists.h"
#include "base/MurmurHash3.h"
#include "base/Text.h"

DESCRIBE(CardStyle, AttributeRegular, AttributeDebuffed, AttributeBuffed, AttributeDamaged, AttributeCostBaseColor,
         CostFontMaterialModified);
DESCRIBE(CardPrefabAsset, Type, Asset);
DESCRIBE(CardStatusFxAsset, Type, Assets);
DESCRIBE(CardMouseOverFxAsset, Type, Assets);
DESCRIBE(CardVisualElementAssets, CardType, StatusFxAssets, MouseOverFxAssets);
DESCRIBE(ValidVisualElement, Element);
DESCRIBE(CardVisualLayoutStyle, Type, ShowInnerBorder, ValidElements);
DESCRIBE(SubtypeColorStyle, Type, ImageIcon, IconUILarge, IconUISmall, MainColor, SecondaryColor);
DESCRIBE(CardMechanicKeywordStyle, IsMoreIcon, Type, Shape, IconAsset, LayoutPriority, PersistentFx);
DESCRIBE(CardBackData, Type, VisualAsset, NameTextKey, UnlockTextKey);
DESCRIBE(CardSharedGraphics, MechanicVisualPrefab, InlineTextIconAtlas, DefaultCardStyle, CardShaderMaskTextures,
         CardPrefabAssets, CardVisualElementAssets, LayoutStyles, SubtypeColorStyles, MechanicKeywordStyles,
         CardBackDataList);

// Goes through the enum itself, so a new card back needs no entry here. `Tide` is found under the
// hash of "cardback_tide"; renaming a member therefore changes the key it answers to.
static std::unordered_map<int32_t, CardBackType> CardBacksByHash() {
    std::unordered_map<int32_t, CardBackType> types;
    for (const EnumInfo::Member& member : DescribeEnum(CardBackType()).Members())
        types[MurmurHash3::Hash("cardback_" + Text::ToLower(member.Name))] = static_cast<CardBackType>(member.Value);
    return types;
}

const CardStatusFxAsset* CardVisualElementAssets::FindStatusFxAsset(CardVisualStatusType type) const {
    return Lists::Find(StatusFxAssets, type, &CardStatusFxAsset::Type);
}

const CardMouseOverFxAsset* CardVisualElementAssets::FindMouseOverFxAsset(CardVisualGlowType type) const {
    return Lists::Find(MouseOverFxAssets, type, &CardMouseOverFxAsset::Type);
}

const CardVisualLayoutStyle* CardSharedGraphics::FindLayoutStyle(CardVisualLayoutType type) const {
    return Lists::Find(LayoutStyles, type, &CardVisualLayoutStyle::Type);
}

const SubtypeColorStyle* CardSharedGraphics::FindSubtypeColorStyle(CardSubtype type) const {
    return Lists::Find(SubtypeColorStyles, type, &SubtypeColorStyle::Type);
}

const CardVisualElementAssets* CardSharedGraphics::FindCardVisualElementAssetsData(CardPrefabType type) const {
    // The leading `::` picks the type, because inside this struct the plain name means the list.
    return Lists::Find(CardVisualElementAssets, type, &::CardVisualElementAssets::CardType);
}

const CardMechanicKeywordStyle* CardSharedGraphics::FindMechanicKeywordStyle(UIGameMechanicTypes type,
                                                                             bool getMoreIcon) const {
    // With `getMoreIcon` the type is ignored. Without it, "more" styles are passed over even when
    // their type matches, which matters as their `Type` is `Generic` unless set.
    return Lists::FindIf(MechanicKeywordStyles, [&](const CardMechanicKeywordStyle& style) {
        return style.IsMoreIcon == getMoreIcon && (getMoreIcon || style.Type == type);
    });
}

Ptr<CardBackData> CardSharedGraphics::FindCardBackData(CardBackType type) const {
    return Lists::Find(CardBackDataList, type, &CardBackData::Type);
}

// An unknown hash ends up as the data of the `Default` back, so there is no result only when the
// list lacks the resolved type.
Ptr<CardBackData> CardSharedGraphics::FindCardBackData(int32_t typeHash) const {
    return FindCardBackData(FindCardBackType(typeHash));
}

// Expects the whole key, prefix included and in lower case, as the table is built from such keys.
Ptr<CardBackData> CardSharedGraphics::FindCardBackData(std::string_view type) const {
    return FindCardBackData(MurmurHash3::Hash(type));
}

CardBackType CardSharedGraphics::FindCardBackType(int32_t typeHash) {
    // Filled on the first call and only read afterwards.
    static const auto types = CardBacksByHash();
    return Lists::ValueAt(types, typeHash, CardBackType::Default);
}
