#include "ui/windows/IdlePress.h"

#include "engine/draw/Camera.h"
#include "engine/input/Collider.h"
#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "tests/support/ui/TestWindows.h"

namespace {

class Handle : public Component, public MouseHandler {
    DESCRIBED(Handle, Component)
};
DESCRIBE(Handle) {}

using IdlePressTest = TestWindows<>;

TEST_F(IdlePressTest, ComesOnlyWhereNothingElseTakesIt) {
    constexpr Vector2 Nowhere(3, 3);
    auto show = client.Add<Handle>("Show");
    auto button = client.Add<::Button>("Button", client.Canvas());
    button->Object().AddComponent<Graphic>();
    Rectangle::Of(*button).SetAnchoredPosition({200, 200});
    auto thing = client.Add<BoxCollider>("Thing");
    thing->Object().AddComponent<Handle>();
    thing->SetSize({0.5f, 0.5f, 0.5f});
    client.Step();

    const struct {
        const char* What;
        std::function<void()> Press;
        bool Ends;
    } cases[] = {
        {"a click", [&] { client.Click(Nowhere); }, true},
        {"a tap", [&] { client.Tap(Nowhere); }, true},
        {"the right button", [&] { client.Click(Nowhere, MouseButton::Right); }, false},
        {"a click on a button", [&] { client.Click(button); }, false},
        {"a click on a thing in the world",
         [&] { client.Click(Vector2(Camera::Main()->WorldToScreen(thing->Transform().Position()))); }, false},
        {"a click on a dialog in front",
         [&] {
             Manager().Popup()->Show({.ConfirmBtnText = "OK"});
             client.Run(0.5);
             client.Click(Nowhere);
         },
         false},
    };
    for (const auto& [what, press, ends] : cases) {
        client.Run(1);
        const IdlePress idle(*show);
        client.Step();
        press();
        client.Step();
        EXPECT_EQ(idle.HasCome(), ends) << what;
    }
}

TEST_F(IdlePressTest, IsNotTheOneThatHasLedHere) {
    auto show = client.Add<Handle>("Show");
    std::optional<IdlePress> idle;
    auto begin = [&]() -> Routine {
        co_await WaitUntil([] { return !InputEvents::OfFrame().empty(); });
        idle.emplace(*show);
    };
    show->StartRoutine(begin());
    client.Click(Vector2(3, 3));
    client.Run(0.1);
    EXPECT_FALSE(idle->HasCome());
}

}  // namespace
