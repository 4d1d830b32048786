/*
 * Ties drawing to the steps of a frame: cameras paint first, the overlay goes on top, and
 * presenting shows the result and closes the frame's counters. Cameras with a target are painted
 * straight into it, while those on the screen are collected and handed to the painter together. A
 * screenshot makes the same camera and overlay calls outside these steps and reads the picture
 * back. Where there is no window, or nobody would see the picture, cameras still get their notice.
 */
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
#include "engine/draw/CameraSight.h"
#include "engine/draw/DeviceTextures.h"
#include "engine/draw/DrawCounters.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/DrawView.h"
#include "engine/draw/Screen.h"
#include "engine/draw/ScreenBuffer.h"
#include "engine/draw/ScreenPainter.h"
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

bool SaveScreenshot(const std::string& file) {
    // Without a window the picture is empty; it is then not written and ends in the same logged
    // error as a failed write.
    Picture picture = Drawing::Screenshot();
    if (!picture.IsEmpty() && Files::Write(file, picture.EncodePng()))
        return true;
    Log::Error("The screenshot " + file + " could not be written.");
    return false;
}

const FrameSystem opensWindow(FrameStep::Start, [] {
    Counters() = {};
    Engine::SaveScreenshot = &SaveScreenshot;
    const EngineOptions& options = Engine::Options();
    if (!options.IsHeadless || options.DrawsInMemory)
        Window::Open({.Width = options.Width, .Height = options.Height, .IsHidden = options.IsHeadless});
});
// A minimised window shows nothing, while the game goes on.
bool IsSeen() {
    return !Engine::Options().DrawsOnlyScreenshots && !Engine::IsPaused();
}

const FrameSystem drawsCameras(FrameStep::Drawing, [] {
    if (IsSeen())
        return Drawing::DrawCameras();
    for (const Ref<Camera>& camera : Camera::All()) {
        if (camera)
            (*Camera::OnBeforeDraw)(*camera);
    }
});
const FrameSystem drawsOverlay(FrameStep::GuiDrawing, [] {
    if (IsSeen())
        Drawing::DrawOverlay();
});
const FrameSystem presents(FrameStep::Presentation, &Drawing::Present);
const FrameSystem closesWindow(FrameStep::End, &Window::Close);

}  // namespace

void Drawing::DrawCameras() {
    // Without a picture nobody can play on.
    if (Window::IsOpen() && !Window::RestoreWhenLost())
        Engine::Quit();
    if (Window::IsOpen()) {
        Atlas::NextFrame();
        DeviceTextures::NextFrame();
        ShadowMap::Draw();
    }
    // Menus have pictures as large as the screen, and nobody sees what other cameras would paint behind them.
    std::deque<CameraSight> onScreen;
    // Index of the last camera that hides others. If the second of three does, this is 1, and the
    // painter learns that index 0 is covered.
    size_t firstSeen = 0;
    for (const Ref<Camera>& camera : Camera::All()) {
        if (!camera)
            continue;
        // DrawCamera gives the notice itself, so this branch has to leave before the notice below,
        // or the camera would get two.
        if (camera->Target() || !Window::IsOpen()) {
            DrawCamera(*camera);
            continue;
        }
        (*Camera::OnBeforeDraw)(*camera);
        // Asked again because the handlers of the notice may have left the reference empty.
        if (camera && onScreen.emplace_back(*camera).HidesOthers())
            firstSeen = onScreen.size() - 1;
    }
    if (!onScreen.empty())
        ScreenPainter::Paint(onScreen, firstSeen);
    else if (Window::IsOpen())
        ScreenPainter::PaintNothing();
}

void Drawing::DrawCamera(Camera& camera) {
    (*Camera::OnBeforeDraw)(camera);
    // Read after the notice, so that a target set by a handler counts for this picture.
    const Texture* target = camera.Target().Get();
    if (!Window::IsOpen() || !target)
        return;
    const CameraSight sight(camera);
    glBindFramebuffer(GL_FRAMEBUFFER, DeviceTextures::FramebufferOf(*target));
    glViewport(0, 0, target->Width(), target->Height());
    sight.Draw({{0, 0, target->Width(), target->Height()}}, false);
}

void Drawing::SetOverlay(std::function<void(DrawList&)> draw) {
    Overlay() = std::move(draw);
}

void Drawing::DrawOverlay() {
    if (!Window::IsOpen())
        return;
    DrawView view = DrawView::OfScreen({static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())});
    DrawList list(view);
    if (Overlay())
        Guarded({}, [&] { Overlay()(list); });
    ScreenPainter::PaintOver(view, list);
}

void Drawing::Present() {
    // Comes before the early return, so that a frame nobody sees also closes its statistics
    // instead of adding them to the next one.
    LastFrame() = std::exchange(Counters(), {});
    if (!Window::IsOpen() || !IsSeen())
        return;
    ScreenPainter::Finish();
    Window::Present();
}

Picture Drawing::Screenshot() {
    if (!Window::IsOpen())
        return {};
    // The additional drawing must not count towards the frame: with 40 draw calls so far, the
    // counter stands at 40 again afterwards.
    DrawStatistics ofThisFrame = Counters();
    // Neither this nor DrawOverlay asks IsSeen, so pictures can also be had while the game is
    // paused or draws only screenshots.
    DrawCameras();
    DrawOverlay();
    ScreenPainter::Finish();
    Counters() = ofThisFrame;
    return ScreenBuffer::Read();
}

const DrawStatistics& Drawing::Statistics() {
    return LastFrame();
}
