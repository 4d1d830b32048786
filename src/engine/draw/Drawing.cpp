#include "engine/draw/Drawing.h"

#include <deque>
#include <utility>

#include <epoxy/gl.h>

#include "base/Files.h"
#include "base/Log.h"
#include "engine/Engine.h"
#include "engine/FrameSystem.h"
#include "engine/Guarded.h"
#include "engine/SceneObject.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DeviceTextures.h"
#include "engine/draw/DrawBatches.h"
#include "engine/draw/DrawCounters.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/DrawOnce.h"
#include "engine/draw/DrawView.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Drawables.h"
#include "engine/draw/PostEffects.h"
#include "engine/draw/QualityLevels.h"
#include "engine/draw/Screen.h"
#include "engine/draw/ScreenBuffer.h"
#include "engine/draw/ShadowMap.h"
#include "engine/draw/Window.h"

namespace {

std::function<void(DrawList&)>& Overlay() {
    static std::function<void(DrawList&)> overlay;
    return overlay;
}

DrawStatistics& LastFrame() {
    static DrawStatistics statistics;
    return statistics;
}

// Cameras may leave the screen as it is; then the last frame must not shine through.
bool& ScreenIsEmpty() {
    static bool isEmpty = false;
    return isEmpty;
}

void BindScreen() {
    ScreenBuffer::Bind(Screen::Width(), Screen::Height(), QualityLevels::CurrentLevel().AntiAliasing);
    glViewport(0, 0, Screen::Width(), Screen::Height());
}

void BindTargetOf(const Camera& camera) {
    if (!camera.Target()) {
        BindScreen();
        return;
    }
    glBindFramebuffer(GL_FRAMEBUFFER, DeviceTextures::FramebufferOf(*camera.Target()));
    glViewport(0, 0, camera.Target()->Width(), camera.Target()->Height());
}

void Clear(const Camera& camera) {
    CameraClear clear = camera.Clear();
    if (!camera.Target() && std::exchange(ScreenIsEmpty(), false) && clear != CameraClear::Colour) {
        glClearColor(0, 0, 0, 1);
        glClear(GL_DEPTH_BUFFER_BIT | GL_COLOR_BUFFER_BIT);
    } else if (clear != CameraClear::Nothing) {
        const Colour& colour = camera.Background();
        glClearColor(colour.r * colour.a, colour.g * colour.a, colour.b * colour.a, colour.a);
        glClear(GL_DEPTH_BUFFER_BIT | (clear == CameraClear::Colour ? GL_COLOR_BUFFER_BIT : 0));
    }
}

void Collect(DrawList& list) {
    const auto& shown = ShownDrawables();
    for (size_t i = 0; i < shown.size(); ++i) {
        if (shown[i]->LiesOverCameras() != (list.ForCamera() != nullptr))
            Guarded({}, [&] { shown[i]->Draw(list); });
    }
}

// What one camera sees at this moment.
class Sight {
public:
    explicit Sight(Camera& camera) : _camera(&camera), _view(DrawView::Of(camera)), _list(_view) {
        Collect(_list);
        DrawSingleMeshes(_list);
    }
    Sight(const Sight&) = delete;

    bool HidesWhatWasDrawn() const { return _view.Collected->Arrange(_view, IsBehindOthers()); }

    void Draw() {
        if (!_camera)
            return;
        BindTargetOf(*_camera);
        Clear(*_camera);
        _list.Flush(IsBehindOthers());
        auto effects = _camera->GetComponent<PostProcessing>();
        if (effects && effects->IsEnabled() && !_camera->Target())
            PostEffects::Apply(effects->Values(), Screen::Width(), Screen::Height());
    }

private:
    bool IsBehindOthers() const { return _camera && _camera->Clear() == CameraClear::Nothing; }

    Ref<Camera> _camera;
    const DrawView _view;
    DrawList _list;
};

bool SaveScreenshot(const std::string& file) {
    Picture picture = Drawing::Screenshot();
    if (!picture.IsEmpty() && Files::Write(file, picture.EncodePng()))
        return true;
    Log::Error("The screenshot " + file + " could not be written.");
    return false;
}

const FrameSystem opensWindow(FrameStep::Start, [] {
    Engine::SaveScreenshot = &SaveScreenshot;
    const EngineOptions& options = Engine::Options();
    if (!options.IsHeadless || options.DrawsInMemory)
        Window::Open({.Width = options.Width, .Height = options.Height, .IsHidden = options.IsHeadless});
});
const FrameSystem drawsCameras(FrameStep::Drawing, [] {
    if (!Engine::Options().DrawsOnlyScreenshots)
        return Drawing::DrawCameras();
    for (const Ref<Camera>& camera : Camera::All()) {
        if (camera)
            (*Camera::OnBeforeDraw)(*camera);
    }
});
const FrameSystem drawsOverlay(FrameStep::GuiDrawing, [] {
    if (!Engine::Options().DrawsOnlyScreenshots)
        Drawing::DrawOverlay();
});
const FrameSystem presents(FrameStep::Presentation, &Drawing::Present);
const FrameSystem closesWindow(FrameStep::End, &Window::Close);

}  // namespace

void Drawing::DrawCameras() {
    if (Window::IsOpen()) {
        Window::RestoreWhenLost();
        Atlas::NextFrame();
        DeviceTextures::NextFrame();
        ShadowMap::Draw();
        ScreenIsEmpty() = true;
    }
    // Menus have pictures as large as the screen, and nobody sees what other cameras would paint behind them.
    std::deque<Sight> onScreen;
    size_t firstSeen = 0;
    for (const Ref<Camera>& camera : Camera::All()) {
        if (!camera)
            continue;
        if (camera->Target() || !Window::IsOpen()) {
            DrawCamera(*camera);
            continue;
        }
        (*Camera::OnBeforeDraw)(*camera);
        if (camera && onScreen.emplace_back(*camera).HidesWhatWasDrawn())
            firstSeen = onScreen.size() - 1;
    }
    for (size_t i = firstSeen; i < onScreen.size(); ++i)
        onScreen[i].Draw();
}

void Drawing::DrawCamera(Camera& camera) {
    (*Camera::OnBeforeDraw)(camera);
    if (Window::IsOpen())
        Sight(camera).Draw();
}

void Drawing::SetOverlay(std::function<void(DrawList&)> draw) {
    Overlay() = std::move(draw);
}

void Drawing::DrawOverlay() {
    if (!Window::IsOpen())
        return;
    DrawView view = DrawView::OfScreen({static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())});
    DrawList list(view);
    Collect(list);
    if (Overlay())
        Guarded({}, [&] { Overlay()(list); });
    BindScreen();
    glClear(GL_DEPTH_BUFFER_BIT | (std::exchange(ScreenIsEmpty(), false) ? GL_COLOR_BUFFER_BIT : 0));
    list.Flush(false);
}

void Drawing::Present() {
    LastFrame() = std::exchange(Counters(), {});
    if (!Window::IsOpen() || Engine::Options().DrawsOnlyScreenshots)
        return;
    BindScreen();
    ScreenBuffer::Finish();
    Window::Present();
}

Picture Drawing::Screenshot() {
    if (!Window::IsOpen())
        return {};
    DrawStatistics ofThisFrame = Counters();
    DrawCameras();
    DrawOverlay();
    BindScreen();
    ScreenBuffer::Finish();
    Counters() = ofThisFrame;
    return ScreenBuffer::Read();
}

const DrawStatistics& Drawing::Statistics() {
    return LastFrame();
}
