#pragma once

#include "engine/draw/CanvasPart.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Material.h"
#include "engine/ui/Rectangle.h"

// Something visible on a rectangle. This base draws nothing and still catches the pointer; others override `Paint`.
// On a canvas it is drawn in the canvas's order, elsewhere it stands in the world by itself.
class Graphic : public Component, public Drawable, public CanvasPart {
    DESCRIBED(Graphic, Component)

public:
    const ::Colour& Colour() const { return _colour; }
    void SetColour(const ::Colour& colour) { _colour = colour; }
    void SetAlpha(float alpha) { _colour.a = alpha; }

    // Whether the pointer hits it, or what lies behind.
    bool IsPointerTarget() const { return _isPointerTarget; }
    void SetPointerTarget(bool isTarget) { _isPointerTarget = isTarget; }

    // Shared with others: copy it before changing anything in it. None = the default one.
    const Asset<::Material>& Material() const { return _material ? _material : DefaultMaterial(); }
    void SetMaterial(Asset<::Material> material);
    bool HasDefaultMaterial() const { return !_material; }
    static const Asset<::Material>& DefaultMaterial();

    // A second colour that the own one is multiplied by. It fades to a new value in unscaled time.
    void CrossFadeColour(const ::Colour& colour, float seconds);
    void CrossFadeAlpha(float alpha, float seconds);
    ::Colour CrossFadedColour() const;

    ::Rectangle& Rectangle() const { return ::Rectangle::Of(*this); }

    void Draw(DrawList& list) override;
    void DrawOn(DrawList& list, DrawStyle style, float alpha) override;
    // Finds out whether a canvas draws it. The rectangle calls this when it has come below another parent.
    void FindCanvas();

protected:
    void Enabled() override;
    void Disabled() override;

    // In the world. What lies outside of a mask with all of them is not painted.
    virtual std::array<Vector3, 4> PaintedCorners() { return Rectangle().WorldCorners(); }
    // `tint` has the fades; the own colour comes on top.
    virtual void Paint([[maybe_unused]] DrawList& list, [[maybe_unused]] const DrawStyle& style,
                       [[maybe_unused]] const ::Colour& tint) {}

private:
    ::Colour _colour;
    bool _isPointerTarget = true;
    Asset<::Material> _material;

    struct Fade {
        ::Colour From, To;
        double Since = 0;
        float Seconds = 0;
    };
    Fade _fade;
};

// On a component beside or above a graphic: takes the pointer's hits on it, or lets them through.
class HitFilter {
public:
    virtual ~HitFilter() = default;
    virtual bool AcceptsHit(Vector2 screen, const Camera* camera) const = 0;
};
