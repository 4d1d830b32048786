#pragma once

#include <vector>

#include "engine/Component.h"

// What is counted of the player's matches, in two columns. Numbers that are known are there at once.
class ProfileExtraGeneralStats : public Component {
    DESCRIBED(ProfileExtraGeneralStats, Component)

private:
    void Enabled() override;
    void EachFrame() override;
    void UpdateUi();

    // Each is copied within its column, and has two labels: name and value. It may have a `StatJar`.
    Ref<SceneObject> _statItemLeft;
    Ref<SceneObject> _statItemRight;
    Ref<SceneObject> _noStatsNotification;

    int32_t _shownDataId = 0;
    std::vector<Ref<SceneObject>> _items;
};
