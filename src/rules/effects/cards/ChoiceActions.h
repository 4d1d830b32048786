#pragma once

#include "config/effects/Enchantment.h"
#include "rules/effects/ActionArguments.h"

// Offer cards for a choice, and act on the answer.
namespace CardActions {

struct PrepareAssemble : ICardAction {
    DESCRIBED(PrepareAssemble, ICardAction)

    std::vector<Ptr<Enchantment>> Choices;

    CardFxAction GetFxActionType() const override { return CardFxAction::Assemble; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct PrepareDrawFromDeck : ICardAction {
    DESCRIBED(PrepareDrawFromDeck, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;

    // Negative when `lhs` comes first.
    static int32_t SortComparison(const ServerCard& lhs, const ServerCard& rhs);
};

struct PrepareChooseFromGraveyard : ICardAction {
    DESCRIBED(PrepareChooseFromGraveyard, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct BuildCustomUiServerCards : ICardAction {
    DESCRIBED(BuildCustomUiServerCards, ICardAction)

    bool RandomizeOrder = true;
    bool EnforceUniqueness = true;
    bool ShowCardWithBuffs = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::BuildCustomUiCards; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

// Offers two creatures, one from each deck, joined into one.
struct PrepareFerrowin : ICardAction {
    DESCRIBED(PrepareFerrowin, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::PrepOssivant; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct ResolveFerrowin : ICardAction {
    DESCRIBED(ResolveFerrowin, ICardAction)

    int32_t ChosenIndex = -1;
    LocalizedStringKey HangerTitle;
    LocalizedStringKey HangerBody;

    CardFxAction GetFxActionType() const override { return CardFxAction::CreateToken; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

}  // namespace CardActions
