#pragma once

#include "engine/ui/UiEvents.h"

// Events that gamepads send to the selected object, besides those of the engine.

class InspectEventData : public UiEvent {
public:
    bool IsInspecting = false;
    Ref<SceneObject> InspectedObject;
};

UI_EVENT_HANDLER(IInspectChangeHandler, OnInspectChange, InspectEventData);
UI_EVENT_HANDLER(ITabLeftHandler, OnTabLeft, UiEvent);
UI_EVENT_HANDLER(ITabRightHandler, OnTabRight, UiEvent);
UI_EVENT_HANDLER(IPageLeftHandler, OnPageLeft, UiEvent);
UI_EVENT_HANDLER(IPageRightHandler, OnPageRight, UiEvent);
UI_EVENT_HANDLER(IAdvanceHandler, OnAdvance, UiEvent);
