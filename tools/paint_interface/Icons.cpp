/*
 * Signs are kept as short strings of path commands on a grid of 64 by 64 and become cairo shapes
 * when they are drawn. FindIcon picks a table entry by name, ShapeOf splits its drawing at
 * semicolons into strokes, and AddPath turns the words of a stroke into cairo calls. The two
 * painters hand such a shape to a Relief, first to blur its shadow and then to lay enamel over it.
 * A drawing is parsed when its shape is called, so a mistake in one shows up while painting and
 * not before.
 */
#include "Icons.h"

#include <algorithm>
#include <numbers>
#include <sstream>
#include <stdexcept>

#include "Materials.h"
#include "Shapes.h"

namespace {

// Strokes take effect in order, so a cut removes what came before it and a later fill can cover
// the hole again, as in Cards. In Settings a disc of radius 18 is crossed by four bars that reach
// about 22 from the centre, which leaves eight teeth, and the last cut opens a hole of radius 8.
// Names must differ, because FindIcon stops at the first match.
constexpr Icon Icons[] = {
    {"Close", "line 9 M 17 17 L 47 47 M 47 17 L 17 47"},
    {"Back", "line 9 M 29 14 L 12 32 L 29 50 M 14 32 L 52 32"},
    {"Left", "line 9 M 38 14 L 21 32 L 38 50"},
    {"Right", "line 9 M 26 14 L 43 32 L 26 50"},
    {"Up", "line 9 M 14 40 L 32 23 L 50 40"},
    {"Down", "line 9 M 14 24 L 32 41 L 50 24"},
    {"Check", "line 10 M 12 34 L 26 48 L 52 17"},
    {"Plus", "line 9 M 32 13 L 32 51 M 13 32 L 51 32"},
    {"Minus", "line 9 M 13 32 L 51 32"},
    {"Settings",
     "fill O 32 32 18 ; line 11 M 32 10 L 32 54 M 10 32 L 54 32 M 16.5 16.5 L 47.5 47.5 M 47.5 16.5 L 16.5 47.5 ; "
     "cut O 32 32 8"},
    {"Search", "line 7 O 27 27 16 ; line 10 M 40 40 L 53 53"},
    {"Warning",
     "line 8 M 32 12 L 56 52 L 8 52 Z ; fill M 32 12 L 56 52 L 8 52 Z ; cut O 32 45.5 3.6 ; "
     "cut M 28 24 L 36 24 L 34 39 L 30 39 Z"},
    {"Info", "fill O 32 32 25 ; cut O 32 18.5 4.4 ; cut R 28 27 8 22 3"},
    {"Speaker",
     "fill M 8 24 L 19 24 L 33 11 L 33 53 L 19 40 L 8 40 Z ; line 5 A 33 32 11 -48 48 ; "
     "line 5 A 33 32 21 -48 48"},
    {"Cards",
     "fill M 8.5 20 L 25 12 L 36 47 L 21 53 Z ; cut R 23 9.5 33 46 6 ; fill R 26 12 27 41 4 ; "
     "cut M 39.5 22 L 47 32.5 L 39.5 43 L 32 32.5 Z"},
    {"Star", "fill M 32 6 L 39.5 23 L 58 25 L 44 37.5 L 48 56 L 32 46.5 L 16 56 L 20 37.5 L 6 25 L 24.5 23 Z"},
    {"Lock",
     "line 7 M 20 30 L 20 22 C 20 6 44 6 44 22 L 44 30 ; fill R 12 28 40 28 5 ; cut O 32 39 4.5 ; "
     "cut R 30 40 4 9 1"},
    {"Player", "fill O 32 20 12.5 ; fill M 8 56 C 8 30 56 30 56 56 Z"},
    {"Chat",
     "fill R 7 11 50 34 9 ; fill M 16 40 L 16 57 L 34 42 Z ; cut O 20 28 3.6 ; cut O 32 28 3.6 ; cut O 44 28 3.6"},
    {"Trophy",
     "fill M 17 8 L 47 8 C 47 30 42 37 35 39 L 35 47 L 45 50 L 45 56 L 19 56 L 19 50 L 29 47 L 29 39 C 22 37 "
     "17 30 17 8 Z ; line 5 M 16 14 L 8 14 C 8 24 13 29 21 30 M 48 14 L 56 14 C 56 24 51 29 43 30"},
    {"Gift",
     "fill R 7 20 50 12 2 ; fill R 11 35 42 21 3 ; cut R 29.5 20 5 36 0 ; line 5 M 32 18 C 20 2 10 12 32 18 C "
     "54 12 44 2 32 18"},
    {"Refresh", "line 7 A 32 32 20 -50 230 ; fill M 35 5 L 52 17 L 33 27 Z"},
    {"Trash",
     "fill R 12 12 40 7 2 ; fill R 25 6 14 8 2 ; fill M 15 23 L 49 23 L 46 57 L 18 57 Z ; "
     "cut R 24.5 28 4 23 1 ; cut R 35.5 28 4 23 1"},
    {"Edit", "fill M 10 54 L 13 41 L 42 12 L 52 22 L 23 51 Z ; cut M 36 18 L 39 15 L 49 25 L 46 28 Z"},
    {"Battery", "line 5 R 6 19 45 26 5 ; fill R 54 26 5 12 1 ; fill R 13 26 31 12 1"},
    {"Charging", "fill M 37 4 L 13 36 L 29 36 L 25 60 L 51 26 L 34 26 Z"},
    {"Clock", "line 6 O 32 32 22 ; line 5 M 32 18 L 32 33 L 42 39"},
    {"Sword", "fill M 55 9 L 53 22 L 27 48 L 16 37 L 42 11 Z ; line 6 M 11 34 L 30 53 ; line 8 M 18 46 L 10 54"},
    {"Shield",
     "fill M 32 6 L 54 13 C 55 34 49 49 32 58 C 15 49 9 34 10 13 Z ; cut M 32 13 L 32 51 C 43 44 48 34 48 18 Z"},
    {"News",
     "fill R 9 12 46 41 4 ; cut R 15 18 34 6 1 ; cut R 15 29 14 18 1 ; cut R 33 29 16 4 1 ; cut R 33 36 16 4 1 ; cut R "
     "33 43 16 4 1"},
    {"Quest", "fill R 15 10 34 44 2 ; line 9 M 13 11 L 46 11 M 18 53 L 52 53 ; cut R 29 19 6 17 2 ; cut O 32 42 3.6"},
    {"Friends",
     "fill O 44 21 9 ; fill M 30 50 C 30 27 60 27 60 50 Z ; cut O 24 22 13.5 ; cut M 0 58 C 0 26 48 26 48 58 Z ; fill "
     "O 24 22 10.5 ; fill M 4 55 C 4 31 44 31 44 55 Z"},
    {"Book",
     "fill M 6 14 C 16 10 24 12 30 17 L 30 54 C 24 49 16 47 6 50 Z ; fill M 58 14 C 48 10 40 12 34 17 L 34 54 C 40 49 "
     "48 47 58 50 Z"},
    {"Chart", "fill R 9 34 12 21 2 ; fill R 26 10 12 45 2 ; fill R 43 23 12 32 2"},
    {"Flag", "line 6 M 14 8 L 14 57 ; fill M 18 10 L 56 10 L 46 23 L 56 36 L 18 36 Z"},
    {"Calendar",
     "fill R 9 13 46 43 5 ; line 6 M 21 8 L 21 16 M 43 8 L 43 16 ; cut R 15 26 34 24 2 ; fill R 33 36 11 10 2"},
    {"Watch", "fill M 3 32 C 18 8 46 8 61 32 C 46 56 18 56 3 32 Z ; cut O 32 32 12 ; fill O 32 32 6.5"},
    {"WatchBoth",
     "fill O 17 38 14 ; fill O 47 38 14 ; fill R 10 12 16 24 5 ; fill R 38 12 16 24 5 ; fill R 24 22 16 10 1 ; "
     "cut O 17 39 8 ; cut O 47 39 8"},
    {"Challenge",
     "line 7 M 54 10 L 12 52 M 10 10 L 52 52 ; line 6 M 10 38 L 26 54 M 54 38 L 38 54 ; "
     "fill M 58 6 L 56 17 L 47 8 Z ; fill M 6 6 L 8 17 L 17 8 Z"},
    {"AddFriend", "fill O 24 20 11.5 ; fill M 3 56 C 3 30 45 30 45 56 Z ; line 6 M 51 16 L 51 34 M 42 25 L 60 25"},
    {"NewMessage", "fill R 6 14 52 37 4 ; cut M 9 17 L 32 35 L 55 17 L 55 23 L 32 41 L 9 23 Z"},
    {"Diamond", "fill M 32 8 L 56 32 L 32 56 L 8 32 Z"},
};

// Adds the commands of one stroke to the current path without painting; ShapeOf fills or strokes
// the result. The kind of stroke, and the width of a line, must have been read already.
void AddPath(cairo_t* path, std::istringstream& words) {
    auto next = [&] {
        // A number that is missing or unreadable counts as 0 and leaves the stream failed, so the
        // loop below ends after the command in hand.
        double number = 0;
        words >> number;
        return number;
    };
    for (std::string word; words >> word;) {
        // Every command but Z begins with a point, so it is read before the word is looked at. Z
        // must read nothing, or it would fail on the word after it.
        double x = word == "Z" ? 0 : next(), y = word == "Z" ? 0 : next();
        if (word == "M") {
            cairo_move_to(path, x, y);
        } else if (word == "L") {
            cairo_line_to(path, x, y);
        } else if (word == "Z") {
            cairo_close_path(path);
        } else if (word == "C") {
            // The point read above is the first control point; the last pair here is where the
            // curve ends.
            double x2 = next(), y2 = next(), x3 = next(), y3 = next();
            cairo_curve_to(path, x, y, x2, y2, x3, y3);
        } else if (word == "O" || word == "A") {
            constexpr double Degree = std::numbers::pi / 180;
            // O is an A from 0 to 360. Angles grow clockwise, as y points down: the arc from -50
            // to 230 in Refresh leaves a gap of 80 degrees at the top.
            double radius = next(), from = word == "A" ? next() : 0, to = word == "A" ? next() : 360;
            // Without this, cairo would draw a line from the current point to the start of the
            // arc.
            cairo_new_sub_path(path);
            cairo_arc(path, x, y, radius, from * Degree, to * Degree);
        } else if (word == "R") {
            double width = next(), height = next(), radius = next();
            RoundedRectangle(path, x, y, width, height, radius);
        } else {
            throw std::runtime_error("nobody knows how to draw " + word);
        }
    }
}

}  // namespace

// cairo_arc joins each corner to the one before with a straight line, so arcs are enough: top
// right, bottom right, bottom left, top left. Closing adds the top side. A radius of 0 gives sharp
// corners, and it should be at most half of the shorter side.
void RoundedRectangle(cairo_t* path, double x, double y, double width, double height, double radius) {
    constexpr double Quarter = std::numbers::pi / 2;
    cairo_new_sub_path(path);
    cairo_arc(path, x + width - radius, y + radius, radius, -Quarter, 0);
    cairo_arc(path, x + width - radius, y + height - radius, radius, 0, Quarter);
    cairo_arc(path, x + radius, y + height - radius, radius, Quarter, 2 * Quarter);
    cairo_arc(path, x + radius, y + radius, radius, 2 * Quarter, 3 * Quarter);
    cairo_close_path(path);
}

std::span<const Icon> AllIcons() {
    return Icons;
}

const Icon& FindIcon(std::string_view name) {
    auto found = std::ranges::find(Icons, name, [](const Icon& icon) { return std::string_view(icon.Name); });
    // The throwing branch has no value, so the result is a reference to the table's own entry and
    // not a copy.
    return found == std::end(Icons) ? throw std::runtime_error("there is no icon " + std::string(name)) : *found;
}

Relief::Shape ShapeOf(const Icon& icon) {
    // The text is copied into the shape, which may therefore outlive its icon; SignAt in
    // PackPictures.cpp passes a temporary one. Parsing starts afresh at each call, so one shape
    // serves for both the shadow and the body.
    return [drawing = std::string(icon.Drawing)](cairo_t* path) {
        std::istringstream strokes(drawing);
        for (std::string stroke; std::getline(strokes, stroke, ';');) {
            std::istringstream words(stroke);
            std::string kind;
            double width = 0;
            words >> kind;
            // The width must be taken here, or AddPath would meet it as a command and throw.
            if (kind == "line")
                words >> width;
            AddPath(path, words);
            // Clearing erases whatever earlier strokes left inside this path.
            cairo_set_operator(path, kind == "cut" ? CAIRO_OPERATOR_CLEAR : CAIRO_OPERATOR_OVER);
            cairo_set_line_width(path, width);
            // Both calls use up the path, so the next stroke begins with an empty one.
            if (kind == "line")
                cairo_stroke(path);
            else
                cairo_fill(path);
        }
        // A drawing that ends in a cut would otherwise leave the context erasing for whoever draws
        // next.
        cairo_set_operator(path, CAIRO_OPERATOR_OVER);
    };
}

Picture PaintIcon(const Icon& icon) {
    Relief relief(64, 64);
    auto shape = ShapeOf(icon);
    relief.Blur(shape, Hex(0x0A0402, 0.7f), 1.8f, 2);
    relief.Lay(shape, Enamel(Hex(0xF4F0E8)), {2.5f, 1});
    return relief.Finish();
}

Picture PaintIconOnVelvet(const Icon& icon, uint32_t velvet) {
    constexpr float Size = 200, Middle = Size / 2;
    Relief relief(Size, Size);
    auto outer = Disc(Middle, Middle, 90), inner = Disc(Middle, Middle, 80);
    relief.Blur(outer, Shadow, 5, 4);
    relief.Lay(inner, Velvet(Hex(velvet)));
    relief.Shade(inner, Hex(0x0A0402, 0.8f), 14, 6);
    // The ring is 90 - 80 = 10 wide. It follows the velvet and its shading so that it lies over
    // their edge.
    relief.Lay(Between(outer, inner), Brass(), {5, 5});
    // 64 units times 1.94 are about 124, so a corner at 100 - 62 = 38 puts the sign in the middle.
    auto shape = At(ShapeOf(icon), Middle - 62, Middle - 62, 1.94);
    relief.Blur(shape, Shadow, 4, 4);
    relief.Lay(shape, Enamel(Hex(0xFFF4D6)), {5, 4});
    return relief.Finish();
}
