/*
 * Starts, fades and ends the sounds of named groups on state shared by all of them. Loaders
 * register groups by name and are counted, so a group leaves with its last one. Play puts a voice
 * into Playing. End takes it out and into Finished, and into Ending too if it still has to fade.
 * AdvanceAll has to run each frame: it finishes fades, raises OnFinished and gives the sounds
 * their volume and pan.
 */
#include "engine/sound/SoundGroup.h"

#include <algorithm>
#include <map>

#include "base/ClassWide.h"
#include "base/Lists.h"
#include "base/Random.h"
#include "engine/Transform.h"
#include "engine/draw/Camera.h"
#include "engine/sound/Sounds.h"

namespace {

struct State {
    std::map<std::string, Ptr<SoundGroup>, std::less<>> Groups;
    std::vector<Ptr<SoundVoice>> Playing;
    // Those that have ended, and whose listeners still have to be told.
    std::vector<Ptr<SoundVoice>> Finished;
    // Loops that fade out after their loader has gone.
    std::vector<Ptr<SoundVoice>> Ending;
};
ClassWide<State> state;

}  // namespace

// --- Voices ---

const std::string& SoundVoice::GroupName() const {
    return _group->Name();
}
float SoundVoice::FadeInTime() const {
    return _group->_settings.FadeInTime;
}
float SoundVoice::FadeOutTime() const {
    return _group->_settings.FadeOutTime;
}
bool SoundVoice::UsesOwnFades() const {
    return _group->_settings.UsesOwnFades;
}

void SoundVoice::MoveTo(double position) {
    if (_sound)
        _sound->MoveTo(position);
}

// Returns early for a voice that has already ended or is fading out, so it enters Finished only
// once. OnFinished is left to AdvanceAll and doesn't wait for the fade.
void SoundVoice::End(float fadeOutTime) {
    if (!IsPlaying())
        return;
    Ptr<SoundVoice> self(this);
    std::erase(state->Playing, self);
    state->Finished.push_back(self);
    // Worked out before _sound may be reset, since OwnFade reads its position. The master gain is
    // left out because AdvanceAll multiplies it in.
    const float volume = _group->Volume() * _volume * OwnFade();
    if (fadeOutTime <= 0 || volume <= 0)
        return _sound.reset();
    _ending.emplace().Set(volume);
    _ending->Begin(0, fadeOutTime);
    state->Ending.push_back(self);
}

// The smaller of both shares counts. With fades of 2 and 4 seconds on a sound of 10, second 1
// gives min(0.5, 1) = 0.5 and second 8 gives min(1, 0.5) = 0.5. A fade time of 0 gives 1 and
// avoids the division.
float SoundVoice::OwnFade() const {
    if (!UsesOwnFades())
        return 1;
    auto share = [](double passed, float seconds) {
        return seconds > 0 ? std::clamp(static_cast<float>(passed) / seconds, 0.f, 1.f) : 1;
    };
    return std::min(share(_sound->Position(), FadeInTime()), share(_sound->SecondsLeft(), FadeOutTime()));
}

float SoundVoice::PanTo() const {
    // Nothing is heard from one side only.
    constexpr float Widest = 0.6f;
    Ref<Camera> camera = _follows ? Camera::Main() : nullptr;
    if (!camera)
        return 0;
    float x = camera->WorldToView(_follows->Position()).x;
    // An x of 0.5 is the middle and gives 0; 0.75 gives 0.5 * 0.6 = 0.3. Beyond the edges it stays
    // at 0.6 to either side.
    return std::clamp(2 * x - 1, -1.f, 1.f) * Widest;
}

// --- Groups ---

Ptr<SoundGroup> SoundGroup::Find(std::string_view name) {
    return Lists::ValueAt(state->Groups, name);
}

const std::vector<Ptr<SoundVoice>>& SoundGroup::PlayingVoices() {
    return state->Playing;
}

// For a name that is already known only the count goes up; the settings of the first loader stay
// in force.
void SoundGroup::Add(const Settings& settings) {
    auto& group = state->Groups[settings.Name];
    if (!group) {
        group = Make<SoundGroup>();
        group->_settings = settings;
        group->_volume.Set(settings.Volume);
    }
    group->_loaders++;
}

void SoundGroup::Remove(const std::string& name) {
    Ptr<SoundGroup> group = Find(name);
    if (!group || --group->_loaders > 0)
        return;
    state->Groups.erase(name);
    // Goes through a copy, because End erases from Playing. The voices still hold the group, so
    // its volume can be read although its name is gone.
    for (const auto& voice : std::vector(state->Playing)) {
        if (voice->_group == group)
            voice->End(group->_settings.Loops ? group->_settings.FadeOutTime : 0);
    }
}

int SoundGroup::ActiveVoices() const {
    return static_cast<int>(std::count_if(state->Playing.begin(), state->Playing.end(),
                                          [this](const auto& voice) { return voice->_group.Get() == this; }));
}

// A group whose loaders are gone starts nothing, even if somebody still holds it. The next clip is
// found by stepping on from the last: with 3 clips and 1 played last, (1 + 1 + 0 or 1) % 3 gives 2
// or 0.
Ptr<SoundVoice> SoundGroup::Play(float volume, const Ref<Transform>& follows) {
    int clips = static_cast<int>(_settings.Clips.size());
    if (_loaders == 0 || clips == 0 || ActiveVoices() >= TotalVoices())
        return nullptr;
    // The same one twice in a row sounds like a machine.
    if (clips == 1 || _lastClip < 0)
        _lastClip = Random::Below(clips);
    else
        _lastClip = (_lastClip + 1 + Random::Below(clips - 1)) % clips;
    const Asset<SoundClip>& clip = _settings.Clips[static_cast<size_t>(_lastClip)];
    if (!clip)
        return nullptr;

    // Has to come before the voice joins Playing, which would make IsPlaying true. A voice that
    // joins others leaves the group's volume and fades as they are.
    if (!IsPlaying())
        PrepareVolume();
    auto voice = Make<SoundVoice>();
    voice->_group = Ptr<SoundGroup>(this);
    voice->_follows = follows;
    voice->_volume = volume;
    voice->_lastPlayed = GameTime::RealSinceStart();
    voice->_sound.emplace(clip->File(), clip->Length(), _settings.IsSpeech ? SoundKind::Speech : SoundKind::Effect);
    voice->_sound->SetLoops(_settings.Loops);
    state->Playing.push_back(voice);
    return voice;
}

void SoundGroup::Stop() {
    for (const auto& voice : std::vector(state->Playing)) {
        if (voice->_group.Get() == this)
            voice->Stop();
    }
}

// Also calls off the stop that a running FadeOut has planned.
void SoundGroup::FadeTo(float volume, float seconds) {
    _volumeAfterwards.reset();
    _volume.Begin(volume, seconds);
}

void SoundGroup::FadeOut(float seconds) {
    // In the middle of another fade, the volume to come back to is the one that was wanted, not the one that is heard.
    float volume = _volumeAfterwards.value_or(_volume.Goal());
    // FadeTo clears _volumeAfterwards, so the volume is read before this call and stored after it.
    FadeTo(0, seconds);
    _volumeAfterwards = volume;
    StopWhenFadedOut();
}

void SoundGroup::PrepareVolume() {
    // A fade-out that is still under way belongs to the sound before.
    const float volume = _volumeAfterwards.value_or(_volume.Goal());
    // Has to be emptied here, or StopWhenFadedOut would later stop the new voice as well.
    if (std::exchange(_volumeAfterwards, {}))
        _volume.Set(volume);
    if (!_settings.Loops || _settings.UsesOwnFades)
        return;
    _volume.Set(0);
    _volume.Begin(volume, _settings.FadeInTime);
}

void SoundGroup::StopWhenFadedOut() {
    if (!_volumeAfterwards || !_volume.IsOver())
        return;
    Stop();
    _volume.Set(*_volumeAfterwards);
    _volumeAfterwards.reset();
}

// Listeners are told before volumes are set, so a voice they start gets its volume in the same
// frame. Finished is swapped out first: a voice that a listener stops is told of in the next
// frame.
void SoundGroup::AdvanceAll() {
    for (const auto& [name, group] : state->Groups)
        group->StopWhenFadedOut();
    for (const auto& voice : std::vector(state->Playing)) {
        if (voice->_sound && voice->_sound->IsOver())
            voice->Stop();
    }
    for (const auto& voice : std::exchange(state->Finished, {}))
        voice->OnFinished();
    for (const auto& voice : state->Playing) {
        voice->_sound->SetVolume(Sounds::MasterGain() * voice->_group->Volume() * voice->_volume * voice->OwnFade());
        voice->_sound->SetPan(voice->PanTo());
    }
    // These follow only the master gain and their own fade, and let go of the sound when that is
    // over.
    std::erase_if(state->Ending, [](const Ptr<SoundVoice>& voice) {
        if (voice->_ending->IsOver())
            voice->_sound.reset();
        else
            voice->_sound->SetVolume(Sounds::MasterGain() * voice->_ending->Value());
        return !voice->_sound;
    });
}
