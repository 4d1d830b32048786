/*
 * Checks that each listed class can be written as JSON and read back by its name. For every member
 * of a class list the template writes the object, reads the text into a new one, and compares the
 * class and a second writing with the first.
 */
#include "rules/effects/Registries.h"

#include <gtest/gtest.h>

#include <set>

#include "base/Json.h"

// Content names a class with its fields; what it wrote reads back as the same. Content cannot name a class that its
// list forgets, hence the size.
template <class Interface>
static void ExpectContentCanName(const ClassList<Interface>& list, size_t size) {
    // A set, so two members that share a name count once and the size no longer fits.
    std::set<std::string> names;
    for (const Ptr<const Interface>& member : list) {
        SCOPED_TRACE(member->GetClass().Name());
        names.insert(member->GetClass().Name());
        std::string text = Json::Write(Ptr<Interface>(const_cast<Interface*>(member.Get())));
        auto again = Json::Read<Ptr<Interface>>(text);
        // Compared by address, which needs one class info for each class.
        EXPECT_EQ(&again->GetClass(), &member->GetClass());
        EXPECT_EQ(Json::Write(again), text);
    }
    EXPECT_EQ(names.size(), size);
}

TEST(Registries, ContentCanNameEveryMember) {
    // Each number has to move with its list when a class is added or removed.
    ExpectContentCanName(CardActions::StaticClassList(), 81);
    ExpectContentCanName(PlayerActions::StaticClassList(), 38);
    ExpectContentCanName(CardRequirements::StaticClassList(), 47);
    ExpectContentCanName(PlayerRequirements::StaticClassList(), 25);
    ExpectContentCanName(LaneRequirements::StaticClassList(), 7);
    ExpectContentCanName(TriggerRequirements::StaticClassList(), 4);
    ExpectContentCanName(LaneCardRequirements::StaticClassList(), 1);
    ExpectContentCanName(CardSelectors::StaticClassList(), 53);
    ExpectContentCanName(PlayerSelectors::StaticClassList(), 15);
    ExpectContentCanName(CollectionSelectors::StaticClassList(), 7);
    ExpectContentCanName(LaneSelectors::StaticClassList(), 6);
    ExpectContentCanName(LaneCardSelectors::StaticClassList(), 1);
}
