#pragma once

#include "engine/Component.h"

// Gives a mat its other table on phones.
class PhoneTable : public Component {
    DESCRIBED(PhoneTable, Component)

private:
    void Created() override;

    Ref<SceneObject> _usual, _onPhone;
};
