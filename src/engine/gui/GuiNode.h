#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/draw/Texture.h"
#include "engine/gui/GuiSkin.h"

enum class GuiKind : uint8_t { Area, Column, Row, Scroll, Space, FlexibleSpace, Label, Button, Toggle, Field, Count };

// What a control or group keeps from pass to pass. The text is laid out anew only when it changes.
struct GuiMemory {
    TextLayout Text;
    // From the upper left corner of its area.
    Rect Place;
    // Of a scroll view: how much there is, and how much is seen.
    Vector2 Content;
    Vector2 View;
    // What the player has scrolled since the last pass.
    Vector2 ScrolledBy;
    // Of a text field: what is in it, and how far its text is moved so that the caret is seen.
    std::string Value;
    Vector2 Shift;
    bool IsInUse = true;
};

// What a control or group needs along one axis.
struct GuiRoom {
    float Least = 0;
    float Wanted = 0;
    // Takes more when there is more.
    bool Grows = false;
};

// A control or group of one pass. Lengths are in units of its scale, places from the upper left corner of the screen.
struct GuiNode {
    GuiKind Kind = GuiKind::Area;
    // Stays from pass to pass.
    uint64_t Id = 0;
    GuiStyle Style;
    std::string Text;
    Asset<Texture> Picture;
    Colour Tint;
    Vector2 Scale{1, 1};
    bool IsEnabled = true;
    // Switched on, or selected.
    bool IsOn = false;

    // Asked for by the caller; 0 = as needed.
    Vector2 FixedSize;
    float MinHeight = 0;
    bool ExpandsWidth = true;
    // From the corner of the surrounding area.
    std::optional<Rect> FixedPlace;
    bool Wraps = true;
    // All children get equal room.
    bool IsEven = false;
    // How far a list is scrolled.
    Vector2 Offset;
    // How long a space is.
    float Length = 0;

    GuiNode* Parent = nullptr;
    std::vector<std::unique_ptr<GuiNode>> Children;
    std::array<uint32_t, static_cast<size_t>(GuiKind::Count)> ChildrenOfKind{};
    GuiMemory* Memory = nullptr;

    // Found by GuiLayout: across and down.
    GuiRoom Room[2];
    Rect Place;
    // The part of it that may be seen.
    Rect Visible;

    bool IsGroup() const { return Kind <= GuiKind::Scroll; }
    bool IsControl() const { return Kind >= GuiKind::Button; }
    // Hides what lies behind, and takes the pointer.
    bool IsSolid() const {
        return IsControl() || Kind == GuiKind::Scroll || Style.Background.a > 0 || Style.Border.a > 0;
    }
    const GuiNode& Surface() const {
        const GuiNode* node = this;
        while (node->Parent && node->Kind != GuiKind::Area)
            node = node->Parent;
        return *node;
    }
};
