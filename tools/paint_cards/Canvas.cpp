/*
 * Turns the parts of a shape from the `ShapeBook` into cairo paths and colours them. `Paint` walks
 * through the parts and hands them to `PaintPart`, which paints them itself or goes through `Use`
 * and `PaintArm`, and these lead back to `Paint` and `PaintPart`. Solid parts end in `FillPaper`,
 * while lights, lines and flat parts are coloured without the paper look. The layer decides what
 * is skipped, and the arms set by `SetArms` are bent on the way and report where their hands ended
 * up.
 */
#include "Canvas.h"

#include <cmath>
#include <numbers>
#include <stdexcept>

static constexpr Colour Ink = Hex(0x2A1A16);
static constexpr Colour Warmth = Hex(0xFFE3A8);
static constexpr Colour Shade = Hex(0x2E1B3A);

static void SetSource(cairo_t* cairo, Colour colour, double alpha = 1) {
    cairo_set_source_rgba(cairo, colour.r, colour.g, colour.b, alpha);
}

Canvas::Canvas(int size)
    : _surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, size, size)), _cairo(cairo_create(_surface)) {
    // Turns hundredths with y upwards into pixels with y downwards. At a size of 200, the point
    // (50, 25) lands on the pixel (100, 150): 25 - 100 = -75, times -2.
    cairo_scale(_cairo, size / 100.0, -size / 100.0);
    cairo_translate(_cairo, 0, -100);
    cairo_set_line_join(_cairo, CAIRO_LINE_JOIN_ROUND);
    cairo_set_line_cap(_cairo, CAIRO_LINE_CAP_ROUND);
}

Canvas::Canvas()
    : _surface(cairo_recording_surface_create(CAIRO_CONTENT_COLOR_ALPHA, nullptr)), _cairo(cairo_create(_surface)) {}

Canvas::Extent Canvas::FindExtent() const {
    Extent extent{};
    // Nothing is flipped on this canvas, so the smallest y that cairo reports is the lower edge of
    // the shape. That is why it goes into `Bottom`.
    cairo_recording_surface_ink_extents(_surface, &extent.Left, &extent.Bottom, &extent.Width, &extent.Height);
    return extent;
}

Canvas::~Canvas() {
    cairo_destroy(_cairo);
    cairo_surface_destroy(_surface);
}

// ---- Paths ----

void Canvas::Smooth(const double* points, size_t count, bool isClosed) {
    // Finds the neighbours beyond the ends. Of four points, number -1 is number 3 in a closed
    // line, which goes round, and number 0 in an open one, which repeats its end.
    auto at = [&](ptrdiff_t i) {
        auto last = static_cast<ptrdiff_t>(count);
        i = isClosed ? (i + last) % last : std::clamp<ptrdiff_t>(i, 0, last - 1);
        return std::pair(points[2 * i], points[(2 * i) + 1]);
    };
    cairo_move_to(_cairo, points[0], points[1]);
    // A closed line has as many pieces as points, an open one has one less.
    for (ptrdiff_t i = 0; i < static_cast<ptrdiff_t>(count) - (isClosed ? 0 : 1); i++) {
        auto [x0, y0] = at(i - 1);
        auto [x1, y1] = at(i);
        auto [x2, y2] = at(i + 1);
        auto [x3, y3] = at(i + 2);
        // A Catmull-Rom spline written as Bézier curves: it passes through the points, and its
        // direction at one follows from the two beside it. With x at 0, 10, 20 and 30, the middle
        // piece runs from 10 to 20 with its control points at 13.3 and 16.7.
        cairo_curve_to(_cairo, x1 + ((x2 - x0) / 6), y1 + ((y2 - y0) / 6), x2 - ((x3 - x1) / 6), y2 - ((y3 - y1) / 6),
                       x2, y2);
    }
    if (isClosed)
        cairo_close_path(_cairo);
}

// Starts at the number `first`, since `Fade` keeps its gradient in front of the corners. The path
// must be empty: then the first `cairo_line_to` only sets the starting point.
void Canvas::Polygon(const std::vector<double>& n, size_t first) {
    for (size_t i = first; i + 1 < n.size(); i += 2)
        cairo_line_to(_cairo, n[i], n[i + 1]);
    cairo_close_path(_cairo);
}

// `width` and `height` are measured from the middle to the edge. The restore brings back the old
// matrix but keeps the path, so an edge inked later has the same width all round.
void Canvas::Oval(double x, double y, double width, double height, double angle) {
    cairo_save(_cairo);
    cairo_translate(_cairo, x, y);
    cairo_rotate(_cairo, angle * std::numbers::pi / 180);
    cairo_scale(_cairo, width, height);
    cairo_arc(_cairo, 0, 0, 1, 0, 2 * std::numbers::pi);
    cairo_restore(_cairo);
}

// Two circles and what lies between them.
void Canvas::Limb(const std::vector<double>& n) {
    double along = std::atan2(n[4] - n[1], n[3] - n[0]);
    double distance = std::hypot(n[3] - n[0], n[4] - n[1]);
    // The angle between the axis and the points where the straight sides touch the circles. Radii
    // of 10 and 5 at a distance of 10 give acos(0.5), 60 degrees; equal radii give 90. If one
    // circle lies within the other, the clamp keeps `acos` defined, and the larger circle alone
    // remains.
    double lean = std::acos(std::clamp((n[2] - n[5]) / std::max(distance, 0.001), -1.0, 1.0));
    cairo_new_sub_path(_cairo);
    // Goes round the back of the first circle, then round the front of the second. Cairo joins the
    // two arcs with a straight line, and closing the path adds the other side.
    cairo_arc(_cairo, n[0], n[1], n[2], along + lean, along - lean + (2 * std::numbers::pi));
    cairo_arc(_cairo, n[3], n[4], n[5], along - lean, along + lean);
    cairo_close_path(_cairo);
}

// A line of changing width: x, y and half the width of each point.
void Canvas::Strip(const std::vector<double>& n) {
    const size_t count = n.size() / 3;
    std::vector<double> outline;
    // Adds the point beside point i, at a right angle to the line between its neighbours. For a
    // line going right by 10 with a half width of 2, `scale` is 0.2 and the point lies 2 higher,
    // or 2 lower if `sign` is -1.
    auto side = [&](size_t i, double sign) {
        size_t before = i == 0 ? 0 : i - 1;
        size_t after = std::min(i + 1, count - 1);
        double dx = n[3 * after] - n[3 * before];
        double dy = n[(3 * after) + 1] - n[(3 * before) + 1];
        double scale = sign * n[(3 * i) + 2] / std::max(std::hypot(dx, dy), 0.001);
        outline.insert(outline.end(), {n[3 * i] - (dy * scale), n[(3 * i) + 1] + (dx * scale)});
    };
    for (size_t i = 0; i < count; i++)
        side(i, 1);
    // Comes back along the other side, so that the outline goes round once and does not cross
    // itself between the ends.
    for (size_t i = count; i-- > 0;)
        side(i, -1);
    Smooth(outline.data(), outline.size() / 2, true);
}

// ---- Paint ----

void Canvas::FillPaper(Colour colour) {
    // The path is needed several times, but clipping and filling use it up, so a copy is kept
    // until the edge is inked.
    cairo_path_t* path = cairo_copy_path(_cairo);
    SetSource(_cairo, colour);
    cairo_fill_preserve(_cairo);

    // Tints the part of the sheet that an equal one, moved by x and y, would leave uncovered.
    auto crescent = [&](double x, double y, Colour tint, double strength) {
        cairo_save(_cairo);
        cairo_new_path(_cairo);
        cairo_append_path(_cairo, path);
        cairo_clip(_cairo);
        cairo_append_path(_cairo, path);
        cairo_translate(_cairo, x, y);
        cairo_append_path(_cairo, path);
        // Where the sheet and the moved one overlap, the even-odd rule leaves a hole. The clip
        // cuts off what the moved one has outside the sheet, so the crescent remains.
        cairo_set_fill_rule(_cairo, CAIRO_FILL_RULE_EVEN_ODD);
        SetSource(_cairo, tint, strength);
        cairo_fill(_cairo);
        cairo_restore(_cairo);
    };
    // A copy moved to the upper left uncovers the lower right, where the shade belongs. The
    // smaller shade lies on the larger one and darkens the rim. The warm light uses the opposite
    // direction.
    crescent(-2.6, 3, Shade, 0.32);
    crescent(-1.1, 1.3, Shade, 0.18);
    crescent(1.2, -1.5, Warmth, 0.42);

    cairo_new_path(_cairo);
    cairo_append_path(_cairo, path);
    cairo_path_destroy(path);
    SetSource(_cairo, Mix(colour, Ink, 0.82));
    cairo_set_line_width(_cairo, 0.9);
    cairo_stroke(_cairo);
}

void Canvas::Glow(double x, double y, double radius, Colour colour, double strength) {
    cairo_pattern_t* light = cairo_pattern_create_radial(x, y, 0, x, y, radius);
    // The strength falls with the square of the distance: 0.49 of it is left at 0.3, 0.16 at 0.6,
    // and nothing at the edge.
    for (double part : {0.0, 0.3, 0.6, 1.0})
        cairo_pattern_add_color_stop_rgba(light, part, colour.r, colour.g, colour.b,
                                          strength * (1 - part) * (1 - part));
    cairo_save(_cairo);
    cairo_set_source(_cairo, light);
    cairo_new_path(_cairo);
    cairo_arc(_cairo, x, y, radius, 0, 2 * std::numbers::pi);
    cairo_fill(_cairo);
    cairo_restore(_cairo);
    cairo_pattern_destroy(light);
}

// Adds light to what is there: x, y, the radius, and the height's part of it if it is no circle.
void Canvas::Halo(const std::vector<double>& n, Colour colour) {
    cairo_pattern_t* light = cairo_pattern_create_radial(0, 0, 0, 0, 0, 1);
    for (int step = 0; step <= 12; step++)
        cairo_pattern_add_color_stop_rgba(light, step / 12.0, colour.r, colour.g, colour.b,
                                          colour.a * std::pow(1 - (step / 12.0), 2.6));
    cairo_save(_cairo);
    cairo_translate(_cairo, n.at(0), n.at(1));
    // The light is a circle of radius 1 that is stretched here. A radius of 20 with a part of 0.5
    // gives an oval that reaches 20 sideways and 10 upwards.
    cairo_scale(_cairo, n.at(2), n.size() > 3 ? n[2] * n[3] : n[2]);
    cairo_set_operator(_cairo, CAIRO_OPERATOR_ADD);
    cairo_set_source(_cairo, light);
    cairo_arc(_cairo, 0, 0, 1, 0, 2 * std::numbers::pi);
    cairo_fill(_cairo);
    cairo_restore(_cairo);
    cairo_pattern_destroy(light);
}

// A polygon that becomes clear from its first point to its second, which are not part of it.
void Canvas::Fade(const std::vector<double>& n, Colour colour) {
    // Cairo continues a gradient beyond its ends, so the polygon has the full colour before the
    // first point and is clear behind the second.
    cairo_pattern_t* fade = cairo_pattern_create_linear(n.at(0), n.at(1), n.at(2), n.at(3));
    cairo_pattern_add_color_stop_rgba(fade, 0, colour.r, colour.g, colour.b, colour.a);
    cairo_pattern_add_color_stop_rgba(fade, 1, colour.r, colour.g, colour.b, 0);
    Polygon(n, 4);
    cairo_set_source(_cairo, fade);
    cairo_fill(_cairo);
    cairo_pattern_destroy(fade);
}

static void Replace(Colours& colours, const std::map<std::string, std::string>& others) {
    // Names are looked up as they were before, so two colours can be swapped in one step.
    const Colours before = colours;
    for (const auto& [name, other] : others)
        colours[name] = FindColour(before, other);
}

void Canvas::Paint(const ShapeBook& book, const std::string& shape, const Colours& colours) {
    // A "with" changes the parts that follow it in this shape. The caller's colours stay as they
    // are.
    Colours own = colours;
    for (const ShapePart& part : book.FindShape(shape)) {
        if (part.Kind == "with")
            Replace(own, part.Colours);
        else
            PaintPart(book, part, own);
    }
}

// "use hammer X Y SCALE ANGLE MIRRORED", all but the name optional.
void Canvas::Use(const ShapeBook& book, const ShapePart& part, const Colours& colours) {
    auto number = [&](size_t i, double otherwise) { return i < part.Numbers.size() ? part.Numbers[i] : otherwise; };
    Colours own = colours;
    Replace(own, part.Colours);
    cairo_save(_cairo);
    cairo_translate(_cairo, number(0, 0), number(1, 0));
    cairo_rotate(_cairo, number(3, 0) * std::numbers::pi / 180);
    // Cairo applies the last step first: the shape is mirrored and scaled about its own origin,
    // then turned, then moved.
    cairo_scale(_cairo, number(4, 0) != 0 ? -number(2, 1) : number(2, 1), number(2, 1));
    Paint(book, part.Name, own);
    cairo_restore(_cairo);
}

// From the shoulder to the wrist, and the hand if it is more than the arm's end: x, y and the radius of each.
static void Bend(std::vector<double>& n, Canvas::Pose pose) {
    const double side = n[0] < 0 ? -1 : 1;
    // The shoulder stays where it is; the wrist and, if there is one, the hand get the same
    // treatment.
    for (size_t i = 3; i + 2 < n.size(); i += 3) {
        if (pose == Canvas::Pose::HoldsOut) {
            // It is stretched out to the front, too, so it looks shorter.
            constexpr double Rise = 0.3, Part = 0.72;
            // A wrist 20 from the shoulder ends up 14.4 away: 13.8 to the side and 4.3 up.
            const double length = Part * std::hypot(n[i] - n[0], n[i + 1] - n[1]);
            n[i] = n[0] + (length * std::cos(Rise) * side);
            n[i + 1] = n[1] + (length * std::sin(Rise));
        } else if (pose == Canvas::Pose::HoldsInFront) {
            n[i] = 20 * side;
            n[i + 1] = 42;
        }
    }
}

void Canvas::PaintArm(const ShapeBook& book, const ShapePart& part, const Colours& colours) {
    std::vector<double> n = part.Numbers;
    const auto hand = part.Colours.find("hand");
    const std::string& skin = hand == part.Colours.end() ? part.Name : hand->second;
    if (_arms) {
        Arm& arm = n.at(0) < 0 ? _arms->Left : _arms->Right;
        Bend(n, arm.Pose);
        // The last three numbers are the hand, or the wrist if the arm has no hand. This is noted
        // before `PaintPart` looks at the layer, so things in the hand find it even while only
        // lights are painted.
        arm.End = {n.end()[-3], n.end()[-2], n.end()[-1], FindColour(colours, skin)};
    }
    PaintPart(book, {"limb", part.Name, n, {}}, colours);
    if (n.size() > 6)
        PaintPart(book, {"oval", skin, {n[6], n[7], n[8], n[8]}, {}}, colours);
}

void Canvas::PaintPart(const ShapeBook& book, const ShapePart& part, const Colours& colours) {
    if (part.Kind == "use")
        return Use(book, part, colours);
    if (part.Kind == "arm")
        return PaintArm(book, part, colours);
    // These parts are notes for whoever places the shape, such as where to hold it, and have
    // nothing to paint.
    if (part.Kind == "hold" || part.Kind == "head" || part.Kind == "paws")
        return;
    const Colour colour = FindColour(colours, part.Name);
    const std::vector<double>& n = part.Numbers;
    const bool isLight = part.Kind == "glow" || part.Kind == "halo" || part.Kind == "disc";
    // Among lights, figures are skipped, and among figures, lights.
    if (_layer != Layer::Everything && isLight != (_layer == Layer::Lights))
        return;

    // The shapes below add to the current path, so what is left of an earlier one would be painted
    // with them.
    cairo_new_path(_cairo);
    if (part.Kind == "glow")
        return Glow(n.at(0), n.at(1), n.at(2), colour, 0.85 * colour.a);
    if (part.Kind == "halo")
        return Halo(n, colour);
    if (part.Kind == "fade")
        return Fade(n, colour);
    if (part.Kind == "line") {
        // The first number is the line's width; the points begin behind it.
        Smooth(n.data() + 1, (n.size() - 1) / 2, false);
        cairo_set_line_width(_cairo, n.at(0));
        SetSource(_cairo, colour, colour.a);
        return cairo_stroke(_cairo);
    }
    if (part.Kind == "dot" || part.Kind == "disc" || part.Kind == "flat") {
        if (part.Kind == "flat")
            Polygon(n, 0);
        else
            Oval(n.at(0), n.at(1), n.at(2), n.size() > 3 ? n[3] : n[2], 0);
        SetSource(_cairo, colour, colour.a);
        return cairo_fill(_cairo);
    }

    if (part.Kind == "blob") {
        Smooth(n.data(), n.size() / 2, true);
    } else if (part.Kind == "poly") {
        Polygon(n, 0);
    } else if (part.Kind == "oval") {
        Oval(n.at(0), n.at(1), n.at(2), n.at(3), n.size() > 4 ? n[4] : 0);
    } else if (part.Kind == "limb") {
        Limb(n);
    } else if (part.Kind == "curve") {
        Strip(n);
    } else {
        throw std::runtime_error("Nobody knows how to paint a \"" + part.Kind + "\"");
    }
    FillPaper(colour);
}
