#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/ClassWide.h"
#include "engine/Event.h"
#include "engine/Routine.h"

class SceneObject;

// The current scene. Loading one replaces it: all its objects but the kept ones are destroyed, then the new ones wake.
class Scenes {
public:
    // Takes effect at the start of a later frame. An unknown name logs an error and changes nothing.
    static void Load(std::string_view name);
    // The current scene stays, and the other one's objects join it.
    static void Add(std::string_view name);
    // One was asked for and has not come yet.
    static bool IsLoading();
    // Empty before the first scene.
    static const std::string& Active();
    // After the new scene has woken.
    static ClassWide<Event<>> OnActiveSceneChanged;

    // The engine calls it in each frame.
    static void ChangeWhenDue();
};

// Where scenes come from. Stands as a static object in a `.cpp` file.
class SceneSource {
public:
    SceneSource();
    SceneSource(const SceneSource&) = delete;
    virtual ~SceneSource();

    virtual bool Has(std::string_view name) = 0;
    // Loads ahead what the scene needs, while the old one goes on; may answer none.
    virtual Ptr<AsyncOperation> Prepare(std::string_view name) = 0;
    // Its topmost objects, made by Lifecycle::MakeAsleep.
    virtual std::vector<SceneObject*> Build(std::string_view name) = 0;
};
