#include "engine/sound/Music.h"

#include <algorithm>
#include <map>
#include <memory>
#include <vector>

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
    // That of Music::Volume. A track that is leaving follows it down, but not up again.
    float Volume = 1;
};

struct Player {
    Playlist::Content Playlist;
    // Of the current clip in the playlist; -1 = of none, also after a change of the playlist.
    int ClipIndex = -1;
    Track Current;
    // Several, when the player goes quickly from screen to screen.
    std::vector<Track> Leaving;
    VolumeFade Volume;
    std::function<void()> AtFadeEnd;
    // Lower while somebody speaks.
    VolumeFade Presence;
    // Where pieces were left, in seconds.
    std::map<std::string, double> LeftAt;
    bool Loops = true;
    bool Advances = true;

    void Choose(int index);
    void Start(int index);
    void LetGo();
    bool CallBack(const Asset<SoundClip>& clip);
    void Continue();
    void StepBackForSpeech();
    // -1 = none.
    int Next() const;
};
ClassWide<Player> player;

// Another piece than the one that plays.
void Player::Choose(int index) {
    // What was faded out stays silent, however loud the next one is.
    if (Current.Volume <= 0)
        Current = {};
    if (Current.Sound && Current.Sound->SecondsLeft() > Playlist.CrossFadeTime)
        LeftAt[Current.Clip->Name()] = Current.Sound->Position();
    Current.Fade.Begin(0, Playlist.CrossFadeTime);
    if (Loops && CallBack(Playlist.Clips[static_cast<size_t>(index)])) {
        ClipIndex = index;
        return;
    }
    Start(index);
    // A player who walks from screen to screen would only ever hear how pieces begin if all started anew.
    if (auto left = LeftAt.extract(Current.Clip->Name()); left && Loops) {
        Current.Sound->MoveTo(left.mapped());
        Current.Fade.Set(0);
        Current.Fade.Begin(1, Playlist.CrossFadeTime);
    }
}

void Player::LetGo() {
    if (Current.Sound)
        Leaving.push_back(std::move(Current));
    Current = {};
}

// A piece that is still leaving turns round, or it would be heard twice.
bool Player::CallBack(const Asset<SoundClip>& clip) {
    auto leaving = std::ranges::find(Leaving, clip, &Track::Clip);
    if (leaving == Leaving.end())
        return false;
    Track track = std::move(*leaving);
    Leaving.erase(leaving);
    LetGo();
    Current = std::move(track);
    Current.Fade.Begin(1, Playlist.CrossFadeTime);
    LeftAt.erase(clip->Name());
    return true;
}

void Player::Start(int index) {
    LetGo();
    ClipIndex = index;
    Current.Clip = Playlist.Clips[static_cast<size_t>(index)];
    Current.Sound = std::make_unique<PlayingSound>(Current.Clip->File(), Current.Clip->Length(), SoundKind::Music);
}

void Player::Continue() {
    int next = Next();
    // The next one begins while this one rings out.
    float early = next >= 0 ? std::min(Playlist.CrossFadeTime, Current.Clip->Length() / 2) : 0;
    if (Current.Sound->SecondsLeft() > early)
        return;
    if (next >= 0)
        Start(next);
    else
        Current = {};
}

void Player::StepBackForSpeech() {
    constexpr float Back = 0.35f, SecondsToGo = 0.25f, SecondsToReturn = 1.2f;
    float goal = PlayingSound::IsAnyOf(SoundKind::Speech) ? Back : 1;
    if (Presence.Goal() != goal)
        Presence.Begin(goal, goal < 1 ? SecondsToGo : SecondsToReturn);
}

int Player::Next() const {
    int count = static_cast<int>(Playlist.Clips.size());
    if (!Advances || count == 0 || (ClipIndex + 1 >= count && !Loops))
        return -1;
    return (ClipIndex + 1) % count;
}

void SetVolumeOf(const Track& track) {
    if (track.Sound)
        track.Sound->SetVolume(Sounds::MusicGain() * player->Presence.Value() * track.Volume * track.Fade.Value());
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
    player->ClipIndex = -1;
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
    int index = player->Playlist.Find(clip);
    if (index >= 0)
        player->Choose(index);
    return index >= 0;
}

bool Music::PlayRandom() {
    int count = static_cast<int>(player->Playlist.Clips.size());
    if (count > 0)
        player->Choose(Random::Below(count));
    return count > 0;
}

void Music::ContinueAt(const std::string& clip, double seconds) {
    player->LeftAt[clip] = seconds;
}

void Music::Stop() {
    player->Current = {};
    player->Leaving.clear();
}

MusicState Music::State() {
    if (!player->Current.Sound)
        return MusicState::Stopped;
    return player->Leaving.empty() ? MusicState::Playing : MusicState::CrossFading;
}

void Music::Advance() {
    Player& one = *player;
    std::erase_if(one.Leaving,
                  [](const Track& track) { return track.Fade.Value() * track.Volume <= 0 || track.Sound->IsOver(); });
    if (one.Current.Sound)
        one.Continue();
    if (one.Volume.IsOver())
        TellFadeEnd();
    one.StepBackForSpeech();
    one.Current.Volume = one.Volume.Value();
    SetVolumeOf(one.Current);
    for (Track& track : one.Leaving) {
        track.Volume = std::min(track.Volume, one.Volume.Value());
        SetVolumeOf(track);
    }
}
