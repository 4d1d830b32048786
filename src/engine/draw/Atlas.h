#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "base/Math.h"
#include "engine/draw/Picture.h"

// Where a picture lies in the atlas: its page, and the part of the page in texture points.
struct AtlasPlace {
    int Page;
    Rect Part;
    // No other picture has it, also not one that lies here later.
    uint32_t Number = 0;
};

// Packs rectangles into one page: into rows of about equal height, with free room between what is left.
class AtlasPage {
public:
    explicit AtlasPage(int size) : _size(size) {}

    struct Spot {
        int X, Y;
    };
    std::optional<Spot> Take(int width, int height);
    void Free(Spot spot);

private:
    struct Span {
        int X, Width;
        bool IsTaken;
    };
    struct Row {
        int Y, Height;
        std::vector<Span> Spans;
    };
    std::optional<Spot> TakeFrom(Row& row, int width);

    int _size;
    int _usedHeight = 0;
    std::vector<Row> _rows;
};

// Holds all small pictures and drawn texts on a few large pages. The shader reaches all pages, so that everything here
// can be drawn together. What was not seen for a while makes room for what is new.
class Atlas {
public:
    // Room for four of the largest pictures side by side, each with its margin.
    static constexpr int PageSize = 2080;
    static constexpr int MostPages = 8;
    // Each page is a texture that stays bound to a unit of its own, from this one on. Materials use those below.
    static constexpr int FirstTextureUnit = 7;
    // Larger pictures have a texture of their own.
    static constexpr int LargestPicture = 512;

    // For the device that was just opened.
    static void Open();
    static void Close();

    // 0 when there is no room. `picture` may be larger than LargestPicture, and with its margin fill a page.
    static uint32_t Put(const Picture& picture);
    // `Put` in two steps: first a place, then the picture, which must be there before anything is drawn.
    static uint32_t Reserve(int width, int height);
    static void Fill(uint32_t slot, const Picture& picture);
    static void Remove(uint32_t slot);
    // None once the picture had to go: put it again. Counts as seen in this frame.
    static const AtlasPlace* Find(uint32_t slot);

    // `shrinks`: pictures are drawn much smaller than they are.
    static void Prepare(bool shrinks);
    static void NextFrame();
};
