/*
 * Translates the roles that content names into the card, player or lane that an evaluation was
 * given for them. A role that nobody filled comes back as null, or as the invalid lane, so callers
 * have to check what they get.
 */
#include "rules/effects/ConditionalArguments.h"

ServerCard* CardConditionalArguments::GetEventRoleCard(CardRole role) const {
    switch (role) {
        case CardRole::Self:
            return SelfCard;
        case CardRole::Inciter:
            return InciterCard;
        case CardRole::DecisionTarget:
            return DecisionTargetCard;
        case CardRole::EventTarget:
            return EventTargetCard;
        case CardRole::CustomUITarget:
            return CustomUITargetCard;
    }
    // Reached for a value outside the enum. Without a default label, the compiler can warn when a
    // new role has no case.
    return nullptr;
}

PlayerState* PlayerConditionalArguments::GetEventRolePlayerState(PlayerRole role) const {
    switch (role) {
        case PlayerRole::Self:
            return SelfPlayerState;
        case PlayerRole::Inciter:
            return InciterPlayerState;
        case PlayerRole::EventTarget:
            return EventTargetPlayerState;
        case PlayerRole::DecisionTarget:
            return DecisionTargetPlayerState;
        case PlayerRole::Opponent:
            return OpponentPlayerState;
    }
    return nullptr;
}

// Lets one card role find both a card and its player, as the empower count in `Amounts.cpp` needs.
PlayerState* PlayerConditionalArguments::GetEventRolePlayerState(CardRole role) const {
    switch (role) {
        case CardRole::Self:
            return SelfPlayerState;
        case CardRole::Inciter:
            return InciterPlayerState;
        case CardRole::DecisionTarget:
            return DecisionTargetPlayerState;
        case CardRole::EventTarget:
            return EventTargetPlayerState;
        case CardRole::CustomUITarget:
            return nullptr;
    }
    return nullptr;
}

LaneIdentifier LaneConditionalArguments::GetEventRoleLaneState(LaneRole role) const {
    switch (role) {
        case LaneRole::Self:
            return SelfLane;
        case LaneRole::DecisionTarget:
            return DecisionLane;
    }
    // Lanes are returned by value, so the invalid identifier does the work of null.
    return LaneIdentifier::GetInvalid();
}
