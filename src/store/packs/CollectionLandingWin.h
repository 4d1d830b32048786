#pragma once

#include <vector>

#include "engine/Component.h"
#include "store/packs/PackAssetData.h"

// One kind of pack, and how many the player has.
class PackSummaryItem : public Component {
    DESCRIBED(PackSummaryItem, Component)

public:
    Ref<Image> PackIcon;
    Ref<Label> CountText;
};

class CollectionLandingPackSummary : public Component {
    DESCRIBED(CollectionLandingPackSummary, Component)

public:
    void UpdateUi(const std::vector<CardPackGroup>& cardPackGroups, PackAssetData::Counts counts);

private:
    // The first child is the template of all items.
    Ref<SceneObject> _itemContainer;
    Ref<Label> _regularCountText;
    Ref<Label> _legendaryCountText;
};

// The way to the player's cards, and to the unopened packs.
class CollectionLandingWin : public Component {
    DESCRIBED(CollectionLandingWin, Component)

public:
    Event<> OnCardCollection;
    Event<> OnPackOpen;

    void UpdateUi();

private:
    void Created() override;

    Ref<Button> _cardCollectionBtn;
    Ref<Button> _packOpenBtn;
    Ref<CollectionLandingPackSummary> _packSummary;
};
