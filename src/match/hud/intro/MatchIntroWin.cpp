#include "match/hud/intro/MatchIntroWin.h"

#include "engine/draw/MeshRenderer.h"
#include "ui/animation/AnimationUtils.h"

DESCRIBE(MatchIntroWin, MyInfoPanel, UrInfoPanel, BonusMatchUi);
DESCRIBE(MatchIntroCoinUi, Coin, avatarImage, FirstUi, CardBacks);

void MatchIntroWin::Show() {
    AnimationUtils::PlayFadeInAnimation(Object(), {.CompleteCallback = [this] { Hide(); }, .Delay = 0.75f});
}

void MatchIntroWin::Hide() {
    AnimationUtils::PlayFadeOutAnimation(Object(), {.Delay = 2});
}
