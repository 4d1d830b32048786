#pragma once

#include <cstdint>
#include <string>

#include "engine/Component.h"

// A sound that is heard while its object is active, and only once however many objects ask for it. In reserve.
class PlayWhileActive : public Component {
    DESCRIBED(PlayWhileActive, Component)

private:
    void Enabled() override;
    void Disabled() override;

    std::string _fxSfxName;
    uint32_t _contentPackIndex = 0;
};
