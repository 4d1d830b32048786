/*
 * Drives the immediate-mode controls of Gui with simulated mouse, touch and keys, and compares
 * what they return with what the canvas behind them hears. A test hands Show a draw function,
 * which Panel calls in its GUI pass, so it runs again in later frames and writes its results into
 * variables of the test. Those variables are captured by reference and must exist whenever the
 * client runs a frame. Input counts pixels from the lower left but Gui rectangles count from the
 * upper left, hence At and MiddleOf.
 */
#include "engine/gui/Gui.h"

#include <functional>

#include <gtest/gtest.h>

#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/TextField.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestGui.h"

namespace {

class Panel : public Component {
    DESCRIBED(Panel, Component)

public:
    std::function<void()> Draw;

protected:
    // Draw has to be set before the first pass, since calling an empty std::function throws.
    void GuiPass() override { Draw(); }
};

DESCRIBE(Panel) {}

class GuiTest : public testing::Test {
protected:
    // Between controls of one group.
    static constexpr float Gap = 3;

    // As pixels from the lower left, from places that count from the upper left.
    static Vector2 At(float x, float y) { return {x, 720 - y}; }
    static Vector2 MiddleOf(const Rect& place) { return At(place.Centre().x, place.Centre().y); }

    // Two frames pass so that the draw function has run before a test sends input or reads a
    // rectangle it stored.
    void Show(std::function<void()> draw) {
        client.Add<Panel>()->Draw = std::move(draw);
        client.Run(2 * TestClient::FrameTime);
    }

    TestClient client;
};

// A button in front of one that fills the canvas.
class GuiButtonTest : public GuiTest {
protected:
    using Clicks = std::pair<int, int>;

    GuiButtonTest() {
        auto surface = client.Add<Graphic>("Behind", client.Canvas());
        surface->Rectangle().Fill();
        surface->Object().AddComponent<Button>()->OnClick.Add([this] { clicksBehind++; });
        Show([this] {
            Gui::SetEnabled(isEnabled);
            // A true answer adds 1, so one that stayed true for another frame would show in the
            // count.
            clicks += Gui::Button(Rect{100, 100, 80, 30}, "Go");
        });
    }
    // On the button, and on the one behind it.
    Clicks Count() const { return {clicks, clicksBehind}; }

    // The middle of the button is 100 + 80 / 2 and 100 + 30 / 2. The other place meets only the
    // graphic behind.
    const Vector2 onButton = At(140, 115), beside = At(300, 300);
    bool isEnabled = true;

private:
    int clicks = 0, clicksBehind = 0;
};

TEST_F(GuiButtonTest, AnswersAClickOnceAndKeepsItFromTheRest) {
    client.Click(onButton);
    client.Run(0.1);
    EXPECT_EQ(Count(), Clicks(1, 0));
    EXPECT_TRUE(Pointer::IsOverUi());
    client.Click(beside);
    EXPECT_EQ(Count(), Clicks(1, 1));
    client.Tap(onButton);
    EXPECT_EQ(Count(), Clicks(2, 1));
}

TEST_F(GuiButtonTest, APressBelongsToWhereItBegan) {
    client.PressMouse(onButton);
    client.ReleaseMouse(beside);
    EXPECT_EQ(Count(), Clicks(0, 0));
    client.PressMouse(beside);
    // The graphic behind fills the canvas and so lies under the button too. The press that began
    // on it still ends as its click, and the next one makes 2.
    client.ReleaseMouse(onButton);
    client.Click(beside);
    EXPECT_EQ(Count(), Clicks(0, 2));
}

TEST_F(GuiButtonTest, ADisabledOneStillCoversWhatLiesBehind) {
    isEnabled = false;
    // The draw function has to run with the new value before the click arrives.
    client.Step();
    client.Click(onButton);
    EXPECT_EQ(Count(), Clicks(0, 0));
}

TEST_F(GuiTest, WritesIntoFields) {
    std::string name = "Ann", password;
    Rect nameField, passwordField;
    Show([&] {
        Gui::Area area({0, 0, 300, 100});
        // The limit is 5 letters, so Ann takes only the first two of abel.
        name = Gui::TextField(name, {}, 5);
        nameField = Gui::LastRectangle();
        password = Gui::SecretField(password);
        passwordField = Gui::LastRectangle();
    });
    // No field has the focus yet, so these letters are lost.
    client.Type("lost");
    client.Click(MiddleOf(nameField));
    client.Type("abel");
    EXPECT_EQ(name, "Annab");

    name = "Bo";
    client.PressKey(Key::Backspace);
    EXPECT_EQ(name, "B") << "the value passed in is the truth";
    client.PressKey(Key::Tab);
    client.Type("secret");
    EXPECT_EQ(std::pair(name, password), std::pair(std::string("B"), std::string("secret")));
    client.PressKey(Key::Escape);
    client.Type("lost");
    EXPECT_EQ(password, "secret");
}

TEST_F(GuiTest, TakesTheKeysFromTheCanvasOnlyWhileAFieldHasFocus) {
    auto field = client.Add<TextField>("Field", client.Canvas());
    field->Focus();
    std::string text;
    bool isShown = true;
    Show([&] {
        if (isShown)
            text = Gui::TextField(text, {.Width = 100});
    });
    client.Type("a");
    client.Click(At(50, 10));
    EXPECT_FALSE(field->HasFocus());
    client.Type("b");
    EXPECT_EQ(text, "b");

    // A field that is no longer drawn gives up the keys. The canvas field then ends with c alone,
    // not ac, and the other text stays b.
    isShown = false;
    client.Step();
    field->Focus();
    client.Type("c");
    EXPECT_EQ(std::pair(field->Text(), text), std::pair(std::string("c"), std::string("b")));
}

TEST_F(GuiTest, SharesTheRoomOfAGroup) {
    std::vector<Rect> places;
    Show([&] {
        // The draw function runs more than once, and only the places of the last pass should
        // remain.
        places.clear();
        Gui::SetScale({2, 0.5f});
        Gui::Area area({10, 10, 306, 160});
        {
            Gui::Row row;
            Gui::FlexibleSpace();
            Gui::Button("Middle", {.Width = 100});
            places.push_back(Gui::LastRectangle());
            Gui::FlexibleSpace();
        }
        {
            Gui::Row row;
            Gui::Button("rest");
            places.push_back(Gui::LastRectangle());
            Gui::Label("fixed", {.Width = 50});
        }
        Gui::FlexibleSpace();
        Gui::Button("below", {.Height = 20});
        places.push_back(Gui::LastRectangle());
    });
    ASSERT_EQ(places.size(), 3u);
    // Equal spaces on both sides put the button in the middle, 306 / 2. In the second row the
    // label takes 50 and the gap 3, which leaves 253. The last button is pushed down to 160 - 20 =
    // 140. The scale does not enter into these numbers.
    EXPECT_FLOAT_EQ(places[0].Centre().x, 153);
    EXPECT_FLOAT_EQ(places[1].width, 306 - Gap - 50);
    EXPECT_EQ(places[2], (Rect{0, 140, 306, 20}));
}

TEST_F(GuiTest, ScrollsWithinItsContent) {
    Vector2 offset;
    int clicked = 0;
    Show([&] {
        Gui::Area area({0, 0, 200, 100});
        Gui::Scroll list(offset);
        for (int i = 1; i <= 20; i++) {
            if (Gui::Button(std::to_string(i), {.Height = 20}))
                clicked = i;
        }
    });
    client.Click(At(50, 10));
    EXPECT_EQ(clicked, 1);
    // 40 pixels a notch.
    client.Turn(At(50, 50), {0, -2});
    EXPECT_FLOAT_EQ(offset.y, 80);
    client.Step();
    // With 80 scrolled away, 5 pixels below the top is 85 in the content. A button and its gap
    // take 23, so the fourth, from 69 to 89, lies there.
    client.Click(At(50, 5));
    EXPECT_EQ(clicked, 4);
    client.Turn(At(50, 50), {0, -100});
    // The content is 457 high and 100 of it is in view, so scrolling stops at 357.
    EXPECT_FLOAT_EQ(offset.y, 20 * 20 + 19 * Gap - 100);
    client.Step();
    // The bar, up to the top; then a finger pulls the list.
    client.Drag(At(196, 90), At(196, -300));
    client.Step();
    EXPECT_FLOAT_EQ(offset.y, 0);
    client.Touch(At(50, 90), TouchPhase::Began);
    client.Touch(At(50, 50), TouchPhase::Moved);
    client.Touch(At(50, 50), TouchPhase::Ended);
    client.Step();
    // The finger went up by 40 and the list followed. A pull is no click, so the last number
    // clicked stays 4.
    EXPECT_FLOAT_EQ(offset.y, 40);
    EXPECT_EQ(clicked, 4);
}

TEST_F(GuiTest, ChoosesInAGridAndSwitches) {
    int tab = -1;
    bool isOn = false;
    Show([&] {
        Gui::SetScale({1.5f, 2});
        Gui::Area area({0, 0, 300, 200});
        tab = Gui::SelectionGrid(tab, {"a", "b", "c"}, 2);
        isOn = Gui::Toggle(isOn, "Switch");
    });
    EXPECT_EQ(tab, -1);
    client.Click(TestGui::PlaceOf("c"));
    EXPECT_EQ(tab, 2);
    // The grid keeps no choice of its own: with -1 passed in, the same cell can be chosen again.
    tab = -1;
    client.Click(TestGui::PlaceOf("c"));
    EXPECT_EQ(tab, 2);
    client.Click(TestGui::PlaceOf("Switch"));
    EXPECT_TRUE(isOn);
    EXPECT_EQ(TestGui::Texts(), (std::vector<std::string>{"[a]", "[b]", "[c]", "Switch"}));
}

}  // namespace
