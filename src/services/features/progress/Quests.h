#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "services/core/BaseServicesFetch.h"
#include "services/core/PubSub.h"
#include "services/core/ServiceAction.h"

// A quest that the player is on.
struct QuestDescription : Record {
    DESCRIBED(QuestDescription, Record)

    std::string typeName;
    // Names the quest in all actions.
    int32_t typeNameHash = 0;
    std::string questType;
    std::string mechanicType;
    int32_t numAchieved = 0;
    // What the player was shown last; -1: nothing yet.
    int32_t numAchievedSeen = 0;
    int32_t numRequired = 0;
    bool isSkippable = false;
    int32_t numGold = 0;
    int32_t numGems = 0;
    int32_t numCardPacks = 0;
    std::string cardPackType;
    // The title that it grants.
    std::string titleKey;
};

// A quest that the player may choose.
struct QuestChoiceStruct {
    DESCRIBED(QuestChoiceStruct)

    std::string questType;
    int32_t questTypeHash = 0;
    int32_t numGold = 0;
    int32_t numGems = 0;
    int32_t numCardPacks = 0;
    std::string cardPackType;
};

struct QuestFetchResponse : HTTPUtils::BaseResult {
    DESCRIBED(QuestFetchResponse, HTTPUtils::BaseResult)

    std::vector<Ptr<QuestDescription>> quests;
    std::vector<QuestChoiceStruct> choice;
};

// The player's quests. "quests_refreshed" tells of each new list.
class Quests : public BaseServicesFetch<QuestFetchResponse> {
    DESCRIBED(Quests, PolledService)

public:
    const std::vector<Ptr<QuestDescription>>& QuestDescriptions() const { return _document.quests; }
    const std::vector<QuestChoiceStruct>& QuestChoices() const { return _document.choice; }
    // The first quest that grants each title.
    const std::map<std::string, Ptr<QuestDescription>>& TitleToQuestLookup() const { return _titleToQuestLookup; }

    using Answered = std::function<void(const HTTPUtils::BaseResult& answer)>;
    // The player was shown the newest progress.
    void SetSeen(const std::vector<int32_t>& questTypeHashes, Answered callback);

    // --- Changes: one at a time, another one fails with ClientError ---

    void SkipQuest(int32_t questTypeHash, Answered callback);
    void SelectQuest(int32_t questTypeHash, Answered callback);

    void Init() override;
    void Abort() override;

private:
    std::string GetUrlPath() const override { return "fetch"; }
    void OnDocument() override;
    void ChangeQuest(const std::string& path, int32_t questTypeHash, Answered callback);

    std::map<std::string, Ptr<QuestDescription>> _titleToQuestLookup;
    ServiceAction _changeRequest;
    ServiceAction _seenRequest;
    // The quest that is being chosen or skipped. A list that comes meanwhile may still offer it.
    int32_t _changedQuest = 0;
};
