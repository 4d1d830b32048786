/*
 * Walks the campaigns down to their chapters and gathers a line of text for each doubtful spot,
 * changing nothing. CheckChapter tests the ending films, the scenarios and map places of the
 * events, and then the lines of the dialogues that DialoguesOf collects. The findings follow the
 * order of the content.
 */
#include "config/authoring/StoryCheck.h"

#include <cmath>

// Looks at the last entry alone, as the one left when all before it stay shut. A gated entry
// followed by a free one passes, the reverse is reported. An empty list passes too, since it has
// no gate.
template <class Gated>
static bool MayHaveNoneOpen(const std::vector<Gated>& gates) {
    return !gates.empty() && !gates.back().RequiredOutcomes.empty();
}

static void CheckChapter(const Campaign& campaign, const Chapter& chapter, std::vector<std::string>& findings) {
    // The text of a finding is put together even if it is not needed, so it may use only what
    // exists in any case.
    auto reportIf = [&](bool isSo, const std::string& finding) {
        if (isSo)
            findings.push_back(chapter.ResourceId.UniqueName + ": " + finding);
    };
    reportIf(!campaign.IsLinear && chapter.GatedEndingCinematics.empty(),
             "A chapter with a map needs an ending film to lead on");
    reportIf(MayHaveNoneOpen(chapter.GatedEndingCinematics), "The last ending film must not be gated");
    for (const Ptr<ChapterEvent>& event : chapter.ChapterEvents) {
        const std::string& name = event->ResourceId.UniqueName;
        reportIf(MayHaveNoneOpen(event->GatedScenarios), "The last scenario of " + name + " must not be gated");
        reportIf(campaign.IsLinear && event != chapter.ChapterEvents.front() && !event->GatedScenarios.empty(),
                 "A linear chapter plays only the match of its first event, never that of " + name);
        // The edges belong to the map: 1 and -1 pass, 1.01 is reported.
        reportIf(std::abs(event->Position.x) > 1 || std::abs(event->Position.y) > 1,
                 name + " lies outside the map, which runs from -1 to 1");
    }
    for (const Ptr<StoryDialogueModal>& dialogue : StoryCheck::DialoguesOf(chapter)) {
        for (const Ptr<StoryDialogueData>& line : dialogue->DialogueDataEvents)
            reportIf(!line->Option1 && !line->Option2 && !line->Option3,
                     "The line " + line->DialogueTextKey.RawKey + " has no option and would be skipped");
    }
}

std::vector<std::string> StoryCheck::FindDeadEnds(const std::vector<Ptr<Campaign>>& campaigns) {
    std::vector<std::string> findings;
    for (const Ptr<Campaign>& campaign : campaigns) {
        for (const Ptr<Act>& act : campaign->Acts) {
            for (const Ptr<Chapter>& chapter : act->Chapters)
                CheckChapter(*campaign, *chapter, findings);
        }
    }
    return findings;
}

std::vector<Ptr<StoryDialogueModal>> StoryCheck::DialoguesOf(const Chapter& chapter) {
    std::vector<Ptr<StoryDialogueModal>> dialogues{chapter.IntroModal, chapter.EndingModal};
    for (const Ptr<ChapterEvent>& event : chapter.ChapterEvents)
        dialogues.insert(dialogues.end(), {event->IntroModal, event->EndingModal});
    // A chapter or event may lack either dialogue. Dropping the null pointers here lets callers
    // use each entry unchecked.
    std::erase(dialogues, nullptr);
    return dialogues;
}
