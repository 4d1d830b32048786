/*
 * Ties one toggle to the stored challenge turn timer setting: a change is saved at once, and
 * enabling the component reads the setting back.
 */
#include "social/friends/FriendsChallengeWin.h"

#include "engine/ui/Toggle.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(FriendsChallengeWin, _allowTurnTimerToggle);

void FriendsChallengeWin::Created() {
    _allowTurnTimerToggle->OnValueChanged.Add(
        this, [](bool isOn) { SettingsManager::Instance()->SetUseChallengeTurnTimer(isOn); });
}

void FriendsChallengeWin::Enabled() {
    // Set silently, since a load should not write the setting again.
    _allowTurnTimerToggle->SetOnSilently(SettingsManager::Instance()->UseChallengeTurnTimer());
}
