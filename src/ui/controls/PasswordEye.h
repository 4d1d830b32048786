#pragma once

#include "engine/Component.h"

class TextField;

// On a button within a secret field: a press shows what was written there, another one hides it.
class PasswordEye : public Component {
    DESCRIBED(PasswordEye, Component)

private:
    void Created() override;
    void Disabled() override;
    void Toggle();

    Ref<TextField> _field;
};
