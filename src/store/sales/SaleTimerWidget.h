#pragma once

#include <functional>

#include "engine/Component.h"
#include "engine/Event.h"

class Label;

// How long an offer lasts.
// STAND-IN
class SaleTimerWidget : public Component {
    DESCRIBED(SaleTimerWidget, Component)

public:
    Event<> OnTimerExpired;

    void SetData(std::function<int32_t()> secondsRemainingDelegate);

private:
    Ref<Label> _timerText;
};
