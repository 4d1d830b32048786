#pragma once

#include "config/cards/AttributeType.h"
#include "config/cards/CardSubtype.h"
#include "config/effects/Roles.h"
#include "config/match/MatchIds.h"
#include "rules/state/MatchLists.h"

class HistoryLog;
class ServerCardCatalog;

// The cards, players, lanes and numbers that one evaluation may look at. Each may be none.

struct CardConditionalArguments {
    ServerCardCatalog* CardCatalog = nullptr;
    // Whose effect is tested or run.
    ServerCard* SelfCard = nullptr;
    // Who set the event off, and whom it happened to.
    ServerCard* InciterCard = nullptr;
    ServerCard* EventTargetCard = nullptr;
    // What the player chose: as a target, and in a window.
    ServerCard* DecisionTargetCard = nullptr;
    ServerCard* CustomUITargetCard = nullptr;
    LaneIdentifier LaneDecision = LaneIdentifier::GetInvalid();

    ServerCard* GetEventRoleCard(CardRole role) const;
};

struct PlayerConditionalArguments {
    ServerCardCatalog* CardCatalog = nullptr;
    PlayerState* SelfPlayerState = nullptr;
    PlayerState* InciterPlayerState = nullptr;
    PlayerState* EventTargetPlayerState = nullptr;
    PlayerState* DecisionTargetPlayerState = nullptr;
    PlayerState* OpponentPlayerState = nullptr;

    PlayerState* GetEventRolePlayerState(PlayerRole role) const;
    // The player in the place of that card; none for `CustomUITarget`.
    PlayerState* GetEventRolePlayerState(CardRole role) const;
};

struct LaneConditionalArguments {
    ServerCardCatalog* CardCatalog = nullptr;
    LaneIdentifier SelfLane = LaneIdentifier::GetInvalid();
    LaneIdentifier DecisionLane = LaneIdentifier::GetInvalid();

    LaneIdentifier GetEventRoleLaneState(LaneRole role) const;
};

struct TriggerConditionalArguments {
    int32_t TriggerValue = 0;
    AttributeType TriggerAttribute = AttributeType::None;
    // The lane whose own effect runs, -1 for none.
    int32_t ActingLaneIndex = -1;
    int32_t ActingLaneType = -1;
};

// Where player tests report how they went. Without a history or an acting card nobody hears of it.
struct PlayerConditionalLog {
    ::HistoryLog* HistoryLog = nullptr;
    ServerCard* ActingCard = nullptr;
    // The subtypes that the tests of one check have found so far.
    std::vector<CardSubtype> TestSuccessSubtypes;

    bool IsSilent() const { return !HistoryLog || !ActingCard; }
};
