#pragma once

#include "config/effects/Enchantment.h"
#include "rules/effects/ActionArguments.h"

// Offer cards for a choice, and act on the answer.
namespace CardActions {

struct PrepareAssemble : ICardAction {
    CARD_ACTION(PrepareAssemble, Assemble)

    std::vector<Ptr<Enchantment>> Choices;
};

struct PrepareDrawFromDeck : ICardAction {
    CARD_ACTION(PrepareDrawFromDeck, Invalid)

    // Negative when `lhs` comes first.
    static int32_t SortComparison(const ServerCard& lhs, const ServerCard& rhs);
};

struct PrepareChooseFromGraveyard : ICardAction {
    CARD_ACTION(PrepareChooseFromGraveyard, Invalid)
};

struct BuildCustomUiServerCards : ICardAction {
    CARD_ACTION(BuildCustomUiServerCards, BuildCustomUiCards)

    bool RandomizeOrder = true;
    bool EnforceUniqueness = true;
    bool ShowCardWithBuffs = false;
};

// Offers two creatures, one from each deck, joined into one.
struct PrepareFerrowin : ICardAction {
    CARD_ACTION(PrepareFerrowin, PrepOssivant)
};

struct ResolveFerrowin : ICardAction {
    CARD_ACTION(ResolveFerrowin, CreateToken)

    int32_t ChosenIndex = -1;
    LocalizedStringKey HangerTitle;
    LocalizedStringKey HangerBody;
};

}  // namespace CardActions
