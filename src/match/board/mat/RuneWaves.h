#pragma once

#include <deque>

#include "audio/timeline/RuneWavesControlTrack.h"
#include "engine/Singleton.h"
#include "engine/draw/Mesh.h"

class Collider;
class PlayableDirectorController;

// The light that a held press leaves on the empty mat.
class RuneWaveInputController : public Component {
    DESCRIBED(RuneWaveInputController, Component)

public:
    // To be called in each frame while the board is pressed.
    void AddScreenPosition(Vector2 screenPosition);
    bool IsActive() const { return !_instances.empty(); }

private:
    struct RuneMeshInstance {
        Matrix4 Transform;
        float Opacity = 1;
    };

    void Created() override;
    void EachFrame() override;
    void Disabled() override { ShowCursorFx(false); }
    Routine LoadCursorFx();
    void ShowCursorFx(bool isShown);

    Ref<Camera> RenderCamera;
    Ref<Camera> InputCamera;
    Asset<Mesh> RenderMesh;
    Asset<Material> RenderMaterial;
    Ref<Collider> InputCollisionBoundary;
    Vector3 MeshScale = Vector3::One;
    // What each lit rune loses of its opacity in a frame.
    float OpacityFadeValue = 0.05f;

    Ref<SceneObject> _cursorFxInstance;
    // The oldest first.
    std::deque<RuneMeshInstance> _instances;
};

// The rings of light that great blows send over the mat.
class RuneWaveTimelineController : public Component {
    DESCRIBED(RuneWaveTimelineController, Component)

public:
    void Play(RuneWavesType type, const Vector3& position);
    bool IsActive() const { return !_instances.empty(); }

private:
    struct RuneWaveInstanceRef {
        Ref<SceneObject> Obj;
        Ptr<PlayableDirectorController> Controller;
    };

    void Created() override;
    void Destroyed() override;
    void HandleWaveEnded(PlayableDirectorController& controller);

    // By RuneWavesType.
    std::array<Ref<Director>, static_cast<size_t>(RuneWavesType::CountOf)> RuneWaves;

    std::vector<RuneWaveInstanceRef> _instances;
};

// Runes are written all over the mat, and show only where light falls on them. A camera of its own draws that light
// into a picture, which the plane with the runes is multiplied by. Both are off while there is none.
class RuneWaveManager : public Singleton<RuneWaveManager> {
    DESCRIBED(RuneWaveManager, Component)

private:
    void OnRegistration() override;
    void LateFrame() override;

    Ref<Camera> RenderCamera;
    Ref<MeshRenderer> RuneBGPlane;
    Ref<RuneWaveInputController> InputController;
    Ref<RuneWaveTimelineController> TimelineController;
};
