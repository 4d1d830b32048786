#pragma once

#include "engine/Component.h"

// For meshes that look right only with shadows: hides that of its object where there are none.
class ShadowDisabler : public Component {
    DESCRIBED(ShadowDisabler, Component)

public:
    void Refresh() { UpdateShadowSetting(); }
    void UpdateShadowSetting();

private:
    void FirstFrame() override { UpdateShadowSetting(); }
};
