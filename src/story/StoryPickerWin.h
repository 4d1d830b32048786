#pragma once

#include <optional>
#include <vector>

#include "config/modes/Campaign.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "services/features/progress/CampaignProgress.h"
#include "ui/loading/LoadingScreenRequest.h"

class BreadCrumbWidget;
class Button;
class Grid;
class Image;
class LocalizeScrivenTelvo;

// One story to choose.
class StoryPickerElement : public Component {
    DESCRIBED(StoryPickerElement, Component)

public:
    void Show(const Campaign& campaign);
    int32_t CampaignId() const { return _campaignId; }
    const Ref<Button>& GetSelectable() const { return _btn; }

private:
    Ref<Button> _btn;
    Ref<LocalizeScrivenTelvo> _titleText;
    Ref<LocalizeScrivenTelvo> _descriptionText;
    Ref<LocalizeScrivenTelvo> _bottomText;
    Ref<Image> _storyImage;
    Ref<BreadCrumbWidget> _breadCrumbWidget;

    int32_t _campaignId = 0;
};

// The choice of a story, also of those that the player does not own. It first lets the backend catch up with what the
// player has earned.
class StoryPickerWin : public Component {
    DESCRIBED(StoryPickerWin, Component)

public:
    NESTED_ENUM(DisplayMode, int32_t, ShowAll, ShowAllButPuzzles, ShowPuzzlesOnly);

    Event<int32_t> OnStoryPicked;
    // There is nothing to show; the host closes it.
    Event<> OnExit;

    // Which stories must be up to date. It does not change the list.
    void SetDisplayMode(DisplayMode displayMode) { _displayMode = displayMode; }

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    bool AreAllCampaignProgressUpToDate(bool shouldTriggerCheckProgress) const;
    void HandleOnCampaignsRefresh();
    Routine WaitForCampaignProgressRefresh();
    Routine ExitWhenShown();
    void ShowStoryPickerElements();
    StoryPickerElement& ElementAt(size_t index);
    void UpdateNavigation(size_t count);
    Routine ShowOnboardingHint(Ref<SceneObject> panel);
    void HandleOnStoryPicked(const Ref<StoryPickerElement>& element);

    // Holds one panel, which is copied.
    Ref<Grid> _storyPanelsContainer;

    std::vector<Ref<StoryPickerElement>> _storyPickerElementList;
    DisplayMode _displayMode = DisplayMode::ShowAll;
    RoutineHandle _checkProgressRefreshCoroutine;
    std::optional<LoadingScreenRequest> _loadingScreen;
    Ref<StoryPickerElement> _lastPickedStoryElement;
};
