#pragma once

#include <vector>

#include "modes/landing/PlayWinModeSelectItem.h"
#include "ui/animation/AnimationUtils.h"

class RankedPlayWidget;

// The tiles of the ways to play against other players.
class VersusLandingWin : public Component {
    DESCRIBED(VersusLandingWin, Component)

public:
    Event<> OnCasual;
    Event<> OnRanked;
    Event<> OnVersusArena;

    void Show(bool wantAnimate);
    void Hide() { AnimationUtils::PlayStandardOutAnimation(Object()); }
    // None where there is no such tile.
    Asset<Sprite> GetPlayModePanelSprite(PlayModeType mode) const {
        return PlayModeItems::FindSprite(_playModeItems, mode);
    }

private:
    void Created() override;
    void HandleOnModePressed(PlayModeType mode);

    Ref<RankedPlayWidget> _rankedPlayWidget;
    Ref<RankedPlayWidget> _vsArenaRankedWidget;
    std::vector<PlayModeItem> _playModeItems;
};
