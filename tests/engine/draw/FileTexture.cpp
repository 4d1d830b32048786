/*
 * Writes picture files, shows them as sprites on a small screen and reads the red of the middle
 * pixel to tell which one is seen. Upload and draw counts then show when a picture is sent to the
 * device again and when a hidden one is not painted at all. A file cut in half shows what takes
 * the place of a damaged picture.
 */
#include "engine/draw/FileTexture.h"

#include <gtest/gtest.h>

#include "engine/content/Workers.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/SpriteRenderer.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/engine/TestScreen.h"

namespace {

// One even red with full alpha. JPEG does not keep values exactly, so the tests allow a difference
// of 3.
std::string Plain(int width, int height, uint8_t red) {
    Picture picture(width, height);
    for (size_t i = 0; i < picture.Pixels.size(); i++)
        picture.Pixels[i] = i % 4 == 0 ? red : i % 4 == 3 ? 255 : 0;
    return picture.EncodeJpeg();
}

// Pictures on a screen of 64 by 64 units.
class FileTextureTest : public testing::Test {
protected:
    FileTextureTest() {
        camera->SetOrthographic(true);
        camera->SetOrthographicSize(32);
        camera->Transform().SetPosition({0, 0, -100});
    }

    Ref<SpriteRenderer> Show(const std::string& name, float depth = 0) {
        auto picture = screen.Add<SpriteRenderer>(name);
        picture->SetSprite(AssetCache::Load<Sprite>(name));
        picture->Transform().SetPosition({0, 0, depth});
        return picture;
    }
    static int RedAtMiddle() { return TestScreen::TakePicture().At(32, 32)[0]; }

    TestContent content;
    TestScreen screen{64, 64};
    // Made after the screen, whose member stands above it, and before the constructor's body sets
    // it up.
    Ref<Camera> camera = screen.Add<Camera>("Camera");
};

}  // namespace

TEST_F(FileTextureTest, LargePicturesLeaveTheDeviceWhenNobodySeesThemAndComeBack) {
    // Together they are more than the device keeps of what is out of sight.
    constexpr int Count = 8, FramesUntilForgotten = 130;
    std::vector<Ref<SpriteRenderer>> pictures;
    for (int i = 0; i < Count; i++) {
        // As plain pixels each picture takes 2048 * 1024 * 4 bytes, or 8 MiB, so the eight come to
        // 64 MiB. Reds from 100 to 170 tell them apart.
        content.Write("pictures/" + std::to_string(i) + ".jpg", Plain(2048, 1024, static_cast<uint8_t>(100 + 10 * i)));
        pictures.push_back(Show(std::to_string(i)));
        EXPECT_NEAR(RedAtMiddle(), 100 + 10 * i, 3);
        pictures.back()->Object().SetActive(false);
    }
    for (int frame = 0; frame < FramesUntilForgotten; frame++)
        screen.Step();

    auto bytesToShow = [&](int picture) {
        pictures[picture]->Object().SetActive(true);
        screen.Step();
        // Read before the pixel is checked, because taking a picture paints again and could change
        // the count.
        int64_t bytes = Drawing::Statistics().BytesUploaded;
        EXPECT_NEAR(RedAtMiddle(), 100 + 10 * picture, 3);
        pictures[picture]->Object().SetActive(false);
        return bytes;
    };
    EXPECT_GT(bytesToShow(0), 0);
    EXPECT_EQ(bytesToShow(Count - 1), 0) << "the last one seen is the last to go";
}

// In the atlas and outside of it. A worker finds out, the main thread waits for it.
TEST_F(FileTextureTest, ADamagedPictureIsReplacedByAStandIn) {
    Workers::UseThreads();
    constexpr int Brown = 98;
    for (int size : {300, 2048}) {
        const std::string file = Picture(size, size).EncodePng(), name = std::to_string(size);
        // Keeps the start of the file and drops the second half, so it still looks like a PNG
        // until its pixels are read.
        content.Write("pictures/" + name + ".png", file.substr(0, file.size() / 2));
        auto picture = Show(name);
        EXPECT_EQ(RedAtMiddle(), Brown) << size;
        EXPECT_EQ(screen.TakeErrors().size(), 1u) << size;
        // Hidden, so that the middle pixel of the next round belongs to the other size.
        picture->Object().SetActive(false);
    }
}

TEST_F(FileTextureTest, NothingIsPaintedBehindAPictureThatFillsTheScreen) {
    content.Write("pictures/Far.jpg", Plain(640, 640, 50));
    content.Write("pictures/Near.jpg", Plain(640, 640, 200));
    Show("Far", 5);
    auto near = Show("Near");
    near->Transform().SetLocalScale({10, 10, 1});
    auto front = screen.Add<Camera>("Front");
    front->SetOrthographic(true);
    front->SetOrthographicSize(32);
    front->SetOrder(1);
    front->SetClear(CameraClear::DepthOnly);
    front->Transform().SetPosition({0, 0, -100});

    auto draws = [this] {
        screen.Step();
        return Drawing::Statistics().DrawCalls;
    };
    EXPECT_EQ(draws(), 1);
    EXPECT_NEAR(RedAtMiddle(), 200, 3);
    // Both pictures for both cameras.
    near->SetColour(Colour::White.WithAlpha(0.5f));
    // Two pictures times two cameras: seen through the near one, the far one counts again.
    EXPECT_EQ(draws(), 4);
    // Half of 200 over half of 50 gives about 125.
    EXPECT_LT(RedAtMiddle(), 190);
}
