#include "engine/sound/Music.h"

#include <algorithm>
#include <memory>

#include "base/ClassWide.h"
#include "base/Random.h"
#include "engine/sound/PlayingSound.h"
#include "engine/sound/Playlist.h"
#include "engine/sound/Sounds.h"
#include "engine/sound/VolumeFade.h"

namespace {

// A clip that is heard, or is leaving while the next one comes in.
struct Track {
    Asset<SoundClip> Clip;
    std::unique_ptr<PlayingSound> Sound;
    VolumeFade Fade;
};

struct Player {
    Playlist::Content Playlist;
    int Place = -1;
    Track Current;
    Track Leaving;
    VolumeFade Volume;
    std::function<void()> AtFadeEnd;
    bool Loops = true;
    bool Advances = true;

    void Start(int place);
    void Leave(float seconds);
    // -1 = none.
    int Next() const;
};
ClassWide<Player> player;

void Player::Leave(float seconds) {
    Leaving = std::exchange(Current, {});
    Leaving.Fade.Begin(0, seconds);
}

void Player::Start(int place) {
    float fadeTime = Current.Sound ? Playlist.CrossFadeTime : 0;
    Leave(fadeTime);
    Place = place;
    Current.Clip = Playlist.Clips[static_cast<size_t>(place)];
    Current.Sound = std::make_unique<PlayingSound>(Current.Clip->File(), Current.Clip->Length());
    if (fadeTime > 0)
        Current.Fade.Set(0);
    Current.Fade.Begin(1, fadeTime);
}

int Player::Next() const {
    int count = static_cast<int>(Playlist.Clips.size());
    if (!Advances || count == 0 || (Place + 1 >= count && !Loops))
        return -1;
    return (Place + 1) % count;
}

void SetVolumeOf(const Track& track) {
    if (track.Sound)
        track.Sound->SetVolume(Sounds::Music().Factor() * player->Volume.Value() * track.Fade.Value());
}

void TellFadeEnd() {
    if (auto atEnd = std::exchange(player->AtFadeEnd, nullptr))
        atEnd();
}

}  // namespace

const std::string& Music::PlaylistName() {
    return player->Playlist.Name;
}

bool Music::ChangePlaylist(std::string_view name) {
    const Playlist::Content* playlist = Playlist::Find(name);
    if (!playlist)
        return false;
    player->Playlist = *playlist;
    player->Place = -1;
    return true;
}

float Music::Volume() {
    return player->Volume.Value();
}

void Music::SetVolume(float volume) {
    FadeTo(volume, 0);
}

void Music::FadeTo(float volume, float seconds, std::function<void()> atEnd) {
    TellFadeEnd();
    player->Volume.Begin(volume, seconds);
    player->AtFadeEnd = std::move(atEnd);
    if (seconds <= 0)
        TellFadeEnd();
}

bool Music::Loops() {
    return player->Loops;
}
void Music::SetLoops(bool loops) {
    player->Loops = loops;
}
bool Music::Advances() {
    return player->Advances;
}
void Music::SetAdvances(bool advances) {
    player->Advances = advances;
}

std::string Music::CurrentClip() {
    return player->Current.Clip ? player->Current.Clip->Name() : "";
}

bool Music::Play(std::string_view clip) {
    int place = player->Playlist.Find(clip);
    if (place >= 0)
        player->Start(place);
    return place >= 0;
}

bool Music::PlayRandom() {
    int count = static_cast<int>(player->Playlist.Clips.size());
    if (count > 0)
        player->Start(Random::Below(count));
    return count > 0;
}

void Music::Stop() {
    player->Current = {};
    player->Leaving = {};
}

MusicState Music::State() {
    if (!player->Current.Sound)
        return MusicState::Stopped;
    return player->Leaving.Sound ? MusicState::CrossFading : MusicState::Playing;
}

void Music::Advance() {
    Player& one = *player;
    if (one.Leaving.Sound && (one.Leaving.Fade.IsOver() || one.Leaving.Sound->IsOver()))
        one.Leaving = {};
    if (one.Current.Sound) {
        int next = one.Next();
        // The next one comes in while this one ends.
        float early = next >= 0 ? std::min(one.Playlist.CrossFadeTime, one.Current.Clip->Length() / 2) : 0;
        if (one.Current.Sound->SecondsLeft() <= early) {
            if (next >= 0)
                one.Start(next);
            else
                one.Current = {};
        }
    }
    if (one.Volume.IsOver())
        TellFadeEnd();
    SetVolumeOf(one.Current);
    SetVolumeOf(one.Leaving);
}
