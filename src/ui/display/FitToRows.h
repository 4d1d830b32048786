#pragma once

#include "engine/SceneObject.h"

// Makes a panel no higher than the rows of its list need. The authored height is the greatest.
class FitToRows : public Component {
    DESCRIBED(FitToRows, Component)

private:
    void Created() override;
    void LateFrame() override;

    Ref<ScrollView> _list;
    // Leaves room for the note that stands in place of rows.
    float _leastHeight = 0;

    float _authoredDelta = 0;
};
