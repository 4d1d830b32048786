/*
 * Loads meshes from content, either from .obj text or from a YAML description of a simple shape.
 * The loader chooses by the file's ending and returns a maker that hands out the finished mesh or
 * builds the flat shape when called. The .obj text is read line by line into lists of points, and
 * each face then turns its corners into vertices and triangles. Faces look only at what was read
 * before them, so the order of lines matters.
 */
#include "engine/draw/MeshFile.h"

#include <map>
#include <stdexcept>

#include "base/ContentReader.h"
#include "base/Text.h"
#include "engine/content/AssetLoader.h"
#include "engine/draw/Solids.h"

ENUM(MeshShape, uint8_t, Quad, Ground, RoundedRectangle, Disc);

namespace {

// A shape that needs no 3D program.
struct ShapeFile {
    DESCRIBED(ShapeFile)

    MeshShape shape = MeshShape::Quad;
    Vector2 size{1, 1};
    float radius = 0;
    // Solid parts take the place of the flat shape.
    std::vector<SolidPart> parts;
};

DESCRIBE(ShapeFile, shape, size, radius, parts);

Ptr<Mesh> MakeShape(const ShapeFile& file) {
    switch (file.shape) {
        case MeshShape::Quad:
            // A copy, so that changes to the loaded asset don't reach the shared square. Size and
            // radius play no part for this shape or for Ground.
            return Make<Mesh>(*Mesh::Quad());
        case MeshShape::Ground:
            return Make<Mesh>(*Mesh::Ground());
        case MeshShape::RoundedRectangle:
            return Mesh::RoundedRectangle(file.size, file.radius);
        case MeshShape::Disc:
            // Half the shorter side is the largest radius that fits: 2 by 2 becomes a circle, 4 by
            // 2 a bar with round ends.
            return Mesh::RoundedRectangle(file.size, std::min(file.size.x, file.size.y) / 2);
    }
    return nullptr;
}

const AssetLoader loadsMeshes(Mesh::StaticClass, "meshes", {".yaml", ".obj"}, [](AssetFile& file) -> AssetMaker {
    if (file.Name.ends_with(".obj")) {
        auto mesh = ReadObj(file.Read());
        return [mesh](const NeededAssets&) { return mesh; };
    }
    ShapeFile shape;
    // If parsing fails, `shape` keeps its defaults and the maker gives a unit square.
    if (auto node = ContentNode::Parse(file.Read(), file.Name, file.Errors))
        ContentReader(file.Errors).Read(*node, shape, file.Path);
    // Solids are built once, now, and the maker only hands them out; flat shapes are built when
    // the maker runs.
    if (!shape.parts.empty())
        return [mesh = MakeSolid(shape.parts)](const NeededAssets&) { return mesh; };
    return [shape](const NeededAssets&) { return MakeShape(shape); };
});

class ObjReader {
public:
    Ptr<Mesh> Read(std::string_view text) {
        for (const std::string& line : Text::Split(text, '\n'))
            ReadLine(Words(line));
        if (_triangles.empty())
            throw std::runtime_error("holds no faces");
        return Make<Mesh>(std::move(_vertices), std::move(_triangles));
    }

private:
    static std::vector<std::string> Words(std::string_view line) {
        auto words = Text::Split(Text::Trim(line), ' ');
        // Several spaces in a row leave empty words between them, which would shift the numbers.
        std::erase(words, "");
        return words;
    }

    // Lines of any other kind, such as comments and groups, are skipped.
    void ReadLine(const std::vector<std::string>& words) {
        if (words.empty())
            return;
        const std::string& kind = words[0];
        if (kind == "v")
            _points.push_back(ReadPoint(words));
        else if (kind == "vt")
            _texturePoints.push_back(static_cast<Vector2>(ReadPoint(words)));
        else if (kind == "vn")
            _normals.push_back(ReadPoint(words));
        else if (kind == "f")
            ReadFace(words);
    }

    // These files have z towards the viewer.
    static Vector3 ReadPoint(const std::vector<std::string>& words) {
        // Numbers that are missing or unreadable count as 0, and those after the third are
        // ignored. "v 1 2 3" becomes (1, 2, -3).
        float values[3] = {};
        for (size_t i = 0; i < 3 && i + 1 < words.size(); ++i)
            values[i] = static_cast<float>(Text::ToDouble(words[i + 1]).value_or(0));
        return {values[0], values[1], -values[2]};
    }

    void ReadFace(const std::vector<std::string>& words) {
        std::vector<uint16_t> corners;
        for (size_t i = 1; i < words.size(); ++i)
            corners.push_back(FindCorner(words[i]));
        // Splits a face into a fan around its first corner: a, b, c, d gives abc and acd. This
        // fits convex faces; fewer than three corners add nothing.
        for (size_t i = 2; i < corners.size(); ++i)
            _triangles.insert(_triangles.end(), {corners[0], corners[i - 1], corners[i]});
    }

    // "point/texture point/normal", counted from 1, or from the end when below 0.
    uint16_t FindCorner(const std::string& text) {
        auto known = _corners.find(text);
        if (known != _corners.end())
            return known->second;
        auto parts = Text::Split(text, '/');
        MeshVertex vertex{.Position = Pick(_points, parts, 0, true)};
        vertex.TexturePoint = Pick(_texturePoints, parts, 1, false);
        // Without a third part the vertex keeps the default normal of MeshVertex.
        if (parts.size() > 2)
            vertex.Normal = Pick(_normals, parts, 2, false);
        // Checked before adding: the last vertex allowed gets index 65535, the highest that 16
        // bits hold.
        if (_vertices.size() > 0xFFFF)
            throw std::runtime_error("has more than 65536 corners");
        _vertices.push_back(vertex);
        return _corners[text] = static_cast<uint16_t>(_vertices.size() - 1);
    }

    template <class T>
    static T Pick(const std::vector<T>& values, const std::vector<std::string>& parts, size_t part, bool isNeeded) {
        int64_t number = part < parts.size() ? Text::ToInt(parts[part]).value_or(0) : 0;
        // With 8 values, 3 gives index 2 and -1 gives index 7. A 0 stands for a part that is
        // absent or unreadable and gives -1, which is out of range.
        int64_t index = number < 0 ? static_cast<int64_t>(values.size()) + number : number - 1;
        if (index >= 0 && index < static_cast<int64_t>(values.size()))
            return values[static_cast<size_t>(index)];
        // Only an absent part that isn't needed may pass, as a zero value; a number that points
        // nowhere is an error.
        if (isNeeded || number != 0)
            throw std::runtime_error("has a face with a corner that does not exist");
        return {};
    }

    std::vector<Vector3> _points, _normals;
    std::vector<Vector2> _texturePoints;
    std::map<std::string, uint16_t> _corners;
    std::vector<MeshVertex> _vertices;
    std::vector<uint16_t> _triangles;
};

}  // namespace

Ptr<Mesh> ReadObj(std::string_view text) {
    // Each text needs a fresh reader, because Read moves the lists out of it.
    return ObjReader().Read(text);
}
