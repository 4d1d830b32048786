#include "tests/support/engine/TestScreen.h"

#include <cstdlib>

#include <epoxy/gl.h>
#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Window.h"

namespace {

// Share of the points that differ clearly.
double DifferenceOf(const Picture& a, const Picture& b) {
    constexpr int Clearly = 24;
    size_t differing = 0;
    for (size_t i = 0; i < a.Pixels.size(); i += 4) {
        bool differs = false;
        for (size_t c = i; c < i + 3; ++c)
            differs = differs || std::abs(a.Pixels[c] - b.Pixels[c]) > Clearly;
        differing += differs;
    }
    return static_cast<double>(differing) * 4 / static_cast<double>(a.Pixels.size());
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

Picture TestScreen::Take() {
    return Drawing::Screenshot();
}

void TestScreen::ExpectLooksLike(const std::string& name) {
    constexpr double MostDiffering = 0.002;
    Picture seen = Take();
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
