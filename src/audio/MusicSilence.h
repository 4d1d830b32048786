#pragma once

// While one of these lives, the music of the game is faded out, as films have their own. It comes back when the last
// one has gone. Keep it in an object of the scene or a routine, so that it never outlives what it is for.
class MusicSilence {
public:
    explicit MusicSilence(float secondsToReturn);
    MusicSilence(const MusicSilence&) = delete;
    ~MusicSilence();

private:
    float _secondsToReturn;
};
