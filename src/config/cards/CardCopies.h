#pragma once

#include <algorithm>
#include <cstdint>

// Copies of one card, plain and premium ones.
struct CardCopies {
    int64_t Regular = 0;
    int64_t Premium = 0;

    int64_t Total() const { return Regular + Premium; }
    int64_t Of(bool isPremium) const { return isPremium ? Premium : Regular; }
};

// What a deck holds of a card once some copies were melted: where those of one kind are missing, it takes spare ones of
// the other kind.
inline CardCopies ReplaceMelted(CardCopies inDeck, CardCopies owned) {
    auto replaceable = [](int64_t missing, int64_t spare) { return std::max<int64_t>(0, std::min(missing, spare)); };
    const int64_t toPremium = replaceable(inDeck.Regular - owned.Regular, owned.Premium - inDeck.Premium) -
                              replaceable(inDeck.Premium - owned.Premium, owned.Regular - inDeck.Regular);
    return {inDeck.Regular - toPremium, inDeck.Premium + toPremium};
}
