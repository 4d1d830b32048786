#pragma once

#include <vector>

#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/DrawView.h"
#include "engine/draw/PostProcessing.h"
#include "engine/draw/ScreenTiles.h"

// What one camera sees at this moment.
class CameraSight {
public:
    explicit CameraSight(Camera& camera);
    CameraSight(const CameraSight&) = delete;

    // Nothing that other cameras have drawn before can be seen.
    bool HidesOthers() const;
    // What others have drawn before may hide it.
    bool IsBehindOthers() const;
    // From this piece on, it looks the same when it is painted by itself and then laid over the others.
    bool CanLieOnTop(size_t from) const;
    // What is drawn where, from the ground upwards.
    std::vector<ScreenPart> Describe() const;

    // Some of its pieces, or all of them, onto the bound framebuffer. `isFirst`: what was there must not shine through.
    void Draw(const std::vector<ScreenArea>& areas, bool isFirst, size_t from = 0, size_t to = ~size_t{0}) const;
    bool HasEffects() const { return Effects() != nullptr; }
    void ApplyEffects() const;

private:
    void Clear(bool isFirst) const;
    Ref<PostProcessing> Effects() const;

    Ref<Camera> _camera;
    const DrawView _view;
    DrawList _list;
};
