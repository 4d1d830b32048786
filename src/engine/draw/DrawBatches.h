#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "base/Math.h"
#include "engine/draw/ScreenTiles.h"

class Material;
class ShaderProperties;
class Texture;
struct DrawView;

// A corner as the graphics device gets it.
struct DrawVertex {
    Vector3 Position;
    Vector2 Point;
    // Multiplied by alpha; alpha 0 adds the colour.
    uint8_t Tint[4];
    // Page of the atlas, brightness, desaturation.
    uint8_t Page[4];
    // The `Number` of its AtlasPlace.
    uint32_t PictureNumber;
};

// What must be equal for surfaces to be drawn in one call.
struct DrawState {
    // None = a picture of the atlas, or what the material says.
    const ::Texture* Texture = nullptr;
    // None = the plain shader.
    const ::Material* Material = nullptr;
    const ShaderProperties* Properties = nullptr;
    // Darker or paler than the picture.
    bool IsToned = false;
    // The texture repeats.
    bool IsPattern = false;

    bool IsFromAtlas() const { return !Texture && !Material; }
    friend bool operator==(const DrawState&, const DrawState&) = default;
};

// Triangles of one list, and the order in which they are drawn.
class DrawBatches {
public:
    // Tells where the surfaces belong that are added next. Those that follow each other with the same values become one
    // piece.
    void Begin(int order, float distance, const DrawState& state);
    // A convex polygon, corners in turn.
    void AddPolygon(std::span<const DrawVertex> corners);
    // Three indices a triangle.
    void AddTriangles(std::span<const DrawVertex> vertices, std::span<const uint16_t> triangles);

    // Puts all into the order of drawing, after the last surface. True when a picture hides all that lies behind it,
    // here and in what was drawn before. `hasDepth`: something in the framebuffer may hide these surfaces.
    bool Arrange(const DrawView& view, bool hasDepth);
    // What is drawn where, once all is arranged; in the order of drawing.
    std::vector<ScreenPart> Describe(const DrawView& view);
    // Something may hide what lies behind it.
    bool HasDepth() const { return _hasDepth; }
    // Brings all of it to the graphics device, and arranges what is not yet.
    void Prepare(const DrawView& view, bool hasDepth);
    // What reaches into an area of the screen, which the caller has marked off. `from` and `to` are pieces.
    void Draw(const DrawView& view, const ScreenArea& area, size_t from = 0, size_t to = ~size_t{0});
    void Clear();

    // Buffers on the graphics device.
    static void Close();

private:
    struct Piece {
        int Order;
        float Distance;
        uint32_t First;
        uint32_t Count;
        DrawState State;
        // The box around it on the screen, once `Describe` has found it.
        Vector2 Low, High;
    };
    void Sort();
    // Nothing shines through.
    bool IsSolid(const Piece& piece) const;
    bool Fills(const Piece& piece, const DrawView& view, Vector2 low, Vector2 high) const;
    // Any of its pictures is drawn much smaller than it is.
    bool Shrinks(const Piece& piece, const DrawView& view) const;
    void Upload();
    bool IsIn(const Piece& piece, const ScreenArea& area) const;
    // The last piece that fills this area and so hides all before it; `from` if there is none.
    size_t FirstSeenIn(const DrawView& view, const ScreenArea& area, size_t from, size_t to) const;
    // Everything from here on that goes into one call; answers where the next one begins.
    size_t DrawAlike(size_t first, size_t end, const DrawView& view, const ScreenArea& area);

    std::vector<DrawVertex> _vertices;
    std::vector<uint32_t> _indices;
    std::vector<uint32_t> _sortedIndices;
    std::vector<Piece> _pieces;
    std::vector<Vector2> _onScreen;
    bool _isArranged = false;
    bool _isDescribed = false;
    size_t _firstSeen = 0;
    bool _hasDepth = false;
};
