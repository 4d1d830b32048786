#include "cinematics/SubtitlesController.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/SceneObject.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

// Sums of times may lie a little above the time that they are compared with.
static constexpr float Rounding = 0.001f;

DESCRIBE(SubtitlesController, _speakerContainer, _dialogueContainer, _speakerText, _dialogueText);

void SubtitlesController::StartSubtitles(const Ptr<CinematicData>& cinematicData, float time) {
    Object().SetActive(true);
    Stop();
    StartRoutine(ShowFrom(time, cinematicData));
}

float SubtitlesController::GetCinematicDuration(const CinematicData& cinematicData) {
    float duration = 0;
    for (const SubtitleEvent& line : cinematicData.SubtitleEvents)
        duration = std::max(duration, line.StartTime) + line.Duration;
    return duration;
}

Routine SubtitlesController::ShowFrom(float time, Ptr<CinematicData> cinematicData) {
    HideLine();
    float lastEnd = 0;
    for (const SubtitleEvent& line : cinematicData->SubtitleEvents) {
        if (line.StartTime < lastEnd - Rounding) {
            Log::Warning("Subtitle's out of order for CinematicData " + ToString(cinematicData->ResourceId));
            continue;
        }
        lastEnd = line.StartTime + line.Duration;
        if (lastEnd <= time)
            continue;
        if (line.StartTime > time)
            co_await WaitSeconds(line.StartTime - time);
        ShowLine(line);
        co_await WaitSeconds(lastEnd - std::max(line.StartTime, time));
        HideLine();
        time = lastEnd;
    }
}

void SubtitlesController::ShowLine(const SubtitleEvent& line) {
    bool hasSpeaker = !line.SpeakerNameKey.RawKey.empty();
    if (hasSpeaker)
        _speakerText->SetKey(line.SpeakerNameKey.RawKey);
    _speakerContainer->SetActive(hasSpeaker);
    _dialogueText->SetKey(line.SubtitleTextKey.RawKey);
    _dialogueContainer->SetActive(true);
}

void SubtitlesController::HideLine() {
    _speakerContainer->SetActive(false);
    _dialogueContainer->SetActive(false);
}
