#include "localserver/progress/StoryProgress.h"

#include <algorithm>

#include "base/Files.h"
#include "config/loading/SourceForm.h"

namespace LocalServer {

namespace {

using Campaigns = std::vector<Ptr<Campaign>>;

const Campaigns& Content() {
    static const Campaigns campaigns =
        SourceForm::LoadJSONFile<Campaigns>(Files::Join(GameConfiguration::RootPath(), "campaigns.json"))
            .value_or(Campaigns());
    return campaigns;
}

}  // namespace

StoryProgress::StoryProgress(LocalBackend& backend, std::string ouid, bool isMastery)
    : _backend(backend), _ouid(std::move(ouid)), _isMastery(isMastery) {}

Ptr<Act> StoryProgress::FindAct(int32_t campaignId, int32_t actId) {
    Ptr<Campaign> campaign = FindById(Content(), campaignId);
    return campaign ? FindById(campaign->Acts, actId) : nullptr;
}

// --- What the player did ---

static std::string KeyOf(int32_t id, bool isMastery) {
    return std::to_string(id) + (isMastery ? " mastery" : "");
}

const JsonValue& StoryProgress::Deeds(std::string_view kind, int32_t id) const {
    return _backend.State("accounts")[_ouid]["story"][kind][KeyOf(id, _isMastery)];
}

JsonValue& StoryProgress::Change(std::string_view kind, int32_t id) {
    JsonValue& account = _backend.ChangeState("accounts").Member(_ouid);
    return account.Member("story").Member(kind).Member(KeyOf(id, _isMastery));
}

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

bool StoryProgress::Holds(const std::vector<ChapterEventOutcome>& outcomes) const {
    return std::ranges::all_of(outcomes, [this](const ChapterEventOutcome& outcome) {
        const JsonValue& event = Deeds("events", outcome.ChapterEvent.resourceId);
        if (outcome.ModalType == DialogueModalType::None)
            return event["isComplete"].AsBool();
        const char* choice = outcome.ModalType == DialogueModalType::Intro ? "introChoice" : "endingChoice";
        // Clients count answers from 1, content from 0.
        return event[choice].AsInt() == outcome.ModalChoiceIndex + 1;
    });
}

bool StoryProgress::IsOpen(const ChapterEvent& event) const {
    return Holds(event.RequiredOutcomes) || (!event.AltRequiredOutcomes.empty() && Holds(event.AltRequiredOutcomes));
}

bool StoryProgress::IsComplete(const Chapter& chapter) const {
    return std::ranges::all_of(chapter.ChapterEventsToComplete,
                               [this](const auto& event) { return IsComplete(event.resourceId); });
}

bool StoryProgress::MayPlay(int32_t eventId, const std::string& scenarioName) const {
    const int32_t scenario = UniqueResourceId::FromName(scenarioName).Id;
    for (const Ptr<Campaign>& campaign : Content()) {
        for (const Ptr<Act>& act : campaign->Acts) {
            for (const Ptr<Chapter>& chapter : act->Chapters) {
                Ptr<ChapterEvent> event = FindById(chapter->ChapterEvents, eventId);
                if (event && IsOpen(*chapter) && IsOpen(*event))
                    return std::ranges::any_of(event->GatedScenarios, [&](const GatedScenario& gated) {
                        return gated.Scenario.resourceId == scenario || gated.MasterScenario.resourceId == scenario;
                    });
            }
        }
    }
    return false;
}

// --- As clients get it ---

JsonValue StoryProgress::Describe(LocalBackend& backend, const std::string& ouid) {
    const StoryProgress normal(backend, ouid, false);
    const StoryProgress mastery(backend, ouid, true);
    JsonValue campaigns{JsonValue::List()};
    for (const Ptr<Campaign>& campaign : Content()) {
        if (!campaign->Production)
            continue;
        JsonValue acts{JsonValue::List()};
        JsonValue owned{JsonValue::List()};
        for (const Ptr<Act>& act : campaign->Acts) {
            owned.Append(act->ResourceId.Id);
            acts.Append(normal.DescribeAct(*act));
            // The mastery version opens once the normal one is done.
            if (std::ranges::all_of(act->Chapters, [&](const auto& chapter) { return normal.IsComplete(*chapter); }))
                acts.Append(mastery.DescribeAct(*act));
        }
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
        JsonValue described = Deeds("events", event->ResourceId.Id);
        described.Set("chapterEventId", event->ResourceId.Id).Set("chapterId", chapter.ResourceId.Id);
        events.Append(described);
    }
    JsonValue described = Deeds("chapters", chapter.ResourceId.Id);
    described.Set("chapterId", chapter.ResourceId.Id).Set("isComplete", IsComplete(chapter));
    return described.Set("chapterEventData", events);
}

}  // namespace LocalServer
