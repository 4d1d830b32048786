/*
 * Turns the sorted pieces of a view into boxes on the screen, each with a number mixed from what
 * it is drawn with. Describe first places the vertices, then walks the triangles of each piece,
 * gathers those that form one polygon in an Outline and splits large turned polygons into slices.
 * The number starts from the view's matrix, takes in the state and then the vertices, so the same
 * picture gives the same number again unless its shader changes with time. The pieces and their
 * sorted indices must be complete before.
 */
#include <algorithm>
#include <cstring>
#include <utility>

#include "engine/draw/DeviceTextures.h"
#include "engine/draw/DrawBatches.h"
#include "engine/draw/DrawView.h"
#include "engine/draw/Material.h"
#include "engine/draw/ShaderProgram.h"
#include "engine/draw/ShadowMap.h"

namespace {

// Numbers that were mixed from different bytes differ, as far as anybody will ever see.
uint64_t Mix(uint64_t number, uint64_t more) {
    // The two constants differ, so swapping the arguments gives another result and the order of
    // mixing counts. The product needs 128 bits: folding its upper half onto the lower one lets
    // high bits of the input reach low bits of the result.
    auto product = static_cast<unsigned __int128>(number ^ 0xA0761D6478BD642F) * (more ^ 0xE7037ED1A0B428DB);
    return static_cast<uint64_t>(product) ^ static_cast<uint64_t>(product >> 64);
}

template <class T>
uint64_t MixBytes(uint64_t number, const T& value) {
    // Padding would be mixed in too, so a type that has some could give two numbers for equal
    // values.
    static_assert(sizeof(T) % sizeof(uint64_t) == 0 && std::is_trivially_copyable_v<T>);
    uint64_t words[sizeof(T) / sizeof(uint64_t)];
    std::memcpy(words, &value, sizeof(T));
    for (uint64_t word : words)
        number = Mix(number, word);
    return number;
}

uint64_t MixValues(uint64_t number, const ShaderProperties& properties) {
    for (const auto& value : properties.All()) {
        number = MixBytes(Mix(number, value.Name.Id()), value.Vector);
        if (value.Texture)
            number = Mix(number, DeviceTextures::PictureNumber(*value.Texture));
        for (const Matrix4& matrix : value.Matrix)
            number = MixBytes(number, matrix);
    }
    return number;
}

// Equal only for states that draw the same.
uint64_t NumberOf(const DrawState& state, bool hides) {
    uint64_t number = Mix(hides, state.IsPattern);
    if (state.Texture)
        number = Mix(number, DeviceTextures::PictureNumber(*state.Texture));
    if (!state.Material)
        return number;
    using enum ShaderProgram::Kind;
    const auto& program = ShaderProgram::Get(*state.Material, state.Properties, hides ? CuttingOut : Mixing);
    // The address stands for the program, so numbers match between frames only while the program
    // stays where it is.
    number = MixValues(Mix(number, reinterpret_cast<uintptr_t>(&program)), state.Material->Properties());
    if (state.Properties)
        number = MixValues(number, *state.Properties);
    if (program.HasShadows())
        number = Mix(number, ShadowMap::Number());
    static uint64_t moment = 0;
    // The counter goes up with each use, so such a state gets a new number every time, even within
    // one frame.
    return program.ChangesWithTime() ? Mix(number, ++moment) : number;
}

// The box around what lies between two heights of a polygon.
ScreenPart Slice(std::span<const Vector2> corners, float low, float high, ScreenPart part) {
    // The bounds start the wrong way round, so that the first x found sets both.
    float left = part.High.x, right = part.Low.x;
    for (size_t i = 0; i < corners.size(); ++i) {
        Vector2 from = corners[i], to = corners[(i + 1) % corners.size()];
        if (from.y > to.y)
            std::swap(from, to);
        if (to.y < low || from.y > high)
            continue;
        auto at = [&](float height) {
            return to.y > from.y ? from.x + (to.x - from.x) * (height - from.y) / (to.y - from.y) : from.x;
        };
        // An edge from (0, 0) to (100, 200) in a slice from 32 to 64 gives x = 16 and x = 32. A
        // level edge has no single x for its height, so both of its ends are taken.
        for (float x : {at(std::max(low, from.y)), from.y == to.y ? to.x : at(std::min(high, to.y))}) {
            left = std::min(left, x);
            right = std::max(right, x);
        }
    }
    part.Low = {left, low};
    part.High = {right, high};
    return part;
}

// A large turned picture fills much less than the box around it.
void AddParts(std::vector<ScreenPart>& parts, std::span<const Vector2> corners, const ScreenPart& part) {
    constexpr float Large = 200, Height = 32;
    const bool isLarge = part.High.x - part.Low.x > Large && part.High.y - part.Low.y > Large;
    // Straight means that each corner lies within 2 pixels of a corner of the box.
    const bool isStraight = std::ranges::all_of(corners, [&](Vector2 corner) {
        constexpr float Near = 2;
        return std::min(corner.x - part.Low.x, part.High.x - corner.x) < Near &&
               std::min(corner.y - part.Low.y, part.High.y - corner.y) < Near;
    });
    if (isStraight || !isLarge) {
        parts.push_back(part);
        // An unsliced box may hide what is behind it only if the polygon fills it; a triangle
        // covers half of its box at most.
        parts.back().Hides = part.Hides && isStraight && corners.size() == 4;
        return;
    }
    // A turned square with a box of 300 by 300 pixels gives ten slices, nine of them 32 pixels
    // high and the last 12.
    for (float low = part.Low.y; low < part.High.y; low += Height)
        parts.push_back(Slice(corners, low, std::min(low + Height, part.High.y), part));
}

constexpr float Anywhere = 1e5f;

// A polygon on the screen while its corners are gone through.
struct Outline {
    ScreenPart Part;
    std::vector<Vector2> Corners;

    void Begin(const ScreenPart& part) {
        Part = part;
        Part.Low = {Anywhere, Anywhere};
        Part.High = -Part.Low;
        Corners.clear();
    }
    void Add(const DrawVertex& vertex, Vector2 place) {
        Part.Number = MixBytes(Part.Number, vertex);
        Corners.push_back(place);
        // What lies behind the viewer may reach anywhere.
        Part.Low = place.x == Anywhere ? -place : Lower(Part.Low, place);
        Part.High = Higher(Part.High, place);
    }
    static Vector2 Lower(Vector2 a, Vector2 b) { return {std::min(a.x, b.x), std::min(a.y, b.y)}; }
    static Vector2 Higher(Vector2 a, Vector2 b) { return {std::max(a.x, b.x), std::max(a.y, b.y)}; }
};

// Triangles that share their first corner and an edge are one polygon, mostly a quad. Returns where the next begins.
template <class Add>
const uint32_t* GoAround(const uint32_t* next, const uint32_t* end, const Add& add) {
    const uint32_t first = next[0];
    uint32_t last = next[1];
    add(first);
    add(last);
    // Indices 0 1 2, 0 2 3 give the corners 0, 1, 2, 3. The first triangle matches itself, so each
    // call moves on by at least one. The range must hold whole triangles and not be empty, or
    // `next` would step past `end`.
    for (; next != end && next[0] == first && next[1] == last; next += 3) {
        last = next[2];
        add(last);
    }
    return next;
}

}  // namespace

std::vector<ScreenPart> DrawBatches::Describe(const DrawView& view) {
    // A view that moves changes the numbers of all parts, even if nothing else did.
    const uint64_t sight = MixBytes(0, view.ViewProjection);
    _onScreen.clear();
    for (const DrawVertex& vertex : _vertices) {
        bool isBehind = !view.IsFlat && view.DepthOf(vertex.Position) <= 0;
        // OnScreen divides by W, which gives no usable place at or behind a viewer with
        // perspective. Such points get a mark that Outline::Add knows by its x.
        _onScreen.push_back(isBehind ? Vector2{Anywhere, Anywhere} : view.OnScreen(vertex.Position));
    }
    std::vector<ScreenPart> parts;
    Outline outline;
    auto add = [&](uint32_t vertex) { outline.Add(_vertices[vertex], _onScreen[vertex]); };
    for (size_t i = _firstSeen; i < _pieces.size(); ++i) {
        Piece& piece = _pieces[i];
        const uint64_t state = Mix(sight, NumberOf(piece.State, piece.Order <= Material::LastOpaqueOrder));
        const bool hides = !_hasDepth && IsSolid(piece);
        const uint32_t *next = _sortedIndices.data() + piece.First, *end = next + piece.Count;
        piece.Low = {Anywhere, Anywhere};
        piece.High = -piece.Low;
        while (next != end) {
            outline.Begin({.Number = state, .Piece = i, .Hides = hides});
            next = GoAround(next, end, add);
            // The piece's box is worked out anew here, around whole polygons and before they are
            // sliced.
            piece.Low = Outline::Lower(piece.Low, outline.Part.Low);
            piece.High = Outline::Higher(piece.High, outline.Part.High);
            AddParts(parts, outline.Corners, outline.Part);
        }
    }
    _isDescribed = true;
    return parts;
}
