#pragma once

#include "engine/SceneObject.h"

// A component of which there is one in the process, reached by its class:
//
//     class Jukebox : public Singleton<Jukebox> {
//         DESCRIBED(Jukebox, Component)
//
// A second one destroys its own object and does nothing else.
template <class T>
class Singleton : public Component {
public:
    // None before it was created and after its destruction.
    static Ref<T> Instance() { return _instance; }

protected:
    // Once, in place of Created.
    virtual void OnRegistration() {}

private:
    void Created() final {
        if (_instance) {
            SceneObject::Destroy(&Object());
            return;
        }
        _instance = static_cast<T*>(this);
        OnRegistration();
    }

    inline static Ref<T> _instance;
};
