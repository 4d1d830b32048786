/*
 * Shows a received amount by counting a label up to it: a pause on 0, then at most thirty quick
 * steps that end on the exact amount.
 */
#include "store/rewards/CurrencyCounterWin.h"

#include <algorithm>

#include "engine/GameTime.h"
#include "engine/ui/Label.h"

DESCRIBE(CurrencyCounterWin, _countLabel);

void CurrencyCounterWin::SetData(int32_t count) {
    _count = count;
    StopAllRoutines();
    StartRoutine(CountUp());
}

void CurrencyCounterWin::Enabled() {
    if (_count != 0)
        _countLabel->SetText(std::to_string(_count));
}

Routine CurrencyCounterWin::CountUp() {
    constexpr int32_t MostSteps = 30;
    constexpr double SecondsBetween = 0.02;
    _countLabel->SetText("0");
    co_await WaitSeconds(0.7f);
    double due = GameTime::ExactNow();
    // With 100 the label jumps from 0 to 71 and runs on to 100; with 5 it shows 1 to 5; with 0 it
    // stays at 0.
    for (int32_t shown = std::max(_count - MostSteps, 0); shown < _count;) {
        // Several steps are due at once where a frame is longer than they are.
        due += SecondsBetween;
        co_await WaitUntil([due] { return GameTime::ExactNow() >= due; });
        _countLabel->SetText(std::to_string(++shown));
    }
}
