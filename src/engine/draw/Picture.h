#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A decoded picture: plain data that any thread may make. Rows go from the bottom up, four bytes a pixel: red, green,
// blue, alpha.
struct Picture {
    int Width = 0;
    int Height = 0;
    std::vector<uint8_t> Pixels;
    // Colours are already multiplied by alpha, as Cairo draws them.
    bool IsPremultiplied = false;

    Picture() = default;
    // Transparent black.
    Picture(int width, int height);
    // Of the size that a file claims; throws std::runtime_error when that is empty or beyond the limits.
    static Picture ForFile(uint64_t width, uint64_t height);

    static constexpr uint64_t MostPixelsASide = 8192;
    static constexpr uint64_t MostPixels = uint64_t{1} << 24;

    bool IsEmpty() const { return Pixels.empty(); }
    uint8_t* At(int x, int y) { return &Pixels[(size_t{4} * Width * y) + (size_t{4} * x)]; }
    const uint8_t* At(int x, int y) const { return const_cast<Picture*>(this)->At(x, y); }

    // Multiplies the colours by alpha, unless that is done.
    void Premultiply();
    // Half as wide and high; odd sizes lose their last column or row.
    Picture Halved() const;
    // What a texture of its own needs: premultiplied, followed by ever smaller copies down to one pixel.
    static std::vector<Picture> WithSmallerCopies(Picture picture);

    // PNG, JPEG or TGA. Size limits are checked before anything is decoded; throws std::runtime_error with the reason.
    static Picture Decode(std::string_view file);
    // Width and height, as the head of such a file tells them. Throws like `Decode`.
    static std::pair<int, int> SizeOf(std::string_view file);
    std::string EncodePng() const;
    // For large pictures without transparency: a tenth of a PNG.
    std::string EncodeJpeg() const;
};
