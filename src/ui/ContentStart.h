#pragma once

#include "engine/Component.h"

// For scenes that are tried out by themselves: gets texts and content ready without the start of the client.
class ContentStart : public Component {
    DESCRIBED(ContentStart, Component)

private:
    void Created() override;
    void HandleNewScene();
    Routine Run();
};
