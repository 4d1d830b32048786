#pragma once

#include <array>

#include "config/ResourceIds.h"
#include "config/cards/CardSubtype.h"
#include "config/cards/Keywords.h"
#include "config/loading/ContentValues.h"
#include "config/looks/CardVisuals.h"

// How cards look, whichever card it is. Assets are given by path.

// The colours of a card's numbers.
struct CardStyle {
    DESCRIBED(CardStyle)

    GenericColor AttributeRegular;
    GenericColor AttributeDebuffed;
    GenericColor AttributeBuffed;
    GenericColor AttributeDamaged;
    GenericColor AttributeCostBaseColor;
    std::string CostFontMaterialModified;
};

// The object that cards of one form are copied from.
struct CardPrefabAsset {
    DESCRIBED(CardPrefabAsset)

    CardPrefabType Type = CardPrefabType::Default;
    std::string Asset;
};

struct CardStatusFxAsset {
    DESCRIBED(CardStatusFxAsset)

    CardVisualStatusType Type = CardVisualStatusType::Lethal;
    std::vector<ListString> Assets;
};

struct CardMouseOverFxAsset {
    DESCRIBED(CardMouseOverFxAsset)

    CardVisualGlowType Type = CardVisualGlowType::UsableInHand;
    std::vector<ListString> Assets;
};

// The effects on cards of one form: for their states, and for what the pointer may do with them.
struct CardVisualElementAssets {
    DESCRIBED(CardVisualElementAssets)

    CardPrefabType CardType = CardPrefabType::Default;
    std::vector<CardStatusFxAsset> StatusFxAssets;
    std::vector<CardMouseOverFxAsset> MouseOverFxAssets;

    const CardStatusFxAsset* FindStatusFxAsset(CardVisualStatusType type) const;
    const CardMouseOverFxAsset* FindMouseOverFxAsset(CardVisualGlowType type) const;
};

struct ValidVisualElement {
    DESCRIBED(ValidVisualElement)

    CardVisualElement Element = CardVisualElement::Name;
};

// Which parts of a card one place shows.
struct CardVisualLayoutStyle {
    DESCRIBED(CardVisualLayoutStyle)

    CardVisualLayoutType Type = CardVisualLayoutType::Default;
    bool ShowInnerBorder = false;
    std::vector<ValidVisualElement> ValidElements;
};

struct SubtypeColorStyle {
    DESCRIBED(SubtypeColorStyle)

    CardSubtype Type = CardSubtype::Creature;
    std::string ImageIcon;
    std::string IconUILarge;
    std::string IconUISmall;
    GenericColor MainColor;
    GenericColor SecondaryColor;
};

struct CardMechanicKeywordStyle {
    DESCRIBED(CardMechanicKeywordStyle)

    // Stands for the keywords that find no place.
    bool IsMoreIcon = false;
    UIGameMechanicTypes Type = UIGameMechanicTypes::Generic;
    CardMechanicTypeShape Shape = CardMechanicTypeShape::Circle;
    std::string IconAsset;
    UIGameMechanicLayoutPriority LayoutPriority = UIGameMechanicLayoutPriority::Priority_0;
    std::vector<ListString> PersistentFx;
};

struct CardBackData : Record {
    DESCRIBED(CardBackData, Record)

    CardBackType Type = CardBackType::Default;
    std::string VisualAsset;
    LocalizedStringKey NameTextKey;
    LocalizedStringKey UnlockTextKey;
};

struct CardSharedGraphics : Record {
    DESCRIBED(CardSharedGraphics, Record)

    std::string MechanicVisualPrefab;
    std::string InlineTextIconAtlas;
    CardStyle DefaultCardStyle;
    // For cards of one colour, of two and so on. The rest is empty.
    std::array<std::string, 5> CardShaderMaskTextures;
    std::vector<CardPrefabAsset> CardPrefabAssets;
    std::vector<::CardVisualElementAssets> CardVisualElementAssets;
    std::vector<CardVisualLayoutStyle> LayoutStyles;
    std::vector<SubtypeColorStyle> SubtypeColorStyles;
    std::vector<CardMechanicKeywordStyle> MechanicKeywordStyles;
    std::vector<Ptr<CardBackData>> CardBackDataList;

    // Each answers the first match, or none.
    const CardVisualLayoutStyle* FindLayoutStyle(CardVisualLayoutType type) const;
    const SubtypeColorStyle* FindSubtypeColorStyle(CardSubtype type) const;
    const ::CardVisualElementAssets* FindCardVisualElementAssetsData(CardPrefabType type) const;
    // The "more" icon, whatever the type, or the type's own.
    const CardMechanicKeywordStyle* FindMechanicKeywordStyle(UIGameMechanicTypes type, bool getMoreIcon) const;
    Ptr<CardBackData> FindCardBackData(CardBackType type) const;
    Ptr<CardBackData> FindCardBackData(int32_t typeHash) const;
    Ptr<CardBackData> FindCardBackData(std::string_view type) const;

    // `Default` for an unknown key.
    static CardBackType FindCardBackType(int32_t typeHash);
};
