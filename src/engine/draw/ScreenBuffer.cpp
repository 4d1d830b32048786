#include "engine/draw/ScreenBuffer.h"

#include <algorithm>

#include <epoxy/gl.h>

#include "engine/draw/GlProgram.h"
#include "engine/draw/GraphicsDevice.h"

namespace {

constexpr const char* WholeScreen = R"(#version 330 core
void main() { gl_Position = vec4(vec2((gl_VertexID << 1) & 2, gl_VertexID & 2) * 2.0 - 1.0, 0, 1); }
)";

constexpr const char* SamePixel = R"(#version 330 core
out vec4 pixel;
uniform sampler2D picture;
void main() { pixel = texelFetch(picture, ivec2(gl_FragCoord.xy), 0); }
)";

struct Buffer {
    GLuint Framebuffer = 0;
    GLuint Colour = 0;
    GLuint Depth = 0;
};

struct State {
    int Width = 0;
    int Height = 0;
    int Samples = 1;
    Buffer Screen, Ground;
    // Its colour is a texture.
    Buffer Top;
    GLuint Layout = 0;
    GLuint Program = 0;
};

State& The() {
    static State state;
    return state;
}

void Drop() {
    for (const Buffer& buffer : {The().Screen, The().Ground}) {
        if (!buffer.Framebuffer)
            continue;
        glDeleteFramebuffers(1, &buffer.Framebuffer);
        glDeleteRenderbuffers(1, &buffer.Colour);
        glDeleteRenderbuffers(1, &buffer.Depth);
    }
    const Buffer& top = The().Top;
    glDeleteFramebuffers(1, &top.Framebuffer);
    glDeleteTextures(1, &top.Colour);
    glDeleteVertexArrays(1, &The().Layout);
    glDeleteProgram(The().Program);
    The() = {};
}

void MakeTop() {
    State& state = The();
    glGenTextures(1, &state.Top.Colour);
    glBindTexture(GL_TEXTURE_2D, state.Top.Colour);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, state.Width, state.Height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glGenFramebuffers(1, &state.Top.Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, state.Top.Framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, state.Top.Colour, 0);
    glGenVertexArrays(1, &state.Layout);
    state.Program = MakeProgram(WholeScreen, SamePixel, "SamePixel");
}

Buffer Make() {
    const State& state = The();
    const int samples = state.Samples > 1 ? state.Samples : 0;
    Buffer buffer;
    glGenFramebuffers(1, &buffer.Framebuffer);
    glGenRenderbuffers(1, &buffer.Colour);
    glGenRenderbuffers(1, &buffer.Depth);
    glBindFramebuffer(GL_FRAMEBUFFER, buffer.Framebuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer.Colour);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, state.Width, state.Height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, buffer.Colour);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer.Depth);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, state.Width, state.Height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, buffer.Depth);
    return buffer;
}

// A processor clears a part of a picture by a program of its own, which takes several milliseconds to make. The first
// frame of a window has the time.
void ClearFirstPart() {
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 0, 1, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
}

void Copy(const Buffer& from, const Buffer& to, const ScreenArea& area, GLbitfield what) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.Framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.Framebuffer);
    glBlitFramebuffer(area.Left, area.Bottom, area.Right, area.Top, area.Left, area.Bottom, area.Right, area.Top, what,
                      GL_NEAREST);
}

}  // namespace

bool ScreenBuffer::Bind(int width, int height, int samplesAPixel) {
    GLint most = 1;
    if (samplesAPixel > 1)
        glGetIntegerv(GL_MAX_SAMPLES, &most);
    int samples = std::min(samplesAPixel, most);
    State& state = The();
    bool isNew = state.Width != width || state.Height != height || state.Samples != samples;
    if (isNew) {
        Drop();
        state.Width = width;
        state.Height = height;
        state.Samples = samples;
        if (samples > 1 || GraphicsDevice::Current().IsSoftware) {
            state.Screen = Make();
            ClearFirstPart();
        }
    }
    glBindFramebuffer(GL_FRAMEBUFFER, state.Screen.Framebuffer);
    return !isNew;
}

void ScreenBuffer::BindWindow() {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

bool ScreenBuffer::BindGround() {
    State& state = The();
    bool isNew = !state.Ground.Framebuffer;
    if (isNew)
        state.Ground = Make();
    glBindFramebuffer(GL_FRAMEBUFFER, state.Ground.Framebuffer);
    return !isNew;
}

void ScreenBuffer::CopyGround(const std::vector<ScreenArea>& areas) {
    for (const ScreenArea& area : areas)
        Copy(The().Ground, The().Screen, area, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glBindFramebuffer(GL_FRAMEBUFFER, The().Screen.Framebuffer);
}

bool ScreenBuffer::BindTop() {
    bool isNew = !The().Top.Framebuffer;
    if (isNew)
        MakeTop();
    glBindFramebuffer(GL_FRAMEBUFFER, The().Top.Framebuffer);
    return !isNew;
}

void ScreenBuffer::LayTopOver(const std::vector<ScreenArea>& areas) {
    const State& state = The();
    glBindVertexArray(state.Layout);
    glUseProgram(state.Program);
    glBindTexture(GL_TEXTURE_2D, state.Top.Colour);
    glDisable(GL_DEPTH_TEST);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glEnable(GL_SCISSOR_TEST);
    for (const ScreenArea& area : areas) {
        glScissor(area.Left, area.Bottom, area.Right - area.Left, area.Top - area.Bottom);
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }
    glDisable(GL_SCISSOR_TEST);
}

void ScreenBuffer::Finish(const std::vector<ScreenArea>& areas) {
    if (The().Screen.Framebuffer) {
        for (const ScreenArea& area : areas)
            Copy(The().Screen, {}, area, GL_COLOR_BUFFER_BIT);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

Picture ScreenBuffer::Read() {
    Picture picture(The().Width, The().Height);
    glReadPixels(0, 0, picture.Width, picture.Height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
    for (size_t i = 3; i < picture.Pixels.size(); i += 4)
        picture.Pixels[i] = 255;
    return picture;
}

void ScreenBuffer::Close() {
    Drop();
}
