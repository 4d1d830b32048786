#pragma once

// While one of these lives, the music of the game is faded out: for films, which have their own. It comes back when the
// last one has gone.
class MusicSilence {
public:
    explicit MusicSilence(float secondsToReturn);
    MusicSilence(const MusicSilence&) = delete;
    ~MusicSilence();

private:
    float _secondsToReturn;
};
