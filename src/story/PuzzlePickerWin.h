#pragma once

#include <vector>

#include "config/modes/Campaign.h"
#include "engine/Component.h"
#include "services/features/progress/CampaignProgress.h"

class LocalizeScrivenTelvo;
class StoryCaption;

// One set of puzzles, and how many of them are solved.
class PuzzlePickerElement : public Component {
    DESCRIBED(PuzzlePickerElement, Component)

public:
    // Tells the id of the act.
    Event<int32_t> OnPuzzlePicked;

    // Without a record, the act is offered for sale.
    void Show(const Act& actContent, const IUserActData* userActData);

private:
    void Created() override;

    Ref<Button> _button;
    Ref<LocalizeScrivenTelvo> _titleText;
    Ref<LocalizeScrivenTelvo> _descriptionText;
    Ref<LocalizeScrivenTelvo> _bottomText;
    Ref<Image> _actImage;
    Ref<StoryCaption> _action;

    int32_t _actId = 0;
};

// The choice of a set of puzzles: each is an act of their campaign.
class PuzzlePickerWin : public Component {
    DESCRIBED(PuzzlePickerWin, Component)

public:
    // Tells the ids of the campaign and of the act.
    Event<int32_t, int32_t> OnPuzzlePicked;
    // Raised when there is nothing to show: the host closes the window.
    Event<> OnPuzzleCancel;

    void Show(const Ptr<IUserCampaignData>& userCampaignData);
    void Hide();

private:
    PuzzlePickerElement& ElementAt(size_t index);
    void HandleOnPuzzlePicked(int32_t puzzleActId);

    // Holds one panel as the template of all others.
    Ref<SceneObject> _puzzlePanelsContainer;

    std::vector<Ref<PuzzlePickerElement>> _puzzlePickerElements;
    int32_t _campaignId = 0;
};
