/*
 * Compares the children of its own object, index by index, with the authored list when it is
 * created, and logs those out of place without moving them.
 */
#include "ui/windows/WinOrder.h"

#include <algorithm>

#include "base/Log.h"

DESCRIBE(WinOrder, WinOrderArray);

void WinOrder::Created() {
    constexpr const char* Mismatch =
        " Found unexpectedly. The number of children in the canvas root does not match the number of entries in the "
        "WinOrderArray. This needs to be fixed.";
    for (int i = 0; i < Object().ChildCount(); i++) {
        Ref<SceneObject> child = Object().Child(i);
        // The list has run out, so all further children would fail as well; one report is enough.
        if (i >= static_cast<int>(WinOrderArray.size())) {
            Log::Error(child->Name() + Mismatch, Name());
            return;
        }
        if (child == WinOrderArray[static_cast<size_t>(i)])
            continue;
        Log::Error("Problem Window: " + child->Name() + Mismatch, Name());
        // Tells a child that is missing from the list from one that stands elsewhere in it.
        if (std::ranges::find(WinOrderArray, child) == WinOrderArray.end())
            Log::Error(child->Name() +
                           " has been added to the scene but not dragged into the list in the WinOrderArray. Please "
                           "fix, by dragging to the correct location in the array",
                       Name());
    }
}
