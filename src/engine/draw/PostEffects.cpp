/*
 * Changes the picture in the bound framebuffer by drawing over the whole of it with shader
 * programs. The picture is first copied into a texture, since the shaders must read it while they
 * write to the same place. If bloom or dirt is wanted, the bright parts of that copy are then
 * blurred in two small layers that take turns as source and target. A last pass mixes copy and
 * glow, applies the colour settings and writes back to the framebuffer that was bound at the
 * start. Programs and layers stay in one shared state between frames, and all of it needs a
 * current GL context.
 */
#include "engine/draw/PostEffects.h"

#include <algorithm>
#include <array>

#include <epoxy/gl.h>

#include "engine/draw/GlProgram.h"

namespace {

// Keeps what is bright and fades the rest to black. The brightest channel decides: up to 0.6 gives
// nothing, 1.0 gives the full colour, and 0.8 lies halfway and gives half.
constexpr const char* BrightParts = R"(#version 140
in vec2 uv;
out vec4 pixel;
uniform sampler2D picture;
void main() {
    vec3 colour = texture(picture, uv).rgb;
    pixel = vec4(colour * smoothstep(0.6, 1.0, max(colour.r, max(colour.g, colour.b))), 1);
}
)";

// Blurs along one direction only, so that two passes of 13 samples do the work of 169. Dividing by
// the sum of the weights keeps an even area as bright as it was.
constexpr const char* Blur = R"(#version 140
in vec2 uv;
out vec4 pixel;
uniform sampler2D picture;
uniform vec2 direction;
void main() {
    vec3 sum = vec3(0);
    float weights = 0.0;
    for (int i = -6; i <= 6; ++i) {
        float weight = exp(-float(i * i) / 14.0);
        sum += texture(picture, uv + direction * float(i)).rgb * weight;
        weights += weight;
    }
    pixel = vec4(sum / weights, 1);
}
)";

// Dirt on the lens shows where light falls on it.
constexpr const char* Compose = R"(#version 140
in vec2 uv;
out vec4 pixel;
uniform sampler2D picture;
uniform sampler2D glow;
uniform float temperature, saturation, bloom, dirt, vignette;
float Speck(vec2 at, vec2 centre, float size) { return smoothstep(size, size * 0.6, length(at - centre)); }
void main() {
    vec3 colour = texture(picture, uv).rgb;
    vec3 light = texture(glow, uv).rgb;
    float specks = 0.0;
    for (int i = 0; i < 12; ++i) {
        vec2 centre = fract(vec2(0.618, 0.755) * float(i) + 0.1);
        specks += Speck(uv, centre, 0.02 + 0.05 * fract(float(i) * 0.37));
    }
    colour += light * (bloom + dirt * specks);
    colour *= vec3(1.0 + 0.0025 * temperature, 1.0, 1.0 - 0.0025 * temperature);
    colour = mix(vec3(dot(colour, vec3(0.299, 0.587, 0.114))), colour, saturation);
    vec2 fromCentre = uv - 0.5;
    colour *= 1.0 - vignette * smoothstep(0.1, 0.6, dot(fromCentre, fromCentre) * 1.6);
    pixel = vec4(colour, 1);
}
)";

// A texture together with the framebuffer that draws into it.
struct PictureLayer {
    GLuint Texture = 0;
    GLuint Framebuffer = 0;
    int Width = 0;
    int Height = 0;

    // Makes the GL objects at the first call and afterwards only gives the texture new storage, so
    // their names stay the same. The old content is lost, and the layer's framebuffer is left
    // bound whenever the size changed.
    void Resize(int width, int height) {
        if (Width == width && Height == height)
            return;
        Width = width;
        Height = height;
        if (!Texture) {
            glGenTextures(1, &Texture);
            glGenFramebuffers(1, &Framebuffer);
        }
        glBindTexture(GL_TEXTURE_2D, Texture);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        // There is only one mipmap level, and the default filter would need them all. Linear
        // reading also smooths the glow when it is stretched over the screen.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        // Blur samples beyond the border repeat the border's pixels instead of bringing in light
        // from the opposite side.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, Texture, 0);
    }
};

struct EffectState {
    GLuint Layout = 0;
    GLuint BrightParts = 0;
    GLuint Blur = 0;
    GLuint Compose = 0;
    PictureLayer Scene;
    std::array<PictureLayer, 2> Glow;
};

EffectState& Effects() {
    static EffectState state;
    return state;
}

// Makes the programs once. `Layout` is the mark for that, so a state set back to zeros gets
// everything anew.
void Prepare() {
    EffectState& state = Effects();
    if (state.Layout)
        return;
    glGenVertexArrays(1, &state.Layout);
    state.BrightParts = MakeScreenProgram(BrightParts, "BrightParts");
    state.Blur = MakeScreenProgram(Blur, "Blur");
    state.Compose = MakeScreenProgram(Compose, "Compose");
    glUseProgram(state.Compose);
    // The glow is read from texture unit 1. The program remembers this, so it is set only here;
    // `picture` stays at unit 0, the default of a sampler.
    glUniform1i(glGetUniformLocation(state.Compose, "glow"), 1);
}

// Fills the layer with one triangle drawn by `program`. The caller must have bound a vertex array
// and made texture unit 0 active, and `picture` must not be the layer's own texture.
void DrawInto(const PictureLayer& layer, GLuint program, GLuint picture) {
    glBindFramebuffer(GL_FRAMEBUFFER, layer.Framebuffer);
    glViewport(0, 0, layer.Width, layer.Height);
    glUseProgram(program);
    glBindTexture(GL_TEXTURE_2D, picture);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

// Leaves the blurred light in the first glow layer, where `Apply` expects it. A quarter of the
// size saves work and widens the blur: 1280 x 720 becomes 320 x 180.
void MakeGlow(int width, int height) {
    EffectState& state = Effects();
    constexpr int Smaller = 4;
    for (PictureLayer& layer : state.Glow)
        layer.Resize(std::max(1, width / Smaller), std::max(1, height / Smaller));
    auto& [first, second] = state.Glow;
    DrawInto(first, state.BrightParts, state.Scene.Texture);
    GLint direction = glGetUniformLocation(state.Blur, "direction");
    glUseProgram(state.Blur);
    // Steps of 1.5 texels reach 9 texels to each side, about 36 pixels of the screen. A uniform
    // goes to the program in use, hence the call before it.
    glUniform2f(direction, 1.5f / static_cast<float>(first.Width), 0);
    DrawInto(second, state.Blur, first.Texture);
    glUniform2f(direction, 0, 1.5f / static_cast<float>(first.Height));
    DrawInto(first, state.Blur, second.Texture);
}

}  // namespace

void PostEffects::Apply(const PostProcessing::Settings& settings, int width, int height) {
    GLint screen = 0;
    // Must be asked before `Resize` and the copying, which bind other framebuffers.
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &screen);
    Prepare();
    EffectState& state = Effects();
    state.Scene.Resize(width, height);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<GLuint>(screen));
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, state.Scene.Framebuffer);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);

    glBindVertexArray(state.Layout);
    // The passes replace every pixel. Depth testing could reject the triangle, and blending would
    // mix it with what was there. Both are still off when `Apply` returns.
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    // Without bloom and dirt the composing pass multiplies the glow by 0, so an old or empty glow
    // layer does no harm.
    if (settings.Bloom > 0 || settings.LensDirt > 0)
        MakeGlow(width, height);

    glUseProgram(state.Compose);
    // The names must match the uniforms in `Compose`. A temperature of 100 multiplies red by 1.25
    // and blue by 0.75; a saturation of 0 leaves only grey; the vignette has its full strength in
    // the corners.
    const std::pair<const char*, float> values[] = {{"temperature", settings.Temperature},
                                                    {"saturation", settings.Saturation},
                                                    {"bloom", settings.Bloom},
                                                    {"dirt", settings.LensDirt},
                                                    {"vignette", settings.Vignette}};
    for (auto [name, value] : values)
        glUniform1f(glGetUniformLocation(state.Compose, name), value);
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, state.Glow[0].Texture);
    // `DrawInto` binds the scene to the active unit, so without this it would replace the glow.
    glActiveTexture(GL_TEXTURE0);
    // Wraps the caller's framebuffer as a layer. Its texture can stay 0, because `DrawInto` uses
    // only framebuffer and size.
    DrawInto({0, static_cast<GLuint>(screen), width, height}, state.Compose, state.Scene.Texture);
}

void PostEffects::Close() {
    Effects() = {};
}
