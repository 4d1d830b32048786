#include "localserver/progress/QuestLog.h"

#include <algorithm>

#include "base/DateTime.h"
#include "localserver/Content.h"
#include "localserver/Today.h"
#include "localserver/progress/DailyQuests.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/shop/Bundles.h"
#include "services/core/OnboardingProgress.h"

namespace LocalServer {

// Each player is on up to three daily quests, to which a new one can be added each day once there is room, and on all
// others from when the quest that they require is complete. A completed quest stays listed until its reward is claimed,
// and the next match counts for its successor all the same.

namespace {

constexpr int64_t MostDailyQuests = 3;
constexpr size_t Choices = 2;

Ptr<Quest> Find(int64_t id) {
    return FindById(Content().Quests, static_cast<int32_t>(id));
}

JsonValue RewardOf(const Quest& quest, const Possessions& owned) {
    Bundles::Summary reward = Bundles::Summarize(quest.RewardBundle);
    if (int64_t gold = Bundles::GoldInPlaceOf(owned, quest.RewardBundle))
        reward = {.Gold = gold};
    return JsonValue()
        .Set("questType", ToString(quest.QuestType))
        .Set("numGold", reward.Gold)
        .Set("numGems", reward.Gems)
        .Set("numCardPacks", reward.Packs)
        .Set("cardPackType", reward.PackType)
        .Set("titleKey", reward.Title);
}

// What one account has: {"daily": [ids], "choice": [ids], "progress": {id: {achieved, seen, since}},
// "done": {name: true}, "day": when the choice was offered, "skipped": the same for the last skip}.
class Journal {
public:
    Journal(LocalBackend& backend, const std::string& ouid) : _backend(backend), _ouid(ouid) {
        _log = backend.State("accounts")[ouid]["quests"];
        for (const Ptr<Quest>& quest : Active()) {
            if (IsComplete(*quest) && !IsRewardPending(*quest))
                Finish(*quest);
        }
        OfferNewDay();
        NoteBeginnings();
    }

    void Keep() { _backend.ChangeState("accounts", _ouid).Set("quests", _log); }

    JsonValue Describe() const {
        JsonValue quests{JsonValue::List()};
        for (const Ptr<Quest>& quest : Active()) {
            const JsonValue& progress = ProgressOf(*quest);
            quests.Append(RewardOf(*quest, Owned())
                              .Set("typeName", quest->ResourceId.UniqueName)
                              .Set("typeNameHash", quest->ResourceId.Id)
                              .Set("mechanicType", ToString(quest->Goal.Type))
                              .Set("numAchieved", progress["achieved"].AsInt())
                              .Set("numAchievedSeen", progress["seen"].AsInt(-1))
                              .Set("numRequired", quest->Goal.Value)
                              .Set("isSkippable", CanSkip(*quest)));
        }
        JsonValue choice{JsonValue::List()};
        for (const Ptr<Quest>& quest : Listed("choice"))
            choice.Append(RewardOf(*quest, Owned()).Set("questTypeHash", quest->ResourceId.Id));
        return JsonValue().Set("quests", quests).Set("choice", choice);
    }

    void SetSeen(const JsonValue::List& ids) {
        for (const JsonValue& id : ids) {
            if (Find(id.AsInt())) {
                JsonValue& progress = Progress(id.AsInt());
                int64_t achieved = progress["achieved"].AsInt();
                progress.Set("seen", achieved);
            }
        }
    }

    // For another one, once a day.
    bool Skip(const JsonValue& id) {
        JsonValue::List daily = _log["daily"].Items();
        auto place = std::ranges::find(daily, id);
        Ptr<Quest> quest = Find(id.AsInt());
        if (place == daily.end() || !quest || !CanSkip(*quest))
            return false;
        *place = Roll(1).at(0);
        _log.Set("daily", daily).Set("skipped", Today());
        Progress(id.AsInt()) = JsonValue();
        return true;
    }

    bool Select(const JsonValue& id) {
        const JsonValue::List& offered = _log["choice"].Items();
        if (std::ranges::find(offered, id) == offered.end())
            return false;
        _log.Member("daily").Append(id);
        _log.Set("choice", JsonValue::List());
        return true;
    }

    bool IsComplete(const Quest& quest) const { return ProgressOf(quest)["achieved"].AsInt() >= quest.Goal.Value; }
    const JsonValue& ProgressOf(const Quest& quest) const {
        return _log["progress"][std::to_string(quest.ResourceId.Id)];
    }

    void AddProgress(const Quest& quest, int64_t value) {
        if (IsComplete(quest))
            return;
        int64_t achieved =
            std::min<int64_t>(Progress(quest.ResourceId.Id)["achieved"].AsInt() + value, quest.Goal.Value);
        Progress(quest.ResourceId.Id).Set("achieved", achieved);
        if (achieved == quest.Goal.Value)
            Complete(quest);
    }

    std::vector<Ptr<Quest>> Active() const {
        std::vector<Ptr<Quest>> active = Listed("daily");
        for (const Ptr<Quest>& quest : Content().Quests) {
            bool isForAll = quest->QuestType == QuestType::Title || quest->QuestType == QuestType::Story;
            bool isReached =
                quest->RequiredQuests.empty() || _log["done"].Has(quest->RequiredQuests) || IsCompleteBefore(*quest);
            if (quest->Production && isForAll && isReached && !_log["done"].Has(quest->ResourceId.UniqueName))
                active.push_back(quest);
        }
        return active;
    }

    // Goals that ask for a new deck compare its time with this one. The deck that the quest before has asked for is
    // new, too.
    int64_t BeginningOf(const Quest& quest) const {
        const Ptr<Quest> before = quest.Goal.WithNewDeck ? Before(quest) : nullptr;
        return ProgressOf(before ? *before : quest)["since"].AsInt();
    }

private:
    // None for one that requires no other.
    static Ptr<Quest> Before(const Quest& quest) {
        const auto& all = Content().Quests;
        const auto before = std::ranges::find(all, quest.RequiredQuests,
                                              [](const Ptr<Quest>& other) { return other->ResourceId.UniqueName; });
        return before == all.end() ? nullptr : *before;
    }
    bool IsCompleteBefore(const Quest& quest) const {
        const Ptr<Quest> before = Before(quest);
        return before && IsComplete(*before);
    }

    Possessions Owned() const { return {_backend, _ouid}; }
    bool HasDone(OnboardingProgressType step) const {
        return _backend.State("accounts")[_ouid]["onboardingProgressFlags"].AsInt() & BitOf(step);
    }

    void OfferNewDay() {
        // They would get in the way of the first lessons.
        if (!HasDone(OnboardingProgressType::HasUnlockedMenu) || _log["day"].AsText() == Today() ||
            std::ssize(_log["daily"].Items()) >= MostDailyQuests)
            return;
        _log.Set("day", Today());
        if (_log["daily"].Size() == 0)
            _log.Set("daily", Roll(1));
        _log.Set("choice", Roll(Choices));
    }

    JsonValue::List Roll(size_t count) const {
        JsonValue::List taken = _log["daily"].Items();
        const JsonValue::List& offered = _log["choice"].Items();
        taken.insert(taken.end(), offered.begin(), offered.end());
        const bool isNewcomer = !HasDone(OnboardingProgressType::IsDeckBuilderAdvancedTutorialComplete);
        return DailyQuests::Roll(count, taken, Owned(), isNewcomer);
    }

    // Without those that content has no more.
    std::vector<Ptr<Quest>> Listed(const char* list) const {
        std::vector<Ptr<Quest>> quests;
        for (const JsonValue& id : _log[list].Items()) {
            if (Ptr<Quest> quest = Find(id.AsInt()))
                quests.push_back(quest);
        }
        return quests;
    }

    bool CanSkip(const Quest& quest) const {
        return quest.RerollEligible && !quest.NonDismissable && !IsComplete(quest) &&
               _log["skipped"].AsText() != Today();
    }
    JsonValue& Progress(int64_t id) { return _log.Member("progress").Member(std::to_string(id)); }

    void NoteBeginnings() {
        for (const Ptr<Quest>& quest : Active()) {
            if (!ProgressOf(*quest).Has("since"))
                Progress(quest->ResourceId.Id).Set("since", DateTime::UtcNow().ToUnixSeconds());
        }
    }

    // Titles are presented on a scroll. All else has no container: the window of quests claims it.
    void Complete(const Quest& quest) {
        JsonValue reward = JsonValue().Set("bundleKey", quest.RewardBundle).Set("questId", quest.ResourceId.Id);
        if (quest.QuestType == QuestType::Title) {
            reward.Set("rewardContainerType", static_cast<int>(RewardContainerType::Scroll));
            Finish(quest);
        }
        PendingRewards::Add(_backend, _ouid, PendingRewards::Source::Quest, reward);
    }

    bool IsRewardPending(const Quest& quest) const {
        return std::ranges::any_of(_backend.State("accounts")[_ouid]["rewards"].Items(), [&](const JsonValue& reward) {
            return reward["rewardPasses"][0]["questId"].AsInt() == quest.ResourceId.Id;
        });
    }

    void Finish(const Quest& quest) {
        const JsonValue since = ProgressOf(quest)["since"];
        Progress(quest.ResourceId.Id) = JsonValue();
        if (quest.QuestType != QuestType::Daily) {
            _log.Member("done").Set(quest.ResourceId.UniqueName, true);
            Progress(quest.ResourceId.Id).Set("since", since);
        }
        JsonValue::List daily = _log["daily"].Items();
        std::erase(daily, JsonValue(quest.ResourceId.Id));
        _log.Set("daily", daily);
    }

    LocalBackend& _backend;
    const std::string _ouid;
    JsonValue _log;
};

const BackendPart quests([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Quests, "fetch", [&backend](const Action& action) {
        Journal journal(backend, action.Ouid);
        journal.Keep();
        return journal.Describe();
    });
    backend.ForPlayers(EndpointType::Quests, "setSeen", [&backend](const Action& action) {
        Journal journal(backend, action.Ouid);
        journal.SetSeen(action.Body["questTypeHashes"].Items());
        journal.Keep();
        return JsonValue();
    });
    auto addChange = [&backend](std::string_view name, bool (Journal::*change)(const JsonValue& id),
                                ResultCode failure) {
        backend.ForPlayers(EndpointType::Quests, name, [&backend, change, failure](const Action& action) {
            Journal journal(backend, action.Ouid);
            if (!(journal.*change)(action.Body["questTypeHash"]))
                return LocalBackend::Failure(failure);
            journal.Keep();
            return JsonValue();
        });
    };
    addChange("skip", &Journal::Skip, ResultCode::QuestFailedSkip);
    addChange("select", &Journal::Select, ResultCode::QuestFailedSelection);
});

}  // namespace

std::vector<QuestLog::Active> QuestLog::FindActive(LocalBackend& backend, const std::string& ouid) {
    Journal journal(backend, ouid);
    journal.Keep();
    std::vector<Active> active;
    for (const Ptr<Quest>& quest : journal.Active()) {
        if (!journal.IsComplete(*quest))
            active.push_back({quest->ResourceId.Id, journal.BeginningOf(*quest)});
    }
    return active;
}

template <class IsMeant>
static void AddWhere(LocalBackend& backend, const std::string& ouid, int64_t value, IsMeant isMeant) {
    Journal journal(backend, ouid);
    for (const Ptr<Quest>& quest : journal.Active()) {
        if (isMeant(*quest))
            journal.AddProgress(*quest, value);
    }
    journal.Keep();
    backend.Push(ouid, "quests_refresh", "{}");
}

void QuestLog::Add(LocalBackend& backend, const std::string& ouid, int32_t questId, int64_t value) {
    AddWhere(backend, ouid, value, [questId](const Quest& quest) { return quest.ResourceId.Id == questId; });
}

void QuestLog::Add(LocalBackend& backend, const std::string& ouid, QuestGoalType goal, int64_t value) {
    AddWhere(backend, ouid, value, [goal](const Quest& quest) { return quest.Goal.Type == goal; });
}

}  // namespace LocalServer
