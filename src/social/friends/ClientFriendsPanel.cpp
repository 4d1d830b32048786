/*
 * Passes what the FriendsPanel interface asks on to the windows. The profile and the friends
 * window of a match are set up in callbacks once they are there, while the toggles do nothing
 * without a current FriendsWin.
 */
#include "social/friends/ClientFriendsPanel.h"

#include "services/core/ServicesManager.h"
#include "social/friends/FriendsWin.h"
#include "social/profile/GenericProfileWin.h"
#include "ui/windows/WinManager.h"

void ClientFriendsPanel::ShowProfile(const ProfileForOuidResponse& profile) {
    GenericProfileWin::Create([profile](GenericProfileWin& window) {
        window.Show();
        window.SetData(profile);
    });
}

void ClientFriendsPanel::OpenInMatch() {
    if (!ServicesManager::Instance())
        return;
    WinManager::Instance()->PreloadWin("FriendsWin", [](SceneObject& window) {
        // Comes before SetActive, so that the window has its mode when it becomes active.
        window.GetComponent<FriendsWin>()->Initialize(FriendsWin::Mode::Match);
        window.SetActive(true);
    });
}

void ClientFriendsPanel::ToggleFriendsPanel() {
    if (Ref<FriendsWin> panel = FriendsWin::Current())
        panel->ToggleFriendsPanel();
}

void ClientFriendsPanel::ToggleChatWin() {
    if (Ref<FriendsWin> panel = FriendsWin::Current())
        panel->ToggleChatWin();
}
