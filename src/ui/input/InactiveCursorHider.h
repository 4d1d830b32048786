#pragma once

#include <optional>

#include "base/Math.h"
#include "engine/Component.h"

// Hides the mouse's arrow while nobody uses it, as during films.
class InactiveCursorHider : public Component {
    DESCRIBED(InactiveCursorHider, Component)

public:
    // In seconds of the game, so that the arrow stays during a pause.
    float InactivityTimeUntilHide() const { return _inactivityTimeUntilHide; }
    void SetInactivityTimeUntilHide(float seconds) { _inactivityTimeUntilHide = seconds; }

    void StartMonitoringCursorActivity();
    void StopMonitoringCursorActivity(bool showCursor);

private:
    void EachFrame() override;
    void Disabled() override { StopMonitoringCursorActivity(true); }

    float _inactivityTimeUntilHide = 0;
    bool _isMonitoringCursor = false;
    float _lastCursorActiveTime = -1;
    // None before the first frame, which counts as a movement.
    std::optional<Vector2> _lastCursorPosition;
};
