/*
 * Keeps a text with its format and has a TextLayout lay it out when a size, a line count or a
 * drawing asks for it. The setters mark the object dirty for the layout only when something really
 * changed.
 */
#include "engine/ui/Label.h"

#include "engine/SceneObject.h"
#include "engine/ui/Layout.h"

DESCRIBE(Label) {
    PROPERTY(_text);
    FIELD_AS("font", _format.Font);
    FIELD_AS("size", _format.Size);
    FIELD_AS("smallestSize", _format.SmallestSize);
    FIELD_AS("largestSize", _format.LargestSize);
    FIELD_AS("bold", _format.IsBold);
    FIELD_AS("italic", _format.IsItalic);
    FIELD_AS("plain", _format.IsPlain);
    FIELD_AS("wraps", _format.Wraps);
    FIELD_AS("lineSpacing", _format.LineSpacing);
    FIELD_AS("alignment", _format.Alignment);
    FIELD_AS("margins", _format.Margins);
}

void Label::SetText(std::string text) {
    if (_text == text)
        return;
    _text = std::move(text);
    Layout::MarkDirty(Object());
}

void Label::SetFormat(const TextFormat& format) {
    if (_format == format)
        return;
    _format = format;
    Layout::MarkDirty(Object());
}

void Label::FieldsWritten() {
    Layout::MarkDirty(Object());
}

// Hands over everything on each call, so a new colour or rectangle needs no notice of its own.
TextLayout& Label::UpToDate() {
    _format.Colour = Colour();
    _layout.SetText(_text);
    _layout.SetFormat(_format);
    _layout.SetBox(Rectangle().Area());
    return _layout;
}

LayoutSize Label::SizeAlong(Axis axis) {
    // The height depends on the present width, so widths must be arranged before heights are
    // measured.
    return {0, axis == Axis::Horizontal ? PreferredWidth() : PreferredHeight()};
}

std::array<Vector3, 4> Label::PaintedCorners() {
    if (!_runsOut)
        return Graphic::PaintedCorners();
    // Tested by the rectangle alone, a text that runs out into view would be skipped along with
    // it.
    Rect text = UpToDate().TextBounds();
    auto corner = [&](float x, float y) { return Rectangle().ToWorld({x, y, 0}); };
    return {corner(text.x, text.y), corner(text.x, text.Max().y), corner(text.Max().x, text.Max().y),
            corner(text.Max().x, text.y)};
}

void Label::Paint(DrawList& list, const DrawStyle& style, const ::Colour& tint) {
    if (!_text.empty())
        list.Add(UpToDate(), Rectangle().WorldMatrix(), tint, style);
}
