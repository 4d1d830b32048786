#include "engine/ui/Graphic.h"

#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/draw/Clipping.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"

DESCRIBE(Graphic) {
    PROPERTY(_colour);
    FIELD_AS("pointerTarget", _isPointerTarget);
    PROPERTY(_material);
}

const Asset<Material>& Graphic::DefaultMaterial() {
    static const Asset<::Material> material = [] {
        auto made = Make<::Material>();
        made->SetName("Default");
        return made;
    }();
    return material;
}

void Graphic::SetMaterial(Asset<::Material> material) {
    // Graphics without a material of their own are drawn together.
    _material = material == DefaultMaterial() ? nullptr : std::move(material);
}

void Graphic::CrossFadeColour(const ::Colour& colour, float seconds) {
    _fade = {CrossFadedColour(), colour, GameTime::UnscaledNow(), seconds};
}

void Graphic::CrossFadeAlpha(float alpha, float seconds) {
    CrossFadeColour(_fade.To.WithAlpha(alpha), seconds);
}

Colour Graphic::CrossFadedColour() const {
    const auto passed = static_cast<float>(GameTime::UnscaledNow() - _fade.Since);
    return passed < _fade.Seconds ? Lerp(_fade.From, _fade.To, passed / _fade.Seconds) : _fade.To;
}

void Graphic::Enabled() {
    FindCanvas();
}

void Graphic::Disabled() {
    Hide();
}

void Graphic::FindCanvas() {
    if (Canvas::Of(Object()) || !IsActiveAndEnabled())
        Hide();
    else
        Show();
}

void Graphic::Draw(DrawList& list) {
    // A graphic that is switched off between its creation and Enabled never hears of it, and is still asked to draw.
    if (!list.Shows(Object().Layer()) || !IsActiveAndEnabled())
        return;
    DrawOn(list, {.Distance = list.DistanceTo(Transform().Position())}, CanvasGroup::Over(Object()).Alpha);
}

void Graphic::DrawOn(DrawList& list, DrawStyle style, float alpha) {
    if (!list.Shows(Object().Layer()))
        return;
    // Most rows of a long list lie outside of their view.
    if (!style.Clip.empty() && IsClippedAway(PaintedCorners(), style.Clip))
        return;
    ::Colour tint = CrossFadedColour();
    tint.a *= alpha;
    if (tint.a * _colour.a <= 0)
        return;
    style.Material = _material.Get();
    Paint(list, style, tint);
}
