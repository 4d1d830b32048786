#include "engine/draw/ScreenPainter.h"

#include <algorithm>
#include <bitset>
#include <utility>

#include <epoxy/gl.h>

#include "engine/draw/DrawBatches.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/QualityLevels.h"
#include "engine/draw/Screen.h"
#include "engine/draw/ScreenBuffer.h"
#include "engine/draw/ScreenTiles.h"

namespace {

// Which parts were there in the frame before. May take a new one for an old one now and then.
class Memory {
public:
    void NextFrame() {
        _before = _now;
        _now.reset();
    }
    bool Knew(const ScreenPart& part) {
        const size_t place = part.Number % _now.size();
        _now.set(place);
        return _before.test(place);
    }

private:
    std::bitset<1 << 16> _now, _before;
};

struct State {
    ScreenTiles Screen, Ground, Top;
    Memory Parts;
    // Not yet in the window. A processor's window keeps its picture.
    std::vector<ScreenArea> Unfinished;
    // The last frame was painted into the window itself.
    bool IsInWindow = false;
};

State& The() {
    static State state;
    return state;
}

ScreenArea WholeScreen() {
    return {0, 0, Screen::Width(), Screen::Height()};
}

bool KeepsPicture() {
    return GraphicsDevice::Current().IsSoftware;
}

// With several samples a pixel, a processor would also paint a little beside the area that it is given. Then a picture
// stays only as a whole.
bool PaintsWhole() {
    return QualityLevels::CurrentLevel().AntiAliasing > 1;
}

std::vector<ScreenArea> TakeChanged(ScreenTiles& tiles, const std::vector<ScreenArea>* within = nullptr) {
    std::vector<ScreenArea> areas = tiles.TakeChanged(within);
    return areas.empty() || !PaintsWhole() ? areas : std::vector{WholeScreen()};
}

// Between two pieces of what the cameras see.
struct Place {
    size_t Sight, Piece;
    friend auto operator<=>(const Place&, const Place&) = default;
};

// What rests has pictures of its own: the ground below all that moves, and the top above it.
struct Layers {
    Place EndOfGround, StartOfTop;
};

// All that the cameras see in this frame.
class Sights {
public:
    Sights(const std::deque<CameraSight>& all, size_t first) : _all(all), _first(first) {
        The().Parts.NextFrame();
        for (ScreenTiles* tiles : {&The().Screen, &The().Ground, &The().Top})
            tiles->NextFrame(Screen::Width(), Screen::Height());
        for (size_t i = first; i < all.size(); ++i) {
            for (const ScreenPart& part : all[i].Describe()) {
                _parts.push_back({{i - first, part.Piece}, part, !The().Parts.Knew(part)});
                The().Screen.Add(part);
            }
        }
    }

    // `changed`: the share of the screen that is to be painted.
    Layers FindLayers(float changed) const;
    void Describe(const Layers& layers) const {
        for (const Seen& seen : _parts) {
            if (seen.At < layers.EndOfGround)
                The().Ground.Add(seen.Part);
            else if (seen.At >= layers.StartOfTop)
                The().Top.Add(seen.Part);
        }
        // Each of them forgets what lies how deep, also where it shows nothing. What moves above may need to know.
        const Vector2 screen{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
        for (size_t i = 1; i < Count() && Place{i, 0} < layers.EndOfGround; ++i) {
            if (!_all[_first + i].IsBehindOthers())
                The().Ground.Add({{}, screen, i, 0});
        }
    }
    void Draw(const std::vector<ScreenArea>& areas, Place from, Place to) const {
        for (size_t i = from.Sight; i < std::min(to.Sight + 1, Count()); ++i) {
            size_t start = i == from.Sight ? from.Piece : 0, end = i == to.Sight ? to.Piece : ~size_t{0};
            if (end > 0)
                _all[_first + i].Draw(areas, i == 0, start, end);
        }
    }
    Place End() const { return {Count(), 0}; }

private:
    struct Seen {
        Place At;
        ScreenPart Part;
        bool HasMoved;
    };
    size_t Count() const { return _all.size() - _first; }

    const std::deque<CameraSight>& _all;
    size_t _first;
    std::vector<Seen> _parts;
};

// Of a layer with all that was counted. Shares are those of a whole screen.
class Gain {
public:
    explicit Gain(float changed) : _changed(changed) {}
    void Count(const ScreenPart& part, bool hasMoved) {
        const auto [pixels, tiles] = The().Screen.SharesOf(part);
        _painted += pixels;
        _resting += hasMoved || part.IsBackground ? 0 : pixels;
        _moved += hasMoved ? tiles : 0;
    }
    // Of what changes on the screen, only that where something in the layer moves is painted anew. `use`: what it costs
    // to bring the layer onto the screen, which must be less than painting what rests.
    float Total(float use) const {
        const float moved = PaintsWhole() && _moved > 0 ? 1 : _moved;
        return _resting > use ? _painted * std::max(0.f, _changed - moved) - use * _changed : 0;
    }

private:
    float _changed, _painted = 0, _resting = 0, _moved = 0;
};

Layers Sights::FindLayers(float changed) const {
    constexpr float Copying = 0.2f, Mixing = 0.7f;
    Layers layers{{}, End()};
    Gain ground(changed), top(changed);
    float most = 0;
    for (size_t i = 0; i < _parts.size(); ++i) {
        ground.Count(_parts[i].Part, _parts[i].HasMoved);
        const Place next = i + 1 < _parts.size() ? _parts[i + 1].At : End();
        if (next != _parts[i].At && ground.Total(Copying) > most) {
            most = ground.Total(Copying);
            layers.EndOfGround = next;
        }
    }
    // Its edges would not be smooth.
    if (PaintsWhole())
        return layers;
    most = 0;
    for (size_t i = _parts.size(); i-- > 0 && _parts[i].At >= layers.EndOfGround;) {
        if (!_all[_first + _parts[i].At.Sight].CanLieOnTop(_parts[i].At.Piece))
            break;
        top.Count(_parts[i].Part, _parts[i].HasMoved);
        if ((i == 0 || _parts[i - 1].At != _parts[i].At) && top.Total(Mixing) > most) {
            most = top.Total(Mixing);
            layers.StartOfTop = _parts[i].At;
        }
    }
    return layers;
}

float ShareOf(const std::vector<ScreenArea>& areas) {
    int pixels = 0;
    for (const ScreenArea& area : areas)
        pixels += (area.Right - area.Left) * (area.Top - area.Bottom);
    return static_cast<float>(pixels) / static_cast<float>(Screen::Width() * Screen::Height());
}

void ClearAreas(const std::vector<ScreenArea>& areas) {
    glClearColor(0, 0, 0, 0);
    glEnable(GL_SCISSOR_TEST);
    for (const ScreenArea& area : areas) {
        glScissor(area.Left, area.Bottom, area.Right - area.Left, area.Top - area.Bottom);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    glDisable(GL_SCISSOR_TEST);
}

void PaintChanges(const Sights& sights) {
    State& state = The();
    const bool isNew = state.Screen.IsForgotten();
    std::vector<ScreenArea> areas = TakeChanged(state.Screen);
    const bool wasInWindow = std::exchange(state.IsInWindow, false);
    if (areas.empty() && !wasInWindow)
        return;
    const Layers layers = sights.FindLayers(ShareOf(areas));
    sights.Describe(layers);
    const bool hasGround = layers.EndOfGround > Place(), hasTop = layers.StartOfTop < sights.End();
    if (!isNew && !hasGround && !hasTop && !PaintsWhole() && areas == std::vector{WholeScreen()}) {
        // The next frame will hardly go on with any of it, and a copy would be for nothing.
        state.IsInWindow = true;
        state.Unfinished.clear();
        ScreenBuffer::BindWindow();
        return sights.Draw(areas, {}, sights.End());
    }
    if (wasInWindow)
        areas = {WholeScreen()};
    state.Unfinished.insert(state.Unfinished.end(), areas.begin(), areas.end());
    if (hasGround) {
        if (!ScreenBuffer::BindGround())
            state.Ground.Forget();
        sights.Draw(TakeChanged(state.Ground, &areas), {}, layers.EndOfGround);
    }
    if (hasTop) {
        if (!ScreenBuffer::BindTop())
            state.Top.Forget();
        const std::vector<ScreenArea> changed = state.Top.TakeChanged(&areas);
        ClearAreas(changed);
        sights.Draw(changed, layers.StartOfTop, sights.End());
    }
    if (hasGround)
        ScreenBuffer::CopyGround(areas);
    ScreenPainter::Bind();
    sights.Draw(areas, layers.EndOfGround, layers.StartOfTop);
    if (hasTop)
        ScreenBuffer::LayTopOver(areas);
}

}  // namespace

void ScreenPainter::Bind() {
    if (!ScreenBuffer::Bind(Screen::Width(), Screen::Height(), QualityLevels::CurrentLevel().AntiAliasing)) {
        The().Screen.Forget();
        The().Ground.Forget();
        The().Top.Forget();
    }
    glViewport(0, 0, Screen::Width(), Screen::Height());
}

void ScreenPainter::Paint(const std::deque<CameraSight>& sights, size_t first) {
    Bind();
    bool hasEffects = false;
    for (size_t i = first; i < sights.size(); ++i)
        hasEffects = hasEffects || sights[i].HasEffects();
    if (KeepsPicture() && !hasEffects)
        return PaintChanges(Sights(sights, first));
    The().Screen.Forget();
    The().Unfinished = {WholeScreen()};
    The().IsInWindow = false;
    for (size_t i = first; i < sights.size(); ++i) {
        sights[i].Draw({WholeScreen()}, i == first);
        sights[i].ApplyEffects();
    }
}

void ScreenPainter::PaintNothing() {
    Bind();
    The().Screen.Forget();
    The().Unfinished = {WholeScreen()};
    The().IsInWindow = false;
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void ScreenPainter::PaintOver(const DrawView& view, DrawList& list) {
    Bind();
    if (The().IsInWindow)
        ScreenBuffer::BindWindow();
    DrawBatches& batches = *view.Collected;
    batches.Arrange(view, false);
    if (batches.HasDepth())
        glClear(GL_DEPTH_BUFFER_BIT);
    if (KeepsPicture()) {
        const std::vector<ScreenArea> areas = The().Screen.Spoil(batches.Describe(view));
        if (!The().IsInWindow)
            The().Unfinished.insert(The().Unfinished.end(), areas.begin(), areas.end());
    }
    list.Flush(false);
}

void ScreenPainter::Finish() {
    Bind();
    ScreenBuffer::Finish(std::exchange(The().Unfinished, {}));
}
