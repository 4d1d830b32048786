#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Math.h"
#include "engine/draw/Sprite.h"

ENUM(TextAlignment, uint8_t, TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight);

// How a text looks and what room it has. Lengths are in the units of its owner's plane: pixels of the canvas, or units
// of the world.
struct TextFormat {
    // A family in content/fonts; others step in for characters that it lacks.
    std::string Font = "Body";
    float Size = 24;
    // Above 0: the largest size between these limits at which the text fits its box.
    float SmallestSize = 0;
    float LargestSize = 0;
    bool IsBold = false;
    bool IsItalic = false;
    ::Colour Colour;
    TextAlignment Alignment = TextAlignment::TopLeft;
    // Left, bottom, right, top.
    Vector4 Margins;
    // 1 = as the font has it.
    float LineSpacing = 1;
    bool Wraps = true;
    // Shows markup as text: names, chat and whatever else other players wrote.
    bool IsPlain = false;

    friend bool operator==(const TextFormat&, const TextFormat&) = default;
};

// A text laid out in a box. Setting equal values costs nothing; measuring works without any graphics and gives the same
// lines everywhere. Tags, in any case and nested: b, i, s, br, nobr, uppercase, noparse, align=center,
// color=#RRGGBB[AA], sprite name=x. Others are shown as text.
class TextLayout {
public:
    TextLayout();
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;

    void SetText(std::string text);
    void SetFormat(const TextFormat& format);
    // Place of the box in its owner's plane, y upwards. Without a width or height the text takes what it needs.
    const Rect& Box() const;
    void SetBox(const Rect& box);

    // Of the whole text on as few lines as it has breaks, margins included.
    float PreferredWidth();
    // At the width of the box, margins included.
    float PreferredHeight();
    int LineCount();
    // The size in use, chosen between the limits when there are any.
    float FontSize();
    // What the lines cover.
    Rect TextBounds();

    // For text fields. Positions count characters of the text as shown, from 0 to their number.
    int CharacterCount();
    Rect CaretAt(int position);
    int PositionAt(Vector2 point);
    std::vector<Rect> Selection(int from, int to);

private:
    friend class DrawList;

    std::unique_ptr<class TextState> _state;
};

// Pictures that texts name by <sprite name=x>.
namespace TextSprites {
void Set(const std::string& name, Asset<Sprite> sprite);
// What was set, or else the picture of that name below pictures/text.
Asset<Sprite> Find(const std::string& name);
}  // namespace TextSprites
