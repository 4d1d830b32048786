#include "engine/sound/SoundMixer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

// One sound, read piece by piece.
class SoundMixer::Voice {
public:
    explicit Voice(const HeardSound& heard) : _supply(heard.Supply), _reader(heard.Supply->Open()) {
        alGenSources(1, &_source);
        alGenBuffers(static_cast<ALsizei>(_buffers.size()), _buffers.data());
        _free.assign(_buffers.begin(), _buffers.end());
        alSourcei(_source, AL_SOURCE_RELATIVE, AL_TRUE);
        // A device that came back goes on where the sound is by now.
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
        alSourcef(_source, AL_GAIN, std::clamp(heard.Volume, 0.f, 1.f));
        alSource3f(_source, AL_POSITION, heard.Pan, 0, -std::sqrt(std::max(0.f, 1 - heard.Pan * heard.Pan)));
    }

    void Feed() {
        ALint done = 0, state = 0;
        alGetSourcei(_source, AL_BUFFERS_PROCESSED, &done);
        for (; done > 0; done--) {
            ALuint buffer = 0;
            alSourceUnqueueBuffers(_source, 1, &buffer);
            _free.push_back(buffer);
        }
        bool isNew = false;
        while (!_free.empty() && FillBuffer(_free.back())) {
            _free.pop_back();
            isNew = true;
        }
        // It also stands still after the thread came too late.
        alGetSourcei(_source, AL_SOURCE_STATE, &state);
        if (isNew && state != AL_PLAYING)
            alSourcePlay(_source);
    }

private:
    bool FillBuffer(ALuint buffer) {
        constexpr int PiecesASecond = 12;
        SoundFormat format = _supply->Format();
        _piece.resize(static_cast<size_t>(format.Rate / PiecesASecond * format.Channels));
        size_t count = _reader->Read(_piece);
        while (_loops && count < _piece.size()) {
            _reader->MoveTo(0);
            size_t more = _reader->Read(std::span(_piece).subspan(count));
            if (more == 0)
                break;
            count += more;
        }
        if (count == 0)
            return false;
        alBufferData(buffer, format.Channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, _piece.data(),
                     static_cast<ALsizei>(count * sizeof(int16_t)), format.Rate);
        alSourceQueueBuffers(_source, 1, &buffer);
        return true;
    }

    std::shared_ptr<const SoundSupply> _supply;
    std::unique_ptr<SoundReader> _reader;
    std::vector<int16_t> _piece;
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
}

bool SoundMixer::IsConnected() const {
    ALCint isConnected = ALC_TRUE;
    if (alcIsExtensionPresent(_device, "ALC_EXT_disconnect"))
        alcGetIntegerv(_device, ALC_CONNECTED, 1, &isConnected);
    return isConnected;
}
