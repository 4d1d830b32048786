#include "modes/arena/windows/ArenaEndWin.h"

#include "engine/Transform.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"
#include "modes/arena/coins/ArenaCoins.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

using namespace AnimationUtils;

DESCRIBE(ArenaEndWin) {
    FIELD(_completeTitle);
    FIELD(_winsContainer);
    FIELD(_rankContainer);
    FIELD(_winsValue);
    FIELD(_rankText);
}

void ArenaEndWin::ShowCompleteTitle() {
    _winsContainer->SetActive(false);
    _rankContainer->SetActive(false);
    PlayStandardInAnimation(*_completeTitle, {.Immediate = true});
    PlayStandardInAnimation(Object());
}

void ArenaEndWin::HideCompleteTitle() {
    PlayStandardOutAnimation(*_completeTitle);
}

void ArenaEndWin::InitializeWinsUI() {
    _wins = 0;
    _winsValue->SetText("0");
    PlayStandardInAnimation(*_winsContainer);
}

void ArenaEndWin::IncrementWinsUI(int32_t amount) {
    _wins += amount;
    _winsValue->SetText(std::to_string(_wins));
    Tween::Scale(_winsValue->Transform(), {1, 1, 1}, {.From = Vector3(1.4f, 1.4f, 1), .Seconds = 0.25f});
}

void ArenaEndWin::HideWinsUI() {
    PlayStandardOutAnimation(*_winsContainer);
}

void ArenaEndWin::ShowRankUI(int32_t actualRank) {
    _rankText->SetKey(ArenaRankCoin::GetRankLocKeyWithValue(actualRank));
    PlayStandardInAnimation(*_rankContainer);
}

void ArenaEndWin::HideRankUI() {
    PlayStandardOutAnimation(*_rankContainer);
}
