#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Scenes.h"

// Drives a plain menu that stands in a scene of its own. In reserve.
class MainMenuScene : public Component {
    DESCRIBED(MainMenuScene, Component)

public:
    void OnPlayOnlineButtonPressed() { Scenes::Load("LobbyOnline"); }
    void OnPlaySoloButtonPressed() { Scenes::Load("Lobby"); }
    void OnDecksButtonPressed() { Scenes::Load("DeckEditor"); }
    void OnExitGameButtonPressed();
    void SetPlayerInfoText(const std::string& text);

private:
    void Created() override;
    void FirstFrame() override;

    Ref<Label> PlayerInfoText;
    Ref<Label> GameInfoText;
};
