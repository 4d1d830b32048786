#pragma once

#include <vector>

#include "engine/SceneObject.h"

// Reports children of the canvas that do not stand in the authored order, which decides what covers what.
class WinOrder : public Component {
    DESCRIBED(WinOrder, Component)

private:
    void Created() override;

    std::vector<Ref<SceneObject>> WinOrderArray;
};
