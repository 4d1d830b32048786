/*
 * A click starts the surprises and their sounds, and a routine then waits for a press elsewhere to
 * end them.
 */
#include "menu/world/MainMenuEasterEggs.h"

#include "audio/AudioPlaybackManager.h"
#include "engine/SceneObject.h"
#include "engine/input/Touches.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(MainMenuEasterEggs, _showOnClick, _playOnClick);

void MainMenuEasterEggs::OnMouseClick() {
    if (SettingsManager::Instance()->IsFriendsWinOpen)
        return;
    // The wait of an earlier click would otherwise hide what this one shows.
    _listenForClicks.Stop();
    for (const Ref<SceneObject>& surprise : _showOnClick) {
        // Off and on again, so that a surprise that is already showing starts afresh.
        surprise->SetActive(false);
        surprise->SetActive(true);
    }
    for (const std::string& sound : _playOnClick) {
        if (!sound.empty())
            AudioPlaybackManager::PlayFxSfxAudio(sound, 0);
    }
    _listenForClicks = StartRoutine(ListenForClicks());
}

Routine MainMenuEasterEggs::ListenForClicks() {
    // Keeps the click that started the surprise from ending it at once.
    co_await WaitSeconds(0.5f);
    // A finger counts also when it has come before.
    co_await WaitUntil([this] {
        const bool isTouched = Touches::Count() > 0 && !UiInputController::IsCovered(Object());
        // While the pointer is over the object nothing is hidden, as a click there starts the
        // surprise again.
        return !_isMouseOver && (isTouched || UiInputController::HearsPress(*this));
    });
    Hide();
}

bool MainMenuEasterEggs::HandleEscape() {
    Hide();
    return false;
}

void MainMenuEasterEggs::Hide() {
    for (const Ref<SceneObject>& surprise : _showOnClick)
        surprise->SetActive(false);
    for (const std::string& sound : _playOnClick) {
        if (!sound.empty())
            AudioPlaybackManager::FadeOutEvent(sound);
    }
}
