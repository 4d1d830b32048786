#pragma once

#include "ui/neighbours/FriendsPanel.h"

// Answers what the match and the start ask of the windows about other players.
class ClientFriendsPanel : public FriendsPanel {
    void ShowProfile(const ProfileForOuidResponse& profile) override;
    void OpenInMatch() override;
    void ToggleFriendsPanel() override;
    void ToggleChatWin() override;
};
