#pragma once

#include "engine/Component.h"

// What is counted of the player's matches, in two columns.
class ProfileExtraGeneralStats : public Component {
    DESCRIBED(ProfileExtraGeneralStats, Component)

private:
    void Enabled() override;
    Routine Fill();

    // Each is copied within its column, and has two labels: name and value.
    Ref<SceneObject> _statItemLeft;
    Ref<SceneObject> _statItemRight;
    Ref<SceneObject> _noStatsNotification;

    bool _isFilled = false;
};
