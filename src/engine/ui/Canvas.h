#pragma once

#include "engine/draw/Camera.h"
#include "engine/draw/Drawable.h"
#include "engine/ui/Rectangle.h"

// The sheet on which UI objects lie: a plane in the world that fills the view of its camera. What stands later in the
// tree is drawn in front. Children have true world positions, and other things of the world may stand among them.
// One that lies on another canvas is a part of that.
class Canvas : public Component, public Drawable {
    DESCRIBED(Canvas, Component)

public:
    // None when the UI has no camera; then a unit of the world is a pixel of the screen.
    Ref<::Camera> Camera() const { return Outermost()._camera; }
    void SetCamera(Ref<::Camera> camera);
    // From the camera.
    float Distance() const { return _distance; }

    // Pixels of the screen that one unit of the canvas covers; 1 without a scaler.
    float ScaleFactor() const;
    ::Rectangle& Rectangle() const;

    // The one that an object lies on; none for one that stands in the world by itself.
    static Ref<Canvas> Of(const SceneObject& object);
    // None also without a canvas.
    static Ref<::Camera> CameraOf(const SceneObject& object);

    void Draw(DrawList& list) override;

    // All active canvases that are no part of another.
    static const std::vector<Canvas*>& All();
    // Follows its camera and the screen.
    void Fit();

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

private:
    const Canvas& Outermost() const;
    Vector2 PixelSize() const;

    Ref<::Camera> _camera;
    float _distance = 100;
};
