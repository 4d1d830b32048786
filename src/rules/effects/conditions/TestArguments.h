/*
 * Gives the condition tests a common frame. The engine calls `Evaluate` with a subject and
 * separate argument objects; the bases seal that method, deal with a null subject, bundle the
 * arguments into `TestArguments` and pass a reference to `Test`, which is all that a concrete test
 * writes. `Compare` and `Answers` then turn a measured number or a found property into the result
 * that content asked for. Lane and trigger tests have no such base and implement `Evaluate`
 * themselves.
 */
#pragma once

#include "config/effects/Conditionals.h"
#include "rules/effects/ConditionalArguments.h"

// `LessThan` means that what the test measures is less than what content configures.
ENUM(ComparisonType, int32_t, LessThan, LessThanOrEqualTo, EqualTo, GreaterThanOrEqualTo, GreaterThan);

// The order of the operands matters: 3 measured against 5 configured passes `LessThan`, the
// reverse does not.
bool Compare(int32_t measured, ComparisonType is, int32_t configured);

// Whether a property is asked for or its absence.
ENUM(IsOrNot, int32_t, Is, IsNot);
// This and the enumerations below keep the asking member first, as `Answers` goes by position and
// not by name.
ENUM(IsInOrNot, int32_t, IsIn, NotIn);
ENUM(HasOrNot, int32_t, Has, HasNot);
ENUM(DidOrNot, int32_t, Did, DidNot);
ENUM(DoesOrNot, int32_t, Does, DoesNot);
ENUM(WasOrNot, int32_t, Was, WasNot);

// For any enumeration whose first member asks for the property and whose second asks for its absence.
template <DescribedEnum E>
bool Answers(E requirement, bool hasProperty) {
    // A value other than the first two fails whether or not the property is there.
    return requirement == E(0) ? hasProperty : requirement == E(1) && !hasProperty;
}

// What a test may look at besides its subject.
struct TestArguments {
    // These are references, so a `TestArguments` must not outlive the call that it was built for.
    const CardConditionalArguments& Cards;
    const PlayerConditionalArguments& Players;
    const TriggerConditionalArguments& Trigger;
};

// The bases of the tests. Without a subject a test fails, unless it says otherwise.

struct CardTest : ICardConditionalExpression {
    DESCRIBED(CardTest, ICardConditionalExpression)

    bool Evaluate(ServerCard* lhs, const CardConditionalArguments& arguments,
                  const PlayerConditionalArguments& playerArguments,
                  const TriggerConditionalArguments& triggerArguments) const final {
        // The braces fill `TestArguments` by position, so their order must follow its fields:
        // cards, players, trigger.
        return lhs ? Test(*lhs, {arguments, playerArguments, triggerArguments}) : WithoutSubject();
    }

protected:
    virtual bool Test(const ServerCard& lhs, const TestArguments& arguments) const = 0;
    // Override this for a test that should pass when there is no card.
    virtual bool WithoutSubject() const { return false; }
};

struct PlayerTest : IPlayerConditionalExpression {
    DESCRIBED(PlayerTest, IPlayerConditionalExpression)

    bool Evaluate(PlayerState* lhs, const PlayerConditionalArguments& arguments,
                  const CardConditionalArguments& cardArguments, const TriggerConditionalArguments& triggerArguments,
                  PlayerConditionalLog& log) const final {
        // The parameters arrive with the player arguments first and are swapped here to fit the
        // fields. A null player fails, with no hook to change that.
        return lhs && Test(*lhs, {cardArguments, arguments, triggerArguments}, log);
    }
    // Silent by default; a test that announces its outcome overrides this.
    void ReportResult(PlayerConditionalLog&, bool) const override {}

protected:
    virtual bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const = 0;
};

struct CollectionTest : ICollectionConditionalExpression {
    DESCRIBED(CollectionTest, ICollectionConditionalExpression)

    bool Evaluate(const Card* lhs, const CardConditionalArguments& arguments,
                  const PlayerConditionalArguments& playerArguments,
                  const TriggerConditionalArguments& triggerArguments) const final {
        return lhs && Test(*lhs, {arguments, playerArguments, triggerArguments});
    }

protected:
    virtual bool Test(const Card& lhs, const TestArguments& arguments) const = 0;
};

// These stand at the top of a test.
#define CARD_TEST(T)       \
    DESCRIBED(T, CardTest) \
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;

// Used in a struct, this makes `Test` public there, although the base keeps it protected.
#define PLAYER_TEST(T)       \
    DESCRIBED(T, PlayerTest) \
    bool Test(const PlayerState& lhs, const TestArguments& arguments, PlayerConditionalLog& log) const override;

#define COLLECTION_TEST(T)       \
    DESCRIBED(T, CollectionTest) \
    bool Test(const Card& lhs, const TestArguments& arguments) const override;

// Overrides `Evaluate` directly. The lane comes by reference, so there is no null subject to deal
// with.
#define LANE_TEST(T)                                                                                                \
    DESCRIBED(T, ILaneConditionalExpression)                                                                        \
    bool Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,                             \
                  const CardConditionalArguments& cardArguments, const PlayerConditionalArguments& playerArguments) \
        const override;

#define TRIGGER_TEST(T)                         \
    DESCRIBED(T, ITriggerConditionalExpression) \
    bool Evaluate(const TriggerConditionalArguments& arguments) const override;
