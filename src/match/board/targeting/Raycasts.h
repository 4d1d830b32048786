#pragma once

#include <span>
#include <vector>

#include "base/Math.h"
#include "engine/Ref.h"

class BoardState;
class Camera;
class Card3D;
class Collider;

// Where the camera's ray through a point of the screen meets a plane, also behind the camera. Zero without a camera.
Vector3 RaycastToVirtualPlane(const Camera* camera, Vector2 screenPosition, const Vector3& normalFacing,
                              const Vector3& normalPosition);

// Looks for the card at a point of the screen: first on the orthographic layer, then on the board, the nearest first.
// The rays are cast once, however many lists are asked.
class CardCast {
public:
    using Cards = std::span<const Ref<Card3D>>;

    // Finds nothing.
    CardCast() = default;
    CardCast(const BoardState& board, Vector2 screenPosition, float maxDistance);

    Ref<Card3D> FindCard(Cards cards) const;
    // The lower half of a double card.
    Ref<Card3D> FindBottomHalf(Cards cards) const;

private:
    void Add(const Camera& camera, int layer, Vector2 screenPosition, float maxDistance);

    std::vector<Ref<Collider>> _hits;
};
