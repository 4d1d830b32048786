#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/Asset.h"
#include "engine/draw/TextLayout.h"

// How one kind of control looks.
struct GuiStyle {
    DESCRIBED(GuiStyle)

    std::string Font = "Body";
    float FontSize = 14;
    bool IsBold = false;
    TextAlignment Alignment = TextAlignment::Left;
    Colour TextColour;

    // Clear = not drawn.
    Colour Background = Colour::Clear;
    Colour Border = Colour::Clear;
    // The colours of what is under the pointer, and of what is pressed or switched on.
    Colour Highlighted = Colour::Clear;
    Colour Pressed = Colour::Clear;
    // Left, bottom, right, top: between the edge and what is inside.
    Vector4 Padding;
};

// Styles by name. What content has below `skins/` lies over the default skin. Code may change the styles of a skin, for
// all who use it; a control looks as its style was when it was called.
class GuiSkin final : public LoadedAsset {
    DESCRIBED(GuiSkin, LoadedAsset)

public:
    using Styles = std::map<std::string, GuiStyle, std::less<>>;
    GuiSkin() = default;
    explicit GuiSkin(Styles styles) : _styles(std::move(styles)) {}

    // "box", "window", "separator", "label", "button", "toggle", "textField", "textArea", "intValueField",
    // "selectionGrid", "scroll". Any other name is a plain style that shows only text.
    GuiStyle& Style(std::string_view name);

    static const Asset<GuiSkin>& Default();

private:
    Styles _styles;
};
