#pragma once

#include <vector>

#include "cards/ClientCard.h"
#include "engine/Bound.h"

class Card3D;

// One stay at the table of packs.
class PackVisit : public Referable {
    DESCRIBED(PackVisit)

public:
    // What the pack that was opened last has brought.
    std::vector<Ptr<ClientCard>> DeliveredCards;
    std::vector<Ref<Card3D>> CardsToOpen;
    // Counts the reveal effects that have not ended yet, also those that have not begun.
    size_t CardsToOpenCount = 0;
    // True from the moment when the player wants to leave.
    bool IsLeaving = false;

    // For services and dialogs: an answer that comes when the player is leaving, or has left, does nothing.
    template <class Callable>
    auto WhileThere(Callable callable) {
        return Bound(this, [this, callable = std::move(callable)]<class... Arguments>(Arguments&&... arguments) {
            if (!IsLeaving)
                callable(std::forward<Arguments>(arguments)...);
        });
    }
};
