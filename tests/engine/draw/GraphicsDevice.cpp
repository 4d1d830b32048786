/*
 * Lays out folders like those in which a system lists its graphics cards, pretends that a certain
 * renderer is drawing, and checks which card is taken for it.
 */
#include "engine/draw/GraphicsDevice.h"

#include <string>
#include <vector>

#include <epoxy/gl.h>
#include <gtest/gtest.h>

#include "base/Files.h"
#include "tests/support/engine/TestScreen.h"

TEST(GraphicsDevice, IsTheCardThatDraws) {
    TestScreen screen(16, 16);
    static const PFNGLGETSTRINGPROC real = epoxy_glGetString;
    // Static, because the replacement has to be a lambda without captures.
    static const char* drawing;
    epoxy_glGetString = [](GLenum name) {
        return name == GL_RENDERER ? reinterpret_cast<const GLubyte*>(drawing) : real(name);
    };
    const std::string intel = "0x8086", other = "0x10de";
    const struct {
        const char* Drawing;
        // As the system lists them. The first place may be empty.
        std::vector<std::string> Vendors;
        int Card;
    } rows[] = {
        {"GeForce RTX 3060/PCIe/SSE2", {intel, other}, 1},
        {"GeForce RTX 3060/PCIe/SSE2", {other, intel}, 0},
        {"Mesa Intel(R) HD Graphics 530 (SKL GT2)", {"", other, intel}, 2},
        {"llvmpipe (LLVM 15.0.6, 256 bits)", {other}, -1},
    };
    for (const auto& row : rows) {
        // The first two rows name the same renderer, so the first vendor is added to keep their
        // folders apart.
        const std::string cards = Files::Join(Files::PersistentFolder(), row.Drawing + row.Vendors.front());
        for (size_t i = 0; i < row.Vendors.size(); ++i) {
            const std::string card = Files::Join(cards, "card" + std::to_string(i) + "/device");
            Files::MakeFolders(card);
            Files::Write(Files::Join(card, "vendor"), row.Vendors[i]);
            // Each card's number is its place plus one, so place 2 reads as 3. A row with -1
            // expects 0, which no card has.
            Files::Write(Files::Join(card, "device"), std::to_string(i + 1));
        }
        drawing = row.Drawing;
        GraphicsDevice::Read(cards);
        EXPECT_EQ(GraphicsDevice::Current().DeviceId, row.Card + 1) << row.Drawing;
    }
    epoxy_glGetString = real;
}
