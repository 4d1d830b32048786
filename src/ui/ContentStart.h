#pragma once

#include "engine/Component.h"

// Gets the content ready behind the first menu, downloads included, until a screen of its own does that.
class ContentStart : public Component {
    DESCRIBED(ContentStart, Component)

private:
    void Created() override;
    void FirstFrame() override;
    Routine Run();
};
