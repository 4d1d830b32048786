#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "social/LatestPicture.h"

class QuestEntryCompletionWidget;

// Amounts that the quest service reports. All are 0 for a quest that pays a card back.
struct QuestReward {
    // Of a quest that the player has, or of one on offer.
    static QuestReward Of(const auto& quest) {
        return {quest.numGold, quest.numGems, quest.numCardPacks, quest.cardPackType};
    }

    int32_t numGold = 0;
    int32_t numGems = 0;
    int32_t numCardPacks = 0;
    std::string cardPackType;
};

// Shows what a quest pays, which is one kind of thing.
class QuestRewardDisplay : public Component {
    DESCRIBED(QuestRewardDisplay, Component)

public:
    void Show(const QuestReward& reward, int32_t questTypeHash);
    // Counts the reward over to the player. Claim it before, because what the player owns must include it by then.
    void PlayCompletion();

private:
    struct Payment {
        Ref<Image> Icon;
        // May be missing.
        Ref<QuestEntryCompletionWidget> Counter;
        int32_t Count = 0;
        // What the player owns of it once the reward is claimed.
        int32_t Owned = 0;
        // The icon's picture, where it depends on the quest.
        std::string Picture = {};
    };

    void Reset();
    Payment FindPayment(const QuestReward& reward, int32_t questTypeHash) const;

    Ref<Label> _rewardLevelText;
    Ref<Image> _rewardGoldImage;
    Ref<Image> _rewardGemImage;
    Ref<Image> _rewardPackImage;
    Ref<Image> _rewardCardBackImage;
    // Each may be missing.
    Ref<QuestEntryCompletionWidget> _goldCompletionWidget;
    Ref<QuestEntryCompletionWidget> _gemsCompletionWidget;
    Ref<QuestEntryCompletionWidget> _packsCompletionWidget;
    Ref<QuestEntryCompletionWidget> _cardBackCompletionWidget;
    // Shown when all is counted.
    std::vector<Ref<SceneObject>> _sharedCompletionElements;

    Payment _payment;
    LatestPicture _rewardIcon;
    LatestPicture _flyInIcon;
};
