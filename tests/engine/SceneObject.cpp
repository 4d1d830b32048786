/*
 * Builds small trees of scene objects and checks lookup, sibling order, destruction and placement.
 * Lookups depend on class, name or tag, on the place in the tree and on whether an object is
 * active. Destruction is checked without a frame in between. The placement tests move a chair in
 * and out of a house and compare world and local values, with a tolerance where rounding plays a
 * part.
 */
#include "engine/SceneObject.h"

#include <gtest/gtest.h>

#include "tests/support/engine/TestClient.h"

namespace {

class Clickable {
public:
    virtual ~Clickable() = default;
};
class Door : public Component {
    DESCRIBED(Door, Component)
};
// Clickable is a second base that is no Component, so a lookup by it cannot go by the line of
// component classes alone.
class Gate : public Door, public Clickable {
    DESCRIBED(Gate, Door)
};
DESCRIBE(Door) {}
DESCRIBE(Gate) {}

std::string NamesOf(const std::vector<Ref<SceneObject>>& objects) {
    std::string names;
    for (auto& object : objects)
        names += object->Name();
    return names;
}

class SceneObjectTest : public testing::Test {
protected:
    TestClient client;
    Ref<SceneObject> house = SceneObject::Make("House");
    Ref<SceneObject> Add(const char* name, Ref<SceneObject> parent) { return SceneObject::Make(name, parent.Get()); }
};

TEST_F(SceneObjectTest, ComponentsAreFoundByClassBaseAndInterface) {
    auto hall = Add("Hall", house), cellar = Add("Cellar", house), tower = Add("Tower", hall);
    auto gate = house->AddComponent<Gate>();
    auto hidden = cellar->AddComponent<Gate>();
    auto door = tower->AddComponent<Door>();
    cellar->SetActive(false);

    EXPECT_EQ(house->GetComponent<Door>(), gate);
    EXPECT_EQ(door->GetComponent<Gate>(), nullptr);
    EXPECT_EQ(house->GetComponent<Clickable>().Get(), gate.Get());
    // Depth first: Tower, below Hall, comes before Cellar. The gate in the sleeping cellar counts
    // only when inactive objects are included.
    EXPECT_EQ(house->GetComponentsInChildren<Door>(), (std::vector<Ref<Door>>{gate, door}));
    EXPECT_EQ(house->GetComponentsInChildren<Door>(Inactive::Include), (std::vector<Ref<Door>>{gate, door, hidden}));
    EXPECT_EQ(tower->GetComponentInParents<Gate>(), gate);
    EXPECT_EQ(SceneObject::FindAll<Gate>(), std::vector<Ref<Gate>>{gate});

    SceneObject::Destroy(gate);
    EXPECT_EQ(house->GetComponent<Door>(), nullptr);
    EXPECT_EQ(SceneObject::FindAll<Door>(), std::vector<Ref<Door>>{door});
}

TEST_F(SceneObjectTest, ObjectsAreFoundByNamePathAndTag) {
    auto firstFloor = Add("Floor", house), secondFloor = Add("Floor", house);
    auto room = Add("Living room", secondFloor);
    room->SetTag("cosy");
    EXPECT_EQ(house->FindChild("Floor"), firstFloor);
    // The first Floor has no such room, so the path must be tried through the second one too. A
    // name without a path reaches direct children only.
    EXPECT_EQ(house->FindChild("Floor/Living room"), room);
    EXPECT_EQ(house->FindChild("Living room"), nullptr);
    EXPECT_EQ(SceneObject::Find("Living room"), room);
    EXPECT_EQ(SceneObject::FindByTag("cosy"), room);

    secondFloor->SetActive(false);
    // Sleep hides an object from Find, but not from FindChild on its ancestor.
    EXPECT_EQ(house->FindChild("Floor/Living room"), room);
    EXPECT_EQ(SceneObject::Find("Living room"), nullptr);
}

TEST_F(SceneObjectTest, SiblingsKeepTheirOrder) {
    auto a = Add("a", house), b = Add("b", house), c = Add("c", house), d = Add("d", house);
    struct {
        Ref<SceneObject> Moved;
        int To;
        const char* Order;
    } cases[] = {{a, 2, "bcad"}, {d, 0, "dbca"}, {b, 99, "dcab"}, {c, -5, "cdab"}};
    // A move starts from the order the last one left: abcd, bcad, dbca and so on. The index is the
    // place after the move, and one out of range is clamped: 99 to the end, -5 to the front.
    for (auto& [moved, to, order] : cases) {
        moved->SetSiblingIndex(to);
        EXPECT_EQ(NamesOf(house->Children()), order);
    }
    EXPECT_EQ(a->SiblingIndex(), 2);
}

TEST_F(SceneObjectTest, DestroyedObjectsAreGoneAtOnce) {
    auto a = Add("a", house), b = Add("b", house), below = Add("below", a);
    int stillThere = 0;
    // The loop must keep to the two children of its start, though one goes and new ones come
    // inside it. The first turn finds a gone and adds 0, the second finds b and adds 1. The second
    // Destroy meets a reference that is already dead.
    for (auto& child : house->Children()) {
        SceneObject::Destroy(a);
        Add("new", house);
        stillThere += child ? 1 : 0;
    }
    EXPECT_EQ(stillThere, 1);
    EXPECT_FALSE(below);
    EXPECT_THROW(below->Name(), MissingReference);
    EXPECT_EQ(NamesOf(house->Children()), "bnewnew");
    EXPECT_EQ(b->SiblingIndex(), 0);
    EXPECT_EQ(SceneObject::Find("below"), nullptr);
}

TEST_F(SceneObjectTest, PlacementIsKeptInTheWorldOrLocally) {
    house->Transform().SetLocalPosition({10, 0, 0});
    house->Transform().SetLocalScale({2, 2, 2});
    house->Transform().SetLocalEulerAngles({0, 90, 0});
    auto chair = SceneObject::Make("chair");
    chair->Transform().SetPosition({10, 0, -4});

    auto expectAt = [&](const Vector3& position, const Vector3& local) {
        EXPECT_LT(Distance(chair->Transform().Position(), position), 1e-4f);
        EXPECT_LT(Distance(chair->Transform().LocalPosition(), local), 1e-4f);
    };
    chair->SetParent(house.Get(), Placement::KeepWorld);
    // From the house to the chair it is (0, 0, -4). The turn of 90 degrees takes local x to world
    // -z and the scale doubles it, so the local place is (2, 0, 0).
    expectAt({10, 0, -4}, {2, 0, 0});
    EXPECT_FLOAT_EQ(chair->Transform().LocalScale().x, 0.5f);
    house->Transform().SetLocalPosition({0, 0, 0});
    expectAt({0, 0, -4}, {2, 0, 0});
    // Without a parent, local and world values are the same, so keeping the local ones moves the
    // chair in the world.
    chair->SetParent(nullptr, Placement::KeepLocal);
    expectAt({2, 0, 0}, {2, 0, 0});
}

// Cards of the pool are carried by one effect after another.
TEST_F(SceneObjectTest, AMuchCarriedObjectKeepsItsPlace) {
    auto chair = SceneObject::Make("chair");
    chair->Transform().SetPosition({1, 2, 3});
    chair->Transform().SetEulerAngles({10, 20, 30});
    for (int i = 0; i < 100; i++) {
        // The house takes the rotation the chair came out of the last round with, so small errors
        // could build on each other over 100 rounds.
        house->Transform().SetRotation(chair->Transform().Rotation());
        chair->SetParent(house.Get(), Placement::KeepWorld);
        chair->SetParent(nullptr, Placement::KeepWorld);
    }
    EXPECT_LT(Distance(chair->Transform().Position(), {1, 2, 3}), 1e-3f);
    EXPECT_LT(Distance(chair->Transform().EulerAngles(), {10, 20, 30}), 1e-2f);
}

TEST_F(SceneObjectTest, HiddenByScaleZeroNothingTurnsInfinite) {
    auto chair = Add("chair", house);
    house->Transform().SetLocalScale({0, 0, 0});
    // No local position can give this place under a scale of zero. Dividing by the scale would
    // leave infinity or NaN in the chair, which would still show once the scale is 1 again.
    chair->Transform().SetPosition({1, 2, 3});
    chair->SetParent(nullptr, Placement::KeepWorld);
    chair->SetParent(house.Get(), Placement::KeepWorld);
    house->Transform().SetLocalScale({1, 1, 1});
    EXPECT_EQ(chair->Transform().Position(), Vector3(0, 0, 0));
}

TEST_F(SceneObjectTest, NoObjectMovesBelowItself) {
    auto hall = Add("Hall", house);
    house->SetParent(hall.Get(), Placement::KeepLocal);
    EXPECT_EQ(house->Parent(), nullptr);
    EXPECT_EQ(client.TakeErrors().size(), 1u);
}

}  // namespace
