#pragma once

#include "config/cards/CardReferences.h"
#include "rules/effects/ActionArguments.h"

namespace PlayerActions {

// Offers cards that are not in the match.
struct BuildCustomUiCards : IPlayerAction {
    PLAYER_ACTION(BuildCustomUiCards, BuildCustomUiCards)

    bool RandomizeOrder = true;
    bool EnforceUniqueness = true;
    std::vector<NamedEditorCardReference> Choices;
    FailureCard FailureCase;

    // The cards with these ids come before the choices.
    void StaticExecute(const ActionArguments& arguments, std::vector<int32_t> currentCardIdList = {}) const;
};

}  // namespace PlayerActions
