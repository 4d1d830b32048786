#pragma once

#include "base/Neighbour.h"
#include "services/core/ProfileRecords.h"

// The windows about other players.
class FriendsPanel : public Neighbour<FriendsPanel> {
public:
    // What others see of a player.
    virtual void ShowProfile(const ProfileForOuidResponse& /*profile*/) {}

    // A match has begun; the panel joins its scene, closed.
    virtual void OpenInMatch() {}
    virtual void ToggleFriendsPanel() {}
    virtual void ToggleChatWin() {}
};
