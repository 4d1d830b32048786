#pragma once

// While one of these lives, the music of the game is faded out: for films, which have their own, and until a piece that
// is due in a moment. It comes back when the last one has gone. Keep it in an object of the scene or a routine, so that
// it never outlives what it is for.
class MusicSilence {
public:
    explicit MusicSilence(float secondsToReturn = 1);
    MusicSilence(const MusicSilence&) = delete;
    ~MusicSilence();

private:
    float _secondsToReturn;
};
