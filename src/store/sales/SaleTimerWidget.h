#pragma once

#include <functional>

#include "engine/Component.h"

// Counts down how long something lasts. It begins anew whenever it is enabled or gets another time.
class SaleTimerWidget : public Component {
    DESCRIBED(SaleTimerWidget, Component)

public:
    // The time is over when it answers less than 0.
    using GetSecondsRemainingDelegate = std::function<float()>;

    // Raised a second after the end, when the banner has shaken.
    Event<> OnTimerExpired;

    void SetData(GetSecondsRemainingDelegate secondsRemainingDelegate);

private:
    void Enabled() override { Restart(); }
    void Disabled() override { StopAllRoutines(); }
    void Restart();
    Routine RunTimer();

    Ref<SceneObject> _saleBanner;
    Ref<Label> _saleTimer;

    GetSecondsRemainingDelegate _secondsRemainingDelegate;
};
