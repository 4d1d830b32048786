#pragma once

#include <optional>
#include <vector>

#include "config/modes/Campaign.h"
#include "engine/Component.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiEvents.h"
#include "services/features/progress/CampaignProgress.h"
#include "ui/loading/LoadingScreenRequest.h"

class BreadCrumbWidget;
class LocalizeScrivenTelvo;
class StoryCaption;

// One story to choose: a book, which a strap holds shut until the player owns it.
class StoryPickerElement : public Component, public PointerEnterHandler, public PointerExitHandler {
    DESCRIBED(StoryPickerElement, Component)

public:
    // `isNext` marks the story that the player is about to go on with.
    void Show(const Campaign& campaign, bool isNext);
    Routine Arrive(float delay);
    void Open();
    void SetCoverColour(const Colour& colour) { _cover->SetColour(colour); }
    int32_t CampaignId() const { return _campaignId; }
    const Ref<Button>& GetSelectable() const { return _btn; }

    void OnPointerEnter(PointerEvent&) override { _book->SetTrigger("PointAt"); }
    void OnPointerExit(PointerEvent&) override { _book->SetTrigger("LeaveAlone"); }

private:
    Ref<Button> _btn;
    Ref<LocalizeScrivenTelvo> _titleText;
    Ref<LocalizeScrivenTelvo> _descriptionText;
    Ref<LocalizeScrivenTelvo> _bottomText;
    Ref<Image> _storyImage;
    Ref<BreadCrumbWidget> _breadCrumbWidget;
    Ref<Animator> _book;
    Ref<Image> _cover;
    Ref<Animator> _strap;
    Ref<SceneObject> _light;
    Ref<SceneObject> _completedImage;
    Ref<StoryCaption> _action;

    int32_t _campaignId = 0;
};

// The choice of a story, also of those that the player does not own. It first lets the backend catch up with what the
// player has earned.
class StoryPickerWin : public Component {
    DESCRIBED(StoryPickerWin, Component)

public:
    NESTED_ENUM(DisplayMode, int32_t, ShowAll, ShowAllButPuzzles, ShowPuzzlesOnly);

    Event<int32_t> OnStoryPicked;
    // Both are raised, in this order, when there is nothing to show: the host closes the window.
    Event<> OnExit;
    Event<> OnStoryCancel;

    // Only tells which stories must be up to date; the list shows the same in each mode.
    void SetDisplayMode(DisplayMode displayMode) { _displayMode = displayMode; }

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    bool AreAllCampaignProgressUpToDate(bool shouldTriggerCheckProgress) const;
    void HandleOnCampaignsRefresh();
    Routine WaitForCampaignProgressRefresh();
    Routine ExitWhenShown();
    void HandleOnExitClick();
    void ShowStoryPickerElements();
    StoryPickerElement& ElementAt(size_t index);
    static int32_t FindNextCampaign(const std::vector<Ptr<Campaign>>& campaigns);
    void UpdateNavigation();
    Routine ShowOnboardingHint(Ref<SceneObject> panel);
    void HandleOnStoryPicked(const Ref<StoryPickerElement>& element);

    // Holds one panel as the template of all others.
    Ref<Grid> _storyPanelsContainer;
    // The colours of the books, in turn.
    std::vector<Colour> _coverColours;

    std::vector<Ref<StoryPickerElement>> _storyPickerElementList;
    DisplayMode _displayMode = DisplayMode::ShowAll;
    RoutineHandle _checkProgressRefreshCoroutine;
    std::optional<LoadingScreenRequest> _loadingScreen;
    Ref<StoryPickerElement> _lastPickedStoryElement;
};
