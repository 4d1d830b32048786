/*
 * Checks which presses count as idle ones: a click or tap that nothing else takes, made after the
 * watching has begun. One test sets up things that take presses and tries each kind, the other
 * starts watching in the middle of a press.
 */
#include "ui/windows/IdlePress.h"

#include <optional>

#include <gtest/gtest.h>

#include "engine/draw/Camera.h"
#include "engine/input/Collider.h"
#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "tests/support/engine/TestClient.h"

namespace {

// A point away from the button and the thing in the world, so that a press there meets neither.
constexpr Vector2 Nowhere(10, 10);

class Pressable : public Component, public MouseHandler {
    DESCRIBED(Pressable, Component)
};
DESCRIBE(Pressable) {}

TEST(IdlePress, ComesOnlyWhereNothingElseTakesIt) {
    TestClient client;
    auto show = client.Add<Pressable>();
    client.Add<Camera>()->Object().SetTag("MainCamera");
    auto thing = client.Add<BoxCollider>();
    thing->Object().AddComponent<Pressable>();
    // Ten units in front of the camera, where a click can hit it.
    thing->Transform().SetPosition({0, 0, 10});
    auto button = client.Add<Button>("Button", client.Canvas());
    button->Object().AddComponent<Graphic>();
    Rectangle::Of(*button).SetPosition({200, 200, 0});
    client.Step();

    const struct {
        const char* What;
        std::function<void()> Press;
        // Whether the press must count as an idle one.
        bool Ends;
    } cases[] = {
        {"a click", [&] { client.Click(Nowhere); }, true},
        {"a tap", [&] { client.Tap(Nowhere); }, true},
        {"the right button", [&] { client.Click(Nowhere, MouseButton::Right); }, false},
        {"a click on a button", [&] { client.Click(button); }, false},
        {"a click on a thing in the world", [&] { client.Click(thing); }, false},
    };
    for (const auto& [what, press, ends] : cases) {
        // A new one for each case, so that no earlier press can count for it. It is in place for a
        // step before the press comes.
        const IdlePress idle(*show);
        client.Step();
        press();
        client.Step();
        EXPECT_EQ(idle.HasCome(), ends) << what;
    }
}

TEST(IdlePress, IsNotTheOneThatHasLedHere) {
    TestClient client;
    auto show = client.Add<Pressable>();
    std::optional<IdlePress> idle;
    // Gets everything as parameters because a coroutine lives on after the call that began it. The
    // optional is passed by reference and must outlast the routine.
    auto begin = [](Ref<Pressable> shown, std::optional<IdlePress>& idle) -> Routine {
        co_await WaitUntil([] { return !InputEvents::OfFrame().empty(); });
        idle.emplace(*shown);
    };
    show->StartRoutine(begin(show, idle));
    client.Click(Nowhere);
    client.Run(0.1);
    ASSERT_TRUE(idle);
    // The press that woke the routine belongs to the same frame in which the watching began, so it
    // must not count.
    EXPECT_FALSE(idle->HasCome());
}

}  // namespace
