#pragma once

#include <cstddef>
#include <limits>
#include <vector>

using PangoLayout = struct _PangoLayout;

// How wide the words of a text are, in Pango's units. Lines of any width can be counted with them, which takes far less
// than laying the text out.
class TextWords {
public:
    struct Lines {
        size_t Count = 0;
        int Widest = 0;
        int Last = 0;
    };

    TextWords() = default;
    // The lines of `layout` must only end where the text itself has breaks.
    explicit TextWords(PangoLayout* layout);

    bool IsEmpty() const { return _words.empty(); }
    Lines Break(int width = std::numeric_limits<int>::max()) const;
    // Whether the last line looks left over, like "to go." alone below a long one.
    static constexpr bool IsRemnant(float lastLine, float widestLine) { return lastLine < 0.4f * widestLine; }
    // The largest up to `width` at which no remnant is left and the lines are as many; 0 if there is none.
    int WidthWithoutRemnant(int width) const;

private:
    struct Word {
        int Width = 0;
        int SpaceBehind = 0;
        bool EndsLine = false;
    };

    void Add(int width, bool isSpace);

    std::vector<Word> _words;
};
