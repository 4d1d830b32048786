/*
 * Collects triangles in pieces, sorts them and draws them with as few calls as their order allows.
 * `Begin` comes before the first surface; then `Arrange` sorts, `Prepare` uploads, and `Draw` may
 * run for several areas until `Clear` starts over. Sorting lays the indices out in drawing order,
 * so neighbouring pieces with equal state can share a call. The device buffers are shared by all
 * batches: preparing one replaces the contents of another, which must have been drawn by then.
 */
#include "engine/draw/DrawBatches.h"

#include <algorithm>
#include <cstddef>

#include <epoxy/gl.h>

#include "engine/draw/Atlas.h"
#include "engine/draw/DeviceTextures.h"
#include "engine/draw/DrawCounters.h"
#include "engine/draw/DrawView.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/Material.h"
#include "engine/draw/ScreenTiles.h"
#include "engine/draw/ShaderProgram.h"

namespace {

struct Buffers {
    GLuint Layout = 0;
    GLuint Vertices = 0;
    GLuint Indices = 0;
};

Buffers& TheBuffers() {
    static Buffers buffers;
    return buffers;
}

void BindBuffers() {
    Buffers& buffers = TheBuffers();
    // The vertex array remembers the index buffer and the attributes, but not the binding of the
    // array buffer, which `Upload` needs.
    if (buffers.Layout) {
        glBindVertexArray(buffers.Layout);
        glBindBuffer(GL_ARRAY_BUFFER, buffers.Vertices);
        return;
    }
    glGenVertexArrays(1, &buffers.Layout);
    glGenBuffers(1, &buffers.Vertices);
    glGenBuffers(1, &buffers.Indices);
    glBindVertexArray(buffers.Layout);
    glBindBuffer(GL_ARRAY_BUFFER, buffers.Vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers.Indices);

    struct Attribute {
        GLint Count;
        GLenum Type;
        GLboolean IsFraction;
        size_t Offset;
    };
    // The place in this table is the attribute's index in the shader. Tint arrives as a fraction,
    // 255 as 1.0, while Page keeps its numbers, 3 as 3.0. `PictureNumber` is not passed on and
    // only counts in the stride.
    constexpr Attribute Attributes[] = {{3, GL_FLOAT, GL_FALSE, offsetof(DrawVertex, Position)},
                                        {2, GL_FLOAT, GL_FALSE, offsetof(DrawVertex, Point)},
                                        {4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(DrawVertex, Tint)},
                                        {4, GL_UNSIGNED_BYTE, GL_FALSE, offsetof(DrawVertex, Page)}};
    GLuint index = 0;
    for (const Attribute& attribute : Attributes) {
        glVertexAttribPointer(index, attribute.Count, attribute.Type, attribute.IsFraction, sizeof(DrawVertex),
                              reinterpret_cast<const void*>(attribute.Offset));
        glEnableVertexAttribArray(index++);
    }
}

void UseState(const DrawState& state, bool hides, bool shrinks, const Matrix4& viewProjection) {
    using enum ShaderProgram::Kind;
    auto kind = hides ? CuttingOut : Mixing;
    if (state.Material) {
        const auto& program = ShaderProgram::Get(*state.Material, state.Properties, kind);
        program.Use(viewProjection);
        program.SetProperties(*state.Material, state.Properties, state.Texture);
        return;
    }
    auto source = state.Texture ? ShaderProgram::Source::Texture : ShaderProgram::Source::Atlas;
    ShaderProgram::Get(Shader::Plain(), state.IsToned, kind, source).Use(viewProjection);
    if (state.Texture)
        DeviceTextures::Bind(*state.Texture, state.IsPattern);
    else
        Atlas::Prepare(shrinks);
}

}  // namespace

void DrawBatches::Begin(int order, float distance, const DrawState& state) {
    // Only the last piece is compared, so equal surfaces with another one between them stay apart,
    // and their order is kept.
    if (!_pieces.empty()) {
        const Piece& last = _pieces.back();
        if (last.Order == order && last.Distance == distance && last.State == state)
            return;
    }
    _pieces.push_back(
        {.Order = order, .Distance = distance, .First = static_cast<uint32_t>(_indices.size()), .State = state});
}

// Makes a fan around the first corner: four corners give 0, 1, 2 and 0, 2, 3, on which `Fills`
// relies. Fewer than three add no triangle. `Begin` must have made a piece.
void DrawBatches::AddPolygon(std::span<const DrawVertex> corners) {
    auto first = static_cast<uint32_t>(_vertices.size());
    _vertices.insert(_vertices.end(), corners.begin(), corners.end());
    for (uint32_t i = 2; i < corners.size(); ++i)
        _indices.insert(_indices.end(), {first, first + i - 1, first + i});
    _pieces.back().Count = static_cast<uint32_t>(_indices.size()) - _pieces.back().First;
    ++Counters().Quads;
}

void DrawBatches::AddTriangles(std::span<const DrawVertex> vertices, std::span<const uint16_t> triangles) {
    auto first = static_cast<uint32_t>(_vertices.size());
    _vertices.insert(_vertices.end(), vertices.begin(), vertices.end());
    // The indices count from this mesh's own first vertex: with 100 vertices there already, 2
    // becomes 102.
    for (uint16_t index : triangles)
        _indices.push_back(first + index);
    _pieces.back().Count = static_cast<uint32_t>(_indices.size()) - _pieces.back().First;
}

// Far to near, opaque surfaces too: soft edges of a near surface must find the far one behind them.
void DrawBatches::Sort() {
    std::sort(_pieces.begin(), _pieces.end(), [](const Piece& a, const Piece& b) {
        if (a.Order != b.Order)
            return a.Order < b.Order;
        // `First` grows in the order of adding and decides ties, as `std::sort` does not keep
        // equal pieces in order.
        return a.Distance != b.Distance ? a.Distance > b.Distance : a.First < b.First;
    });
    _sortedIndices.clear();
    for (Piece& piece : _pieces) {
        auto start = _indices.begin() + piece.First;
        // From here on `First` counts in `_sortedIndices`, no longer in `_indices`. Sorting
        // therefore belongs only once to each filling.
        piece.First = static_cast<uint32_t>(_sortedIndices.size());
        _sortedIndices.insert(_sortedIndices.end(), start, start + piece.Count);
    }
}

bool DrawBatches::Shrinks(const Piece& piece, const DrawView& view) const {
    // From here on the smaller copies of the atlas look better.
    constexpr float Much = 1.41f;
    auto isMuch = [&](const DrawVertex& a, const DrawVertex& b, Vector2 from, Vector2 to) {
        // Compares a side's length in atlas pixels with that on the screen: 142 pixels shown on
        // 100 are more than 1.41 times as many, so they count as shrunk.
        return (b.Point - a.Point).Length() * Atlas::PageSize > Much * (to - from).Length();
    };
    // Looks at every second triangle only, because a picture has two, which are alike.
    for (uint32_t i = piece.First; i < piece.First + piece.Count; i += 6) {
        const DrawVertex &a = _vertices[_sortedIndices[i]], &b = _vertices[_sortedIndices[i + 1]],
                         &c = _vertices[_sortedIndices[i + 2]];
        Vector2 corner = view.OnScreen(b.Position);
        // Two sides that meet in one corner, so shrinking in only one direction is noticed too.
        if (isMuch(a, b, view.OnScreen(a.Position), corner) || isMuch(b, c, corner, view.OnScreen(c.Position)))
            return true;
    }
    return false;
}

void DrawBatches::Upload() {
    BindBuffers();
    // Replaces the whole contents, so everything must have been added and sorted before.
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_vertices.size() * sizeof(DrawVertex)), _vertices.data(),
                 GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(_sortedIndices.size() * sizeof(uint32_t)),
                 _sortedIndices.data(), GL_STREAM_DRAW);
}

bool DrawBatches::IsSolid(const Piece& piece) const {
    // A material or the atlas gives no such certainty, so those count as not solid. Then the piece
    // is blended, and never taken to hide others.
    if (!piece.State.Texture || piece.State.Material || !DeviceTextures::IsOpaque(*piece.State.Texture))
        return false;
    auto first = _sortedIndices.begin() + piece.First;
    return std::all_of(first, first + piece.Count, [&](uint32_t index) { return _vertices[index].Tint[3] == 255; });
}

bool DrawBatches::Fills(const Piece& piece, const DrawView& view, Vector2 low, Vector2 high) const {
    constexpr uint32_t Quad = 6;
    constexpr float Rounding = 0.25f;
    if (piece.Count != Quad || !IsSolid(piece))
        return false;
    // The picture fills the area when each of its corners lies beyond another corner of the area.
    int corners = 0;
    // Of the six indices, 3 and 4 name corners again.
    for (uint32_t i : {0, 1, 2, 5}) {
        Vector2 at = view.OnScreen(_vertices[_sortedIndices[piece.First + i]].Position);
        bool isLeft = at.x <= low.x + Rounding, isRight = at.x >= high.x - Rounding;
        bool isLow = at.y <= low.y + Rounding, isHigh = at.y >= high.y - Rounding;
        // Each corner of the area has a bit: left low 0, left high 1, right low 2, right high 3.
        // For an area of 100 by 50, a picture corner at (-5, 60) sets bit 1. One that lies inside
        // sets none, and the test fails.
        if (isLeft != isRight && isLow != isHigh)
            corners |= 1 << (2 * isRight + isHigh);
    }
    return corners == 0b1111;
}

bool DrawBatches::Arrange(const DrawView& view, bool hasDepth) {
    Sort();
    _isArranged = true;
    _firstSeen = 0;
    // Testing depths takes time, also where no surface could fail the test.
    _hasDepth = hasDepth || view.IsShadow || (!_pieces.empty() && _pieces.front().Order <= Material::LastOpaqueOrder);
    // With depth a later piece may be hidden by an earlier one, so its place in the order does not
    // prove that it covers anything.
    if (_hasDepth)
        return false;
    // Backwards, to find the topmost picture that fills the view; all pieces before it can be
    // skipped.
    for (size_t i = _pieces.size(); i-- > 0;) {
        if (Fills(_pieces[i], view, {}, view.Size)) {
            _firstSeen = i;
            return true;
        }
    }
    return false;
}

void DrawBatches::Prepare(const DrawView& view, bool hasDepth) {
    if (_indices.empty())
        return;
    // If it is arranged already, `hasDepth` has no effect here.
    if (!_isArranged)
        Arrange(view, hasDepth);
    // Atlas places may have been reserved without pixels, which must be there before anything is
    // drawn.
    DeviceTextures::FillAtlas();
    Upload();
}

void DrawBatches::Draw(const DrawView& view, const ScreenArea& area, size_t from, size_t to) {
    // The default `to` is the largest number and is cut down to the number of pieces here.
    to = std::min(to, _pieces.size());
    if (from >= to)
        return;
    // Colours are already multiplied by alpha, so they are added as they are; alpha 0 takes
    // nothing away from what lies behind.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    if (_hasDepth)
        glEnable(GL_DEPTH_TEST);
    else
        glDisable(GL_DEPTH_TEST);
    for (size_t next = FirstSeenIn(view, area, from, to); next < to;)
        next = DrawAlike(next, to, view, area);
    // Pieces that hide nothing switch depth writing off. Left so, the next `glClear` would not
    // clear the depth.
    glDepthMask(GL_TRUE);
}

size_t DrawBatches::FirstSeenIn(const DrawView& view, const ScreenArea& area, size_t from, size_t to) const {
    // May end up beyond `to`, for example 5 with `to` 3; then nothing is drawn, as a later piece
    // covers it all.
    from = std::max(from, _firstSeen);
    if (_hasDepth)
        return from;
    Vector2 low{static_cast<float>(area.Left), static_cast<float>(area.Bottom)};
    Vector2 high{static_cast<float>(area.Right), static_cast<float>(area.Top)};
    for (size_t i = to; i-- > from;) {
        if (Fills(_pieces[i], view, low, high))
            return i;
    }
    return from;
}

bool DrawBatches::IsIn(const Piece& piece, const ScreenArea& area) const {
    // Smoothed edges reach into the next pixel.
    return !_isDescribed ||
           (piece.Low.x <= static_cast<float>(area.Right + 1) && piece.High.x >= static_cast<float>(area.Left - 1) &&
            piece.Low.y <= static_cast<float>(area.Top + 1) && piece.High.y >= static_cast<float>(area.Bottom - 1));
}

// Steps over a piece outside the area, otherwise joins its followers while they agree in all that
// is set below. It always moves on by at least one piece, so the loop in `Draw` ends.
size_t DrawBatches::DrawAlike(size_t first, size_t end, const DrawView& view, const ScreenArea& area) {
    const Piece& piece = _pieces[first];
    if (!IsIn(piece, area))
        return first + 1;
    auto hides = [&](const Piece& other) { return view.IsShadow || other.Order <= Material::LastOpaqueOrder; };
    auto isOverlay = [](const Piece& other) { return other.Order >= Material::OverlayOrder; };
    // Only a processor pays for reading smaller copies, so only there it is found out whether any are needed.
    bool shrinks = !GraphicsDevice::Current().IsSoftware;
    bool isSolid = IsSolid(piece);
    uint32_t count = 0;
    size_t next = first;
    // A piece outside the area ends the run too, since one call covers a single unbroken stretch
    // of indices. Equal textures can still differ in solidity, through their tints.
    for (; next < end && IsIn(_pieces[next], area) && _pieces[next].State == piece.State &&
           hides(_pieces[next]) == hides(piece) && isOverlay(_pieces[next]) == isOverlay(piece) &&
           (!piece.State.Texture || IsSolid(_pieces[next]) == isSolid);
         ++next) {
        count += _pieces[next].Count;
        shrinks = shrinks || (piece.State.IsFromAtlas() && Shrinks(_pieces[next], view));
    }
    // Only surfaces that hide write their depth. Overlays pass the test at any depth, the others
    // when they are as near or nearer.
    glDepthMask(hides(piece));
    glDepthFunc(isOverlay(piece) ? GL_ALWAYS : GL_LEQUAL);
    // At full alpha blending would give the same colour, but read the framebuffer for it.
    if (isSolid)
        glDisable(GL_BLEND);
    else
        glEnable(GL_BLEND);
    UseState(piece.State, hides(piece), shrinks, view.ViewProjection);
    // The offset is in bytes: pieces of 6, 6 and 12 indices starting at index 30 become 24 indices
    // from byte 120.
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(size_t{piece.First} * sizeof(uint32_t)));
    ++Counters().DrawCalls;
    return next;
}

void DrawBatches::Clear() {
    _vertices.clear();
    _indices.clear();
    _pieces.clear();
    // Boxes and order belonged to the old pieces: the next `Prepare` must arrange anew, and `IsIn`
    // must not use old boxes.
    _isArranged = _isDescribed = false;
}

void DrawBatches::Close() {
    // Only forgets the names, without calling the device. `Layout` 0 makes `BindBuffers` create
    // new ones.
    TheBuffers() = {};
}
