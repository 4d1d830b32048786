#pragma once

#include <array>
#include <string>

#include "engine/Event.h"
#include "engine/ForwardDeclarations.h"
#include "engine/Ref.h"
#include "engine/Routine.h"

// Behaviour of a scene object. Game classes override the callbacks they need; a callback that is not overridden costs
// nothing. One that throws is logged and ends only itself.
class Component : public Referable {
    DESCRIBED(Component)

public:
    SceneObject& Object() const { return *_object; }
    ::Transform& Transform() const;
    const std::string& Name() const;

    // The component's own flag.
    bool IsEnabled() const { return _isEnabled; }
    void SetEnabled(bool enabled);
    // Enabled, and its object active with all ancestors.
    bool IsActiveAndEnabled() const;

    // The first on the same object; none when there is none. `T` may be a base class or an interface.
    template <class T>
    Ref<T> GetComponent() const;

    // Runs the routine at once up to its first wait. It ends when this object becomes inactive or is destroyed. On an
    // inactive object it logs an error and runs nothing.
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines();

protected:
    // Once, when the object is active for the first time, also for a disabled component.
    virtual void Created() {}
    // At each change to and from "enabled and active".
    virtual void Enabled() {}
    virtual void Disabled() {}
    // After Disabled when the whole object became inactive, also for a disabled component.
    virtual void ObjectDeactivated() {}
    // Once, before the first per-frame callback, after everything of the same load was created.
    virtual void FirstFrame() {}
    virtual void FixedStep() {}
    virtual void EachFrame() {}
    // After all per-frame callbacks, routines and animations.
    virtual void LateFrame() {}
    virtual void GuiPass() {}
    // Once, if Created has run, after Disabled.
    virtual void Destroyed() {}

    virtual void Paused([[maybe_unused]] bool paused) {}
    virtual void Quitting() {}
    virtual void LowMemory() {}

    // After content, a copy or an animation wrote described fields; for new objects that is before Created.
    virtual void FieldsWritten() {}

private:
    friend class SceneObject;
    friend class Lifecycle;
    friend class ObjectBuilder;
    friend class ObjectCopier;
    friend class AnimatedValue;
    friend struct StartedRoutine;

    SceneObject* _object = nullptr;
    bool _isEnabled = true;

    // Owned by Lifecycle.
    uint8_t _stage = 0;
    uint8_t _frameCallbacks = 0;
    std::array<uint32_t, 4> _places{};
    // Owned by Routines.
    StartedRoutine* _firstRoutine = nullptr;
};
