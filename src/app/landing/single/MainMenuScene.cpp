/*
 * Fills the version label of a plain menu, requests its default decks on the first frame and hands
 * the exit button to the quit confirmation.
 */
#include "app/landing/single/MainMenuScene.h"

#include "engine/ui/Label.h"
#include "match/session/LockablePlayerDescriptions.h"
#include "services/core/SourceControlVersion.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(MainMenuScene, PlayerInfoText, GameInfoText);

void MainMenuScene::Created() {
    GameInfoText->SetText("version: " + SourceControlVersion::GetVersionString());
}

void MainMenuScene::FirstFrame() {
    constexpr const char* _aiOpponentDeckKey = "AiOpponentDeck";
    // One call for each key, the standard deck and the AI opponent's; both pass the same default
    // name.
    for (const char* key : {LockablePlayerDescriptions::_standardDeckKey, _aiOpponentDeckKey})
        LockablePlayerDescriptions::CreateDefaultDeck(key, LockablePlayerDescriptions::DefaultDeckName);
}

void MainMenuScene::OnExitGameButtonPressed() {
    SettingsManager::Instance()->ShowQuitConfirmationPopup();
}

void MainMenuScene::SetPlayerInfoText(const std::string& text) {
    PlayerInfoText->SetText(text);
}
