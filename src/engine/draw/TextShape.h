#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

#include "engine/draw/MarkedText.h"
#include "engine/draw/TextLayout.h"
#include "engine/draw/TextWords.h"

using PangoFontDescription = struct _PangoFontDescription;
using PangoLayout = struct _PangoLayout;
using cairo_t = struct _cairo;

// What a text's material adds to its letters. Lengths in ems.
struct TextEffect {
    Colour Outline = Colour::Clear;
    float OutlineWidth = 0;
    Colour Shadow = Colour::Clear;
    Vector2 ShadowOffset;

    friend bool operator==(const TextEffect&, const TextEffect&) = default;
    bool IsNone() const { return *this == TextEffect(); }
};

// A font and its measures in ems. Lives as long as the process.
struct TextFont {
    PangoFontDescription* Description = nullptr;
    float Ascent = 0;
    float Descent = 0;
    float StrikePosition = 0;
    float StrikeThickness = 0;
};

// The letters of a text and their lines, whatever its size: all lengths are in ems, y upwards from the baseline.
class TextShape {
public:
    struct Line {
        size_t Start;
        size_t End;
        float Width;
        bool IsCentred;
    };

    TextShape(MarkedText text, const TextFormat& format);
    TextShape(const TextShape&) = delete;
    ~TextShape();

    // No width = only where the text itself has breaks.
    void Break(std::optional<float> width, bool breaksWords);
    // Lets the words of a short text move down, until its last line is no longer much shorter than the others.
    void FillLastLine();
    const std::vector<Line>& Lines() const { return _lines; }
    float Width() const;

    struct Extent {
        size_t Lines;
        float Width;
    };
    // What Break would lead to if no word was broken; nearly, because letters may stand closer within a line.
    Extent Measure(std::optional<float> width);
    float Ascent() const { return _font.Ascent; }
    float Descent() const { return _font.Descent; }

    const std::string& Shown() const { return _text.Shown; }
    // Colours of its own besides the one for the whole text.
    bool HasColours() const;
    // Letters that other players wrote, and no shipped font has. Emoji among them are pictures.
    bool HasForeignLetters() const { return _hasForeignLetters; }

    float OffsetOf(size_t line, size_t byte) const;
    size_t ByteAt(size_t line, float offset) const;
    // What the letters and pictures of a line cover, seen from its baseline.
    Rect InkOf(size_t line) const;
    // With the line's baseline at the origin and one unit an em.
    void Paint(cairo_t* canvas, size_t line, const Colour& colour, const TextEffect& effect) const;

private:
    void ReadLines();
    const TextWords& Words();
    void PaintEffect(cairo_t* canvas, size_t line, const TextEffect& effect) const;
    void PaintStrikes(cairo_t* canvas, size_t line, const Colour& colour) const;
    void PaintPictures(cairo_t* canvas, size_t line, float alpha) const;

    MarkedText _text;
    bool _hasForeignLetters;
    PangoLayout* _layout;
    std::vector<Line> _lines;
    // Empty until somebody measures.
    TextWords _words;
    const TextFont& _font;
};
