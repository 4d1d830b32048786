#include "app/MainMenu.h"

#include "audio/AudioPlaybackManager.h"
#include "ui/animation/AnimationUtils.h"

DESCRIBE(MainMenu) {
    FIELD(_startMenu);
}

void MainMenu::Enabled() {
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::MainMenuState);
    AnimationUtils::PlayStandardInAnimation(*_startMenu);
}

void MainMenu::Disabled() {
    if (_startMenu)
        _startMenu->SetActive(false);
}
