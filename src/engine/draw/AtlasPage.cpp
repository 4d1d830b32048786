/*
 * Divides a page into rows and each row into spans from left to right. Take picks or adds a row
 * and TakeFrom splits a free span in it; Free joins spans again. Neighbouring free spans are
 * always merged, so an empty row has exactly one span.
 */
#include <algorithm>

#include "engine/draw/Atlas.h"

std::optional<AtlasPage::Spot> AtlasPage::Take(int width, int height) {
    // A row may waste a third of its height; beyond that a new row is better while there is room for one.
    Row* best = nullptr;
    auto waste = [&](const Row& row) { return row.Height - height; };
    auto hasRoom = [&](const Row& row) {
        return std::ranges::any_of(row.Spans, [&](const Span& span) { return !span.IsTaken && span.Width >= width; });
    };
    for (Row& row : _rows) {
        if (waste(row) >= 0 && (!best || waste(row) < waste(*best)) && hasRoom(row))
            best = &row;
    }
    bool canAddRow = _usedHeight + height <= _size;
    // A row of 48 takes a height of 32, as it wastes 16, but 24 gets a new row. Once none fits
    // below, any row that is high enough will do.
    if (best && (!canAddRow || waste(*best) <= best->Height / 3))
        return TakeFrom(*best, width);
    if (!canAddRow || width > _size)
        return {};
    _rows.push_back({_usedHeight, height, {{0, _size, false}}});
    _usedHeight += height;
    return TakeFrom(_rows.back(), width);
}

std::optional<AtlasPage::Spot> AtlasPage::TakeFrom(Row& row, int width) {
    for (size_t i = 0; i < row.Spans.size(); ++i) {
        Span& span = row.Spans[i];
        if (span.IsTaken || span.Width < width)
            continue;
        Spot spot{span.X, row.Y};
        int left = span.Width - width;
        // Written before the insertion, which may move the spans and leave the reference dangling.
        span = {span.X, width, true};
        if (left > 0)
            row.Spans.insert(row.Spans.begin() + static_cast<ptrdiff_t>(i) + 1, {spot.X + width, left, false});
        return spot;
    }
    return {};
}

// The spot must come from Take and still be taken, as neither search checks for a miss.
void AtlasPage::Free(Spot spot) {
    auto row = std::ranges::find(_rows, spot.Y, &Row::Y);
    auto& spans = row->Spans;
    auto span = std::ranges::find(spans, spot.X, &Span::X);
    span->IsTaken = false;
    // The right neighbour goes first: erasing it leaves the iterator to this span valid.
    if (auto next = std::next(span); next != spans.end() && !next->IsTaken) {
        span->Width += next->Width;
        spans.erase(next);
    }
    if (span != spans.begin() && !std::prev(span)->IsTaken) {
        std::prev(span)->Width += span->Width;
        spans.erase(span);
    }
    // Empty rows at the end may come back with another height.
    while (!_rows.empty() && _rows.back().Spans.size() == 1 && !_rows.back().Spans.front().IsTaken) {
        _usedHeight = _rows.back().Y;
        _rows.pop_back();
    }
}
