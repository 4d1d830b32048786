#pragma once

#include "engine/Component.h"
#include "engine/draw/ShaderProperties.h"

// Lets the material of a mesh know how the camera tagged "BackgroundCamera" sees the world, whichever camera draws it.
// In reserve.
class CameraMatrixOverride : public Component {
    DESCRIBED(CameraMatrixOverride, Component)

public:
    void UpdateCameraMatrices(const Ref<Camera>& camera);
    // Whether the picture of any camera is changed after it was drawn.
    static bool AnyPostProcessEnabled();

private:
    void Enabled() override;
    void Disabled() override;
    void FirstFrame() override;

    // None = that of its object.
    Ref<MeshRenderer> mesh;
    Ref<Camera> overrideCamera;
};
