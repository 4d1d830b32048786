#include "modes/landing/VersusLandingWin.h"

#include "engine/SceneObject.h"
#include "ui/ranks/RankedPlayWidget.h"
#include "ui/ranks/Ranks.h"

DESCRIBE(VersusLandingWin, _rankedPlayWidget, _vsArenaRankedWidget, _playModeItems);

void VersusLandingWin::Created() {
    for (const PlayModeItem& item : _playModeItems)
        item.ItemElement->OnPressed.Add(this, [this, mode = item.ModeType] { HandleOnModePressed(mode); });
}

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
    _rankedPlayWidget->ShowOwnRank(RankLadders::RankedLadder);
    _vsArenaRankedWidget->ShowOwnRank(RankLadders::ArenaLadder);
    PlayModeItems::UpdateUi(_playModeItems);
}
