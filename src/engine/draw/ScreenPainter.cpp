/*
 * Paints a frame into a buffer and later brings it into the window. On a software renderer, and
 * without effects, it compares the new frame's tiles with the last one's and repaints just the
 * areas that differ, built from a ground, a middle and a top; otherwise it draws the whole screen
 * anew. One shared state holds the tiles of these pictures, the areas that the window still lacks,
 * and whether the last frame went straight into it. Paint or PaintNothing comes first in a frame,
 * then PaintOver, then Finish.
 */
#include "engine/draw/ScreenPainter.h"

#include <utility>

#include <epoxy/gl.h>

#include "engine/draw/DrawBatches.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/QualityLevels.h"
#include "engine/draw/Screen.h"
#include "engine/draw/ScreenBuffer.h"
#include "engine/draw/ScreenLayers.h"
#include "engine/draw/ScreenTiles.h"

namespace {

struct PaintedState {
    ScreenTiles Screen, Ground, Top;
    // Not yet in the window. A processor's window keeps its picture.
    std::vector<ScreenArea> Unfinished;
    // The last frame was painted into the window itself.
    bool IsInWindow = false;
};

PaintedState& Painted() {
    static PaintedState state;
    return state;
}

ScreenArea WholeScreen() {
    return {0, 0, Screen::Width(), Screen::Height()};
}

bool KeepsPicture() {
    return GraphicsDevice::Current().IsSoftware;
}

// Where only whole pictures can stay, a single changed tile widens to the whole screen. An empty
// list stays empty, so that a resting picture is not painted.
std::vector<ScreenArea> TakeChanged(ScreenTiles& tiles, const std::vector<ScreenArea>* within = nullptr) {
    std::vector<ScreenArea> areas = tiles.TakeChanged(within);
    return areas.empty() || !ScreenLayers::PaintsWhole() ? areas : std::vector{WholeScreen()};
}

// Adds up sizes without looking for overlaps, so the areas must not share pixels. One of 320 by
// 240 on a screen of 640 by 480 gives 76800 / 307200 = 0.25.
float ShareOf(const std::vector<ScreenArea>& areas) {
    int pixels = 0;
    for (const ScreenArea& area : areas)
        pixels += (area.Right - area.Left) * (area.Top - area.Bottom);
    return static_cast<float>(pixels) / static_cast<float>(Screen::Width() * Screen::Height());
}

void PaintGround(const ScreenLayers& layers, const std::vector<ScreenArea>& areas) {
    // Forget sets just a mark: what Describe told the tiles stays, and TakeChanged then finds each
    // tile within the areas changed.
    if (!ScreenBuffer::BindGround())
        Painted().Ground.Forget();
    layers.DrawGround(TakeChanged(Painted().Ground, &areas));
    // Copies all the areas, not just those painted above: where the ground rested, the screen
    // still has to be built up from it.
    ScreenBuffer::CopyGround(areas);
}

void PaintTop(const ScreenLayers& layers, const std::vector<ScreenArea>& areas) {
    if (!ScreenBuffer::BindTop())
        Painted().Top.Forget();
    const std::vector<ScreenArea> changed = Painted().Top.TakeChanged(&areas);
    // Transparent, so that the middle shows through where the top has nothing.
    glClearColor(0, 0, 0, 0);
    ScreenBuffer::DrawWithin(changed, [](const ScreenArea&) { glClear(GL_COLOR_BUFFER_BIT); });
    layers.DrawTop(changed);
}

void PaintChanges(const std::deque<CameraSight>& sights, size_t first) {
    PaintedState& state = Painted();
    for (ScreenTiles* tiles : {&state.Screen, &state.Ground, &state.Top})
        tiles->NextFrame(Screen::Width(), Screen::Height());
    ScreenLayers layers(sights, first, state.Screen);
    // Asked before TakeChanged, which takes the mark away.
    const bool isNew = state.Screen.IsForgotten();
    std::vector<ScreenArea> areas = TakeChanged(state.Screen);
    const bool wasInWindow = std::exchange(state.IsInWindow, false);
    // The buffer still holds this very picture. After a frame in the window it does not, and the
    // work goes on even without a change.
    if (areas.empty() && !wasInWindow)
        return;
    layers.Divide(ShareOf(areas));
    layers.Describe(state.Ground, state.Top);
    const bool isWhole = !layers.HasGround() && !layers.HasTop() && areas == std::vector{WholeScreen()};
    // A forgotten picture counts as changed everywhere, even if nothing moves. It goes into the
    // buffer, so that the next frame can build on it.
    if (isWhole && !isNew && !ScreenLayers::PaintsWhole()) {
        // The next frame will hardly go on with any of it, and a copy would be for nothing.
        state.IsInWindow = true;
        state.Unfinished.clear();
        ScreenBuffer::BindWindow();
        return layers.DrawAll(areas);
    }
    // The buffer missed the last frame, so the changes since then are not enough.
    if (wasInWindow)
        areas = {WholeScreen()};
    state.Unfinished.insert(state.Unfinished.end(), areas.begin(), areas.end());
    if (layers.HasGround())
        PaintGround(layers, areas);
    if (layers.HasTop())
        PaintTop(layers, areas);
    // Ground and top have bound framebuffers of their own.
    ScreenPainter::Bind();
    layers.DrawMiddle(areas);
    if (layers.HasTop())
        ScreenBuffer::LayTopOver(areas);
}

// The next frame goes on with nothing of what is there.
void PaintAnew() {
    Painted().Screen.Forget();
    Painted().Unfinished = {WholeScreen()};
    Painted().IsInWindow = false;
}

}  // namespace

void ScreenPainter::Bind() {
    if (!ScreenBuffer::Bind(Screen::Width(), Screen::Height(), QualityLevels::CurrentLevel().AntiAliasing)) {
        Painted().Screen.Forget();
        Painted().Ground.Forget();
        Painted().Top.Forget();
    }
    glViewport(0, 0, Screen::Width(), Screen::Height());
}

void ScreenPainter::Paint(const std::deque<CameraSight>& sights, size_t first) {
    Bind();
    bool hasEffects = false;
    for (size_t i = first; i < sights.size(); ++i)
        hasEffects = hasEffects || sights[i].HasEffects();
    if (KeepsPicture() && !hasEffects)
        return PaintChanges(sights, first);
    PaintAnew();
    for (size_t i = first; i < sights.size(); ++i) {
        sights[i].Draw({WholeScreen()}, i == first);
        sights[i].ApplyEffects();
    }
}

void ScreenPainter::PaintNothing() {
    Bind();
    PaintAnew();
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void ScreenPainter::PaintOver(const DrawView& view, DrawList& list) {
    Bind();
    if (Painted().IsInWindow)
        ScreenBuffer::BindWindow();
    DrawBatches& batches = *view.Collected;
    batches.Arrange(view, false);
    if (batches.HasDepth())
        glClear(GL_DEPTH_BUFFER_BIT);
    if (KeepsPicture()) {
        // Spoilt tiles differ from what the next frame wants there, so it paints over what is
        // drawn now.
        const std::vector<ScreenArea> areas = Painted().Screen.Spoil(batches.Describe(view));
        if (!Painted().IsInWindow)
            Painted().Unfinished.insert(Painted().Unfinished.end(), areas.begin(), areas.end());
    }
    list.Flush();
}

void ScreenPainter::Finish() {
    Bind();
    ScreenBuffer::Finish(std::exchange(Painted().Unfinished, {}));
}
