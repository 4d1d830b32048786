#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Event.h"
#include "engine/sound/PlayingSound.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/VolumeFade.h"

class SoundGroup;
class Transform;

// One sound of a group while it plays.
class SoundVoice final : public Record {
public:
    // Once, also after a stop, and never inside the call that stops it.
    Event<> OnFinished;

    const std::string& GroupName() const;
    // When it began, in seconds of GameTime::RealSinceStart.
    double LastPlayed() const { return _lastPlayed; }
    float FadeInTime() const;
    float FadeOutTime() const;
    // It fades in and out by itself.
    bool UsesOwnFades() const;
    bool IsPlaying() const { return _sound && !_ending; }
    // In seconds.
    void MoveTo(double position);
    // At once.
    void Stop() { End(0); }

private:
    friend class SoundGroup;

    void End(float fadeOutTime);
    float OwnFade() const;
    float PanTo() const;

    Ptr<SoundGroup> _group;
    Ref<Transform> _follows;
    float _volume = 1;
    double _lastPlayed = 0;
    std::optional<PlayingSound> _sound;
    // The volume of a voice that has lost its loader and fades out; that of its group no longer counts.
    std::optional<VolumeFade> _ending;
};

// Sounds that are played by one name. Loader objects bring them in: see SoundGroupLoader.
class SoundGroup final : public Record {
public:
    struct Settings {
        std::string Name;
        // One of them is heard at a time, by chance.
        std::vector<Asset<SoundClip>> Clips;
        // How many sound at once.
        int Voices = 1;
        float Volume = 1;
        float FadeInTime = 0;
        float FadeOutTime = 0;
        bool UsesOwnFades = false;
        // Until somebody stops it. It fades in whoever plays it, and out when its loader goes.
        bool Loops = false;
        // Music steps back for it.
        bool IsSpeech = false;
    };

    // None unless a loader of that name lives.
    static Ptr<SoundGroup> Find(std::string_view name);
    // Of all groups, in order of their start.
    static const std::vector<Ptr<SoundVoice>>& PlayingVoices();

    const std::string& Name() const { return _settings.Name; }
    int TotalVoices() const { return _settings.Voices; }
    int ActiveVoices() const;
    bool IsPlaying() const { return ActiveVoices() > 0; }

    // None when all voices are busy. With `follows` it is heard from where that is on the screen.
    Ptr<SoundVoice> Play(float volume = 1, const Ref<Transform>& follows = nullptr);
    void Stop();

    float Volume() const { return _volume.Value(); }
    // 0 seconds = at once.
    void FadeTo(float volume, float seconds);
    // Stops at the end, and then has the volume of before again.
    void FadeOut(float seconds);

    // For loaders: with two of one name the group stays until the last is gone.
    static void Add(const Settings& settings);
    static void Remove(const std::string& name);
    // The engine calls it in each frame: fades and ends sounds, and raises OnFinished.
    static void AdvanceAll();

private:
    friend class SoundVoice;

    void PrepareVolume();
    void StopWhenFadedOut();

    Settings _settings;
    int _loaders = 0;
    int _lastClip = -1;
    VolumeFade _volume;
    // What the volume is again after a fade-out; none while there is no such fade.
    std::optional<float> _volumeAfterwards;
};
