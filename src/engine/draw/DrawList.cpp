/*
 * Turns quads, meshes and texts into vertices and draw states for DrawBatches. An Ink translates
 * each style once: whatever can travel in the vertices goes there, so that the state stays equal
 * for as many things as possible. The Add methods drop what faces away if its material is
 * one-sided, except for loose triangles, and cut the rest to the clip areas before it reaches the
 * batches. Flush then prepares, draws and empties them. The batches come from a pool that all
 * lists share and return to it when a list ends.
 */
#include "engine/draw/DrawList.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/draw/Clipping.h"
#include "engine/draw/DeviceTextures.h"
#include "engine/draw/DrawView.h"
#include "engine/draw/Light.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/ScreenTiles.h"
#include "engine/draw/Shader.h"
#include "engine/draw/TextState.h"

namespace {

// Rounds to the nearest step: 0.5 becomes 128. Values outside 0 to 1 are cut off first, as the
// cast could not hold them.
uint8_t ToByte(float value) {
    return static_cast<uint8_t>(std::clamp(value, 0.f, 1.f) * 255 + 0.5f);
}

Colour operator*(const Colour& a, const Colour& b) {
    return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}

// An order of 0 counts as not given, so a style cannot ask for order 0 itself.
int OrderOf(const DrawStyle& style) {
    if (style.Order != 0)
        return style.Order;
    return style.Material ? style.Material->Order() : Material::TransparentOrder;
}

// A style as the batches want it: what to bind, and what goes into each vertex.
class Ink {
public:
    explicit Ink(const DrawStyle& style) : Order(OrderOf(style)), _isAdditive(style.IsAdditive) {
        const Material* material = style.Material;
        if (!material) {
            UsePicture(style.Texture);
        } else if (material->GetShader().IsPlain()) {
            UsePlainMaterial(style);
        } else {
            _isAdditive |= material->GetShader().IsAdditive;
            State = {style.Texture, material, style.Properties};
        }
        // Must come last, because UsePlainMaterial replaces the whole tint, alpha included.
        _tint.a *= style.Alpha;
    }
    // A picture that is in the atlas already.
    Ink(const AtlasPlace& place, const DrawStyle& style)
        : Order(OrderOf(style)),
          _part(place.Part),
          _page{static_cast<uint8_t>(place.Page), 255, 0, 0},
          _pictureNumber(place.Number),
          _tint(Colour::White.WithAlpha(style.Alpha)),
          _isAdditive(style.IsAdditive) {}

    DrawVertex Vertex(const Vector3& position, Vector2 point, const Colour& colour) const {
        // Colours are multiplied by their alpha here and cut to 0 to 1 only afterwards. White at
        // alpha 0.5 gives 128 in all four bytes; an additive one keeps the 128 in its colours but
        // gets alpha 0, which in premultiplied blending leaves all of what lies behind.
        Colour tint = colour * _tint;
        DrawVertex vertex{position,
                          {_part.x + point.x * _part.width, _part.y + point.y * _part.height},
                          {ToByte(tint.r * tint.a), ToByte(tint.g * tint.a), ToByte(tint.b * tint.a),
                           _isAdditive ? uint8_t{0} : ToByte(tint.a)},
                          {},
                          _pictureNumber};
        std::copy(std::begin(_page), std::end(_page), vertex.Page);
        return vertex;
    }

    DrawState State;
    int Order;

private:
    void UsePicture(const Texture* texture) {
        if (!texture)
            texture = Texture::White().Get();
        // A picture from the atlas leaves State.Texture empty; its page and number go into the
        // vertices instead. That keeps the state equal for different pictures, while a texture of
        // its own splits the batch.
        if (const AtlasPlace* place = DeviceTextures::FindInAtlas(*texture)) {
            _part = place->Part;
            _page[0] = static_cast<uint8_t>(place->Page);
            _pictureNumber = place->Number;
        } else {
            State.Texture = texture;
        }
    }

    // The few values of such a material travel in the vertices, so that it is drawn together with all that is plain.
    void UsePlainMaterial(const DrawStyle& style) {
        static const PropertyName MainTexture("_MainTex"), Placement("_MainTex_ST"), Tint("_Color"),
            Brightness("_Brightness"), Desaturation("_Desaturation"), Diffuse("_Diffuse");
        auto find = [&](PropertyName name) { return style.Material->Find(name, style.Properties); };
        // The style's own texture wins, then `_Diffuse` if it holds one, then `_MainTex`. With
        // none of them the picture is white.
        const auto* own = find(Diffuse);
        if (!own || !own->Texture)
            own = find(MainTexture);
        const Texture* texture = style.Texture || !own ? style.Texture : own->Texture.Get();
        if (const auto* placement = find(Placement)) {
            const Vector4& place = placement->Vector;
            // A placement may lead beyond 0 to 1, where an atlas page would show neighbouring
            // pictures, so the texture is bound by itself. Scale is in x and y, offset in z and w:
            // (2, 2, 0.5, 0) takes the point (1, 1) to (2.5, 2).
            State.Texture = texture ? texture : Texture::White().Get();
            State.IsPattern = true;
            _part = {place.z, place.w, place.x, place.y};
        } else {
            UsePicture(texture);
        }
        if (const auto* tint = find(Tint))
            _tint = {tint->Vector.x, tint->Vector.y, tint->Vector.z, tint->Vector.w};
        const auto *brightness = find(Brightness), *desaturation = find(Desaturation);
        _page[1] = ToByte(brightness ? brightness->Vector.x : 1);
        _page[2] = ToByte(desaturation ? desaturation->Vector.x : 0);
        // Compared as bytes, so a brightness of 0.999 rounds to 255 and counts as untoned.
        // Brightness above 1 is cut to 255 as well.
        State.IsToned = _page[1] != 255 || _page[2] != 0;
    }

    Rect _part{0, 0, 1, 1};
    // As DrawVertex::Page has it.
    uint8_t _page[4] = {0, 255, 0, 0};
    uint32_t _pictureNumber = 0;
    Colour _tint;
    bool _isAdditive = false;
};

void AddPolygon(DrawBatches& batches, std::span<const DrawVertex> corners, const Ink& ink, const DrawStyle& style) {
    // Begin takes the same order, distance and state for every piece, so a polygon that was cut
    // keeps its place among the others.
    if (IsWhole(corners, style.Clip)) {
        batches.Begin(ink.Order, style.Distance, ink.State);
        batches.AddPolygon(corners);
        return;
    }
    for (const auto& piece : Clip(corners, style.Clip)) {
        // Cutting may leave a point or an edge, which makes no triangle.
        if (piece.size() < 3)
            continue;
        batches.Begin(ink.Order, style.Distance, ink.State);
        batches.AddPolygon(piece);
    }
}

void AddQuad(DrawBatches& batches, const DrawQuad& quad, const Ink& ink, const DrawStyle& style) {
    Vector2 low = quad.Part.Min(), high = quad.Part.Max();
    // The texture points go around in the same order as the corners: bottom left, top left, top
    // right, bottom right.
    const DrawVertex corners[] = {
        ink.Vertex(quad.Corners[0], low, quad.Tint), ink.Vertex(quad.Corners[1], {low.x, high.y}, quad.Tint),
        ink.Vertex(quad.Corners[2], high, quad.Tint), ink.Vertex(quad.Corners[3], {high.x, low.y}, quad.Tint)};
    AddPolygon(batches, corners, ink, style);
}

// `corners` of a surface, clockwise as its front shows them.
bool LooksAway(const std::array<Vector3, 4>& corners, const DrawStyle& style, const DrawView& view) {
    static const PropertyName OneSided("_OneSided");
    if (!style.Material || view.IsShadow || style.Material->Float(OneSided) == 0)
        return false;
    // Up times right gives the side that the front faces. A quad upright in the x-y plane has the
    // front (0, 0, -1); seen along (0, 0, 1) the product is -1, so it is shown. With perspective
    // the line from the viewer to the quad counts, as it differs from place to place.
    Vector3 front = Cross(corners[1] - corners[0], corners[3] - corners[0]);
    return Dot(front, view.IsFlat ? view.Forward : corners[0] - view.Position) > 0;
}

// A mesh or text is judged as a whole by the x-y plane of its place, whatever way its single
// triangles face.
bool LooksAway(const Matrix4& place, const DrawStyle& style, const DrawView& view) {
    return style.Material && LooksAway(CornersOf({0, 0, 1, 1}, place), style, view);
}

TextEffect EffectOf(const Material* material) {
    static const PropertyName Outline("_OutlineColor"), Width("_OutlineWidth"), Shadow("_ShadowColor"),
        Offset("_ShadowOffset");
    if (!material || !material->HasProperty(Width))
        return {};
    Vector4 offset = material->Vector(Offset);
    TextEffect effect{
        material->Colour(Outline), material->Float(Width), material->Colour(Shadow), {offset.x, offset.y}};
    // An outline without width and a shadow without alpha count as no effect at all, so ColoursOf
    // may still choose white letters.
    bool isSeen = effect.OutlineWidth > 0 || effect.Shadow.a > 0;
    return isSeen ? effect : TextEffect();
}

// The colour of the letters in their picture, and the one that the picture is drawn with.
struct TextColours {
    Colour Letters;
    Colour Picture;
};
TextColours ColoursOf(const TextShape& shape, const TextEffect& effect, const Colour& own, const Colour& tint) {
    // Emoji keep their colours in a text of any colour.
    if (shape.HasForeignLetters())
        return {(tint * own).WithAlpha(1), Colour::White.WithAlpha(tint.a * own.a)};
    // One multiplication cannot colour letters, outline and shadow differently, so their colours
    // are painted in and only the tint and the alpha are left for drawing. Alpha stays out of the
    // letters, or it would be applied twice.
    if (shape.HasColours() || !effect.IsNone())
        return {own.WithAlpha(1), tint * Colour::White.WithAlpha(own.a)};
    // White letters take any colour while they are drawn.
    return {Colour::White, tint * own};
}

// Moves a picture of letters so that its points fall onto pixels; does nothing to a tilted one.
void AlignToPixels(std::array<Vector3, 4>& corners, const DrawView& view) {
    // Corners 0, 1 and 2 are bottom left, top left and top right, so `side` must share its x with
    // `low` and its y with `high` unless the picture is tilted. Mirrored pictures and those under
    // one pixel fail the test on size.
    Vector2 low = view.OnScreen(corners[0]), high = view.OnScreen(corners[2]), side = view.OnScreen(corners[1]);
    Vector2 size = high - low;
    constexpr float Straight = 0.02f;
    if (size.x < 1 || size.y < 1 || std::abs(side.x - low.x) > Straight || std::abs(side.y - high.y) > Straight)
        return;
    // The world vectors that cover one pixel to the right and one up. If `low` lies at x = 10.3,
    // the shift is -0.3 of `right`; the size does not change.
    Vector3 right = (corners[3] - corners[0]) / size.x, up = (corners[1] - corners[0]) / size.y;
    Vector3 shift = right * (std::round(low.x) - low.x) + up * (std::round(low.y) - low.y);
    for (Vector3& corner : corners)
        corner += shift;
}

// Lists come and go with every frame; their memory stays.
std::vector<std::unique_ptr<DrawBatches>>& SpareBatches() {
    // Never destroyed, so a list that ends while the program shuts down can still give its batches
    // back.
    static auto& spare = *new std::vector<std::unique_ptr<DrawBatches>>;
    return spare;
}

std::unique_ptr<DrawBatches> TakeBatches() {
    auto& spare = SpareBatches();
    if (spare.empty())
        return std::make_unique<DrawBatches>();
    auto batches = std::move(spare.back());
    spare.pop_back();
    return batches;
}

}  // namespace

std::array<Vector3, 4> CornersOf(const Rect& rect, const Matrix4& place) {
    Vector2 low = rect.Min(), high = rect.Max();
    return {place.TransformPoint({low.x, low.y}), place.TransformPoint({low.x, high.y}),
            place.TransformPoint({high.x, high.y}), place.TransformPoint({high.x, low.y})};
}

// The list keeps a reference, so the view must outlive it.
DrawList::DrawList(const DrawView& view) : _view(view), _batches(TakeBatches()) {
    view.Collected = _batches.get();
}

DrawList::~DrawList() {
    // TakeBatches hands out spare batches as they are, so they must go back empty.
    _batches->Clear();
    SpareBatches().push_back(std::move(_batches));
}

const Camera* DrawList::ForCamera() const {
    return _view.ForCamera;
}

bool DrawList::Shows(int layer) const {
    // `layer` must lie between 0 and 31. A mask of 5 shows layers 0 and 2.
    return _view.LayerMask >> layer & 1;
}

float DrawList::DistanceTo(const Vector3& worldPoint) const {
    return _view.SortsByDepth ? _view.DepthOf(worldPoint) : Distance(worldPoint, _view.Position);
}

void DrawList::Add(const DrawQuad& quad, const DrawStyle& style) {
    if (!LooksAway(quad.Corners, style, _view))
        AddQuad(*_batches, quad, Ink(style), style);
}

void DrawList::Add(std::span<const MeshVertex> vertices, std::span<const uint16_t> triangles, const DrawStyle& style) {
    Ink ink(style);
    bool isLit = style.Material && style.Material->GetShader().IsLit;
    std::vector<DrawVertex> corners;
    corners.reserve(vertices.size());
    for (const MeshVertex& vertex : vertices) {
        // Light goes into the vertex colour here, so the normals must be in world space already.
        Colour tint = isLit ? vertex.Tint * Light::On(vertex.Normal) : vertex.Tint;
        corners.push_back(ink.Vertex(vertex.Position, vertex.TexturePoint, tint));
    }
    if (style.Clip.empty()) {
        _batches->Begin(ink.Order, style.Distance, ink.State);
        _batches->AddTriangles(corners, triangles);
        return;
    }
    // Each triangle is cut on its own. One or two indices left over at the end are ignored, and
    // every index must be below the number of vertices.
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const DrawVertex triangle[] = {corners[triangles[i]], corners[triangles[i + 1]], corners[triangles[i + 2]]};
        AddPolygon(*_batches, triangle, ink, style);
    }
}

void DrawList::Add(const Mesh& mesh, const Matrix4& place, const Colour& tint, const DrawStyle& style) {
    if (LooksAway(place, style, _view))
        return;
    // A copy, because the mesh may be drawn in several places and must stay as it is.
    std::vector<MeshVertex> vertices = mesh.Vertices();
    for (MeshVertex& vertex : vertices) {
        vertex.Position = place.TransformPoint(vertex.Position);
        // A scaled place changes the length of the normal, which must not change the light.
        vertex.Normal = place.TransformDirection(vertex.Normal).Normalized();
        vertex.Tint = vertex.Tint * tint;
    }
    Add(vertices, mesh.Triangles(), style);
}

void DrawList::Add(TextLayout& text, const Matrix4& place, const Colour& tint, const DrawStyle& style) {
    if (LooksAway(place, style, _view))
        return;
    TextState& state = *text._state;
    const TextShape& shape = state.LaidOut();
    if (shape.Shown().empty())
        return;
    // Zero stands for a text that is not before the camera.
    Vector2 pixelsPerUnit = _view.PixelsPerUnit(place, text.TextBounds().Centre(), state.Size());
    if (pixelsPerUnit.x <= 0 || tint.a <= 0)
        return;

    TextEffect effect = EffectOf(style.Material);
    auto [letters, colour] = ColoursOf(shape, effect, state.Format.Colour, tint);
    // The Ink for an atlas place takes only the order from the material, so its colour has to be
    // applied here.
    if (style.Material && style.Material->HasProperty("_Color"))
        colour = colour * style.Material->Colour("_Color");
    // A reference, so that the slots set below are kept in the strips.
    auto& strips = state.Images.StripsFor(state, pixelsPerUnit, effect, letters);
    state.Images.MoveTo(_view.OnScreen(place.TransformPoint({})));
    bool mustAlign = state.Images.MustAlign(pixelsPerUnit);
    for (auto& strip : strips) {
        DrawQuad quad{CornersOf(strip.Place, place), {0, 0, 1, 1}, colour};
        // Tested before painting, so strips out of sight cost neither a picture nor room in the
        // atlas.
        if (!_view.MaySee(quad.Corners) || IsClippedAway(quad.Corners, style.Clip))
            continue;
        // A strip may have no picture in the atlas, so it is painted when needed and looked up
        // again. If there is still no place, only this strip is left out.
        const AtlasPlace* atlasPlace = Atlas::Find(strip.Slot);
        if (!atlasPlace) {
            strip.Slot = Atlas::Put(state.Images.Paint(state, strip));
            atlasPlace = Atlas::Find(strip.Slot);
        }
        if (!atlasPlace)
            continue;
        if (mustAlign)
            AlignToPixels(quad.Corners, _view);
        AddQuad(*_batches, quad, Ink(*atlasPlace, style), style);
    }
}

void DrawList::Flush() {
    _batches->Prepare(_view, false);
    // The rectangle is the whole view, with fractions of a pixel cut off.
    _batches->Draw(_view, {0, 0, static_cast<int>(_view.Size.x), static_cast<int>(_view.Size.y)});
    _batches->Clear();
}
