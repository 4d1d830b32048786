#pragma once

#include "config/cards/CardReferences.h"
#include "config/effects/Enchantment.h"
#include "rules/effects/ActionArguments.h"

// Offer cards that are not in the match, and make the one that was chosen.
namespace PlayerActions {

struct BuildCustomUiCards : IPlayerAction {
    PLAYER_ACTION(BuildCustomUiCards, BuildCustomUiCards)

    bool RandomizeOrder = true;
    bool EnforceUniqueness = true;
    std::vector<NamedEditorCardReference> Choices;
    FailureCard FailureCase;
};

struct Fabricate : IPlayerAction {
    PLAYER_ACTION(Fabricate, Fabricate)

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
};

// Its choices must be those of the `Fabricate` that rolled.
struct CompleteFabricate : IPlayerAction {
    PLAYER_ACTION(CompleteFabricate, CompleteFabricate)

    EditorCardReference CardRef;
    int32_t powerChoiceIndex = 0;
    int32_t enchantChoiceIndex = 0;
    std::vector<AttributeType> KeywordChoices;
    std::vector<Ptr<Enchantment>> EnchantChoices;
};

}  // namespace PlayerActions
