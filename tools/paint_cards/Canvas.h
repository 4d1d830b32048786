#pragma once

#include <cairo.h>

#include <map>
#include <optional>
#include <string>

#include "Colours.h"
#include "ShapeBook.h"

// Colours shapes as if cut from paper: a light from the upper left, a shade below, an inked edge.
//
// Places are in hundredths of the picture; y goes up.
class Canvas {
public:
    // Lights shine on what is behind a figure, so they are painted before it.
    enum class Layer { Everything, Lights, Figure };

    explicit Canvas(int size);
    // Has no pixels and no end: only tells how large something is.
    Canvas();
    ~Canvas();
    Canvas(const Canvas&) = delete;

    cairo_t* Cairo() const { return _cairo; }
    cairo_surface_t* Surface() const { return _surface; }

    void SetLayer(Layer layer) { _layer = layer; }

    struct Hand {
        double X, Y, Radius;
        Colour Skin;
    };
    enum class Pose { Hangs, HoldsOut, HoldsInFront };
    struct Arm {
        Canvas::Pose Pose = Pose::Hangs;
        // Where its hand is, once it has been painted.
        std::optional<Hand> End;
    };
    struct Arms {
        Arm Left, Right;
    };
    // Of the figures that are painted from here on. Without any, all arms hang.
    void SetArms(Arms* arms) { _arms = arms; }

    void Paint(const ShapeBook& book, const std::string& shape, const Colours& colours);

    // Fills the current path like a sheet of paper, and inks its edge.
    void FillPaper(Colour colour);
    // Adds a round line through the points to the path.
    void Smooth(const double* points, size_t count, bool isClosed);

    void Glow(double x, double y, double radius, Colour colour, double strength);

    struct Extent {
        double Left, Bottom, Width, Height;
    };
    // What has been painted, of a canvas without pixels.
    Extent FindExtent() const;

private:
    void PaintPart(const ShapeBook& book, const ShapePart& part, const Colours& colours);
    void Use(const ShapeBook& book, const ShapePart& part, const Colours& colours);
    void PaintArm(const ShapeBook& book, const ShapePart& part, const Colours& colours);
    void Polygon(const std::vector<double>& numbers, size_t first);
    void Oval(double x, double y, double width, double height, double angle);
    void Halo(const std::vector<double>& numbers, Colour colour);
    void Fade(const std::vector<double>& numbers, Colour colour);
    void Limb(const std::vector<double>& numbers);
    void Strip(const std::vector<double>& numbers);

    cairo_surface_t* _surface;
    cairo_t* _cairo;
    Layer _layer = Layer::Everything;
    Arms* _arms = nullptr;
};
