#pragma once

#include <vector>

#include "cards/ClientCard.h"
#include "cards/ClientPlayerState.h"
#include "engine/Event.h"
#include "engine/Ref.h"

class Card3D;
struct CardBackData;

// What a card asks of the match that it is part of. The board answers; in menus there is nobody to ask.
class CardSurroundings {
public:
    using Cards = std::vector<Ptr<ClientCard>>;

    virtual ~CardSurroundings() = default;

    // Raised by each object that shows a card, the enlarged copy included.
    Event<Card3D&> OnCardRefreshed;

    virtual bool BelongsToLocalPlayer(const ClientCard& card) const = 0;
    // The enlarged copy of some card; none while there is none to see.
    virtual Ref<Card3D> FindEnlargedCard() const = 0;
    virtual Cards FindItemsOf(const ClientCard& bearer) const = 0;

    // --- Of the card's owner ---

    // None before the owner is on the board.
    virtual Ptr<ClientPlayerState> FindOwnerPlayerState(const ClientCard& card) const = 0;
    virtual Ptr<CardBackData> FindOwnersCardBack(const ClientCard& card) const = 0;
    // The owner's cards in the discard pile or in play.
    virtual Cards FindOwnersCards(const ClientCard& card, GameZoneName zone) const = 0;
};
