/*
 * Turns a painted picture into the bytes of a file: the ending of the path picks the encoder, and
 * only TGA is put together by hand here.
 */
#include "PaintedFile.h"

#include "base/Files.h"

static std::string EncodeTga(const Picture& picture) {
    std::string file(18, '\0');
    // Plain colours with transparency, the lowest row first.
    file[2] = 2;
    // Sizes are stored low byte first: 300 becomes 44, then 1.
    for (auto [at, size] : {std::pair(12, picture.Width), {14, picture.Height}}) {
        file[at] = static_cast<char>(size & 255);
        file[at + 1] = static_cast<char>(size >> 8);
    }
    file[16] = 32;
    file[17] = 8;
    for (int y = 0; y < picture.Height; y++) {
        for (int x = 0; x < picture.Width; x++) {
            // TGA wants blue, green, red, then alpha.
            for (int channel : {2, 1, 0, 3})
                file += static_cast<char>(picture.At(x, y)[channel]);
        }
    }
    return file;
}

std::string Encode(const PaintedFile& file) {
    std::string extension = Files::ExtensionOf(file.Path);
    return extension == ".tga"   ? EncodeTga(file.Picture)
           : extension == ".jpg" ? file.Picture.EncodeJpeg()
                                 : file.Picture.EncodePng();
}
