#pragma once

#include <vector>

#include "config/cards/CardRarity.h"
#include "engine/Component.h"
#include "engine/draw/Sprite.h"

struct MatchPlayerData;

// A player's name, the title on its banner, and the colours of the deck.
class PlayerNameplate : public Component {
    DESCRIBED(PlayerNameplate, Component)

public:
    void Show(const MatchPlayerData& data);
    // In place of the interface's own icon for the deck's colour at that index.
    void SetColourIcon(size_t index, const Asset<Sprite>& icon);

private:
    Ref<Label> _nameLbl;
    Ref<Label> _titleLbl;
    Ref<Image> _titleBanner;
    std::vector<Ref<Image>> _iconImages;
    // Rarer titles get this one's banner.
    CardRarity _finestBanner = CardRarity::Legendary;
};
