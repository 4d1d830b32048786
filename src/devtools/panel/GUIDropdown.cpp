/*
 * Draws a button with the current choice which, once pressed, opens a scrolling list below it
 * until an entry is picked.
 */
#include "devtools/panel/GUIDropdown.h"

#include <algorithm>

using namespace ToolControls;

GUIDropdown::GUIDropdown(std::vector<std::string> items, int initialSelectedIndex, std::string label, float labelWidth,
                         float itemWidth)
    : _items(std::move(items)),
      _selectedIndex(initialSelectedIndex),
      _label(std::move(label)),
      _labelWidth(labelWidth),
      _itemWidth(itemWidth) {}

void GUIDropdown::DoGUI() {
    Gui::Row row({.ExpandsWidth = false});
    if (!_label.empty())
        Gui::Label(_label, Wide(_labelWidth));
    if (_items.empty()) {
        ButtonIf(false, "Nothing Available", _itemWidth);
        return;
    }
    Gui::Column column(Wide(_itemWidth));
    // Disabled while the list is open, so only a choice closes it.
    if (ButtonIf(!_selecting, _selectedIndex < 0 ? "---" : _items[static_cast<size_t>(_selectedIndex)]))
        _selecting = true;
    if (!_selecting)
        return;
    // Three entries take 78, while ten would need 260 and scroll within 200.
    constexpr float EntryHeight = 26, MostHeight = 200;
    Gui::Scroll list(_scrollPosition,
                     {.Height = std::min(EntryHeight * static_cast<float>(_items.size()), MostHeight)});
    // Passing -1 marks no entry, so picking the current one again also counts.
    if (int chosen = Gui::SelectionGrid(-1, _items, 1); chosen >= 0) {
        _selectedIndex = chosen;
        _selecting = false;
    }
}
