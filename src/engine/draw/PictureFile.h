#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Picture.h"

// A picture that stays in memory as its file, a small part of what its pixels take. They are decoded for one use at a
// time, by a worker when that is known early enough.
class PictureFile {
public:
    // Only reads how large the picture is; throws std::runtime_error when it is none. `name` is for error lines.
    PictureFile(std::string bytes, std::string name);
    // Of the same file. Pixels that are there or on their way stay with the other one.
    PictureFile(const PictureFile& other);
    PictureFile& operator=(const PictureFile&) = delete;
    ~PictureFile();

    // The endings of files in content that are pictures.
    static std::vector<std::string> Extensions() { return {".png", ".jpg", ".tga"}; }

    int Width() const { return _width; }
    int Height() const { return _height; }
    // True for JPEG, which knows no transparency.
    bool IsOpaque() const { return _bytes->starts_with("\xFF\xD8"); }

    // Begins on a worker, unless that has happened.
    void Decode();
    // The pixels are there or on their way.
    bool IsDecoded() const { return _work != nullptr; }
    // Gives back what Decode began and nobody took.
    void DropDecoded();
    // Waits for the pixels and hands them over. Large pictures come with smaller copies, ready for a texture of their
    // own.
    std::vector<Picture> Take();
    // A copy for other uses.
    Picture Read() const;

private:
    struct Work;
    const std::shared_ptr<Work>& CurrentWork();

    std::shared_ptr<const std::string> _bytes;
    std::string _name;
    int _width;
    int _height;
    std::shared_ptr<Work> _work;
};
