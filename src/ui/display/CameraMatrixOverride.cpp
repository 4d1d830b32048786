/*
 * Writes the view-projection matrix of the background camera into the shader properties of a mesh.
 * FirstFrame finds the camera by its tag; while the component is enabled, the matrix is renewed
 * before a camera draws. Until the camera is found, such calls change nothing.
 */
#include "ui/display/CameraMatrixOverride.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/PostProcessing.h"

DESCRIBE(CameraMatrixOverride, mesh);

void CameraMatrixOverride::FirstFrame() {
    if (auto background = SceneObject::FindByTag("BackgroundCamera"))
        overrideCamera = background->GetComponent<Camera>();
    UpdateCameraMatrices(overrideCamera);
}

void CameraMatrixOverride::Enabled() {
    Camera::OnBeforeDraw->Add(this, [this](Camera&) { UpdateCameraMatrices(overrideCamera); });
}

void CameraMatrixOverride::Disabled() {
    // The handler holds a bare pointer to this component, so it must not stay subscribed.
    Camera::OnBeforeDraw->RemoveAll(this);
}

bool CameraMatrixOverride::AnyPostProcessEnabled() {
    return std::ranges::any_of(SceneObject::FindAll<PostProcessing>(), [](const Ref<PostProcessing>& processing) {
        return processing->IsActiveAndEnabled() && processing->GetComponent<Camera>();
    });
}

void CameraMatrixOverride::UpdateCameraMatrices(const Ref<Camera>& camera) {
    if (!mesh)
        mesh = GetComponent<MeshRenderer>();
    if (!camera || !mesh)
        return;
    // Comes before the matrix is read, since the projection depends on the aspect.
    camera->ResetAspect();
    // Starts from the mesh's present properties, so that writing them back keeps the others.
    PropertyBlock properties = mesh->Properties();
    properties.SetMatrix("_CameraVP", camera->ViewProjection());
    mesh->SetProperties(std::move(properties));
}
