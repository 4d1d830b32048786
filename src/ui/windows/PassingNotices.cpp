/*
 * Shows notices that animate in, wait 0.6 seconds and animate out. Queued texts share one label:
 * the front of the queue is the one on show, and the end of its fade-out removes it and starts the
 * next. The stinger and the demo notice bypass this queue.
 */
#include "ui/windows/PassingNotices.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "base/Random.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/UiInputController.h"
#include "ui/windows/UiStinger.h"

DESCRIBE(PassingNotices, _fadeOutPopupText, _stinger, _disabledForE3);

static void ShowForAMoment(SceneObject& notice, std::function<void()> onGone = {}) {
    constexpr float NoticeSeconds = 0.6f;
    notice.SetAsLastSibling();
    AnimationUtils::PlayStandardInAnimation(notice, {.CompleteCallback = [&notice, onGone] {
                                                AnimationUtils::PlayStandardOutAnimation(
                                                    notice, {.CompleteCallback = onGone, .Delay = NoticeSeconds});
                                            }});
}

std::string PassingNotices::QueueFadeOutPopup(const std::string& text) {
    std::string guid = Random::Guid();
    _fadeOutPopupQueue.push_back({guid, text});
    // A size of 1 means that nothing was on show. Otherwise the running notice leads on to this
    // text when it ends; starting now would overwrite the label.
    if (_fadeOutPopupQueue.size() == 1)
        ShowNextFadeOutPopup();
    return guid;
}

void PassingNotices::ShowNextFadeOutPopup() {
    _fadeOutPopupText->SetText(_fadeOutPopupQueue.front().text);
    ShowForAMoment(*_fadeOutPopupText->Object().Parent(), [this] {
        // Removed only now, so that IsQueued stays true while the text is visible and a new text
        // can't start over it.
        _fadeOutPopupQueue.pop_front();
        if (!_fadeOutPopupQueue.empty())
            ShowNextFadeOutPopup();
    });
}

void PassingNotices::TellIfCovered(const SceneObject& shownOn, const std::string& text) {
    if (UiInputController::IsCovered(shownOn))
        QueueFadeOutPopup(text);
}

bool PassingNotices::IsQueued(const std::string& guid) const {
    return std::ranges::find(_fadeOutPopupQueue, guid, &PopupItem::guid) != _fadeOutPopupQueue.end();
}

void PassingNotices::ShowStinger(const std::string& locKey) {
    // While the texts are loading the banner is dropped, not put off.
    if (LocalizationManager::IsLoading())
        return;
    AudioPlaybackManager::PlayFxSfxAudio("ui_reward", 0);
    _stinger->Object().SetAsLastSibling();
    _stinger->Show(locKey);
}

void PassingNotices::ShowDemoPopup() {
    if (!_disabledForE3)
        return;
    // Ends an earlier showing that still runs, so that its animation doesn't work against the new
    // one.
    Tween::StopAll(*_disabledForE3);
    ShowForAMoment(*_disabledForE3);
}
