/*
 * Once a frame, while monitoring is on, notes the time of the last mouse movement or held button,
 * and hides the cursor when that time lies too far back.
 */
#include "ui/input/InactiveCursorHider.h"

#include "engine/GameTime.h"
#include "engine/input/Cursor.h"
#include "engine/input/Mouse.h"

DESCRIBE(InactiveCursorHider) {
    FIELD_AS("InactivityTimeUntilHide", _inactivityTimeUntilHide);
}

static void ShowCursor(bool isVisible) {
    if (Cursor::IsVisible() != isVisible)
        Cursor::SetVisible(isVisible);
}

void InactiveCursorHider::StartMonitoringCursorActivity() {
    _isMonitoringCursor = true;
    _lastCursorActiveTime = GameTime::Now();
    _lastCursorPosition.reset();
}

void InactiveCursorHider::StopMonitoringCursorActivity(bool showCursor) {
    _isMonitoringCursor = false;
    _lastCursorActiveTime = -1;
    if (showCursor)
        ShowCursor(true);
}

void InactiveCursorHider::EachFrame() {
    if (!_isMonitoringCursor)
        return;
    bool isHeld =
        Mouse::IsHeld(MouseButton::Left) || Mouse::IsHeld(MouseButton::Right) || Mouse::IsHeld(MouseButton::Middle);
    if (isHeld || _lastCursorPosition != Mouse::Position())
        _lastCursorActiveTime = GameTime::Now();
    _lastCursorPosition = Mouse::Position();
    // With a limit of 3 seconds and the last use at 10, the cursor shows at 12.9 and is hidden
    // from 13 on. A time of 0 or less counts as just used.
    ShowCursor(_lastCursorActiveTime <= 0 || GameTime::Now() - _lastCursorActiveTime < _inactivityTimeUntilHide);
}
