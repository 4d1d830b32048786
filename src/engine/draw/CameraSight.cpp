/*
 * Gathers what a camera shows once, in the constructor, then tells how it fits with other cameras
 * and draws it from `_view.Collected`. `HidesOthers` arranges the pieces, and `CanLieOnTop` and
 * `Describe` rely on that, so it comes before both. Drawing prepares everything once and then
 * repeats clearing and drawing for each area.
 */
#include "engine/draw/CameraSight.h"

#include <functional>

#include <epoxy/gl.h>

#include "engine/SceneObject.h"
#include "engine/draw/DrawBatches.h"
#include "engine/draw/PostEffects.h"
#include "engine/draw/ScreenBuffer.h"
#include "engine/draw/ShownDrawables.h"

CameraSight::CameraSight(Camera& camera) : _camera(&camera), _view(DrawView::Of(camera)), _list(_view) {
    CollectShown(_list);
    CollectSingleMeshes(_list);
}

bool CameraSight::IsBehindOthers() const {
    return _camera && _camera->Clear() == CameraClear::Nothing;
}

bool CameraSight::HidesOthers() const {
    return _view.Collected->Arrange(_view, IsBehindOthers());
}

bool CameraSight::CanLieOnTop(size_t from) const {
    return _camera && (from > 0 || _camera->Clear() != CameraClear::Colour) && !_view.Collected->HasDepth();
}

std::vector<ScreenPart> CameraSight::Describe() const {
    if (!_camera)
        return {};
    std::vector<ScreenPart> parts = _view.Collected->Describe(_view);
    if (_camera->Clear() != CameraClear::Colour)
        return parts;
    const Colour& colour = _camera->Background();
    uint64_t ground = 1;
    // Multiplying by 31 at each step makes the order of the parts count, so red and blue swapped
    // give another number.
    for (float part : {colour.r, colour.g, colour.b, colour.a})
        ground = ground * 31 + std::hash<float>()(part);
    parts.insert(parts.begin(), {.High = _view.Size, .Number = ground, .IsBackground = true});
    return parts;
}

void CameraSight::Clear(bool isFirst) const {
    CameraClear clear = _camera->Clear();
    // The first camera must cover old pixels even if it clears no colour itself, hence opaque
    // black.
    if (isFirst && clear != CameraClear::Colour) {
        glClearColor(0, 0, 0, 1);
        glClear(GL_DEPTH_BUFFER_BIT | GL_COLOR_BUFFER_BIT);
    } else if (clear != CameraClear::Nothing) {
        const Colour& colour = _camera->Background();
        // Blending works with colours multiplied by alpha: red 1 at alpha 0.5 is cleared as 0.5,
        // 0, 0, 0.5.
        glClearColor(colour.r * colour.a, colour.g * colour.a, colour.b * colour.a, colour.a);
        glClear(GL_DEPTH_BUFFER_BIT | (clear == CameraClear::Colour ? GL_COLOR_BUFFER_BIT : 0));
    }
}

void CameraSight::Draw(const std::vector<ScreenArea>& areas, bool isFirst, size_t from, size_t to) const {
    if (!_camera || areas.empty())
        return;
    _view.Collected->Prepare(_view, IsBehindOthers());
    ScreenBuffer::DrawWithin(areas, [&](const ScreenArea& area) {
        // Clearing belongs to piece 0. With a later `from` it would wipe out what was painted
        // below.
        if (from == 0)
            Clear(isFirst);
        _view.Collected->Draw(_view, area, from, to);
    });
}

Ref<PostProcessing> CameraSight::Effects() const {
    Ref<PostProcessing> effects = _camera ? _camera->GetComponent<PostProcessing>() : nullptr;
    return effects && effects->IsEnabled() ? effects : nullptr;
}

void CameraSight::ApplyEffects() const {
    if (auto effects = Effects())
        PostEffects::Apply(effects->Values(), static_cast<int>(_view.Size.x), static_cast<int>(_view.Size.y));
}
