/*
 * Keeps a film's sound as one run of interleaved samples whose first frame is numbered _start. Add
 * appends to the run, SetPosition drops what lies before the moment seen, and a Reader copies out
 * by frame number. The threads meet only under _access, which guards the samples and both frame
 * numbers.
 */
#include "engine/video/FilmSound.h"

#include <algorithm>

void FilmSound::Add(double start, const std::vector<int16_t>& samples) {
    std::lock_guard lock(_access);
    int64_t frame = FrameAt(start);
    if (_samples.empty())
        _start = frame;
    // Pieces follow one another but for rounding, or a hole in the film.
    constexpr int64_t Rounding = 64;
    // At a rate of 48000, 64 frames are 1.3 ms. A piece at frame 48000 after an end at 47000 gets
    // 1000 silent frames before it; one call fills a second at most.
    int64_t hole = frame - End();
    if (hole > Rounding)
        _samples.resize(_samples.size() +
                        static_cast<size_t>(std::min<int64_t>(hole, _format.Rate) * _format.Channels));
    _samples.insert(_samples.end(), samples.begin(), samples.end());
}

void FilmSound::Clear() {
    std::lock_guard lock(_access);
    _samples.clear();
}

void FilmSound::SetPosition(double seconds) {
    std::lock_guard lock(_access);
    _position = FrameAt(seconds);
    // Counted in samples, not frames. The clamp keeps everything when the position lies before
    // _start, and empties the deque when it lies past the end.
    auto past = std::clamp<int64_t>((_position - _start) * _format.Channels, 0, static_cast<int64_t>(_samples.size()));
    _samples.erase(_samples.begin(), _samples.begin() + past);
    _start += past / _format.Channels;
}

double FilmSound::SecondsAhead() const {
    std::lock_guard lock(_access);
    return _samples.empty() ? 0 : static_cast<double>(End() - _position) / _format.Rate;
}

class FilmSound::Reader final : public SoundReader {
public:
    explicit Reader(const FilmSound& sound) : _sound(sound), _next(sound._position) {}

    size_t Read(std::span<int16_t> samples) override {
        std::lock_guard lock(_sound._access);
        // After a pause of the output's thread, the sound goes on where the film is by now.
        _next = std::max(_next, _sound._position);
        int channels = _sound._format.Channels;
        int64_t first = (_next - _sound._start) * channels, there = static_cast<int64_t>(_sound._samples.size());
        for (size_t i = 0; i < samples.size(); i++) {
            int64_t place = first + static_cast<int64_t>(i);
            samples[i] = place >= 0 && place < there ? _sound._samples[static_cast<size_t>(place)] : int16_t{0};
        }
        _next += static_cast<int64_t>(samples.size()) / channels;
        return samples.size();
    }
    // The sound is always where the film is.
    void MoveTo(double) override {}

private:
    const FilmSound& _sound;
    int64_t _next;
};

std::unique_ptr<SoundReader> FilmSound::Open() const {
    std::lock_guard lock(_access);
    // The constructor of Reader reads _position without locking, so the lock must be held here.
    return std::make_unique<Reader>(*this);
}
