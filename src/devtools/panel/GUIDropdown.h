#pragma once

#include <string>
#include <vector>

#include "devtools/ToolControls.h"

// A caption, and a button that opens a list to choose from.
class GUIDropdown {
public:
    // -1: nothing is chosen.
    GUIDropdown(std::vector<std::string> items, int initialSelectedIndex, std::string label, float labelWidth,
                float itemWidth);

    int Selected() const { return _selectedIndex; }
    void DoGUI();

private:
    std::vector<std::string> _items;
    int _selectedIndex;
    std::string _label;
    float _labelWidth;
    float _itemWidth;
    bool _selecting = false;
    Vector2 _scrollPosition;
};

// For an enumeration whose members count up from 0.
template <DescribedEnum T>
class GUIDropdownEnum {
public:
    GUIDropdownEnum(T initialSelected, std::string label, float labelWidth = 200, float itemWidth = 300)
        : _guiDropdown(ToolControls::NamesOf<T>(), static_cast<int>(initialSelected), std::move(label), labelWidth,
                       itemWidth) {}

    T Selected() const { return static_cast<T>(_guiDropdown.Selected()); }
    void DoGUI() { _guiDropdown.DoGUI(); }

private:
    GUIDropdown _guiDropdown;
};
