#pragma once

#include <cstdint>
#include <vector>

#include "base/Math.h"

// A part of the screen in pixels, from the lower left.
struct ScreenArea {
    int Left, Bottom, Right, Top;
    friend bool operator==(const ScreenArea&, const ScreenArea&) = default;
};

// Something that is drawn on a part of the screen.
struct ScreenPart {
    Vector2 Low, High;
    // Made of all that decides about its looks, so that equal numbers look alike.
    uint64_t Number = 0;
    // Its place among the pieces of DrawBatches.
    size_t Piece = 0;
    // Fills all that lies between its corners, and nothing shines through.
    bool Hides = false;
    // The plain colour behind all else, which costs next to nothing.
    bool IsBackground = false;
};

// Knows what a picture shows on each small part of the screen, as a number made of all that is painted there. Where
// that stays the same, the picture can stay.
class ScreenTiles {
public:
    // To be called when nothing of the picture is left.
    void Forget() { _isForgotten = true; }
    bool IsForgotten() const { return _isForgotten; }
    // For a screen of this size.
    void NextFrame(int width, int height);
    void Add(const ScreenPart& part);
    // Where something else is to be painted than before, as few areas that don't overlap. They count as painted then.
    // `within`: all else may wait.
    std::vector<ScreenArea> TakeChanged(const std::vector<ScreenArea>* within = nullptr);
    // For parts that were painted without being added. Answers where they lie.
    std::vector<ScreenArea> Spoil(const std::vector<ScreenPart>& parts);
    // Which share of the screen's pixels the part covers, and which share of its tiles it touches.
    std::pair<float, float> SharesOf(const ScreenPart& part) const;

private:
    // In tiles.
    ScreenArea TilesOf(const ScreenPart& part) const;
    template <class Work>
    void ForEach(const ScreenArea& tiles, Work work);
    // As few areas that don't overlap.
    std::vector<ScreenArea> AreasOf(const std::vector<bool>& tiles) const;

    int _width = 0, _height = 0;
    int _columns = 0, _rows = 0;
    // By tile, the number of what belongs there now, and of what was painted last.
    std::vector<uint64_t> _wanted, _painted;
    bool _isForgotten = true;
};
