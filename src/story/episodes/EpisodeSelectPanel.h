#pragma once

#include <functional>
#include <vector>

#include "engine/Component.h"
#include "services/features/progress/StoryPlace.h"

class LocalizeScrivenTelvo;
class TabGroup;

// The tab of one difficulty.
class CampaignDifficultyButton : public Component {
    DESCRIBED(CampaignDifficultyButton, Component)

public:
    void UpdateUI(bool isLocked);
    const Ref<Toggle>& GetToggle() const { return _toggle; }

private:
    Ref<SceneObject> _lockIcon;
    Ref<Toggle> _toggle;
    Ref<Label> _text;
    Colour _textColorUnlocked;
    Colour _textColorLocked;
};

// A chapter, and how much of it the player has done.
class EpisodeSelectButton : public Component {
    DESCRIBED(EpisodeSelectButton, Component)

public:
    // A locked chapter raises nothing.
    Event<const StoryPlace&> OnPressed;

    void SetData(const StoryPlace& place);
    // For a slot without a chapter. It counts as locked.
    void Hide();
    const Ref<Button>& GetButton() const { return _button; }
    bool IsLocked() const { return _isLocked; }

private:
    void Created() override;

    Ref<LocalizeScrivenTelvo> _episodeTitle;
    Ref<Image> _episodeIcon;
    Ref<SceneObject> _eventProgressContainer;
    Ref<Label> _eventProgressText;
    Ref<SceneObject> _eventMasterCompleteContainer;
    Ref<SceneObject> _lockOverlay;
    Ref<Button> _button;
    Ref<SceneObject> _incompleteFx;

    StoryPlace _place;
    bool _isLocked = true;
    RoutineHandle _iconLoad;
};

// An act with its chapters; one that the player does not own is covered by the way to the store.
class EpisodeSelectMapElement : public Component {
    DESCRIBED(EpisodeSelectMapElement, Component)

public:
    Event<const StoryPlace&> OnMapEpisodeSelected;
    Event<> OnStorePressed;

    void SetData(const StoryPlace& act);
    // None when there is nothing to play.
    Ref<Button> GetHighestUnlockedEpisodeButton() const;
    // The button of that chapter, or the way to the store while that covers the act. None when the act has no such
    // chapter.
    Ref<Button> GetButtonAtIndex(ptrdiff_t episodeIndex) const;

private:
    void Created() override;

    Ref<LocalizeScrivenTelvo> _mapNameText;
    Ref<LocalizeScrivenTelvo> _descriptionText;
    std::vector<Ref<EpisodeSelectButton>> _episodeButtons;
    Ref<SceneObject> _purchaseOverlay;
    Ref<Button> _purchaseButton;
};

// The acts of a story at one of its two difficulties.
class EpisodeSelectPanel : public Component {
    DESCRIBED(EpisodeSelectPanel, Component)

public:
    Event<const StoryPlace&> OnMapEpisodeSelected;
    Event<> OnStorePressed;

    void Show(int32_t campaignId, bool isMastery, std::function<void()> onComplete);
    void Hide(bool instant);

private:
    void Created() override;

    void HandleOnDifficultyTabSelected(int tabIndex);
    void UpdateUi();
    void UpdateActs(const Campaign& campaign);

    Ref<LocalizeScrivenTelvo> _campaignTitle;
    Ref<TabGroup> _difficultyTabGroup;
    Ref<CampaignDifficultyButton> _normalDifficultyButton;
    Ref<CampaignDifficultyButton> _masterDifficultyButton;
    std::vector<Ref<EpisodeSelectMapElement>> _mapElements;

    int32_t _campaignId = 0;
    bool _isMasterySelected = false;
};
