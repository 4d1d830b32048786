/*
 * Copies position and rotation, but not scale, to each follower at creation and every frame,
 * skipping empty entries.
 */
#include "ui/display/FollowTransform.h"

#include "engine/Transform.h"

DESCRIBE(FollowTransform, Followers);

void FollowTransform::UpdateFollowers() {
    for (const Ref<::Transform>& follower : Followers) {
        if (!follower)
            continue;
        follower->SetPosition(Transform().Position());
        follower->SetRotation(Transform().Rotation());
    }
}
