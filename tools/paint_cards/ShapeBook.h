#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// One part of a shape, as its line in the book says it: "limb coat -12 0 5 -10 20 6".
struct ShapePart {
    // One of those that shapes.txt explains: "blob", "line", or "use" for another shape and "with" for colours.
    std::string Kind;
    // A colour, or the name of the shape that is used.
    std::string Name;
    std::vector<double> Numbers;
    // Colours that take the place of others, in a used shape or in all that follows.
    std::map<std::string, std::string> Colours;
};

// What shapes look like and which shapes make up a picture, from text files.
class ShapeBook {
public:
    // Throws std::runtime_error with the line that it does not understand. Both read a file that has shapes
    // and pictures.
    void ReadShapes(const std::string& path);
    void ReadPictures(const std::string& path);

    const std::vector<ShapePart>& FindShape(const std::string& name) const;
    // None for a name that nobody described.
    std::optional<std::string> FindPicture(const std::string& name) const;
    // The pictures that are no cards: "Lanes/campfire".
    std::vector<std::string> FindPaths() const;

private:
    std::map<std::string, std::vector<ShapePart>> _shapes;
    std::map<std::string, std::string> _pictures;
};
