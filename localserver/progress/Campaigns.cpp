#include "localserver/progress/StoryProgress.h"

namespace LocalServer {

// The stories. Rewards for single steps are granted elsewhere.

namespace {

// Of DialogueModalType.
constexpr int64_t Ending = 2;

int32_t Id(const Action& action, const char* name) {
    return static_cast<int32_t>(action.Body[name].AsInt());
}

StoryProgress ProgressOf(LocalBackend& backend, const Action& action) {
    return {backend, action.Ouid, action.Body["isMastery"].AsBool()};
}

JsonValue NoRewards() {
    return JsonValue().Set("rewards", JsonValue::List());
}

JsonValue SetChapterDialogStatus(LocalBackend& backend, const Action& action) {
    JsonValue& chapter = ProgressOf(backend, action).Change("chapters", Id(action, "chapterId"));
    bool isEnding = action.Body["modalType"].AsInt() == Ending;
    chapter.Set(isEnding ? "hasEndingBeenShown" : "hasIntroBeenShown", action.Body["seen"]);
    if (int32_t film = Id(action, "cinematicId"))
        chapter.Member("chapterSeenCinematicTypeHashes").Append(film);
    return NoRewards();
}

JsonValue SetChapterEventChoice(LocalBackend& backend, const Action& action) {
    JsonValue& event = ProgressOf(backend, action).Change("events", Id(action, "chapterEventId"));
    bool isEnding = action.Body["modalType"].AsInt() == Ending;
    event.Set(isEnding ? "endingChoice" : "introChoice", action.Body["choiceType"]);
    return NoRewards();
}

// Without a chapter, all that is left of the first one that is open and not complete.
JsonValue CompleteNext(LocalBackend& backend, const Action& action) {
    StoryProgress progress = ProgressOf(backend, action);
    Ptr<Act> act = StoryProgress::FindAct(Id(action, "campaignId"), Id(action, "actId"));
    if (!act)
        return LocalBackend::Failure(ResultCode::BadParameters);
    if (Ptr<Chapter> chapter = FindById(act->Chapters, Id(action, "chapterId"))) {
        progress.CompleteNextEvent(*chapter);
        return JsonValue(JsonValue::Object());
    }
    for (const Ptr<Chapter>& chapter : act->Chapters) {
        if (progress.IsOpen(*chapter) && !progress.IsComplete(*chapter)) {
            while (progress.CompleteNextEvent(*chapter)) {
            }
            break;
        }
    }
    return JsonValue(JsonValue::Object());
}

const BackendPart campaigns([](LocalBackend& backend) {
    auto add = [&backend](std::string_view name, JsonValue (*answer)(LocalBackend& backend, const Action& action)) {
        backend.ForPlayers(EndpointType::Campaigns, name,
                           [&backend, answer](const Action& action) { return answer(backend, action); });
    };
    add("list", [](LocalBackend& server, const Action& action) {
        return JsonValue().Set("campaignDatas", StoryProgress::Describe(server, action.Ouid));
    });
    // Nothing waits to be unlocked here.
    add("checkCampaignProgress", [](LocalBackend&, const Action&) { return JsonValue(JsonValue::Object()); });
    add("setChapterDialogStatus", &SetChapterDialogStatus);
    add("setChapterEventChoice", &SetChapterEventChoice);
    add("debugAddNextChapter", &CompleteNext);
    add("debugAddNextEvent", &CompleteNext);
});

}  // namespace

}  // namespace LocalServer
