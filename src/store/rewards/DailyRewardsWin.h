#pragma once

#include <functional>

#include "services/features/progress/DailyRewards.h"
#include "ui/windows/EscapableWindow.h"

class DailyRewardItem;
class DeckCard;
class LocalizeScrivenTelvo;
class QuorrinWindow;

// The calendar of daily rewards, with a preview of the chosen day. The template `DailyRewardsWin` greets the player;
// `DailyRewardsCalendar` is the same without a button, as a part of other windows.
class DailyRewardsWin : public EscapableWindow {
    DESCRIBED(DailyRewardsWin, EscapableWindow)

public:
    // Called when the player dismisses the window.
    std::function<void()> OnRewardClaimed;

    // Shows the schedule as it is now.
    void UpdateUi();
    // To be called when the window opens: takes today's reward at once. The button stamps it and closes the window, and
    // takes the reward only if this call has failed.
    void ClaimReward();

    // The greeting stays until its button is pressed.
    bool HandleEscape() override { return static_cast<bool>(_claimButton); }

private:
    void Created() override;
    void Enabled() override;

    // Shows the schedule that is known, and again when a newer one has arrived.
    Routine ShowSchedule();
    void ShowMonth();
    Ref<DailyRewardItem> AddDay(const DailyRewardDescription& reward, int day, bool isClaimable);
    void ShowPreview(const DailyRewardItem& item);
    void OpenTodaysWindow();
    bool ShowTodaysCard(const DailyRewardItem& item);
    Routine AcceptAtOnce();
    Routine StampAndClose();
    void HandOver();

    Ref<QuorrinWindow> _quorrinWindow;
    Ref<CanvasGroup> _mainWindowCanvasGroup;
    Ref<DailyRewardItem> _rewardItemTemplate;
    Ref<LocalizeScrivenTelvo> _titleText;
    // Snow, from December to February.
    Ref<SceneObject> _snow;
    Ref<Button> _claimButton;
    Ref<Grid> _rewardItemsContainer;
    // The preview's image and card.
    Ref<SceneObject> _gift;
    Ref<SceneObject> _takenFx;
    Ref<Image> _rewardPreviewImage;
    Ref<DeckCard> _rewardPreviewCard;
    Ref<Label> _rewardPreviewText;
    Ref<LocalizeScrivenTelvo> _claimStatusText;

    RoutineHandle _previewLoad;
    Ref<DailyRewardItem> _todaysReward;
    bool _hasClaimedTodaysReward = false;
    // The card that today's claim gave; 0 = none.
    int32_t _todaysSingleCardId = 0;
    bool _isTodaysSingleCardPremium = false;
};
