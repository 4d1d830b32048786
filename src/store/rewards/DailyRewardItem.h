#pragma once

#include "engine/Component.h"
#include "engine/ui/UiEvents.h"
#include "services/features/progress/DailyRewardDescription.h"

class TooltipTrigger;

// One day of the calendar.
class DailyRewardItem : public Component, public SelectHandler, public SubmitHandler {
    DESCRIBED(DailyRewardItem, Component)

public:
    Event<> OnGamepadSubmit;

    // `day` counts from 1.
    void SetData(const DailyRewardDescription& reward, int day, bool isClaimable);
    // Until the shutters of today's window are open, and until the mark of a claim has come down.
    static constexpr float SecondsToOpen = 0.4f, SecondsToStamp = 0.35f;
    void PlayOpening();
    void PlayClaimAnim();

    Toggle& ItemToggle() const { return *_toggle; }
    // Tells of the day's toggle as if it had changed.
    void TriggerSelected();
    const DailyRewardDescription& Reward() const { return _reward; }
    // The reward can be claimed today, or was.
    bool IsTodaysReward() const { return _isTodaysReward; }
    // When the player gets it.
    std::string StatusText() const;
    // Empty for a day that is yet to come, whose text has a number.
    std::string StatusKey() const;
    static std::string GetRewardLocalizedPreviewText(const DailyRewardDescription& reward);

    void OnSelect(UiEvent&) override;
    void OnSubmit(UiEvent&) override;

private:
    // How the mark comes down.
    struct Stamp {
        float Delay;
        float FromScale;
        float SecondsDown;
        float SecondsBack;
    };

    void Enabled() override;
    void PlayStamp(const Stamp& stamp);
    Routine SoundStamp(float secondsDown);

    Ref<Toggle> _toggle;
    // Holds a closed window for each kind of gift that still waits, named after its visibility.
    Ref<SceneObject> _windows;
    Ref<Image> _rewardIcon;
    Ref<Label> _rewardQtyText;
    Ref<Label> _dayText;
    Ref<SceneObject> _activeIndicator;
    Ref<SceneObject> _signOfToday;
    Ref<SceneObject> _signsOfOthers;
    Ref<Image> _claimedIndicator;
    Ref<Image> _claimedMark;
    Ref<SceneObject> _snowSplash;
    Ref<TooltipTrigger> _tooltipTrigger;

    DailyRewardDescription _reward;
    bool _isTodaysReward = false;
    int _loginCountToClaim = 0;
};
