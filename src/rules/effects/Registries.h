#pragma once

#include "config/effects/EffectActions.h"
#include "config/effects/Requirements.h"

// What authors of content may name, in the order in which it is offered to them. The rules themselves ask for none of
// these lists: a class that is missing here runs all the same. In reserve.

template <class Interface>
using ClassList = std::vector<Ptr<const Interface>>;

namespace CardActions {
const ClassList<ICardAction>& StaticClassList();
}
namespace PlayerActions {
const ClassList<IPlayerAction>& StaticClassList();
}
namespace CardRequirements {
const ClassList<ICardRequirement>& StaticClassList();
}
namespace PlayerRequirements {
const ClassList<IPlayerRequirement>& StaticClassList();
}
namespace LaneRequirements {
const ClassList<ILaneRequirement>& StaticClassList();
}
namespace TriggerRequirements {
const ClassList<ITriggerRequirement>& StaticClassList();
}
namespace LaneCardRequirements {
const ClassList<ILaneCardRequirement>& StaticClassList();
}
namespace CardSelectors {
const ClassList<ICardConditionalExpression>& StaticClassList();
}
namespace PlayerSelectors {
const ClassList<IPlayerConditionalExpression>& StaticClassList();
}
namespace CollectionSelectors {
const ClassList<ICollectionConditionalExpression>& StaticClassList();
}
namespace LaneSelectors {
const ClassList<ILaneConditionalExpression>& StaticClassList();
}
namespace LaneCardSelectors {
const ClassList<ILaneCardConditionalExpression>& StaticClassList();
}
