/*
 * Walks through the lines of a dialogue, skipping those without an open option, and works out the
 * answer it ends on. Begin must succeed before the other calls, since they read the current line.
 * LineIndex and LastChoiceIndex are the whole progress, and options can be gated on the latter, so
 * an answer given here changes which lines follow.
 */
#include "story/dialogue/StoryDialogue.h"

#include <algorithm>

#include "base/Log.h"
#include "services/features/progress/CampaignService.h"

static auto CountOpen(const StoryDialogue::Options& options) {
    return std::ranges::count_if(options, [](const auto& option) { return option != nullptr; });
}

bool StoryDialogue::Begin() {
    if (!Modal || Modal->DialogueDataEvents.empty())
        return false;
    // Reset before the search, because the gates of the lines compare against it.
    LastChoiceIndex = NoChoice;
    LineIndex = FindNextEventIndex(0);
    if (LineIndex < Modal->DialogueDataEvents.size())
        return true;
    Log::Error("Invalid Dialogue Data");
    return false;
}

// With 1 answered earlier, pressing 0 on the last line still gives 1. With 0 or NoChoice before,
// the pressed index counts.
std::optional<int32_t> StoryDialogue::Choose(int32_t optionIndex) {
    // An earlier answer other than the first stays the result, whatever is pressed on the last line.
    if (LineIndex + 1 == Modal->DialogueDataEvents.size())
        return LastChoiceIndex > 0 ? LastChoiceIndex : optionIndex;

    // A single first option only means "continue", and is no answer.
    if (optionIndex > 0 || CountOpen(OpenOptions()) > 1)
        LastChoiceIndex = optionIndex;
    // The answer must be recorded by now, as the search for the next line reads it.
    if (GoToNextLine())
        return std::nullopt;
    // Turns NoChoice into 0 when there was nothing but "continue".
    return std::max(LastChoiceIndex, 0);
}

bool StoryDialogue::PassLine() {
    return CountOpen(OpenOptions()) == 1 && GoToNextLine();
}

std::optional<int32_t> StoryDialogue::AnswerWithoutChoice() {
    std::optional<int32_t> answer;
    // Ends for certain: Choose either moves LineIndex forward or gives an answer.
    while (!answer) {
        const Options options = OpenOptions();
        if (CountOpen(options) != 1)
            return std::nullopt;
        const auto only = std::ranges::find_if(options, [](const auto& option) { return option != nullptr; });
        answer = Choose(static_cast<int32_t>(only - options.begin()));
    }
    return answer;
}

bool StoryDialogue::GoToNextLine() {
    const size_t next = FindNextEventIndex(LineIndex + 1);
    // LineIndex stays put when the dialogue ends, so the same line can be answered again.
    if (Line()->EndConversationBranch || next == Modal->DialogueDataEvents.size())
        return false;
    LineIndex = next;
    return true;
}

StoryDialogue::Options StoryDialogue::OpenOptionsOf(const StoryDialogueData& line) const {
    Options options{line.Option1, line.Option2, line.Option3};
    // Closed options become null in place, so an index still means the same button.
    for (auto& option : options) {
        if (option && !AreAllOutcomeRequirementsFulfilled(option->RequiredOutcomes))
            option = nullptr;
    }
    return options;
}

bool StoryDialogue::AreAllOutcomeRequirementsFulfilled(const std::vector<ChapterEventOutcome>& outcomes) const {
    // A line may depend on an answer in this same dialogue, which the backend doesn't know yet.
    if (outcomes.size() == 1 && outcomes[0].ChapterEvent.resourceId == ChapterEventId && outcomes[0].ModalType == Type)
        return outcomes[0].ModalChoiceIndex == LastChoiceIndex;
    return CampaignService::AreAllOutcomeRequirementsFulfilled(outcomes, Place.IsMastery, Place.UserCampaign());
}

size_t StoryDialogue::FindNextEventIndex(size_t start) const {
    const auto& lines = Modal->DialogueDataEvents;
    while (start < lines.size() && CountOpen(OpenOptionsOf(*lines[start])) == 0)
        start++;
    return start;
}
