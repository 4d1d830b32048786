/*
 * Keeps one list of cards per event type, sorted by instance id, so that adding, removing and
 * finding the next listener are binary searches.
 */
#include "rules/state/TriggerListeners.h"

#include <algorithm>

#include "rules/state/ServerCard.h"

static int32_t OrderOfCreation(const ServerCard* card) {
    return card->InstanceId.Id;
}

void TriggerListeners::Update(ServerCard& card, const Types& before, const Types& now) {
    if (before == now)
        return;
    for (size_t type = 0; type < NumTypes; type++) {
        if (before[type] == now[type])
            continue;
        CardList& cards = _cards[type];
        // Removal relies on before matching the lists: a card whose bit was set must stand at this
        // place.
        auto place = std::ranges::lower_bound(cards, card.InstanceId.Id, {}, OrderOfCreation);
        if (now[type])
            cards.insert(place, &card);
        else
            cards.erase(place);
    }
}

const CardList& TriggerListeners::For(EffectTriggerType type) const {
    static const CardList Nobody;
    auto index = static_cast<size_t>(type);
    return index < NumTypes ? _cards[index] : Nobody;
}

ServerCard* TriggerListeners::FindNext(EffectTriggerType type, CardInstanceId previous) const {
    const CardList& cards = For(type);
    // The previous card need not be listed any more: after 5 in 3, 7, 9 comes 7.
    auto next = std::ranges::upper_bound(cards, previous.Id, {}, OrderOfCreation);
    return next == cards.end() ? nullptr : *next;
}
