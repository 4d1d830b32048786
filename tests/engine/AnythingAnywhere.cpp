/*
 * Puts scene objects under random changes while their components change the scene from within
 * their own callbacks. ChangeAnything makes one change to the shared list of objects; Restless
 * calls it from its callbacks and its routine, and LastWord from a destructor, so one change may
 * set off others before it has ended. Each round seeds the dice, plays its frames, ends the engine
 * and counts the components left.
 */
#include <random>

#include <gtest/gtest.h>

#include "tests/support/engine/TestClient.h"

// Callbacks, routines and the locals of ended routines may change anything, also what is just being changed. Here they
// do so at random; the components watch the order of their own callbacks, and the sanitizers watch the memory.

namespace {

// Every choice has to be drawn from here, so that the seed named in a failure plays the same round
// again.
std::mt19937 dice;
std::vector<Ref<SceneObject>> objects;
// Constructors count up and destructors down; anything but 0 after a round is a leak or a double
// end.
int componentsInMemory = 0;

// Gives 0 to sides - 1. Sides must not be 0, which is why AnyOf asks for an empty list first.
int Roll(size_t sides) {
    return static_cast<int>(dice() % sides);
}

template <class T>
Ref<T> AnyOf(const std::vector<Ref<T>>& list) {
    return list.empty() ? nullptr : list[static_cast<size_t>(Roll(list.size()))];
}

void ChangeAnything();

struct LastWord {
    // Runs when the routine's locals are destroyed, whether it came to its end, threw or was
    // stopped, and one time in ten changes the scene at that moment.
    ~LastWord() {
        if (Roll(10) == 0)
            ChangeAnything();
    }
};

class Restless : public Component {
    DESCRIBED(Restless, Component)

public:
    Restless() { componentsInMemory++; }
    ~Restless() override {
        componentsInMemory--;
        // A component has to be off before it goes, and Destroyed must have run exactly if Created
        // did. One that was never created has 0 on both sides.
        EXPECT_FALSE(_isOn);
        EXPECT_EQ(_created, _destroyed);
    }

    Routine Wander(int depth) {
        LastWord lastWord;
        for (int i = 0; i < 5; i++) {
            // Drawn anew in each turn, as the last one may be gone after a wait. It may be this
            // component itself, or null.
            Ref<Restless> other = AnyOf(SceneObject::FindAll<Restless>());
            switch (Roll(7)) {
                case 0:
                    co_await WaitSeconds(0.05f);
                    break;
                case 1:
                    co_await EndOfFrame();
                    break;
                case 2:
                    co_await WaitUntil([this] { return _created && Roll(3) == 0; });
                    break;
                case 3:
                    // Wander(0) can lead down to Wander(4), which goes no deeper.
                    if (other && depth < 4)
                        co_await other->Wander(depth + 1);
                    break;
                case 4:
                    if (other)
                        co_await other->_wandering;
                    break;
                case 5:
                    if (Roll(10) == 0)
                        throw std::runtime_error("lost");
                    break;
                default:
                    co_await NextFrame();
            }
            // Uses this component after a wait, so a routine that ran on after its component was
            // freed would be caught here by the sanitizers.
            Act();
        }
    }

private:
    void Act() {
        if (Roll(12) == 0)
            ChangeAnything();
    }

    void Created() override {
        // Each callback records its state before it acts, since Act may call the next callback of
        // this same component before it returns.
        EXPECT_EQ(_created++, 0);
        Act();
    }
    void Enabled() override {
        EXPECT_TRUE(_created && !_isOn);
        _isOn = true;
        _wandering = StartRoutine(Wander(0));
        Act();
    }
    void Disabled() override {
        EXPECT_TRUE(_isOn && !_destroyed);
        _isOn = false;
        Act();
    }
    void FirstFrame() override {
        // The flag is never cleared, so the first frame may come only once, however often the
        // component is turned off and on.
        EXPECT_TRUE(_isOn && !_hadFirstFrame);
        _hadFirstFrame = true;
        Act();
    }
    void EachFrame() override {
        EXPECT_TRUE(_isOn && _hadFirstFrame && !IsDestroyed());
        Act();
    }
    void Destroyed() override {
        EXPECT_FALSE(_isOn);
        EXPECT_EQ(_destroyed++, 0);
        Act();
    }

    int _created = 0;
    int _destroyed = 0;
    bool _isOn = false;
    bool _hadFirstFrame = false;
    RoutineHandle _wandering;
};
DESCRIBE(Restless) {}

void ChangeAnything() {
    // Entries whose objects are destroyed compare equal to null and are dropped, also those left
    // from the round before.
    std::erase(objects, nullptr);
    Ref<SceneObject> object = AnyOf(objects), other = AnyOf(objects);
    // Makes an object if there is none, otherwise one time in five, up to 100 entries.
    if (!object || (Roll(5) == 0 && objects.size() < 100)) {
        object = SceneObject::Make("object", other.Get());
        objects.push_back(object);
        if (object)
            object->AddComponent<Restless>();
        return;
    }
    Ref<Restless> component = object->GetComponent<Restless>();
    // Turning on has two sides of the ten and turning off one, so that enough objects stay active.
    switch (Roll(10)) {
        case 0:
            return object->SetActive(false);
        case 1:
        case 2:
            return object->SetActive(true);
        case 3:
            // An object must not be hung below itself or its own children, which would close a
            // circle. The other object can't be null here, as it was drawn from the same list.
            if (!other->IsOrLiesUnder(*object))
                object->SetParent(other.Get(), Placement::KeepWorld);
            return;
        case 4:
            return object->SetParent(nullptr, Placement::KeepLocal);
        case 5:
            return Roll(2) ? SceneObject::Destroy(object) : SceneObject::DestroyNow(object);
        case 6:
            return SceneObject::Destroy(Ref<Component>(component));
        case 7:
            object->AddComponent<Restless>();
            return;
        case 8:
            if (component)
                component->SetEnabled(!component->IsEnabled());
            return;
        default:
            if (component)
                component->StopAllRoutines();
    }
}

TEST(AnythingAnywhere, IsSafe) {
    // Stops after the first seed that fails, so its messages are not buried under those of later
    // rounds.
    for (unsigned seed = 0; seed < 60 && !HasFailure(); seed++) {
        SCOPED_TRACE(seed);
        dice.seed(seed);
        TestClient client;
        // 40 frames with 5 changes each make 200 direct changes a round, besides those the
        // components make themselves.
        for (int frame = 0; frame < 40; frame++) {
            for (int i = 0; i < 5; i++)
                ChangeAnything();
            client.Step();
        }
        // Has to come before the count, because objects still alive after the last frame are only
        // destroyed here.
        Engine::End();
        EXPECT_EQ(componentsInMemory, 0);
        // Faults and starts on inactive objects are part of the game.
        client.TakeErrors();
    }
}

}  // namespace
