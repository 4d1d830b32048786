#pragma once

#include <vector>

#include "engine/Component.h"

// Takes others along that lie elsewhere in the tree.
class FollowTransform : public Component {
    DESCRIBED(FollowTransform, Component)

public:
    std::vector<Ref<::Transform>> Followers;
    // Moves the followers now, as every frame does.
    void UpdateFollowers();

private:
    void Created() override { UpdateFollowers(); }
    void EachFrame() override { UpdateFollowers(); }
};
