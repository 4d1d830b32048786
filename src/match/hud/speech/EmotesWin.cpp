/*
 * Plays spoken lines one after another, each in the bubble of its speaker. ShowBubble queues a
 * line and starts Speak if nothing else is queued; Speak loads the voice and shows the bubble for
 * the length of the clip. When the bubble has left, its OnEmoteFinished reaches
 * HandleEmoteFinished, which drops the front line and starts the next. The front of _lines thus
 * stays in place while its line is loading or on screen.
 */
#include "match/hud/speech/EmotesWin.h"

#include <algorithm>

#include "assets/HeldLoad.h"
#include "cards/UiPictures.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundSource.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

// How long a line without a voice is shown.
static constexpr float DefaultDurationSec_ = 5;

// Tries the scenario voices first, then those of user emotes, so both kinds of line can share one
// queue. Null makes a silent line, for which Speak keeps the default time.
static LocalizationManager::SpokenLine LoadVoice(const BubbleLine& line) {
    if (line.SpeechAudio.empty())
        return nullptr;
    auto voice = LocalizationManager::GetScenarioEmoteAudio(line.SpeechAudio, line.ContentPackIndex);
    if (!voice)
        voice = LocalizationManager::GetUserEmoteAudio(line.SpeechAudio, line.ContentPackIndex);
    // Other languages need not have voices.
    if (!voice && LocalizationManager::CurrentLanguage() == LocalizedLanguage::en_US)
        Log::Error("Audio not found: " + line.SpeechAudio);
    return voice;
}

// --- One bubble ---

DESCRIBE(EmotesBubble, _speakerNameText, _speechText, _portraitContainer, _portraitImage);

void EmotesBubble::Show(const BubbleLine& line, float secondsVisible) {
    Object().SetActive(true);
    _speakerNameText->Object().SetActive(!line.SpeakerNameKey.empty());
    if (!line.SpeakerNameKey.empty())
        _speakerNameText->SetKey(line.SpeakerNameKey);
    _portraitContainer->SetActive(!line.PortraitImage.empty());
    StartRoutine(UiPictures::Load(_portraitImage, line.PortraitImage));
    _speechText->SetKey(line.SpeechTextKey);
    Layout::RebuildNow(Rectangle::Of(*this));

    isAnimatingIn = true;
    // Bubbles are used again, so a flag left by an earlier cancel must go, or TryCancel would
    // refuse from then on.
    isCancelling = false;
    AnimationUtils::StopAnimations(*this);
    // The visible time is the delay of the exit and counts from the end of the entry: a clip of 3
    // seconds gives the entry, 3 seconds, then the exit.
    AnimationUtils::PlayStandardInAnimation(Object(), {.CompleteCallback = [=, this] {
                                                isAnimatingIn = false;
                                                Leave(secondsVisible);
                                            }});
}

bool EmotesBubble::TryCancel() {
    // The exchange stands last, so the flag rises only for a bubble that allows cancelling and is
    // active. A second call during the exit finds it set and answers false.
    if (!AllowCancel || !Object().IsActive() || std::exchange(isCancelling, true))
        return false;
    if (std::exchange(isAnimatingIn, false))
        AnimationUtils::PlayStandardInAnimation(Object(), {.Immediate = true});
    else
        AnimationUtils::StopAnimations(*this);
    Leave(0);
    return true;
}

void EmotesBubble::Leave(float delay) {
    AnimationUtils::PlayStandardOutAnimation(Object(),
                                             {.CompleteCallback = [this] { OnEmoteFinished(); }, .Delay = delay});
}

// --- All five ---

DESCRIBE(EmotesWin, _bubbles);

void EmotesWin::Created() {
    for (const Ref<EmotesBubble>& bubble : _bubbles)
        bubble->OnEmoteFinished.Add(this, &EmotesWin::HandleEmoteFinished);
}

Ref<EmotesBubble> EmotesWin::BubbleOf(ScenarioEmoteSourceType speaker) const {
    auto index = static_cast<size_t>(speaker);
    return index < _bubbles.size() ? _bubbles[index] : nullptr;
}

void EmotesWin::ShowBubble(BubbleLine line) {
    // A line without a bubble would never finish and would block the queue. Later code relies on
    // this test and uses BubbleOf unchecked.
    if (!BubbleOf(line.Speaker))
        return;
    _lines.push_back(std::move(line));
    if (_lines.size() == 1)
        StartRoutine(Speak(_lines.front()));
}

size_t EmotesWin::CountLinesOf(ScenarioEmoteSourceType speaker) const {
    return static_cast<size_t>(std::ranges::count(_lines, speaker, &BubbleLine::Speaker));
}

void EmotesWin::DropWaitingLinesOf(ScenarioEmoteSourceType speaker) {
    // The front line must stay, because the end of its bubble pops the front. The test for an
    // empty queue protects begin() + 1.
    if (!_lines.empty())
        _lines.erase(std::remove_if(_lines.begin() + 1, _lines.end(),
                                    [speaker](const BubbleLine& line) { return line.Speaker == speaker; }),
                     _lines.end());
}

void EmotesWin::HandleEmoteFinished() {
    _lines.pop_front();
    if (!_lines.empty())
        StartRoutine(Speak(_lines.front()));
}

Routine EmotesWin::Speak(BubbleLine line) {
    SceneObject::Destroy(_audioCreatorObject);
    float seconds = DefaultDurationSec_;
    if (HeldLoad voice(LoadVoice(line)); voice.Operation) {
        co_await voice.Operation;
        seconds = PlayVoice(voice.Operation->GetAsset<ObjectTemplate>(), line.SpeechAudio);
    }
    BubbleOf(line.Speaker)->Show(line, seconds);
}

float EmotesWin::PlayVoice(const Asset<ObjectTemplate>& creator, const std::string& name) {
    if (!creator) {
        Log::Error("Audio creator object for " + name + " does not contain a game object");
        return DefaultDurationSec_;
    }
    _audioCreatorObject = SceneObject::Copy(creator, &Object());
    if (Ptr<SoundGroup> group = SoundGroup::Find(name))
        group->Play();
    Ref<SoundSource> source = _audioCreatorObject->GetComponentInChildren<SoundSource>();
    return source && source->Clip() ? source->Clip()->Length() : DefaultDurationSec_;
}

void EmotesWin::TryCancelActiveBubble() {
    // The line remains queued until its bubble has faded out; only the voice stops here.
    if (_lines.empty() || !BubbleOf(_lines.front().Speaker)->TryCancel())
        return;
    if (Ptr<SoundGroup> voice = SoundGroup::Find(_lines.front().SpeechAudio))
        voice->Stop();
}
