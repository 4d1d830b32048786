#pragma once

#include <string>
#include <string_view>

#include "config/modes/Campaign.h"
#include "localserver/LocalBackend.h"

namespace LocalServer {

// How far a player is in the stories. Kept is only what the player did; what that opens follows from the gates of the
// content each time it is asked for.
class StoryProgress {
public:
    // The normal or the mastery version of all acts.
    StoryProgress(LocalBackend& backend, std::string ouid, bool isMastery);

    // All campaigns that are released, as clients get them, with both versions of their acts.
    static JsonValue Describe(LocalBackend& backend, const std::string& ouid);

    void CompleteEvent(int32_t eventId) { Change("events", eventId).Set("isComplete", true); }
    // Of the first open event in the chapter that is not complete. False when there is none.
    bool CompleteNextEvent(const Chapter& chapter);
    // What the player did with an event or a chapter.
    JsonValue& Change(std::string_view kind, int32_t id);

    // None for unknown ids.
    static Ptr<Act> FindAct(int32_t campaignId, int32_t actId);
    bool IsOpen(const Chapter& chapter) const { return Holds(chapter.RequiredOutcomes); }
    bool IsComplete(const Chapter& chapter) const;
    // The event is open and leads to that scenario.
    bool MayPlay(int32_t eventId, const std::string& scenarioName) const;

private:
    const JsonValue& Deeds(std::string_view kind, int32_t id) const;
    bool IsComplete(int32_t eventId) const { return Deeds("events", eventId)["isComplete"].AsBool(); }
    bool IsOpen(const ChapterEvent& event) const;
    bool Holds(const std::vector<ChapterEventOutcome>& outcomes) const;
    JsonValue DescribeAct(const Act& act) const;
    JsonValue DescribeChapter(const Chapter& chapter) const;

    LocalBackend& _backend;
    const std::string _ouid;
    const bool _isMastery;
};

}  // namespace LocalServer
