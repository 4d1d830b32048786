/*
 * Connects a component to its scene object, passing questions about name and transform to the
 * object, changes of state to Lifecycle and routines to Routines.
 */
#include "engine/Component.h"

#include "engine/Lifecycle.h"
#include "engine/Routines.h"
#include "engine/SceneObject.h"

DESCRIBE(Component) {
    FIELD_AS("enabled", _isEnabled);
}

::Transform& Component::Transform() const {
    return _object->Transform();
}

const std::string& Component::Name() const {
    return _object->Name();
}

void Component::SetEnabled(bool enabled) {
    if (_isEnabled == enabled)
        return;
    // Stored before the call, since Lifecycle::Update gets only the component and no new value.
    _isEnabled = enabled;
    Lifecycle::Update(*this);
}

bool Component::IsActiveAndEnabled() const {
    return _isEnabled && _object->IsActive();
}

RoutineHandle Component::StartRoutine(Routine routine) {
    return Routines::Start(*this, std::move(routine));
}

void Component::StopAllRoutines() {
    Routines::StopAll(*this);
}
