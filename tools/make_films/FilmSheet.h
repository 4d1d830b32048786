#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/sound/SoundClip.h"

struct FilmSound {
    DESCRIBED(FilmSound)

    Asset<SoundClip> Clip;
    // Where it begins in the film and in the clip, and how long it is heard: 0 = to its end, more than that = again and
    // again. In seconds, and at most until the film ends.
    float Start = 0;
    float From = 0;
    float Length = 0;
    float Volume = 1;
    float FadeIn = 0;
    float FadeOut = 0;
};

// Makes a scene a film: how long it is and what is heard in it.
class FilmSheet : public Component {
    DESCRIBED(FilmSheet, Component)

public:
    float Seconds() const { return _seconds; }
    // How far the scene goes on in one second of the film.
    float Pace() const { return _sceneSeconds > 0 ? _sceneSeconds / _seconds : 1; }
    // From -1 to 1, two for each moment.
    std::vector<float> MixSounds(int rate) const;

private:
    float _seconds = 20;
    // How long the scene's timelines take, when the film shows them faster or slower. 0 = as they are.
    float _sceneSeconds = 0;
    std::vector<FilmSound> _sounds;
};
