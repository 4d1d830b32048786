#pragma once

#include <string>

#include "engine/Component.h"

// Drives a plain menu that stands in a scene of its own. In reserve.
class MainMenuScene : public Component {
    DESCRIBED(MainMenuScene, Component)

public:
    void OnPlayOnlineButtonPressed();
    void OnPlaySoloButtonPressed();
    void OnDecksButtonPressed();
    void OnExitGameButtonPressed();
    void SetPlayerInfoText(const std::string& text);

private:
    void Created() override;
    void FirstFrame() override;

    Ref<Label> PlayerInfoText;
    Ref<Label> GameInfoText;
};
