#pragma once

#include <array>
#include <functional>
#include <optional>

#include "services/features/progress/StoryPlace.h"

// A dialogue of a chapter or of one of its events, and the way through its lines.
struct StoryDialogue {
    static constexpr int32_t MaxChoiceCount_ = 3;
    static constexpr int32_t NoChoice = -1;

    StoryPlace Place = {};
    // 0 for a dialogue of the chapter itself.
    int32_t ChapterEventId = 0;
    Ptr<StoryDialogueModal> Modal = {};
    DialogueModalType Type = DialogueModalType::None;
    bool ShowsCloseButton = false;
    // Called with the answer that the dialogue ends on, counted from 0.
    std::function<void(int32_t choiceIndex)> OnChosen = {};
    std::function<void()> OnBeginHide = {};

    // The line that is shown, and what the player has answered on the way there.
    size_t LineIndex = 0;
    int32_t LastChoiceIndex = NoChoice;

    // Goes to the first open line. False for a dialogue without one, which is an error if it has lines at all.
    bool Begin();
    const Ptr<StoryDialogueData>& Line() const { return Modal->DialogueDataEvents[LineIndex]; }
    // None for an option that is missing or gated.
    using Options = std::array<Ptr<GatedStoryDialogueOption>, MaxChoiceCount_>;
    Options OpenOptions() const { return OpenOptionsOf(*Line()); }

    // Goes on to the next line. Where the dialogue ends instead, answers the choice that it ends on.
    std::optional<int32_t> Choose(int32_t optionIndex);
    // Goes on from a line that leaves the player no choice. False when it stays.
    bool PassLine();
    // Goes through all lines as the player would have to. None where there is a choice.
    std::optional<int32_t> AnswerWithoutChoice();

private:
    Options OpenOptionsOf(const StoryDialogueData& line) const;
    bool AreAllOutcomeRequirementsFulfilled(const std::vector<ChapterEventOutcome>& outcomes) const;
    // The number of lines when none is left.
    size_t FindNextEventIndex(size_t start) const;
    bool GoToNextLine();
};
