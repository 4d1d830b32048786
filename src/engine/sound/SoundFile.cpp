/*
 * Decodes sound files in memory to samples of 16 bits, using libsndfile. Decode checks the limits,
 * then unpacks a short sound at once or keeps the packed bytes of a long one. Open picks the
 * reader to match: one copies finished samples, the other decodes while it reads. Both refer to
 * data inside the SoundFile, which therefore has to outlive them.
 */
#include "engine/sound/SoundFile.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include <sndfile.h>

namespace {

// A file in memory, as the library reads it.
class OpenFile {
public:
    // The library calls back with the address of this object, so it can't be copied or moved, and
    // `bytes` must live as long as it does.
    explicit OpenFile(const std::string& bytes) : _bytes(bytes) {
        SF_VIRTUAL_IO io{.get_filelen = [](void* file) { return static_cast<OpenFile*>(file)->Length(); },
                         .seek = [](sf_count_t offset, int from,
                                    void* file) { return static_cast<OpenFile*>(file)->Seek(offset, from); },
                         .read = [](void* to, sf_count_t count,
                                    void* file) { return static_cast<OpenFile*>(file)->ReadBytes(to, count); },
                         .write = nullptr,
                         .tell = [](void* file) { return static_cast<OpenFile*>(file)->_place; }};
        _file = sf_open_virtual(&io, SFM_READ, &_info, this);
        // Without a handle, the library is asked with null for the reason of the last failed open.
        // The destructor doesn't run after this throw, so nothing is closed.
        if (!_file)
            throw std::runtime_error(sf_strerror(nullptr));
    }
    OpenFile(const OpenFile&) = delete;
    ~OpenFile() { sf_close(_file); }

    const SF_INFO& Info() const { return _info; }

    // Counts single samples, not frames; the library wants a multiple of the channels, so an even
    // number for stereo.
    size_t Read(std::span<int16_t> samples) {
        // Louder than full is cut; the library's own conversion would turn it around.
        _wide.resize(samples.size());
        auto count = static_cast<size_t>(
            std::max<sf_count_t>(0, sf_read_float(_file, _wide.data(), static_cast<sf_count_t>(samples.size()))));
        // 1.5 is cut to 1 and becomes 32767, and -1 becomes -32767.
        std::transform(_wide.begin(), _wide.begin() + static_cast<ptrdiff_t>(count), samples.begin(), [](float value) {
            return static_cast<int16_t>(std::lrint(std::clamp(value, -1.f, 1.f) * 32767));
        });
        return count;
    }
    // The library seeks by frames, so the channels don't matter: 2 seconds at a rate of 44100 are
    // frame 88200, in stereo too.
    void MoveTo(double seconds) { sf_seek(_file, static_cast<sf_count_t>(seconds * _info.samplerate), SEEK_SET); }

private:
    sf_count_t Length() const { return static_cast<sf_count_t>(_bytes.size()); }
    sf_count_t Seek(sf_count_t offset, int from) {
        sf_count_t start = from == SEEK_CUR ? _place : from == SEEK_END ? Length() : 0;
        // Stays between 0 and the length, on which ReadBytes relies when it subtracts.
        return _place = std::clamp<sf_count_t>(start + offset, 0, Length());
    }
    sf_count_t ReadBytes(void* to, sf_count_t count) {
        // Near the end there are fewer bytes than asked for, and at the end 0.
        count = std::clamp<sf_count_t>(count, 0, Length() - _place);
        std::memcpy(to, _bytes.data() + _place, static_cast<size_t>(count));
        _place += count;
        return count;
    }

    const std::string& _bytes;
    sf_count_t _place = 0;
    SF_INFO _info{};
    SNDFILE* _file = nullptr;
    std::vector<float> _wide;
};

class FileReader final : public SoundReader {
public:
    explicit FileReader(const std::string& bytes) : _file(bytes) {}
    size_t Read(std::span<int16_t> samples) override { return _file.Read(samples); }
    void MoveTo(double seconds) override { _file.MoveTo(seconds); }

private:
    OpenFile _file;
};

class SampleReader final : public SoundReader {
public:
    SampleReader(const std::vector<int16_t>& samples, SoundFormat format) : _samples(samples), _format(format) {}
    size_t Read(std::span<int16_t> samples) override {
        // `_place` never passes the size, so the subtraction can't wrap around. At the end the
        // count is 0.
        size_t count = std::min(samples.size(), _samples.size() - _place);
        std::copy_n(_samples.begin() + static_cast<ptrdiff_t>(_place), count, samples.begin());
        _place += count;
        return count;
    }
    void MoveTo(double seconds) override {
        // Rounds down to a whole frame first, so that the channels don't get swapped: 0.5 seconds
        // at 44100 in stereo are frame 22050, which is sample 44100. Negative times go to the
        // start, late ones to the end.
        auto frame = static_cast<size_t>(std::max(0.0, seconds) * _format.Rate);
        _place = std::min(frame * static_cast<size_t>(_format.Channels), _samples.size());
    }

private:
    const std::vector<int16_t>& _samples;
    SoundFormat _format;
    size_t _place = 0;
};

}  // namespace

// The frames are counted before `samples` is moved away. Members are initialised in the order of
// their declaration, so `_frames` has to be declared before `_samples`.
SoundFile::SoundFile(SoundFormat format, std::vector<int16_t> samples)
    : _format(format), _frames(static_cast<int64_t>(samples.size()) / format.Channels), _samples(std::move(samples)) {}

std::shared_ptr<const SoundFile> SoundFile::Decode(std::string file) {
    if (file.size() > MostBytes)
        throw std::runtime_error("the file is too large");
    OpenFile open(file);
    const SF_INFO& info = open.Info();
    if (info.channels < 1 || info.channels > 2)
        throw std::runtime_error("a sound has one or two channels");
    if (info.samplerate < 8000 || info.samplerate > 192'000)
        throw std::runtime_error("the sample rate is out of range");
    // Checked before the number of frames decides how much memory is taken below.
    double seconds = static_cast<double>(info.frames) / info.samplerate;
    if (info.frames <= 0 || seconds > MostSeconds)
        throw std::runtime_error("the length is out of range");

    SoundFormat format{info.samplerate, info.channels};
    // A long sound stays packed to save memory. Its sample list is empty, which gives 0 frames, so
    // the number is set from the file's own information.
    if (seconds > MostSecondsDecoded) {
        auto sound = std::make_shared<SoundFile>(format, std::vector<int16_t>());
        sound->_frames = info.frames;
        // `open` reads no more of it.
        sound->_file = std::move(file);
        return sound;
    }
    std::vector<int16_t> samples(static_cast<size_t>(info.frames * info.channels));
    // Fewer samples may come out than the file announced. The rest is cut off, and the length then
    // follows from what was read.
    samples.resize(open.Read(samples));
    return std::make_shared<SoundFile>(format, std::move(samples));
}

// Each reader has its own place and begins at the start, so one sound can be played several times
// at once. For a packed sound the bytes are opened anew each time.
std::unique_ptr<SoundReader> SoundFile::Open() const {
    if (IsDecoded())
        return std::make_unique<SampleReader>(_samples, _format);
    return std::make_unique<FileReader>(_file);
}
