#pragma once

#include <optional>

#include "base/Math.h"
#include "engine/Ref.h"

class Card3D;
class CardHangers;
class CardSurroundings;
class Rectangle;

// Explains a card in boxes beside it: its keywords, what it carries, and what it speaks of.
class CardHangersController {
public:
    void Initialize(Ref<CardHangers> cardHangers);

    // Beside `optRect` if there is one, else beside the card. `componentCardIndex` names the half of a
    // double card.
    void ShowInMatch(Card3D& card, const CardSurroundings* surroundings, Ref<Rectangle> optRect,
                     int32_t componentCardIndex);
    // These tell only what is printed on the card, and cover nothing of an area that is to be spared.
    void ShowOutsideOfMatch(int32_t cardId, Rectangle& cardRect, bool instant, const std::optional<Rect>& spared);
    void ShowOutsideOfMatch(Card3D& card, int32_t componentCardIndex, bool instant, int side,
                            const std::optional<Rect>& spared);
    void Hide();

private:
    Ref<CardHangers> _cardHangers;
};
