/*
 * Records what a player does in the stories and works out from it what is open, what is complete
 * and what it pays. Choose, See and WinMatch first look for an event or chapter that is open to
 * the player, then change its record, collect StoryRewards and grant them as one reward. Complete
 * is the step that pays for an event once, while CompleteEvent alone only marks it. An object
 * handles either the normal or the mastery version, and Describe uses one of each to build the
 * client's view.
 */
#include "localserver/progress/StoryProgress.h"

#include <algorithm>
#include <ranges>

#include "base/Files.h"
#include "config/loading/SourceForm.h"
#include "localserver/collection/Possessions.h"

namespace LocalServer {

namespace {

using Campaigns = std::vector<Ptr<Campaign>>;

// Loaded on the first call and kept for the life of the process, so later changes to the file go
// unnoticed. A file that can't be loaded leaves no campaigns, and then nothing is open.
const Campaigns& AllCampaigns() {
    static const Campaigns campaigns =
        SourceForm::LoadJSONFile<Campaigns>(Files::Join(GameConfiguration::RootPath(), "campaigns.json"))
            .value_or(Campaigns());
    return campaigns;
}

// Matches the normal and the mastery scenario alike; the caller chooses the title by its own
// version. The pointer leads into the event, so the event must outlive it.
const GatedScenario* FindGate(const ChapterEvent& event, const std::string& scenarioName) {
    const int32_t scenario = UniqueResourceId::FromName(scenarioName).Id;
    // An empty name has the same id as the missing mastery scenario of a gate, and would find that gate.
    if (scenario == UniqueResourceId::InvalidResourceId_)
        return nullptr;
    auto found = std::ranges::find_if(event.GatedScenarios, [&](const GatedScenario& gated) {
        return gated.Scenario.resourceId == scenario || gated.MasterScenario.resourceId == scenario;
    });
    return found == event.GatedScenarios.end() ? nullptr : &*found;
}

}  // namespace

StoryProgress::StoryProgress(LocalBackend& backend, std::string ouid, bool isMastery)
    : _backend(backend), _ouid(std::move(ouid)), _isMastery(isMastery) {}

// Also null when the campaign exists but has no such act.
Ptr<Act> StoryProgress::FindAct(int32_t campaignId, int32_t actId) {
    Ptr<Campaign> campaign = FindById(AllCampaigns(), campaignId);
    return campaign ? FindById(campaign->Acts, actId) : nullptr;
}

// --- What the player did ---

void StoryProgress::Complete(const ChapterEvent& event, int64_t introAnswer, StoryRewards& rewards) {
    // This check makes repeated wins and repeated answers harmless to the economy: the bundles are
    // added the first time only.
    if (IsComplete(event.ResourceId.Id))
        return;
    CompleteEvent(event.ResourceId.Id);
    rewards.AddBundle(_isMastery ? event.MasterRewardsBundleKey : event.RewardsBundleKey);
    // The answer adds a second bundle to that of the event. In the normal version, answer 2 brings
    // RewardsBundleKey and IntroSecondChoiceRewardsBundleKey; an answer other than 1 or 2 brings
    // just the first.
    if (introAnswer == 1)
        rewards.AddBundle(_isMastery ? event.IntroFirstChoiceMasterRewardsBundleKey
                                     : event.IntroFirstChoiceRewardsBundleKey);
    if (introAnswer == 2)
        rewards.AddBundle(_isMastery ? event.IntroSecondChoiceMasterRewardsBundleKey
                                     : event.IntroSecondChoiceRewardsBundleKey);
}

// The answer is stored even for a completed event, so a player can change it later without being
// paid again. An open event that pays nothing gives an empty list, not none.
std::optional<JsonValue> StoryProgress::Choose(int32_t eventId, DialogueModalType dialogue, int64_t answer) {
    Ptr<ChapterEvent> event = FindOpenEvent(eventId);
    if (!event)
        return std::nullopt;
    // Any other dialogue type counts as the intro.
    const bool isEnding = dialogue == DialogueModalType::Ending;
    StoryEventRecord& deeds = ChangeEvent(eventId);
    (isEnding ? deeds.endingChoice : deeds.introChoice) = answer;
    StoryRewards rewards;
    // An event with scenarios waits for WinMatch. An ending choice completes nothing, it only
    // counts in the gates that ask for it.
    if (!isEnding && event->GatedScenarios.empty())
        Complete(*event, answer, rewards);
    return rewards.Grant(_backend, _ouid);
}

std::optional<JsonValue> StoryProgress::See(int32_t chapterId, DialogueModalType dialogue, int32_t filmId,
                                            bool isSeen) {
    Ptr<Chapter> chapter = FindById(OpenChapters(), chapterId);
    if (!chapter)
        return std::nullopt;
    const bool isEnding = dialogue == DialogueModalType::Ending;
    // The flag follows the client and can be set back to false. That does not bring the reward
    // again, because the list of films seen is kept apart from it.
    StoryChapterRecord& deeds = ChangeChapter(chapterId);
    (isEnding ? deeds.hasEndingBeenShown : deeds.hasIntroBeenShown) = isSeen;
    // Noted for intros as well as endings, and whether or not the film earns something, so only
    // its first showing can pay.
    const bool isNewFilm = NoteFilm(chapterId, filmId);
    StoryRewards rewards;
    if (isEnding && isNewFilm)
        AddForEnding(*chapter, filmId, rewards);
    return rewards.Grant(_backend, _ouid);
}

// See pays for an ending only on true. The 50th film is still added, but from then on films count
// as not new and bring nothing.
bool StoryProgress::NoteFilm(int32_t chapterId, int32_t filmId) {
    // Limits what clients may add to the state; no chapter has so many films.
    constexpr size_t MostFilms = 50;
    std::vector<int32_t>& seen = ChangeChapter(chapterId).chapterSeenCinematicTypeHashes;
    if (filmId == 0 || seen.size() >= MostFilms || std::ranges::count(seen, filmId) > 0)
        return false;
    seen.push_back(filmId);
    return true;
}

void StoryProgress::AddForEnding(const Chapter& chapter, int32_t filmId, StoryRewards& rewards) const {
    constexpr int64_t GoldForChapter = 50;
    // One completed event is enough: in a linear story, the choice that completes the chapter may follow its ending.
    const bool isEarned = std::ranges::any_of(chapter.ChapterEvents,
                                              [this](const auto& event) { return IsComplete(event->ResourceId.Id); });
    // The client names the film, so the ending's own outcomes are checked again here: a film that
    // the player's answers did not lead to brings neither gold nor title.
    for (const GatedCinematic& ending : chapter.GatedEndingCinematics) {
        if (!isEarned || ending.Cinematic.resourceId != filmId || !AreFulfilled(ending.RequiredOutcomes))
            continue;
        // In a linear story the player would only see the gold later, in the menu, so only maps bring it.
        if (!chapter.MapImage.empty())
            rewards.AddGold(GoldForChapter);
        rewards.AddTitle(ending.TitleAwarded);
    }
}

// Does nothing when the event is not open. The rewards are left pending for the player to claim,
// so the answer of Grant is not needed.
void StoryProgress::WinMatch(int32_t eventId, const std::string& scenarioName, int64_t introAnswer) {
    Ptr<ChapterEvent> event = FindOpenEvent(eventId);
    if (!event)
        return;
    // Without an answer the stored one is kept.
    if (introAnswer > 0)
        ChangeEvent(eventId).introChoice = introAnswer;
    StoryRewards rewards;
    const GatedScenario* gate = FindGate(*event, scenarioName);
    // Has to be asked before Complete, which marks the event as complete; afterwards the title
    // would never be added.
    if (gate && !IsComplete(eventId))
        rewards.AddTitle(_isMastery ? gate->MasterTitleAwarded : gate->TitleAwarded);
    // The event completes even if no gate has this scenario, only without a title. MayPlay is
    // where the two are matched.
    Complete(*event, introAnswer, rewards);
    rewards.Grant(_backend, _ouid);
}

// Needs at least one campaign with at least one act, as front() has nothing to refer to in an
// empty list. Fewer than two chapters are fine.
void StoryProgress::PassFirstRun() {
    constexpr size_t FirstChapters = 2;
    for (const Ptr<Chapter>& chapter :
         AllCampaigns().front()->Acts.front()->Chapters | std::views::take(FirstChapters)) {
        for (const Ptr<ChapterEvent>& event : chapter->ChapterEvents) {
            // Keeps the answers of events that the player has really completed.
            if (IsComplete(event->ResourceId.Id))
                continue;
            CompleteEvent(event->ResourceId.Id);
            // Later gates may ask for an intro answer, so the first one is filled in.
            ChangeEvent(event->ResourceId.Id).introChoice = 1;
        }
        StoryChapterRecord& deeds = ChangeChapter(chapter->ResourceId.Id);
        deeds.hasIntroBeenShown = deeds.hasEndingBeenShown = true;
        // With its films noted as seen, a later See finds nothing new and pays no gold or title
        // for these endings.
        for (const GatedCinematic& ending : chapter->GatedEndingCinematics)
            deeds.chapterSeenCinematicTypeHashes.push_back(ending.Cinematic.resourceId);
    }
}

// Goes by the order of the content and pays nothing. It records no answer either, so an event
// gated by a choice can stay closed, and the result is then false although events are left.
// Whether the chapter is open or owned is not checked.
bool StoryProgress::CompleteNextEvent(const Chapter& chapter) {
    for (const Ptr<ChapterEvent>& event : chapter.ChapterEvents) {
        if (IsOpen(*event) && !IsComplete(event->ResourceId.Id)) {
            CompleteEvent(event->ResourceId.Id);
            return true;
        }
    }
    return false;
}

// --- What it opens ---

bool StoryProgress::AreFulfilled(const std::vector<ChapterEventOutcome>& outcomes) const {
    // An empty list is fulfilled, which is how events and chapters without conditions are open
    // from the start.
    return std::ranges::all_of(outcomes, [this](const ChapterEventOutcome& outcome) {
        // Read with the key of this version, so mastery gates depend on mastery deeds alone.
        const StoryEventRecord event = EventOf(outcome.ChapterEvent.resourceId);
        if (outcome.ModalType == DialogueModalType::None)
            return event.isComplete;
        // Clients count answers from 1, content from 0.
        return (outcome.ModalType == DialogueModalType::Intro ? event.introChoice : event.endingChoice) ==
               outcome.ModalChoiceIndex + 1;
    });
}

// The first story is free.
bool StoryProgress::Owns(const Campaign& campaign, const Act& act) const {
    // A campaign that is not in production is owned by nobody, even if the player has its act.
    return campaign.Production &&
           (campaign.IsLinear || Possessions(_backend, _ouid).HasItem("act", act.ResourceId.UniqueName));
}

// Computed anew on each call, so a choice or win counts at once for the next request.
std::vector<Ptr<Chapter>> StoryProgress::OpenChapters() const {
    std::vector<Ptr<Chapter>> open;
    for (const Ptr<Campaign>& campaign : AllCampaigns()) {
        for (const Ptr<Act>& act : campaign->Acts) {
            if (Owns(*campaign, *act))
                std::ranges::copy_if(act->Chapters, std::back_inserter(open),
                                     [this](const auto& each) { return IsOpen(*each); });
        }
    }
    return open;
}

// An event has to pass three checks: its act is owned, its chapter is open and it is open itself.
Ptr<ChapterEvent> StoryProgress::FindOpenEvent(int32_t eventId) const {
    for (const Ptr<Chapter>& chapter : OpenChapters()) {
        if (Ptr<ChapterEvent> event = FindById(chapter->ChapterEvents, eventId); event && IsOpen(*event))
            return event;
    }
    return nullptr;
}

// What is complete stays open, also when the player later changes the answer that opened it.
bool StoryProgress::IsOpen(const ChapterEvent& event) const {
    // The alternative counts only when there is one. An empty list would be fulfilled and would
    // open every event that has no alternative.
    return IsComplete(event.ResourceId.Id) || AreFulfilled(event.RequiredOutcomes) ||
           (!event.AltRequiredOutcomes.empty() && AreFulfilled(event.AltRequiredOutcomes));
}

bool StoryProgress::IsComplete(const Chapter& chapter) const {
    // Only the events listed for completion count, so side events may be left out. A chapter that
    // lists none is complete at once.
    return std::ranges::all_of(chapter.ChapterEventsToComplete,
                               [this](const auto& event) { return IsComplete(event.resourceId); });
}

bool StoryProgress::MayPlay(int32_t eventId, const std::string& scenarioName) const {
    Ptr<ChapterEvent> event = FindOpenEvent(eventId);
    return event && FindGate(*event, scenarioName);
}

// --- As clients get it ---

JsonValue StoryProgress::Describe(LocalBackend& backend, const std::string& ouid) {
    const StoryProgress normal(backend, ouid, false);
    const StoryProgress mastery(backend, ouid, true);
    JsonValue campaigns{JsonValue::List()};
    for (const Ptr<Campaign>& campaign : AllCampaigns()) {
        JsonValue acts{JsonValue::List()};
        JsonValue owned{JsonValue::List()};
        // Both versions go into actData, but the act is listed once as owned: a finished act gives
        // two entries there and one in ownedActs.
        for (const Ptr<Act>& act : campaign->Acts) {
            if (!normal.Owns(*campaign, *act))
                continue;
            owned.Append(act->ResourceId.Id);
            acts.Append(normal.DescribeAct(*act));
            // The mastery version opens once the normal one is done.
            if (std::ranges::all_of(act->Chapters, [&](const auto& chapter) { return normal.IsComplete(*chapter); }))
                acts.Append(mastery.DescribeAct(*act));
        }
        // Campaigns without an owned act are left out of the answer.
        if (owned.Items().empty())
            continue;
        campaigns.Append(JsonValue()
                             .Set("campaignId", campaign->ResourceId.Id)
                             .Set("isActive", true)
                             .Set("actData", acts)
                             .Set("ownedActs", owned));
    }
    return campaigns;
}

JsonValue StoryProgress::DescribeAct(const Act& act) const {
    JsonValue chapters{JsonValue::List()};
    for (const Ptr<Chapter>& chapter : act.Chapters) {
        if (IsOpen(*chapter))
            chapters.Append(DescribeChapter(*chapter));
    }
    return JsonValue().Set("actId", act.ResourceId.Id).Set("isMastery", _isMastery).Set("chapterData", chapters);
}

JsonValue StoryProgress::DescribeChapter(const Chapter& chapter) const {
    JsonValue events{JsonValue::List()};
    for (const Ptr<ChapterEvent>& event : chapter.ChapterEvents) {
        if (!IsOpen(*event))
            continue;
        // The record holds no ids, as they are part of its key, so they are added here. Reading a
        // record this way does not create one, unlike ChangeEvent.
        JsonValue described = StoredForm::ToJson(EventOf(event->ResourceId.Id));
        described.Set("chapterEventId", event->ResourceId.Id).Set("chapterId", chapter.ResourceId.Id);
        events.Append(described);
    }
    // Whether the chapter is complete is worked out from its events, since the stored record is
    // not asked for it.
    JsonValue described = StoredForm::ToJson(Lists::ValueAt(Story().chapters, KeyOf(chapter.ResourceId.Id)));
    described.Set("chapterId", chapter.ResourceId.Id).Set("isComplete", IsComplete(chapter));
    return described.Set("chapterEventData", events);
}

}  // namespace LocalServer
