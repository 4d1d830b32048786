/*
 * Finds out what draws by matching the renderer name from OpenGL with the cards that the system
 * lists. The facts lie in one shared record, which Read fills anew and the other functions
 * consult. Read and SharpenTilted need a current OpenGL context.
 */
#include "engine/draw/GraphicsDevice.h"

#include <cstdlib>

#include <epoxy/gl.h>

#include "base/Files.h"

static GraphicsDevice& CurrentDevice() {
    static GraphicsDevice device;
    return device;
}

// The system's own numbers, such as "0x8086".
static int64_t ReadNumber(const std::string& folder, const char* name) {
    auto text = Files::Read(Files::Join(folder, name));
    // Base 0 lets the prefix decide: "0x8086" gives 32902, "4096" stays decimal. A file that can't
    // be read gives 0, which Read takes for a card that is not there.
    return text ? std::strtoll(text->c_str(), nullptr, 0) : 0;
}

static int ReadMemory(const std::string& folder) {
    if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info")) {
        GLint kilobytes = 0;
        glGetIntegerv(GL_GPU_MEMORY_INFO_DEDICATED_VIDMEM_NVX, &kilobytes);
        return kilobytes / 1024;
    }
    // From bytes to megabytes: 8589934592 becomes 8192.
    return static_cast<int>(ReadNumber(folder, "mem_info_vram_total") >> 20);
}

const GraphicsDevice& GraphicsDevice::Current() {
    return CurrentDevice();
}

void GraphicsDevice::Read(const std::string& cards) {
    GraphicsDevice& device = CurrentDevice();
    device = {};
    device.Name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    device.IsSoftware = device.Name.find("llvmpipe") != std::string::npos;
    if (device.IsSoftware)
        return;
    const bool isIntel = device.Name.find("Intel") != std::string::npos;
    // The first card that fits wins. If the renderer's name lacks "Intel", a card with vendor
    // 0x8086 is passed over; if none fits, both numbers stay 0.
    for (int number = 0; number < 4; ++number) {
        const std::string card = cards + "/card" + std::to_string(number) + "/device";
        const int vendor = static_cast<int>(ReadNumber(card, "vendor"));
        // Also without a listed card, because some drivers tell their memory all the same.
        device.MemoryInMegabytes = ReadMemory(card);
        // The processor's own graphics are listed, too, where another card draws.
        if (vendor == 0 || (vendor == Intel) != isIntel)
            continue;
        device.VendorId = vendor;
        device.DeviceId = static_cast<int>(ReadNumber(card, "device"));
        return;
    }
}

void GraphicsDevice::SharpenTilted(unsigned target) {
    constexpr float Samples = 8;
    if (!Current().IsSoftware && epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic"))
        glTexParameterf(target, GL_TEXTURE_MAX_ANISOTROPY_EXT, Samples);
}
