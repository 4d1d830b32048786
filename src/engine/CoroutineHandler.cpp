/*
 * Gives routines that belong to no component a hidden object to run on, which Start makes on first
 * use and which stays over scene changes.
 */
#include "engine/CoroutineHandler.h"

#include "base/ClassWide.h"
#include "base/Log.h"
#include "engine/SceneObject.h"

namespace {

class CoroutineObject : public Component {
    DESCRIBED(CoroutineObject, Component)
};
DESCRIBE(CoroutineObject) {}

struct Host {
    bool WasMade = false;
    Ref<CoroutineObject> Object;
};
ClassWide<Host> host;

// Made once; none when the client is ending.
Ref<CoroutineObject> FindHost() {
    if (!host->WasMade) {
        // Set before the object is made and never reset, so once the host is destroyed no second
        // one appears: Start then returns an empty handle and Stop does nothing.
        host->WasMade = true;
        // The misspelling is part of the name.
        auto object = SceneObject::Make("[CouroutineObject]");
        object->KeepOverSceneChanges();
        host->Object = object->AddComponent<CoroutineObject>();
    }
    if (!host->Object)
        Log::Error("CoroutineHandler object is null. If the application is not exiting, this is a valid error.");
    return host->Object;
}

}  // namespace

RoutineHandle CoroutineHandler::Start(Routine routine) {
    Ref<CoroutineObject> object = FindHost();
    return object ? object->StartRoutine(std::move(routine)) : RoutineHandle();
}

void CoroutineHandler::Stop(const RoutineHandle& routine) {
    if (FindHost())
        routine.Stop();
}
