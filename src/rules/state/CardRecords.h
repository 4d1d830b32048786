#pragma once

#include <vector>

#include "config/cards/Mechanics.h"
#include "config/match/MatchIds.h"

enum class SanitizeRule : int32_t;

// What a card or player holds of an attribute. Without it, the value is 0.
struct CardAttributeQueryResult {
    int32_t Value = 0;
    bool HasAttribute = false;

    friend bool operator==(const CardAttributeQueryResult&, const CardAttributeQueryResult&) = default;
};

// What a change of health may do. By default it leaves the dying alone.
struct HealthChangeRules {
    bool AllowHealingOnDying = false;
    bool AllowOverkill = false;
    bool CombatDamage = false;
};

// How a card comes to be covered.
struct CoverRules {
    bool ExpiresAtStartOfTurn = false;
    // The card takes over the cover of the one that it was before, which counts for no quest.
    bool IsOnTransform = false;
};

// What a link between two cards means. A numbered member is free for the card family that needs one.
ENUM(LinkType, int32_t, Link0, Link1, Link2, Link3, Link4, Link5, Link6, Link7, Link8, Link9, DamageRedirection, Link11,
     Link12, Link13, SharedDoubleCard, Link15);

ENUM(LinkBreakReasons, int32_t, None = 0, LeftBoard = 1 << 0, Transformed = 1 << 1, Silenced = 1 << 2,
     SwitchedOwners = 1 << 3, Editor = 1 << 4, LeftHand = 1 << 5);
// The reasons that a link survives; each has the bit of its reason.
ENUM(LinkBreakExceptions, int32_t, NoExceptions = 0, LeftBoard = 1 << 0, Transformed = 1 << 1, Silenced = 1 << 2,
     SwitchedOwners = 1 << 3);

// What a new link hides, and what its ends survive.
struct LinkRules {
    bool HiddenFromOwner = false;
    bool HiddenFromOpponent = false;
    LinkBreakExceptions SourceExceptions = LinkBreakExceptions::NoExceptions;
    LinkBreakExceptions TargetExceptions = LinkBreakExceptions::NoExceptions;
};

// One end of a link between two cards; the other card holds the other end.
struct LinkedCard {
    NESTED_ENUM(LinkRole, int32_t, Source, Target);

    LinkRole Role = LinkRole::Source;
    ::LinkType LinkType = ::LinkType::Link0;
    CardNetUid LinkedToNetId;
    PlayerUniqueId LinkOwnerNetId;
    bool HiddenFromOwner = false;
    bool HiddenFromOpponent = false;
    LinkBreakExceptions BreakExceptions = LinkBreakExceptions::NoExceptions;

    bool IsLinkTarget() const { return Role == LinkRole::Target; }
    // For history items about the link.
    SanitizeRule WhoMustNotSee() const;
    bool BreaksFor(LinkBreakReasons reason) const {
        return (static_cast<int32_t>(BreakExceptions) & static_cast<int32_t>(reason)) == 0;
    }
};

// A text shown beside a card.
struct ServerCardHanger {
    LocalizedHangerInformation HangerText;
    bool RemoveOnDiscard = false;
    bool RemoveOnLeavingBoard = false;
    // The card that granted it, if any.
    UniqueResourceReference SourceCardReference;
    // Set when the text is about the link to this card, and goes with the link.
    CardInstanceId LinkedTo;
};

// How far a card has come in one treasure hunt.
struct HuntState {
    TreasureHuntType HuntType = TreasureHuntType::None;
    // One counter for each step.
    std::vector<int32_t> HuntSuccesses;
    bool HuntComplete = false;
};
