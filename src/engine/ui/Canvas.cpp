/*
 * Fits a sheet of UI to its camera or to the screen, and draws the tree of objects on it. Only an
 * outermost canvas is fitted and listed as active; a nested one takes camera and scale from it and
 * is drawn by its walk. Every created canvas is also remembered, so that renderers can ask whether
 * an object lies on one.
 */
#include "engine/ui/Canvas.h"

#include <algorithm>

#include "engine/Guarded.h"
#include "engine/SceneObject.h"
#include "engine/draw/CanvasPart.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/ui/CanvasScaler.h"
#include "engine/ui/CanvasWalk.h"

DESCRIBE(Canvas) {
    PROPERTIES(_camera, _distance);
}

namespace {

std::vector<Canvas*> activeCanvases;

// Includes nested and disabled canvases. Refs that have become null are skipped when searching and
// erased when the next canvas is created.
std::vector<Ref<Canvas>> createdCanvases;

// Each renderer asks in each frame. Canvases are few, so this is much quicker than searching the components above it.
bool IsOnCanvas(const SceneObject& object) {
    return std::ranges::any_of(
        createdCanvases, [&](const Ref<Canvas>& canvas) { return canvas && object.IsOrLiesUnder(canvas->Object()); });
}

// Stops at the first object with a layer that the list shows. A child that is switched off is
// skipped with everything below it.
bool ShowsAnyOf(const DrawList& list, const SceneObject& tree) {
    if (list.Shows(tree.Layer()))
        return true;
    for (int i = 0; i < tree.ChildCount(); i++) {
        if (Ref<SceneObject> child = tree.Child(i); child->IsActiveSelf() && ShowsAnyOf(list, *child))
            return true;
    }
    return false;
}

// Exists for its side effect: initialising it hands the function to Renderer, and the comma makes
// the value true.
const bool tellsRenderers = (Renderer::IsOnCanvas = &IsOnCanvas, true);

}  // namespace

const std::vector<Canvas*>& Canvas::All() {
    return activeCanvases;
}

Ref<Canvas> Canvas::Of(const SceneObject& object) {
    return object.GetComponentInParents<Canvas>(Inactive::Include);
}

Ref<::Camera> Canvas::CameraOf(const SceneObject& object) {
    const Ref<Canvas> canvas = Of(object);
    return canvas ? canvas->Camera() : nullptr;
}

const Canvas& Canvas::Outermost() const {
    const Canvas* outermost = this;
    // Each search starts at the parent of the last canvas found, and the climb ends where no
    // further one lies above.
    while (Ref<SceneObject> above = outermost->Object().Parent()) {
        Ref<Canvas> canvas = Of(*above);
        if (!canvas)
            break;
        outermost = canvas.Get();
    }
    return *outermost;
}

Rectangle& Canvas::Rectangle() const {
    return ::Rectangle::Of(*this);
}

void Canvas::SetCamera(Ref<::Camera> camera) {
    _camera = camera;
    Fit();
}

Vector2 Canvas::PixelSize() const {
    if (_camera)
        return _camera->PixelSize();
    return {static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
}

float Canvas::ScaleFactor() const {
    const Canvas& outermost = Outermost();
    Ref<CanvasScaler> scaler = outermost.GetComponent<CanvasScaler>();
    return scaler ? scaler->ScaleOn(outermost.PixelSize()) : 1;
}

void Canvas::Fit() {
    if (&Outermost() != this)
        return;
    auto& own = Rectangle();
    float scale = ScaleFactor();
    own.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    // A view of 3840 by 2160 pixels at a scale of 2 makes a canvas of 1920 by 1080 units.
    own.SetSize(PixelSize() / scale);
    if (!_camera) {
        // The pivot goes to its own share of the screen, so that the sheet covers the pixels from
        // 0, 0 to the full size.
        own.SetPosition(Vector3(PixelSize().ScaledBy(own.Pivot())));
        own.SetLocalScale({scale, scale, scale});
        return;
    }
    Vector3 low = _camera->ViewToWorld({0, 0, _distance}), high = _camera->ViewToWorld({0, 1, _distance});
    // The height of the view at this distance, shared among the units of the canvas: 54 world
    // units over 1080 make each one 0.05 large.
    float unit = ::Distance(low, high) / own.Height();
    own.SetLocalScale({unit, unit, unit});
    own.SetRotation(_camera->Transform().Rotation());
    own.SetPosition(_camera->ViewToWorld({own.Pivot().x, own.Pivot().y, _distance}));
}

void Canvas::Created() {
    std::erase(createdCanvases, nullptr);
    createdCanvases.push_back(this);
    // The objects below are created next, and may ask for their sizes.
    Fit();
}

void Canvas::Enabled() {
    // The walk of the outermost canvas reaches the objects of a nested one too. Listed here as
    // well, they would be drawn twice.
    if (&Outermost() != this)
        return;
    activeCanvases.push_back(this);
    Show();
}

void Canvas::Disabled() {
    std::erase(activeCanvases, this);
    Hide();
}

void Canvas::Draw(DrawList& list) {
    // Saves the walk through the tree for cameras that only look at the world, as most do.
    if (!ShowsAnyOf(list, Object()))
        return;
    float distance = list.DistanceTo(Transform().Position());
    WalkCanvas(Object(), [&](const SceneObject& object, const CanvasSurroundings& around) {
        object.ForEachEnabled<CanvasPart>([&](CanvasPart& part) {
            // Whatever order their materials have in the world, here the tree decides.
            DrawStyle style{.Clip = around.Clip, .Order = Material::TransparentOrder, .Distance = distance};
            Guarded(object.Name(), [&] { part.DrawOn(list, style, around.Groups.Alpha); });
        });
    });
}
