#include "engine/sound/SoundMixer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <stdexcept>

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

// OpenAL plays a sound of one channel this much softer on each side than one of two channels, which are turned down to
// match.
static constexpr float MiddleLoss = 0.6f;
// Makes everything a little louder, because recordings keep room above their usual level.
static constexpr float Gain = 1.35f;

// One sound, read piece by piece.
class SoundMixer::Voice {
public:
    explicit Voice(const HeardSound& heard) : _supply(heard.Supply), _reader(heard.Supply->Open()) {
        alGenSources(1, &_source);
        alGenBuffers(static_cast<ALsizei>(_buffers.size()), _buffers.data());
        _free.assign(_buffers.begin(), _buffers.end());
        alSourcei(_source, AL_SOURCE_RELATIVE, AL_TRUE);
        // A device that was lost and came back joins the sound where it is by now.
        constexpr double NoticeableDelay = 0.2;
        if (heard.Position > NoticeableDelay)
            _reader->MoveTo(heard.Position);
        Follow(heard);
        Feed();
    }
    Voice(const Voice&) = delete;
    ~Voice() {
        alDeleteSources(1, &_source);
        alDeleteBuffers(static_cast<ALsizei>(_buffers.size()), _buffers.data());
    }

    void Follow(const HeardSound& heard) {
        _loops = heard.Loops;
        _volume = std::clamp(heard.Volume, 0.f, 1.f);
        alSourcef(_source, AL_GAIN, _supply->Format().Channels == 1 ? _volume : _volume * MiddleLoss);
        alSource3f(_source, AL_POSITION, heard.Pan, 0, -std::sqrt(std::max(0.f, 1 - heard.Pan * heard.Pan)));
    }

    void Feed() {
        ALint done = 0;
        alGetSourcei(_source, AL_BUFFERS_PROCESSED, &done);
        for (; done > 0; done--) {
            ALuint buffer = 0;
            alSourceUnqueueBuffers(_source, 1, &buffer);
            _free.push_back(buffer);
            _waiting.pop_front();
        }
        while (!_free.empty() && FillBuffer(_free.back()))
            _free.pop_back();
    }

    void Play() {
        // The source also stops by itself when its next piece came too late.
        ALint state = 0;
        alGetSourcei(_source, AL_SOURCE_STATE, &state);
        if (!_waiting.empty() && state != AL_PLAYING)
            alSourcePlay(_source);
    }

    // Adds what it is about to play, in frames of two channels.
    void AddAhead(std::vector<float>& frames, int rate) const {
        ALint offset = 0;
        alGetSourcei(_source, AL_SAMPLE_OFFSET, &offset);
        SoundFormat format = _supply->Format();
        auto channels = static_cast<size_t>(format.Channels);
        auto piece = _waiting.begin();
        size_t framesBeforePiece = 0;
        for (size_t i = 0; i < frames.size() / 2; i++) {
            size_t place =
                static_cast<size_t>(offset) + i * static_cast<size_t>(format.Rate) / static_cast<size_t>(rate);
            while (piece != _waiting.end() && place - framesBeforePiece >= piece->size() / channels)
                framesBeforePiece += piece++->size() / channels;
            if (piece == _waiting.end())
                return;
            const int16_t* frame = &(*piece)[(place - framesBeforePiece) * channels];
            frames[2 * i] += _volume * static_cast<float>(frame[0]) / 32768;
            frames[2 * i + 1] += _volume * static_cast<float>(frame[channels - 1]) / 32768;
        }
    }

private:
    // Empty at the end.
    std::vector<int16_t> ReadPiece() {
        constexpr int PiecesASecond = 12;
        SoundFormat format = _supply->Format();
        std::vector<int16_t> piece(static_cast<size_t>(format.Rate / PiecesASecond * format.Channels));
        size_t count = _reader->Read(piece);
        while (_loops && count < piece.size()) {
            _reader->MoveTo(0);
            size_t more = _reader->Read(std::span(piece).subspan(count));
            if (more == 0)
                break;
            count += more;
        }
        piece.resize(count);
        return piece;
    }

    bool FillBuffer(ALuint buffer) {
        std::vector<int16_t> piece = ReadPiece();
        if (piece.empty())
            return false;
        SoundFormat format = _supply->Format();
        alBufferData(buffer, format.Channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, piece.data(),
                     static_cast<ALsizei>(piece.size() * sizeof(int16_t)), format.Rate);
        alSourceQueueBuffers(_source, 1, &buffer);
        _waiting.push_back(std::move(piece));
        return true;
    }

    std::shared_ptr<const SoundSupply> _supply;
    std::unique_ptr<SoundReader> _reader;
    // What the source has not played yet.
    std::deque<std::vector<int16_t>> _waiting;
    float _volume = 1;
    bool _loops = false;
    ALuint _source = 0;
    std::array<ALuint, 4> _buffers{};
    std::vector<ALuint> _free;
};

SoundMixer::SoundMixer(ALCdevice* device, const int* attributes)
    : _device(device), _context(alcCreateContext(device, attributes)) {
    if (!_context) {
        alcCloseDevice(device);
        throw std::runtime_error("The sound device cannot be used.");
    }
    alcMakeContextCurrent(_context);
    alDistanceModel(AL_NONE);
}

SoundMixer::~SoundMixer() {
    _voices.clear();
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(_context);
    alcCloseDevice(_device);
}

void SoundMixer::Follow(const std::vector<HeardSound>& sounds) {
    // Far more than anybody can tell apart.
    constexpr size_t MostVoices = 64;
    std::erase_if(_voices, [&](const auto& voice) {
        return std::none_of(sounds.begin(), sounds.end(), [&](const auto& sound) { return sound.Id == voice.first; });
    });
    for (const HeardSound& sound : sounds) {
        auto voice = _voices.find(sound.Id);
        if (voice != _voices.end())
            voice->second->Follow(sound);
        else if (_voices.size() < MostVoices)
            _voices.emplace(sound.Id, std::make_unique<Voice>(sound));
    }
}

void SoundMixer::Feed() {
    for (auto& [id, voice] : _voices)
        voice->Feed();
    constexpr float Noticeable = 0.9f;
    const float before = _limit;
    Limit();
    // A sound that begins now, and makes all together too loud, waits until the others have been turned down.
    if (_limit < before * Noticeable)
        return;
    for (auto& [id, voice] : _voices)
        voice->Play();
}

// OpenAL cuts off what is too loud together. But what comes next lies ready here, so all of it can be turned down
// before it is heard.
void SoundMixer::Limit() {
    constexpr int Rate = 44100, FramesAhead = Rate / 10;
    // Between two samples it may be a little louder than at either.
    constexpr float Loudest = 0.66f, Recovery = 1.015f;
    _ahead.assign(2 * FramesAhead, 0);
    for (const auto& [id, voice] : _voices)
        voice->AddAhead(_ahead, Rate);
    float peak = Loudest;
    for (float sample : _ahead)
        peak = std::max(peak, Gain * std::abs(sample));
    _limit = std::min(Loudest / peak, _limit * Recovery);
    alListenerf(AL_GAIN, Gain / MiddleLoss * _limit);
}

bool SoundMixer::IsConnected() const {
    ALCint isConnected = ALC_TRUE;
    if (alcIsExtensionPresent(_device, "ALC_EXT_disconnect"))
        alcGetIntegerv(_device, ALC_CONNECTED, 1, &isConnected);
    return isConnected;
}
