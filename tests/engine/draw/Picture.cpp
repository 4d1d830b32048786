#include <fstream>

#include <gtest/gtest.h>

#include "engine/content/AssetCache.h"
#include "engine/draw/Sprite.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

// At four bytes a pixel these are 24 bytes from 0 to 230, each different, so swapped rows or
// channels show.
Picture MakePicture() {
    Picture picture(3, 2);
    for (size_t i = 0; i < picture.Pixels.size(); ++i)
        picture.Pixels[i] = static_cast<uint8_t>(i * 10);
    return picture;
}

// 2 x 2 pixels of 24 bits, from the bottom up unless the descriptor says otherwise. Kind 2 has them one by one, kind 10
// in packets.
std::string MakeTga(uint8_t kind, uint8_t descriptor, std::string_view pixels) {
    std::string file(18, '\0');
    file[2] = static_cast<char>(kind);
    file[12] = 2;
    file[14] = 2;
    file[16] = 24;
    file[17] = static_cast<char>(descriptor);
    return file + std::string(pixels);
}

TEST(Picture, SurvivesPng) {
    Picture picture = MakePicture();
    Picture read = Picture::Decode(picture.EncodePng());
    EXPECT_EQ(read.Width, 3);
    EXPECT_EQ(read.Height, 2);
    EXPECT_EQ(read.Pixels, picture.Pixels);
}

TEST(Picture, ReadsTga) {
    const std::string_view rows = "abcdefghijkl";
    // Pixels are stored blue, green, red, so the first one, abc, has c as its red. Row 0 of a
    // Picture is the bottom one: with 0x20 the file starts at the top, and the bottom row begins
    // with the third pixel, ghi.
    EXPECT_EQ(Picture::Decode(MakeTga(2, 0, rows)).At(0, 0)[0], 'c');
    EXPECT_EQ(Picture::Decode(MakeTga(2, 0x20, rows)).At(0, 0)[0], 'i');
    // Three alike, then one as it is.
    Picture packed = Picture::Decode(MakeTga(10, 0,
                                             std::string_view("\x82"
                                                              "abc\0def",
                                                              8)));
    // The run fills the bottom row and goes on into the next, so the single pixel def lands at (1,
    // 1).
    EXPECT_EQ(packed.At(0, 1)[0], 'c');
    EXPECT_EQ(packed.At(1, 1)[0], 'f');
}

TEST(Picture, BrokenFilesThrowTheReason) {
    std::string png = MakePicture().EncodePng();
    std::string huge = MakeTga(2, 0, "");
    // The upper bytes of its width and height.
    huge[13] = huge[15] = '\x7F';
    for (const std::string& file :
         {std::string(), std::string("no picture"), png.substr(0, png.size() / 2), png.substr(0, 20),
          std::string("\xFF\xD8\xFF\xE0 broken"), huge, MakeTga(10, 0, "\x82"), MakeTga(2, 0, "abc")})
        EXPECT_THROW(Picture::Decode(file), std::runtime_error) << file.size();
}

TEST(Texture, BrokenPictureShowsAStandInAndOneLine) {
    TestClient client;
    TestContent content;
    content.Write("pictures/UI/Close.png", "broken");
    auto texture = AssetCache::Load<Texture>("UI/Close");
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->Pixels().Pixels, Texture::StandIn()->Pixels().Pixels);
    EXPECT_EQ(client.TakeErrors().size(), 1u);

    EXPECT_EQ(Texture::Decode("broken", "Offer"), Texture::StandIn()) << "the shop shows another picture then";
    EXPECT_EQ(client.TakeErrors().size(), 1u);
}

TEST(Sprite, OnePictureLoadsAsTextureAndAsSprite) {
    TestClient client;
    TestContent content;
    content.Write("pictures/Frame.png", Picture(40, 20).EncodePng());
    content.Write("pictures/Frame.yaml", "{pivot: [0, 1], border: [4, 5, 6, 7]}");
    auto sprite = AssetCache::Load<Sprite>("Frame");
    ASSERT_TRUE(sprite);
    EXPECT_EQ(sprite->Texture(), AssetCache::Load<Texture>("Frame"));
    EXPECT_EQ(sprite->Size(), (Vector2{40, 20}));
    EXPECT_EQ(sprite->Pivot(), (Vector2{0, 1}));
    EXPECT_EQ(sprite->Border(), (Vector4{4, 5, 6, 7}));

    Sprite part(sprite->Texture(), {10, 5, 100, 10}, {0.5f, 0.5f});
    // Cut to the 40 x 20 texture: from x 10 only 30 of the 100 are left. As shares of the texture
    // that is 10/40, 5/20, 30/40 and 10/20.
    EXPECT_EQ(part.Rectangle(), (Rect{10, 5, 30, 10}));
    EXPECT_EQ(part.TexturePoints(), (Rect{0.25f, 0.25f, 0.75f, 0.5f}));
}

}  // namespace
