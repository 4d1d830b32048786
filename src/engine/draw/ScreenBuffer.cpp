#include "engine/draw/ScreenBuffer.h"

#include <algorithm>

#include <epoxy/gl.h>

namespace {

struct Buffer {
    int Width = 0;
    int Height = 0;
    int Samples = 1;
    GLuint Framebuffer = 0;
    GLuint Colour = 0;
    GLuint Depth = 0;
};

Buffer& The() {
    static Buffer buffer;
    return buffer;
}

void Drop() {
    Buffer& buffer = The();
    if (buffer.Framebuffer) {
        glDeleteFramebuffers(1, &buffer.Framebuffer);
        glDeleteRenderbuffers(1, &buffer.Colour);
        glDeleteRenderbuffers(1, &buffer.Depth);
    }
    buffer = {};
}

void Make(int width, int height, int samples) {
    Buffer& buffer = The();
    buffer = {width, height, samples};
    if (samples <= 1)
        return;
    glGenFramebuffers(1, &buffer.Framebuffer);
    glGenRenderbuffers(1, &buffer.Colour);
    glGenRenderbuffers(1, &buffer.Depth);
    glBindFramebuffer(GL_FRAMEBUFFER, buffer.Framebuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer.Colour);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, buffer.Colour);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer.Depth);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, buffer.Depth);
}

}  // namespace

void ScreenBuffer::Bind(int width, int height, int samplesAPixel) {
    GLint most = 1;
    if (samplesAPixel > 1)
        glGetIntegerv(GL_MAX_SAMPLES, &most);
    int samples = std::min(samplesAPixel, most);
    Buffer& buffer = The();
    if (buffer.Width != width || buffer.Height != height || buffer.Samples != samples) {
        Drop();
        Make(width, height, samples);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, buffer.Framebuffer);
}

void ScreenBuffer::Finish() {
    Buffer& buffer = The();
    if (buffer.Framebuffer) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, buffer.Framebuffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        glBlitFramebuffer(0, 0, buffer.Width, buffer.Height, 0, 0, buffer.Width, buffer.Height, GL_COLOR_BUFFER_BIT,
                          GL_NEAREST);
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
