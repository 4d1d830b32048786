/*
 * Reads TGA pictures, grey or in colour, plain or packed, into four bytes a pixel. The constructor
 * of TgaReader checks the header and throws if the kind is not supported; Read then goes through
 * the pixels in the order of the file, while ReadPixel keeps its place in _position and in the
 * current packet.
 */
#include "engine/draw/Tga.h"

#include <stdexcept>

namespace {

// Byte 0: length of a note behind the header. 1: colour map. 2: kind. 12 and 14: width and height. 16: bits a pixel.
// 17: where the first row and column lie.
constexpr size_t HeaderSize = 18;

class TgaReader {
public:
    explicit TgaReader(std::string_view file) : _file(file) {
        if (file.size() < HeaderSize)
            throw std::runtime_error("not a picture that can be read");
        int kind = Byte(2);
        // Kind 2 is colour and 3 is grey; 8 is added if packed, so 10 is packed colour.
        _isPacked = (kind & 8) != 0;
        _isGrey = (kind & 7) == 3;
        _bytesAPixel = Byte(16) / 8;
        bool isKnown = Byte(1) == 0 && (kind & ~8) >= 2 && (kind & ~8) <= 3 &&
                       (_isGrey ? _bytesAPixel == 1 : _bytesAPixel == 3 || _bytesAPixel == 4);
        if (!isKnown)
            throw std::runtime_error("not a picture that can be read");
        _position = HeaderSize + Byte(0);
    }

    std::pair<uint64_t, uint64_t> Size() const { return {Word(12), Word(14)}; }

    Picture Read() {
        Picture picture = Picture::ForFile(Size().first, Size().second);
        bool isTopFirst = Byte(17) & 0x20;
        bool isRightFirst = Byte(17) & 0x10;
        for (int row = 0; row < picture.Height; ++row) {
            // Row 0 of the picture is its lowest, so files that begin at the top are turned over.
            int y = isTopFirst ? picture.Height - 1 - row : row;
            for (int column = 0; column < picture.Width; ++column)
                ReadPixel(picture.At(isRightFirst ? picture.Width - 1 - column : column, y));
        }
        return picture;
    }

private:
    int Byte(size_t at) const { return static_cast<uint8_t>(_file[at]); }
    // The low byte comes first: 0 and 2 give 512.
    int Word(size_t at) const { return Byte(at) | Byte(at + 1) << 8; }

    void Need(size_t bytes) const {
        // The note's length may already put _position behind the end, and the subtraction would
        // then wrap around.
        if (_position > _file.size() || _file.size() - _position < bytes)
            throw std::runtime_error("the file ends too early");
    }

    void ReadPixel(uint8_t* pixel) {
        if (_isPacked && _left == 0) {
            Need(1);
            int packet = Byte(_position++);
            // A packet covers 1 to 128 pixels and may go on into the next row. 0x83 repeats one
            // stored pixel four times; 0x03 is followed by four pixels.
            _left = (packet & 0x7F) + 1;
            _isRun = packet & 0x80;
            _isRunStart = true;
        }
        // A run reads its pixel once, at its start. In files that are not packed _isRun stays
        // false, so each pixel is read.
        if (!_isRun || _isRunStart) {
            Need(_bytesAPixel);
            _pixel = _position;
            _position += _bytesAPixel;
        }
        _isRunStart = false;
        --_left;

        // Stored as blue, green, red.
        for (int c = 0; c < 3; ++c)
            pixel[c] = static_cast<uint8_t>(Byte(_isGrey ? _pixel : _pixel + 2 - c));
        pixel[3] = _bytesAPixel == 4 ? static_cast<uint8_t>(Byte(_pixel + 3)) : 255;
    }

    std::string_view _file;
    size_t _position = 0;
    size_t _pixel = 0;
    int _bytesAPixel = 0;
    int _left = 0;
    bool _isPacked = false;
    bool _isGrey = false;
    bool _isRun = false;
    bool _isRunStart = false;
};

}  // namespace

Picture DecodeTga(std::string_view file) {
    return TgaReader(file).Read();
}

// Needs only a valid header; missing pixels go unnoticed here.
std::pair<uint64_t, uint64_t> SizeOfTga(std::string_view file) {
    return TgaReader(file).Size();
}
