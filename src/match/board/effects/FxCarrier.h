#pragma once

#include <optional>

#include "match/board/effects/VisualDirector.h"
#include "match/board/effects/VisualDirectorData.h"

// Keeps its object between anchors of the effect above it, however far apart they are and wherever they move. Timelines
// move it by `place`, `lean`, `heading` and `turn`.
class FxCarrier : public CustomVisualDirectorDataController {
    DESCRIBED(FxCarrier, CustomVisualDirectorDataController)

public:
    void SetData(const std::any&) override {}
    // At once, because other effects may be aimed at its card in the same frame.
    void OnDirectorSetData(const VisualDirectorReferenceData&) override { Move(); }

private:
    void Created() override;
    void LateFrame() override;
    void Move();
    void Tilt(const Vector3& way);

    VisualDirectorPosition _from = VisualDirectorPosition::Source;
    VisualDirectorPosition _to = VisualDirectorPosition::Target;
    // The last anchor, which the object reaches while `_place` goes from 1 to 2.
    VisualDirectorPosition _thenTo = VisualDirectorPosition::Invalid;
    // 0 at the first anchor and 1 at the second; it may go beyond the ends.
    float _place = 0;
    // Where the middle of a way lies beside the straight line.
    Vector3 _arc;
    // How far before its anchor a way ends.
    float _stopsShort = 0;
    // Degrees that the card leans towards where it goes, and the part of the way round that it turns there.
    float _lean = 0;
    float _heading = 0;

    // Goes from the rotation that its card came with, at `_turn` 0, to `_facing`, at 1.
    Ref<::Transform> Holder;
    float _turn = 0;
    Vector3 _facing;

    Ref<VisualDirector> _effect;
    bool _isTilted = false;
    std::optional<Quaternion> _firstRotation;
};
