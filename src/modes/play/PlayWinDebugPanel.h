#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Event.h"

// For testers, in the play window: a match on this device, with any scenario and any deck for the computer. Left
// Control + Q shows it.
class PlayWinDebugPanel : public Component {
    DESCRIBED(PlayWinDebugPanel, Component)

public:
    Event<> OnCreateMatch;

    // To be called once the player's decks are known.
    void UpdateUi();

private:
    void Created() override;
    void Destroyed() override;
    void ListScenarios();
    void ListOpponentDecks();
    void HandleOnOpponentDeck(int index);
    void BuildOpponentDeck(int index);
    void HandleOnPlaySolo();

    Ref<SceneObject> _controls;
    Ref<Dropdown> AiDebugDeckSelect;
    Ref<Dropdown> DebugScenarioSelect;
    Ref<Button> DebugPlaySoloButton;
    Ref<Button> DebugCreateMatchButton;
    Ref<Toggle> DebugDisableAi;
    Ref<Toggle> DebugShowAll;

    // The player's own decks, then "AI^name^difficulty".
    std::vector<std::string> _aiDeckOptions;
    int32_t _cheatHandle = 0;
};
