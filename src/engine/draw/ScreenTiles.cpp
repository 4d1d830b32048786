/*
 * Finds out which areas of a picture must be painted again, by keeping two numbers for each tile
 * of 32 by 32 pixels: what is wanted and what was painted. NextFrame clears the wanted numbers,
 * Add mixes in the parts in the order of painting, and TakeChanged compares both, joins the
 * differing tiles into a few rectangles and notes these as painted. The caller must therefore
 * really paint what it is given. Spoil makes painted numbers wrong on purpose, for drawing that
 * was never added.
 */
#include "engine/draw/ScreenTiles.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr int Side = 32;

// Rounds outwards, so that tiles touched in part count. Pixels 40 to 70 give tiles 1 up to, but
// without, (70 + 31) / 32 = 3.
ScreenArea TilesIn(const ScreenArea& area) {
    return {area.Left / Side, area.Bottom / Side, (area.Right + Side - 1) / Side, (area.Top + Side - 1) / Side};
}

int SizeOf(const ScreenArea& area) {
    return (area.Right - area.Left) * (area.Top - area.Bottom);
}

ScreenArea Around(const ScreenArea& a, const ScreenArea& b) {
    return {std::min(a.Left, b.Left), std::min(a.Bottom, b.Bottom), std::max(a.Right, b.Right), std::max(a.Top, b.Top)};
}

// Right and top are exclusive, so areas that only share an edge don't overlap.
bool Overlap(const ScreenArea& a, const ScreenArea& b) {
    return a.Left < b.Right && b.Left < a.Right && a.Bottom < b.Top && b.Bottom < a.Top;
}

// Each area costs as much as painting some more tiles.
bool BelongTogether(const ScreenArea& a, const ScreenArea& b) {
    // In tiles. Two single tiles in a row with four between them are joined, as 6 <= 1 + 1 + 4;
    // with five between them they stay apart, as 7 > 6.
    constexpr int CostOfAnArea = 4;
    return Overlap(a, b) || SizeOf(Around(a, b)) <= SizeOf(a) + SizeOf(b) + CostOfAnArea;
}

void Join(std::vector<ScreenArea>& areas) {
    for (size_t i = 0; i < areas.size();) {
        auto other = std::find_if(areas.begin() + static_cast<ptrdiff_t>(i) + 1, areas.end(),
                                  [&](const ScreenArea& area) { return BelongTogether(areas[i], area); });
        if (other == areas.end()) {
            ++i;
            continue;
        }
        // A larger one may reach those that were looked at before.
        *other = Around(areas[i], *other);
        // Comes after the write to `other`, which erasing makes invalid. Each join leaves one area
        // less, so starting over comes to an end.
        areas.erase(areas.begin() + static_cast<ptrdiff_t>(i));
        i = 0;
    }
}

}  // namespace

void ScreenTiles::NextFrame(int width, int height) {
    // Tiles of another size can't be compared with the old ones, so the picture is forgotten. A
    // height of 1080 gives 34 rows, the last one only partly on the screen.
    if (width != _width || height != _height) {
        _width = width;
        _height = height;
        _columns = (width + Side - 1) / Side;
        _rows = (height + Side - 1) / Side;
        _painted.assign(static_cast<size_t>(_columns * _rows), 0);
        Forget();
    }
    _wanted.assign(static_cast<size_t>(_columns * _rows), 0);
}

ScreenArea ScreenTiles::TilesOf(const ScreenPart& part) const {
    // Smoothed edges reach into the next pixel.
    auto tile = [](float pixel, int count) {
        // Clamped while still a float, as a number too large for an int must not be converted.
        // Parts beside the screen end up with an empty range.
        return static_cast<int>(std::clamp(std::floor(pixel / Side), 0.f, static_cast<float>(count)));
    };
    // The added Side turns the last tile into an exclusive end. From 33 to 63 the part takes tiles
    // 1 and 2, since 63 + 1 already reaches tile 2.
    return {tile(part.Low.x - 1, _columns), tile(part.Low.y - 1, _rows), tile(part.High.x + 1 + Side, _columns),
            tile(part.High.y + 1 + Side, _rows)};
}

template <class Work>
void ScreenTiles::ForEach(const ScreenArea& tiles, Work work) {
    for (int row = tiles.Bottom; row < tiles.Top; ++row) {
        for (int column = tiles.Left; column < tiles.Right; ++column)
            work(static_cast<size_t>(row * _columns + column));
    }
}

void ScreenTiles::Add(const ScreenPart& part) {
    // The order of painting counts, too: the same parts in another order give another number.
    constexpr uint64_t Factor = 0x9E3779B97F4A7C15;
    ForEach(TilesOf(part), [&](size_t tile) { _wanted[tile] = _wanted[tile] * Factor + part.Number; });
    if (!part.Hides)
        return;
    // Only tiles that lie wholly inside. From 10 to 100 these are 42 / 32 = 1 and 2, while tiles 0
    // and 3 are just touched. There the number starts afresh, so that changes beneath the part
    // cause no painting.
    auto tile = [](float pixel, int count) { return std::clamp(static_cast<int>(pixel / Side), 0, count); };
    ForEach({tile(part.Low.x + Side, _columns), tile(part.Low.y + Side, _rows), tile(part.High.x, _columns),
             tile(part.High.y, _rows)},
            [&](size_t hidden) { _wanted[hidden] = part.Number; });
}

std::vector<ScreenArea> ScreenTiles::Spoil(const std::vector<ScreenPart>& parts) {
    std::vector<bool> isSpoilt(_painted.size());
    for (const ScreenPart& part : parts)
        ForEach(TilesOf(part), [&](size_t tile) { isSpoilt[tile] = true; });
    for (size_t tile = 0; tile < isSpoilt.size(); ++tile)
        // Another number, so that the tile is painted anew.
        _painted[tile] += isSpoilt[tile];
    return AreasOf(isSpoilt);
}

// Needs a size from NextFrame, as both shares are divided by it. A square from 100 to 110 on a
// screen of 320 by 320 covers about 0.001 of the pixels, but touches 1 tile of 100.
std::pair<float, float> ScreenTiles::SharesOf(const ScreenPart& part) const {
    const auto width = static_cast<float>(_width), height = static_cast<float>(_height);
    const float across = std::min(part.High.x, width) - std::max(part.Low.x, 0.f);
    const float upwards = std::min(part.High.y, height) - std::max(part.Low.y, 0.f);
    return {std::max(across, 0.f) * std::max(upwards, 0.f) / (width * height),
            static_cast<float>(SizeOf(TilesOf(part))) / static_cast<float>(_columns * _rows)};
}

std::vector<ScreenArea> ScreenTiles::AreasOf(const std::vector<bool>& tiles) const {
    // Equal runs in rows that follow each other are one area.
    std::vector<ScreenArea> areas;
    for (int row = 0; row < _rows; ++row) {
        for (int column = 0; column < _columns; ++column) {
            int first = column;
            // Stops at an unset tile or at the row's end, so the outer loop's own step skips
            // nothing that is set.
            while (column < _columns && tiles[static_cast<size_t>(row * _columns + column)])
                ++column;
            if (column == first)
                continue;
            auto below = std::ranges::find_if(areas, [&](const ScreenArea& area) {
                return area.Top == row && area.Left == first && area.Right == column;
            });
            if (below == areas.end())
                areas.push_back({first, row, column, row + 1});
            else
                ++below->Top;
        }
    }
    Join(areas);
    // Back to pixels, cut at the screen's edge. TilesIn rounds up, so it finds the same tiles
    // again from the cut area.
    for (ScreenArea& area : areas)
        area = {area.Left * Side, area.Bottom * Side, std::min(area.Right * Side, _width),
                std::min(area.Top * Side, _height)};
    return areas;
}

std::vector<ScreenArea> ScreenTiles::TakeChanged(const std::vector<ScreenArea>* within) {
    // The complement differs from the wanted number in each tile, whatever that is. Tiles outside
    // of `within` keep it and so still count as changed later.
    if (std::exchange(_isForgotten, false))
        std::ranges::transform(_wanted, _painted.begin(), [](uint64_t number) { return ~number; });
    std::vector<bool> isChanged(_wanted.size());
    for (const ScreenArea& area : within ? *within : std::vector<ScreenArea>{{0, 0, _width, _height}})
        ForEach(TilesIn(area), [&](size_t tile) { isChanged[tile] = _wanted[tile] != _painted[tile]; });
    const std::vector<ScreenArea> areas = AreasOf(isChanged);
    // Joined areas can hold tiles that had not changed or lie outside of `within`. They are
    // painted along with the rest, so they are noted, too.
    for (const ScreenArea& area : areas)
        ForEach(TilesIn(area), [&](size_t tile) { _painted[tile] = _wanted[tile]; });
    return areas;
}
