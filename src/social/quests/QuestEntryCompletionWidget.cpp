/*
 * Counts a reward down in the caller's label while the player's total counts up by the same
 * amount, with particles meanwhile. ResetUi stops a running count and restores the widget's own
 * parts, so it belongs before the next PlayAnimation.
 */
#include "social/quests/QuestEntryCompletionWidget.h"

#include "engine/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/animation/AnimationUtils.h"

DESCRIBE(QuestEntryCompletionWidget, CountParticles, TotalCountParticles, TotalCountUi, TotalCountUiLbl, RewardImage,
         FlyInRewardImage, ANIM_TIME_SECS);

void QuestEntryCompletionWidget::ResetUi() {
    StopAllRoutines();
    ShowParticles(false);
    TotalCountUi->SetActive(false);
    // Undoes the fade at the end of the animation, without playing one.
    AnimationUtils::PlayFadeInAnimation(RewardImage->Object(), {.Immediate = true});
}

void QuestEntryCompletionWidget::PlayAnimation(const Ref<Label>& countLbl, int32_t count, int32_t totalCount,
                                               const std::vector<Ref<SceneObject>>& completionElements) {
    StartRoutine(PlayCompletionAnimation(countLbl, count, totalCount, completionElements));
}

// The label and the elements are taken by value, as the routine outlives the call that starts it.
Routine QuestEntryCompletionWidget::PlayCompletionAnimation(Ref<Label> countLbl, int32_t count, int32_t totalCount,
                                                            std::vector<Ref<SceneObject>> completionElements) {
    ShowParticles(true);
    TotalCountUi->SetActive(true);
    // Without a label for the total the count stays as it is, but the animation takes just as
    // long.
    if (!TotalCountUiLbl) {
        co_await WaitSeconds(ANIM_TIME_SECS);
    } else {
        auto show = [countLbl, totalLbl = TotalCountUiLbl, count, totalCount](float moved, float) {
            // Whole units move over. With 5 of a total of 20, the labels go from 5 and 15 to 0 and
            // 20, and always add up to 20.
            const int32_t left = count - static_cast<int32_t>(moved);
            countLbl->SetText(std::to_string(left));
            totalLbl->SetText(std::to_string(totalCount - left));
        };
        show(0, 0);
        co_await AnimationUtils::TweenValue(0, static_cast<float>(count), ANIM_TIME_SECS, {.easeInOut = false}, show);
    }
    for (const Ref<SceneObject>& element : completionElements)
        AnimationUtils::PlayStandardInAnimation(*element);
    AnimationUtils::PlayFadeOutAnimation(RewardImage->Object());
    ShowParticles(false);
    // ResetUi does not show this label again.
    countLbl->Object().SetActive(false);
}

void QuestEntryCompletionWidget::ShowParticles(bool areShown) {
    CountParticles->SetActive(areShown);
    TotalCountParticles->SetActive(areShown);
}
