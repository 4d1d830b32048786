/*
 * Switches the camera's sorting on its first frame; the object needs a Camera.
 */
#include "ui/display/ForceOrthographicSortMode.h"

#include "engine/SceneObject.h"
#include "engine/draw/Camera.h"

DESCRIBE(ForceOrthographicSortMode) {}

void ForceOrthographicSortMode::FirstFrame() {
    GetComponent<Camera>()->SetSortsByViewDepth(true);
}
