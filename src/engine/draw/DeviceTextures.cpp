/*
 * Keeps the device's copies of textures in step with their pictures. Small unchanging pictures get
 * a place in the atlas, the others a texture of their own, which `Bind` fills when the version or
 * the device has changed. File pictures are decoded ahead when `FindInAtlas` is asked, and their
 * pixels are taken later by `FillAtlas` or `Upload`. A device number and a frame counter, shared
 * by all methods, tell which copies still count and which were not seen lately.
 */
#include "engine/draw/DeviceTextures.h"

#include <algorithm>
#include <utility>
#include <vector>

#include <epoxy/gl.h>

#include "engine/draw/DrawCounters.h"
#include "engine/draw/FileTexture.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/Window.h"

namespace {

uint32_t& CurrentDevice() {
    static uint32_t device = 1;
    return device;
}

uint32_t& CurrentFrame() {
    static uint32_t frame = 0;
    return frame;
}

// A place that is reserved but still without pixels. The shared pointer keeps the file until
// `FillAtlas` has taken them.
struct AwaitedPicture {
    uint32_t AtlasSlot;
    std::shared_ptr<PictureFile> File;
};

std::vector<AwaitedPicture>& Awaited() {
    // Never destroyed, so it can still be used while other static objects are being torn down.
    static auto& pictures = *new std::vector<AwaitedPicture>;
    return pictures;
}

uint32_t NextNumber() {
    // Begins at 1, because `PictureNumber` takes 0 for a texture that has no number yet.
    static uint32_t last = 0;
    return ++last;
}

// None for a texture that keeps its pixels.
const FileTexture* AsFileTexture(const Texture& texture) {
    return dynamic_cast<const FileTexture*>(&texture);
}

void SetRepeats(bool repeats) {
    GLint wrap = repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

void UploadWithSmallerCopies(const std::vector<Picture>& copies) {
    // The index is the mipmap level, so the full size comes first. The filter below needs the
    // chain complete down to 1 by 1.
    for (size_t level = 0; level < copies.size(); ++level) {
        const Picture& copy = copies[level];
        glTexImage2D(GL_TEXTURE_2D, static_cast<GLint>(level), GL_RGBA8, copy.Width, copy.Height, 0, GL_RGBA,
                     GL_UNSIGNED_BYTE, copy.Pixels.data());
        Counters().BytesUploaded += static_cast<int64_t>(copy.Pixels.size());
    }
    // Blending two copies doubles what a processor has to read.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    GraphicsDevice::Current().IsSoftware ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR);
    GraphicsDevice::SharpenTilted(GL_TEXTURE_2D);
}

// Films: no time for smaller copies.
void UploadOnce(const Picture& picture) {
    // The default filter of OpenGL reads smaller copies, and without them the texture would count
    // as incomplete. This one reads level 0 only, even if older levels remain.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, picture.Width, picture.Height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 picture.Pixels.data());
    Counters().BytesUploaded += static_cast<int64_t>(picture.Pixels.size());
}

}  // namespace

const AtlasPlace* DeviceTextures::FindInAtlas(const Texture& texture) {
    if (std::max(texture.Width(), texture.Height()) > Atlas::LargestPicture) {
        if (!HasCopy(texture))
            DecodeAhead(texture);
        return nullptr;
    }
    if (texture._version > 1 || texture._isTarget || texture.Width() == 0)
        return nullptr;
    // A reference into the texture's own record, so the slot assigned below is found again next
    // time.
    uint32_t& slot = texture._device.AtlasSlot;
    if (auto* place = Atlas::Find(slot))
        return place;
    // With a file on its way only the room is reserved, and the place can be used for vertices at
    // once. Pixels that are at hand go in directly.
    if (auto file = DecodeAhead(texture)) {
        slot = Atlas::Reserve(texture.Width(), texture.Height());
        Awaited().push_back({slot, file});
    } else {
        slot = Atlas::Put(TakePictures(texture).front());
    }
    return Atlas::Find(slot);
}

std::shared_ptr<PictureFile> DeviceTextures::DecodeAhead(const Texture& texture) {
    const FileTexture* fileTexture = AsFileTexture(texture);
    if (!fileTexture || !texture._prepared.empty())
        return nullptr;
    fileTexture->File()->Decode();
    // Counts as drawn, or `NextFrame` could drop the decoded pixels before they are used.
    fileTexture->_lastDrawnInFrame = CurrentFrame();
    return fileTexture->File();
}

void DeviceTextures::FillAtlas() {
    // Emptying the list first means that each picture is taken once; a second call finds nothing
    // to do.
    for (const AwaitedPicture& picture : std::exchange(Awaited(), {}))
        Atlas::Fill(picture.AtlasSlot, picture.File->Take().front());
}

bool DeviceTextures::IsOpaque(const Texture& texture) {
    const FileTexture* fileTexture = AsFileTexture(texture);
    return fileTexture && fileTexture->File()->IsOpaque();
}

uint64_t DeviceTextures::PictureNumber(const Texture& texture) {
    // Seen counts as drawn even if `Bind` is not called, so the copy is not thrown out.
    if (const FileTexture* fileTexture = AsFileTexture(texture))
        fileTexture->_lastDrawnInFrame = CurrentFrame();
    uint32_t& number = texture._device.Number;
    if (number == 0)
        number = NextNumber();
    // The number fills the upper half, the version the lower: number 3 with version 2 gives
    // 12884901890.
    return uint64_t{number} << 32 | texture._version;
}

bool DeviceTextures::HasCopy(const Texture& texture) {
    const DeviceCopy& copy = texture._device;
    return copy.Device == CurrentDevice() && copy.Version == texture._version;
}

// Prepared pictures are moved out and can be had only once; after that a file texture takes them
// from its file. Other textures keep their picture and hand out a copy.
std::vector<Picture> DeviceTextures::TakePictures(const Texture& texture) {
    if (!texture._prepared.empty())
        return std::exchange(texture._prepared, {});
    const FileTexture* fileTexture = AsFileTexture(texture);
    return fileTexture ? fileTexture->File()->Take() : std::vector{texture._picture};
}

void DeviceTextures::Bind(const Texture& texture, bool repeats) {
    DeviceCopy& copy = texture._device;
    // The old names mean nothing on a new device, so they are dropped without deleting. The atlas
    // slot and the number do not depend on it and stay.
    if (copy.Device != CurrentDevice())
        copy = {.Device = CurrentDevice(), .AtlasSlot = copy.AtlasSlot, .Number = copy.Number};
    if (copy.Name == 0)
        glGenTextures(1, &copy.Name);
    glBindTexture(GL_TEXTURE_2D, copy.Name);
    // Set at each binding, since one texture may be drawn both as a pattern and as a single
    // picture.
    SetRepeats(repeats);
    if (const FileTexture* fileTexture = AsFileTexture(texture))
        fileTexture->_lastDrawnInFrame = CurrentFrame();
    // Records the new version and uploads only if the old one differed. `Upload` writes into the
    // texture bound above.
    if (std::exchange(copy.Version, texture._version) != texture._version)
        Upload(texture);
}

void DeviceTextures::Upload(const Texture& texture) {
    if (texture._isTarget) {
        // A target has no pixels to send: the null pointer only reserves room of its size.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture.Width(), texture.Height(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     nullptr);
    } else if (texture.Width() == 0) {
        // An empty texture becomes a single transparent pixel, which is a complete mipmap chain by
        // itself.
        constexpr uint8_t Clear[4] = {};
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, Clear);
    } else if (texture._version > 1) {
        // A version above 1 means that the picture changes, so no time is spent on smaller copies.
        UploadOnce(texture._picture);
    } else {
        std::vector<Picture> pictures = TakePictures(texture);
        if (pictures.size() == 1)
            pictures = Picture::WithSmallerCopies(std::move(pictures.front()));
        UploadWithSmallerCopies(pictures);
    }
}

uint32_t DeviceTextures::FramebufferOf(const Texture& target) {
    // Creates the texture and its room first, as it is attached below.
    Bind(target);
    DeviceCopy& copy = target._device;
    // What is drawn into it counts as another picture.
    copy.Number = NextNumber();
    if (copy.Framebuffer)
        return copy.Framebuffer;
    glGenFramebuffers(1, &copy.Framebuffer);
    glGenRenderbuffers(1, &copy.Depth);
    glBindFramebuffer(GL_FRAMEBUFFER, copy.Framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, copy.Name, 0);
    glBindRenderbuffer(GL_RENDERBUFFER, copy.Depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, target.Width(), target.Height());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, copy.Depth);
    return copy.Framebuffer;
}

// Rows come from the bottom upwards, as OpenGL reads them. Without a window the picture returns as
// it was made, and no device call is tried.
Picture DeviceTextures::Read(const Texture& target) {
    Picture picture(target.Width(), target.Height());
    picture.IsPremultiplied = true;
    if (!Window::IsOpen())
        return picture;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, FramebufferOf(target));
    glReadPixels(0, 0, picture.Width, picture.Height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    return picture;
}

void DeviceTextures::NextFrame() {
    constexpr int64_t MostBytes = int64_t{64} << 20;
    // Pictures of the last screen weigh on the next one. What is decoded waits until its screen shows.
    constexpr uint32_t KeptFrames = 10, KeptFramesDecoded = 120, KeptFramesPrepared = 600;
    uint32_t frame = ++CurrentFrame();
    int64_t bytes = 0;
    std::vector<const FileTexture*> unseen;
    for (const FileTexture* texture : FileTexture::All()) {
        // Not drawn yet: its waiting time starts now, instead of at frame 0.
        if (texture->_lastDrawnInFrame == 0)
            texture->_lastDrawnInFrame = frame;
        const uint32_t unseenFrames = frame - texture->_lastDrawnInFrame;
        // A decoded texture will be on the device in a moment, so its room counts already.
        if (HasCopy(*texture) || texture->File()->IsDecoded())
            bytes += texture->BytesInMemory();
        if (HasCopy(*texture)) {
            // Last drawn in frame 100, it may go from frame 111 on. What was seen more recently
            // stays, even above the limit.
            if (unseenFrames > KeptFrames)
                unseen.push_back(texture);
        } else if (unseenFrames > KeptFramesDecoded) {
            // Something covered it before it was drawn.
            texture->File()->DropDecoded();
            if (unseenFrames > KeptFramesPrepared)
                texture->_prepared.clear();
        }
    }
    if (bytes <= MostBytes)
        return;
    // Longest unseen first, and only until the rest fits: of 80 MiB, dropping 12 leaves 68,
    // dropping 10 more leaves 58, and there it stops.
    std::ranges::sort(unseen, {}, [](const FileTexture* texture) { return texture->_lastDrawnInFrame; });
    for (const FileTexture* texture : unseen) {
        if (bytes <= MostBytes)
            break;
        bytes -= texture->BytesInMemory();
        DeviceCopy& copy = texture->_device;
        glDeleteTextures(1, &copy.Name);
        // Name 0 lets `Bind` create a texture again, and version 0 stands for no picture copied.
        copy.Name = copy.Version = 0;
    }
}

void DeviceTextures::Forget(DeviceCopy& copy) {
    Atlas::Remove(copy.AtlasSlot);
    // Names of a lost device may by now belong to other textures on the new one, so they must not
    // be deleted. Names that are 0 are ignored by OpenGL.
    if (copy.Device == CurrentDevice()) {
        glDeleteTextures(1, &copy.Name);
        glDeleteFramebuffers(1, &copy.Framebuffer);
        glDeleteRenderbuffers(1, &copy.Depth);
    }
    copy = {};
}

void DeviceTextures::DeviceWasLost() {
    // No texture is touched here. Each notices the other number in `HasCopy` or `Bind`.
    ++CurrentDevice();
}
