#pragma once

#include <vector>

#include "base/Math.h"
#include "engine/Asset.h"
#include "engine/Component.h"

class Image;
class Label;
class MeshRenderer;
class Sprite;
struct MatchPlayerData;

// One player on the banner that opens a match.
class MatchIntroPlayerUi : public Component {
    DESCRIBED(MatchIntroPlayerUi, Component)

public:
    // Name, title and the colours of the deck.
    void Show(const MatchPlayerData& data);

private:
    Ref<Label> NameLbl;
    Ref<Label> TitleLbl;
    Ref<Image> TitleBanner;
    // By rarity; the last one is also that of all higher ones.
    std::vector<Asset<Sprite>> TitleBannerSprites;
    // Each below an object of its own.
    std::vector<Ref<Image>> DeckTypes;
};

class MatchIntroWin : public Component {
    DESCRIBED(MatchIntroWin, Component)

public:
    Ref<MatchIntroPlayerUi> MyInfoPanel;
    Ref<MatchIntroPlayerUi> UrInfoPanel;
    Ref<SceneObject> BonusMatchUi;

    // It goes by itself after a while.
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
