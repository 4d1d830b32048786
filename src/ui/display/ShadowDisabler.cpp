/*
 * Switches the mesh beside it once in the first frame; a later change of quality shows only after
 * another call.
 */
#include "ui/display/ShadowDisabler.h"

#include "engine/SceneObject.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/QualityLevels.h"

DESCRIBE(ShadowDisabler) {}

void ShadowDisabler::UpdateShadowSetting() {
    if (auto mesh = GetComponent<MeshRenderer>())
        mesh->SetEnabled(QualityLevels::CurrentLevel().HasShadows);
}
