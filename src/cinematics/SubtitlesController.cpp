/*
 * Walks through a film's subtitle lines in their listed order and shows each one for its time.
 * StartSubtitles ends the run that is under way before it starts ShowFrom, so that two runs don't
 * change the same texts. The lines must be sorted by start and must not overlap.
 */
#include "cinematics/SubtitlesController.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/GameTime.h"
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
    // A line that starts early is moved to the end of the one before: lines of 0 to 3 and 2 to 6
    // seconds give max(0, 0) + 3 = 3, then max(3, 2) + 4 = 7.
    for (const SubtitleEvent& line : cinematicData.SubtitleEvents)
        duration = std::max(duration, line.StartTime) + line.Duration;
    return duration;
}

Routine SubtitlesController::ShowFrom(float time, Ptr<CinematicData> cinematicData) {
    HideLine();
    // The film doesn't wait for a long frame, so each wait is measured from its beginning.
    const double begin = GameTime::ExactNow() - time;
    auto secondsUntil = [begin](float moment) { return static_cast<float>(begin + moment - GameTime::ExactNow()); };
    float lastEnd = 0;
    for (const SubtitleEvent& line : cinematicData->SubtitleEvents) {
        // A skipped line leaves lastEnd alone, so the next one is still measured against the last
        // line that was accepted.
        if (line.StartTime < lastEnd - Rounding) {
            Log::Warning("Subtitle's out of order for CinematicData " + ToString(cinematicData->ResourceId));
            continue;
        }
        lastEnd = line.StartTime + line.Duration;
        // Entering at second 5, a line of 4 to 7 is shown at once for the 2 seconds that are left,
        // while one that ended at 5 is passed over.
        if (secondsUntil(lastEnd) <= 0)
            continue;
        if (const float pause = secondsUntil(line.StartTime); pause > Rounding)
            co_await WaitSeconds(pause);
        ShowLine(line);
        co_await WaitSeconds(secondsUntil(lastEnd));
        HideLine();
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
