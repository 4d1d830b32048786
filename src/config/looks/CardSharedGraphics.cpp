#include "config/looks/CardSharedGraphics.h"

#include <algorithm>
#include <unordered_map>

#include "base/MurmurHash3.h"
#include "base/Text.h"

DESCRIBE(CardStyle) {
    FIELDS(AttributeRegular, AttributeDebuffed, AttributeBuffed, AttributeDamaged, AttributeCostBaseColor,
           CostFontMaterialModified);
}

DESCRIBE(CardPrefabAsset) {
    FIELDS(Type, Asset);
}

DESCRIBE(CardStatusFxAsset) {
    FIELDS(Type, Assets);
}

DESCRIBE(CardMouseOverFxAsset) {
    FIELDS(Type, Assets);
}

DESCRIBE(CardVisualElementAssets) {
    FIELDS(CardType, StatusFxAssets, MouseOverFxAssets);
}

DESCRIBE(ValidVisualElement) {
    FIELD(Element);
}

DESCRIBE(CardVisualLayoutStyle) {
    FIELDS(Type, ShowInnerBorder, ValidElements);
}

DESCRIBE(SubtypeColorStyle) {
    FIELDS(Type, ImageIcon, IconUILarge, IconUISmall, MainColor, SecondaryColor);
}

DESCRIBE(CardMechanicKeywordStyle) {
    FIELDS(IsMoreIcon, Type, Shape, IconAsset, LayoutPriority, PersistentFx);
}

DESCRIBE(CardBackData) {
    FIELDS(Type, VisualAsset, NameTextKey, UnlockTextKey);
}

DESCRIBE(CardSharedGraphics) {
    FIELDS(MechanicVisualPrefab, InlineTextIconAtlas, DefaultCardStyle, CardShaderMaskTextures, CardPrefabAssets,
           CardVisualElementAssets, LayoutStyles, SubtypeColorStyles, MechanicKeywordStyles, CardBackDataList);
}

namespace {

template <class T, class Type>
const T* FindByType(const std::vector<T>& entries, Type type, Type T::* member) {
    auto found = std::ranges::find(entries, type, member);
    return found == entries.end() ? nullptr : &*found;
}

std::unordered_map<int32_t, CardBackType> CardBacksByHash() {
    std::unordered_map<int32_t, CardBackType> types;
    for (const EnumInfo::Member& member : DescribeEnum(CardBackType()).Members())
        types[MurmurHash3::Hash("cardback_" + Text::ToLower(member.Name))] = static_cast<CardBackType>(member.Value);
    return types;
}

}  // namespace

const CardStatusFxAsset* CardVisualElementAssets::FindStatusFxAsset(CardVisualStatusType type) const {
    return FindByType(StatusFxAssets, type, &CardStatusFxAsset::Type);
}

const CardMouseOverFxAsset* CardVisualElementAssets::FindMouseOverFxAsset(CardVisualGlowType type) const {
    return FindByType(MouseOverFxAssets, type, &CardMouseOverFxAsset::Type);
}

const CardVisualLayoutStyle* CardSharedGraphics::FindLayoutStyle(CardVisualLayoutType type) const {
    return FindByType(LayoutStyles, type, &CardVisualLayoutStyle::Type);
}

const SubtypeColorStyle* CardSharedGraphics::FindSubtypeColorStyle(CardSubtype type) const {
    return FindByType(SubtypeColorStyles, type, &SubtypeColorStyle::Type);
}

const CardVisualElementAssets* CardSharedGraphics::FindCardVisualElementAssetsData(CardPrefabType type) const {
    return FindByType(CardVisualElementAssets, type, &::CardVisualElementAssets::CardType);
}

const CardMechanicKeywordStyle* CardSharedGraphics::FindMechanicKeywordStyle(UIGameMechanicTypes type,
                                                                             bool getMoreIcon) const {
    auto found = std::ranges::find_if(MechanicKeywordStyles, [&](const CardMechanicKeywordStyle& style) {
        return style.IsMoreIcon == getMoreIcon && (getMoreIcon || style.Type == type);
    });
    return found == MechanicKeywordStyles.end() ? nullptr : &*found;
}

Ptr<CardBackData> CardSharedGraphics::FindCardBackData(CardBackType type) const {
    auto found = std::ranges::find(CardBackDataList, type, [](const Ptr<CardBackData>& back) { return back->Type; });
    return found == CardBackDataList.end() ? nullptr : *found;
}

Ptr<CardBackData> CardSharedGraphics::FindCardBackData(int32_t typeHash) const {
    return FindCardBackData(FindCardBackType(typeHash));
}

Ptr<CardBackData> CardSharedGraphics::FindCardBackData(std::string_view type) const {
    return FindCardBackData(MurmurHash3::Hash(type));
}

CardBackType CardSharedGraphics::FindCardBackType(int32_t typeHash) {
    static const auto types = CardBacksByHash();
    auto found = types.find(typeHash);
    return found == types.end() ? CardBackType::Default : found->second;
}
