/*
 * Checks what a copy of a scene object takes over, where its references lead and where it stands.
 * Clerk has fields that DESCRIBE lists and others that it leaves out, and the difference between
 * them in the copy is what the first test looks at. The second builds references into the copied
 * tree, out of it and in a circle, and the last compares positions under a new parent.
 */
#include <gtest/gtest.h>

#include "engine/SceneObject.h"
#include "tests/support/engine/TestClient.h"

namespace {

struct Note : Record {
    DESCRIBED(Note, Record)

    std::string Text;
    Ref<SceneObject> About;
    Ptr<Note> Next;
};
DESCRIBE(Note, Text, About, Next);

class Clerk : public Component {
    DESCRIBED(Clerk, Component)

public:
    std::string Words;
    int Number = 0;
    std::vector<Ref<Clerk>> Friends;
    std::map<std::string, Ref<SceneObject>> Places;
    Ptr<Note> Notes;
    Event<> OnAsked;
    int Unlisted = 0;

    // Keeps what Words held when Created ran, which shows whether a copy has its values by then.
    std::string WordsWhenCreated;

private:
    void Created() override { WordsWhenCreated = Words; }
};
DESCRIBE(Clerk, Words, Number, Friends, Places, Notes);

class CopyTest : public testing::Test {
protected:
    TestClient client;
};

TEST_F(CopyTest, TakesOverFieldsButNoRunTimeState) {
    auto clerk = client.Add<Clerk>("Desk");
    clerk->Words = "hello";
    clerk->Number = 7;
    clerk->Unlisted = 1;
    clerk->OnAsked.Add([] {});
    clerk->SetEnabled(false);
    clerk->Object().SetTag("desk");

    auto copy = SceneObject::Copy(clerk->Object());
    EXPECT_EQ(copy->Name(), "Desk(Clone)");
    EXPECT_EQ(copy->Tag(), "desk");
    auto other = copy->GetComponent<Clerk>();
    EXPECT_EQ(other->WordsWhenCreated, "hello");
    EXPECT_EQ(other->Number, 7);
    // Being switched off is taken over although it is no field that Clerk lists.
    EXPECT_FALSE(other->IsEnabled());
    EXPECT_EQ(other->Unlisted, 0);
    EXPECT_FALSE(other->OnAsked.HasHandlers());
}

TEST_F(CopyTest, ReferencesInsideTheTreeLeadIntoTheCopy) {
    auto outside = client.Add<Clerk>("Outside");
    auto clerk = client.Add<Clerk>("Desk");
    auto inside = client.Add<Clerk>("Inside", &clerk->Object());
    clerk->Friends = {inside, outside};
    clerk->Places["in"] = &inside->Object();
    clerk->Notes = Make<Note>();
    clerk->Notes->About = &inside->Object();
    // The note is its own next one, so a copier that made a new note at each step would never end.
    clerk->Notes->Next = clerk->Notes;

    auto copy = SceneObject::Copy(clerk->Object())->GetComponent<Clerk>();
    Ref<SceneObject> copyInside = copy->Object().Child(0);
    // inside lies below the copied object and is replaced by its copy; outside does not and stays
    // the same.
    EXPECT_EQ(copy->Friends, (std::vector<Ref<Clerk>>{copyInside->GetComponent<Clerk>(), outside}));
    EXPECT_EQ(copy->Places["in"], copyInside);
    EXPECT_NE(copy->Notes, clerk->Notes);
    EXPECT_EQ(copy->Notes->About, copyInside);
    EXPECT_EQ(copy->Notes->Next, copy->Notes);

    // Each note holds itself through a Ptr, so both circles are opened before the test ends.
    clerk->Notes->Next = nullptr;
    copy->Notes->Next = nullptr;
}

TEST_F(CopyTest, StandsWhereItWasToldTo) {
    auto shelf = SceneObject::Make("Shelf");
    shelf->Transform().SetLocalPosition({10, 0, 0});
    auto box = SceneObject::Make("Box", shelf.Get());
    box->Transform().SetLocalPosition({1, 0, 0});
    auto table = SceneObject::Make("Table");
    table->Transform().SetLocalPosition({0, 5, 0});

    // By default the local position is kept: (1, 0, 0) on a table at (0, 5, 0) gives (1, 5, 0).
    auto local = SceneObject::Copy(*box, table.Get());
    EXPECT_EQ(local->Transform().Position(), Vector3(1, 5, 0));
    // The box stands at 10 + 1 = 11 in the world, and stays there whatever the position of its new
    // parent.
    auto world = SceneObject::Copy(*box, table.Get(), Placement::KeepWorld);
    EXPECT_EQ(world->Transform().Position(), Vector3(11, 0, 0));
    EXPECT_EQ(world->Parent(), table);

    box->SetActive(false);
    auto asleep = SceneObject::Copy(*box);
    EXPECT_FALSE(asleep->IsActive());
}

}  // namespace
