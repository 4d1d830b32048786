/*
 * Shows start-up progress and, below it, a tip that changes every few seconds. Each frame first
 * checks whether a question window lies in front, and then advances the tip timer. Tips and
 * download messages share one label, so a download message switches the cycling off until
 * EndDownloadMessage. The timer stands still meanwhile: if a tip had been up for 3 seconds, the
 * last download message stays for about 2 more before a new tip replaces it.
 */
#include "app/SplashWin.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "base/Random.h"
#include "engine/GameTime.h"
#include "engine/motion/Animator.h"
#include "engine/motion/AnimatorController.h"
#include "engine/ui/Label.h"
#include "ui/display/ProgressBar.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(SplashWin, _progressBar, _progressLbl, _tipsLbl, _copyrightLbl, _downloadWarning, _loading, _road,
         _blacklistedTipIds, _numTips);

static constexpr float _tipLengthSec = 5;
static const AnimatorNeeds needs("menu/Title", {}, {"Ask", "GoOn"});

// --- Progress ---

void SplashWin::InitializeProgressBar() {
    _progressBar->SetMinMax(0, 1);
}

void SplashWin::SetProgressText(const std::string& text) {
    _progressLbl->SetText(text);
}

void SplashWin::SetDownloadMessage(const std::string& msg, int count, int maxCount) {
    _tipCyclingEnabled = false;
    _tipsLbl->SetText(Format("{0}{1}/{2}", msg, count, maxCount));
    // The casts keep the fraction: 3 of 12 gives 0.25, where whole numbers would give 0.
    _progressBar->SetCurrent(static_cast<float>(count) / static_cast<float>(maxCount));
}

void SplashWin::EndDownloadMessage() {
    _tipCyclingEnabled = true;
}

void SplashWin::ToggleDownloadWarningVisibility(bool isVisible) {
    _downloadWarning->SetActive(isVisible);
    if (!isVisible)
        return;
    // The warning becomes a sibling of the windows, since the order among siblings can't lift it
    // above them while it is a child of this one. KeepWorld preserves its position on the screen.
    _downloadWarning->SetParent(Object().Parent().Get(), Placement::KeepWorld);
    WinManager::Instance()->SetWindowAsLastSibling(*_downloadWarning);
}

// --- Tips ---

// While a question is open in front of the splash screen, the bar and the tips are hidden.
void SplashWin::MakeRoomForQuestions() {
    const auto& windows = Object().Parent()->Children();
    // Looks just at the siblings after this one, and counts those that are active and carry a
    // QuorrinWindow.
    const bool isAsking =
        std::any_of(windows.begin() + Object().SiblingIndex() + 1, windows.end(),
                    [](const auto& each) { return each->IsActive() && each->template GetComponent<QuorrinWindow>(); });
    // Stores the new state and compares it with the old one, so the triggers fire once per change
    // and not on each frame.
    if (std::exchange(_isAsking, isAsking) == isAsking)
        return;
    _loading->SetActive(!isAsking);
    _road->SetTrigger(isAsking ? "Ask" : "GoOn");
}

void SplashWin::EachFrame() {
    MakeRoomForQuestions();
    if (!_tipCyclingEnabled)
        return;
    // Runs once, on the first frame with cycling switched on, so the first tip doesn't have to
    // wait for the timer.
    if (!_isTipSet) {
        _isTipSet = true;
        SetRandomTip();
        _copyrightLbl->SetKey("copyright.label");
    }
    _tipTimeSec += GameTime::Delta();
    if (_tipTimeSec <= _tipLengthSec)
        return;
    _tipTimeSec = 0;
    SetRandomTip();
}

void SplashWin::SetRandomTip() {
    // A drawn number may have no text, so up to ten draws are made. If all come back empty, the
    // label keeps what it shows.
    constexpr int Attempts = 10;
    for (int i = 0; i < Attempts; i++) {
        std::string tip = GetRandomTip();
        if (tip.empty())
            continue;
        _tipsLbl->SetText(tip);
        return;
    }
}

std::string SplashWin::GetRandomTip() const {
    int tip = Random::Below(_numTips);
    int steps = 0;
    // Walks on from a blacklisted number to the next free one, wrapping at the end: with 5 and 6
    // blacklisted, a draw of 5 ends at 7 after two steps. If all 126 are blacklisted, the loop
    // stops with steps at 127, which the check below recognises as failure.
    for (; std::ranges::count(_blacklistedTipIds, tip) > 0 && steps <= _numTips; steps++)
        tip = (tip + 1) % _numTips;
    if (steps > _numTips) {
        Log::Warning(
            Format("SplashWin.GetRandomTip() searched for a non-blacklisted tip {0} times out of {1} total tips and "
                   "failed to find any.",
                   steps, _numTips));
        return "";
    }
    std::string text;
    LocalizationManager::TryGetText(Format("vasket.matchmaking.inQueue.tip{0:00}", tip), text);
    return text;
}
