#pragma once

#include <unordered_set>

#include "collection/grid/ToggleChoice.h"
#include "config/cards/CardSet.h"
#include "engine/SceneObject.h"
#include "services/features/collection/InventoryCardType.h"
#include "services/features/matches/EventDescription.h"

class SimpleDropdown;

// What a filter is asked about. Of a double card each half is asked about as well.
struct FilterCandidate {
    const ::Card& Card;
    const InventoryCardType& CardType;
    bool IsPremium = false;
    bool AllowDeckUnownedCards = false;
};

// One of the controls that decide which cards the grid shows.
class CollectionFilter : public Component {
    DESCRIBED(CollectionFilter, Component)

public:
    Event<> OnFilterChanged;

    virtual bool IsCardVisibleInFilter(const FilterCandidate& candidate) = 0;
    virtual void SetToDefault() = 0;
    // Hides the choices that an event's rules leave no card for; without an event all are shown.
    virtual void UpdateEventVisibility(const EventDescriptionStruct*) {}
};

// One cost, or 7 and more.
class CollectionFilterMagicaCost : public CollectionFilter {
    DESCRIBED(CollectionFilterMagicaCost, CollectionFilter)

public:
    bool IsCardVisibleInFilter(const FilterCandidate& candidate) override;
    void SetToDefault() override { _toggles.Choose(ToggleChoice::None); }
    void UpdateEventVisibility(const EventDescriptionStruct* event) override;

private:
    static constexpr int MagicaCostNone_ = -1;

    void Created() override;
    void HandleChosen();
    int ToggleOf(int cost) const { return MagicaDropdown ? cost + 1 : cost; }

    // Holds the toggles, by rising cost. In a dropdown one for any cost comes first.
    Ref<SceneObject> MagicaFilterGroup;
    Ref<SimpleDropdown> MagicaDropdown;
    Ref<SceneObject> MagicaDropdownSelectedIconBg;

    ToggleChoice _toggles;
    int _currentFilterMagicaCost = MagicaCostNone_;
};

class CollectionFilterRarity : public CollectionFilter {
    DESCRIBED(CollectionFilterRarity, CollectionFilter)

public:
    bool IsCardVisibleInFilter(const FilterCandidate& candidate) override;
    void SetToDefault() override { _rarity.Choose(ToggleChoice::None); }
    void UpdateEventVisibility(const EventDescriptionStruct* event) override;

private:
    void Created() override;
    void HandleChosen(bool hasChanged);

    Ref<SimpleDropdown> RarityDropdown;
    Asset<Sprite> _allRaritiesSprite;
    Ref<Toggle> AllRaritiesButton;
    Ref<Toggle> CommonButton;
    Ref<Toggle> RareButton;
    Ref<Toggle> EpicButton;
    Ref<Toggle> LegendaryButton;

    ToggleChoice _rarity;
};

// One row for each set; all promotional sets share one.
class CollectionFilterCardSet : public CollectionFilter {
    DESCRIBED(CollectionFilterCardSet, CollectionFilter)

public:
    bool IsCardVisibleInFilter(const FilterCandidate& candidate) override;
    void SetToDefault() override { _row.Choose(ToggleChoice::None); }
    void UpdateEventVisibility(const EventDescriptionStruct* event) override;

private:
    struct Row {
        std::string Name;
        // The first one with that name.
        Ptr<CardSet> Set;
        Ref<Image> Icon;
        std::vector<int32_t> SetNameHashes;
        std::unordered_set<int32_t> CardIds;
    };

    void Created() override;
    Row& RowFor(const Ptr<CardSet>& set);
    void HandleChosen(bool hasChanged);

    Ref<SimpleDropdown> CardSetDropdown;
    Asset<Sprite> _allSetsSprite;
    // The rows are copies of it.
    Ref<Toggle> AllSetsButton;

    std::vector<Row> _rows;
    ToggleChoice _row;
    RoutineHandle _iconLoad;
};

// Shows the cards that the player does not own, and offers to melt the spare ones.
class CollectionFilterSoulSight : public CollectionFilter {
    DESCRIBED(CollectionFilterSoulSight, CollectionFilter)

public:
    Event<> OnSoulTrapPressed;

    bool IsCardVisibleInFilter(const FilterCandidate& candidate) override;
    // Raises no change event.
    void SetToDefault() override { SetSight(Sight::Owned); }
    bool ShowsUnowned() const { return _sight != Sight::Owned; }
    void UpdateSoulTrapExtrasInteractability();

private:
    enum class Sight { Owned, Unowned, UnownedPremium };

    void Created() override;
    void HandleSoulSightPressed();
    void HandlePremiumModePressed();
    void SetSight(Sight sight);

    Ref<Button> SoulSightButton;
    Ref<Button> SoulTrapButton;
    Ref<Button> PremiumModeButton;

    Sight _sight = Sight::Owned;
};
