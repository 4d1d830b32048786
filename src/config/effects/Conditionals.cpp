/*
 * The six test interfaces have no fields to list; only the decision has some, its type and two
 * test lists.
 */
#include "config/effects/Conditionals.h"

DESCRIBE(ICardConditionalExpression) {}
DESCRIBE(IPlayerConditionalExpression) {}
DESCRIBE(ILaneConditionalExpression) {}
DESCRIBE(ILaneCardConditionalExpression) {}
DESCRIBE(ICollectionConditionalExpression) {}
DESCRIBE(ITriggerConditionalExpression) {}
DESCRIBE(DecisionConditionalExpression, DecisionType, CardConditionalExpressions, LaneConditionalExpressions);
