/*
 * Settles the numeric comparisons of the tests and describes their base classes, which have no
 * fields to list.
 */
#include "rules/effects/conditions/TestArguments.h"

DESCRIBE(CardTest) {}
DESCRIBE(PlayerTest) {}
DESCRIBE(CollectionTest) {}

bool Compare(int32_t measured, ComparisonType is, int32_t configured) {
    switch (is) {
        case ComparisonType::LessThan:
            return measured < configured;
        case ComparisonType::LessThanOrEqualTo:
            return measured <= configured;
        case ComparisonType::EqualTo:
            return measured == configured;
        case ComparisonType::GreaterThanOrEqualTo:
            return measured >= configured;
        case ComparisonType::GreaterThan:
            return measured > configured;
    }
    // Reached only with a value outside the enumeration, for which no comparison holds.
    return false;
}
