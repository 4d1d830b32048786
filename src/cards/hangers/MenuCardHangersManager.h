#pragma once

#include "cards/hangers/CardHangersController.h"
#include "engine/Asset.h"
#include "engine/Singleton.h"

// Explains the cards that the menus show.
class MenuCardHangersManager : public Singleton<MenuCardHangersManager> {
    DESCRIBED(MenuCardHangersManager, Component)

public:
    void ShowCardHangers(int32_t cardId, Rectangle& cardRect, const CardHangers::Options& options);
    void ShowCardHangers(Card3D& card, int32_t componentCardIndex, const CardHangers::Options& options);
    void HideCardHangers() { _cardHangersController.Hide(); }

private:
    // The panel is made when it is first needed.
    CardHangersController& Controller();

    Asset<ObjectTemplate> CardHangersPrefab;

    CardHangersController _cardHangersController;
    Ref<CardHangers> _panel;
};
