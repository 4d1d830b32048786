#include "RoomPictures.h"

#include <algorithm>
#include <cmath>

#include "Icons.h"
#include "Materials.h"
#include "Shapes.h"

namespace {

const Substance DarkWood = Wood(Hex(0x20130C), Hex(0x46291A));
const Substance RedWood = Wood(Hex(0x3A1E10), Hex(0x764224));
const Substance CaseWood = Wood(Hex(0x55301A), Hex(0x9A6238));
const Substance OldWood = Wood(Hex(0x4A2C18), Hex(0x8C5A34));

Substance GoldOf(float height) {
    return {[=](float x, float y) {
                Grain grain = Brass().At(x, y);
                Colour warm = Lerp(Hex(0xB9741C), Hex(0xFFD468), 1 - y / height);
                grain.Tint = {warm.r * grain.Tint.r, warm.g * grain.Tint.g, warm.b * grain.Tint.b, 1};
                return grain;
            },
            0.4f};
}

// A board that points; the corners of its other end are bitten off.
Relief::Shape Arrow(float w, float h, float inset, bool right) {
    return [=](cairo_t* p) {
        cairo_matrix_t before;
        cairo_get_matrix(p, &before);
        if (!right) {
            cairo_translate(p, w, 0);
            cairo_scale(p, -1, 1);
        }
        const float m = 6 + inset, b = 14, tip = 70;
        cairo_new_sub_path(p);
        cairo_arc_negative(p, m, m, b, 1.5707963, 0);
        cairo_line_to(p, w - tip - inset * 0.5f, m);
        cairo_line_to(p, w - 6 - inset * 1.5f, h / 2);
        cairo_line_to(p, w - tip - inset * 0.5f, h - m);
        cairo_arc_negative(p, m, h - m, b, 4 * 1.5707963, 3 * 1.5707963);
        cairo_close_path(p);
        cairo_set_matrix(p, &before);
    };
}

constexpr float ArrowHeight = 120;

Picture PaintArrow(bool right, const Substance& material) {
    constexpr float W = 480, H = ArrowHeight;
    Relief r(W, H);
    auto outer = Arrow(W, H, 0, right), inner = Arrow(W, H, 4.5f, right);
    r.Blur(outer, Shadow, 4, 3.5f);
    r.Lay(inner, material);
    r.Shade(inner, Hex(0xFFDFA0, 0.36f), 7, 4);
    r.Shade(inner, Hex(0x0A0402, 0.55f), 7, -4);
    r.Lay(Between(outer, inner), Brass(), {2.2f, 2.4f});
    for (float y : {30.f, H - 30}) {
        const float nail = right ? 32 : W - 32;
        r.Blur(Disc(nail, y, 4), Shadow, 1.5f, 1);
        r.Lay(Disc(nail, y, 5), Brass(), {3.5f, 3});
    }
    return r.Finish().Halved();
}

// Hung on two chains; carries a question.
Picture PaintBoard() {
    constexpr float W = 760, H = 120;
    Relief r(W, H);
    auto outer = Plaque(6, 6, W - 12, H - 12, 16), inner = Plaque(11, 11, W - 22, H - 22, 16);
    r.Blur(outer, Shadow, 5, 4);
    r.Lay(inner, DarkWood);
    r.Shade(inner, Hex(0xFFDFA0, 0.22f), 9, 5);
    r.Shade(inner, Hex(0x0A0402, 0.6f), 8, -5);
    r.Lay(Between(outer, inner), Brass(), {2.4f, 2.6f});
    return r.Finish().Halved();
}

Picture PaintPost() {
    constexpr float W = 56, H = 460;
    Relief r(W, H);
    auto post = Box(11, 12, 34, H, 6);
    r.Blur(post, Shadow, 4, 2);
    r.Lay(post, {[](float x, float y) { return Wood(Hex(0x3E2414), Hex(0x7E4E2C)).At(y, x); }, 0.25f}, {7, 5});
    auto cap = Box(5, 5, 46, 14, 5);
    r.Blur(cap, Shadow, 2, 2);
    r.Lay(cap, Brass(), {4, 4});
    return r.Finish().Halved();
}

Substance Sheet(Colour tint) {
    Substance m = Parchment(tint);
    return {[=](float x, float y) {
        Grain g = m.At(x * 0.33f, y * 0.33f), h = m.At(x * 0.8f + 400, y * 0.8f);
        return Grain{Lerp(Lerp(g.Tint, h.Tint, 0.35f), tint, 0.35f), 0};
    }};
}

Relief::Shape Sign(const char* drawing, float x, float y, float size) {
    return At(ShapeOf({"", drawing}), x - size / 2, y - size / 2, size / 64);
}

Relief::Shape Blot(float x, float y, float radius, float wobble) {
    return [=](cairo_t* p) {
        for (int i = 0; i <= 72; i++) {
            double a = i * 6.2831853 / 72,
                   r = radius + wobble * (std::sin(3 * a + 0.6) + 0.6 * std::sin(5 * a + 2) + 0.5 * std::sin(7 * a));
            cairo_line_to(p, x + r * std::cos(a), y + r * std::sin(a));
        }
        cairo_close_path(p);
    };
}

Picture PaintWax() {
    Relief r(110, 110);
    auto wax = Blot(55, 54, 43, 2.6f);
    r.Blur(wax, Shadow, 5, 4);
    r.Lay(wax, Enamel(Hex(0xA51F17)), {9, 7});
    r.Lay(Disc(55, 54, 31), Enamel(Hex(0x8E1812)), {4, -4});
    r.Lay(Sign(Lantern, 55, 54, 44), Enamel(Hex(0xBE3226)), {2.6f, 2.6f});
    return r.Finish();
}

Picture PaintWaxPlace() {
    Relief r(110, 110);
    std::vector<Relief::Shape> dots;
    for (int i = 0; i < 28; i++) {
        float a = i * 6.2831853f / 28;
        dots.push_back(Disc(55 + 40 * std::cos(a), 54 + 40 * std::sin(a), 2));
    }
    r.Lay(Together(dots), Flat(Hex(0x6B3F17, 0.85f)));
    r.Lay(Sign(Lantern, 55, 54, 44), Flat(Hex(0x6B3F17, 0.25f)));
    return r.Finish().Halved();
}

// A scroll hangs between two of these.
Picture PaintRod() {
    constexpr float W = 1240, H = 80;
    Relief r(W, H);
    auto roll = Box(56, 16, W - 112, 46, 20);
    r.Blur(roll, Hex(0, 0.85f), 7, 6);
    r.Lay(roll, Parchment(Hex(0xEBD6A8)), {20, 14});
    r.Shade(roll, Hex(0x7A4718, 0.6f), 8, -6);
    for (float x : {34.f, W - 34}) {
        auto knob = Together({Box(x - 24, 28, 48, 22, 6), Disc(x + (x < 100 ? -10 : 10), 39, 18)});
        r.Blur(knob, Shadow, 4, 4);
        r.Lay(knob, Brass(), {9, 9});
    }
    return r.Finish();
}

Picture PaintScrollSheet() {
    constexpr float W = 1120, H = 760;
    Relief r(W, H);
    auto sheet = Box(6, -30, W - 12, H + 60, 2);
    r.Blur(sheet, Shadow, 4, 2);
    r.Lay(sheet, Sheet(Hex(0xF3E3BE)), {1.5f, 0.8f});
    r.Shade(sheet, Hex(0x7A4718, 0.7f), 16);
    r.Lay(Between(Plaque(24, 34, W - 48, H - 68, 14), Plaque(25.5f, 35.5f, W - 51, H - 71, 14)),
          Flat(Hex(0x6B3F17, 0.6f)));
    return r.Finish();
}

// The number of a house, in blue enamel.
Picture PaintHouseNumber() {
    Relief r(60, 44);
    auto outer = Box(4, 4, 52, 34, 7), inner = Box(7, 7, 46, 28, 5);
    r.Blur(outer, Shadow, 3, 2.5f);
    r.Lay(outer, Enamel(Hex(0xF3EAD2)), {2, 1.5f});
    r.Lay(inner, Enamel(Hex(0x24487E)), {3, 2});
    return r.Finish();
}

Picture PaintHouseNumberGold() {
    Relief r(60, 44);
    auto outer = Box(4, 4, 52, 34, 7), inner = Box(7, 7, 46, 28, 5);
    r.Blur(outer, Shadow, 3, 2.5f);
    r.Lay(outer, Brass(), {2, 1.5f});
    r.Lay(inner, Enamel(Hex(0xA51F17)), {3, 2});
    return r.Finish();
}

Picture PaintAmountPlate() {
    Relief r(110, 48);
    auto plate = Plaque(5, 5, 100, 36, 7);
    r.Blur(plate, Shadow, 3, 2.5f);
    r.Lay(plate, Parchment(Hex(0xF7E9C8)), {2, 1.5f});
    r.Lay(Between(Plaque(8, 8, 94, 30, 7), Plaque(9, 9, 92, 28, 7)), Flat(Hex(0x6B3F17, 0.6f)));
    return r.Finish();
}

Picture PaintShopSign() {
    constexpr float W = 420, H = 140;
    Relief r(W, H);
    auto outer = Plaque(8, 8, W - 16, H - 20, 16), inner = Plaque(13, 13, W - 26, H - 30, 16);
    r.Blur(outer, Shadow, 5, 4);
    r.Lay(inner, DarkWood);
    r.Shade(inner, Hex(0xFFDFA0, 0.22f), 9, 5);
    r.Shade(inner, Hex(0x0A0402, 0.6f), 8, -5);
    r.Lay(Between(outer, inner), Brass(), {2.4f, 2.6f});
    return r.Finish().Halved();
}

Picture PaintTable() {
    constexpr float W = 960, H = 540, Board = 90;
    Relief r(W, H);
    for (int i = 0; i < 6; i++) {
        Substance wood = Wood(Hex(0x4A2A18), Hex(i % 2 ? 0x8A5632 : 0x7C4B2B));
        auto shifted = [wood, i](float x, float y) { return wood.At(x / 1.6f + 700.f * i, y / 1.6f + 90.f * i); };
        r.Lay(Box(-20, i * Board + 0.8f, W + 40, Board - 1.6f, 2), {shifted, 0.3f}, {2.5f, 1.6f});
    }
    // A cloth with checks lies across it, a little askew.
    auto cloth = [](float inset) {
        return [=](cairo_t* p) {
            cairo_matrix_t m;
            cairo_get_matrix(p, &m);
            cairo_translate(p, 480, 270);
            cairo_rotate(p, -0.12);
            cairo_rectangle(p, -430 + inset, -400, 860 - 2 * inset, 800);
            cairo_set_matrix(p, &m);
        };
    };
    r.Blur(cloth(0), Hex(0, 0.8f), 8, 4);
    r.Lay(cloth(0), {[](float x, float y) {
              float c = std::cos(0.12f), s = std::sin(0.12f), u = (x - 480) * c - (y - 270) * s,
                    v = (x - 480) * s + (y - 270) * c;
              int a = (int)std::floor(u / 36) & 1, b = (int)std::floor(v / 36) & 1;
              Colour paper = Hex(0xEFDDB8), half = Hex(0xC87A5C), full = Hex(0xA23426);
              Colour t = a + b == 0 ? paper : a + b == 1 ? half : full;
              float weave = 0.94f + 0.06f * std::sin(u * 3) * std::sin(v * 3);
              return Grain{{t.r * weave, t.g * weave, t.b * weave, 1}, 0};
          }},
          {1.5f, 1});
    r.Lay(Box(0, 0, W, H, 0), {[](float x, float y) {
              float away = std::hypot((x - W * 0.5f) / W, (y - H * 0.4f) / H * 0.85f) * 1.75f;
              float lit = 0.10f * std::exp(-5 * away * away), dark = 0.9f * (1 - std::exp(-1.1f * away * away));
              return Grain{Lerp(Hex(0x0C0410), Hex(0xFFB050), lit / (lit + dark)).WithAlpha(lit + dark)};
          }});
    return r.Finish();
}

Relief::Shape Worn(float x, float y, float w, float h, float turn, float seed) {
    return [=](cairo_t* p) {
        cairo_matrix_t m;
        cairo_get_matrix(p, &m);
        cairo_translate(p, x + w / 2, y + h / 2);
        cairo_rotate(p, turn);
        cairo_translate(p, -w / 2, -h / 2);
        auto side = [&](float x0, float y0, float x1, float y1, float nx, float ny) {
            for (int i = 0; i < 60; i++) {
                float t = i / 60.f, e = 0.9f * std::sin(t * 41 + seed) + 0.7f * std::sin(t * 97 + seed * 3);
                cairo_line_to(p, x0 + (x1 - x0) * t + nx * e, y0 + (y1 - y0) * t + ny * e);
            }
        };
        side(0, 0, w, 0, 0, 1);
        side(w, 0, w, h, 1, 0);
        side(w, h, 0, h, 0, 1);
        side(0, h, 0, 0, 1, 0);
        cairo_close_path(p);
        cairo_set_matrix(p, &m);
    };
}

Picture PaintNewspaper() {
    constexpr float W = 1300, H = 880;
    Relief r(W, H);
    float turns[] = {0.022f, -0.012f, 0};
    for (int i = 0; i < 3; i++) {
        auto sheet = Worn(34, 24, W - 68, H - 62, turns[i], i * 2.f + 1);
        r.Blur(sheet, Hex(0x0A0402, i == 2 ? 0.55f : 0.8f), i == 2 ? 5 : 9, i == 2 ? 2 : 7);
        r.Lay(sheet, Sheet(i == 2 ? Hex(0xF2E8D0) : Hex(0xD9CBAA)), {1.2f, 0.8f});
        r.Shade(sheet, Hex(0x7A4718, 0.42f), 12);
    }
    // Folded once.
    r.Lay(Box(34, 400, W - 68, 80, 0), {[](float, float y) {
              float d = (y - 440) / 34;
              return Grain{d < 0 ? Hex(0x5A3A1A).WithAlpha(0.20f * std::exp(-d * d * 2.2f))
                                 : Hex(0xFFFFFF).WithAlpha(0.30f * std::exp(-d * d * 3))};
          }});
    return r.Finish();
}

Picture PaintEmblem() {
    Relief r(96, 96);
    r.Lay(Sign(Lantern, 48, 48, 92), Flat(Hex(0x3A2110)));
    return r.Finish();
}

// A leaf torn from a calendar.
Picture PaintLeaf() {
    Relief r(130, 130);
    auto leaf = Worn(9, 8, 112, 112, 0.02f, 3);
    r.Blur(leaf, Hex(0x0A0402, 0.6f), 4, 3);
    r.Lay(leaf, Sheet(Hex(0xFFF8E6)), {1.2f, 0.8f});
    r.Lay([](cairo_t* p) { cairo_rectangle(p, 10, 9, 110, 20); }, Velvet(Hex(0xA23426)), {1, 0.8f});
    for (float x : {38.f, 92.f}) {
        r.Lay(Disc(x, 19, 4), Flat(Hex(0x3A1008)));
    }
    return r.Finish();
}

// Lines of small print that nobody can read.
Picture PaintPrint() {
    constexpr float W = 720, H = 72;
    Relief r(W, H);
    std::vector<Relief::Shape> words;
    uint32_t seed = 77;
    auto chance = [&] {
        seed = seed * 1664525 + 1013904223;
        return (seed >> 8) / float(1 << 24);
    };
    for (int line = 0; line < 5; line++)
        for (float x = line ? 0 : 14; x < W;) {
            float w = 8 + 34 * chance();
            if (x + w > W)
                w = W - x;
            words.push_back(Box(x, 3 + line * 14.f, w, 5, 2));
            x += w + 6;
        }
    r.Lay(Together(words), Flat(Hex(0x3A2110, 0.30f)));
    return r.Finish();
}

Picture PaintSign() {
    constexpr float W = 1000, H = 150;
    Relief r(W, H);
    auto outer = Plaque(8, 8, W - 16, H - 20, 18), inner = Plaque(13, 13, W - 26, H - 30, 18);
    r.Blur(outer, Shadow, 5, 4);
    r.Lay(inner, DarkWood);
    r.Shade(inner, Hex(0xFFDFA0, 0.22f), 9, 5);
    r.Shade(inner, Hex(0x0A0402, 0.6f), 8, -5);
    r.Lay(Between(outer, inner), Brass(), {2.4f, 2.6f});
    return r.Finish();
}

// A board of a shelf, with a rail of brass.
void LayBoard(Relief& r, float x, float y, float width) {
    r.Blur(Box(x, y + 4, width, 40, 3), Hex(0, 0.9f), 9, 10);
    r.Lay(Box(x, y, width, 16, 3), Wood(Hex(0x5A3520), Hex(0xA06A40)), {3, 2});
    r.Lay(Box(x, y + 12, width, 26, 3), RedWood, {3, 3});
    r.Lay(Box(x, y + 32, width, 5, 2), Brass(), {2, 2});
}

// Under a ware: its name on paper, its price on brass.
Picture PaintLabel() {
    constexpr float W = 452, H = 112;
    Relief r(W, H);
    auto outer = Plaque(8, 6, W - 16, H - 18, 12), inner = Plaque(11.5f, 9.5f, W - 23, H - 25, 12);
    r.Blur(outer, Shadow, 5, 4);
    r.Lay(inner, DarkWood);
    r.Shade(inner, Hex(0xFFDFA0, 0.2f), 8, 4);
    r.Shade(inner, Hex(0x0A0402, 0.6f), 8, -4);
    r.Lay(Between(outer, inner), Brass(Hex(0xD8C0A0)), {1.8f, 2});
    return r.Finish().Halved();
}

// Velvet behind the wares makes them shine; a lamp of its own hangs over each.
void LayVelvet(Relief& r, float x, float y, float width, float height, Colour velvet,
               std::initializer_list<float> lamps) {
    auto inner = Box(x, y, width, height, 3);
    r.Lay(inner, Velvet(velvet));
    r.Shade(inner, Hex(0x03070A, 0.85f), 26, 12);
    r.Lay(inner, {[=](float px, float py) {
              float light = 0;
              for (float lamp : lamps) {
                  const float a = (px - lamp) / 190, b = (py - y - height * 0.2f) / (height * 0.75f);
                  light += std::exp(-a * a * 1.4f - b * b);
              }
              return Grain{Hex(0xE0E0A8, 0.25f * std::min(light, 1.f))};
          }});
}

const Colour SeaGreen = Hex(0x204E59);

// Three places in a row, in as many rows as the shelf is high.
Picture Shelf(float height, std::initializer_list<float> boards) {
    constexpr float W = 1460;
    Relief r(W, height);
    r.Lay(Box(0, 0, W, height, 0), RedWood, {5, 4});
    r.Lay(Between(Box(3, 3, W - 6, height - 6, 2), Box(7, 7, W - 14, height - 14, 2)), Brass(), {2, 2});
    float top = 14;
    for (float board : boards) {
        LayVelvet(r, 14, top, W - 28, board - top + 8, SeaGreen, {258, 718, 1178});
        for (float x : {488.f, 948.f}) {
            auto post = Box(x - 7, top, 14, board - top, 2);
            r.Blur(post, Shadow, 5, 2);
            r.Lay(post, RedWood, {4, 3});
        }
        LayBoard(r, 0, board, W);
        top = board + 106;
    }
    return r.Finish().Halved();
}

Picture PaintShelves() {
    return Shelf(706, {268, 642});
}

// For phones, which show one row.
Picture PaintHighShelf() {
    return Shelf(460, {396});
}

// A wooden case that stands by itself.
Picture Case(float width, float height, Colour velvet) {
    Relief r(width, height);
    r.Lay(Box(0, 0, width, height, 0), CaseWood, {6, 5});
    LayVelvet(r, 20, 20, width - 40, height - 44, velvet, {width / 2});
    r.Lay(Between(Box(18, 18, width - 36, height - 40, 3), Box(22, 22, width - 44, height - 48, 2)), Brass(), {2, 2});
    LayBoard(r, 0, height - 40, width);
    return r.Finish().Halved();
}

Picture PaintCase() {
    return Case(460, 310, SeaGreen);
}

// The one that is lit: rays fan out behind the ware.
Picture PaintShowCase() {
    constexpr float W = 710, H = 440;
    Relief r(W, H);
    r.Lay(Box(0, 0, W, H, 0), CaseWood, {6, 5});
    LayVelvet(r, 20, 20, W - 40, H - 44, Hex(0x3A2A66), {W / 2});
    r.Lay(Box(22, 22, W - 44, H - 60, 0), {[](float x, float y) {
              constexpr float Rays = 22;
              const float dx = x - W / 2, dy = y - H * 0.62f;
              const float wave = std::sin(std::atan2(dy, dx) * Rays), far = std::hypot(dx, dy) / 460;
              const float ray = std::clamp(wave * 3 + 0.5f, 0.f, 1.f) * 0.26f, glow = 0.7f * std::exp(-9 * far * far);
              return Grain{
                  Lerp(Hex(0xFFD070), Hex(0xFFF0C0), glow).WithAlpha(std::min(1.f, ray * (1 - 0.6f * far) + glow))};
          }});
    r.Lay(Between(Box(18, 18, W - 36, H - 40, 3), Box(22, 22, W - 44, H - 48, 2)), Brass(), {2, 2});
    LayBoard(r, 0, H - 40, W);
    return r.Finish().Halved();
}

Picture PriceTag(bool off) {
    constexpr float W = 172, H = 84;
    Relief r(W, H);
    auto tag = [](float i) { return Plaque(6 + i, 6 + i, W - 12 - 2 * i, H - 16 - 2 * i, 10); };
    r.Blur(tag(0), Shadow, 4, 3);
    if (off)
        r.Lay(tag(4), Wood(Hex(0x35261D), Hex(0x584236)));
    else
        r.Lay(tag(4), GoldOf(H));
    r.Shade(tag(4), Hex(0xFFDFA0, off ? 0.12f : 0.5f), 6, 4);
    r.Shade(tag(4), Hex(0x0A0402, 0.5f), 6, -4);
    r.Lay(Between(tag(0), tag(4)), off ? Brass(Hex(0x8A7660)) : Brass(), {2, 2.2f});
    return r.Finish().Halved();
}

Picture PaintPrice() {
    return PriceTag(false);
}

Picture PaintPriceOff() {
    return PriceTag(true);
}

// Glass over the most precious thing.
Picture PaintDome() {
    constexpr float W = 240, H = 300;
    Relief r(W, H);
    auto bell = [](float i) {
        return [=](cairo_t* p) {
            cairo_new_sub_path(p);
            cairo_arc(p, 120, 116, 92 - i, 3.14159265, 0);
            cairo_line_to(p, 212 - i, 268);
            cairo_line_to(p, 28 + i, 268);
            cairo_close_path(p);
        };
    };
    r.Lay(bell(0), Flat(Hex(0xBFE6F4, 0.10f)));
    r.Shade(bell(0), Hex(0xEAFBFF, 0.55f), 7);
    r.Lay(Between(bell(0), bell(2.4f)), Flat(Hex(0xF4FDFF, 0.65f)));
    auto shine = [](cairo_t* p) {
        cairo_set_line_width(p, 11);
        cairo_arc(p, 120, 116, 72, 3.4, 4.1);
        cairo_stroke(p);
    };
    r.Blur(shine, Hex(0xFFFFFF, 0.85f), 2);
    auto line = [](cairo_t* p) {
        cairo_set_line_width(p, 9);
        cairo_move_to(p, 46, 140);
        cairo_line_to(p, 46, 236);
        cairo_stroke(p);
    };
    r.Blur(line, Hex(0xFFFFFF, 0.5f), 3);
    auto foot = Box(16, 262, 208, 24, 8);
    r.Blur(foot, Shadow, 5, 4);
    r.Lay(foot, RedWood, {6, 5});
    r.Lay(Box(16, 262, 208, 6, 3), Brass(), {2, 2});
    auto knob = Disc(120, 18, 9);
    r.Blur(knob, Shadow, 2, 2);
    r.Lay(knob, Brass(), {7, 6});
    return r.Finish().Halved();
}

Picture Drawer(bool on) {
    constexpr float W = 300, H = 100;
    Relief r(W, H);
    auto box = Box(6, 5, W - 12, H - 14, 5), face = Box(14, 13, W - 28, H - 30, 4);
    r.Blur(box, Shadow, on ? 8 : 3, on ? 7 : 2);
    r.Lay(box, on ? OldWood : RedWood, {4, 4});
    r.Lay(face, on ? OldWood : RedWood, {3, -3});
    auto card = Plaque(24, 20, W - 48, H - 44, 7);
    r.Lay(card, Sheet(on ? Hex(0xFFF3D2) : Hex(0xCDB78C)), {1, 0.6f});
    r.Lay(Between(Plaque(20, 16, W - 40, H - 36, 8), card), Brass(on ? Colour{} : Hex(0xB89870)), {2, 2});
    auto knob = Disc(W / 2, H - 15, 7);
    r.Blur(knob, Shadow, 2, 2);
    r.Lay(knob, Brass(), {6, 6});
    return r.Finish().Halved();
}

Picture PaintDrawer() {
    return Drawer(false);
}

Picture PaintDrawerOn() {
    return Drawer(true);
}

// Boards by lamplight, behind the shelves.
Picture PaintWall() {
    constexpr float W = 960, H = 540, Board = 80;
    Relief r(W, H);
    for (int i = 0; i < 12; i++) {
        Substance wood = Wood(Hex(0x2C180E), Hex(i % 2 ? 0x6A4027 : 0x5C3621));
        auto turned = [wood, i](float x, float y) { return wood.At(y / 1.5f + 500.f * i, x / 1.5f + 70.f * i); };
        r.Lay(Box(i * Board + 0.8f, -20, Board - 1.6f, H + 40, 2), {turned, 0.3f}, {2.5f, 1.6f});
    }
    r.Lay(Box(0, 0, W, H, 0), {[](float x, float y) {
              float away = std::hypot((x - W * 0.55f) / W, (y - H * 0.42f) / H * 0.8f) * 1.7f;
              float lit = 0.30f * std::exp(-3.5f * away * away), dark = 0.9f * (1 - std::exp(-1.0f * away * away));
              return Grain{Lerp(Hex(0x0A0408), Hex(0xFFAA48), lit / (lit + dark)).WithAlpha(lit + dark)};
          }});
    return r.Finish();
}

// Around a pack or a card that stands in a scene: what is turned has no smooth edges of its own.
Picture PaintWareRim() {
    constexpr float Size = 56;
    Relief r(Size, Size);
    auto rim = Between(Box(13, 11, Size - 26, Size - 26, 2), Box(16.5f, 14.5f, Size - 33, Size - 33, 1));
    r.Blur(rim, Hex(0x0A0408, 0.5f), 4, 3);
    r.Lay(rim, Flat(Hex(0x2A1109)));
    return r.Finish();
}

// One of the two pages, so much larger than its paper.
Relief::Shape BookPage(float side, float grow) {
    return [=](cairo_t* path) {
        auto x = [&](double away) { return 740 + side * away; };
        cairo_move_to(path, x(0), 39 - grow);
        cairo_curve_to(path, x(120), 7 - grow, x(330), 5 - grow, x(708 + grow), 19 - grow);
        cairo_line_to(path, x(708 + grow), 645 + grow);
        cairo_curve_to(path, x(330), 631 + grow, x(120), 635 + grow, x(0), 665 + grow);
        cairo_close_path(path);
    };
}

Picture PaintOpenBook() {
    constexpr float Width = 1480, Height = 690;
    Relief relief(Width, Height);
    relief.Lay(Box(0, 5, Width, Height - 8, 20), Flat(Hex(0x24120A)));
    relief.Lay(Box(5, 10, Width - 10, Height - 18, 16), Velvet(Hex(0x7C2A1C)));
    relief.Lay(Between(Box(10, 15, Width - 20, Height - 28, 13), Box(13, 18, Width - 26, Height - 34, 10)),
               Flat(Hex(0xE0AC5C)));
    const Substance paper = {[](float x, float) {
        constexpr std::pair<float, uint32_t> Shades[] = {
            {0, 0xA08050}, {0.18f, 0xF0DCAE}, {0.8f, 0xF3E2B8}, {1, 0xE3CB96}};
        const float away = std::min(std::abs(x - Width / 2) / 712, 0.999f);
        size_t i = 1;
        while (Shades[i].first <= away)
            i++;
        const float part = (away - Shades[i - 1].first) / (Shades[i].first - Shades[i - 1].first);
        return Grain{Lerp(Hex(Shades[i - 1].second), Hex(Shades[i].second), part)};
    }};
    for (float below : {12.f, 8.f, 4.f}) {
        for (float side : {-1.f, 1.f}) {
            relief.Lay(At(BookPage(side, 1.5f), side * below, below, 1), Flat(Hex(0x6B4A28)));
            relief.Lay(At(BookPage(side, 0), side * below, below, 1), Flat(Hex(0xD9BF88)));
        }
    }
    for (float side : {-1.f, 1.f}) {
        relief.Lay(BookPage(side, 2), Flat(Hex(0x3A2110)));
        relief.Lay(BookPage(side, -2), paper);
    }
    return relief.Finish().Halved();
}

Picture PaintFootlight() {
    Relief relief(68, 46);
    auto dome = [](float grow) { return Box(5 - grow, 6 - grow, 58 + 2 * grow, 90, 29 + grow); };
    relief.Lay(dome(3), Flat(Hex(0x24120A)));
    relief.Lay(dome(0), Brass(), {14, 10});
    return relief.Finish();
}

// --- The trunk of the personal offer ---

void LayNails(Relief& r, const std::vector<Vector2>& places) {
    std::vector<Relief::Shape> nails;
    for (const Vector2& place : places)
        nails.push_back(Disc(place.x, place.y, 4.5f));
    r.Blur(Together(nails), Shadow, 2, 2);
    r.Lay(Together(nails), Brass(), {4, 4});
}

// Quilted, with light that comes out of the trunk.
Picture PaintTrunkLining() {
    constexpr float W = 1616, H = 590, Step = 93, LightX = 410, LightY = 560;
    Relief r(W, H);
    r.Lay(Box(0, 0, W, H, 0), Velvet(Hex(0x4E2452)));
    r.Lay(Box(0, 0, W, H, 0), {[](float x, float y) {
              auto seam = [](float along) {
                  const float at = std::abs(along / Step - std::round(along / Step)) * Step;
                  return std::exp(-at * at / 10);
              };
              const float seams = std::max(seam(x + y * 0.7f), seam(x - y * 0.7f));
              return Grain{Hex(0x14061C, 0.6f * seams)};
          }});
    std::vector<Vector2> nails;
    for (int row = 0; row * Step / 1.4f < H; row++) {
        for (float x = row % 2 ? Step / 2 : 0; x < W; x += Step)
            nails.push_back({x, static_cast<float>(row) * Step / 1.4f});
    }
    LayNails(r, nails);
    r.Lay(Box(0, 0, W, H, 0), {[](float x, float y) {
              constexpr float Rays = 13;
              const float dx = x - LightX, dy = y - LightY, far = std::hypot(dx, dy) / 980;
              const float ray = std::clamp(std::sin(std::atan2(dy, dx) * Rays) * 3 + 0.5f, 0.f, 1.f);
              const float light = std::exp(-3.2f * far * far) * (0.55f + 0.4f * ray);
              return Grain{Lerp(Hex(0xE0607A), Hex(0xFFD890), std::exp(-7 * far * far)).WithAlpha(light)};
          }});
    r.Shade(Box(0, 0, W, H, 0), Hex(0x0A020E, 0.8f), 50, 20);
    return r.Finish().Halved();
}

// The wooden rim of the open lid; stretched, it fits any size.
Picture PaintTrunkLid() {
    constexpr float W = 360, H = 300;
    auto arch = [](float inset, float radius) {
        return [=](cairo_t* p) {
            constexpr double Quarter = 1.5707963;
            cairo_new_sub_path(p);
            cairo_arc(p, inset + radius, inset + radius, radius, 2 * Quarter, 3 * Quarter);
            cairo_arc(p, W - inset - radius, inset + radius, radius, 3 * Quarter, 0);
            cairo_line_to(p, W - inset, H + 20);
            cairo_line_to(p, inset, H + 20);
            cairo_close_path(p);
        };
    };
    Relief r(W, H);
    const auto rim = Between(arch(8, 110), arch(46, 78));
    r.Blur(rim, Shadow, 7, 4);
    r.Lay(rim, OldWood, {7, 6});
    r.Lay(Between(arch(43, 81), arch(49, 75)), Brass(), {2.5f, 2.5f});
    return r.Finish();
}

Picture PaintTrunkFront() {
    constexpr float W = 1660, H = 330, Planks = 4;
    Relief r(W, H);
    for (int i = 0; i < Planks; i++) {
        auto shifted = [i](float x, float y) { return OldWood.At(x + 500.f * i, y + 70.f * i); };
        r.Lay(Box(-10, i * H / Planks + 1, W + 20, H / Planks - 2, 2), {shifted, 0.3f}, {3, 2.5f});
    }
    std::vector<Vector2> nails;
    auto lay = [&](float x, float y, float width, float height) {
        auto band = Box(x, y, width, height, 2);
        r.Blur(band, Shadow, 5, 4);
        r.Lay(band, Brass(), {3, 3});
        const float length = std::max(width, height), count = std::round(length / 105);
        for (int i = 0; i < count; i++) {
            const float at = (static_cast<float>(i) + 0.5f) / count;
            nails.push_back(width > height ? Vector2(x + width * at, y + height / 2)
                                           : Vector2(x + width / 2, y + height * at));
        }
    };
    for (float x : {4.f, W / 2 - 20, W - 48})
        lay(x, 0, 44, H);
    lay(0, 0, W, 26);
    lay(0, H - 26, W, 26);
    LayNails(r, nails);
    return r.Finish().Halved();
}

struct RoomPart {
    const char* File;
    Picture (*Paint)();
};
const RoomPart Parts[] = {
    {"Drawer.png", PaintDrawer},
    {"DrawerOn.png", PaintDrawerOn},
    {"LampWall.jpg", PaintWall},
    {"Shelves.jpg", PaintShelves},
    {"HighShelf.jpg", PaintHighShelf},
    {"Case.jpg", PaintCase},
    {"ShowCase.jpg", PaintShowCase},
    {"WareRim.png", PaintWareRim},
    {"TrunkLining.jpg", PaintTrunkLining},
    {"TrunkLid.png", PaintTrunkLid},
    {"TrunkFront.jpg", PaintTrunkFront},
    {"Label.png", PaintLabel},
    {"Price.png", PaintPrice},
    {"PriceOff.png", PaintPriceOff},
    {"Dome.png", PaintDome},
    {"ShopBoard.png", PaintSign},
    {"Print.png", [] { return PaintPrint().Halved(); }},
    {"Emblem.png", PaintEmblem},
    {"Leaf.png", PaintLeaf},
    {"ClothTable.jpg", PaintTable},
    {"Newspaper.png", [] { return PaintNewspaper().Halved(); }},
    {"ShopSign.png", PaintShopSign},
    {"HouseNumber.png", PaintHouseNumber},
    {"HouseNumberGold.png", PaintHouseNumberGold},
    {"AmountPlate.png", PaintAmountPlate},
    {"WaxSeal.png", PaintWax},
    {"WaxPlace.png", PaintWaxPlace},
    {"Rod.png", PaintRod},
    {"ScrollSheet.png", PaintScrollSheet},
    {"ArrowLeft.png", [] { return PaintArrow(false, RedWood); }},
    {"ArrowRight.png", [] { return PaintArrow(true, GoldOf(ArrowHeight)); }},
    {"HangingBoard.png", PaintBoard},
    {"Post.png", PaintPost},
    {"OpenBook.png", PaintOpenBook},
    {"Footlight.png", PaintFootlight},
};

}  // namespace

std::vector<PaintedFile> PaintRoomPictures(std::string_view file) {
    std::vector<PaintedFile> files;
    for (const RoomPart& part : Parts) {
        if (file.empty() || file == part.File)
            files.push_back({std::string("pictures/UI/Rooms/") + part.File, part.Paint()});
    }
    return files;
}
