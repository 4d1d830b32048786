#pragma once

#include <array>

#include "base/Lists.h"
#include "engine/SceneObject.h"
#include "services/features/collection/ColorSubType.h"

class SimpleDropdown;

// The attribute tabs above the grid, as a row or in a dropdown, with the number of new cards on each.
class CollectionColorTabs : public Component {
    DESCRIBED(CollectionColorTabs, Component)

public:
    // Stands for the cards with more than one attribute.
    static constexpr auto ColorMultiAttributeType_ = ColorSubType(7);
    static constexpr std::array ColorOrder_ = {
        ColorSubType::Strength,  ColorSubType::Intelligence, ColorSubType::Willpower, ColorSubType::Agility,
        ColorSubType::Endurance, ColorMultiAttributeType_,   ColorSubType::Neutral};
    static constexpr int TabCount = int(ColorOrder_.size());

    // Whether the new tab lies to the right of the old one, and whether the player pressed it.
    Event<bool, bool> OnColorTabChanged;

    // -1 for what has no tab.
    static int GetTabIndexFromColorSubtype(ColorSubType color) { return Lists::IndexOf(ColorOrder_, color); }
    int CurrentTabIndex() const { return _currentColorTabIndex; }
    ColorSubType CurrentColorType() const { return ColorOrder_[size_t(_currentColorTabIndex)]; }

    void ShowTab(int tabIndex, bool isVisible, int newCount);
    void DecrementNewColorCount(int tabIndex);
    bool IsColorTabVisible(int tabIndex) const;
    // -1 when there is none in that direction.
    int FindVisibleTab(int from, int step) const;
    bool IsNextTabVisible() const { return FindVisibleTab(_currentColorTabIndex, 1) >= 0; }
    bool IsPreviousTabVisible() const { return FindVisibleTab(_currentColorTabIndex, -1) >= 0; }

    void TryGoToTabAtIndex(int tabIndex);
    void TryGoToNextVisibleTab() { TryGoToTabAtIndex(FindVisibleTab(_currentColorTabIndex, 1)); }
    void TryGoToPreviousVisibleTab() { TryGoToTabAtIndex(FindVisibleTab(_currentColorTabIndex, -1)); }
    void GoToDefaultVisibleTab() { ToggleTabOn(std::max(0, FindVisibleTab(-1, 1)), true); }

    // No tab is on while the card backs are shown.
    void OnCardbackSelected();
    void OnCardbackDeselected() { TryGoToTabAtIndex(_currentColorTabIndex); }

private:
    void Created() override;
    void ToggleTabOn(int tabIndex, bool isFromClick);
    void ShowChoice();
    void ShowNewCounts();

    std::vector<Ref<Toggle>> _colorTabToggles;
    // The parent of each label is its badge.
    std::vector<Ref<Label>> _newCounts;
    // Templates leave out the next three unless the tabs are in a dropdown. The last icon is for the card backs.
    Ref<SimpleDropdown> ColorDropdown;
    std::vector<Asset<Sprite>> _dropdownLabelIcons;
    Ref<Label> _selectedNewCount;

    int _currentColorTabIndex = 0;
    bool _isSelectingCardBacks = false;
    std::array<int, TabCount> _newCards{};
};
