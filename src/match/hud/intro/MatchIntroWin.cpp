#include "match/hud/intro/MatchIntroWin.h"

#include "engine/draw/MeshRenderer.h"
#include "ui/animation/AnimationUtils.h"

DESCRIBE(MatchIntroWin) {
    FIELD(MyInfoPanel);
    FIELD(UrInfoPanel);
    FIELD(BonusMatchUi);
}

DESCRIBE(MatchIntroCoinUi) {
    FIELD(Coin);
    FIELD(avatarImage);
    FIELD(FirstUi);
    FIELD(CardBacks);
}

void MatchIntroWin::Show() {
    AnimationUtils::PlayFadeInAnimation(Object(), {.CompleteCallback = [this] { Hide(); }, .Delay = 0.75f});
}

void MatchIntroWin::Hide() {
    AnimationUtils::PlayFadeOutAnimation(Object(), {.Delay = 2});
}
