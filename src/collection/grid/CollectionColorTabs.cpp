/*
 * Runs a row of attribute tabs of which at most one is on, with a badge for new cards on each.
 * Presses and calls from code both end in ToggleTabOn, which stores the index, redraws through
 * ShowChoice and then raises OnColorTabChanged. Showing the card backs is a separate flag that
 * turns the tabs off but keeps the index, so that the same tab can come back later. Where there is
 * a dropdown, its label and badge follow the same state.
 */
#include "collection/grid/CollectionColorTabs.h"

#include "collection/grid/SimpleDropdown.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"

DESCRIBE(CollectionColorTabs, _colorTabToggles, _newCounts, ColorDropdown, _dropdownLabelIcons, _selectedNewCount);

// Indexed by the choice in ShowChoice: the seven tabs in the order of ColorOrder_, then the card
// backs at index 7.
static constexpr const char* DropdownLabelLocKeys[] = {
    "deckbuilder.colorfilter.strength.disabled.label",  "deckbuilder.colorfilter.intelligence.disabled.label",
    "deckbuilder.colorfilter.willpower.disabled.label", "deckbuilder.colorfilter.agility.disabled.label",
    "deckbuilder.colorfilter.endurance.disabled.label", "deckbuilder.colorfilter.multicolor.disabled.label",
    "deckbuilder.colorfilter.neutral.disabled.label",   "collection.cardBacks",
};

static void ShowBadge(Label& text, int count) {
    text.SetText(std::to_string(count));
    text.Object().Parent()->SetActive(count > 0);
}

void CollectionColorTabs::Created() {
    // Also when the open tab was pressed, which has switched it off: it is shown anew.
    for (int i = 0; i < TabCount; i++)
        _colorTabToggles[i]->OnValueChanged.Add(this, [this, i](bool) { ToggleTabOn(i, true); });
}

// Hiding the current tab does not move the choice; the caller has to go to another tab itself.
void CollectionColorTabs::ShowTab(int tabIndex, bool isVisible, int newCount) {
    _colorTabToggles[tabIndex]->Object().SetActive(isVisible);
    _newCards[tabIndex] = newCount;
    ShowNewCounts();
}

void CollectionColorTabs::DecrementNewColorCount(int tabIndex) {
    _newCards[tabIndex]--;
    ShowNewCounts();
}

void CollectionColorTabs::ShowNewCounts() {
    for (int i = 0; i < TabCount; i++)
        ShowBadge(*_newCounts[i], _newCards[i]);
    // Card backs have no count here, and the 0 hides the badge.
    if (_selectedNewCount)
        ShowBadge(*_selectedNewCount, _isSelectingCardBacks ? 0 : _newCards[_currentColorTabIndex]);
}

bool CollectionColorTabs::IsColorTabVisible(int tabIndex) const {
    return tabIndex >= 0 && tabIndex < TabCount && _colorTabToggles[tabIndex]->Object().IsActiveSelf();
}

// The search leaves out the starting tab itself, so -1 with a step of 1 finds the first visible
// tab. The step must not be 0. TryGoToTabAtIndex ignores a result of -1.
int CollectionColorTabs::FindVisibleTab(int from, int step) const {
    for (int i = from + step; i >= 0 && i < TabCount; i += step) {
        if (IsColorTabVisible(i))
            return i;
    }
    return -1;
}

void CollectionColorTabs::TryGoToTabAtIndex(int tabIndex) {
    // While the card backs are shown no toggle is on, so even the current index passes this test;
    // OnCardbackDeselected relies on that.
    if (tabIndex >= 0 && tabIndex < TabCount && !_colorTabToggles[tabIndex]->IsOn())
        ToggleTabOn(tabIndex, false);
}

void CollectionColorTabs::ToggleTabOn(int tabIndex, bool isFromClick) {
    // The exchange yields the old index: from tab 2 to tab 5 gives true, while the same tab again
    // gives false.
    bool isIncreased = std::exchange(_currentColorTabIndex, tabIndex) < tabIndex;
    _isSelectingCardBacks = false;
    ShowChoice();
    OnColorTabChanged(isIncreased, isFromClick);
}

void CollectionColorTabs::OnCardbackSelected() {
    _isSelectingCardBacks = true;
    ShowChoice();
}

void CollectionColorTabs::ShowChoice() {
    // TabCount matches no toggle in the loop, so all tabs go off, and it picks the last icon and
    // label.
    int choice = _isSelectingCardBacks ? TabCount : _currentColorTabIndex;
    for (int i = 0; i < TabCount; i++)
        _colorTabToggles[i]->SetOnSilently(i == choice);
    if (ColorDropdown)
        ColorDropdown->UpdateSelectedUi(_dropdownLabelIcons[choice], DropdownLabelLocKeys[choice]);
    ShowNewCounts();
}
