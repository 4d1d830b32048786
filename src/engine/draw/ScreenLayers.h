#pragma once

#include <compare>
#include <cstddef>
#include <deque>
#include <vector>

#include "engine/draw/CameraSight.h"
#include "engine/draw/ScreenTiles.h"

// What all cameras see in one frame, in the order of drawing. What rests can have pictures of its own: the ground below
// all that moves, and the top above it. Only what lies between these two is painted anew in each frame.
class ScreenLayers {
public:
    // Nothing is seen of the sights before `first`. Tells `screen` of all parts.
    ScreenLayers(const std::deque<CameraSight>& sights, size_t first, ScreenTiles& screen);

    // Makes ground and top as large as it saves time. `changed`: the share of the screen that is to be painted.
    void Divide(float changed);
    bool HasGround() const { return _endOfGround > Place(); }
    bool HasTop() const { return _startOfTop < End(); }
    // Tells the tiles of both what lies there.
    void Describe(ScreenTiles& ground, ScreenTiles& top) const;

    // Each onto the bound framebuffer.
    void DrawAll(const std::vector<ScreenArea>& areas) const { Draw(areas, {}, End()); }
    void DrawGround(const std::vector<ScreenArea>& areas) const { Draw(areas, {}, _endOfGround); }
    void DrawMiddle(const std::vector<ScreenArea>& areas) const { Draw(areas, _endOfGround, _startOfTop); }
    void DrawTop(const std::vector<ScreenArea>& areas) const { Draw(areas, _startOfTop, End()); }

    // With several samples a pixel, a processor would also paint a little beside the area that it is given. Then a
    // picture stays only as a whole.
    static bool PaintsWhole();

private:
    // Between two pieces of what the cameras see.
    struct Place {
        size_t Sight = 0, Piece = 0;
        friend auto operator<=>(const Place&, const Place&) = default;
    };
    struct Seen {
        Place At;
        ScreenPart Part;
        bool HasMoved;
    };

    Place End() const { return {_sights.size() - _first, 0}; }
    void FindGround(float changed);
    void FindTop(float changed);
    void Draw(const std::vector<ScreenArea>& areas, Place from, Place to) const;

    const std::deque<CameraSight>& _sights;
    const size_t _first;
    const ScreenTiles& _screen;
    std::vector<Seen> _parts;
    Place _endOfGround;
    Place _startOfTop = End();
};
