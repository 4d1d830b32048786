/*
 * Turns an image into quads or triangles of a draw list. Image::Paint makes an ImagePainter for a
 * single drawing, which finds the picture's area and then chooses one way: a fan for a partly
 * filled round, repeated tiles, nine parts for a sprite with a border, or one plain part. All but
 * the fan end in PaintPart, which cuts each part to the visible area and its texture along with
 * it.
 */
#include "engine/ui/Image.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "engine/draw/Mesh.h"

DESCRIBE(Image) {
    PROPERTIES(_sprite, _kind, _fill, _fillAmount, _preservesAspect);
}

// How many units of the canvas a pixel of the sprite covers: one, with the usual 100 pixels for a unit of the world.
static float UnitsPerPixel(const Sprite& sprite) {
    // A sprite with 50 pixels per unit gets 2 units of the canvas for each pixel, one with 200
    // gets 0.5.
    return 100 / sprite.PixelsPerUnit();
}

static bool HasBorder(const Sprite& sprite) {
    return sprite.Border() != Vector4();
}

// A point on the border of a square around the origin. `turn` is the way to it, clockwise from the top, as a share of
// the whole round.
static Vector2 OnSquare(float turn) {
    // An eighth of a turn is 45 degrees: sine and cosine are both about 0.71, and dividing by the
    // larger one moves the point out to the corner (1, 1). They are never both zero, so reach
    // can't be either.
    float angle = turn * 2 * std::numbers::pi_v<float>;
    float x = std::sin(angle), y = std::cos(angle);
    float reach = std::max(std::abs(x), std::abs(y));
    return {x / reach, y / reach};
}

// Draws the parts of one image.
class ImagePainter {
public:
    ImagePainter(DrawList& list, const DrawStyle& style, const Image& image, const Colour& tint)
        : _list(list), _style(style), _image(image), _world(image.Rectangle().WorldMatrix()), _tint(tint) {
        // Without a sprite the style keeps the texture it came with, and _points stays the full
        // square from 0 to 1.
        if (image._sprite) {
            _style.Texture = image._sprite->Texture().Get();
            _points = image._sprite->TexturePoints();
        }
    }

    void Paint() {
        Rect area = _image.PictureArea();
        const Sprite* sprite = _image._sprite.Get();
        if (area.width <= 0 || area.height <= 0 || _image._fillAmount <= 0)
            return;
        // Relies on Around and AroundBackwards being the last values of ImageFill. A partly filled
        // round ignores tiling and borders; a full one is painted like any other image.
        if (_image._fill >= ImageFill::Around && _image._fillAmount < 1) {
            PaintAround(area);
            return;
        }
        // Must be set before any call of PaintPart, which cuts against it.
        _visible = VisiblePart(area);
        if (sprite && _image._kind == ImageKind::Tiled)
            PaintTiles(area, sprite->Size() * UnitsPerPixel(*sprite));
        else if (sprite && HasBorder(*sprite))
            PaintWithBorder(area, *sprite);
        else
            PaintPart(area, _points);
    }

private:
    // An area from -50 with a width of 200, filled to 0.25 from the right, leaves the part from
    // -50 + 200 * 0.75 = 100 with a width of 50. The round fills get here only when full and show
    // everything.
    Rect VisiblePart(Rect area) const {
        float amount = _image._fillAmount;
        switch (_image._fill) {
            case ImageFill::FromLeft:
                return {area.x, area.y, area.width * amount, area.height};
            case ImageFill::FromRight:
                return {area.x + area.width * (1 - amount), area.y, area.width * amount, area.height};
            case ImageFill::FromBelow:
                return {area.x, area.y, area.width, area.height * amount};
            case ImageFill::FromAbove:
                return {area.x, area.y + area.height * (1 - amount), area.width, area.height * amount};
            default:
                return area;
        }
    }

    void PaintPart(const Rect& place, const Rect& points) {
        float left = std::max(place.x, _visible.x), right = std::min(place.Max().x, _visible.Max().x);
        float bottom = std::max(place.y, _visible.y), top = std::min(place.Max().y, _visible.Max().y);
        // Drops parts that are out of sight and those without width or height, such as the left
        // column of a border of 0. The divisions below rely on that.
        if (left >= right || bottom >= top)
            return;
        // Texture per unit of the place. If only 40 of 100 units are visible, the part takes 0.4
        // of the texture's width, so a fill uncovers the picture instead of squeezing it.
        Vector2 scale{points.width / place.width, points.height / place.height};
        Rect part{points.x + (left - place.x) * scale.x, points.y + (bottom - place.y) * scale.y,
                  (right - left) * scale.x, (top - bottom) * scale.y};
        // The corners go from the lower left over the upper left and upper right to the lower
        // right.
        _list.Add({{_world.TransformPoint({left, bottom}), _world.TransformPoint({left, top}),
                    _world.TransformPoint({right, top}), _world.TransformPoint({right, bottom})},
                   part,
                   _tint},
                  _style);
    }

    void PaintTiles(const Rect& area, Vector2 tile) {
        // With more tiles than this, the sprite is stretched once over the whole area, which keeps
        // tiny tiles from flooding the draw list.
        constexpr int MostTiles = 10'000;
        int columns = static_cast<int>(std::ceil(area.width / tile.x));
        int rows = static_cast<int>(std::ceil(area.height / tile.y));
        if (tile.x <= 0 || tile.y <= 0 || static_cast<int64_t>(columns) * rows > MostTiles)
            return PaintPart(area, _points);
        // Starts at the lower left. The last row and column may reach beyond the area and are cut
        // by PaintPart: a width of 250 with tiles of 100 takes 3 columns, the third showing half a
        // tile.
        for (int row = 0; row < rows; row++) {
            for (int column = 0; column < columns; column++)
                PaintPart({area.x + static_cast<float>(column) * tile.x, area.y + static_cast<float>(row) * tile.y,
                           tile.x, tile.y},
                          _points);
        }
    }

    struct Cuts {
        float At[4];
    };
    // Both ends, and where the edges that keep their width end. In too little room they shrink alike.
    static Cuts Cut(float start, float length, float before, float after) {
        // With edges of 20 and 40 in a length of 30, shrink is 0.5. The edges become 10 and 20,
        // both inner cuts fall on 10, and the middle vanishes.
        float shrink = before + after > length ? length / (before + after) : 1;
        return {{start, start + before * shrink, start + length - after * shrink, start + length}};
    }

    void PaintWithBorder(const Rect& area, const Sprite& sprite) {
        const Vector4& border = sprite.Border();
        float unit = UnitsPerPixel(sprite);
        // The share of the texture that one pixel of the sprite takes up.
        Vector2 pixel{_points.width / sprite.Size().x, _points.height / sprite.Size().y};
        // The border holds left, bottom, right and top in this order. It is cut twice: x and y in
        // units of the canvas say where the parts go, u and v in texture coordinates say what they
        // show.
        Cuts x = Cut(area.x, area.width, border.x * unit, border.z * unit);
        Cuts y = Cut(area.y, area.height, border.y * unit, border.w * unit);
        Cuts u = Cut(_points.x, _points.width, border.x * pixel.x, border.z * pixel.x);
        Cuts v = Cut(_points.y, _points.height, border.y * pixel.y, border.w * pixel.y);
        // Corners keep their size, edges stretch in one direction and the middle in both.
        for (int row = 0; row < 3; row++) {
            for (int column = 0; column < 3; column++)
                PaintPart({x.At[column], y.At[row], x.At[column + 1] - x.At[column], y.At[row + 1] - y.At[row]},
                          {u.At[column], v.At[row], u.At[column + 1] - u.At[column], v.At[row + 1] - v.At[row]});
        }
    }

    void PaintAround(const Rect& area) {
        // Straight lines lead from one of these places on the border to the next.
        std::vector<float> turns{0};
        // The corners of the square, as shares of the round. Without them a line between two turns
        // would cut the corner off. An amount of 0.5 gives the turns 0, 0.125, 0.375 and 0.5,
        // which make three triangles.
        for (float corner : {0.125f, 0.375f, 0.625f, 0.875f}) {
            if (corner < _image._fillAmount)
                turns.push_back(corner);
        }
        turns.push_back(_image._fillAmount);

        // Maps -1 to 1 on the square to 0 to 1 in the area and in the texture alike, so the
        // picture stays in place while it is filled.
        auto vertexAt = [&](Vector2 onSquare) {
            Vector2 share{onSquare.x / 2 + 0.5f, onSquare.y / 2 + 0.5f};
            return MeshVertex{_world.TransformPoint({area.x + share.x * area.width, area.y + share.y * area.height}),
                              {_points.x + share.x * _points.width, _points.y + share.y * _points.height},
                              _tint};
        };
        // The centre is vertex 0, which all triangles share.
        std::vector<MeshVertex> vertices{vertexAt({0, 0})};
        std::vector<uint16_t> triangles;
        for (float turn : turns) {
            // A negative turn mirrors left and right, so the fill goes anticlockwise.
            vertices.push_back(vertexAt(OnSquare(_image._fill == ImageFill::Around ? turn : -turn)));
            auto last = static_cast<uint16_t>(vertices.size() - 1);
            // The first point on the border has no predecessor to form a triangle with.
            if (last > 1)
                triangles.insert(triangles.end(), {0, static_cast<uint16_t>(last - 1), last});
        }
        _list.Add(vertices, triangles, _style);
    }

    DrawList& _list;
    DrawStyle _style;
    const Image& _image;
    // Borrowed from the rectangle, so a painter must not be kept beyond one drawing.
    const Matrix4& _world;
    Colour _tint;
    Rect _points{0, 0, 1, 1};
    Rect _visible;
};

void Image::SetFillAmount(float amount) {
    _fillAmount = std::clamp(amount, 0.f, 1.f);
}

Rect Image::PictureArea() const {
    Rect area = Rectangle().Area();
    if (!_preservesAspect || !_sprite || _sprite->Size().x <= 0 || _sprite->Size().y <= 0)
        return area;
    // The smaller ratio fits both directions: a sprite of 50 by 50 in an area of 200 by 100 is
    // scaled by 2, not 4, and becomes 100 by 100.
    Vector2 size = _sprite->Size() * std::min(area.width / _sprite->Size().x, area.height / _sprite->Size().y);
    Vector2 pivot = Rectangle().Pivot();
    // Spare room is shared out by the pivot: with a pivot of 0.5 that picture starts at -50 and
    // stands in the middle.
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

void Image::Paint(DrawList& list, const DrawStyle& style, const ::Colour& tint) {
    ImagePainter(list, style, *this, Colour().TintedBy(tint)).Paint();
}
