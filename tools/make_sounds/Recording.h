#pragma once

#include <span>
#include <string>
#include <vector>

// A sound in the making, in stereo.
class Recording {
public:
    static constexpr int Rate = 44100;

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
    // Louder moments are turned down, so that nothing goes beyond `peak` decibels.
    void Limit(double peak);

    // Takes away what is below that pitch.
    void CutBelow(double hertz);
    void CutAbove(double hertz);
    // Adds the answer of a room, `share` as loud as the sound itself. It gets longer by its echo.
    void AddRoom(double share, double seconds);
    void TrimSilence();
    // Silence before the first sound.
    void Delay(double seconds);
    // What goes beyond the length is heard at the start: without a seam when it is played again and again.
    void Wrap(double seconds);
    void FadeOut(double seconds);
};
