/*
 * Turns a point on the screen into a point on a plane or into the cards beneath it. A CardCast
 * gathers the colliders once, on construction, and its searches then only compare that ordered
 * list with the cards they are given, so several searches can share one cast.
 */
#include "match/board/targeting/Raycasts.h"

#include <algorithm>

#include "cards/Card3D.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/input/Collider.h"
#include "match/board/BoardState.h"

Vector3 RaycastToVirtualPlane(const Camera* camera, Vector2 screenPosition, const Vector3& normalFacing,
                              const Vector3& normalPosition) {
    // Without a camera the result is the origin, which a caller can't tell from a real hit there.
    if (!camera)
        return {};
    const Ray ray = camera->ScreenToRay(screenPosition);
    float distance = 0;
    ray.Hits(Plane(normalFacing, normalPosition), distance);
    return ray.At(distance);
}

CardCast::CardCast(const BoardState& board, Vector2 screenPosition, float maxDistance) {
    const auto [x, y] = screenPosition;
    // Off the screen no ray is cast, and every search then finds nothing.
    if (x < 0 || y < 0 || x > static_cast<float>(Screen::Width()) || y > static_cast<float>(Screen::Height()))
        return;
    // What the orthographic camera sees comes first, whatever its distance. Hits are sorted only
    // within each camera's own cast.
    Add(*board.OrthoInputCamera, Layers::Orthographic, screenPosition, maxDistance);
    Add(*board.InputCamera, Layers::Default, screenPosition, maxDistance);
}

void CardCast::Add(const Camera& camera, int layer, Vector2 screenPosition, float maxDistance) {
    std::vector<RayHit> hits =
        Colliders::Cast(camera.ScreenToRay(screenPosition), maxDistance, Layers::MaskOf({layer}));
    std::ranges::sort(hits, {}, &RayHit::Distance);
    for (const RayHit& hit : hits)
        _hits.push_back(hit.Collider);
}

Ref<Card3D> CardCast::FindCard(Cards cards) const {
    // Hits form the outer loop, so the nearest card wins and not the first in the list. Colliders
    // of other things are passed over.
    for (const Ref<Collider>& hit : _hits) {
        for (const Ref<Card3D>& card : cards) {
            if (card && card->GetCollider() == hit)
                return card;
        }
    }
    return nullptr;
}

Ref<Card3D> CardCast::FindBottomHalf(Cards cards) const {
    for (const Ref<Collider>& hit : _hits) {
        for (const Ref<Card3D>& card : cards) {
            if (card && card->GetDoubleCardBottomCollider() == hit)
                return card->GetDoubleCardBottomCard();
        }
    }
    return nullptr;
}
