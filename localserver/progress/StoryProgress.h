#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/Lists.h"
#include "config/modes/Campaign.h"
#include "localserver/LocalBackend.h"
#include "localserver/progress/StoryRewards.h"

namespace LocalServer {

// How far a player is in the stories. Kept is only what the player did; what that opens follows from the gates of the
// content each time it is asked for.
class StoryProgress {
public:
    // The normal or the mastery version of all acts.
    StoryProgress(LocalBackend& backend, std::string ouid, bool isMastery);

    // The campaigns of which the player owns an act, as clients get them, with both versions of these acts.
    static JsonValue Describe(LocalBackend& backend, const std::string& ouid);

    // --- What the player does ---

    // Both answer the rewards that it brings the first time, as a list, or none for what is not open. Choices count
    // from 1, and that of its intro completes an event without a match.
    std::optional<JsonValue> Choose(int32_t eventId, DialogueModalType dialogue, int64_t answer);
    std::optional<JsonValue> See(int32_t chapterId, DialogueModalType dialogue, int32_t filmId, bool isSeen);
    void WinMatch(int32_t eventId, const std::string& scenarioName, int64_t introAnswer);
    // The first chapters of the first story, as if they had been played, without their rewards.
    void PassFirstRun();

    void CompleteEvent(int32_t eventId) { ChangeEvent(eventId).isComplete = true; }
    // The first one that is open. False when there is none left.
    bool CompleteNextEvent(const Chapter& chapter);

    // None for unknown ids.
    static Ptr<Act> FindAct(int32_t campaignId, int32_t actId);
    bool IsOpen(const Chapter& chapter) const { return AreFulfilled(chapter.RequiredOutcomes); }
    bool IsComplete(const Chapter& chapter) const;
    bool IsComplete(int32_t eventId) const { return EventOf(eventId).isComplete; }
    // The event is open and leads to that scenario.
    bool MayPlay(int32_t eventId, const std::string& scenarioName) const;

private:
    // The mastery version of an event or a chapter has a record of its own.
    std::string KeyOf(int32_t id) const { return std::to_string(id) + (_isMastery ? " mastery" : ""); }
    const StoryRecord& Story() const { return _backend.AccountOf(_ouid).story; }
    StoryEventRecord EventOf(int32_t id) const { return Lists::ValueAt(Story().events, KeyOf(id)); }
    StoryEventRecord& ChangeEvent(int32_t id) { return _backend.ChangeAccount(_ouid).story.events[KeyOf(id)]; }
    StoryChapterRecord& ChangeChapter(int32_t id) { return _backend.ChangeAccount(_ouid).story.chapters[KeyOf(id)]; }
    bool Owns(const Campaign& campaign, const Act& act) const;
    // The open chapters of all acts that the player owns.
    std::vector<Ptr<Chapter>> OpenChapters() const;
    Ptr<ChapterEvent> FindOpenEvent(int32_t eventId) const;
    // Completes the event and adds its rewards, unless it was complete before.
    void Complete(const ChapterEvent& event, int64_t introAnswer, StoryRewards& rewards);
    // True for one that the player has not seen before.
    bool NoteFilm(int32_t chapterId, int32_t filmId);
    void AddForEnding(const Chapter& chapter, int32_t filmId, StoryRewards& rewards) const;
    bool IsOpen(const ChapterEvent& event) const;
    bool AreFulfilled(const std::vector<ChapterEventOutcome>& outcomes) const;
    JsonValue DescribeAct(const Act& act) const;
    JsonValue DescribeChapter(const Chapter& chapter) const;

    LocalBackend& _backend;
    const std::string _ouid;
    const bool _isMastery;
};

}  // namespace LocalServer
