#include "tests/support/engine/TestScreen.h"

#include <algorithm>
#include <cstdlib>

#include <epoxy/gl.h>
#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Window.h"

namespace {

constexpr int Clearly = 24;

// Whether a point of A has clearly another colour than B there. Each version of the libraries that draw letters puts
// them a fraction of a point farther left or right, so a colour between those of the points beside it passes, too.
bool Differs(const Picture& a, const Picture& b, int x, int y) {
    const uint8_t *seen = a.At(x, y), *there = b.At(x, y);
    const uint8_t *left = b.At(std::max(x - 1, 0), y), *right = b.At(std::min(x + 1, b.Width - 1), y);
    for (int part = 0; part < 3; ++part) {
        auto [least, most] = std::minmax({left[part], there[part], right[part]});
        if (seen[part] < least - Clearly || seen[part] > most + Clearly)
            return true;
    }
    return false;
}

// Share of the points that differ clearly.
double DifferenceOf(const Picture& a, const Picture& b) {
    int differing = 0;
    for (int y = 0; y < a.Height; ++y) {
        for (int x = 0; x < a.Width; ++x)
            differing += Differs(a, b, x, y) || Differs(b, a, x, y);
    }
    return static_cast<double>(differing) / a.Width / a.Height;
}

}  // namespace

TestScreen::TestScreen(int width, int height) : TestClient({.Width = width, .Height = height}) {
    EXPECT_TRUE(Window::Open({.Width = width, .Height = height, .IsHidden = true}));
}

TestScreen::~TestScreen() {
    if (Window::IsOpen())
        EXPECT_EQ(glGetError(), static_cast<GLenum>(GL_NO_ERROR));
    Window::Close();
}

Picture TestScreen::TakePicture() {
    return Drawing::Screenshot();
}

void TestScreen::ExpectLooksLike(const std::string& name) {
    constexpr double MostDiffering = 0.002;
    Picture seen = TakePicture();
    std::string expectedFile = "tests/pictures/" + name + ".png", seenFile = "build/pictures/" + name + ".png";
    if (std::getenv("NEW_PICTURES"))
        seenFile = expectedFile;
    Files::MakeFolders(seenFile.substr(0, seenFile.rfind('/')));
    EXPECT_TRUE(Files::Write(seenFile, seen.EncodePng()));

    auto file = Files::Read(expectedFile);
    ASSERT_TRUE(file) << expectedFile << " is missing";
    Picture expected = Picture::Decode(*file);
    ASSERT_EQ(seen.Width, expected.Width);
    ASSERT_EQ(seen.Height, expected.Height);
    EXPECT_LE(DifferenceOf(seen, expected), MostDiffering) << seenFile << " does not look like " << expectedFile;
}
