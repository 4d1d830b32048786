/*
 * Turns PNG, JPEG and TGA files into pixels and back into PNG or JPEG, and prepares pictures for
 * use as textures. Decoding picks the format by the first bytes, reads the head, checks the size
 * and only then makes room for the pixels. Rows are kept from the bottom up while PNG and JPEG
 * count from the top, so each of those conversions turns them round. Premultiplying and halving
 * work on two colours of a pixel at once.
 */
#include "engine/draw/Picture.h"

#include <algorithm>
#include <csetjmp>
#include <cstdlib>
#include <cstring>
#include <stdexcept>
#include <utility>

#include <jpeglib.h>
#include <png.h>

#include "engine/draw/Tga.h"

namespace {

constexpr size_t MostBytes = size_t{64} << 20;

void CheckSize(uint64_t width, uint64_t height) {
    if (width == 0 || height == 0)
        throw std::runtime_error("the picture is empty");
    // The sides are compared first, so the product can't overflow when it is reached. 4096 by 4096
    // is just allowed; 8192 by 8192 is not, though each side would be.
    if (width > Picture::MostPixelsASide || height > Picture::MostPixelsASide || width * height > Picture::MostPixels)
        throw std::runtime_error("the picture is too large");
}

// The decoder keeps the address of `image` for its errors.
void BeginPng(std::string_view file, png_image& image) {
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size()))
        throw std::runtime_error(image.message);
}

Picture DecodePng(std::string_view file) {
    png_image image{};
    BeginPng(file, image);
    // Set after the head is read, because that step fills in the file's own format.
    image.format = PNG_FORMAT_RGBA;
    try {
        Picture picture = Picture::ForFile(image.width, image.height);
        // With a negative stride libpng puts the bottom row first in memory, yet still takes the
        // start of the buffer.
        if (!png_image_finish_read(&image, nullptr, picture.Pixels.data(), -4 * picture.Width, nullptr))
            throw std::runtime_error(image.message);
        return picture;
    } catch (...) {
        // ForFile may throw while the decoder is still open. If the reading itself failed, libpng
        // has freed it already and this does nothing.
        png_image_free(&image);
        throw;
    }
}

// Owns the decoder. Its errors jump, so no frame between the jump and its target may hold anything to destroy.
struct JpegReader {
    jpeg_decompress_struct Decoder{};
    jpeg_error_mgr Errors{};
    std::jmp_buf Target;
    char Message[JMSG_LENGTH_MAX] = "";

    JpegReader() {
        Decoder.err = jpeg_std_error(&Errors);
        Decoder.client_data = this;
        // Must not return. The library's own handler would end the process.
        Errors.error_exit = [](j_common_ptr decoder) {
            auto* reader = static_cast<JpegReader*>(decoder->client_data);
            reader->Errors.format_message(decoder, reader->Message);
            std::longjmp(reader->Target, 1);
        };
        Errors.output_message = [](j_common_ptr) {};
        jpeg_create_decompress(&Decoder);
    }
    // The decoder points at `Errors` and at this object, so a copy would report to the wrong
    // reader.
    JpegReader(const JpegReader&) = delete;
    ~JpegReader() { jpeg_destroy_decompress(&Decoder); }

    bool ReadHeader(std::string_view file) {
        // A jump is valid only while the function that called setjmp is still running, so
        // ReadHeader and ReadRows each set the target anew.
        if (setjmp(Target))
            return false;
        // The bytes aren't copied: `file` has to stay alive until ReadRows is done.
        jpeg_mem_src(&Decoder, reinterpret_cast<const unsigned char*>(file.data()), file.size());
        jpeg_read_header(&Decoder, TRUE);
        return true;
    }

    bool ReadRows(uint8_t* topRow, ptrdiff_t stride) {
        if (setjmp(Target))
            return false;
        // Must come after the head is read, which sets a default, and before decompression starts.
        // The fourth byte is filled with 255.
        Decoder.out_color_space = JCS_EXT_RGBA;
        jpeg_start_decompress(&Decoder);
        while (Decoder.output_scanline < Decoder.output_height) {
            JSAMPROW row = topRow + static_cast<ptrdiff_t>(Decoder.output_scanline) * stride;
            jpeg_read_scanlines(&Decoder, &row, 1);
        }
        jpeg_finish_decompress(&Decoder);
        return true;
    }
};

std::pair<uint64_t, uint64_t> SizeOfPng(std::string_view file) {
    png_image image{};
    BeginPng(file, image);
    // Only the head was needed. Width and height stay readable in `image` after this.
    png_image_free(&image);
    return {image.width, image.height};
}

std::pair<uint64_t, uint64_t> SizeOfJpeg(std::string_view file) {
    JpegReader reader;
    if (!reader.ReadHeader(file))
        throw std::runtime_error(reader.Message);
    return {reader.Decoder.image_width, reader.Decoder.image_height};
}

Picture DecodeJpeg(std::string_view file) {
    JpegReader reader;
    if (!reader.ReadHeader(file))
        throw std::runtime_error(reader.Message);
    Picture picture = Picture::ForFile(reader.Decoder.image_width, reader.Decoder.image_height);
    // A jump ends inside ReadRows, so `picture` is destroyed in the normal way. Unlike libpng,
    // ReadRows wants the address of the top row.
    if (!reader.ReadRows(picture.At(0, picture.Height - 1), -4 * picture.Width))
        throw std::runtime_error(reader.Message);
    return picture;
}

// Every second byte of a pixel: with room between them, two are worked on at once.
constexpr uint32_t Pair = 0x00FF00FF;

uint32_t ReadPixel(const uint8_t* from) {
    uint32_t pixel;
    std::memcpy(&pixel, from, sizeof pixel);
    return pixel;
}

void WritePixel(uint8_t* to, uint32_t pixel) {
    std::memcpy(to, &pixel, sizeof pixel);
}

std::vector<uint8_t> WithoutAlphaInColours(const Picture& picture) {
    std::vector<uint8_t> pixels = picture.Pixels;
    for (size_t i = 0; i < pixels.size(); i += 4) {
        int alpha = pixels[i + 3];
        // Divides with rounding: 50 at alpha 100 gives (12750 + 50) / 100 = 128. Alpha 0 is passed
        // over, as it can't divide.
        for (size_t c = i; alpha && c < i + 3; ++c)
            pixels[c] = static_cast<uint8_t>(std::min(255, (pixels[c] * 255 + alpha / 2) / alpha));
    }
    return pixels;
}

}  // namespace

Picture::Picture(int width, int height) : Width(width), Height(height), Pixels(size_t{4} * width * height) {}

Picture Picture::ForFile(uint64_t width, uint64_t height) {
    CheckSize(width, height);
    return {static_cast<int>(width), static_cast<int>(height)};
}

void Picture::Premultiply() {
    // A second pass would darken the colours again.
    if (std::exchange(IsPremultiplied, true))
        return;
    // Rounds a division by 255 in both colours of a pair.
    auto times = [](uint32_t pair, uint32_t alpha) {
        // For 200 at alpha 128: 25600 + 128 = 25728, plus 25728 >> 8 = 100, then >> 8 gives 100. A
        // half stays below 65536, so nothing spills into its neighbour.
        uint32_t product = pair * alpha + 0x00800080;
        return (product + (product >> 8 & Pair)) >> 8 & Pair;
    };
    for (size_t i = 0; i < Pixels.size(); i += 4) {
        // Takes alpha from the highest byte, which holds for little-endian machines.
        uint32_t pixel = ReadPixel(&Pixels[i]), alpha = pixel >> 24;
        constexpr uint32_t Opaque = 0xFF;
        if (alpha != Opaque)
            WritePixel(&Pixels[i], times(pixel & Pair, alpha) | times((pixel >> 8 & Pair) | Opaque << 16, alpha) << 8);
    }
}

Picture Picture::Halved() const {
    Picture half(std::max(1, Width / 2), std::max(1, Height / 2));
    half.IsPremultiplied = IsPremultiplied;
    // On a side of one pixel the step is 0: the same pixel is read twice instead of one outside
    // the picture.
    size_t right = Width > 1 ? 4 : 0, up = Height > 1 ? size_t{4} * Width : 0;
    constexpr uint32_t Rounding = 0x00020002;
    for (int y = 0; y < half.Height; ++y) {
        const uint8_t* from = At(0, 2 * y);
        uint8_t* to = half.At(0, y);
        for (int x = 0; x < half.Width; ++x, from += 2 * right, to += 4) {
            uint32_t a = ReadPixel(from), b = ReadPixel(from + right), c = ReadPixel(from + up),
                     d = ReadPixel(from + right + up);
            // Four bytes and the rounding make at most 1022, which fits the 16 bits of each half.
            // 1, 2, 2 and 2 give (7 + 2) >> 2 = 2.
            uint32_t low = (a & Pair) + (b & Pair) + (c & Pair) + (d & Pair) + Rounding;
            uint32_t high = (a >> 8 & Pair) + (b >> 8 & Pair) + (c >> 8 & Pair) + (d >> 8 & Pair) + Rounding;
            WritePixel(to, (low >> 2 & Pair) | (high >> 2 & Pair) << 8);
        }
    }
    return half;
}

std::vector<Picture> Picture::WithSmallerCopies(Picture picture) {
    // Done before halving, so that the hidden colours of transparent pixels don't bleed into the
    // averages.
    picture.Premultiply();
    std::vector<Picture> copies;
    copies.push_back(std::move(picture));
    // 8 by 2 is followed by 4 by 1, 2 by 1 and 1 by 1.
    while (copies.back().Width > 1 || copies.back().Height > 1)
        copies.push_back(copies.back().Halved());
    return copies;
}

Picture Picture::Decode(std::string_view file) {
    if (file.size() > MostBytes)
        throw std::runtime_error("the file is too large");
    if (file.starts_with("\x89PNG"))
        return DecodePng(file);
    if (file.starts_with("\xFF\xD8"))
        return DecodeJpeg(file);
    // TGA has no mark at its start, so whatever isn't recognised above ends up here.
    return DecodeTga(file);
}

std::pair<int, int> Picture::SizeOf(std::string_view file) {
    auto [width, height] = file.starts_with("\x89PNG")    ? SizeOfPng(file)
                           : file.starts_with("\xFF\xD8") ? SizeOfJpeg(file)
                                                          : SizeOfTga(file);
    // Also makes the narrowing to int below harmless, as no side is above 8192.
    CheckSize(width, height);
    return {width, height};
}

std::string Picture::EncodePng() const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = Width;
    image.height = Height;
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    std::vector<uint8_t> plain;
    // PNG keeps colours that aren't multiplied by alpha, so they are divided back in a copy.
    if (IsPremultiplied)
        plain = WithoutAlphaInColours(*this);
    const uint8_t* pixels = IsPremultiplied ? plain.data() : Pixels.data();

    // An upper bound for the room needed; writing puts the true length into `size`, and the string
    // is cut to it.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string file(size, '\0');
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, pixels, -4 * Width, nullptr))
        throw std::runtime_error(image.message);
    file.resize(size);
    return file;
}

std::string Picture::EncodeJpeg() const {
    jpeg_compress_struct encoder{};
    jpeg_error_mgr errors{};
    encoder.err = jpeg_std_error(&errors);
    jpeg_create_compress(&encoder);
    // Starting from null, the library allocates the buffer itself, and the caller has to free it
    // after copying.
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&encoder, &bytes, &size);
    encoder.image_width = static_cast<JDIMENSION>(Width);
    encoder.image_height = static_cast<JDIMENSION>(Height);
    encoder.input_components = 4;
    // The fourth byte is skipped, so alpha is lost. Set before the defaults, which depend on it.
    encoder.in_color_space = JCS_EXT_RGBX;
    jpeg_set_defaults(&encoder);
    jpeg_set_quality(&encoder, 88, TRUE);
    jpeg_start_compress(&encoder, TRUE);
    // JPEG wants the top row first, and that is the last one in memory.
    for (int y = Height - 1; y >= 0; y--) {
        auto* row = const_cast<uint8_t*>(At(0, y));
        jpeg_write_scanlines(&encoder, &row, 1);
    }
    jpeg_finish_compress(&encoder);
    std::string file(reinterpret_cast<char*>(bytes), size);
    jpeg_destroy_compress(&encoder);
    std::free(bytes);
    return file;
}
