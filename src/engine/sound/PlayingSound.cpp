/*
 * Lists all living sounds and derives each position from the real time since its start, so that no
 * sound has to be advanced frame by frame. Constructor and destructor keep the list, from which
 * All takes a copy for the output.
 */
#include "engine/sound/PlayingSound.h"

#include <algorithm>

#include "engine/GameTime.h"

static std::vector<PlayingSound*>& Playing() {
    // Never deleted, so that sounds which end during the program's exit still find it.
    static auto& playing = *new std::vector<PlayingSound*>;
    return playing;
}

PlayingSound::PlayingSound(std::shared_ptr<const SoundSupply> supply, double seconds, SoundKind kind)
    : _seconds(seconds), _startedAt(GameTime::RealSinceStart()) {
    static uint64_t lastId = 0;
    _heard.Id = ++lastId;
    _heard.Kind = kind;
    _heard.Supply = std::move(supply);
    Playing().push_back(this);
}

PlayingSound::~PlayingSound() {
    std::erase(Playing(), this);
}

double PlayingSound::Position() const {
    return GameTime::RealSinceStart() - _startedAt;
}

void PlayingSound::MoveTo(double position) {
    // Shifts the start instead: at second 100, a position of 30 puts it at 70.
    _startedAt = GameTime::RealSinceStart() - position;
}

double PlayingSound::SecondsLeft() const {
    // A loop without a length would have nothing to repeat, so it counts as over at once.
    return _heard.Loops && _seconds > 0 ? std::numeric_limits<double>::infinity() : _seconds - Position();
}

std::vector<HeardSound> PlayingSound::All() {
    std::vector<HeardSound> all;
    for (const PlayingSound* sound : Playing()) {
        all.push_back(sound->_heard);
        all.back().Position = sound->Position();
    }
    return all;
}

// Sounds whose time is over still count while their object lives.
bool PlayingSound::IsAnyOf(SoundKind kind) {
    return std::ranges::any_of(Playing(), [kind](const PlayingSound* sound) { return sound->_heard.Kind == kind; });
}
