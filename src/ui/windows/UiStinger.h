#pragma once

#include <string>

#include "engine/Component.h"

class LocalizeScrivenTelvo;

// A title that appears for a moment.
class UiStinger : public Component {
    DESCRIBED(UiStinger, Component)

public:
    void Show(const std::string& locKey);

private:
    Ref<LocalizeScrivenTelvo> _titleText;
};
