/*
 * Raises events whose handlers add, remove, throw or belong to a destroyed component, and checks
 * who is still called. The handlers leave their trace in a string, a sum or a flag. Where a
 * component or a reported error is involved, a TestClient has to exist first.
 */
#include "engine/Event.h"

#include <gtest/gtest.h>

#include "tests/support/engine/TestClient.h"

namespace {

class Listener : public Component {
    DESCRIBED(Listener, Component)

public:
    void Hear(int number) { Heard += number; }
    int Heard = 0;
};
DESCRIBE(Listener) {}

TEST(Event, ARaiseCallsNeitherWhatItAddsNorWhatItRemoves) {
    Event<> event;
    std::string told;
    EventToken second = 0;
    event.Add([&] {
        told += "1";
        event.Remove(second);
        event.Add([&] { told += "3"; });
    });
    second = event.Add([&] { told += "2"; });
    event();
    EXPECT_EQ(told, "1");
    // The "3" added in the first raise now runs, while the one added in this raise waits: "1",
    // then "13".
    event();
    EXPECT_EQ(told, "113");
}

TEST(Event, ComponentsAreHeldWeakly) {
    TestClient client;
    auto listener = client.Add<Listener>();
    Event<int> event;
    EventToken once = event.Add(listener.Get(), &Listener::Hear);
    event.Add(listener.Get(), &Listener::Hear);
    event(1);
    event.Remove(once);
    event(10);
    EXPECT_EQ(listener->Heard, 12);
    EXPECT_TRUE(event.HasHandlers());
    SceneObject::Destroy(&listener->Object());
    // The dead listener's handler is gone by the end of this raise, without a Remove.
    event(100);
    EXPECT_FALSE(event.HasHandlers());
}

TEST(Event, AFaultEndsOnlyItsOwnHandler) {
    TestClient client;
    Event<> event;
    bool isCalled = false;
    event.Add([] { throw std::runtime_error("deaf"); });
    event.Add([&] { isCalled = true; });
    event();
    EXPECT_TRUE(isCalled);
    EXPECT_EQ(client.TakeErrors().size(), 1u);
}

}  // namespace
