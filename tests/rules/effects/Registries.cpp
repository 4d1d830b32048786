#include "rules/effects/Registries.h"

#include <gtest/gtest.h>

#include "base/Json.h"

// Content names a class with its fields; what it wrote reads back as the same.
template <class Interface>
static void ExpectContentCanName(const ClassList<Interface>& list) {
    EXPECT_FALSE(list.empty());
    for (const Ptr<const Interface>& member : list) {
        SCOPED_TRACE(member->GetClass().Name());
        std::string text = Json::Write(Ptr<Interface>(const_cast<Interface*>(member.Get())));
        auto again = Json::Read<Ptr<Interface>>(text);
        EXPECT_EQ(&again->GetClass(), &member->GetClass());
        EXPECT_EQ(Json::Write(again), text);
    }
}

TEST(Registries, ContentCanNameEveryMember) {
    ExpectContentCanName(CardActions::StaticClassList());
    ExpectContentCanName(PlayerActions::StaticClassList());
    ExpectContentCanName(CardRequirements::StaticClassList());
    ExpectContentCanName(PlayerRequirements::StaticClassList());
    ExpectContentCanName(LaneRequirements::StaticClassList());
    ExpectContentCanName(TriggerRequirements::StaticClassList());
    ExpectContentCanName(LaneCardRequirements::StaticClassList());
    ExpectContentCanName(CardSelectors::StaticClassList());
    ExpectContentCanName(PlayerSelectors::StaticClassList());
    ExpectContentCanName(CollectionSelectors::StaticClassList());
    ExpectContentCanName(LaneSelectors::StaticClassList());
    ExpectContentCanName(LaneCardSelectors::StaticClassList());
}
