/*
 * Lays a marked text out with Pango at one fixed size and paints its lines with cairo, giving all
 * lengths in ems. The constructor prepares the layout; Break then sets a width and ReadLines
 * copies the resulting lines into _lines. Width, FillLastLine and the painting of strikes and
 * pictures rely on _lines, so Break has to come first. Measure takes another way: it counts lines
 * from the word widths that Words caches and leaves _lines alone. Paint draws one line from back
 * to front: effect, letters, strikes, pictures.
 */
#include "engine/draw/TextShape.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <tuple>

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>

#include "base/Log.h"
#include "engine/draw/CairoPicture.h"
#include "engine/draw/Fonts.h"

namespace {

// Texts are laid out once at this size, where Pango's whole units are fine enough.
constexpr float UnitsInEm = 64 * PANGO_SCALE;

// A picture within a text: its height, and how far it reaches below the baseline, in ems.
constexpr float PictureHeight = 1.1f;
constexpr float PictureDescent = 0.2f;

float ToEms(int units) {
    return static_cast<float>(units) / UnitsInEm;
}
int ToUnits(float ems) {
    return static_cast<int>(std::lround(ems * UnitsInEm));
}

// Pango takes -1 as "never wrap", which is what no width becomes. The upper bound of 16384 ems is
// 2^30 units, so the rounded value fits an int. A box of 10 ems gives 10.001 * 65536, about 655426
// units.
int ToLineWidth(std::optional<float> width) {
    // A text as wide as its box must not break because of rounding.
    constexpr float Tolerance = 0.001f;
    constexpr float Widest = static_cast<float>(std::numeric_limits<int>::max() / 2) / UnitsInEm;
    return width ? ToUnits(std::clamp(*width + Tolerance, 0.f, Widest)) : -1;
}

// A sprite that is missing or has no height counts as square, which also avoids dividing by zero.
float AspectOf(const TextSpan& picture) {
    auto sprite = TextSprites::Find(picture.Name);
    return sprite && sprite->Size().y > 0 ? sprite->Size().x / sprite->Size().y : 1;
}

PangoAttribute* MakePictureAttribute(const TextSpan& span) {
    // Pango counts y downwards: the top edge lies at 0.2 - 1.1 = -0.9 ems and the lower one at
    // 0.2. This only keeps the room free; PaintPictures fills it.
    PangoRectangle place{0, ToUnits(PictureDescent - PictureHeight), ToUnits(PictureHeight * AspectOf(span)),
                         ToUnits(PictureHeight)};
    return pango_attr_shape_new(&place, &place);
}

void AddColour(PangoAttrList* attributes, const Colour& colour, guint start, guint end) {
    // Pango wants 16 bits a channel, so 0.5 becomes 32768. Without the clamp, values beyond 0 to 1
    // would wrap around in the cast.
    auto part = [](float value) { return static_cast<guint16>(std::lround(std::clamp(value, 0.f, 1.f) * 65535)); };
    PangoAttribute* added[] = {pango_attr_foreground_new(part(colour.r), part(colour.g), part(colour.b)),
                               // 0 would mean "not set".
                               pango_attr_foreground_alpha_new(std::max<guint16>(1, part(colour.a)))};
    for (PangoAttribute* attribute : added) {
        attribute->start_index = start;
        attribute->end_index = end;
        // The list takes over the attribute. Unlike an insert, a change replaces what an earlier
        // span set of the same kind on these bytes, so the later span wins.
        pango_attr_list_change(attributes, attribute);
    }
}

void AddSpan(PangoAttrList* attributes, const TextSpan& span) {
    // Pango's indices count bytes of the UTF-8 text, and the end is the first byte behind the
    // span.
    auto start = static_cast<guint>(span.Start), end = static_cast<guint>(span.End);
    PangoAttribute* attribute = nullptr;
    switch (span.Mark) {
        case TextMark::Bold:
            attribute = pango_attr_weight_new(PANGO_WEIGHT_BOLD);
            break;
        case TextMark::Italic:
            attribute = pango_attr_style_new(PANGO_STYLE_ITALIC);
            break;
        case TextMark::Unbroken:
            attribute = pango_attr_allow_breaks_new(FALSE);
            break;
        case TextMark::Picture:
            attribute = MakePictureAttribute(span);
            break;
        case TextMark::Colour:
            // A colour takes two attributes, so AddColour sets their ranges itself. Such a span
            // must have its Colour set.
            AddColour(attributes, *span.Colour, start, end);
            return;
        // Nothing for Pango to do: PaintStrikes draws the first kind, and ReadLines looks up the
        // second.
        case TextMark::Strike:
        case TextMark::Centred:
            return;
    }
    attribute->start_index = start;
    attribute->end_index = end;
    pango_attr_list_change(attributes, attribute);
}

bool HasFamily(const std::string& name) {
    PangoFontFamily** families = nullptr;
    int count = 0;
    pango_font_map_list_families(pango_context_get_font_map(FontContext()), &families, &count);
    bool isKnown = std::any_of(families, families + count,
                               [&](PangoFontFamily* family) { return name == pango_font_family_get_name(family); });
    // Only the array is ours to free; the families belong to the font map.
    g_free(families);
    return isKnown;
}

TextFont MakeFont(const TextFormat& format) {
    if (!HasFamily(format.Font))
        Log::Warning("There is no font " + format.Font + "; another one is shown.");
    TextFont font{.Description = pango_font_description_new()};
    pango_font_description_set_family(font.Description, format.Font.c_str());
    // An absolute size does not depend on the screen's resolution, so an em is exactly UnitsInEm
    // units, as ToEms assumes.
    pango_font_description_set_absolute_size(font.Description, UnitsInEm);
    pango_font_description_set_weight(font.Description, format.IsBold ? PANGO_WEIGHT_BOLD : PANGO_WEIGHT_NORMAL);
    pango_font_description_set_style(font.Description, format.IsItalic ? PANGO_STYLE_ITALIC : PANGO_STYLE_NORMAL);

    PangoFontMetrics* metrics = pango_context_get_metrics(FontContext(), font.Description, nullptr);
    font.Ascent = ToEms(pango_font_metrics_get_ascent(metrics));
    font.Descent = ToEms(pango_font_metrics_get_descent(metrics));
    font.StrikePosition = ToEms(pango_font_metrics_get_strikethrough_position(metrics));
    font.StrikeThickness = ToEms(pango_font_metrics_get_strikethrough_thickness(metrics));
    pango_font_metrics_unref(metrics);
    return font;
}

// Pango measures a font anew each time; there are only a few.
const TextFont& FontOf(const TextFormat& format) {
    static auto& fonts = *new std::map<std::tuple<std::string, bool, bool>, TextFont>;
    std::tuple key(format.Font, format.IsBold, format.IsItalic);
    auto found = fonts.find(key);
    // Entries of a map stay where they are when others are added, so a shape can keep the
    // reference. MakeFont runs only for a new key, and so does its warning.
    return found != fonts.end() ? found->second : fonts.emplace(key, MakeFont(format)).first->second;
}

void SetColour(cairo_t* canvas, const Colour& colour) {
    cairo_set_source_rgba(canvas, colour.r, colour.g, colour.b, colour.a);
}

bool IsEmojiFont(PangoFont* font) {
    FcPattern* pattern = nullptr;
    g_object_get(font, "pattern", &pattern, nullptr);
    FcBool hasColours = FcFalse;
    // A font whose pattern says nothing about colour counts as one without.
    return FcPatternGetBool(pattern, FC_COLOR, 0, &hasColours) == FcResultMatch && hasColours;
}

// Without emoji: those are pictures, and the outlines of their pixels take long.
void AddOutlines(cairo_t* canvas, const PangoLayoutLine& line) {
    double x = 0, y = 0;
    // The caller has moved to where the line begins, which differs between shadow and outline.
    // Adding a run's path changes the current point, so the position is counted here instead.
    cairo_get_current_point(canvas, &x, &y);
    for (GSList* item = line.runs; item; item = item->next) {
        auto* run = static_cast<PangoLayoutRun*>(item->data);
        PangoFont* font = run->item->analysis.font;
        cairo_move_to(canvas, x, y);
        if (font && !IsEmojiFont(font))
            pango_cairo_glyph_string_path(canvas, font, run->glyphs);
        // Emoji that were left out still take their room, or the outlines behind them would slip
        // away from their letters.
        x += pango_units_to_double(pango_glyph_string_get_width(run->glyphs));
    }
}

}  // namespace

// Members are initialised in the order of their declaration. _text comes first, so the others read
// it and not the emptied parameter, and _hasForeignLetters is known before it chooses the font
// context.
TextShape::TextShape(MarkedText text, const TextFormat& format)
    : _text(std::move(text)),
      _hasForeignLetters(!HasShippedLetters(_text.Shown)),
      _layout(pango_layout_new(_hasForeignLetters ? WiderFontContext() : FontContext())),
      _font(FontOf(format)) {
    pango_layout_set_font_description(_layout, _font.Description);

    PangoAttrList* attributes = pango_attr_list_new();
    // Figures as high as capitals: card values are read at a glance.
    pango_attr_list_insert(attributes, pango_attr_font_features_new("lnum=1"));
    for (const TextSpan& span : _text.Spans)
        AddSpan(attributes, span);
    pango_layout_set_attributes(_layout, attributes);
    // The layout holds its own reference to the list by now.
    pango_attr_list_unref(attributes);
    pango_layout_set_text(_layout, _text.Shown.data(), static_cast<int>(_text.Shown.size()));
}

TextShape::~TextShape() {
    g_object_unref(_layout);
}

// With `breaksWords` Pango splits a word that is too wide for a line of its own; without it, such
// a word sticks out and Width() may exceed `width`. Each call sets the width anew and so undoes an
// earlier FillLastLine.
void TextShape::Break(std::optional<float> width, bool breaksWords) {
    pango_layout_set_width(_layout, ToLineWidth(width));
    pango_layout_set_wrap(_layout, breaksWords ? PANGO_WRAP_WORD_CHAR : PANGO_WRAP_WORD);
    ReadLines();
}

void TextShape::ReadLines() {
    _lines.clear();
    for (GSList* item = pango_layout_get_lines_readonly(_layout); item; item = item->next) {
        auto* line = static_cast<PangoLayoutLine*>(item->data);
        PangoRectangle extents;
        pango_layout_line_get_extents(line, nullptr, &extents);
        auto start = static_cast<size_t>(line->start_index);
        // The first byte decides for the whole line: with a centred span from 10 to 30, a line
        // starting at 12 is centred and one starting at 30 is not.
        bool isCentred = std::ranges::any_of(_text.Spans, [&](const TextSpan& span) {
            return span.Mark == TextMark::Centred && span.Start <= start && start < span.End;
        });
        _lines.push_back({start, start + static_cast<size_t>(line->length), ToEms(extents.width), isCentred});
    }
}

void TextShape::FillLastLine() {
    constexpr size_t MostLines = 5;
    // A last line of 3 ems below one of 10 is a remnant, as 3 < 0.4 * 10; one of 5 ems is not.
    if (_lines.size() < 2 || _lines.size() > MostLines || !TextWords::IsRemnant(_lines.back().Width, Width()))
        return;
    const int width = pango_layout_get_width(_layout);
    // A negative width means that the text never wraps, so there is no width to narrow. 0 also
    // stands for "no better width found", and the lines stay as they are.
    const int narrower = width < 0 ? 0 : Words().WidthWithoutRemnant(width);
    if (narrower == 0)
        return;
    pango_layout_set_width(_layout, narrower);
    ReadLines();
}

// Measured once, as the text never changes. The layout is set to no wrapping meanwhile, because
// TextWords needs lines that end only at the text's own breaks, and then gets its width back.
// _lines is a copy and does not suffer.
const TextWords& TextShape::Words() {
    if (_words.IsEmpty()) {
        const int current = pango_layout_get_width(_layout);
        pango_layout_set_width(_layout, -1);
        _words = TextWords(_layout);
        pango_layout_set_width(_layout, current);
    }
    return _words;
}

TextShape::Extent TextShape::Measure(std::optional<float> width) {
    // ToLineWidth must not be used without a width: its -1 means "never wrap" to Pango, but
    // TextWords would take it as a width that nothing fits into.
    const TextWords::Lines lines = width ? Words().Break(ToLineWidth(width)) : Words().Break();
    return {lines.Count, ToEms(lines.Widest)};
}

float TextShape::Width() const {
    float width = 0;
    for (const Line& line : _lines)
        width = std::max(width, line.Width);
    return width;
}

bool TextShape::HasColours() const {
    return std::ranges::any_of(_text.Spans, [](const TextSpan& span) {
        return span.Mark == TextMark::Colour || span.Mark == TextMark::Picture;
    });
}

// `byte` counts from the start of the whole text, not of the line. The result is the leading edge
// of its letter, so in text that runs from right to left it shrinks as `byte` grows.
float TextShape::OffsetOf(size_t line, size_t byte) const {
    int offset = 0;
    pango_layout_line_index_to_x(pango_layout_get_line_readonly(_layout, static_cast<int>(line)),
                                 static_cast<int>(byte), FALSE, &offset);
    return ToEms(offset);
}

size_t TextShape::ByteAt(size_t line, float offset) const {
    int byte = 0, trailing = 0;
    pango_layout_line_x_to_index(pango_layout_get_line_readonly(_layout, static_cast<int>(line)), ToUnits(offset),
                                 &byte, &trailing);
    const char* text = _text.Shown.c_str();
    // Pango names the letter that was hit and, if its far half was hit, how many characters to
    // step over. For a two-byte letter at byte 3, the near half gives 3 and the far half 5.
    return static_cast<size_t>(g_utf8_offset_to_pointer(text + byte, trailing) - text);
}

Rect TextShape::InkOf(size_t line) const {
    PangoRectangle ink, box;
    pango_layout_line_get_extents(pango_layout_get_line_readonly(_layout, static_cast<int>(line)), &ink, &box);
    // Sideways both count: the ink may lean out of the box, and the box includes spaces, which
    // have no ink.
    float left = ToEms(std::min(ink.x, box.x)), right = ToEms(std::max(ink.x + ink.width, box.x + box.width));
    // The sign turns because Pango's y goes down: ink from y = -50000 with a height of 60000
    // reaches from 50000 above the baseline to 10000 below. The baseline itself is always
    // included.
    float top = ToEms(std::max(-ink.y, 0)), bottom = ToEms(std::min(-ink.y - ink.height, 0));
    return {left, bottom, right - left, top - bottom};
}

void TextShape::Paint(cairo_t* canvas, size_t line, const Colour& colour, const TextEffect& effect) const {
    cairo_save(canvas);
    // The layout is 64 canvas units an em, so a scale of 1/64 makes an em one unit.
    cairo_scale(canvas, PANGO_SCALE / UnitsInEm, PANGO_SCALE / UnitsInEm);
    if (!effect.IsNone())
        PaintEffect(canvas, line, effect);
    SetColour(canvas, colour);
    // Pango draws from the current point, which PaintEffect may have moved or cleared.
    cairo_move_to(canvas, 0, 0);
    pango_cairo_show_layout_line(canvas, pango_layout_get_line_readonly(_layout, static_cast<int>(line)));
    cairo_restore(canvas);

    // These two reckon in ems, so they come after the scale is restored.
    PaintStrikes(canvas, line, colour);
    PaintPictures(canvas, line, colour.a);
}

void TextShape::PaintEffect(cairo_t* canvas, size_t line, const TextEffect& effect) const {
    constexpr double Em = double{UnitsInEm} / PANGO_SCALE;
    auto* pangoLine = pango_layout_get_line_readonly(_layout, static_cast<int>(line));
    cairo_set_line_join(canvas, CAIRO_LINE_JOIN_ROUND);
    // A stroke lies half on each side of the outline, and its inner half ends up under the letter.
    // So it is twice as wide: 0.05 ems give 6.4 units, of which 3.2 are seen.
    cairo_set_line_width(canvas, 2 * effect.OutlineWidth * Em);

    struct Layer {
        const Colour& Tint;
        Vector2 Offset;
    };
    // The shadow comes first, so that the outline covers it. Both are widened by the same stroke.
    for (const Layer& layer : {Layer{effect.Shadow, effect.ShadowOffset}, Layer{effect.Outline, {}}}) {
        if (layer.Tint.a <= 0)
            continue;
        SetColour(canvas, layer.Tint);
        // Offsets count upwards and the canvas downwards, hence the minus.
        cairo_move_to(canvas, layer.Offset.x * Em, -layer.Offset.y * Em);
        if (_hasForeignLetters)
            AddOutlines(canvas, *pangoLine);
        else
            pango_cairo_layout_line_path(canvas, pangoLine);
        // The path is kept for the fill, which then clears it for the next layer.
        if (effect.OutlineWidth > 0)
            cairo_stroke_preserve(canvas);
        cairo_fill(canvas);
    }
}

void TextShape::PaintStrikes(cairo_t* canvas, size_t line, const Colour& colour) const {
    for (const TextSpan& span : _text.Spans) {
        // The part of the span on this line: bytes 5 to 20 on a line from 12 to 30 leave 12 to 20.
        // If they do not meet, start is not below end.
        size_t start = std::max(span.Start, _lines[line].Start), end = std::min(span.End, _lines[line].End);
        if (span.Mark != TextMark::Strike || start >= end)
            continue;
        float from = OffsetOf(line, start), to = OffsetOf(line, end);
        SetColour(canvas, span.Colour.value_or(colour));
        // From right to left, `to` lies left of `from`, and the rectangle still needs its left
        // edge and a positive width.
        cairo_rectangle(canvas, std::min(from, to), -_font.StrikePosition, std::abs(to - from), _font.StrikeThickness);
        cairo_fill(canvas);
    }
}

void TextShape::PaintPictures(cairo_t* canvas, size_t line, float alpha) const {
    for (const TextSpan& span : _text.Spans) {
        // A picture belongs to the line in which its span starts, so it is painted once.
        if (span.Mark != TextMark::Picture || span.Start < _lines[line].Start || span.Start >= _lines[line].End)
            continue;
        // Without a sprite the square gap in the line stays empty.
        if (auto sprite = TextSprites::Find(span.Name)) {
            Rect place{OffsetOf(line, span.Start), -PictureDescent, PictureHeight * AspectOf(span), PictureHeight};
            PaintSprite(canvas, *sprite, place, alpha);
        }
    }
}
