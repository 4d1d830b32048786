#pragma once

#include <string>

// Facts about the graphics device; 0 and empty where they are not known.
struct GraphicsDevice {
    static constexpr int Intel = 0x8086;

    std::string Name;
    int VendorId = 0;
    int DeviceId = 0;
    int MemoryInMegabytes = 0;
    // Draws on the processor.
    bool IsSoftware = false;

    static const GraphicsDevice& Current();
    // For the window that was just opened. `cards`: where the system lists them.
    static void Read(const std::string& cards = "/sys/class/drm");
    // Keeps the bound texture sharp where it is seen at an angle; too slow for a processor.
    static void SharpenTilted(unsigned target);
};
