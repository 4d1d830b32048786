/*
 * Turns presses on the versus tiles into three events and shows the player's own ranks. The owner
 * calls `Show` to bring the page up, which also refreshes the ranks and tiles.
 */
#include "modes/landing/VersusLandingWin.h"

#include "engine/SceneObject.h"
#include "engine/ui/Button.h"
#include "ui/ranks/RankedPlayWidget.h"
#include "ui/ranks/Ranks.h"

DESCRIBE(VersusLandingWin, _rankedPlayWidget, _vsArenaRankedWidget, _playModeItems);

void VersusLandingWin::Created() {
    PlayModeItems::KeepCancel(_playModeItems);
    for (const auto& [mode, tile] : _playModeItems) {
        tile->OnPressed.Add(this, [this, mode] { HandleOnModePressed(mode); });
        if (mode != PlayModeType::VersusArena)
            continue;
        // A locked tile raises no press of its own, but the player is told what opens the arena.
        tile->GetSelectable()->OnClick.Add(this, [this, tile] {
            // An unlocked tile has already raised the event through `OnPressed`; without this test
            // one click would raise it twice.
            if (tile->IsModeLocked())
                OnVersusArena();
        });
    }
}

// Other modes are ignored.
void VersusLandingWin::HandleOnModePressed(PlayModeType mode) {
    if (mode == PlayModeType::CasualPlay)
        OnCasual();
    else if (mode == PlayModeType::RankedPlay)
        OnRanked();
    else if (mode == PlayModeType::VersusArena)
        OnVersusArena();
}

void VersusLandingWin::Show(bool wantAnimate) {
    Object().SetActive(true);
    if (wantAnimate)
        AnimationUtils::PlayStandardInAnimation(Object());
    // Ranked play and the arena have separate ladders, so each widget gets its own.
    _rankedPlayWidget->ShowOwnRank(RankLadders::RankedLadder);
    _vsArenaRankedWidget->ShowOwnRank(RankLadders::ArenaLadder);
    PlayModeItems::UpdateUi(_playModeItems);
}
