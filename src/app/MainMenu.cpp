/*
 * Starts the menu music, animates the start menu in and then asks for server messages, whose
 * callback starts polling and may switch to another state.
 */
#include "app/MainMenu.h"

#include "app/prompts/ServerMessagesHandler.h"
#include "audio/AudioPlaybackManager.h"
#include "ui/animation/AnimationUtils.h"

DESCRIBE(MainMenu) {
    FIELD(_startMenu);
}

void MainMenu::Enabled() {
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::MainMenuState);
    AnimationUtils::PlayStandardInAnimation(*_startMenu);
    ServerMessagesHandler::Instance()->HandleServerMessages([self = Ref(this)](const std::string& nextState) {
        ServerMessagesHandler::Instance()->BeginPolling();
        // The menu may be gone when the callback runs; an empty name keeps the current state.
        if (self && !nextState.empty())
            self->ChangeState(nextState);
    });
}

void MainMenu::Disabled() {
    if (_startMenu)
        _startMenu->SetActive(false);
}
