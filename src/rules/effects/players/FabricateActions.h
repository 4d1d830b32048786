#pragma once

#include "config/cards/CardReferences.h"
#include "config/effects/Enchantment.h"
#include "rules/effects/ActionArguments.h"

// Offer cards that are not in the match, and make the one that was chosen.
namespace PlayerActions {

struct BuildCustomUiCards : IPlayerAction {
    DESCRIBED(BuildCustomUiCards, IPlayerAction)

    bool RandomizeOrder = true;
    bool EnforceUniqueness = true;
    std::vector<NamedEditorCardReference> Choices;
    FailureCard FailureCase;

    CardFxAction GetFxActionType() const override { return CardFxAction::BuildCustomUiCards; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

struct Fabricate : IPlayerAction {
    DESCRIBED(Fabricate, IPlayerAction)

    static constexpr int32_t NumPowersToChoose = 3;
    static constexpr int32_t NumEnchantsToChoose = 3;
    // Bits for each value of a roll.
    static constexpr int32_t EncodePowerOfTwo = 5;
    static constexpr int32_t MaxEncodeValue = 31;

    EditorCardReference LowCardRef;
    EditorCardReference MidCardRef;
    EditorCardReference HighCardRef;
    int32_t MinPower = 1;
    int32_t MaxPower = 10;
    // At most one power of this height is offered.
    int32_t HighLevelMark = 8;
    std::vector<AttributeType> KeywordChoices;
    std::vector<Ptr<Enchantment>> EnchantChoices;

    CardFxAction GetFxActionType() const override { return CardFxAction::Fabricate; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

// Its choices must be those of the `Fabricate` that rolled.
struct CompleteFabricate : IPlayerAction {
    DESCRIBED(CompleteFabricate, IPlayerAction)

    EditorCardReference CardRef;
    int32_t powerChoiceIndex = 0;
    int32_t enchantChoiceIndex = 0;
    std::vector<AttributeType> KeywordChoices;
    std::vector<Ptr<Enchantment>> EnchantChoices;

    CardFxAction GetFxActionType() const override { return CardFxAction::CompleteFabricate; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

}  // namespace PlayerActions
