#pragma once

#include "config/modes/Campaign.h"
#include "engine/Component.h"
#include "engine/ui/Toggle.h"

// A chapter in the row of a linear story.
class ChapterSelectIcon : public Component {
    DESCRIBED(ChapterSelectIcon, Component)

public:
    // Both tell the id of the chapter.
    Event<int32_t> OnSelected;
    Event<int32_t> OnTreasureClicked;
    Event<const Ref<Selectable>&> OnGamepadNavigationSelected;

    struct Look {
        bool IsLocked = false;
        bool IsSelected = false;
        bool IsCompleted = false;
        // This icon stands for the treasure of a chapter, not for the chapter itself.
        bool IsDummyTreasureIcon = false;
    };
    void UpdateUI(const Chapter& chapter, const Look& look, const std::string& tooltipKey);
    void Deselect() { _chapterToggle->SetOn(false); }

    int32_t ChapterId() const { return _chapterId; }
    Ref<Selectable> GetSelectable() const;
    bool IsUnlockedUiVisible() const { return _toggleContainer->Object().IsActive(); }
    float GetAnimationSec() const { return AnimateSelectedDelaySec + AnimateSelectedDurationSec; }

private:
    void Created() override;

    void ListenForFocus(SceneObject& control);
    void ShowKind(const Chapter& chapter, const Look& look);
    void LoadPicture(const std::string& path);
    void HandleOnToggleValueChanged(bool isOn);
    void UpdateSelectedState(bool selected, bool isImmediate);

    float AnimateSelectedDelaySec = 0.1f;
    float AnimateSelectedDurationSec = 0.05f;
    // How much smaller an icon is while it is not selected.
    float SelectedSizeDelta = 20;
    Ref<SceneObject> _lockedImage;
    Ref<Button> _treasureButton;
    Ref<SceneObject> _completedImage;
    Ref<Rectangle> _toggleContainer;
    Ref<Toggle> _chapterToggle;
    Ref<Image> _chapterImage;
    Ref<Image> _bossImage;
    Ref<SceneObject> _bossContainer;
    Ref<Animator> _roadLamps;

    int32_t _chapterId = 0;
    RoutineHandle _loadImageRoutine;
};
