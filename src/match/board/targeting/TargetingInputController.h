#pragma once

#include <vector>

#include "base/Enum.h"
#include "base/Math.h"
#include "engine/SceneObject.h"

class BoardState;
class Card3D;

// What is being aimed; each has a look of its own.
ENUM(TargetingContext, int32_t, Normal, Attack, Spell, Position, Invalid, CountOf);

// The arc from a card to where it is aimed. Each move shows it, until `DragEnd`. It lies as high as the card; its
// materials draw it over what stands there.
class TargetingInputController : public Component {
    DESCRIBED(TargetingInputController, Component)

public:
    bool IsActive() const;
    // Where it aims; zero while it is hidden.
    Vector3 framePosition() const { return _framePosition; }

    void SetTargetingContext(TargetingContext context);

    void DragMoveScreenPosition(BoardState& board, const Card3D& startCard, Vector2 screenPosition);
    void DragMove(BoardState& board, const Card3D& startCard, const Vector3& worldPosition);
    void DragMove_Cards(BoardState& board, const Card3D& startCard, const Card3D& endCard);
    void DragMove_WorldPositions(BoardState& board, const Vector3& from, const Vector3& to);
    void DragEnd();
    static Vector3 MovePoint(const Vector3& toMove, const Vector3& direction, float amount);

private:
    void Created() override;
    void LateFrame() override;
    void Show(bool isShown);
    // `CountOf` = none.
    void ShowContext(TargetingContext signs);

    Ref<SceneObject> reticleObject;
    Ref<SceneObject> originObject;
    Ref<LineRenderer> lineRenderer;
    // How far the points of the line are raised, as a part of their height, from the source to the aim.
    Curve arcCurve;
    int32_t pointCount = 5;
    // Below 0 the line's ends are pulled in.
    float endLinePadding = 0;
    float startLinePadding = 0;
    // By context.
    std::vector<Ref<SceneObject>> ContextRoots;
    std::vector<Colour> ContextColours;

    TargetingContext _currentContext = TargetingContext::Normal;
    Vector3 _framePosition;
};
