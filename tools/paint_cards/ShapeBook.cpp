/*
 * Reads shapes and picture descriptions from text files into two maps, and looks them up by name.
 * Both readers may run on the same file and on several files in turn, and lookups see what has
 * been read so far. Picture descriptions are kept as plain text for the painters to take apart.
 */
#include "ShapeBook.h"

#include <sstream>
#include <stdexcept>

#include "base/Files.h"
#include "base/Text.h"

static std::vector<std::string> ReadLines(const std::string& path) {
    auto text = Files::Read(path);
    if (!text)
        throw std::runtime_error(path + " is missing");
    return Text::Split(*text, '\n');
}

// The first word is the kind; the others are told apart by their form, in any order. "use pine 10
// 0 coat=red" gives the name pine, the numbers 10 and 0, and red in place of coat. A second word
// that is no number throws.
static ShapePart ReadPart(const std::string& line) {
    std::istringstream words(line);
    ShapePart part;
    words >> part.Kind;
    for (std::string word; words >> word;) {
        size_t equals = word.find('=');
        if (equals != std::string::npos)
            part.Colours[word.substr(0, equals)] = word.substr(equals + 1);
        else if (auto number = Text::ToDouble(word))
            part.Numbers.push_back(*number);
        else if (part.Name.empty())
            part.Name = word;
        else
            throw std::runtime_error("\"" + word + "\" is no number in: " + line);
    }
    return part;
}

void ShapeBook::ReadShapes(const std::string& path) {
    // Points into the map, whose elements stay where they are when others are added. Indented
    // lines before the first heading are dropped.
    std::vector<ShapePart>* shape = nullptr;
    for (const std::string& line : ReadLines(path)) {
        std::string_view text = Text::Trim(line);
        if (text.empty() || text.starts_with('#'))
            continue;
        if (!line.starts_with(' '))
            shape = &_shapes[std::string(text)];
        else if (shape)
            shape->push_back(ReadPart(std::string(text)));
    }
}

void ShapeBook::ReadPictures(const std::string& path) {
    for (const std::string& line : ReadLines(path)) {
        // The first colon ends the name, so a description may have more of them. A later line of
        // the same name replaces the earlier one.
        size_t colon = line.find(':');
        if (!line.starts_with('#') && colon != std::string::npos)
            _pictures[line.substr(0, colon)] = Text::Trim(std::string_view(line).substr(colon + 1));
    }
}

const std::vector<ShapePart>& ShapeBook::FindShape(const std::string& name) const {
    auto found = _shapes.find(name);
    if (found == _shapes.end())
        throw std::runtime_error("There is no shape \"" + name + "\"");
    return found->second;
}

std::optional<std::string> ShapeBook::FindPicture(const std::string& name) const {
    auto found = _pictures.find(name);
    return found == _pictures.end() ? std::nullopt : std::optional(found->second);
}

std::vector<std::string> ShapeBook::FindPaths() const {
    std::vector<std::string> paths;
    for (const auto& [name, description] : _pictures) {
        if (name.find('/') != std::string::npos)
            paths.push_back(name);
    }
    return paths;
}
