/*
 * Drives buttons, toggles and sliders with a mouse, a finger or keys, and checks what they report,
 * which state they show and where the selection goes. The fixture puts an image and a control on
 * one object, by default right under the client's canvas, and the tests send input through that
 * same client. TogglesTest extends the fixture with two toggles in one group and a log of what
 * their handlers heard. Controls made by Add lie with their middle at the given position, in the
 * coordinates of the mouse, so expected values can be worked out by hand.
 */
#include <gtest/gtest.h>

#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Selection.h"
#include "engine/ui/Slider.h"
#include "engine/ui/ToggleGroup.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

struct ControlsTest : testing::Test {
    // 100 x 100 pixels.
    template <class Control>
    Ref<Control> Add(Vector2 position, std::string name = "Control", SceneObject* parent = nullptr) {
        // The image goes on first, so that the control joins an object that already has a
        // rectangle to be hit and a graphic to tint.
        auto image = client.Add<Image>(std::move(name), parent ? parent : client.Canvas());
        image->Rectangle().SetPosition(Vector3(position));
        return image->Object().AddComponent<Control>();
    }

    TestClient client;
};

// --- Button ---

TEST_F(ControlsTest, ButtonAnswersTheLeftButtonFingersAndReturn) {
    // The left click makes one, and the tap and Return make it three; the right click adds
    // nothing. Return names no target, so it depends on the button still being selected from the
    // presses before.
    auto button = Add<Button>({200, 200});
    int clicks = 0;
    EventToken token = button->OnClick.Add([&] { clicks++; });
    client.Click(button);
    client.Click(button, MouseButton::Right);
    EXPECT_EQ(clicks, 1);
    client.Tap(button);
    client.PressKey(Key::Return);
    EXPECT_EQ(clicks, 3);

    // Two ways to silence it: the first click meets a disabled button, the second an enabled one
    // whose handler is gone. The count stays at 3 both times.
    button->SetEnabled(false);
    client.Click(button);
    button->SetEnabled(true);
    button->OnClick.Remove(token);
    client.Click(button);
    EXPECT_EQ(clicks, 3);
}

TEST_F(ControlsTest, GroupsAboveTakeControlsAway) {
    auto window = client.Add<CanvasGroup>("Window", client.Canvas());
    auto button = Add<Button>({200, 200}, "Button", &window->Object());
    int clicks = 0;
    button->OnClick.Add([&] { clicks++; });
    // The group's flag reaches the button without overwriting the button's own, which is why
    // IsInteractable and IsInteractableSelf differ here. Allowing the group again therefore needs
    // no repair of the button.
    window->SetInteractable(false);
    client.Click(button);
    EXPECT_EQ(clicks, 0);
    EXPECT_FALSE(button->IsInteractable());
    EXPECT_TRUE(button->IsInteractableSelf());
    EXPECT_EQ(button->State(), ControlState::Disabled);

    window->SetInteractable(true);
    client.Click(button);
    EXPECT_EQ(clicks, 1);
    // Now the other way round: the group allows it, but the button itself refuses. Both must agree
    // before a click counts.
    button->SetInteractable(false);
    client.Click(button);
    EXPECT_EQ(clicks, 1);
}

TEST_F(ControlsTest, PressesShowAtOnceAndOtherStatesFade) {
    auto button = Add<Button>({200, 200});
    auto shown = [&] { return button->TargetGraphic()->CrossFadedColour(); };
    const ColourSet& colours = button->Colours();
    client.PressMouse(button);
    EXPECT_EQ(button->State(), ControlState::Pressed);
    EXPECT_EQ(shown(), colours.Pressed);

    client.ReleaseMouse(button);
    // Halfway through the fade the colour is neither the old nor the new one.
    client.Step(colours.FadeSeconds / 2);
    EXPECT_NE(shown(), colours.Pressed);
    EXPECT_NE(shown(), colours.Highlighted);
    // The extra millisecond carries the clock past the end of the fade, so that rounding of the
    // two halves cannot leave it just short.
    client.Step(colours.FadeSeconds / 2 + 0.001);
    EXPECT_EQ(shown(), colours.Highlighted) << "the mouse is still over it";

    client.MoveMouse(Vector2{900, 600});
    client.Run(1);
    EXPECT_EQ(shown(), colours.Normal) << "selected by the mouse, which needs no mark";
    // There is no other control to go to, so the key only changes how the selection is shown: the
    // same selected button turns from Normal to Highlighted.
    client.PressKey(Key::Down);
    EXPECT_EQ(button->State(), ControlState::Highlighted) << "from now on the player uses the keys";
}

// --- Navigation ---

TEST_F(ControlsTest, ArrowsLeadToNeighbours) {
    // A little off the line of the middle one, 20 lower, yet still its neighbour to the left. In
    // the same way "up" stands 10 to the right.
    Add<Button>({200, 380}, "left");
    auto middle = Add<Button>({400, 400}, "middle");
    Add<Button>({410, 550}, "up");
    Add<Button>({400, 700}, "far");
    middle->Select();
    // The order matters, since each key starts from where the last one led. A key with no
    // neighbour in its direction, such as the second Left, leaves the selection where it is.
    for (auto [key, expected] : std::initializer_list<std::pair<Key, const char*>>{{Key::Up, "up"},
                                                                                   {Key::Up, "far"},
                                                                                   {Key::Up, "far"},
                                                                                   {Key::Down, "up"},
                                                                                   {Key::Down, "middle"},
                                                                                   {Key::Left, "left"},
                                                                                   {Key::Left, "left"},
                                                                                   {Key::Right, "middle"}}) {
        client.PressKey(key);
        EXPECT_EQ(Selection::Current()->Name(), expected) << ToString(key);
    }

    // Up led from here to "up" in the walk above, so a selection that stays proves that the switch
    // works.
    Selection::SetSendsNavigation(false);
    client.PressKey(Key::Up);
    EXPECT_EQ(Selection::Current()->Name(), "middle");
}

TEST_F(ControlsTest, WhatLiesOverTheEndOfAWideControlIsNotBesideIt) {
    auto wide = Add<Button>({400, 400}, "wide");
    // It now reaches from 100 to 700. The middle of "above", at 500, is to the right of the middle
    // at 400 but still short of the right end, so it counts as above and not as beside.
    Rectangle::Of(*wide).SetSize({600, 40});
    auto above = Add<Button>({500, 550}, "above");
    EXPECT_EQ(wide->Neighbour(MoveDirection::Right), nullptr);
    EXPECT_EQ(wide->Neighbour(MoveDirection::Up), above);

    // This one also lies within the width, but at the same height, and so it does count as beside.
    auto on = Add<Button>({600, 400}, "on");
    EXPECT_EQ(wide->Neighbour(MoveDirection::Right), on) << "such as the buttons of a row";
}

TEST_F(ControlsTest, AControlMayNameItsNeighboursOrHaveNone) {
    Add<Button>({200, 380}, "left");
    auto middle = Add<Button>({400, 400}, "middle"), up = Add<Button>({410, 550}, "up");
    auto far = Add<Button>({400, 700}, "far");
    // Explicit navigation replaces the search instead of adding to it: Up skips the nearer "up",
    // and Left finds nothing although "left" stands there.
    middle->SetNavigation({.Mode = NavigationMode::Explicit, .Up = far});
    EXPECT_EQ(middle->Neighbour(MoveDirection::Up), far);
    EXPECT_EQ(middle->Neighbour(MoveDirection::Left), nullptr);
    up->SetNavigation({.Mode = NavigationMode::None});
    EXPECT_EQ(far->Neighbour(MoveDirection::Down), middle) << "past the one that takes no part";
}

// Changes the selection from within the change that takes it away, so that Selection::Set is
// entered a second time before the first call has returned.
class PassesSelectionOn : public Component, public DeselectHandler {
    DESCRIBED(PassesSelectionOn, Component)

public:
    Ref<SceneObject> Next;

private:
    void OnDeselect(UiEvent&) override { Selection::Set(Next); }
};
DESCRIBE(PassesSelectionOn) {}

TEST_F(ControlsTest, WhoLosesTheSelectionMayHandItOn) {
    auto passing = client.Add<PassesSelectionOn>(), next = client.Add<PassesSelectionOn>("next"),
         other = client.Add<PassesSelectionOn>("other");
    passing->Next = &next->Object();
    Selection::Set(&passing->Object());
    // Asks for "other", but the nested call made by "passing" picks "next". The outer call must
    // notice this and not put its own choice on top.
    Selection::Set(&other->Object());
    EXPECT_EQ(Selection::Current(), &next->Object());
}

// --- Toggles ---

struct TogglesTest : ControlsTest {
    // The group is built by its member initializer before this body runs, so it can already be
    // handed to the toggles here.
    TogglesTest() {
        for (const char* name : {"A", "B"}) {
            toggles.push_back(client.Add<Toggle>(name, client.Canvas()));
            toggles.back()->SetGroup(group);
            // The handler keeps its own reference to the toggle. Asking for toggles.back() when it
            // runs would give B for both.
            toggles.back()->OnValueChanged.Add([this, toggle = toggles.back()](bool on) {
                story.push_back(toggle->Name() + (on ? " on" : " off") + ", on: " + NamesOn());
            });
        }
        a = toggles[0];
        b = toggles[1];
    }

    // Names in the order of the list, so "AB" means that both are on at once, which the group
    // normally prevents.
    std::string NamesOn() const {
        std::string names;
        for (const auto& toggle : toggles)
            names += toggle->IsOn() ? toggle->Name() : "";
        return names;
    }
    using Story = std::vector<std::string>;
    // Empties the log while returning it, so that the next comparison sees only what happened
    // since.
    Story TakeStory() { return std::exchange(story, {}); }

    Ref<ToggleGroup> group = client.Add<ToggleGroup>("Group");
    std::vector<Ref<Toggle>> toggles;
    Ref<Toggle> a, b;
    Story story;
};

TEST_F(TogglesTest, TheOldOneReportsBeforeTheNewOne) {
    a->SetOn(true);
    EXPECT_EQ(TakeStory(), (Story{"A on, on: A"}));
    // Both states change before anybody is told: the report of A going off already finds B on. A
    // handler therefore never sees two on or none during the switch.
    b->SetOn(true);
    EXPECT_EQ(TakeStory(), (Story{"A off, on: B", "B on, on: B"}));
    // Setting what is already set reports nothing.
    b->SetOn(true);
    EXPECT_EQ(TakeStory(), (Story{}));
}

TEST_F(TogglesTest, TheLastOneStaysOnUnlessAllMayBeOff) {
    a->SetOn(true);
    TakeStory();
    // Refused without a report, as A is the only one on and the group does not yet allow none.
    a->SetOn(false);
    EXPECT_EQ(TakeStory(), (Story{}));
    EXPECT_TRUE(a->IsOn());

    group->SetAllowsAllOff(true);
    a->SetOn(false);
    EXPECT_EQ(TakeStory(), (Story{"A off, on: "}));
    EXPECT_FALSE(group->IsAnyOn());

    // A handler may insist on one.
    a->OnValueChanged.Add([this](bool on) {
        // Runs inside the report of A going off and switches it on again, which calls the handlers
        // once more. The second round passes true and ends there, so this does not go on forever.
        if (!on && !group->IsAnyOn())
            a->SetOn(true);
    });
    a->SetOn(true);
    TakeStory();
    a->SetOn(false);
    EXPECT_EQ(TakeStory(), (Story{"A off, on: ", "A on, on: A"}));
}

TEST_F(TogglesTest, InactiveOnesEnforceNothing) {
    a->SetOn(true);
    b->Object().SetActive(false);
    // While its object is inactive, B is no working member of the group, so both can be on. The
    // conflict is settled when B is activated, in favour of the one that joins.
    b->SetOn(true);
    EXPECT_EQ(NamesOn(), "AB");
    TakeStory();
    b->Object().SetActive(true);
    EXPECT_EQ(TakeStory(), (Story{"A off, on: B"})) << "it joins again and counts";

    // A disabled group no longer keeps its toggles apart.
    group->SetEnabled(false);
    a->SetOn(true);
    EXPECT_EQ(NamesOn(), "AB");
}

TEST_F(TogglesTest, JoinAndLeaveAtRunTime) {
    a->SetOn(true);
    b->SetGroup(nullptr);
    b->SetOn(true);
    EXPECT_EQ(NamesOn(), "AB");
    TakeStory();
    // Joining with both on switches off the one that was there already, and its handler hears of
    // it.
    b->SetGroup(group);
    EXPECT_EQ(TakeStory(), (Story{"A off, on: B"}));
}

// --- Slider ---

TEST_F(ControlsTest, SliderFollowsPressAndDrag) {
    auto slider = Add<Slider>({300, 200});
    slider->SetLimits(0, 50);
    std::vector<float> reported;
    slider->OnValueChanged.Add([&](float value) { reported.push_back(value); });
    // The slider reaches from 250 to 350, so 320 is 0.7 of the way and gives 0.7 * 50 = 35. Two
    // pixels more give 36, and the height of the pointer plays no part.
    client.PressMouse(Vector2{320, 200});
    EXPECT_FLOAT_EQ(slider->Value(), 35);
    client.MoveMouse(Vector2{322, 260});
    EXPECT_FLOAT_EQ(slider->Value(), 36) << "no distance to wait for";
    client.MoveMouse(Vector2{900, 200});
    EXPECT_EQ(slider->Value(), 50);
    client.ReleaseMouse(Vector2{900, 200});
    // The press and the two moves report 35, 36 and 50. The release changes nothing and so adds no
    // report.
    EXPECT_EQ(reported.size(), 3);

    client.PressKey(Key::Left);
    EXPECT_FLOAT_EQ(slider->Value(), 45) << "a tenth of the way";
}

TEST_F(ControlsTest, SliderKeepsToWholeNumbersWithinItsLimits) {
    auto slider = Add<Slider>({300, 200});
    slider->SetLimits(0, 50);
    slider->SetWholeNumbers(true);
    slider->SetValue(12.6f);
    EXPECT_EQ(slider->Value(), 13);
    // With equal limits the fraction would be 0 / 0, so it has to be a case of its own.
    slider->SetLimits(5, 5);
    EXPECT_EQ(slider->Fraction(), 0) << "no division by 0";
}

TEST_F(ControlsTest, SliderIsTakenByItsHandle) {
    TestContent content;
    // The template has to be written before it is loaded below.
    content.Write("templates/Slider.yaml", R"(
Slider:
  rect: {size: [120, 20]}
  components: {Slider: {direction: Left}, Graphic: {}}
  children:
    Room:
      rect: {size: [100, 0]}
      children:
        fillPart: {rect: {size: [0, 4]}}
        handle: {rect: {size: [20, 20]}}
)");
    auto slider =
        SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Slider"), client.Canvas())->GetComponent<Slider>();
    auto fill = slider->Object().FindChild("Room/fillPart")->GetComponent<Rectangle>();
    auto handle = slider->Object().FindChild("Room/handle");
    // The room is 100 wide, so a quarter fills 25. As the slider runs to the left, the handle
    // stands at 1 - 0.25 = 0.75.
    slider->SetValue(0.25f);
    EXPECT_EQ(fill->Width(), 25);
    EXPECT_EQ(handle->GetComponent<Rectangle>()->AnchorMin().x, 0.75f);

    TestClient::Place place(handle);
    // The handle is 20 wide, so 8 from its middle is still on it. The distance between pointer and
    // handle is kept during the drag.
    client.PressMouse(place.Position + Vector2{8, 0});
    EXPECT_EQ(slider->Value(), 0.25f) << "its edge does not jump to the pointer";
    // From +8 to -42 is 50 pixels to the left, half of the room, which adds 0.5 to the value. Both
    // positions count from where the handle was before the drag.
    client.MoveMouse(place.Position + Vector2{-42, 0});
    EXPECT_FLOAT_EQ(slider->Value(), 0.75f);
}

}  // namespace
