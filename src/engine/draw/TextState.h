#pragma once

#include <memory>
#include <optional>

#include "engine/draw/TextImages.h"
#include "engine/draw/TextLayout.h"
#include "engine/draw/TextShape.h"

// A text with its lines. All that show the same in a box of the same size have it in common, such as a regular and a
// premium card side by side.
struct LaidText {
    LaidText(const std::string& text, const TextFormat& format);

    std::string Text;
    TextFormat Format;
    Vector2 BoxSize;
    TextShape Shape;
    float FontSize = 0;
};

// What a TextLayout keeps. Lines are found when somebody asks, pictures when somebody looks.
class TextState {
public:
    TextState() = default;
    TextState(const TextState&) = delete;

    std::string Text;
    TextFormat Format;
    Rect Box;

    void ForgetShape() {
        _laid = nullptr;
        ForgetLines();
    }
    void ForgetLines() { _hasLines = false; }

    const TextShape& LaidOut();
    float Size() const { return _laid->FontSize; }
    // On as few lines as the text has breaks.
    float NaturalWidth();
    // The size for which the text asks for room. One that never wraps asks for its largest.
    float WantedSize() const;
    // Grows whenever the text looks different.
    uint32_t Version() const { return _version; }
    void MarkChanged() { ++_version; }

    // All lines without the margins.
    float HeightOf(size_t lines, float size) const;
    // Left end of a line's baseline, in the plane of the box.
    Vector2 BaselineOf(size_t line) const;
    // What some bytes of a line cover there, from its lower to its upper edge.
    Rect PartOf(size_t line, size_t from, size_t to) const;
    size_t LineAt(float y) const;

    TextImages Images;

private:
    // The width of a line in ems; none = it never wraps.
    std::optional<float> LineWidth(float size) const;
    void BreakAt(float size, bool breaksWords);
    bool Fits(const TextShape::Extent& extent, float size) const;
    // Goes only by the widths of the words, which is quick.
    bool SeemsToFitAt(float size);
    bool FitsAt(float size);
    float LargestFittingSize();
    float FindLargest(bool (TextState::*fits)(float));
    // The box without its margins.
    Rect Inner() const;

    std::shared_ptr<LaidText> _laid;
    bool _hasLines = false;
    uint32_t _version = 0;
};
