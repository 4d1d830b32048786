/*
 * Builds outlines for Relief as functions that run later on a cairo context, with their measures
 * and inner shapes copied into them. Simple outlines leave a path for the caller to fill, and can
 * be nested in one another. Together fills each shape itself and leaves the path empty, so it
 * gives Between nothing to cut out of.
 */
#include "Shapes.h"

#include <cmath>

#include "Icons.h"

Relief::Shape Box(float x, float y, float width, float height, float radius) {
    return [=](cairo_t* path) { RoundedRectangle(path, x, y, width, height, radius); };
}

// Each arc is centred on a corner and runs backwards, so it curves inwards; cairo joins the arcs
// with the straight sides.
Relief::Shape Plaque(float x, float y, float width, float height, float bite) {
    return [=](cairo_t* path) {
        constexpr double Quarter = 1.5707963;
        cairo_new_sub_path(path);
        cairo_arc_negative(path, x, y, bite, Quarter, 0);
        cairo_arc_negative(path, x + width, y, bite, 2 * Quarter, Quarter);
        cairo_arc_negative(path, x + width, y + height, bite, 3 * Quarter, 2 * Quarter);
        cairo_arc_negative(path, x, y + height, bite, 4 * Quarter, 3 * Quarter);
        cairo_close_path(path);
    };
}

Relief::Shape Disc(float x, float y, float radius) {
    return [=](cairo_t* path) { cairo_arc(path, x, y, radius, 0, 6.2831853); };
}

Relief::Shape Between(const Relief::Shape& outer, const Relief::Shape& inner) {
    return [=](cairo_t* path) {
        outer(path);
        inner(path);
        cairo_set_fill_rule(path, CAIRO_FILL_RULE_EVEN_ODD);
    };
}

// The move stays on the context afterwards, so whatever is drawn next is moved too, unless the
// context is restored as in Together.
Relief::Shape At(const Relief::Shape& shape, double x, double y, double scale) {
    return [=](cairo_t* path) {
        cairo_translate(path, x, y);
        cairo_scale(path, scale, scale);
        shape(path);
    };
}

Relief::Shape Star(float x, float y, float reach, float waist, int rays) {
    return [=](cairo_t* path) {
        for (int i = 0; i < 2 * rays; i++) {
            double angle = i * 3.14159265 / rays, radius = i % 2 ? waist : reach;
            cairo_line_to(path, x + radius * std::sin(angle), y - radius * std::cos(angle));
        }
        cairo_close_path(path);
    };
}

Relief::Shape Together(const std::vector<Relief::Shape>& shapes) {
    return [=](cairo_t* path) {
        for (const Relief::Shape& shape : shapes) {
            cairo_save(path);
            shape(path);
            cairo_fill(path);
            cairo_restore(path);
        }
    };
}
