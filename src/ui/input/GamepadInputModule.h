#pragma once

#include "ui/input/DirectionState.h"
#include "ui/input/QuorrinEvents.h"

// Leads the player through menus by gamepad: tells the selected control what was pressed, as the engine does for the
// keyboard, and sends it the events of QuorrinEvents.
class GamepadInputModule : public Component {
    DESCRIBED(GamepadInputModule, Component)

public:
    // Desktops give a gamepad to all programs at once.
    static bool ShouldIgnoreEventsOnNoFocus();
    bool IsModuleSupported() const;
    bool ShouldActivateModule() const;
    void ActivateModule();
    void DeactivateModule();
    void Process();

    // Each answers whether somebody used the event. The engine sends the update by itself in each frame.
    static bool SendUpdateEventToSelectedObject();
    static bool SendMoveEventToSelectedObject();
    static bool SendSubmitEventToSelectedObject();
    bool SendQuorrinEventToSelectedObject();

    static Vector2 GetRawMoveVector(GamepadInput::Direction direction);
    InspectEventData& GetInspectEventData() { return _inspectEventData; }

private:
    void EachFrame() override;

    bool m_ForceModuleActive = false;
    // Is selected when no window selects something.
    Ref<SceneObject> _firstSelected;

    bool _isActive = false;
    Ref<SceneObject> _lastSelected;
    InspectEventData _inspectEventData;
};
