#pragma once

#include "engine/Component.h"

class LocalizeScrivenTelvo;
struct ProfileStruct;

// A player's level, and the way to the next.
class ProfileProgressWidget : public Component {
    DESCRIBED(ProfileProgressWidget, Component)

public:
    // The player's own, once the profile is there.
    void UpdateUi();
    void Show(const ProfileStruct& profile);

private:
    Ref<Label> _currentLevelText;
    Ref<Label> _xpProgressText;
    Ref<Image> _xpProgressBar;
    // The next three are there together, or not at all.
    Ref<SceneObject> _currentLevelContainer;
    Ref<Label> _nextLevelValueText;
    Ref<LocalizeScrivenTelvo> _nextLevelLabelText;
};
