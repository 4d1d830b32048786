#pragma once

#include <vector>

#include "base/Math.h"
#include "engine/Component.h"
#include "match/hud/players/PlayerNameplate.h"

// The banner with both players that opens a match.
class MatchIntroWin : public Component {
    DESCRIBED(MatchIntroWin, Component)

public:
    Ref<PlayerNameplate> MyInfoPanel;
    Ref<PlayerNameplate> UrInfoPanel;
    Ref<SceneObject> BonusMatchUi;

    // It hides by itself.
    void Show();
    // After two seconds.
    void Hide();
};

// The coin with a player's portrait, which is tossed for the first turn.
class MatchIntroCoinUi : public Component {
    DESCRIBED(MatchIntroCoinUi, Component)

public:
    Ref<SceneObject> Coin;
    Ref<MeshRenderer> avatarImage;
    // Where it flies to, in the world: to the avatar of its side.
    Vector3 Origin;
    // Where it lay at first, in the world.
    Vector3 LoadPosition;
    // Marks the player who begins.
    Ref<SceneObject> FirstUi;
    std::vector<Ref<MeshRenderer>> CardBacks;
};
