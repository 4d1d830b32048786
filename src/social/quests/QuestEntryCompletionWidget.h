#pragma once

#include <vector>

#include "engine/Component.h"

// Counts the reward of a completed quest over into what the player owns.
class QuestEntryCompletionWidget : public Component {
    DESCRIBED(QuestEntryCompletionWidget, Component)

public:
    Ref<Image> FlyInRewardImage;

    void ResetUi();
    // `totalCount` includes the reward.
    void PlayAnimation(const Ref<Label>& countLbl, int32_t count, int32_t totalCount,
                       const std::vector<Ref<SceneObject>>& completionElements);

private:
    Routine PlayCompletionAnimation(Ref<Label> countLbl, int32_t count, int32_t totalCount,
                                    std::vector<Ref<SceneObject>> completionElements);
    void ShowParticles(bool areShown);

    Ref<SceneObject> CountParticles;
    Ref<SceneObject> TotalCountParticles;
    Ref<SceneObject> TotalCountUi;
    Ref<Label> TotalCountUiLbl;
    Ref<Image> RewardImage;
    float ANIM_TIME_SECS = 2;
};
