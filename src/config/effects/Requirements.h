/*
 * Declares the conditions that content attaches to cards and effects, one interface for each kind
 * of subject. Each names its subject through an Lhs method, exposes the underlying test from
 * Conditionals.h, and answers IsRequirementMet from the arguments of the current situation. The
 * two structs at the end group such requirements for attacking and for playing a card.
 */
#pragma once

#include "config/effects/Conditionals.h"
#include "config/effects/Roles.h"

// A requirement is a test together with the role of its subject. A list of them holds when every one does; an empty
// list holds.

struct ICardRequirement : Record {
    DESCRIBED(ICardRequirement, Record)
    virtual bool IsRequirementMet(const CardConditionalArguments& arguments,
                                  const PlayerConditionalArguments& playerArguments,
                                  const TriggerConditionalArguments& triggerArguments) const = 0;
    // The role, not the card itself: which card fills it depends on the arguments of each check.
    virtual CardRole LhsCard() const = 0;
    // Returns a reference, so an implementation must always have a test to give, and must keep it
    // alive while callers use it.
    virtual const ICardConditionalExpression& GetConditionalExpression() const = 0;
};

// Takes a log, unlike the other requirements, because the player test it wraps writes to one and
// reports its result from it.
struct IPlayerRequirement : Record {
    DESCRIBED(IPlayerRequirement, Record)
    virtual bool IsRequirementMet(PlayerConditionalLog& log, const PlayerConditionalArguments& arguments,
                                  const CardConditionalArguments& cardArguments,
                                  const TriggerConditionalArguments& triggerArguments) const = 0;
    virtual PlayerRole LhsPlayer() const = 0;
    virtual const IPlayerConditionalExpression& GetConditionalExpression() const = 0;
};

// Gets no trigger arguments, so a lane requirement cannot depend on the event that fired.
struct ILaneRequirement : Record {
    DESCRIBED(ILaneRequirement, Record)
    virtual bool IsRequirementMet(const LaneConditionalArguments& arguments,
                                  const CardConditionalArguments& cardArguments,
                                  const PlayerConditionalArguments& playerArguments) const = 0;
    virtual LaneRole LhsLane() const = 0;
    virtual const ILaneConditionalExpression& GetConditionalExpression() const = 0;
};

struct ITriggerRequirement : Record {
    DESCRIBED(ITriggerRequirement, Record)
    virtual bool IsRequirementMet(const TriggerConditionalArguments& arguments) const = 0;
    // The wrapped test takes no subject of its own, only the trigger arguments, so this is the
    // only place that names the card.
    virtual CardRole LhsCard() const = 0;
    virtual const ITriggerConditionalExpression& GetConditionalExpression() const = 0;
};

struct ILaneCardRequirement : Record {
    DESCRIBED(ILaneCardRequirement, Record)
    virtual bool IsRequirementMet(const CardConditionalArguments& arguments) const = 0;
    // A lane type instead of a role. The wrapped test also wants a lane index, which this
    // interface does not expose.
    virtual CardLaneType LhsLaneType() const = 0;
    virtual const ILaneCardConditionalExpression& GetConditionalExpression() const = 0;
};

// What must hold for a card to attack.
struct AttackCardRequirements : Record {
    DESCRIBED(AttackCardRequirements, Record)

    std::vector<Ptr<IPlayerRequirement>> PlayerRequirements;
    // The three lists are separate because each kind of requirement takes different arguments. One
    // left empty adds no condition.
    std::vector<Ptr<ICardRequirement>> CardRequirements;
    std::vector<Ptr<ILaneRequirement>> LaneRequirements;
};

// What must hold for a card to be played, or betrayed.
struct PlayCardRequirements : Record {
    DESCRIBED(PlayCardRequirements, Record)

    std::vector<Ptr<IPlayerRequirement>> PlayerRequirements;
};
