#pragma once

#include "services/features/progress/StoryPlace.h"

// What the player has seen of a chapter since the window came up. Each visit repeats the intro, for one.
struct SeenSteps {
    bool Intro = false;
    bool Ending = false;
    // The backend has learned of an ending that was new.
    bool NewEnding = false;
    bool Ally = false;
    // The backend has learned of anything new, so that more may be unlocked.
    bool HasAdvanced = false;
    // What the backend has refused waits for the next visit.
    bool HasFailed = false;
    // Of any chapter: those that can be played then open without their film.
    bool AnyIntro = false;
};

struct ChapterStep {
    enum class Kind : uint8_t { Intro, Ending, Choice, Ally, NextChapter, Play };

    Kind What = Kind::Play;
    // Where the choice is made; none for all other steps.
    Ptr<ChapterEvent> Event = {};
};

// What a chapter of a linear story needs next.
ChapterStep FindNextStep(const StoryPlace& place, const SeenSteps& seen);
