/*
 * Draws the depth of everything that casts shadows, as seen from the sun, into a texture that lit
 * programs compare against. Draw runs first and decides whether there are shadows at all; IsOn,
 * Number and Bind then report or hand over what it left in the one shared MapState. The
 * framebuffer is made when it is first needed. On a software device the map is drawn again only
 * when the number computed from its contents changes.
 */
#include "engine/draw/ShadowMap.h"

#include <algorithm>
#include <utility>
#include <vector>

#include <epoxy/gl.h>

#include "engine/Guarded.h"
#include "engine/Transform.h"
#include "engine/draw/BoundsOf.h"
#include "engine/draw/DrawBatches.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/DrawView.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/Light.h"
#include "engine/draw/QualityLevels.h"
#include "engine/draw/ShownDrawables.h"

namespace {

constexpr int MapSide = 1024;
// Keeps surfaces from shading themselves; in depths of the map.
constexpr float Gap = 0.002f;

// A Framebuffer of 0 means that neither it nor the depth texture has been made yet.
struct MapState {
    GLuint Framebuffer = 0;
    GLuint Depth = 0;
    bool IsOn = false;
    uint64_t Number = 0;
    Matrix4 FromWorld;
};

MapState& Map() {
    static MapState state;
    return state;
}

// Without a sun, or at a quality level without shadows, the list stays empty, and that switches
// the map off.
std::vector<Drawable*> FindCasters() {
    std::vector<Drawable*> casters;
    if (Light::Sun() && QualityLevels::CurrentLevel().HasShadows)
        std::copy_if(ShownDrawables().begin(), ShownDrawables().end(), std::back_inserter(casters),
                     [](const Drawable* drawable) { return drawable->CastsShadows(); });
    return casters;
}

Bounds BoundsOfAll(const std::vector<Drawable*>& drawables) {
    std::vector<Vector3> corners;
    for (const Drawable* drawable : drawables) {
        Bounds bounds = drawable->WorldBounds();
        corners.push_back(bounds.Min());
        corners.push_back(bounds.Max());
    }
    return BoundsOf(corners);
}

void BindFramebuffer() {
    MapState& state = Map();
    if (state.Framebuffer) {
        glBindFramebuffer(GL_FRAMEBUFFER, state.Framebuffer);
        return;
    }
    glGenTextures(1, &state.Depth);
    // Uses the map's own unit, so the texture bound at another unit isn't replaced.
    glActiveTexture(GL_TEXTURE0 + ShadowMap::TextureUnit);
    glBindTexture(GL_TEXTURE_2D, state.Depth);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, MapSide, MapSide, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT,
                 nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    // Makes a read return the result of a comparison instead of the depth, as sampler2DShadow
    // requires.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_BORDER);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_BORDER);
    // Depth 1 is the farthest there is, so whatever lies outside the map counts as lit.
    constexpr float Lit[] = {1, 1, 1, 1};
    glTexParameterfv(GL_TEXTURE_2D, GL_TEXTURE_BORDER_COLOR, Lit);
    glActiveTexture(GL_TEXTURE0);

    glGenFramebuffers(1, &state.Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, state.Framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, state.Depth, 0);
    // There is no colour attachment; drawing and reading must not name one, or the framebuffer can
    // count as incomplete.
    glDrawBuffer(GL_NONE);
    glReadBuffer(GL_NONE);
}

// From -1..1, as matrices have it, to 0..1, as textures have it.
Matrix4 ToTexturePoints(const Matrix4& viewProjection) {
    Matrix4 halve;
    halve.m[0] = halve.m[5] = halve.m[10] = 0.5f;
    halve.m[12] = halve.m[13] = 0.5f;
    // Moves each tested point 0.002 towards the light: a depth of -1 becomes -0.002 and 1 becomes
    // 0.998. A surface is then nearer than its own entry in the map.
    halve.m[14] = 0.5f - Gap;
    return halve * viewProjection;
}

// True when that gives another number, because something in the view has changed.
bool Renumber(const DrawView& view) {
    MapState& state = Map();
    // The casters' own shadows would count, too.
    const uint64_t before = std::exchange(state.Number, 0);
    view.Collected->Arrange(view, false);
    // Multiplying by 31 makes the order count: parts numbered 2 and 3 give 1026, but 3 and 2 give
    // 1056. Overflow merely wraps around.
    uint64_t number = 1;
    for (const ScreenPart& part : view.Collected->Describe(view))
        number = number * 31 + part.Number;
    state.Number = number;
    return number != before;
}

}  // namespace

void ShadowMap::Draw() {
    MapState& state = Map();
    auto casters = FindCasters();
    state.IsOn = !casters.empty();
    if (!state.IsOn)
        return;
    DrawView view = DrawView::OfShadows(Light::Sun()->Transform().Forward(), BoundsOfAll(casters),
                                        {static_cast<float>(MapSide), static_cast<float>(MapSide)});
    // Set before the possible return below, since programs need the matrix also when the old map
    // is kept.
    state.FromWorld = ToTexturePoints(view.ViewProjection);
    DrawList list(view);
    for (Drawable* caster : casters)
        Guarded({}, [&] { caster->Draw(list); });
    // When the number is the same, the depth texture still holds the right picture. Other devices
    // never get to Renumber, so their Number stays 0 and they draw each time.
    if (GraphicsDevice::Current().IsSoftware && !Renumber(view))
        return;
    // The framebuffer and viewport of the map stay set after Draw, so whoever draws next must set
    // their own.
    BindFramebuffer();
    glViewport(0, 0, MapSide, MapSide);
    glClear(GL_DEPTH_BUFFER_BIT);
    list.Flush();
}

bool ShadowMap::IsOn() {
    return Map().IsOn;
}

uint64_t ShadowMap::Number() {
    return Map().Number;
}

// The program that owns the location must be in use.
void ShadowMap::Bind(int matrixLocation) {
    glUniformMatrix4fv(matrixLocation, 1, GL_FALSE, Map().FromWorld.m);
    glActiveTexture(GL_TEXTURE0 + TextureUnit);
    glBindTexture(GL_TEXTURE_2D, Map().Depth);
    glActiveTexture(GL_TEXTURE0);
}

void ShadowMap::Close() {
    // With the framebuffer back at 0, the next Draw that has casters makes everything anew.
    Map() = {};
}
