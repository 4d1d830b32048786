#pragma once

#include "config/effects/Enchantment.h"

// How a lane type is explained to players.
struct LaneDisplayData : Record {
    DESCRIBED(LaneDisplayData, Record)

    CardLaneType LaneType = CardLaneType::None;
    LocalizedStringKey TextKey;
    LocalizedStringKey TitleKey;
    LocalizedStringKey DescriptionKey;
    std::string Image;
};

struct LaneTriggerItem {
    DESCRIBED(LaneTriggerItem)

    std::vector<Ptr<ILaneCardConditionalExpression>> Conditionals;
    Ptr<TriggeredEffect> Trigger = Make<TriggeredEffect>();
};

// What a lane type does in a match.
struct LaneTrigger : Record {
    DESCRIBED(LaneTrigger, Record)

    std::vector<LaneTriggerItem> Triggers;
    std::vector<Ptr<ICardRequirement>> CreatureSummonRequirements;
    std::vector<Ptr<ILaneRequirement>> LaneSummonRequirements;
    std::vector<AuraEnchantment> AuraEnchantments;
    int32_t LaneWeight = 0;
};
