/*
 * Draws the aiming arc between a card and a point of the board, with a marker at each end. The
 * shorter ways of moving it lead to DragMove_WorldPositions, which shows the arc, remembers the
 * aim and places the points; LateFrame then runs the pattern along them until DragEnd hides it.
 * Whether it is shown is not stored apart but read from the reticle, so Show has to switch all its
 * objects together.
 */
#include "match/board/targeting/TargetingInputController.h"

#include "cards/Card3D.h"
#include "engine/draw/Camera.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/Material.h"
#include "match/board/BoardState.h"
#include "match/board/targeting/Raycasts.h"
#include "ui/neighbours/Tutorial.h"

static Vector3 MiddleOf(const Card3D& card) {
    return card.VisualsHolder->Transform().Position();
}

static void PlaceLookingAlong(SceneObject& marker, const Vector3& position, const Vector3& direction) {
    marker.Transform().SetPosition(position);
    marker.Transform().SetRotation(Quaternion::LookRotation({direction.x, 0, direction.z}));
}

DESCRIBE(TargetingInputController, reticleObject, originObject, lineRenderer, arcCurve, pointCount, endLinePadding,
         startLinePadding, ContextRoots, ContextColours);

void TargetingInputController::Created() {
    // DragMove_WorldPositions divides by pointCount - 1, so a single point would divide by zero.
    pointCount = std::max(pointCount, 2);
    Show(false);
    // It starts in `Normal`, and without any sign.
    ShowContext(TargetingContext::CountOf);
}

bool TargetingInputController::IsActive() const {
    return reticleObject->IsActiveSelf();
}

void TargetingInputController::Show(bool isShown) {
    reticleObject->SetActive(isShown);
    originObject->SetActive(isShown);
    lineRenderer->SetEnabled(isShown);
}

void TargetingInputController::SetTargetingContext(TargetingContext context) {
    // Setting the same context again changes nothing, so the first sign appears when the context
    // first differs from `Normal`.
    if (std::exchange(_currentContext, context) != context)
        ShowContext(context);
}

void TargetingInputController::ShowContext(TargetingContext signs) {
    const auto shown = static_cast<size_t>(signs);
    for (size_t context = 0; context < ContextRoots.size(); context++) {
        if (ContextRoots[context])
            ContextRoots[context]->SetActive(context == shown);
    }
    if (shown < ContextColours.size())
        lineRenderer->SetColours(ContextColours[shown].WithAlpha(0.6f), ContextColours[shown]);
}

// The pattern keeps its size on a line of any length, and runs towards the aim.
void TargetingInputController::LateFrame() {
    constexpr float Step = -0.05f;
    if (!IsActive())
        return;
    Material& material = *lineRenderer->OwnMaterial();
    material.SetTextureScale("_Tex1", {Distance(lineRenderer->Points().front(), lineRenderer->Points().back()), 1});
    // fmod keeps the offset above -1, so it does not grow without end: from -0.98 the step leads
    // to -1.03, which becomes -0.03.
    material.SetTextureOffset("_Tex1", {std::fmod(material.TextureOffset("_Tex1").x + Step, 1.f), 0});
}

void TargetingInputController::DragMoveScreenPosition(BoardState& board, const Card3D& startCard,
                                                      Vector2 screenPosition) {
    const Vector3 start = MiddleOf(startCard);
    DragMove_WorldPositions(board, start,
                            RaycastToVirtualPlane(board.InputCamera.Get(), screenPosition, Vector3::Up, start));
}

void TargetingInputController::DragMove(BoardState& board, const Card3D& startCard, const Vector3& worldPosition) {
    // Going over the screen moves the aim on to the plane at the start card's height, to the spot
    // that covers the given point in the camera's view.
    DragMoveScreenPosition(board, startCard, Vector2(board.InputCamera->WorldToScreen(worldPosition)));
}

void TargetingInputController::DragMove_Cards(BoardState& board, const Card3D& startCard, const Card3D& endCard) {
    DragMove(board, startCard, MiddleOf(endCard));
}

void TargetingInputController::DragMove_WorldPositions(BoardState& board, const Vector3& start, const Vector3& end) {
    if (!IsActive()) {
        Show(true);
        Tutorial::Get().OnTargetingDragStart(board);
    }
    _framePosition = end;

    const Vector3 direction = (end - start).Normalized();
    // A line that is too short for its paddings would turn round.
    const float leastPadding = -Distance(start, end) / 2;
    // Positive padding lengthens the line and negative shortens it, by half its length at most.
    // With ends 4 apart and paddings of -3, each end moves in by 2 and they meet in the middle.
    const Vector3 first = MovePoint(start, start - end, std::max(startLinePadding, leastPadding));
    const Vector3 last = MovePoint(end, end - start, std::max(endLinePadding, leastPadding));

    lineRenderer->SetPointCount(pointCount);
    for (int32_t i = 0; i < pointCount; i++) {
        const float part = static_cast<float>(i) / static_cast<float>(pointCount - 1);
        Vector3 point = Lerp(first, last, part);
        // The height is multiplied, not added to: a curve value of 0.5 lifts a point from 2 to 3,
        // but leaves one at 0.
        point.y *= 1 + arcCurve.At(part);
        lineRenderer->SetPoint(i, point);
    }
    PlaceLookingAlong(*reticleObject, end, direction);
    PlaceLookingAlong(*originObject, start, direction);
}

Vector3 TargetingInputController::MovePoint(const Vector3& toMove, const Vector3& direction, float amount) {
    return toMove + direction.Normalized() * amount;
}

void TargetingInputController::DragEnd() {
    if (!IsActive())
        return;
    _framePosition = {};
    Show(false);
}
