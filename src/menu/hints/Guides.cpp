/*
 * Decides whether nothing else is guiding or occupying the player, and lets routines wait for
 * that.
 */
#include "menu/hints/Guides.h"

#include <algorithm>

#include "cinematics/CinematicPlayer.h"
#include "engine/SceneObject.h"
#include "menu/hints/MenuHints.h"
#include "menu/hints/NewPlayerGuide.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/WinManager.h"

bool Guides::IsSilent() {
    const WinManager& windows = *WinManager::Instance();
    return !MenuHints::HasAnyVisibleDoinkers() && windows.PopupCount() == 0 && !windows.IsWindowVisible("OptionsWin") &&
           !SettingsManager::Instance()->IsFriendsWinOpen && !NewPlayerGuide::Get().IsLeadingOn() &&
           std::ranges::none_of(SceneObject::FindAll<CinematicPlayer>(), &CinematicPlayer::IsShowing);
}

// The function itself is handed over, not its result, so the state is tested anew during the wait.
RoutineWait Guides::Silence() {
    return WaitUntil(&IsSilent);
}
