#include "cards/hangers/MenuCardHangersManager.h"

#include "cards/hangers/CardHangers.h"
#include "engine/content/ObjectTemplate.h"
#include "ui/windows/WinManager.h"

DESCRIBE(MenuCardHangersManager, CardHangersPrefab);

void MenuCardHangersManager::ShowCardHangers(int32_t cardId, Rectangle& cardRect, bool instant) {
    Controller().ShowOutsideOfMatch(cardId, cardRect, instant);
}

void MenuCardHangersManager::ShowCardHangers(Card3D& card, int32_t componentCardIndex, bool instant, int side) {
    Controller().ShowOutsideOfMatch(card, componentCardIndex, instant, side);
}

CardHangersController& MenuCardHangersManager::Controller() {
    if (!_panel) {
        _panel = SceneObject::Copy(CardHangersPrefab, WinManager::Instance()->GetCanvasTransform().Get())
                     ->GetComponent<CardHangers>();
        _cardHangersController.Initialize(_panel);
    }
    return _cardHangersController;
}
