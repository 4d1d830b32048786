/*
 * Draws the nodes one by one: first the plate of the background, then the mark of a toggle or the
 * bars of a scroll view, then the picture or text. Each draw is cut to the node's Visible
 * rectangle and passes through GuiPlane, which turns layout places into screen places. Plates and
 * frames come from two small white pictures that are tinted and stretched in nine parts. GuiInput
 * tells what is hovered, pressed or edited, and the places must have been arranged before.
 */
#include "engine/gui/GuiPainter.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/DrawList.h"
#include "engine/draw/Texture.h"
#include "engine/gui/GuiInput.h"
#include "engine/gui/GuiLayout.h"
#include "engine/gui/GuiPlane.h"

namespace {

// Above every canvas.
constexpr int Order = 1'000'000;
// The plate's picture is stretched, but its corners keep their size.
constexpr int PlateSize = 16, Corner = 5;
constexpr float Radius = 4;

// How far a pixel lies inside of a plate with round corners; below 0 outside.
float DepthInPlate(int x, int y) {
    // The distance is taken from an inner square that reaches 4 from the centre, which makes the
    // corners round. The corner pixel gets 4 - 4.95 = -0.95 and is outside; one in the middle of
    // an edge gets 4 - 3.5 = 0.5.
    float half = PlateSize / 2.f, flat = half - Radius;
    float right = std::abs(static_cast<float>(x) + 0.5f - half) - flat;
    float up = std::abs(static_cast<float>(y) + 0.5f - half) - flat;
    Vector2 beyond{std::max(right, 0.f), std::max(up, 0.f)};
    return Radius - beyond.Length() - std::min(std::max(right, up), 0.f);
}

// White, to be tinted. Light falls onto the plate from above, which gives it an upper and a lower edge.
Asset<Texture> MakePlate(bool isFrame) {
    Picture picture(PlateSize, PlateSize);
    for (int y = 0; y < PlateSize; y++) {
        for (int x = 0; x < PlateSize; x++) {
            float depth = DepthInPlate(x, y);
            float cover = std::clamp(depth + 0.5f, 0.f, 1.f);
            // For the frame, cover falls off again inwards: depths of 0.5, 1.5 and 2.5 give 1, 0.2
            // and 0, a line of about one pixel.
            if (isFrame)
                cover *= std::clamp(1.7f - depth, 0.f, 1.f);
            // Rows 0 to 4 get 0.84 and rows from 12 on get 1; PaintParts puts the high rows on
            // top.
            float light = 0.92f + 0.08f * std::clamp((static_cast<float>(y) - PlateSize / 2.f) / 4, -1.f, 1.f);
            uint8_t* pixel = picture.At(x, y);
            std::fill_n(pixel, 3, static_cast<uint8_t>(255 * light));
            pixel[3] = static_cast<uint8_t>(255 * cover);
        }
    }
    return Make<Texture>(std::move(picture), isFrame ? "GuiFrame" : "GuiPlate");
}

class Painter {
public:
    Painter(DrawList& list, const GuiNode& node) : _list(list), _node(node), _clip{OnScreen(node.Visible)} {}

    void Paint() {
        if (_node.Visible.width <= 0 || _node.Visible.height <= 0)
            return;
        PaintBackground();
        if (_node.Kind == GuiKind::Toggle)
            PaintMark();
        if (_node.Kind == GuiKind::Scroll)
            PaintBars();
        if (_node.Picture)
            PaintPicture();
        else if (!_node.Text.empty() || _node.Kind == GuiKind::Field)
            PaintText();
    }

private:
    std::array<Vector3, 4> OnScreen(const Rect& place) const {
        return CornersOf(GuiPlane::ToScreen(_node, place), Matrix4());
    }

    Colour Faded(Colour colour) const {
        colour.a *= _node.IsEnabled ? 1 : 0.45f;
        return colour;
    }

    void PaintBackground() {
        const GuiStyle& style = _node.Style;
        if (_node.Kind == GuiKind::Toggle)
            return;
        Colour colour = StateColour();
        const Colour& tint = _node.Tint;
        PaintPlate(_node.Place, {colour.r * tint.r, colour.g * tint.g, colour.b * tint.b, colour.a * tint.a},
                   style.Border);
    }

    Colour StateColour() const {
        const GuiStyle& style = _node.Style;
        const GuiInput& input = GuiInput::Current();
        if (!_node.IsControl() || !_node.IsEnabled)
            return _node.IsOn ? style.Pressed : style.Background;
        // A style whose colour for a state has alpha 0 keeps its background, so the control does
        // not vanish under the pointer.
        if (_node.IsOn || input.IsPressed(_node))
            return style.Pressed.a > 0 ? style.Pressed : style.Background;
        return input.IsHovered(_node) && style.Highlighted.a > 0 ? style.Highlighted : style.Background;
    }

    void PaintMark() {
        constexpr float Size = GuiLayout::MarkSize, Gap = 3;
        Rect mark{_node.Place.x + Gap, _node.Place.Centre().y - Size / 2, Size, Size};
        const GuiStyle& style = _node.Style;
        const GuiInput& input = GuiInput::Current();
        PaintPlate(mark, input.IsHovered(_node) ? style.Highlighted : style.Background, style.Border);
        if (_node.IsOn)
            PaintPlate({mark.x + Gap, mark.y + Gap, Size - 2 * Gap, Size - 2 * Gap}, style.Pressed, Colour::Clear);
    }

    void PaintBars() {
        // A bar is 7 wide while the layout keeps 10 free for it, which leaves a gap of 3 beside
        // the content.
        constexpr float Thickness = GuiLayout::BarWidth - 3;
        const GuiMemory& memory = *_node.Memory;
        Rect inner = GuiLayout::Inside(_node.Place, _node.Style);
        PaintBar({inner.Max().x - Thickness, inner.y, Thickness, memory.View.y}, &Rect::y, &Rect::height,
                 memory.Content.y, _node.Offset.y);
        PaintBar({inner.x, inner.Max().y - Thickness, memory.View.x, Thickness}, &Rect::x, &Rect::width,
                 memory.Content.x, _node.Offset.x);
    }

    void PaintBar(Rect bar, float Rect::* start, float Rect::* length, float content, float offset) {
        constexpr float Shortest = 16;
        float view = bar.*length;
        if (content <= view + GuiLayout::Tolerance)
            return;
        PaintPlate(bar, _node.Style.Highlighted, Colour::Clear);
        // With a content of 800 in a view of 200, the handle is 200 * 200 / 800 = 50 long, and an
        // offset of 300 moves it by 300 / 600 * 150 = 75. The way it can go is found after the
        // minimum of 16 is applied, so at the last offset it still ends with the bar.
        bar.*length = std::max(Shortest, view * view / content);
        bar.*start += offset / (content - view) * (view - bar.*length);
        PaintPlate(bar, _node.Style.Pressed, Colour::Clear);
    }

    void PaintPicture() {
        Rect inner = GuiLayout::Inside(_node.Place, _node.Style);
        Vector2 size = _node.Picture->Size();
        if (size.x <= 0 || size.y <= 0)
            return;
        // It only shrinks, by the same factor both ways, which matches the height that the layout
        // has measured.
        size = size * std::min({1.f, inner.width / size.x, inner.height / size.y});
        PaintQuad({inner.x, inner.y, size.x, size.y}, {0, 0, 1, 1}, Faded(Colour::White), _node.Picture.Get());
    }

    void PaintText() {
        TextLayout& text = _node.Memory->Text;
        Matrix4 plane = GuiPlane::OfText(_node);
        Colour colour = Faded(_node.Style.TextColour);
        if (const TextEditor* editor = GuiInput::Current().EditorOf(_node)) {
            // Marks are added before the text, with the same Order, and share its plane, so they
            // move along with Shift.
            editor->ForEachMark(text, [&](const Rect& area, bool isCaret) {
                _list.Add({.Corners = CornersOf(area, plane), .Tint = isCaret ? colour : colour.WithAlpha(0.3f)},
                          Style(nullptr));
            });
        }
        _list.Add(text, plane, colour, Style(nullptr));
    }

    void PaintPlate(const Rect& place, const Colour& fill, const Colour& border) {
        static const Asset<Texture> plate = MakePlate(false), frame = MakePlate(true);
        if (fill.a > 0)
            PaintParts(place, Faded(fill), plate.Get());
        if (border.a > 0)
            PaintParts(place, Faded(border), frame.Get());
    }

    // Corners, edges and the middle.
    void PaintParts(const Rect& place, const Colour& colour, const Texture* texture) {
        // On small places the corners shrink until they meet: for 8 x 8 they are 4 long, the
        // middle parts are 0 wide and PaintQuad leaves them out.
        float corner = std::min({static_cast<float>(Corner), place.width / 2, place.height / 2});
        const float x[] = {place.x, place.x + corner, place.Max().x - corner, place.Max().x};
        const float y[] = {place.y, place.y + corner, place.Max().y - corner, place.Max().y};
        constexpr float Point = static_cast<float>(Corner) / PlateSize, Points[] = {0, Point, 1 - Point, 1};
        // Layout places count downwards but the texture counts upwards, so row 0 takes the part
        // from 11/16 to 1.
        for (int row = 0; row < 3; row++) {
            for (int column = 0; column < 3; column++)
                PaintQuad({x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
                          {Points[column], 1 - Points[row + 1], Points[column + 1] - Points[column],
                           Points[row + 1] - Points[row]},
                          colour, texture);
        }
    }

    void PaintQuad(const Rect& place, const Rect& part, const Colour& colour, const Texture* texture) {
        if (place.width > 0 && place.height > 0)
            _list.Add({OnScreen(place), part, colour}, Style(texture));
    }

    // The style refers to _clip and holds no copy, so it must not outlive this painter.
    DrawStyle Style(const Texture* texture) const { return {.Texture = texture, .Clip = {&_clip, 1}, .Order = Order}; }

    DrawList& _list;
    const GuiNode& _node;
    // Made by OnScreen, which reads _node, so it must stay declared after it.
    ClipArea _clip;
};

}  // namespace

void PaintGui(const std::vector<GuiNode*>& nodes, DrawList& list) {
    for (const GuiNode* node : nodes)
        Painter(list, *node).Paint();
}
