/*
 * Connects the campaign requests of clients to StoryProgress, which holds the rules of the
 * stories. The handlers take ids from the request body, build a StoryProgress for the account and
 * pass the call on. Testers get two more commands, which complete events without playing them.
 */
#include "localserver/progress/StoryProgress.h"

namespace LocalServer {

// The stories.

namespace {

int32_t Id(const Action& action, const char* name) {
    return static_cast<int32_t>(action.Body[name].AsInt());
}

StoryProgress ProgressOf(LocalBackend& backend, const Action& action) {
    return {backend, action.Ouid, action.Body["isMastery"].AsBool()};
}

DialogueModalType DialogueOf(const Action& action) {
    return static_cast<DialogueModalType>(Id(action, "modalType"));
}

// No value means that the step was refused. Rewards that are present but empty are still a
// success.
JsonValue AnswerWith(const std::optional<JsonValue>& rewards) {
    return rewards ? JsonValue().Set("rewards", *rewards) : LocalBackend::Failure(ResultCode::BadParameters);
}

JsonValue SetChapterDialogStatus(LocalBackend& backend, const Action& action) {
    return AnswerWith(
        ProgressOf(backend, action)
            .See(Id(action, "chapterId"), DialogueOf(action), Id(action, "cinematicId"), action.Body["seen"].AsBool()));
}

JsonValue SetChapterEventChoice(LocalBackend& backend, const Action& action) {
    return AnswerWith(
        ProgressOf(backend, action).Choose(Id(action, "chapterEventId"), DialogueOf(action), Id(action, "choiceType")));
}

// Without a chapter, all that is left of the first one that is open and not complete.
JsonValue CompleteNext(LocalBackend& backend, const Action& action) {
    StoryProgress progress = ProgressOf(backend, action);
    Ptr<Act> act = StoryProgress::FindAct(Id(action, "campaignId"), Id(action, "actId"));
    if (!act)
        return LocalBackend::Failure(ResultCode::BadParameters);
    // With a chapter of this act, one event is completed, without asking whether the chapter is
    // open. An id that matches no chapter falls through to the search below.
    if (Ptr<Chapter> chapter = FindById(act->Chapters, Id(action, "chapterId"))) {
        progress.CompleteNextEvent(*chapter);
        return JsonValue();
    }
    for (const Ptr<Chapter>& chapter : act->Chapters) {
        if (progress.IsOpen(*chapter) && !progress.IsComplete(*chapter)) {
            // The call does the work and tells whether to go on, so the body stays empty.
            while (progress.CompleteNextEvent(*chapter)) {
            }
            // Completing this chapter may open the next one, which must not be completed by the
            // same request.
            break;
        }
    }
    return JsonValue();
}

const BackendPart campaigns([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Campaigns, "list", [](LocalBackend& server, const Action& action) {
        return JsonValue().Set("campaignDatas", StoryProgress::Describe(server, action.Ouid));
    });
    // Nothing waits to be unlocked here.
    backend.ForPlayers(EndpointType::Campaigns, "checkCampaignProgress", [](const Action&) { return JsonValue(); });
    backend.ForPlayers(EndpointType::Campaigns, "setChapterDialogStatus", &SetChapterDialogStatus);
    backend.ForPlayers(EndpointType::Campaigns, "setChapterEventChoice", &SetChapterEventChoice);
    // Both names share one handler; what it does depends on the chapterId in the request, not on
    // the name.
    for (const char* name : {"debugAddNextChapter", "debugAddNextEvent"})
        backend.ForTesters(EndpointType::Campaigns, name, &CompleteNext);
});

}  // namespace

}  // namespace LocalServer
