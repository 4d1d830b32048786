/*
 * Shows and hides the boxes for the menus through one controller, whose panel is copied from the
 * prefab into the window canvas when a show call finds none.
 */
#include "cards/hangers/MenuCardHangersManager.h"

#include "engine/content/ObjectTemplate.h"
#include "ui/windows/WinManager.h"

DESCRIBE(MenuCardHangersManager, CardHangersPrefab);

void MenuCardHangersManager::ShowCardHangers(int32_t cardId, Rectangle& cardRect, const CardHangers::Options& options) {
    Controller().ShowOutsideOfMatch(cardId, cardRect, options);
}

void MenuCardHangersManager::ShowCardHangers(Card3D& card, int32_t componentCardIndex,
                                             const CardHangers::Options& options) {
    Controller().ShowOutsideOfMatch(card, componentCardIndex, options);
}

CardHangersController& MenuCardHangersManager::Controller() {
    // Hiding does not pass through here, so it creates no panel. Initialize hides the fresh copy
    // before its first use.
    if (!_panel) {
        _panel = SceneObject::Copy(CardHangersPrefab, WinManager::Instance()->GetCanvasTransform().Get())
                     ->GetComponent<CardHangers>();
        _cardHangersController.Initialize(_panel);
    }
    return _cardHangersController;
}
