#pragma once

#include <string>

// Facts about the graphics device; 0 and empty where they are not known.
struct GraphicsDevice {
    std::string Name;
    int VendorId = 0;
    int DeviceId = 0;
    int MemoryInMegabytes = 0;
    // Draws on the processor.
    bool IsSoftware = false;

    static const GraphicsDevice& Current();
    // For the window that was just opened.
    static void Read();
    // Keeps the bound texture sharp where it is seen at an angle; too slow for a processor.
    static void SharpenTilted(unsigned target);
};
