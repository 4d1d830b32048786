#pragma once

#include <algorithm>

#include "config/effects/EffectActions.h"
#include "config/effects/Requirements.h"

// What authors of content may name: of each family one record for each class, with its defaults, by name. In reserve
// for their tools; the rules ask for none of it.
template <class Interface>
using ClassList = std::vector<Ptr<const Interface>>;

template <class Interface>
const ClassList<Interface>& ListClasses() {
    static const ClassList<Interface> list = [] {
        ClassList<Interface> records;
        for (const ClassInfo* info : ClassInfo::All()) {
            if (info->Is(Interface::StaticClass()) && info->CanCreate())
                records.push_back(info->CreateRecord().template As<Interface>());
        }
        std::ranges::sort(records, {}, [](const auto& record) { return record->GetClass().Name(); });
        return records;
    }();
    return list;
}

namespace CardActions {
inline constexpr auto StaticClassList = ListClasses<ICardAction>;
}
namespace PlayerActions {
inline constexpr auto StaticClassList = ListClasses<IPlayerAction>;
}
namespace CardRequirements {
inline constexpr auto StaticClassList = ListClasses<ICardRequirement>;
}
namespace PlayerRequirements {
inline constexpr auto StaticClassList = ListClasses<IPlayerRequirement>;
}
namespace LaneRequirements {
inline constexpr auto StaticClassList = ListClasses<ILaneRequirement>;
}
namespace TriggerRequirements {
inline constexpr auto StaticClassList = ListClasses<ITriggerRequirement>;
}
namespace LaneCardRequirements {
inline constexpr auto StaticClassList = ListClasses<ILaneCardRequirement>;
}
namespace CardSelectors {
inline constexpr auto StaticClassList = ListClasses<ICardConditionalExpression>;
}
namespace PlayerSelectors {
inline constexpr auto StaticClassList = ListClasses<IPlayerConditionalExpression>;
}
namespace CollectionSelectors {
inline constexpr auto StaticClassList = ListClasses<ICollectionConditionalExpression>;
}
namespace LaneSelectors {
inline constexpr auto StaticClassList = ListClasses<ILaneConditionalExpression>;
}
namespace LaneCardSelectors {
inline constexpr auto StaticClassList = ListClasses<ILaneCardConditionalExpression>;
}
