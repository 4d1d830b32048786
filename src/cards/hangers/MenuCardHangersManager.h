#pragma once

#include "cards/hangers/CardHangersController.h"
#include "engine/Asset.h"
#include "engine/Singleton.h"

// Explains the cards that the menus show. Without `instant` the boxes come after a moment.
class MenuCardHangersManager : public Singleton<MenuCardHangersManager> {
    DESCRIBED(MenuCardHangersManager, Component)

public:
    // `spared` is an area of the screen that the boxes leave free, if they can.
    void ShowCardHangers(int32_t cardId, Rectangle& cardRect, bool instant = false,
                         const std::optional<Rect>& spared = {});
    // A side of -1 or 1 is the card's left or right, 0 the one towards the middle of the screen.
    void ShowCardHangers(Card3D& card, int32_t componentCardIndex, bool instant, int side,
                         const std::optional<Rect>& spared = {});
    void HideCardHangers() { _cardHangersController.Hide(); }

private:
    // The panel is made when it is first needed.
    CardHangersController& Controller();

    Asset<ObjectTemplate> CardHangersPrefab;

    CardHangersController _cardHangersController;
    Ref<CardHangers> _panel;
};
