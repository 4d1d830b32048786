/*
 * Manages the framebuffers in which a frame is made before it reaches the window. `Bind` comes
 * first, as it sets the size and sample count that the ground and top buffers take over when they
 * are first asked for. The ground is copied below the moving picture, the top is blended over it,
 * and `Finish` brings the result into the window. All buffers share one state, and a change of
 * size or samples drops them together.
 */
#include "engine/draw/ScreenBuffer.h"

#include <algorithm>

#include <epoxy/gl.h>

#include "engine/draw/GlProgram.h"
#include "engine/draw/GraphicsDevice.h"

namespace {

// Reads the texel at the fragment's own position without scaling, so buffer and window must agree
// in size.
constexpr const char* SamePixel = R"(#version 140
out vec4 pixel;
uniform sampler2D picture;
void main() { pixel = texelFetch(picture, ivec2(gl_FragCoord.xy), 0); }
)";

// Zeros throughout stand for the window, whose framebuffer is 0.
struct Buffer {
    GLuint Framebuffer = 0;
    // A texture, or a renderbuffer with several samples a pixel.
    GLuint Picture = 0, Samples = 0;
    GLuint Depth = 0;
};

struct BufferState {
    int Width = 0;
    int Height = 0;
    int Samples = 1;
    Buffer Screen, Ground, Top;
    GLuint Layout = 0;
    GLuint Program = 0;
};

BufferState& Buffers() {
    static BufferState state;
    return state;
}

// GL ignores the name 0 when deleting, so buffers that were never made need no check. The reset
// also clears size and samples, which is why `Bind` sets them afterwards.
void Drop() {
    for (const Buffer& buffer : {Buffers().Screen, Buffers().Ground, Buffers().Top}) {
        glDeleteFramebuffers(1, &buffer.Framebuffer);
        glDeleteTextures(1, &buffer.Picture);
        glDeleteRenderbuffers(1, &buffer.Samples);
        glDeleteRenderbuffers(1, &buffer.Depth);
    }
    glDeleteVertexArrays(1, &Buffers().Layout);
    glDeleteProgram(Buffers().Program);
    Buffers() = {};
}

// Attaches to the framebuffer that is bound, so `Make` must bind it first.
GLuint AddTexture() {
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, Buffers().Width, Buffers().Height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    // The default filter needs mipmaps, which this texture lacks; reading it would give no
    // picture.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    return texture;
}

GLuint AddRenderbuffer(GLenum format, GLenum attachment) {
    const BufferState& state = Buffers();
    GLuint buffer = 0;
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    // A framebuffer is complete only if its attachments agree in their samples. One sample is
    // asked for as 0, which matches the plain texture.
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, state.Samples > 1 ? state.Samples : 0, format, state.Width,
                                     state.Height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
    return buffer;
}

// Leaves the new framebuffer bound. Colour goes into a renderbuffer when there are several
// samples, otherwise into a texture that `Paint` can read.
Buffer Make(bool hasDepth) {
    Buffer buffer;
    glGenFramebuffers(1, &buffer.Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, buffer.Framebuffer);
    if (Buffers().Samples > 1)
        buffer.Samples = AddRenderbuffer(GL_RGBA8, GL_COLOR_ATTACHMENT0);
    else
        buffer.Picture = AddTexture();
    if (hasDepth)
        buffer.Depth = AddRenderbuffer(GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    return buffer;
}

// A processor clears a part of a picture by a program of its own, which takes several milliseconds to make. The first
// frame of a window has the time.
void ClearFirstPart() {
    // Clears a single pixel of the framebuffer that `Make` has just left bound.
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 0, 1, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
}

// Source and target areas are equal, as GL demands when several samples a pixel are involved.
// Reading and drawing are left on different framebuffers, so callers bind one again afterwards.
void Copy(const Buffer& from, const Buffer& to, const ScreenArea& area, GLbitfield what) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.Framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.Framebuffer);
    glBlitFramebuffer(area.Left, area.Bottom, area.Right, area.Top, area.Left, area.Bottom, area.Right, area.Top, what,
                      GL_NEAREST);
}

// Onto the bound framebuffer.
void Paint(const Buffer& buffer, const std::vector<ScreenArea>& areas) {
    glBindVertexArray(Buffers().Layout);
    glUseProgram(Buffers().Program);
    glBindTexture(GL_TEXTURE_2D, buffer.Picture);
    glDisable(GL_DEPTH_TEST);
    ScreenBuffer::DrawWithin(areas, [](const ScreenArea&) { glDrawArrays(GL_TRIANGLES, 0, 3); });
}

}  // namespace

// Compares the sample count after limiting it: when 8 are wanted and the device has 4, the state
// keeps 4. Comparing the wanted number would make new buffers every frame.
bool ScreenBuffer::Bind(int width, int height, int samplesAPixel) {
    GLint most = 1;
    if (samplesAPixel > 1)
        glGetIntegerv(GL_MAX_SAMPLES, &most);
    int samples = std::min(samplesAPixel, most);
    BufferState& state = Buffers();
    bool isNew = state.Width != width || state.Height != height || state.Samples != samples;
    if (isNew) {
        Drop();
        state.Width = width;
        state.Height = height;
        state.Samples = samples;
        // Otherwise `Screen` keeps framebuffer 0 and the picture is made in the window itself. The
        // vertex array and program are for `Paint`.
        if (samples > 1 || GraphicsDevice::Current().IsSoftware) {
            state.Screen = Make(true);
            ClearFirstPart();
            glGenVertexArrays(1, &state.Layout);
            state.Program = MakeScreenProgram(SamePixel, "SamePixel");
        }
    }
    glBindFramebuffer(GL_FRAMEBUFFER, state.Screen.Framebuffer);
    return !isNew;
}

void ScreenBuffer::BindWindow() {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

// Made at the first call after `Bind` dropped the old one, in the size and samples stored there.
bool ScreenBuffer::BindGround() {
    BufferState& state = Buffers();
    bool isNew = !state.Ground.Framebuffer;
    if (isNew)
        state.Ground = Make(true);
    glBindFramebuffer(GL_FRAMEBUFFER, state.Ground.Framebuffer);
    return !isNew;
}

// Depth is copied too, so that what is drawn next can be hidden by the ground. Both buffers come
// from `Make` with the same depth format and samples, which such a copy needs.
void ScreenBuffer::CopyGround(const std::vector<ScreenArea>& areas) {
    for (const ScreenArea& area : areas)
        Copy(Buffers().Ground, Buffers().Screen, area, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glBindFramebuffer(GL_FRAMEBUFFER, Buffers().Screen.Framebuffer);
}

bool ScreenBuffer::BindTop() {
    bool isNew = !Buffers().Top.Framebuffer;
    // Without depth: what is drawn here covers by order alone.
    if (isNew)
        Buffers().Top = Make(false);
    glBindFramebuffer(GL_FRAMEBUFFER, Buffers().Top.Framebuffer);
    return !isNew;
}

void ScreenBuffer::LayTopOver(const std::vector<ScreenArea>& areas) {
    glEnable(GL_BLEND);
    // Expects colours already multiplied by their alpha. A half-covered white pixel holds 0.5 in
    // all channels and lets half of the picture below through.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    Paint(Buffers().Top, areas);
}

void ScreenBuffer::DrawWithin(const std::vector<ScreenArea>& areas, FunctionRef<void(const ScreenArea&)> draw) {
    glEnable(GL_SCISSOR_TEST);
    for (const ScreenArea& area : areas) {
        // GL wants a corner and a size: from 10 to 30 is a width of 20.
        glScissor(area.Left, area.Bottom, area.Right - area.Left, area.Top - area.Bottom);
        draw(area);
    }
    // Switched off, not restored, so a `draw` that calls `DrawWithin` again would lose the limit
    // for the rest of its work.
    glDisable(GL_SCISSOR_TEST);
}

// Several samples are resolved by copying into the window, a texture is painted there, and a
// picture made in the window needs neither.
void ScreenBuffer::Finish(const std::vector<ScreenArea>& areas) {
    const Buffer& screen = Buffers().Screen;
    if (screen.Samples) {
        for (const ScreenArea& area : areas)
            Copy(screen, {}, area, GL_COLOR_BUFFER_BIT);
    }
    // `Copy` leaves the buffer bound for reading. From here on both drawing and `Read` concern the
    // window.
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    // For a processor, copying into a window takes ten times as long as painting there.
    if (screen.Picture) {
        // `LayTopOver` leaves blending on, which would mix the picture with the window's old
        // content.
        glDisable(GL_BLEND);
        Paint(screen, areas);
    }
}

Picture ScreenBuffer::Read() {
    Picture picture(Buffers().Width, Buffers().Height);
    // Reads whichever framebuffer is bound, after `Finish` the window. GL delivers the bottom row
    // first.
    glReadPixels(0, 0, picture.Width, picture.Height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
    // Alpha is every fourth byte, from index 3. What blending left there would otherwise make the
    // picture partly transparent.
    for (size_t i = 3; i < picture.Pixels.size(); i += 4)
        picture.Pixels[i] = 255;
    return picture;
}

// Needs the GL context still current. A later `Bind` finds the size reset and starts anew.
void ScreenBuffer::Close() {
    Drop();
}
