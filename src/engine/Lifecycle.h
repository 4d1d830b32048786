#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/SceneObject.h"

// Decides when objects and components get their callbacks and when their memory goes. Used by the engine itself and by
// what builds whole trees of objects; everybody else uses SceneObject and Component.
class Lifecycle {
public:
    // Trees are built asleep: an object made here and all that is added below it get no callbacks until `Enter`.
    static SceneObject& MakeAsleep(std::string name, SceneObject* sleepingParent = nullptr);
    // Puts sleeping trees into the scene, below a parent or at its root, with their local placement. What is active
    // wakes: first Created for all, then Enabled for all, parents first.
    static void Enter(std::span<SceneObject* const> roots, SceneObject* parent = nullptr);
    static void Enter(SceneObject& root, SceneObject* parent = nullptr);

    // The topmost objects that go with the scene, and those that stay.
    static std::vector<SceneObject*>& SceneRoots();
    static std::vector<SceneObject*>& KeptRoots();

    // Ends all objects of the scene, or the kept ones too: first Disabled for all, then Destroyed for all. Their memory
    // is free afterwards, so no callback may be in progress.
    static void DestroyScene();
    static void DestroyEverything();

    // Steps of a frame.
    static void RunFirstFrames();
    static void RunFixedStep();
    static void RunEachFrame();
    static void RunLateFrame();
    static void RunGuiPass();
    static void RunDestructions();

    // To all components on active objects.
    static void TellPaused(bool paused);
    static void TellQuitting();
    static void TellLowMemory();

    // Marked as destroyed, still waiting for its last callbacks.
    struct Doomed {
        SceneObject* Object;
        // None when the whole object goes.
        Component* Part = nullptr;
    };

private:
    friend class Component;
    friend class SceneObject;

    struct FrameCallbacks;
    using Components = std::vector<Component*>;

    // To be called when an object was switched on or off or got another parent, and when a component was switched.
    static void Update(SceneObject& object);
    static void Update(Component& component);
    static void Added(Component& component);
    static void Replaced(Component& old, Component& replacement);

    static void ChangeActivity(SceneObject& object, bool active, Components& changed);
    static void Wake(const Components& components);
    static void Sleep(const Components& components);
    static void TurnOn(Component& component);
    static void TurnOff(Component& component);

    static void Destroy(SceneObject& object);
    static void Destroy(Component& component);
    static void DestroyNow(SceneObject& object);
    static void DestroyRoots(const std::vector<SceneObject*>& roots);
    static void Mark(SceneObject& object);
    static void Mark(Component& component);
    static void Collect(const SceneObject& object, Components& found);
    static void End(const std::vector<Doomed>& doomed);
    static void FreeMemory();

    template <class Tell>
    static void TellAll(Tell tell);
};
