/*
 * Paints small scenes, reads the pixels back and compares them with expected colours or with a
 * second painting of the same scene. Other tests step a frame and read Drawing::Statistics to see
 * what it cost. Content comes from renderers, from drawables that fill a DrawList when asked, or
 * from the overlay. The tests of kept pictures change the quality level to force a full repaint,
 * and use that as the measure for a frame of which only parts were painted.
 */
#include <algorithm>
#include <array>
#include <set>

#include <SDL.h>
#include <epoxy/gl.h>
#include <gtest/gtest.h>

#include "base/DeviceSleep.h"
#include "engine/Engine.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Light.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/QualityLevels.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Shader.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/TextLayout.h"
#include "engine/draw/Window.h"
#include "tests/support/engine/TestScreen.h"

namespace {

constexpr Colour Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1};
constexpr int Opaque = 2000, Transparent = Material::TransparentOrder;
// Levels of quality. They smooth edges differently, so after each change the whole screen is painted anew.
constexpr int VeryLow = 0, High = 3;

// One world unit is one pixel here: an orthographic size of 50 is half the height, so 100 units
// fill 100 pixels. The camera stands at z = -100 and looks towards larger z, so a smaller z is
// nearer.
class DrawingTest : public testing::Test {
protected:
    DrawingTest() {
        camera = screen.Add<Camera>("Camera");
        camera->SetOrthographic(true);
        camera->SetOrthographicSize(50);
        camera->Transform().SetPosition({0, 0, -100});
    }

    // Each square gets a material of its own, so that setting its order does not move the other
    // squares.
    Ref<MeshRenderer> AddSquare(const Colour& colour, const Vector3& position, int order, float size = 20) {
        auto square = screen.Add<MeshRenderer>();
        square->SetMesh(Mesh::Quad());
        square->SetColour(colour);
        auto material = Make<Material>();
        material->SetOrder(order);
        square->SetSharedMaterial(material);
        square->Transform().SetPosition(position);
        square->Transform().SetLocalScale({size, size, size});
        return square;
    }

    // In units around the middle of the screen.
    static std::string At(const Picture& picture, int x, int y) {
        // World point (0, 0) is pixel (50, 50), and y counts upwards in both.
        const uint8_t* pixel = picture.At(50 + x, 50 + y);
        std::string text;
        // Writes one sign for each of red, green and blue: a capital above 200, a small letter
        // from 51 to 200, a dash below. A pixel of 128, 0, 0 reads "r--". The wide steps leave
        // room for rounding and soft edges.
        for (int c = 0; c < 3; ++c)
            text += pixel[c] > 200 ? "RGB"[c] : pixel[c] > 50 ? "rgb"[c] : '-';
        return text;
    }
    std::string AtMiddle() { return At(TestScreen::TakePicture(), 0, 0); }

    // Has to stand before the camera: members are destroyed from last to first, so the reference
    // goes before the screen it came from.
    TestScreen screen{100, 100};
    Ref<Camera> camera;
};

TEST_F(DrawingTest, OpaqueSurfacesCoverEachOtherByDepth) {
    // Red is one unit nearer and stays on top although green is added after it and has another
    // order.
    AddSquare(Red, {0, 0, -1}, Opaque);
    AddSquare(Green, {0, 0, 0}, Material::LastOpaqueOrder);
    EXPECT_EQ(AtMiddle(), "R--");
    // Also what mixes with its surroundings, when it lies behind.
    AddSquare(Blue, {0, 0, 1}, Transparent);
    EXPECT_EQ(AtMiddle(), "R--");
}

TEST_F(DrawingTest, TransparentSurfacesGoByOrderThenFromFarToNear) {
    // Both have the same order, so the farther green is painted first and red covers it, whichever
    // was added first.
    AddSquare(Red, {0, 0, -1}, Transparent);
    AddSquare(Green, {0, 0, 1}, Transparent);
    EXPECT_EQ(AtMiddle(), "R--");
    // Blue is the farthest of the three, yet its order is one higher, so it is painted last. Depth
    // does not hold it back, because the transparent squares before it left none.
    AddSquare(Blue, {0, 0, 2}, Transparent + 1);
    EXPECT_EQ(AtMiddle(), "--B");
}

// Lets a test decide by a function what is drawn. It shows itself on construction and calls the
// function again whenever it is asked to draw, so what the function captures by reference must
// outlive the sheet, and changes to it appear in a later frame.
class Sheet : public Drawable {
public:
    explicit Sheet(std::function<void(DrawList&)> draw) : _draw(std::move(draw)) { Show(); }
    void Draw(DrawList& list) override { _draw(list); }

private:
    std::function<void(DrawList&)> _draw;
};

// Corners run from the lower left over the upper left and upper right to the lower right. The
// rectangle is a corner and a size, so {-10, -10, 20, 20} reaches from -10 to 10. The texture is
// shown whole.
DrawQuad MakeQuad(const Rect& rect, const Colour& colour) {
    Vector2 low = rect.Min(), high = rect.Max();
    return {{Vector3(low), Vector3(low.x, high.y), Vector3(high), Vector3(high.x, low.y)}, {0, 0, 1, 1}, colour};
}

TEST_F(DrawingTest, SurfacesOfOneDistanceKeepTheirOrder) {
    Sheet sheet([](DrawList& list) {
        // Red and green tie at distance 5, so the later one, green, covers the earlier. Blue comes
        // last in the list but lies farther away at 6, and is painted before both.
        list.Add(MakeQuad({-10, -10, 20, 20}, Red), {.Distance = 5});
        list.Add(MakeQuad({-10, -10, 20, 20}, Green), {.Distance = 5});
        list.Add(MakeQuad({-10, -10, 20, 20}, Blue), {.Distance = 6});
    });
    EXPECT_EQ(AtMiddle(), "-G-");
}

TEST_F(DrawingTest, ClipAreasCutTurnedPicturesToo) {
    // The first area keeps x from 0 to 40, the second y from 0 to 40. A point has to lie in both,
    // which leaves the upper right quarter.
    const ClipArea areas[] = {{{Vector3(0, -40), Vector3(0, 40), Vector3(40, 40), Vector3(40, -40)}},
                              {{Vector3(-40, 0), Vector3(-40, 40), Vector3(40, 40), Vector3(40, 0)}}};
    Sheet sheet([&](DrawList& list) {
        // A square standing on its corner, which covers the points where |x| + |y| is at most 30.
        // (5, 5) is inside. (20, 20) passes both clip areas but has the sum 40, so it shows that
        // the diamond's own edge still counts.
        DrawQuad diamond{{Vector3(-30, 0), Vector3(0, 30), Vector3(30, 0), Vector3(0, -30)}, {0, 0, 1, 1}, Red};
        list.Add(diamond, {.Clip = areas});
    });
    Picture picture = TestScreen::TakePicture();
    EXPECT_EQ(At(picture, 5, 5), "R--");
    for (auto [x, y] : {std::pair{-5, 5}, {5, -5}, {-5, -5}, {20, 20}})
        EXPECT_EQ(At(picture, x, y), "---") << x << " " << y;
}

TEST_F(DrawingTest, ClipAreasFadeOutTowardsAnEdge) {
    // The last number fades the upper half of the area, so the colour begins to go at y = 0 and is
    // gone at 40. At 20 about half is left, which reads as a small letter, and at 38 about a
    // twentieth, which reads as a dash.
    const ClipArea area[] = {
        {{Vector3(-40, -40), Vector3(-40, 40), Vector3(40, 40), Vector3(40, -40)}, {0, 0, 0, 0.5f}}};
    Sheet sheet([&](DrawList& list) { list.Add(MakeQuad({-50, -50, 100, 100}, Red), {.Clip = area}); });
    Picture picture = TestScreen::TakePicture();
    for (auto [y, colour] : {std::pair{-39, "R--"}, {-2, "R--"}, {20, "r--"}, {38, "---"}})
        EXPECT_EQ(At(picture, 0, y), colour) << y;
}

TEST_F(DrawingTest, CamerasDrawTheirLayersInTheirOrder) {
    // Red lies behind green. It can come out on top only through a camera that draws it later and
    // does not compare it with green's depth.
    AddSquare(Red, {0, 0, 0}, Opaque)->Object().SetLayer(Layers::UI3D);
    AddSquare(Green, {0, 0, -1}, Opaque);
    camera->SetLayerMask(Layers::MaskOf({Layers::Default}));
    EXPECT_EQ(AtMiddle(), "-G-");

    auto above = screen.Add<Camera>();
    above->SetOrthographic(true);
    above->Transform().SetPosition({0, 0, -100});
    above->SetOrder(1);
    above->SetLayerMask(Layers::MaskOf({Layers::UI3D}));
    // Keeps the colours that the first camera painted but forgets their depth. With the old depth,
    // green at z = -1 would hide red at z = 0.
    above->SetClear(CameraClear::DepthOnly);
    EXPECT_EQ(AtMiddle(), "R--");
    above->SetEnabled(false);
    EXPECT_EQ(AtMiddle(), "-G-");
}

TEST_F(DrawingTest, OverlayIsMeasuredInPixelsAndHidesAllElse) {
    AddSquare(Green, {0, 0, -50}, Transparent + 1000);
    EXPECT_EQ(AtMiddle(), "-G-");
    // In pixels the square reaches from 40 to 60 and covers the middle at 50. Measured in world
    // units it would begin at 40 and miss it.
    Drawing::SetOverlay([](DrawList& list) { list.Add(MakeQuad({40, 40, 20, 20}, Red), {}); });
    EXPECT_EQ(AtMiddle(), "R--");
}

TEST_F(DrawingTest, PictureOfACameraStays) {
    auto target = Texture::MakeTarget(64, 64);
    // The camera shows 100 units on 64 pixels, so 50 units around the middle cover pixels 16 to
    // 48. That puts (32, 32) inside the square and (1, 1) outside.
    auto square = AddSquare(Red, {0, 0, 0}, Transparent, 50);
    camera->SetBackground(Colour::Clear);
    camera->SetTarget(target);
    camera->DrawNow();
    camera->SetTarget(nullptr);
    // With the square hidden, red on the screen can come only from the picture kept in the target.
    square->Object().SetActive(false);

    Picture picture = target->ReadPicture();
    EXPECT_EQ(picture.At(32, 32)[0], 255);
    EXPECT_EQ(picture.At(32, 32)[3], 255);
    // The background was clear, so alpha stays 0 wherever nothing was painted.
    EXPECT_EQ(picture.At(1, 1)[3], 0);
    Sheet sheet(
        [&](DrawList& list) { list.Add(MakeQuad({-50, -50, 100, 100}, Colour::White), {.Texture = target.Get()}); });
    EXPECT_EQ(AtMiddle(), "R--");
}

TEST_F(DrawingTest, NothingIsPaintedWhileTheWindowIsMinimised) {
    const auto square = AddSquare(Red, {0, 0, 0}, Opaque);
    for (const bool isMinimised : {false, true, false}) {
        Engine::SetPaused(isMinimised);
        // Gives each frame something new to paint. A screen that rests may need no draw call at
        // all, and then a count of 0 would not tell a minimised window from an idle one.
        square->Transform().Translate({1, 0, 0});
        screen.Step();
        EXPECT_EQ(Drawing::Statistics().DrawCalls == 0, isMinimised);
    }
}

TEST_F(DrawingTest, MeshesDrawnOnceAreGoneInTheNextFrame) {
    // Takes up the work left from before, so that the counts below belong to the frames under
    // test.
    screen.Step();
    int notices = 0;
    Camera::OnBeforeDraw->Add([&](Camera& drawing) {
        EXPECT_EQ(&drawing, camera.Get());
        // Only the first notice draws. The second just counts, so if anything is still painted
        // then, it was left over from the frame before.
        if (notices++ > 0)
            return;
        Matrix4 place = Matrix4::FromPose({}, Quaternion::Identity, {20, 20, 20});
        MeshRenderer::DrawOnce(Mesh::Quad(), place, nullptr, Layers::Default, &drawing);
    });
    screen.Step();
    // The sum is 1 only if the mesh is counted once, either as a call of its own or as a quad, and
    // nothing else is drawn.
    EXPECT_EQ(Drawing::Statistics().Quads + Drawing::Statistics().DrawCalls, 1);
    screen.Step();
    EXPECT_EQ(Drawing::Statistics().DrawCalls, 0);
    // The camera gives notice in the second frame too, although that one ends up with nothing to
    // paint.
    EXPECT_EQ(notices, 2);
}

// Fourteen pictures and four texts on one card.
class Card : public Drawable {
public:
    // Widths run from 20 to 33 and the bytes from 255 down to 125, so no two pictures are alike
    // and none can stand in for another.
    Card() {
        for (int i = 0; i < 14; ++i) {
            Picture picture(20 + i, 20);
            std::fill(picture.Pixels.begin(), picture.Pixels.end(), static_cast<uint8_t>(255 - 10 * i));
            _pictures.push_back(Make<Texture>(std::move(picture)));
        }
        for (const char* text : {"Name", "12", "<b>Guard</b>", "<color=#FF0000>Ward</color>"}) {
            _texts.emplace_back().SetText(text);
            _texts.back().SetFormat({.Size = 12});
        }
        Show();
    }

    // Both x and y are stepped before they are used: the pictures start at -37 and end at 2,
    // overlapping each other, and the texts stand at heights 10 to 40.
    void Draw(DrawList& list) override {
        float x = -40;
        for (const auto& picture : _pictures)
            list.Add(MakeQuad({x += 3, -40, 20, 60}, Colour::White), {.Texture = picture.Get()});
        float y = 0;
        for (TextLayout& text : _texts)
            list.Add(text, Matrix4::FromPose({-30, y += 10}, Quaternion::Identity, Vector3::One), Colour::White, {});
    }

private:
    std::vector<Asset<Texture>> _pictures;
    std::vector<TextLayout> _texts;
};

TEST_F(DrawingTest, CardIsOneCallAndAnIdleScreenCostsNothingElse) {
    Card card;
    // The first frame pays for everything: pixels are uploaded and the four texts are drawn.
    // Still, fourteen textures and four texts go out in a single call.
    screen.Step();
    EXPECT_GT(Drawing::Statistics().BytesUploaded, 0);
    EXPECT_EQ(Drawing::Statistics().TextsDrawn, 4);
    EXPECT_EQ(Drawing::Statistics().DrawCalls, 1);
    screen.Step();
    const DrawStatistics& idle = Drawing::Statistics();
    EXPECT_LE(idle.DrawCalls, 1);
    // The quads are counted although nothing is made anew, and each of these short texts counts as
    // one.
    EXPECT_EQ(idle.Quads, 14 + 4);
    EXPECT_EQ(idle.TextsLaidOut, 0);
    EXPECT_EQ(idle.TextsDrawn, 0);
    EXPECT_EQ(idle.BytesUploaded, 0);
}

TEST_F(DrawingTest, OnlyTheVisiblePartOfALongTextIsDrawn) {
    std::string terms;
    for (int line = 0; line < 3000; ++line)
        terms += "Line " + std::to_string(line) + "\n";
    TextLayout text;
    text.SetText(terms);
    text.SetFormat({.Size = 20});
    // The window onto the text is 30 units high, from y = 0 to 30, which is rows 50 to 80 of the
    // picture.
    const ClipArea view[] = {{{Vector3(-50, 0), Vector3(-50, 30), Vector3(50, 30), Vector3(50, 0)}}};
    float scrolled = 0;
    Sheet sheet([&](DrawList& list) {
        list.Add(text, Matrix4::FromPose({-50, scrolled}, Quaternion::Identity, Vector3::One), Colour::White,
                 {.Clip = view});
    });
    screen.Step();
    // A long text is drawn in strips; all of this one would be more than a hundred.
    EXPECT_LE(Drawing::Statistics().TextsDrawn, 1);
    // Moves the text far up, so that a part from its inside stands in the view. Two strips may
    // meet there, so one more is allowed than at the start.
    scrolled = 30000;
    screen.Step();
    EXPECT_LE(Drawing::Statistics().TextsDrawn, 2);
    Picture picture = TestScreen::TakePicture();
    // Only the soft edges of letters are neither 0 nor 255.
    auto isLit = [&](int from, int to) {
        // Goes through the bytes of whole rows from the first up to, but not including, the last.
        return std::any_of(picture.At(0, from), picture.At(0, to), [](uint8_t part) { return part > 0 && part < 255; });
    };
    EXPECT_TRUE(isLit(50, 80));
    // Rows 49 and 80 are left out of both checks because they touch the edges of the clip area.
    EXPECT_FALSE(isLit(0, 49) || isLit(81, 99));
}

TEST_F(DrawingTest, MoreThanAPageOfPicturesStaysOneCall) {
    // Three steps for each of three colours give 27 different pictures, each as large as the atlas
    // accepts.
    constexpr std::array Bytes = {0x00, 0x60, 0xFF};
    std::vector<Asset<Texture>> textures;
    for (int red : Bytes) {
        for (int green : Bytes) {
            for (int blue : Bytes) {
                Picture picture(Atlas::LargestPicture, Atlas::LargestPicture);
                for (size_t i = 0; i < picture.Pixels.size(); i += 4)
                    std::copy_n(std::array{red, green, blue, 0xFF}.begin(), 4, &picture.Pixels[i]);
                textures.push_back(Make<Texture>(std::move(picture)));
            }
        }
    }
    // Whatever was drawn outside of a frame counts for the first one.
    screen.Step();
    // Puts the pictures side by side in stripes 3 units wide. All 27 take 81 of the 100 units, so
    // each can be seen.
    Sheet sheet([&](DrawList& list) {
        for (size_t i = 0; i < textures.size(); ++i)
            list.Add(MakeQuad({static_cast<float>(i) * 3 - 50, -5, 3, 10}, Colour::White),
                     {.Texture = textures[i].Get()});
    });
    screen.Step();
    EXPECT_EQ(Drawing::Statistics().DrawCalls, 1);

    Picture seen = TestScreen::TakePicture();
    for (int i = 0; i < 27; ++i) {
        // The number of a picture is 9 * red + 3 * green + blue, as the loops above made it. For
        // 14 that gives 14 / 9 = 1, 14 / 3 % 3 = 1 and 14 % 3 = 2, so "rgB". The middle step, 0x60
        // = 96, reads as a small letter.
        std::string expected{"-rR"[i / 9], "-gG"[i / 3 % 3], "-bB"[i % 3]};
        // The stripe of picture i starts at 3 * i - 50, so this looks at the middle one of its
        // three pixels.
        EXPECT_EQ(At(seen, 3 * i - 49, 0), expected) << i;
    }
}

TEST_F(DrawingTest, ALostDeviceChangesNothing) {
    Card card;
    auto material = Make<Material>("Card/Part");
    AddSquare(Colour::White, {20, 20, 0}, Opaque)->SetSharedMaterial(material);
    Picture before = TestScreen::TakePicture();
    // Opening the window again stands for the loss. Card, texts and material were made before it
    // and have to look the same, byte for byte, without the test touching them.
    ASSERT_TRUE(Window::Open({.Width = 100, .Height = 100, .IsHidden = true}));
    EXPECT_EQ(TestScreen::TakePicture().Pixels, before.Pixels);
}

TEST_F(DrawingTest, PicturesFollowTheSizeOfTheWindowAndEndWithIt) {
    Card card;
    EXPECT_EQ(TestScreen::TakePicture().Width, 100);
    Screen::SetResolution(60, 40);
    screen.Step();
    EXPECT_EQ(TestScreen::TakePicture().Width, 60);
    Window::Close();
    // A frame without a window must still run through; there is just no picture to take
    // afterwards.
    screen.Step();
    EXPECT_TRUE(TestScreen::TakePicture().IsEmpty());
}

// Only what changes is painted anew, and must not leave anything of the frame before.
TEST(KeptPictures, AreThoseOfAWholeNewFrame) {
    // Two cameras paint the screen one above the other and a third paints a texture that both of
    // them show. Each turn makes one change, takes the picture, then forces full repaints and
    // demands the same bytes.
    TestScreen screen(300, 200);
    auto far = screen.Add<Camera>("Far"), near = screen.Add<Camera>("Near"), aside = screen.Add<Camera>("Aside");
    for (const Ref<Camera>& camera : {far, near, aside})
        camera->Transform().SetPosition({0, 0, -100});
    far->SetBackground(Blue);
    near->SetOrder(1);
    near->SetClear(CameraClear::DepthOnly);

    auto target = Texture::MakeTarget(16, 16);
    aside->SetTarget(target);
    // Being disabled, it paints only when DrawNow is called. Until then the others go on showing
    // its earlier picture, even if the colour has changed.
    aside->SetEnabled(false);
    auto film = Make<Texture>(Picture(8, 8));
    auto shining = Make<Material>("Card/Part"), resting = Make<Material>("Card/Part");
    shining->SetFloat("_PremiumSwitch", 1);
    TextLayout clock;
    float x = 0;
    int turn = 0;
    Colour colour = Red;
    // Called for each camera with a list of its own. Only the far camera gets the clock, so the
    // two have different things to keep.
    auto draw = [&](DrawList& list) {
        // This camera paints into the texture that is drawn further down. Without the early return
        // it would read from its own target, which OpenGL leaves undefined.
        if (list.ForCamera() == aside.Get())
            return list.Add(MakeQuad({-50, -50, 100, 100}, colour), {});
        list.Add(MakeQuad({-50, -20, 30, 30}, Colour::White), {.Texture = film.Get()});
        list.Add(MakeQuad({20, -20, 10, 10}, Colour::White),
                 {.Material = turn % 3 == 0 ? shining.Get() : resting.Get()});
        // Half transparent, so a place that is painted twice, or not cleared first, shows a wrong
        // mixture of colours.
        list.Add(MakeQuad({x, x / 2, 20, 10}, colour), {.Distance = 1, .Alpha = 0.5f});
        if (list.ForCamera() == far.Get())
            list.Add(clock, Matrix4::FromPose({-30, 20}, Quaternion::Identity, Vector3::One), Colour::White, {});
        list.Add(MakeQuad({-10, -30, 5, 5}, Colour::White), {.Texture = target.Get()});
        // Nothing at all, as the last thing of a frame.
        list.Add(std::span<const MeshVertex>(), std::span<const uint16_t>(), {.Distance = -1});
    };
    Sheet sheet(draw);
    bool isCovered = false;
    Drawing::SetOverlay([&](DrawList& list) {
        if (isCovered)
            list.Add(MakeQuad({100, 50, 100, 100}, Green), {.Alpha = 0.5f});
    });
    const std::function<void()> changes[] = {
        [&] { x += 7; },
        [&] { colour = Green; },
        [&] { clock.SetText("12:0" + std::to_string(turn % 10)); },
        [&] { film->SetPicture(Picture(8, 8)); },
        [&] { resting->SetColour("_Color", {0.1f * static_cast<float>(turn % 10), 0, 1}); },
        [&] { far->SetBackground({0, 0.05f * static_cast<float>(turn), 0}); },
        [&] { near->Transform().SetPosition({0.3f * static_cast<float>(turn), 0, -100}); },
        [&] { aside->DrawNow(); },
        [] {},
    };
    // Nine changes take turns, and a frame is stepped on even turns only. As 9 is odd, a change
    // that had its own step at one turn comes without it nine turns later: x moves at turn 0 with
    // a step and at turn 9 without.
    for (; turn < 40; ++turn) {
        const int quality = turn < 20 ? VeryLow : High;
        QualityLevels::Set(quality);
        changes[static_cast<size_t>(turn) % std::size(changes)]();
        isCovered = false;
        // On even turns the change is painted first and the overlay comes over a finished frame.
        // On odd turns both arrive in the same frame.
        if (turn % 2 == 0)
            screen.Step();
        isCovered = true;
        Picture kept = TestScreen::TakePicture();
        // Goes to the other level and back, taking a picture at each, so that neither change is
        // passed over. The level ends where it began; otherwise the edges would differ from those
        // in the kept picture.
        for (int next : {quality == High ? VeryLow : High, quality}) {
            QualityLevels::Set(next);
            TestScreen::TakePicture();
        }
        // Compared inside ASSERT_TRUE, since a failure would otherwise print the 240000 bytes of
        // both pictures.
        ASSERT_TRUE(TestScreen::TakePicture().Pixels == kept.Pixels) << "after change " << turn;
    }
    // The overlay refers to a local variable of this test, so it must not stay behind when the
    // test ends.
    Drawing::SetOverlay({});
}

// A light, a ground and a camera 5 units above it. The cards stand upright at z = 0, in the same
// plane as the camera, so they are seen edge on and it is mostly their shadows that change the
// picture.
struct ShadowTable {
    ShadowTable() {
        Screen.Add<Light>()->Transform().SetEulerAngles({55, -40, 0});
        auto camera = Screen.Add<Camera>();
        camera->Transform().SetPosition({0, 5, 0});
        // Looks down with a tiny lean. Straight down would be parallel to the up direction and
        // leave open how the picture is turned.
        camera->Transform().LookAt({0, 0, 0.01f});
        auto table = Screen.Add<MeshRenderer>();
        table->SetMesh(Mesh::Ground());
        table->SetSharedMaterial(Make<Material>("Surface/Lit"));
    }
    Ref<MeshRenderer> AddCard() {
        auto card = Screen.Add<MeshRenderer>();
        card->SetMesh(Mesh::RoundedRectangle({1, 1}, 0.1f));
        card->SetSharedMaterial(Make<Material>("Surface/Lit"));
        card->SetCastsShadows(true);
        return card;
    }

    TestScreen Screen{300, 200};
};

TEST(KeptPictures, ShowAShadowWhereItsCardWent) {
    // Builds a new scene for each call and takes a picture at every stop, so that there is
    // something kept to go wrong. A shadow left behind at 0 would make the way over 0 differ from
    // the direct way to 1.
    auto lookAfter = [](std::initializer_list<float> way) {
        ShadowTable table;
        table.AddCard()->Transform().SetPosition({-1, 1, 0});
        const Ref<MeshRenderer> second = table.AddCard();
        for (float x : way) {
            second->Transform().SetPosition({x, 1, 0});
            table.Screen.Step();
            TestScreen::TakePicture();
        }
        return TestScreen::TakePicture();
    };
    EXPECT_TRUE(lookAfter({0, 1}).Pixels == lookAfter({1}).Pixels);
}

TEST(KeptPictures, FollowShadows) {
    ShadowTable table;
    TestScreen& screen = table.Screen;
    const Ref<MeshRenderer> card = table.AddCard();
    Picture last;
    for (float x : {0.f, 0.f, 0.5f, 1.f}) {
        card->Transform().SetPosition({x, 1, 0});
        screen.Step();
        const Picture kept = TestScreen::TakePicture();
        // Equal only in the second round, when the card is at 0 again. In the first there is
        // nothing to compare with, and at 0.5 and 1 the shadow has to have moved.
        EXPECT_EQ(kept.Pixels == last.Pixels, x == 0 && !last.IsEmpty());
        last = kept;
    }
    // Going to another level and back paints everything anew, which must give the picture that was
    // kept.
    QualityLevels::Set(VeryLow);
    TestScreen::TakePicture();
    QualityLevels::Set(High);
    EXPECT_TRUE(TestScreen::TakePicture().Pixels == last.Pixels);
}

// Also where a camera above has painted since, with a depth of its own.
TEST(KeptPictures, KnowWhatLiesBehindAnother) {
    TestScreen screen(300, 200);
    QualityLevels::Set(VeryLow);
    auto far = screen.Add<Camera>("Far"), near = screen.Add<Camera>("Near");
    for (const Ref<Camera>& camera : {far, near}) {
        camera->SetOrthographic(true);
        camera->SetOrthographicSize(100);
        camera->Transform().SetPosition({0, 0, -100});
    }
    near->SetOrder(1);
    near->SetClear(CameraClear::DepthOnly);
    float x = 60;
    bool glows = false;
    Sheet sheet([&](DrawList& list) {
        if (list.ForCamera() == near.Get()) {
            // Stays in a corner, so the near camera still has something to paint after its blue
            // square has left the screen.
            list.Add(MakeQuad({-150, -100, 60, 50}, Green), {});
            return list.Add(MakeQuad({x, 0, 20, 20}, Blue), {.Order = Transparent + 1});
        }
        list.Add(MakeQuad({-150, -100, 300, 200}, Red), {.Order = Opaque});
        // Behind the red, so nobody may see it.
        DrawQuad glow = MakeQuad({60, 0, 30, 30}, Blue);
        for (Vector3& corner : glow.Corners)
            corner.z = 1;
        if (glows)
            list.Add(glow, {});
    });
    // The square above rests, moves a little, and has left the place when the glow comes.
    for (float next : {60.f, 60.f, 61.f, 200.f}) {
        // The screen ends at 150 units to the right, so 200 takes the square out of sight in the
        // same frame in which the glow appears.
        x = next;
        glows = next == 200;
        screen.Step();
    }
    const Picture taken = TestScreen::TakePicture();
    // Lies in the glow, 60 to 90 across, and in every place where the blue square was seen, 60 to
    // 81. Blue here would mean either that the square left a trace or that the red's depth was no
    // longer known.
    const uint8_t* pixel = taken.At(150 + 70, 100 + 10);
    EXPECT_GT(pixel[0], 200);
    EXPECT_LT(pixel[2], 50);
}

// Only the driver of one maker loses them.
TEST_F(DrawingTest, PicturesThatADriverLosesInSleepComeBack) {
    // Static, so that the function below can use it without a capture; only a lambda without
    // captures turns into a plain function pointer.
    static const PFNGLGETSTRINGPROC real = epoxy_glGetString;
    epoxy_glGetString = [](GLenum name) {
        const bool isName = name == GL_VENDOR || name == GL_RENDERER;
        return isName ? reinterpret_cast<const GLubyte*>("NVIDIA") : real(name);
    };
    ASSERT_TRUE(Window::Open({.Width = 100, .Height = 100, .IsHidden = true}));
    Card card;
    const Picture before = TestScreen::TakePicture();
    // Takes the textures away behind the engine's back. OpenGL ignores numbers that are not in
    // use, so a plain run from 1 to 99 will do.
    for (GLuint texture = 1; texture < 100; ++texture)
        glDeleteTextures(1, &texture);
    // Makes sure that the loss can be seen; otherwise the last comparison would prove nothing.
    EXPECT_NE(TestScreen::TakePicture().Pixels, before.Pixels);
    MonotonicClock::SleepForTest(std::chrono::hours(8));
    EXPECT_EQ(TestScreen::TakePicture().Pixels, before.Pixels);
    // The pointer is shared by the whole process, so later tests would get the false name too.
    epoxy_glGetString = real;
}

TEST_F(DrawingTest, EnlargedWindowStaysOnTheScreen) {
    Screen::SetResolution(1000, 700);
    SDL_Rect window{}, display{};
    SDL_Window* shown = SDL_GL_GetCurrentWindow();
    SDL_GetWindowPosition(shown, &window.x, &window.y);
    SDL_GetWindowSize(shown, &window.w, &window.h);
    ASSERT_EQ(SDL_GetDisplayBounds(0, &display), 0);
    SDL_Rect seen{};
    // The part shared with the display is as large as the window only if no edge reaches beyond
    // it.
    SDL_IntersectRect(&window, &display, &seen);
    EXPECT_EQ(std::pair(seen.w, seen.h), std::pair(1000, 700));
}

TEST(ScreenSize, AWindowThatIsTooLargeKeepsItsShapeAndAFullScreenTakesTheLargest) {
    ASSERT_TRUE(Window::Open({.Width = 320, .Height = 200}));
    constexpr bool IsFullScreen = true;
    const Screen::Resolution largest = Screen::Resolutions().back();
    EXPECT_EQ(Screen::Fit({300, 200, 0}, !IsFullScreen), (Screen::Resolution{300, 200, 0}));
    // Twice too wide, so both sides are halved: if the largest is 1920 by 1080, a wish for 3840 by
    // 1080 becomes 1920 by 540. The same wish for a full screen gives 1920 by 1080.
    EXPECT_EQ(Screen::Fit({2 * largest.Width, largest.Height, 0}, !IsFullScreen),
              (Screen::Resolution{largest.Width, largest.Height / 2, 0}));
    EXPECT_EQ(Screen::Fit({2 * largest.Width, largest.Height, 0}, IsFullScreen), largest);
    Window::Close();
}

TEST_F(DrawingTest, EveryShaderWorksWithEachOfItsKeywords) {
    std::set<std::pair<const char*, const void*>> tried;
    for (const Shader& shader : Shader::All()) {
        // Shaders that share both code and keywords are tried once. The set compares addresses,
        // not text, so equal code stored twice would only be tried twice.
        if (!tried.emplace(shader.Code, shader.Keywords.data()).second)
            continue;
        // Runs one round more than there are keywords: each is switched on alone, and the last
        // round has none. Three keywords make four rounds.
        for (size_t keyword = 0; keyword <= shader.Keywords.size(); ++keyword) {
            auto square = AddSquare(Colour::White, {}, 0);
            auto material = Make<Material>(shader.Name);
            if (keyword < shader.Keywords.size())
                material->SetKeyword(shader.Keywords[keyword], true);
            square->SetSharedMaterial(material);
            screen.Step();
            EXPECT_EQ(screen.TakeErrors(), std::vector<std::string>()) << shader.Name;
            // Removed at once, so that an error in a later frame belongs to the shader named in
            // its message.
            SceneObject::DestroyNow(&square->Object());
        }
    }
}

}  // namespace
