/*
 * Renders whole scenes and hands each to TestScreen::ExpectLooksLike under a name. The textures
 * are computed from formulas by MakeTexture, so a scene needs no picture files for them. Table
 * sets up camera, board and light in its constructor and then takes cards, whose texts are carried
 * by Print; two tests share it, while the other two look straight at a flat page. A change to a
 * formula, a position or a text changes the rendered picture.
 */
#include <cmath>

#include <gtest/gtest.h>

#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Light.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/PostProcessing.h"
#include "engine/draw/TextLayout.h"
#include "tests/support/engine/TestScreen.h"

namespace {

// Calls paint once for each pixel with the pixel's centre as shares of width and height, so two
// pixels across give a u of 0.25 and 0.75; v grows from the bottom up. Each channel must stay
// within 0 to 1: 1.02 would become 260 and wrap round to 4 in the byte.
template <class Paint>
Asset<Texture> MakeTexture(int width, int height, Paint paint) {
    Picture picture(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            float u = (static_cast<float>(x) + 0.5f) / static_cast<float>(width);
            float v = (static_cast<float>(y) + 0.5f) / static_cast<float>(height);
            Colour colour = paint(u, v);
            // Reads r and the three floats behind it as an array, so Colour has to keep its
            // channels in the order r, g, b, a.
            for (int c = 0; c < 4; ++c)
                picture.At(x, y)[c] = static_cast<uint8_t>(std::lround(255 * (&colour.r)[c]));
        }
    }
    return Make<Texture>(std::move(picture));
}

// 1 inside of a rectangle around the middle, 0 outside.
float Inside(float u, float v, float width, float height) {
    return std::abs(u - 0.5f) < width / 2 && std::abs(v - 0.5f) < height / 2 ? 1.f : 0.f;
}

// Texts printed onto whatever carries them.
class Print : public Renderer {
    DESCRIBED(Print, Renderer)

public:
    std::vector<TextLayout> Texts;

    // Boxes and font sizes are in the units of this object's own space, as Paint draws each text
    // with the object's world matrix.
    void Write(const std::string& text, const Rect& box, const TextFormat& format) {
        Texts.emplace_back().SetFormat(format);
        Texts.back().SetText(text);
        Texts.back().SetBox(box);
    }
    Bounds WorldBounds() const override { return {}; }
    void Paint(DrawList& list, DrawStyle style) override {
        for (TextLayout& text : Texts)
            list.Add(text, Transform().WorldMatrix(), Colour::White, style);
    }
};
DESCRIBE(Print) {}

// A camera, a wooden board and a light, to which cards can be added. It keeps a reference to the
// screen, which must therefore outlive it. The cards share the one front material made with the
// table, so a change to that material concerns all of them.
class Table {
public:
    explicit Table(TestScreen& screen) : _screen(screen) {
        _camera = screen.Add<Camera>();
        _camera->SetBackground({0.16f, 0.11f, 0.08f});
        _camera->SetFieldOfView(26);
        _camera->Transform().SetPosition({0, 5.2f, -5.6f});
        _camera->Transform().LookAt({0, 0, -0.1f});

        auto board = screen.Add<MeshRenderer>();
        board->SetMesh(Mesh::Ground());
        auto wood = Make<Material>("Surface/Lit");
        wood->SetTexture("_MainTex", MakeTexture(512, 512, [](float u, float v) {
                             // Some 14 broad stripes (90 / 2π), bent by the inner sine, with finer
                             // ones on top. Together they add or take at most 0.05, which keeps
                             // even the blue between 0.11 and 0.21.
                             float grain = 0.03f * std::sin(90 * v + 4 * std::sin(7 * u)) + 0.02f * std::sin(300 * v);
                             return Colour{0.38f + grain, 0.26f + grain, 0.16f + grain};
                         }));
        board->SetSharedMaterial(wood);
        board->Transform().SetPosition({0, -0.15f, 0});
        board->Transform().SetLocalScale({9, 1, 9});
        screen.Add<Light>()->Transform().SetEulerAngles({55, -40, 0});
    }

    // The card is 1.4 x 2 around its middle, and the boxes of its texts are measured from there.
    // The texts hang on child objects and so move and turn with the card. Negative z is the side
    // that is seen: the print lies 0.01 in front of the face and the numbers 0.02, since surfaces
    // in one plane would compete for the same depth.
    Ref<MeshRenderer> AddCard(const Vector3& position, const Vector3& angles) {
        auto card = _screen.Add<MeshRenderer>();
        card->SetMesh(Mesh::RoundedRectangle({1.4f, 2}, 0.1f));
        card->SetSharedMaterial(_front);
        card->SetCastsShadows(true);
        card->Transform().SetPosition(position);
        card->Transform().SetEulerAngles(angles);
        auto print = SceneObject::Make("Print", &card->Object())->AddComponent<Print>();
        print->Transform().SetLocalPosition({0, 0, -0.01f});
        TextFormat format{
            .Font = "Heading", .SmallestSize = 0.08f, .LargestSize = 0.16f, .Colour = {0.98f, 0.92f, 0.8f}};
        format.Alignment = TextAlignment::Centre;
        print->Write("Velvet Constable", {-0.6f, 0.75f, 1.2f, 0.2f}, format);
        // Assigning a whole format also drops the font and the range of sizes that let the name
        // shrink into its box.
        format = {.Size = 0.1f, .Colour = {0.2f, 0.13f, 0.07f}, .Alignment = TextAlignment::Centre};
        // From -0.9 to -0.3 in height, this box lies on the paper painted in MakeFront: v from
        // 0.04 to 0.36 is -0.92 to -0.28 on a card 2 high.
        print->Write("<b>Summon:</b> Give another creature in this lane +2/+2 and <color=#9C2A1A>Guard</color>.",
                     {-0.58f, -0.9f, 1.16f, 0.6f}, format);
        auto stats = Make<Material>("Text/Default");
        stats->SetOrder(2501);
        stats->SetFloat("_OutlineWidth", 0.06f);
        auto numbers = SceneObject::Make("Numbers", &card->Object())->AddComponent<Print>();
        numbers->Transform().SetLocalPosition({0, 0, -0.02f});
        numbers->SetSharedMaterial(stats);
        format = {.Font = "Heading", .Size = 0.32f, .Alignment = TextAlignment::Centre};
        numbers->Write("5", {-0.85f, 0.68f, 0.4f, 0.4f}, format);
        return card;
    }

private:
    static Asset<Material> MakeFront() {
        auto front = Make<Material>("Card/Front");
        front->SetTexture("_MainTex", MakeTexture(280, 400, [](float u, float v) {
                              float grain = 0.04f * std::sin(40 * u + 3 * std::sin(9 * v));
                              bool isPaper = v < 0.36f && Inside(u, v, 0.88f, 0.92f) > 0;
                              return isPaper ? Colour{0.9f + grain / 2, 0.83f + grain / 2, 0.7f}
                                             : Colour{0.45f + grain, 0.3f + grain, 0.17f};
                          }));
        front->SetTexture("_MaskTexture", MakeTexture(280, 400, [](float u, float v) {
                              // Red marks the window for the picture, green only the strips at its
                              // sides: at u 0.07 and v 0.6 the narrower Inside is 0, so both
                              // channels are 1, while at u 0.5 green falls to 0.
                              float window = v > 0.38f && v < 0.86f ? Inside(u, v, 0.88f, 1) : 0;
                              return Colour{window, window * (1 - Inside(u, v, 0.84f, 0.9f)), 0};
                          }));
        front->SetTexture("_CardImage", MakeTexture(256, 256, [](float u, float v) {
                              // The sun is 1 at (0.6, 0.6) and fades with the square of the
                              // distance. Red would reach 1.35 there, so it is held at 1 before
                              // MakeTexture turns it into a byte.
                              float sun = std::exp(-30 * ((u - 0.6f) * (u - 0.6f) + (v - 0.6f) * (v - 0.6f)));
                              bool isHill = v < 0.42f + 0.05f * std::sin(9 * u);
                              return isHill ? Colour{0.13f, 0.25f, 0.2f}
                                            : Colour{std::min(1.f, 0.35f + sun), 0.45f + 0.5f * sun, 0.6f};
                          }));
        front->SetTexture("_ColorMask", MakeTexture(28, 40, [](float u, float v) {
                              // At 28 x 40 the border is one pixel wide: the first column's centre
                              // is at u 0.018, outside of the limit at 0.05, and the second's at
                              // 0.054, inside.
                              return Colour{1 - Inside(u, v, 0.9f, 0.94f), 0, 0};
                          }));
        front->SetColour("_CardColor", {1, 0.55f, 0.4f});
        return front;
    }

    TestScreen& _screen;
    Ref<Camera> _camera;
    Asset<Material> _front = MakeFront();
};

TEST(Pictures, Texts) {
    TestScreen screen(640, 360);
    auto camera = screen.Add<Camera>();
    camera->SetOrthographic(true);
    // Half of the height of 360, with the camera over the middle of the page: one unit is one
    // pixel, and (0, 0) is the lower left corner.
    camera->SetOrthographicSize(180);
    camera->SetBackground({0.93f, 0.88f, 0.78f});
    camera->Transform().SetPosition({320, 180, -10});
    TextSprites::Set("coin", Make<Sprite>(MakeTexture(32, 32, [](float u, float v) {
                         // How many pixels this one is inside of a circle with a radius of 16;
                         // clamped, that gives an edge which fades over one pixel.
                         float edge = 16 - 32 * std::hypot(u - 0.5f, v - 0.5f);
                         return Colour{0.8f, 0.6f, 0.2f, std::clamp(edge, 0.f, 1.f)};
                     })));

    auto page = screen.Add<Print>();
    const Colour ink{0.2f, 0.13f, 0.07f};
    page->Write("Shadow in the Reeds", {20, 300, 600, 40}, {.Font = "Heading", .Size = 34, .Colour = ink});
    // The strike opens before the colour turns transparent and so keeps the ink: the letters
    // vanish and a bare line is left.
    page->Write(
        "<b>Summon:</b> Give a creature <color=#9C2A1A>Guard</color> and pay 3 <sprite name=coin>. "
        "<align=center><s><color=#00000000>mmmmmmmmmmmmmmm</color></s></align>"
        "<br><i>Last words:</i> <uppercase>für</uppercase> dich",
        {20, 180, 260, 100}, {.Size = 18, .Colour = ink});
    page->Write("Призыв: даёт существу +2/+2.<br>Łączność żółtych gęsi<br>Işığı söndür, ığdır<br>日本語の名前",
                {300, 180, 320, 100}, {.Size = 18, .Colour = ink, .Alignment = TextAlignment::TopRight});
    page->Write("Small print stays readable: 0123456789", {20, 140, 600, 20}, {.Size = 11, .Colour = ink});
    page->Write(
        "As large as fits", {20, 20, 280, 100},
        {.Font = "Heading", .SmallestSize = 10, .LargestSize = 90, .Colour = ink, .Alignment = TextAlignment::Centre});

    auto outlined = Make<Material>("Text/Default");
    outlined->SetFloat("_OutlineWidth", 0.05f);
    outlined->SetColour("_ShadowColor", {0, 0, 0, 0.4f});
    outlined->SetVector("_ShadowOffset", {0.06f, -0.08f, 0, 0});
    auto numbers = screen.Add<Print>();
    numbers->SetSharedMaterial(outlined);
    numbers->Transform().SetPosition({470, 60, 0});
    numbers->Transform().SetEulerAngles({0, 0, 12});
    // An empty box with centred text puts the middle of the text at the object's own position,
    // about which it is turned by 12 degrees.
    numbers->Write("+12", {0, 0, 0, 0},
                   {.Font = "Heading", .Size = 64, .Colour = {1, 0.85f, 0.5f}, .Alignment = TextAlignment::Centre});
    screen.ExpectLooksLike("Texts");
}

TEST(Pictures, Shaders) {
    TestScreen screen(640, 320);
    auto camera = screen.Add<Camera>();
    camera->SetOrthographic(true);
    camera->SetOrthographicSize(160);
    camera->SetBackground({0.25f, 0.25f, 0.3f});
    camera->Transform().SetPosition({320, 160, -10});
    auto art = MakeTexture(256, 256, [](float u, float v) {
        return Colour{0.3f + 0.6f * u, 0.4f + 0.3f * std::sin(12 * u) * std::cos(12 * v), 0.3f + 0.5f * v};
    });
    auto blob = MakeTexture(64, 64, [](float u, float v) {
        // Alpha reaches 0 at about 0.45 from the middle, before the edge at 0.5, so no square
        // outline shows.
        return Colour{1, 1, 1, std::clamp(1 - 2.2f * std::hypot(u - 0.5f, v - 0.5f), 0.f, 1.f)};
    });
    auto stripes = MakeTexture(64, 64, [](float u, float v) {
        // 6.2832 is a full turn, so the two waves across and the one upwards end where they began.
        // The texture can then repeat without a seam, as with the scale of 3 below.
        float light = 0.5f + 0.5f * std::sin(6.2832f * (2 * u + v));
        return Colour{light, light * light, 1 - light};
    });

    struct Row {
        const char* Shader;
        std::function<void(Material&)> Set;
    };
    const Row rows[] = {
        {"Card/Part",
         [&](Material& m) {
             m.SetTexture("_Diffuse", art);
             m.SetFloat("_TwoColorSwitch", 1);
             m.SetColour("_PrimaryColor", {1, 0.6f, 0.6f});
             m.SetColour("_SecondaryColor", {0.6f, 1, 0.6f});
         }},
        {"UI/Dissolve",
         [&](Material& m) {
             m.SetTexture("_Background_Texture", art);
             m.SetFloat("_dissolveamount", 0.5f);
             m.SetColour("_GlowColor", {1, 0.7f, 0.2f});
         }},
        {"UI/Glow",
         [&](Material& m) {
             m.SetTexture("_Texture_Mask", blob);
             m.SetColour("_TintColor", {1, 0.8f, 0.3f});
         }},
        {"UI/ThreeColours",
         [&](Material& m) {
             m.SetTexture("_Tex1", stripes);
             m.SetColour("_Tex1_Color", {0.9f, 0.7f, 0.2f});
             m.SetColour("_Tex3_Color", {0.1f, 0.2f, 0.6f});
         }},
        {"FX/FX_Master_Alpha_01",
         [&](Material& m) {
             m.SetTexture("_MainTex", blob);
             m.SetTexture("_Tex1", stripes);
             m.SetTextureScale("_Tex1", {3, 1});
             m.SetColour("_TintColor", {1, 0.5f, 0.2f, 0.9f});
         }},
        {"FX/Master_Additive",
         [&](Material& m) {
             m.SetTexture("_Tex1", stripes);
             m.SetTexture("_Tex2", blob);
             m.SetFloat("_Tex2_Brightness", 2);
             m.SetFloat("_radialalpha", 0.7f);
             m.SetKeyword("_TEX2_ON_ON", true);
             m.SetKeyword("UV_RADIAL_ON", true);
         }},
        {"Board/Cover",
         [&](Material& m) {
             m.SetTexture("_MainTex", art);
             m.SetFloat("_Position", 0.4f);
         }},
        {"Board/Printed",
         [&](Material& m) {
             m.SetTexture("_MainTex", art);
             m.SetTexture("_TextTexture", blob);
         }},
        {"Board/Rune",
         [&](Material& m) {
             m.SetTexture("_MainTex", blob);
             m.SetColour("_Color", {0.5f, 0, 0});
         }},
        {"Board/Map", [&](Material& m) { m.SetTexture("_Tex_Map", art); }},
    };
    // Two rows of five places: x runs from 75 in steps of 122 to 563, and past 500 the place moves
    // to the lower row. An eleventh square would cover the sixth at (75, 80).
    Vector3 place{75, 235, 0};
    for (const Row& row : rows) {
        auto square = screen.Add<MeshRenderer>();
        square->SetMesh(Mesh::Quad());
        auto material = Make<Material>(row.Shader);
        row.Set(*material);
        square->SetSharedMaterial(material);
        square->Transform().SetPosition(place);
        square->Transform().SetLocalScale({110, 130, 1});
        place = place.x > 500 ? Vector3(75, 80, 0) : place + Vector3(122, 0, 0);
    }
    screen.ExpectLooksLike("Shaders");
}

TEST(Pictures, MemoryHaze) {
    TestScreen screen(400, 225);
    Table table(screen);
    table.AddCard({0, 0, 0}, {90, 0, 0});
    auto haze = Camera::All().front()->Object().AddComponent<PostProcessing>();
    haze->SetValues({.Temperature = 40, .Saturation = 0.6f, .Bloom = 0.8f, .LensDirt = 0.5f, .Vignette = 0.7f});
    screen.ExpectLooksLike("MemoryHaze");
    // A second picture without the effect: a vignette that stayed would darken this pixel near the
    // corner.
    haze->SetEnabled(false);
    EXPECT_GT(TestScreen::TakePicture().At(3, 3)[0], 40) << "no vignette is left";
}

TEST(Pictures, CardsOnTheTable) {
    TestScreen screen(800, 450);
    Table table(screen);
    table.AddCard({-1.8f, 0, 0}, {90, 0, 0});
    table.AddCard({0, 0.5f, -0.6f}, {60, 15, 0});
    auto grey = table.AddCard({1.7f, 0, 0}, {90, 20, 0});
    // Goes through OwnMaterial because the front material is shared by all three cards.
    grey->OwnMaterial()->SetFloat("_Desaturation", 1);

    auto arrow = screen.Add<LineRenderer>();
    // From above the first card to above the grey one, rising to 1 in between to clear the raised
    // card at 0.5.
    arrow->SetPoints({{-1.8f, 0.4f, 0.5f}, {-0.5f, 1, 1}, {0.8f, 1, 1}, {1.7f, 0.3f, 0.5f}});
    arrow->SetWidth(0.05f, 0.2f);
    arrow->SetColours({1, 0.8f, 0.3f, 0}, {1, 0.8f, 0.3f});
    screen.ExpectLooksLike("CardsOnTheTable");
}

}  // namespace
