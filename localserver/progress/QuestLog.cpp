#include "localserver/progress/QuestLog.h"

#include <algorithm>
#include <utility>

#include "base/DateTime.h"
#include "base/Lists.h"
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

Ptr<Quest> Find(int32_t id) {
    return FindById(Content().Quests, id);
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

// The quests of one account.
class Journal {
public:
    Journal(LocalBackend& backend, const std::string& ouid)
        : _backend(backend), _ouid(ouid), _log(backend.AccountOf(ouid).quests) {}

    // Pays what is done, and begins what is due. Each change ends with it.
    void GoOn() {
        DropUnknown();
        for (const Ptr<Quest>& quest : Active()) {
            if (IsComplete(*quest))
                SettleGoal(*quest);
        }
        // From midnight on, a quest can be exchanged again.
        if (_log.skipped != Today())
            _log.skipped.clear();
        OfferNewDay();
        NoteBeginnings();
        _backend.ChangeAccount(_ouid).quests = _log;
    }

    JsonValue Describe() const {
        JsonValue quests{JsonValue::List()};
        for (const Ptr<Quest>& quest : Active()) {
            const QuestProgress progress = ProgressOf(*quest);
            quests.Append(RewardOf(*quest, Owned())
                              .Set("typeName", quest->ResourceId.UniqueName)
                              .Set("typeNameHash", quest->ResourceId.Id)
                              .Set("mechanicType", ToString(quest->Goal.Type))
                              .Set("numAchieved", progress.achieved)
                              .Set("numAchievedSeen", progress.seen.value_or(-1))
                              .Set("numRequired", quest->Goal.Value)
                              .Set("isSkippable", CanSkip(*quest)));
        }
        JsonValue choice{JsonValue::List()};
        for (const Ptr<Quest>& quest : Listed(_log.choice))
            choice.Append(RewardOf(*quest, Owned()).Set("questTypeHash", quest->ResourceId.Id));
        return JsonValue().Set("quests", quests).Set("choice", choice);
    }

    void SetSeen(int32_t id) {
        if (Find(id))
            _log.progress[id].seen = _log.progress[id].achieved;
    }

    // Replaces a daily quest by another one, once a day.
    bool Skip(int32_t id) {
        const auto place = std::ranges::find(_log.daily, id);
        const Ptr<Quest> quest = Find(id);
        if (place == _log.daily.end() || !quest || !CanSkip(*quest))
            return false;
        *place = Roll(1).at(0);
        _log.skipped = Today();
        _log.progress.erase(id);
        return true;
    }

    bool Select(int32_t id) {
        if (std::ranges::count(_log.choice, id) == 0)
            return false;
        _log.daily.push_back(id);
        _log.choice.clear();
        return true;
    }

    // A quest that was paid stays complete, even if the content now asks for more.
    bool IsComplete(const Quest& quest) const {
        return ProgressOf(quest).achieved >= quest.Goal.Value || IsRewardPending(quest);
    }

    void AddProgress(const Quest& quest, int64_t value) {
        if (IsComplete(quest))
            return;
        int64_t& achieved = _log.progress[quest.ResourceId.Id].achieved;
        achieved = std::min<int64_t>(achieved + value, quest.Goal.Value);
        if (achieved == quest.Goal.Value)
            Complete(quest);
    }

    void Finish(const Quest& quest) {
        const int32_t id = quest.ResourceId.Id;
        std::erase(_log.daily, id);
        if (quest.QuestType == QuestType::Daily) {
            _log.progress.erase(id);
            return;
        }
        _log.done[quest.ResourceId.UniqueName] = true;
        _log.progress[id] = {.since = _log.progress[id].since};
    }

    std::vector<Ptr<Quest>> Active() const {
        std::vector<Ptr<Quest>> active = Listed(_log.daily);
        for (const Ptr<Quest>& quest : Content().Quests) {
            bool isForAll = quest->QuestType == QuestType::Title || quest->QuestType == QuestType::Story;
            bool isReached = quest->RequiredQuests.empty() || _log.done.contains(quest->RequiredQuests) ||
                             HasCompletedRequired(*quest);
            if (quest->Production && isForAll && isReached && !_log.done.contains(quest->ResourceId.UniqueName))
                active.push_back(quest);
        }
        return active;
    }

    // Goals that ask for a new deck compare its time with this one. The deck that the quest before has asked for is
    // new, too.
    int64_t BeginningOf(const Quest& quest) const {
        const Ptr<Quest> before = quest.Goal.WithNewDeck ? RequiredFor(quest) : nullptr;
        return ProgressOf(before ? *before : quest).since;
    }

private:
    QuestProgress ProgressOf(const Quest& quest) const { return Lists::ValueAt(_log.progress, quest.ResourceId.Id); }
    // The quest that has to be complete first; none for most.
    static Ptr<Quest> RequiredFor(const Quest& quest) {
        const auto& all = Content().Quests;
        const auto required = std::ranges::find(all, quest.RequiredQuests,
                                                [](const Ptr<Quest>& other) { return other->ResourceId.UniqueName; });
        return required == all.end() ? nullptr : *required;
    }
    bool HasCompletedRequired(const Quest& quest) const {
        const Ptr<Quest> required = RequiredFor(quest);
        return required && IsComplete(*required);
    }

    Possessions Owned() const { return {_backend, _ouid}; }
    bool HasDone(OnboardingProgressType step) const {
        return _backend.AccountOf(_ouid).onboardingProgressFlags & BitOf(step);
    }

    // Quests that the content no longer has would take the places of others.
    void DropUnknown() {
        auto isUnknown = [](int32_t id) { return !Find(id); };
        std::erase_if(_log.daily, isUnknown);
        if (std::erase_if(_log.choice, isUnknown) > 0)
            _log.choice = Roll(Choices);
    }

    // The goal may have become another one since the player was here last.
    void SettleGoal(const Quest& quest) {
        QuestProgress& progress = _log.progress[quest.ResourceId.Id];
        if (std::exchange(progress.achieved, quest.Goal.Value) != quest.Goal.Value)
            progress.seen.reset();
        if (!IsRewardPending(quest))
            Complete(quest);
    }

    void OfferNewDay() {
        // New daily quests would get in the way of the first lessons.
        if (!HasDone(OnboardingProgressType::HasUnlockedMenu) || _log.day == Today() ||
            std::ssize(_log.daily) >= MostDailyQuests)
            return;
        _log.day = Today();
        if (_log.daily.empty())
            _log.daily = Roll(1);
        _log.choice = Roll(Choices);
    }

    std::vector<int32_t> Roll(size_t count) const {
        std::vector<int32_t> taken = _log.daily;
        taken.insert(taken.end(), _log.choice.begin(), _log.choice.end());
        const bool isNewcomer = !HasDone(OnboardingProgressType::IsDeckBuilderAdvancedTutorialComplete);
        return DailyQuests::Roll(count, taken, Owned(), isNewcomer);
    }

    // The quests with these ids, without those that the content no longer has.
    static std::vector<Ptr<Quest>> Listed(const std::vector<int32_t>& ids) {
        std::vector<Ptr<Quest>> quests;
        for (int32_t id : ids) {
            if (Ptr<Quest> quest = Find(id))
                quests.push_back(quest);
        }
        return quests;
    }

    bool CanSkip(const Quest& quest) const {
        return quest.RerollEligible && !quest.NonDismissable && !IsComplete(quest) && _log.skipped != Today();
    }

    void NoteBeginnings() {
        for (const Ptr<Quest>& quest : Active()) {
            int64_t& since = _log.progress[quest->ResourceId.Id].since;
            if (since == 0)
                since = DateTime::UtcNow().ToUnixSeconds();
        }
    }

    // Titles are presented on a scroll. All else has no container: the window of quests claims it.
    void Complete(const Quest& quest) {
        using enum RewardContainerType;
        const bool isTitle = quest.QuestType == QuestType::Title;
        RewardPart reward = PendingRewards::Goods(quest.RewardBundle, isTitle ? Scroll : None);
        reward.questId = quest.ResourceId.Id;
        if (isTitle)
            Finish(quest);
        PendingRewards::Add(_backend, _ouid, PendingRewards::Source::Quest, {reward});
    }

    bool IsRewardPending(const Quest& quest) const {
        return std::ranges::any_of(_backend.AccountOf(_ouid).rewards, [&](const PendingReward& reward) {
            return Lists::Find(reward.rewardPasses, quest.ResourceId.Id, &RewardPart::questId);
        });
    }

    LocalBackend& _backend;
    const std::string _ouid;
    QuestRecord _log;
};

// For who is signed on, also when the backend was away at midnight. All others find the new day's quests when they
// come.
void BeginDay(LocalBackend& backend, std::string& lastDay) {
    const std::string today = Today();
    if (std::exchange(lastDay, today) == today)
        return;
    for (const auto& [ouid, account] : backend.State().accounts) {
        if (account.device.empty())
            continue;
        const QuestRecord before = account.quests;
        QuestLog::GoOn(backend, ouid);
        if (account.quests.day != before.day || account.quests.skipped != before.skipped)
            backend.Push(ouid, "quests_refresh", "{}");
    }
}

const BackendPart quests([](LocalBackend& backend) {
    backend.InEachStep([&backend, lastDay = std::string()]() mutable { BeginDay(backend, lastDay); });
    backend.ForPlayers(EndpointType::Quests, "fetch",
                       [&backend](const Action& action) { return Journal(backend, action.Ouid).Describe(); });
    backend.ForPlayers(EndpointType::Quests, "setSeen", [&backend](const Action& action) {
        Journal journal(backend, action.Ouid);
        for (const JsonValue& id : action.Body["questTypeHashes"].Items())
            journal.SetSeen(static_cast<int32_t>(id.AsInt()));
        journal.GoOn();
        return JsonValue();
    });
    auto addChange = [&backend](std::string_view name, bool (Journal::*change)(int32_t id), ResultCode failure) {
        backend.ForPlayers(EndpointType::Quests, name, [&backend, change, failure](const Action& action) {
            Journal journal(backend, action.Ouid);
            if (!(journal.*change)(static_cast<int32_t>(action.Body["questTypeHash"].AsInt())))
                return LocalBackend::Failure(failure);
            journal.GoOn();
            return JsonValue();
        });
    };
    addChange("skip", &Journal::Skip, ResultCode::QuestFailedSkip);
    addChange("select", &Journal::Select, ResultCode::QuestFailedSelection);
});

}  // namespace

void QuestLog::GoOn(LocalBackend& backend, const std::string& ouid) {
    Journal(backend, ouid).GoOn();
}

void QuestLog::FinishPaid(LocalBackend& backend, const std::string& ouid, std::span<const RewardPart> claimed) {
    Journal journal(backend, ouid);
    for (const RewardPart& part : claimed) {
        if (Ptr<Quest> quest = Find(part.questId))
            journal.Finish(*quest);
    }
    journal.GoOn();
}

std::vector<QuestLog::Active> QuestLog::FindActive(LocalBackend& backend, const std::string& ouid) {
    const Journal journal(backend, ouid);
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
    journal.GoOn();
    backend.Push(ouid, "quests_refresh", "{}");
}

void QuestLog::Add(LocalBackend& backend, const std::string& ouid, int32_t questId, int64_t value) {
    AddWhere(backend, ouid, value, [questId](const Quest& quest) { return quest.ResourceId.Id == questId; });
}

void QuestLog::Add(LocalBackend& backend, const std::string& ouid, QuestGoalType goal, int64_t value) {
    AddWhere(backend, ouid, value, [goal](const Quest& quest) { return quest.Goal.Type == goal; });
}

}  // namespace LocalServer
