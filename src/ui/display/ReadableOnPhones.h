#pragma once

#include "engine/Component.h"

// Writes a label on phones as large as a reader needs, where its box has room.
class ReadableOnPhones : public Component {
    DESCRIBED(ReadableOnPhones, Component)

private:
    void Created() override;

    // The size of the letters. With this one, capitals are 1.6 mm high on a phone.
    float _size = 38;
};
