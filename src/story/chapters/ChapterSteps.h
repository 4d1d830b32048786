#pragma once

#include "services/features/progress/StoryPlace.h"

// What the player has seen of a chapter since the window opened. It is forgotten on leaving, so each visit repeats the
// intro.
struct SeenSteps {
    bool Intro = false;
    bool Ending = false;
    // An ending that was new to the player has been reported to the backend.
    bool NewEnding = false;
    // The backend has not noted the ending, as when there is no film. The chapter would show it again and again.
    bool IsEndingLost = false;
    bool Ally = false;
    // Something new has been reported to the backend, which may have unlocked more.
    bool HasAdvanced = false;
    // The backend has refused a report. It is not tried again before the next visit.
    bool HasFailed = false;
    // The player has seen the intro of any chapter. Chapters with a match then open without their film.
    bool AnyIntro = false;
    // The player has pressed the chapter's icon, and sees its intro before all else.
    bool IsPressed = false;
};

struct ChapterStep {
    enum class Kind : uint8_t { Intro, Ending, Choice, Ally, NextChapter, Play };

    Kind What = Kind::Play;
    // Where the choice is made; none for all other steps.
    Ptr<ChapterEvent> Event = {};
};

// What a chapter of a linear story needs next.
ChapterStep FindNextStep(const StoryPlace& place, const SeenSteps& seen);
