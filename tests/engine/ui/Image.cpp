/*
 * Draws one small generated picture in the different ways an image can show it, together with a
 * turned mask and a label in the world, and compares the screen with a single named picture.
 * MakeFrame supplies the sprite with borders, and a second sprite without borders shares its
 * texture. The helper in the test places the images in a grid, in the order in which they are
 * added.
 */
#include "engine/ui/Image.h"

#include <gtest/gtest.h>

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Mask.h"
#include "engine/ui/RawImage.h"
#include "tests/support/engine/TestScreen.h"

namespace {

// A frame 8 pixels wide around a field with a light diagonal.
Asset<Sprite> MakeFrame() {
    Picture picture(32, 32);
    for (int y = 0; y < 32; y++) {
        for (int x = 0; x < 32; x++) {
            // The distance to the nearest edge decides: at (7, 20) it is 7, which is frame, and at
            // (8, 8) it is 8, which is field.
            bool isFrame = std::min({x, y, 31 - x, 31 - y}) < 8;
            uint8_t* pixel = picture.At(x, y);
            pixel[0] = isFrame ? 200 : 40;
            pixel[1] = std::abs(x - y) < 2 ? 230 : 90;
            // Grows with the row up to 31 * 8 = 248, which still fits a byte. It shows which way
            // up the picture is drawn.
            pixel[2] = static_cast<uint8_t>(y * 8);
            pixel[3] = 255;
        }
    }
    auto sprite = Make<Sprite>(Make<Texture>(std::move(picture)));
    // Must match the 8 pixels of the frame, so that stretching leaves the corners as they are.
    sprite->SetBorder({8, 8, 8, 8});
    return sprite;
}

TEST(Images, DrawTheirSpritesInEveryWay) {
    TestScreen screen(640, 360);
    auto camera = screen.Add<Camera>("CameraUI");
    auto canvas = screen.Add<Canvas>("CanvasRoot");
    canvas->SetCamera(camera);
    auto framed = MakeFrame();
    auto plain = Make<Sprite>(framed->Texture());
    int count = 0;
    auto add = [&](const Asset<Sprite>& sprite) {
        auto image = screen.Add<Image>("Image", &canvas->Object());
        image->SetSprite(sprite);
        // Six to a row: the seventh image, with count 6, starts the second row at the left. Steps
        // of 105 and 90 leave gaps of 10 around 95 x 80.
        image->Rectangle().SetInsetAndSize(RectangleEdge::Left, 10 + 105 * static_cast<float>(count % 6), 95);
        image->Rectangle().SetInsetAndSize(RectangleEdge::Top, 10 + 90 * static_cast<float>(count / 6), 80);
        count++;
        return image;
    };
    add(nullptr)->SetColour({0.8f, 0.2f, 0.2f, 1});
    add(plain);
    add(framed);
    // The place is not square but the picture is, so keeping the aspect makes a visible
    // difference.
    add(plain)->SetPreservesAspect(true);
    add(plain)->SetKind(ImageKind::Tiled);
    auto turned = add(framed);
    turned->Rectangle().SetLocalEulerAngles({0, 0, 10});

    for (int fill = 0; fill < 6; fill++) {
        auto image = add(fill < 4 ? framed : plain);
        // Goes through the fills by number, 0 to 5, and so depends on the order of the enum. The
        // last two use the sprite without borders.
        image->SetFill(static_cast<ImageFill>(fill));
        image->SetFillAmount(0.7f);
    }

    // A turned mask cuts off what lies in it.
    auto mask = add(nullptr);
    mask->SetAlpha(0.2f);
    mask->Object().AddComponent<Mask>();
    mask->Rectangle().SetLocalEulerAngles({0, 0, 20});
    // A child of the mask, moved off its middle so that part of it crosses the turned edge and is
    // cut.
    auto masked = screen.Add<RawImage>("Masked", &mask->Object());
    masked->SetTexture(framed->Texture());
    masked->Rectangle().SetAnchoredPosition({30, 20});

    // A label that lies on no canvas stands in the world, here behind it.
    auto label = screen.Add<Label>("World");
    label->SetText("In the world");
    label->SetFontSize(6);
    label->Rectangle().SetSize({60, 10});
    label->Rectangle().SetPosition({10, -20, 120});
    label->Rectangle().SetEulerAngles({0, 45, 0});
    screen.Step();
    screen.ExpectLooksLike("Images");
}

}  // namespace
