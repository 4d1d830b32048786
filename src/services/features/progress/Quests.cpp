/*
 * Keeps the player's quests and the choice of new ones, and sends what the player does with them.
 * Each fetched list passes through OnDocument, which rebuilds the lookup by title and then tells
 * listeners. SkipQuest and SelectQuest share ChangeQuest and its single request, while SetSeen has
 * a request of its own.
 */
#include "services/features/progress/Quests.h"

#include <algorithm>

#include "services/core/ServicePlace.h"

static const ServicePlaceOf<Quests> questsPlace(ServiceEnum::Quests, &ServicesManager::Quests);

using BaseResult = HTTPUtils::BaseResult;

namespace {

struct SetQuestsSeenRequest {
    DESCRIBED(SetQuestsSeenRequest)

    std::vector<int32_t> questTypeHashes;
};

// The body of the calls that skip and select a quest.
struct QuestRequest {
    DESCRIBED(QuestRequest)

    int32_t questTypeHash = 0;
};

DESCRIBE(SetQuestsSeenRequest, questTypeHashes);
DESCRIBE(QuestRequest, questTypeHash);

}  // namespace

DESCRIBE(QuestDescription, typeName, typeNameHash, questType, mechanicType, numAchieved, numAchievedSeen, numRequired,
         isSkippable, numGold, numGems, numCardPacks, cardPackType, titleKey);
DESCRIBE(QuestChoiceStruct, questType, questTypeHash, numGold, numGems, numCardPacks, cardPackType);
DESCRIBE(QuestFetchResponse, quests, choice);
DESCRIBE(Quests) {}

// --- The list ---

void Quests::Init() {
    // The content of the push is ignored; it is only a cue to fetch.
    PubSub::AddPushHandler("quests_refresh", this, [this](auto&&...) { Refresh(); });
}

void Quests::OnDocument() {
    // Say 12 is being selected and a list arrives that offers 11, 12 and 13. It was made before
    // the change, so the whole choice is dropped, or the player could choose again. A list without
    // 12 keeps its choice.
    if (_changeRequest.IsInFlight() &&
        std::ranges::count(_document.choice, _changedQuest, &QuestChoiceStruct::questTypeHash) > 0)
        _document.choice.clear();
    _titleToQuestLookup.clear();
    for (const Ptr<QuestDescription>& quest : _document.quests) {
        // Quests without a title are left out. try_emplace keeps the first quest of a title, and a
        // later one is only logged.
        if (!quest->titleKey.empty() && !_titleToQuestLookup.try_emplace(quest->titleKey, quest).second)
            Log::Info("Additional quest for titleKey: " + quest->titleKey);
    }
    // Sent last, so that listeners find the choice and the lookup in step with the new list.
    PubSub::CreatePushNotification("quests_refreshed");
}

void Quests::Abort() {
    PolledService::Abort();
    _changeRequest.Abort();
    _seenRequest.Abort();
    _titleToQuestLookup.clear();
}

// --- Actions ---

void Quests::SetSeen(const std::vector<int32_t>& questTypeHashes, Answered callback) {
    // Unlike Profile::SetSeen, a repeated call is told that it failed.
    if (_seenRequest.IsInFlight())
        return callback(HTTPUtils::Failed(ResultCode::ClientError));
    _seenRequest.Post(*this, "setSeen", SetQuestsSeenRequest{questTypeHashes}, [=, this](const BaseResult& answer) {
        NoteChange();
        for (const Ptr<QuestDescription>& quest : _document.quests) {
            // Only the quests that were named, and only after success: with numAchieved 3 and
            // numAchievedSeen 1, a failure leaves the 1, so the progress still counts as unseen.
            if (answer.resultCode == ResultCode::Ok &&
                std::ranges::find(questTypeHashes, quest->typeNameHash) != questTypeHashes.end())
                quest->numAchievedSeen = quest->numAchieved;
        }
        callback(answer);
    });
}

void Quests::SkipQuest(int32_t questTypeHash, Answered callback) {
    ChangeQuest("skip", questTypeHash, std::move(callback));
}

void Quests::SelectQuest(int32_t questTypeHash, Answered callback) {
    ChangeQuest("select", questTypeHash, std::move(callback));
}

void Quests::ChangeQuest(const std::string& path, int32_t questTypeHash, Answered callback) {
    if (_changeRequest.IsInFlight())
        return callback(HTTPUtils::Failed(ResultCode::ClientError));
    // Set before the request, because OnDocument reads it while that is in flight, and after the
    // check above, so that a refused call does not overwrite the quest of the running one.
    _changedQuest = questTypeHash;
    _changeRequest.Post(*this, path, QuestRequest{questTypeHash}, [=, this](const BaseResult& answer) {
        NoteChange();
        // A new list of packages also fetches the quests anew.
        if (answer.resultCode == ResultCode::Ok)
            ServicesManager::Instance()->RefreshService(ServiceEnum::Packages);
        else
            ServiceAction::ReportFailure(*this);
        callback(answer);
    });
}
