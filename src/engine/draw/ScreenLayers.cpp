#include "engine/draw/ScreenLayers.h"

#include <algorithm>
#include <bitset>

#include "engine/draw/QualityLevels.h"
#include "engine/draw/Screen.h"

namespace {

// Which parts were there in the frame before. May take a new one for an old one now and then.
class Memory {
public:
    void NextFrame() {
        _before = _now;
        _now.reset();
    }
    bool Knew(const ScreenPart& part) {
        const size_t bit = part.Number % _now.size();
        _now.set(bit);
        return _before.test(bit);
    }

private:
    std::bitset<1 << 16> _now, _before;
};

Memory& KnownParts() {
    static Memory parts;
    return parts;
}

// What a layer saves that has all the parts counted so far. Shares are those of a whole screen.
class Gain {
public:
    Gain(const ScreenTiles& screen, float changed) : _screen(screen), _changed(changed) {}

    void Count(const ScreenPart& part, bool hasMoved) {
        const auto [pixels, tiles] = _screen.SharesOf(part);
        _painted += pixels;
        _resting += hasMoved || part.IsBackground ? 0 : pixels;
        _moved += hasMoved ? tiles : 0;
    }
    // Without the layer its parts are painted wherever the screen changes, with it only where one of them moves.
    // `cost`: that of bringing the layer onto the screen, which must be less than painting what rests.
    float Total(float cost) const {
        const float moved = ScreenLayers::PaintsWhole() && _moved > 0 ? 1 : _moved;
        return _resting > cost ? _painted * std::max(0.f, _changed - moved) - cost * _changed : 0;
    }

private:
    const ScreenTiles& _screen;
    float _changed, _painted = 0, _resting = 0, _moved = 0;
};

}  // namespace

bool ScreenLayers::PaintsWhole() {
    return QualityLevels::CurrentLevel().AntiAliasing > 1;
}

ScreenLayers::ScreenLayers(const std::deque<CameraSight>& sights, size_t first, ScreenTiles& screen)
    : _sights(sights), _first(first), _screen(screen) {
    KnownParts().NextFrame();
    for (size_t i = first; i < sights.size(); ++i) {
        for (const ScreenPart& part : sights[i].Describe()) {
            _parts.push_back({{i - first, part.Piece}, part, !KnownParts().Knew(part)});
            screen.Add(part);
        }
    }
}

void ScreenLayers::Divide(float changed) {
    FindGround(changed);
    // Where edges are smoothed, those of a top layer would not be.
    if (!PaintsWhole())
        FindTop(changed);
}

void ScreenLayers::FindGround(float changed) {
    constexpr float CostOfCopying = 0.2f;
    Gain gain(_screen, changed);
    float most = 0;
    for (size_t i = 0; i < _parts.size(); ++i) {
        gain.Count(_parts[i].Part, _parts[i].HasMoved);
        const Place next = i + 1 < _parts.size() ? _parts[i + 1].At : End();
        if (next != _parts[i].At && gain.Total(CostOfCopying) > most) {
            most = gain.Total(CostOfCopying);
            _endOfGround = next;
        }
    }
}

void ScreenLayers::FindTop(float changed) {
    constexpr float CostOfMixing = 0.7f;
    Gain gain(_screen, changed);
    float most = 0;
    for (size_t i = _parts.size(); i-- > 0 && _parts[i].At >= _endOfGround;) {
        if (!_sights[_first + _parts[i].At.Sight].CanLieOnTop(_parts[i].At.Piece))
            return;
        gain.Count(_parts[i].Part, _parts[i].HasMoved);
        if ((i == 0 || _parts[i - 1].At != _parts[i].At) && gain.Total(CostOfMixing) > most) {
            most = gain.Total(CostOfMixing);
            _startOfTop = _parts[i].At;
        }
    }
}

void ScreenLayers::Describe(ScreenTiles& ground, ScreenTiles& top) const {
    for (const Seen& seen : _parts) {
        if (seen.At < _endOfGround)
            ground.Add(seen.Part);
        else if (seen.At >= _startOfTop)
            top.Add(seen.Part);
    }
    // A camera that nothing drawn before can hide clears the depth of the whole screen, even where it shows nothing.
    // What moves above the ground is tested against that depth.
    const Vector2 screen{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    for (Place camera{1, 0}; camera < End() && camera < _endOfGround; ++camera.Sight) {
        if (!_sights[_first + camera.Sight].IsBehindOthers())
            ground.Add({.High = screen, .Number = camera.Sight});
    }
}

void ScreenLayers::Draw(const std::vector<ScreenArea>& areas, Place from, Place to) const {
    for (size_t i = from.Sight; i < std::min(to.Sight + 1, End().Sight); ++i) {
        size_t start = i == from.Sight ? from.Piece : 0, end = i == to.Sight ? to.Piece : ~size_t{0};
        if (end > 0)
            _sights[_first + i].Draw(areas, i == 0, start, end);
    }
}
