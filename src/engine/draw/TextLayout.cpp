/*
 * Finds the font size, the line breaks and the places of a text in its box. The setters of
 * TextLayout only note what has become stale; the getters call LaidOut, which does the work once
 * and keeps it until the next such change. Texts with equal content, format and box size share one
 * LaidText through a short list of recent ones. Shapes measure in ems, and TextState multiplies by
 * the font size and adds box, margins and alignment, so its placing methods must come after
 * LaidOut.
 */
#include "engine/draw/TextLayout.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/Text.h"
#include "engine/draw/DrawCounters.h"
#include "engine/draw/TextState.h"

namespace {

// Share of the free room that lies left of, and below, the text.
struct Shares {
    float Left, Below;
};
// Reads the alignments as a grid of three columns and three rows, so it depends on their order in
// the enum. Right has index 5: column 2 gives 1 for the left, row 1 gives 0.5 for below.
constexpr Shares SharesOf(TextAlignment alignment) {
    int index = static_cast<int>(alignment);
    return {static_cast<float>(index % 3) / 2, 1 - static_cast<float>(index / 3) / 2};
}

// Readers do not see that a text is this much larger than its box. Lines are broken with the same measure, or a word
// that was found to fit would lose its last letter to the next line.
constexpr float Tolerance = 1.001f;

bool HasSameShape(const TextFormat& a, const TextFormat& b) {
    return a.Font == b.Font && a.IsBold == b.IsBold && a.IsItalic == b.IsItalic && a.IsPlain == b.IsPlain;
}

// Compares whole formats with colour and alignment made equal, so a field added to TextFormat
// counts as changing the lines unless it is exempted here.
bool HasSameLines(const TextFormat& a, const TextFormat& b) {
    TextFormat other = b;
    other.Colour = a.Colour;
    other.Alignment = a.Alignment;
    return a == other;
}

// Many enough for the cards of a page.
std::array<std::weak_ptr<LaidText>, 128>& Recent() {
    // Never destroyed, so that texts which outlive other statics can still use it. The weak
    // pointers keep no text alive.
    static auto& recent = *new std::array<std::weak_ptr<LaidText>, 128>;
    return recent;
}

std::shared_ptr<LaidText> FindRecent(const std::string& text, const TextFormat& format, Vector2 boxSize) {
    for (const std::weak_ptr<LaidText>& recent : Recent()) {
        auto laid = recent.lock();
        if (laid && laid->Text == text && laid->BoxSize == boxSize && HasSameLines(laid->Format, format))
            return laid;
    }
    return nullptr;
}

void Remember(const std::shared_ptr<LaidText>& laid) {
    static size_t next = 0;
    // Goes round, so the oldest entry gives way.
    Recent()[next++ % Recent().size()] = laid;
}

size_t ByteOf(const std::string& text, int character) {
    return Text::First(text, static_cast<size_t>(std::max(0, character))).size();
}

}  // namespace

// Keeps the text as it was given, since FindRecent compares with that; the shape is made from its
// valid form.
LaidText::LaidText(const std::string& text, const TextFormat& format)
    : Text(text),
      Shape(format.IsPlain ? MarkedText::Plain(Text::MakeValid(text)) : MarkedText::Parse(Text::MakeValid(text)),
            format) {}

const TextShape& TextState::LaidOut() {
    if (_hasLines)
        return _laid->Shape;
    _hasLines = true;
    // TextImages compares this number to notice that its pictures are out of date.
    ++_version;
    const Vector2 boxSize{Box.width, Box.height};
    if (auto twin = FindRecent(Text, Format, boxSize)) {
        _laid = twin;
        return _laid->Shape;
    }
    ++Counters().TextsLaidOut;
    // Others may hold the same LaidText, and breaking it anew would change their lines too. The
    // weak pointers in Recent do not count as holders.
    if (!_laid || _laid.use_count() > 1)
        _laid = std::make_shared<LaidText>(Text, Format);
    // Format and box size change together with the lines, so an older entry in Recent that points
    // here still describes what it holds.
    _laid->Format = Format;
    _laid->BoxSize = boxSize;
    // The floor keeps LineWidth from dividing by 0, when the size is 0 or the search comes down to
    // 0.
    const float size = std::max(Format.LargestSize > 0 ? LargestFittingSize() : Format.Size, 1e-6f);
    // Lines that fit leave all words whole.
    if (Format.LargestSize <= 0 || !FitsAt(size))
        BreakAt(size, true);
    // A plain text may be in the middle of being written, and its words would jump back and forth.
    if (!Format.IsPlain)
        _laid->Shape.FillLastLine();
    _laid->FontSize = size;
    // Comes last, so that a twin finds the lines and the font size complete.
    Remember(_laid);
    return _laid->Shape;
}

float TextState::NaturalWidth() {
    LaidOut();
    // Measured without a width limit, so only the text's own breaks count.
    return _laid->Shape.Measure({}).Width * WantedSize();
}

// A text that never wraps wants its largest size: a group that gives texts the room they want could else never let it
// grow again.
float TextState::WantedSize() const {
    return Format.LargestSize > 0 && !Format.Wraps ? Format.LargestSize : Size();
}

std::optional<float> TextState::LineWidth(float size) const {
    // In ems: 300 units at size 24 are 12.5, plus the tolerance. No value means that lines have no
    // limit.
    return Format.Wraps && Box.width > 0 ? std::optional(Inner().width * Tolerance / size) : std::nullopt;
}

void TextState::BreakAt(float size, bool breaksWords) {
    _laid->Shape.Break(LineWidth(size), breaksWords);
}

// A box without a width or height sets no limit in that direction.
bool TextState::Fits(const TextShape::Extent& extent, float size) const {
    Rect inner = Inner();
    return (Box.width <= 0 || extent.Width * size <= inner.width * Tolerance) &&
           (Box.height <= 0 || HeightOf(extent.Lines, size) <= inner.height * Tolerance);
}

bool TextState::SeemsToFitAt(float size) {
    return Fits(_laid->Shape.Measure(LineWidth(size)), size);
}

// Leaves the lines broken for this size, and LaidOut relies on that: after a success it does not
// break them again.
bool TextState::FitsAt(float size) {
    if (!SeemsToFitAt(size))
        return false;
    BreakAt(size, false);
    return Fits({_laid->Shape.Lines().size(), _laid->Shape.Width()}, size);
}

// Laying a text out for each size would take long. The widths of its words find the size, and its lines only prove it.
float TextState::LargestFittingSize() {
    // The estimate is taken as it is at the smallest size, since nothing below is allowed. Above
    // it, real lines must confirm it, or the slower search runs with them.
    const float size = FindLargest(&TextState::SeemsToFitAt);
    return size <= Format.SmallestSize || FitsAt(size) ? size : FindLargest(&TextState::FitsAt);
}

float TextState::FindLargest(bool (TextState::*fits)(float)) {
    // Readers do not see a smaller difference.
    constexpr float Precision = 0.01f;
    // The lower end is returned untested when nothing larger fits. The minimum keeps the range in
    // order when the smallest size is above the largest.
    float fitting = std::min(Format.SmallestSize, Format.LargestSize), tooLarge = Format.LargestSize;
    if ((this->*fits)(tooLarge))
        return tooLarge;
    // Halves the range, with `tooLarge` known not to fit. From 10 to 40 it tries 25, then 32.5 if
    // that fits or 17.5 if not, until the ends differ by at most a hundredth of the upper one.
    while (tooLarge - fitting > Precision * tooLarge) {
        float size = (fitting + tooLarge) / 2;
        ((this->*fits)(size) ? fitting : tooLarge) = size;
    }
    return fitting;
}

float TextState::HeightOf(size_t lines, float size) const {
    float line = _laid->Shape.Ascent() + _laid->Shape.Descent();
    // Spacing applies between lines only: three lines of 1.2 ems with spacing 1.5 at size 10 take
    // (1.2 + 2 * 1.8) * 10 = 48.
    return lines == 0 ? 0 : (line + static_cast<float>(lines - 1) * line * Format.LineSpacing) * size;
}

Rect TextState::Inner() const {
    const Vector4& margins = Format.Margins;
    // Margins larger than the box leave 0, not a negative room. A missing width or height stays 0,
    // so BaselineOf then aligns the text around that point.
    return {Box.x + margins.x, Box.y + margins.y, Box.width > 0 ? std::max(0.f, Box.width - margins.x - margins.z) : 0,
            Box.height > 0 ? std::max(0.f, Box.height - margins.y - margins.w) : 0};
}

Vector2 TextState::BaselineOf(size_t line) const {
    const auto& lines = _laid->Shape.Lines();
    Rect inner = Inner();
    Shares shares = SharesOf(Format.Alignment);
    // A line centred by its markup ignores the alignment of the format.
    float left = lines[line].IsCentred ? 0.5f : shares.Left;
    // For a text 40 high in a room from 0 to 100, the upper edge comes to 100 at the top, 70 in
    // the middle and 40 at the bottom.
    float top = inner.y + shares.Below * inner.height + (1 - shares.Below) * HeightOf(lines.size(), Size());
    float step = HeightOf(2, Size()) - HeightOf(1, Size());
    return {inner.x + (inner.width - lines[line].Width * Size()) * left,
            top - _laid->Shape.Ascent() * Size() - static_cast<float>(line) * step};
}

Rect TextState::PartOf(size_t line, size_t from, size_t to) const {
    const TextShape& shape = _laid->Shape;
    const float start = shape.OffsetOf(line, from) * Size(), end = shape.OffsetOf(line, to) * Size();
    const Vector2 baseline = BaselineOf(line);
    // The end can lie left of the start where text runs from right to left; the width stays
    // positive.
    return {baseline.x + std::min(start, end), baseline.y - shape.Descent() * Size(), std::abs(end - start),
            (shape.Ascent() + shape.Descent()) * Size()};
}

// Needs at least one line. Points above the text give the first line and points below it the last;
// a gap between two lines belongs to the lower one.
size_t TextState::LineAt(float y) const {
    size_t last = _laid->Shape.Lines().size() - 1;
    for (size_t line = 0; line < last; ++line) {
        if (y >= BaselineOf(line).y - _laid->Shape.Descent() * Size())
            return line;
    }
    return last;
}

TextLayout::TextLayout() : _state(std::make_unique<TextState>()) {}
// Defined here because the header only declares TextState, and deleting it needs the whole type. A
// layout that was moved from has no state left and may only be destroyed.
TextLayout::~TextLayout() = default;
TextLayout::TextLayout(TextLayout&&) noexcept = default;

void TextLayout::SetText(std::string text) {
    if (_state->Text == text)
        return;
    _state->Text = std::move(text);
    _state->ForgetShape();
}

void TextLayout::SetFormat(const TextFormat& format) {
    if (_state->Format == format)
        return;
    // The old format is compared before it is replaced. Font, style and markup need a new shape,
    // other measures only new lines, alignment only new places.
    if (!HasSameShape(_state->Format, format))
        _state->ForgetShape();
    if (!HasSameLines(_state->Format, format))
        _state->ForgetLines();
    if (_state->Format.Alignment != format.Alignment)
        _state->MarkChanged();
    _state->Format = format;
}

const Rect& TextLayout::Box() const {
    return _state->Box;
}

void TextLayout::SetBox(const Rect& box) {
    Rect old = std::exchange(_state->Box, box);
    // The height matters to the lines only while a font size is sought; otherwise it just moves
    // them.
    if (old.width != box.width || (old.height != box.height && _state->Format.LargestSize > 0))
        _state->ForgetLines();
    else if (old != box)
        _state->MarkChanged();
}

float TextLayout::PreferredWidth() {
    float width = _state->NaturalWidth();
    const Vector4& margins = _state->Format.Margins;
    return width + margins.x + margins.z;
}

float TextLayout::PreferredHeight() {
    size_t lines = _state->LaidOut().Lines().size();
    const Vector4& margins = _state->Format.Margins;
    return _state->HeightOf(lines, _state->WantedSize()) + margins.y + margins.w;
}

int TextLayout::LineCount() {
    return static_cast<int>(_state->LaidOut().Lines().size());
}

float TextLayout::FontSize() {
    _state->LaidOut();
    return _state->Size();
}

Rect TextLayout::TextBounds() {
    const TextShape& shape = _state->LaidOut();
    size_t count = shape.Lines().size();
    float size = _state->Size(), left = _state->BaselineOf(0).x, right = left;
    for (size_t line = 0; line < count; ++line) {
        // Lines may start at different places, by alignment or by their own centring, so each one
        // is looked at.
        float start = _state->BaselineOf(line).x;
        left = std::min(left, start);
        right = std::max(right, start + shape.Lines()[line].Width * size);
    }
    float bottom = _state->BaselineOf(count - 1).y - shape.Descent() * size;
    return {left, bottom, right - left, _state->BaselineOf(0).y + shape.Ascent() * size - bottom};
}

int TextLayout::CharacterCount() {
    return static_cast<int>(Text::Length(_state->LaidOut().Shown()));
}

Rect TextLayout::CaretAt(int position) {
    const TextShape& shape = _state->LaidOut();
    size_t byte = ByteOf(shape.Shown(), position);
    size_t line = 0;
    // Takes the last line that starts at or before the byte, so a caret exactly where a line
    // starts stands there and not at the end of the line above.
    while (line + 1 < shape.Lines().size() && shape.Lines()[line + 1].Start <= byte)
        ++line;
    return _state->PartOf(line, byte, byte);
}

int TextLayout::PositionAt(Vector2 point) {
    const TextShape& shape = _state->LaidOut();
    size_t line = _state->LineAt(point.y);
    // The way back from CaretAt: the distance from the line's start is divided by the size, as the
    // shape expects ems.
    size_t byte = shape.ByteAt(line, (point.x - _state->BaselineOf(line).x) / _state->Size());
    return static_cast<int>(Text::Length(std::string_view(shape.Shown()).substr(0, byte)));
}

std::vector<Rect> TextLayout::Selection(int from, int to) {
    const TextShape& shape = _state->LaidOut();
    size_t start = ByteOf(shape.Shown(), std::min(from, to)), end = ByteOf(shape.Shown(), std::max(from, to));
    std::vector<Rect> parts;
    for (size_t line = 0; line < shape.Lines().size(); ++line) {
        size_t first = std::max(start, shape.Lines()[line].Start), last = std::min(end, shape.Lines()[line].End);
        if (first < last)
            parts.push_back(_state->PartOf(line, first, last));
    }
    return parts;
}
