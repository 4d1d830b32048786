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

    // It hides by itself after two seconds.
    void Show();
    void Hide();
};

// The coin with a player's portrait, which is tossed for the first turn.
class MatchIntroCoinUi : public Component {
    DESCRIBED(MatchIntroCoinUi, Component)

public:
    Ref<SceneObject> Coin;
    Ref<MeshRenderer> avatarImage;
    // In the world: the avatar that it flies to, and where it lay at first.
    Vector3 Origin;
    Vector3 LoadPosition;
    Ref<SceneObject> FirstUi;
    std::vector<Ref<MeshRenderer>> CardBacks;
};
