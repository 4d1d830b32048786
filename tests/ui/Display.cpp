/*
 * Builds small objects from YAML, lets a test client pass simulated time or feed it pointer input,
 * and compares positions, sizes, texts, events and reported errors with worked-out values. The
 * Display fixture puts each object on the client's canvas through Make, and the tests then alter
 * the screen size, switch objects off and on, or call a widget directly. Button3dTest instead sets
 * a collider before a camera and notes its callbacks as words in one string, so that their order
 * can be checked. Step passes a single frame and Run a span of seconds, so an expectation placed
 * before either of them checks an effect that must be immediate.
 */
#include <gtest/gtest.h>

#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/input/Collider.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/ui/TestGamepad.h"
#include "tests/support/ui/TestWindows.h"
#include "ui/display/BatteryWidget.h"
#include "ui/display/Button3d.h"
#include "ui/display/ElementAnimations.h"
#include "ui/display/ProgressBar.h"
#include "ui/display/RectTransformSwapper.h"
#include "ui/display/ScrollSnap.h"
#include "ui/display/UiTickerTextAnimation.h"
#include "ui/windows/QuorrinWindow.h"

namespace {

class Display : public testing::Test {
protected:
    // An object of a template that stands in the test, on the canvas.
    SceneObject& Make(const std::string& yaml) {
        // The counter gives each call its own template name, so a second Make in one test does not
        // write over the first file or meet its entry in the cache.
        std::string name = "Display" + std::to_string(++_count);
        // The caller's text continues the mapping under the template's name, so it must be
        // indented by two spaces and bring no rect of its own. The rect here gives only a
        // position; several tests rely on the size of 100 x 100 that the object then has.
        content.Write("templates/" + name + ".yaml", name + ":\n  rect: {position: [0, 0, 0]}\n" + yaml);
        return *SceneObject::Copy(AssetCache::Load<ObjectTemplate>(name), client.Canvas());
    }
    static Rectangle& Area(const SceneObject& object) { return *object.GetComponent<Rectangle>(); }

    // Declared before the client, so it is destroyed after it and the written templates outlast
    // the objects made from them.
    TestContent content;
    TestClient client;

private:
    int _count = 0;
};

// --- Scrolling ---

TEST_F(Display, ScrollSnapComesToRestOnAPanel) {
    SceneObject& object = Make(R"(
  components:
    Graphic: {}
    ScrollView: {content: Pages, horizontal: true, vertical: false, inertia: false}
    ScrollSnap: {ScrollRect: ., Content: Pages, Viewport: ., Panels: [Pages/A, Pages/B, Pages/C]}
  children:
    Pages:
      rect: {anchorMin: [0, 0.5], anchorMax: [0, 0.5], pivot: [0, 0.5], size: [300, 100]}
      children:
        A: {rect: {position: [-100, 0, 0]}}
        B: {rect: {position: [0, 0, 0]}}
        C: {rect: {position: [100, 0, 0]}}
)");
    auto snap = object.GetComponent<ScrollSnap>();
    // The content hangs by its left edge in a view 100 wide. Panel B has its centre 150 from that
    // edge and the view has its own at 50, so showing B puts the content at 50 - 150 = -100, and
    // showing A puts it at 0.
    auto place = [&] { return Area(*object.FindChild("Pages")).AnchoredPosition().x; };
    client.Step();
    // SetIndex jumps at once, which is why the place is checked without a step. GoToIndex slides:
    // after one frame the content has left -100 but is not yet halfway, and within a second it has
    // arrived.
    snap->SetIndex(1);
    EXPECT_EQ(place(), -100);
    snap->GoToIndex(0);
    client.Step();
    EXPECT_GT(place(), -100);
    EXPECT_LT(place(), -50);
    client.Run(1);
    EXPECT_NEAR(place(), 0, 0.1);

    // These are the nearest indices outside the three panels, 0 to 2. Both calls must report an
    // error and leave the current index as it was.
    for (int index : {-1, 3}) {
        snap->SetIndex(index);
        snap->GoToIndex(index);
        EXPECT_EQ(client.TakeErrors(), (std::vector<std::string>{"Index out of range", "Index out of range"}));
    }
    EXPECT_EQ(snap->CurrentIndex(), 0);

    Vector2 middle{static_cast<float>(Screen::Width()) / 2, static_cast<float>(Screen::Height()) / 2};
    // A drag of 90 to the left must choose the next panel as soon as the pointer is let go, while
    // the slide to its place may still take time.
    client.Drag(middle + Vector2{45, 0}, middle - Vector2{45, 0});
    EXPECT_EQ(snap->CurrentIndex(), 1);
    client.Run(1);
    EXPECT_NEAR(place(), -100, 0.1);
}

// --- Texts and pictures ---

TEST_F(Display, TickerRunsOnlyWhatIsTooLongAndGivesTheTextBack) {
    SceneObject& object = Make(R"(
  children:
    Ticker: {components: {UiTickerTextAnimation: {_speed: 60}}}
    Text: {rect: {anchorMin: [0, 0], anchorMax: [1, 1], size: [0, 0]}, components: {Label: {}}}
)");
    auto ticker = object.FindChild("Ticker")->GetComponent<UiTickerTextAnimation>();
    auto label = object.FindChild("Text")->GetComponent<Label>();
    Rectangle& area = label->Rectangle();
    // Measured against the parent's left edge, so it is 0 at rest and grows negative as the text
    // runs to the left.
    auto leftEdge = [&] { return area.WorldCorners()[0].x - Area(object).WorldCorners()[0].x; };

    // A text that fits its area must stay as it is, with no second copy added.
    label->SetText("Hi");
    ticker->StartTicker(label);
    client.Run(0.1);
    EXPECT_EQ(label->Text(), "Hi");

    // A running text is shown twice, each copy led by a separator, so that the second copy can
    // take the place of the first when the ticker goes round.
    const std::string news = "The arena opens tonight", twice = " - " + news + " - " + news;
    label->SetText(news);
    // Starting anew on a label that already runs must not double the doubled text.
    for (int start = 0; start < 3; start++)
        ticker->StartTicker(label);
    EXPECT_EQ(label->Text(), twice);
    EXPECT_EQ(label->LineCount(), 1);
    // Half the widened area is one copy with its separator, the distance after which the picture
    // repeats. At 60 a second the text stands at -60 after one second; after another single / 60
    // seconds it would stand at -60 - single, and going back by one copy gives -60 again.
    float single = area.Width() / 2;
    client.Run(1);
    EXPECT_NEAR(leftEdge(), -60, 2);
    // Once round, without a jump.
    client.Run(single / 60);
    EXPECT_NEAR(leftEdge(), -60, 3);

    // Switching the ticker off must undo its changes to the label at once: the text, the left edge
    // and the width, which is again that of the parent.
    ticker->Object().SetActive(false);
    EXPECT_EQ(label->Text(), news);
    EXPECT_EQ(leftEdge(), 0);
    EXPECT_EQ(area.Width(), 100);

    ticker->Object().SetActive(true);
    ticker->StartTicker(label);
    // A text set while the ticker runs must win over the one it remembers. If StartTicker put the
    // old news back first, the new text would be lost.
    label->SetText("Closed");
    ticker->StartTicker(label);
    EXPECT_EQ(label->Text(), "Closed");
}

TEST_F(Display, BestFitImageCoversTheCanvas) {
    content.Write("scenes/Cover.yaml", R"(
CanvasRoot:
  components: {Canvas: {}, CanvasScaler: {}}
  children:
    Wide: {components: {Image: {}, UiBestFitImage: {}}, active: false}
    Square: {components: {Image: {}, UiBestFitImage: {}}, active: false}
)");
    // This is a 4:3 screen, and the expected sizes fit a canvas of 1920 x 1440. The 16:9 picture
    // must fill the height, so it is 1440 * 16 / 9 = 2560 wide; the square one must fill the
    // width, so it is 1920 both ways and overlaps above and below.
    Screen::SetSize(2048, 1536);
    Scenes::Load("Cover");
    client.Step();
    auto canvas = SceneObject::Find("CanvasRoot");
    const struct {
        const char* Name;
        int Width, Height;
        Vector2 Size;
    } rows[] = {{"Wide", 160, 90, {2560, 1440}}, {"Square", 90, 90, {1920, 1920}}};
    for (const auto& row : rows) {
        auto image = canvas->FindChild(row.Name)->GetComponent<Image>();
        image->SetSprite(Make<Sprite>(Make<Texture>(Picture(row.Width, row.Height), row.Name)));
        // The image is switched on only after it has its sprite, whose proportions decide the
        // size.
        image->Object().SetActive(true);
        client.Step();
        EXPECT_NEAR(image->Rectangle().Width(), row.Size.x, 1) << row.Name;
        EXPECT_NEAR(image->Rectangle().Height(), row.Size.y, 1) << row.Name;
    }
}

TEST_F(Display, SwappersFollowTheShapeOfTheScreen) {
    SceneObject& object = Make(R"(
  components:
    RectTransformPositionSwapper:
      {RectTrans: ., AlternateAnchoredPosition: [5, 6, 0], UseAspectRatioRangeForAlt: true, MinAspectRatio: 1.2, MaxAspectRatio: 1.5}
    RectTransformSizeSwapper: {RectTrans: ., AlternateSizeDelta: [30, 40]}
)");
    // The ratios are 1.78, 1.33, 1.78 and 1.5. The second lies between 1.2 and 1.5, and the last
    // shows that the upper bound itself still counts. The third row checks that the default place
    // comes back.
    const struct {
        int Width, Height;
        float Place;
    } rows[] = {{1920, 1080, 0}, {1024, 768, 5}, {1600, 900, 0}, {1500, 1000, 5}};
    for (const auto& row : rows) {
        Screen::SetSize(row.Width, row.Height);
        client.Step();
        EXPECT_EQ(Area(object).AnchoredPosition().x, row.Place) << row.Width;
        // The size swapper has no range of ratios here, so the shape of the screen leaves it alone
        // until it is called by hand.
        EXPECT_EQ(Area(object).Size(), Vector2(100, 100));
    }
    object.GetComponent<RectTransformSizeSwapper>()->SetToAlternateSize();
    EXPECT_EQ(Area(object).Size(), Vector2(30, 40));
    object.GetComponent<RectTransformSizeSwapper>()->SetToDefaultSize();
    EXPECT_EQ(Area(object).Size(), Vector2(100, 100));
}

// --- What moves ---

TEST_F(Display, ElementsSlideAndGrowIntoTheirPlaceEachTime) {
    SceneObject& object = Make(R"(
  components: {UiElementAnimation: {duration: 1, animVector: [100, 0], scaleVector: [0.5, 0.5], scaleDelay: 0.5}}
)");
    for (int time = 0; time < 2; time++) {
        // Checked before any frame has passed: being switched on must itself put the element at
        // its start, or it would flash up in its final place.
        EXPECT_EQ(Area(object).AnchoredPosition().x, -100);
        EXPECT_EQ(Area(object).LocalScale().x, 0.5f);
        client.Run(0.75);
        // After 0.75 of 1 second the slide has 25 of its 100 left. Growth starts 0.5 seconds
        // later, so it is a quarter done: 0.5 + 0.25 * 0.5 = 0.625.
        EXPECT_NEAR(Area(object).AnchoredPosition().x, -25, 4);
        EXPECT_NEAR(Area(object).LocalScale().x, 0.625f, 0.03f);
        // Switched off and on in the middle, it begins anew.
        object.SetActive(false);
        object.SetActive(true);
    }
    // The loop ended with a fresh start, so the whole course is still ahead: 0.5 seconds of delay
    // and 1 of growth, with a little to spare.
    client.Run(1.6);
    EXPECT_EQ(Area(object).AnchoredPosition().x, 0);
    EXPECT_EQ(Area(object).LocalScale(), Vector3::One);
}

TEST_F(Display, PulsesAndSpinsWhileActive) {
    SceneObject& object = Make("  components: {UiElementPulseScaleAnimation: {}, UiSpin: {}}\n");
    for (int time = 0; time < 2; time++) {
        // 0.3 seconds to grow and as many to shrink, while it turns by 60 degrees a second.
        client.Run(0.3);
        EXPECT_NEAR(object.Transform().LocalScale().x, 1.25f, 0.01f);
        // The turn goes towards negative angles: 0.3 * 60 = 18 degrees, read as 342. The second
        // round expects the same value, so switching off and on must also reset the angle, which
        // had reached 54 degrees by then.
        EXPECT_NEAR(object.Transform().LocalEulerAngles().z, 360 - 18, 1.5f);
        // One full pulse later the scale is at its peak again.
        client.Run(0.6);
        EXPECT_NEAR(object.Transform().LocalScale().x, 1.25f, 0.03f);
        object.SetActive(false);
        client.Run(0.2);
        EXPECT_EQ(object.Transform().LocalScale(), Vector3::One);
        object.SetActive(true);
    }
}

// --- Numbers ---

TEST_F(Display, ProgressBarShowsWhatIsAllowed) {
    SceneObject& object = Make(R"(
  components: {ProgressBar: {}}
  children:
    ProgressBG: {rect: {size: [200, 10]}, components: {Image: {}}}
    ProgressVisual: {rect: {size: [50, 10]}, components: {Image: {}}}
    ProgressText: {components: {Label: {}}}
)");
    auto bar = object.GetComponent<ProgressBar>();
    // The rows run on one bar, so each starts from what the last one left. The length is 200 *
    // Current / Max, in which Min has no part: 5 of 10 gives 100 even with a minimum of 5. A
    // refused Current keeps the earlier value but the new maximum is taken, so after 5/10 the
    // fourth row shows 5/4 and 200 * 5 / 4 = 250. A maximum of 0 must give length 0.
    const struct {
        float Min, Max, Current, Length;
        const char* Text;
        std::vector<std::string> Errors;
    } rows[] = {
        {0, 0, 0, 0, "0/0", {}},
        {5, 10, 5, 100, "5/10", {}},
        // What is out of range changes nothing.
        {0, 10, 12, 100, "5/10", {"Current cannot be greater than max value. 12 > 10"}},
        {2, 4, 1, 250, "5/4", {"Current cannot be less than min value. 1 < 2"}},
        {0, 8, 2.5f, 62.5f, "2.5/8", {}},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.Text);
        bar->SetValue(row.Min, row.Max, row.Current);
        EXPECT_EQ(client.TakeErrors(), row.Errors);
        client.Step();
        EXPECT_EQ(Area(*object.FindChild("ProgressVisual")).Size(), Vector2(row.Length, 10));
        EXPECT_EQ(client.TextOf(bar, "ProgressText"), row.Text);
    }
}

TEST_F(Display, BatteryLevelsHaveTheirColoursAndTexts) {
    SceneObject& object = Make(R"(
  components: {BatteryWidget: {}}
  children:
    _batteryUi:
      children:
        _batteryIcon: {components: {Image: {}}}
        _chargePctLbl: {components: {Label: {}}}
        _chargingImg: {}
)");
    auto battery = object.GetComponent<BatteryWidget>();
    // The display is hidden as soon as the widget exists, so the rows ask its methods directly.
    EXPECT_FALSE(object.FindChild("_batteryUi")->IsActive());
    // The levels sit on the borders: 0.2 is already white and 0.5 already green, while 0.19 is
    // still red. 12.5 percent must read 12%, not be rounded up.
    const struct {
        float Level;
        Colour Shown;
        const char* Text;
    } rows[] = {
        {0.19f, {1, 0, 0}, "19%"}, {0.2f, {1, 1, 1}, "20%"}, {0.5f, {0, 1, 0}, "50%"}, {0.125f, {1, 0, 0}, "12%"}};
    for (const auto& row : rows) {
        EXPECT_EQ(battery->GetStatusColor(row.Level), row.Shown) << row.Text;
        EXPECT_EQ(BatteryWidget::GetChargePercentText(row.Level), row.Text);
    }
}

// --- Buttons ---

TEST_F(Display, HitBoxPassesPressesOnToItsButton) {
    SceneObject& object = Make(R"(
  components: {Graphic: {}, Button: {}, ButtonHitBoxOverride: {_width: 300, _height: 200}}
)");
    int clicks = 0;
    object.GetComponent<Button>()->OnClick.Add([&] { clicks++; });
    Vector2 middle{static_cast<float>(Screen::Width()) / 2, static_cast<float>(Screen::Height()) / 2};
    // A box of 300 x 200 reaches 150 and 100 from the middle. The point (140, 90) is inside it but
    // well outside the button's own 100 x 100; (160, 90) misses it by 10, so the later click there
    // must not count.
    client.PressMouse(middle + Vector2{140, 90});
    EXPECT_EQ(object.GetComponent<Button>()->State(), ControlState::Pressed);
    client.ReleaseMouse(middle + Vector2{140, 90});
    EXPECT_EQ(clicks, 1);
    client.Click(middle + Vector2{160, 90});
    EXPECT_EQ(clicks, 1);
}

class Button3dTest : public TestWindows<> {
protected:
    Button3dTest() {
        auto camera = client.Add<Camera>();
        camera->SetOrder(-5);
        // From here the camera has the coin in the middle of its picture, which is where the tests
        // point.
        camera->Transform().SetPosition({0, 0, -10});
        coin = client.Add<SphereCollider>("Coin")->Object().AddComponent<Button3d>();
        coin->onClick.Add([this] { story += "click "; });
        coin->onMouseEnter.Add([this] { story += "enter "; });
        coin->onMouseExit.Add([this] { story += "exit "; });
        coin->onSelectionChange.Add([this](bool isSelected) { story += isSelected ? "select " : "deselect "; });
        coin->onGamepadSubmit.Add([this] { story += "submit "; });
        // Whatever already stands on the canvas could cover the coin, so it is switched off.
        for (const auto& child : Manager().GetCanvasTransform()->Children())
            child->SetActive(false);
    }
    // Hands the story over and empties it, so each expectation sees only what has happened since
    // the one before.
    std::string TakeStory() { return std::exchange(story, ""); }

    std::string story;
    Ref<Button3d> coin;
    Vector2 middle{static_cast<float>(Screen::Width()) / 2, static_cast<float>(Screen::Height()) / 2};
};

TEST_F(Button3dTest, AnswersTheMouseWhereNoWindowCoversIt) {
    // The click first brings the pointer onto the coin, hence the enter before it.
    client.Click(middle);
    EXPECT_EQ(TakeStory(), "enter click ");

    auto panel = SceneObject::Make("Panel", Manager().GetCanvasTransform().Get());
    // A graphic over the whole canvas stands for a window: the coin must notice that the pointer
    // has left it, and must not be clicked through the panel.
    panel->AddComponent<Graphic>()->Rectangle().Fill();
    panel->SetLayer(Manager().GetCanvasTransform()->Layer());
    client.Step();
    client.Click(middle);
    EXPECT_EQ(TakeStory(), "exit ");
    panel->SetActive(false);
    // The mouse does not move here. The coin must find out by itself, within a few frames, that it
    // is uncovered again.
    client.Run(0.05);
    EXPECT_EQ(TakeStory(), "enter ");

    // While disabled it must stay silent about clicks and about the pointer leaving and coming
    // back. The pointer ends over the coin, so an enter is due once the override is lifted.
    coin->SetDisabledOverride(true);
    EXPECT_FALSE(coin->GetSelectable()->IsInteractable());
    client.Click(middle);
    client.MoveMouse(Vector2{0, 0});
    client.MoveMouse(middle);
    EXPECT_EQ(TakeStory(), "");
    coin->SetDisabledOverride(false);
    client.Run(0.05);
    client.Click(middle);
    EXPECT_EQ(TakeStory(), "enter click ");

    for (bool isCovered : {true, false}) {
        panel->SetActive(isCovered);
        client.Run(0.05);
        client.Tap(middle);
        // Touch follows the same rule as the mouse. Only the click is looked for, as the story may
        // hold enter or exit too.
        EXPECT_EQ(TakeStory().find("click") == std::string::npos, isCovered);
    }
}

TEST_F(Button3dTest, AGamepadSubmitsItAndCancelsItsWindow) {
    auto window = Manager().GetCanvasTransform()->FindChild("Screen");
    UiEvent event;
    // Calls both handlers directly, so the outcome depends only on the gamepad and on the window
    // in front.
    auto send = [&] {
        coin->OnSubmit(event);
        coin->OnCancel(event);
    };
    send();
    EXPECT_EQ(TakeStory(), "");

    TestGamepad gamepad(client);
    gamepad.Wake();
    window->SetActive(true);
    auto frame = SceneObject::Make("Window", Manager().GetCanvasTransform().Get())->AddComponent<QuorrinWindow>();
    frame->CancelHandler = [this](UiEvent&) { story += "cancel "; };
    client.Run(0.1);
    // Cancelling goes to the foreground window, so the rest would mean nothing if this were
    // another one.
    ASSERT_EQ(Manager().GetForegroundWindow(), frame);
    send();
    EXPECT_EQ(TakeStory(), "submit ");
    // Until now the coin did not belong to the window, so it could be submitted but could not
    // cancel it. Naming the coin's object as an allowed parent makes the difference.
    frame->AddAllowedSelectableParent(&coin->Object());
    send();
    EXPECT_EQ(TakeStory(), "submit cancel ");
}

}  // namespace
