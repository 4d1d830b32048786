/*
 * Draws glowing runes where the pointer passes and plays waves at given places, both into a small
 * texture shown on a plane. The input controller keeps a list of fading runes and moves one
 * looping cursor effect along with them. The timeline controller copies a prepared wave for each
 * request and removes the copy when its director has ended. The manager connects the camera's
 * target to the plane, lets a timeline track reach the waves through a static function, and
 * switches plane and camera off while neither part is active.
 */
#include "match/board/mat/RuneWaves.h"

#include <algorithm>

#include "assets/HeldLoad.h"
#include "audio/AudioPlaybackManager.h"
#include "audio/timeline/PlayableDirectorController.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/input/Collider.h"
#include "engine/motion/Director.h"
#include "engine/motion/ParticleSystem.h"

// ---- Under the pointer ----

DESCRIBE(RuneWaveInputController, RenderCamera, InputCamera, RenderMesh, RenderMaterial, InputCollisionBoundary,
         MeshScale, OpacityFadeValue);

void RuneWaveInputController::Created() {
    StartRoutine(LoadCursorFx());
}

Routine RuneWaveInputController::LoadCursorFx() {
    constexpr const char* RuneWaveCursorFx_ = "Common000/FX/Board/FX_Board_MouseClick";
    // This is tried once, on creation. If the catalogue is not ready then, the runes work without
    // a cursor effect.
    HeldLoad load(AssetCatalog::IsReady()
                      ? AssetCatalog::Instance()->LoadAssetFromPathAsync<ObjectTemplate>(RuneWaveCursorFx_)
                      : nullptr);
    co_await load.Operation;
    auto original = load.Operation ? load.Operation->GetAsset<ObjectTemplate>() : nullptr;
    if (!original)
        co_return;
    _cursorFxInstance = SceneObject::Copy(original, &Object(), Placement::KeepWorld);
    _cursorFxInstance->SetActive(false);
}

void RuneWaveInputController::AddScreenPosition(Vector2 screenPosition) {
    constexpr float Reach = 100;
    if (!InputCamera || !InputCollisionBoundary)
        return;
    Ray ray = InputCamera->ScreenToRay(screenPosition);
    float distance = InputCollisionBoundary->HitBy(ray);
    // A negative distance is treated as a miss, and hits farther away than `Reach` are dropped as
    // well.
    if (distance < 0 || distance > Reach)
        return;
    _instances.push_back({Matrix4::FromPose(ray.At(distance), Quaternion::Euler({90, 0, 0}), MeshScale)});
    if (_cursorFxInstance)
        _cursorFxInstance->Transform().SetPosition(ray.At(distance));
    ShowCursorFx(true);
}

void RuneWaveInputController::EachFrame() {
    if (!RenderCamera || !InputCamera || !RenderMesh || !RenderMaterial)
        return;
    ShowCursorFx(IsActive());
    // Each rune is drawn before it fades. From 0.5 with a fade of 0.2 it is drawn at 0.5, 0.3 and
    // 0.1, then falls to -0.1 and is removed in the next frame. The fade counts frames, not
    // seconds, and must be above 0 for runes to go away.
    std::erase_if(_instances, [](const RuneMeshInstance& rune) { return rune.Opacity < 0; });
    for (RuneMeshInstance& rune : _instances) {
        PropertyBlock opacity;
        // The opacity travels in the red channel of the colour, while alpha stays 1.
        opacity.SetColour("_Color", {rune.Opacity, 0, 0, 1});
        MeshRenderer::DrawOnce(RenderMesh, rune.Transform, RenderMaterial, Layers::RuneWaveInput, RenderCamera.Get(),
                               opacity);
        rune.Opacity -= OpacityFadeValue;
    }
}

void RuneWaveInputController::ShowCursorFx(bool isShown) {
    constexpr const char* Hum = "Db_tileholdloop";
    // This is called every frame, so it acts only on a change; otherwise the hum would be started
    // again and again.
    if (!_cursorFxInstance || _cursorFxInstance->IsActiveSelf() == isShown)
        return;
    _cursorFxInstance->SetActive(isShown);
    if (isShown)
        AudioPlaybackManager::FadeInEvent(Hum, &_cursorFxInstance->Transform());
    else
        AudioPlaybackManager::FadeOutEvent(Hum);
}

// ---- Waves ----

DESCRIBE(RuneWaveTimelineController, RuneWaves);

void RuneWaveTimelineController::Created() {
    for (const Ref<Director>& wave : RuneWaves) {
        if (!wave)
            continue;
        // The listed waves serve as templates and are never played themselves. Hiding them and
        // setting their layer here passes both on to the copies.
        wave->Object().SetActive(false);
        wave->Object().SetLayerOfTree(Layers::RuneWaveInput);
    }
}

void RuneWaveTimelineController::Destroyed() {
    for (const RuneWaveInstanceRef& wave : _instances)
        wave.Controller->Stop();
}

void RuneWaveTimelineController::Play(RuneWavesType type, const Vector3& position) {
    // The type is the index into `RuneWaves`. A type beyond the list or with an empty slot is
    // ignored.
    auto index = static_cast<size_t>(type);
    if (index >= RuneWaves.size() || !RuneWaves[index])
        return;
    // Each request gets its own copy, so waves of the same type can overlap.
    Ref<SceneObject> wave = SceneObject::Copy(RuneWaves[index]->Object(), &Object());
    wave->Transform().SetPosition(position);
    auto controller =
        Make<PlayableDirectorController>(wave->GetComponentsInChildren<Director>(Inactive::Include),
                                         wave->GetComponentsInChildren<ParticleSystem>(Inactive::Include));
    controller->OnReadyForCleanup.Add(this, &RuneWaveTimelineController::HandleWaveEnded);
    // The wave is listed before it plays, because `HandleWaveEnded` looks it up by its controller
    // and relies on finding it.
    _instances.push_back({wave, controller});
    wave->SetActive(true);
    controller->Play();
}

void RuneWaveTimelineController::HandleWaveEnded(PlayableDirectorController& controller) {
    auto ended =
        std::ranges::find_if(_instances, [&](const auto& wave) { return wave.Controller.Get() == &controller; });
    SceneObject::Destroy(ended->Obj);
    _instances.erase(ended);
}

// ---- The picture of both ----

DESCRIBE(RuneWaveManager, RenderCamera, RuneBGPlane, InputController, TimelineController);

void RuneWaveManager::OnRegistration() {
    // The light is soft, so a small picture will do.
    Asset<Texture> light = Texture::MakeTarget(320, 180);
    // The camera draws into the same texture that the plane shows, so the runes and waves appear
    // on the board through the plane.
    RenderCamera->SetTarget(light);
    RuneBGPlane->OwnMaterial()->SetTexture("_MainTex", light);
    // The function captures nothing and asks for the instance at each call, so it can outlive this
    // manager. True means that a manager exists, not that a wave was played, since `Play` may
    // ignore the type.
    RuneWavesControlTrack::PlayRuneWave = [](RuneWavesType type, const Vector3& position) {
        if (Instance())
            Instance()->TimelineController->Play(type, position);
        return Instance() != nullptr;
    };
}

void RuneWaveManager::LateFrame() {
    // Decided late in the frame, after the runes and waves of this frame have been updated. With
    // both idle, neither the extra camera nor the plane costs any drawing.
    bool shouldBeShowing = InputController->IsActive() || TimelineController->IsActive();
    RuneBGPlane->Object().SetActive(shouldBeShowing);
    RenderCamera->SetEnabled(shouldBeShowing);
}
