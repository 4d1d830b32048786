#include "engine/sound/SoundOutput.h"

#include <condition_variable>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <mutex>
#include <thread>

#include <AL/alc.h>
#include <unistd.h>

#include "base/Files.h"
#include "base/Log.h"
#include "base/Stopwatch.h"
#include "engine/Guarded.h"
#include "engine/sound/SoundMixer.h"

namespace {

class OutputThread {
public:
    OutputThread() : _thread([this] { Run(); }) {}
    OutputThread(const OutputThread&) = delete;
    ~OutputThread() { _thread.join(); }

    // False when it still waits for a sound server that doesn't answer.
    bool End() {
        std::unique_lock lock(_access);
        _isEnding = true;
        _changed.notify_all();
        return _changed.wait_for(lock, std::chrono::seconds(1), [this] { return _hasEnded; });
    }

    void Play(std::vector<HeardSound> sounds) {
        {
            std::lock_guard lock(_access);
            std::swap(_sounds, sounds);
            _hasNews = true;
        }
        _changed.notify_one();
        // What was heard before is let go of here, without the lock.
    }

private:
    void Run() {
        while (Wait())
            Guarded("Sound", [&] { PlayOnce(); });
        _mixer.reset();
        std::lock_guard lock(_access);
        _hasEnded = true;
        _changed.notify_all();
    }

    // Until there is news or a buffer runs low; false at the end.
    bool Wait() {
        constexpr auto BufferTime = std::chrono::milliseconds(40);
        std::unique_lock lock(_access);
        _changed.wait_for(lock, BufferTime, [this] { return _hasNews || _isEnding; });
        _hasNews = false;
        _heard = _sounds;
        return !_isEnding;
    }

    void PlayOnce() {
        if (_mixer && !_mixer->IsConnected()) {
            Log::Warning("The sound device is gone. Everything runs on without being heard.");
            _mixer.reset();
        }
        if (!_mixer)
            LookForDevice();
        if (!_mixer)
            return;
        _mixer->Follow(_heard);
        _mixer->Feed();
    }

    void LookForDevice() {
        constexpr std::chrono::seconds Pause(5);
        const auto now = MonotonicClock::Now();
        if (now < _nextLook)
            return;
        // A machine that never had one does not get one either, and each look makes the system's libraries complain.
        _nextLook = _hadDevice ? now + Pause : std::chrono::nanoseconds::max();
        if (ALCdevice* device = alcOpenDevice(nullptr)) {
            _mixer = std::make_unique<SoundMixer>(device);
            _hadDevice = true;
            _nextLook = now + Pause;
        } else if (!_hadDevice) {
            Log::Warning("There is no sound device. Everything runs without being heard.");
        }
    }

    std::mutex _access;
    std::condition_variable _changed;
    std::vector<HeardSound> _sounds;
    bool _hasNews = false;
    bool _isEnding = false;
    bool _hasEnded = false;

    // Only the thread itself uses these.
    std::vector<HeardSound> _heard;
    std::unique_ptr<SoundMixer> _mixer;
    std::chrono::nanoseconds _nextLook{0};
    bool _hadDevice = false;

    std::thread _thread;
};

std::unique_ptr<OutputThread>& Output() {
    static std::unique_ptr<OutputThread> output;
    return output;
}

}  // namespace

void SoundOutput::Start() {
    // Else OpenAL forbids the desktop to take the sound to a headset.
    setenv("ALSOFT_CONF", Files::Join(Files::ContentFolder(), "sounds/openal.conf").c_str(), false);
    Output() = std::make_unique<OutputThread>();
    // Libraries end the process on their own, such as when its display is gone.
    [[maybe_unused]] static const int endsWithProcess = std::atexit(&SoundOutput::End);
}

void SoundOutput::End() {
    if (!Output() || Output()->End())
        return Output().reset();
    Log::Warning("The sound server doesn't answer. The client ends without it.");
    // Its thread is left behind, and the end of the process must not take away what that one uses.
    Output().release();
    on_exit(
        [](int status, void*) {
            std::fflush(nullptr);
            _exit(status);
        },
        nullptr);
}

void SoundOutput::PlayFrame() {
    if (Output())
        Output()->Play(PlayingSound::All());
}
