#pragma once

#include "cards/hangers/CardHangers.h"

class Card3D;

// Explains a card in boxes beside it: its keywords, what it carries, and what it speaks of.
class CardHangersController {
public:
    void Initialize(Ref<CardHangers> cardHangers);

    // Beside `optRect` if there is one, else beside the card. `componentCardIndex` names the half of a double card.
    void ShowInMatch(Card3D& card, const CardSurroundings* surroundings, Ref<Rectangle> optRect,
                     int32_t componentCardIndex);
    // Does nothing unless the boxes of this card stand there, or are about to.
    void RefreshInMatch(Card3D& card, const CardSurroundings& surroundings);
    // Outside of a match, only what is printed on the card is explained.
    void ShowOutsideOfMatch(int32_t cardId, Rectangle& cardRect, CardHangers::Options options);
    void ShowOutsideOfMatch(Card3D& card, int32_t componentCardIndex, CardHangers::Options options);
    void Hide();

private:
    Ref<CardHangers> _cardHangers;
    // What the boxes stand beside in a match.
    Ref<Card3D> _explained;
    int32_t _explainedHalf = 0;
};
