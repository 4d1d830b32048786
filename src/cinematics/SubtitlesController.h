#pragma once

#include "config/modes/CinematicData.h"
#include "engine/Component.h"

class LocalizeScrivenTelvo;

// Shows who says what in a film, line after line.
class SubtitlesController : public Component {
    DESCRIBED(SubtitlesController, Component)

public:
    // `time` is how many seconds of the film have passed.
    void StartSubtitles(const Ptr<CinematicData>& cinematicData, float time = 0);
    // The line that is shown stays.
    void Stop() { StopAllRoutines(); }

    // The seconds that all lines take. One that would begin too early counts from the end of the one before.
    static float GetCinematicDuration(const CinematicData& cinematicData);

private:
    void Enabled() override { HideLine(); }
    void Disabled() override { Stop(); }

    Routine ShowFrom(float time, Ptr<CinematicData> cinematicData);
    void ShowLine(const SubtitleEvent& line);
    void HideLine();

    Ref<SceneObject> _speakerContainer;
    Ref<SceneObject> _dialogueContainer;
    Ref<LocalizeScrivenTelvo> _speakerText;
    Ref<LocalizeScrivenTelvo> _dialogueText;
};
