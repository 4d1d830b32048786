#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/sound/LoudnessMeter.h"

// A sound in the making, in stereo.
class Recording {
public:
    static constexpr int Rate = LoudnessMeter::Rate;

    std::vector<float> Left;
    std::vector<float> Right;

    explicit Recording(double seconds = 0);
    // Throws std::runtime_error with the reason.
    static Recording Read(const std::string& path);
    // As Ogg Vorbis; `quality` from 0 to 1.
    void Write(const std::string& path, bool isStereo, double quality) const;

    double Seconds() const { return static_cast<double>(Left.size()) / Rate; }
    void SetSeconds(double seconds);

    // As the ear weighs it, in LUFS; quiet stretches don't count.
    double Loudness() const;
    // In decibels below full.
    double Peak() const;
    void Amplify(double decibels);
    // Brings what is long soft or loud closer to the whole: 0 = not at all, 1 = until all is alike.
    void Even(double share);
    // Louder moments are turned down, so that nothing goes beyond `peak` decibels.
    void Limit(double peak);

    // Takes away what is below that pitch.
    void CutBelow(double hertz);
    void CutAbove(double hertz);
    // Adds the answer of a room, `share` as loud as the sound itself. It gets longer by its echo.
    void AddRoom(double share, double seconds);
    // At both ends; so many decibels below the loudest moment nothing counts as heard.
    void TrimSilence(double depth = 55);
    // What goes beyond the length is heard at the start: without a seam when it is played again and again.
    void Wrap(double seconds);
    void FadeOut(double seconds);

private:
    LoudnessMeter Measure() const;
};
