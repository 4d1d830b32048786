#include "cards/hangers/MenuCardHangersManager.h"

#include "cards/hangers/CardHangers.h"
#include "engine/content/ObjectTemplate.h"
#include "ui/windows/WinManager.h"

DESCRIBE(MenuCardHangersManager, CardHangersPrefab);

void MenuCardHangersManager::ShowCardHangers(int32_t cardId, Rectangle& cardRect, bool instant,
                                             const std::optional<Rect>& spared) {
    Controller().ShowOutsideOfMatch(cardId, cardRect, instant, spared);
}

void MenuCardHangersManager::ShowCardHangers(Card3D& card, int32_t componentCardIndex, bool instant, int side,
                                             const std::optional<Rect>& spared) {
    Controller().ShowOutsideOfMatch(card, componentCardIndex, instant, side, spared);
}

CardHangersController& MenuCardHangersManager::Controller() {
    if (!_panel) {
        _panel = SceneObject::Copy(CardHangersPrefab, WinManager::Instance()->GetCanvasTransform().Get())
                     ->GetComponent<CardHangers>();
        _cardHangersController.Initialize(_panel);
    }
    return _cardHangersController;
}
