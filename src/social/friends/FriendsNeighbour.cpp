/*
 * Opens the profile window and the friends window, and hands the panel and chat toggles to the
 * current FriendsWin; without one, the toggles do nothing.
 */
#include "social/friends/FriendsNeighbour.h"

#include "services/core/ServicesManager.h"
#include "social/friends/FriendsWin.h"
#include "social/profile/GenericProfileWin.h"
#include "ui/windows/WinManager.h"

void FriendsNeighbour::ShowProfile(const ProfileForOuidResponse& profile) {
    GenericProfileWin::Create([profile](GenericProfileWin& window) {
        window.Show();
        window.SetData(profile);
    });
}

void FriendsNeighbour::OpenInMatch() {
    if (!ServicesManager::Instance())
        return;
    // Initialize comes before SetActive, so that the window has its Match mode by the time it
    // becomes active.
    WinManager::Instance()->PreloadWin("FriendsWin", [](SceneObject& window) {
        window.GetComponent<FriendsWin>()->Initialize(FriendsWin::Mode::Match);
        window.SetActive(true);
    });
}

void FriendsNeighbour::ToggleFriendsPanel() {
    if (Ref<FriendsWin> panel = FriendsWin::Current())
        panel->ToggleFriendsPanel();
}

void FriendsNeighbour::ToggleChatWin() {
    if (Ref<FriendsWin> panel = FriendsWin::Current())
        panel->ToggleChatWin();
}
