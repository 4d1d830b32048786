/*
 * Plays mouse and touch input to a test client and checks which scene objects hear of it, and in
 * which order. Small components write the events they receive into one shared story as "name
 * event". A test moves the pointer, then takes the story and compares it whole, so that a missing,
 * additional or misplaced event fails. Taking also empties it, so a comparison covers only what
 * happened since the last one. The tests lead from finding what lies under the pointer through
 * presses, hovering, clicks and drags to fingers, the selection and events that rise through the
 * parents.
 */
#include "engine/ui/Pointer.h"

#include <gtest/gtest.h>

#include "engine/input/InputEvents.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Selection.h"
#include "engine/ui/UiEvents.h"
#include "tests/support/engine/TestClient.h"

namespace {

using Story = std::vector<std::string>;
// Global because the components below have no way to the fixture. It outlives the single test, so
// entries left behind would turn up in the next one.
Story story;

void Write(const Component& who, const std::string& what) {
    story.push_back(who.Name() + " " + what);
}

class Hovered : public Component, public PointerEnterHandler, public PointerExitHandler {
    DESCRIBED(Hovered, Component)

    void OnPointerEnter(PointerEvent&) override { Write(*this, "enter"); }
    void OnPointerExit(PointerEvent&) override { Write(*this, "exit"); }
};
DESCRIBE(Hovered) {}

class Pressed : public Component, public PointerDownHandler, public PointerUpHandler, public PointerClickHandler {
    DESCRIBED(Pressed, Component)

public:
    // A copy, for looking at after the event is over. Only a click writes it; a press that ends
    // without one leaves the former values.
    PointerEvent Last;

private:
    void OnPointerDown(PointerEvent&) override { Write(*this, "down"); }
    void OnPointerUp(PointerEvent&) override { Write(*this, "up"); }
    void OnPointerClick(PointerEvent& event) override {
        Write(*this, "click");
        Last = event;
    }
};
DESCRIBE(Pressed) {}

class Dragged : public Component,
                public PrepareDragHandler,
                public BeginDragHandler,
                public DragHandler,
                public EndDragHandler {
    DESCRIBED(Dragged, Component)

    void OnPrepareDrag(PointerEvent&) override { Write(*this, "prepare"); }
    void OnBeginDrag(PointerEvent&) override { Write(*this, "begin"); }
    void OnDrag(PointerEvent&) override { Write(*this, "drag"); }
    void OnEndDrag(PointerEvent&) override { Write(*this, "end"); }
};
DESCRIBE(Dragged) {}

class DropTarget : public Component, public DropHandler {
    DESCRIBED(DropTarget, Component)

    void OnDrop(PointerEvent& event) override { Write(*this, "drop " + event.Dragged->Name()); }
};
DESCRIBE(DropTarget) {}

// Turns away every point. While it is enabled, that takes its own object and all below it out of
// the search for what is hit.
class Ghost : public Component, public HitFilter {
    DESCRIBED(Ghost, Component)

    bool AcceptsHit(Vector2, const Camera*) const override { return false; }
};
DESCRIBE(Ghost) {}

struct PointerTest : testing::Test {
    // Runs after failed tests too, where entries may be left that nobody took.
    ~PointerTest() override { story.clear(); }

    // 100 x 100 pixels.
    Ref<SceneObject> AddArea(std::string name, Vector2 position, SceneObject* parent = nullptr) {
        // The position is that of the centre: an area at 200 reaches from 150 to 250. Of two areas
        // with the same parent the later one lies in front, so the order of the calls matters.
        auto graphic = client.Add<Graphic>(std::move(name), parent ? parent : client.Canvas());
        graphic->Rectangle().SetPosition(Vector3(position));
        return &graphic->Object();
    }
    static Story TakeStory() { return std::exchange(story, {}); }

    TestClient client;
};

TEST_F(PointerTest, HitsTheFrontMostTargetThatIsNotLetThrough) {
    // back reaches from 150 to 250 and front from 190 to 290: 220 lies in both, 170 only in back
    // and 400 in neither.
    auto back = AddArea("back", {200, 200}), front = AddArea("front", {240, 200});
    EXPECT_EQ(Pointer::HitAt({220, 200}).Object, front);
    EXPECT_EQ(Pointer::HitAt({170, 200}).Object, back);
    EXPECT_EQ(Pointer::HitAt({400, 200}).Object, nullptr);

    front->GetComponent<Graphic>()->SetPointerTarget(false);
    EXPECT_EQ(Pointer::HitAt({220, 200}).Object, back);
    front->GetComponent<Graphic>()->SetPointerTarget(true);
    // The last sibling is in front.
    back->SetAsLastSibling();
    EXPECT_EQ(Pointer::HitAt({220, 200}).Object, back);

    auto filter = back->AddComponent<Ghost>();
    // A child lies in front of its parent, so inner would be hit here if the filter on back did
    // not count for it.
    auto inner = AddArea("inner", {200, 200}, back.Get());
    EXPECT_EQ(Pointer::HitAt({220, 200}).Object, front) << "the filter counts for all below it";
    filter->SetEnabled(false);
    EXPECT_EQ(Pointer::HitAt({220, 200}).Object, inner);

    back->AddComponent<CanvasGroup>()->SetBlocksPointer(false);
    EXPECT_EQ(Pointer::HitAt({220, 200}).Object, front);
    // The group still lets the pointer through back and inner, so without front nothing is left to
    // hit.
    SceneObject::Destroy(front);
    EXPECT_EQ(Pointer::HitAt({220, 200}).Object, nullptr);
}

TEST_F(PointerTest, MasksCutOffHits) {
    auto window = AddArea("window", {200, 200});
    window->AddComponent<Mask>();
    // The row reaches from 230 to 330, the window only to 250. At 300 there is a row, but no
    // window to see it through.
    auto row = AddArea("row", {280, 200}, window.Get());
    EXPECT_EQ(Pointer::HitAt({240, 200}).Object, row);
    EXPECT_EQ(Pointer::HitAt({300, 200}).Object, nullptr);
}

// A dialog in front of another control, and one beside both: they meet at 250. Players need 0.4 seconds to look.
struct QuickPressTest : PointerTest {
    // The areas exist by now, since members are initialised before this body runs, in the order of
    // their declaration. That order also puts dialog in front of behind.
    QuickPressTest() {
        for (const auto& object : {behind, dialog, beside})
            object->AddComponent<Pressed>();
    }

    // Whether the press is for anybody, who hears of it down, up and as a click then.
    bool Press(Vector2 at) {
        // Taking the story right after the click makes each call count only its own press.
        client.Click(at);
        return TakeStory().size() == 3;
    }

    Ref<SceneObject> behind = AddArea("behind", {200, 200}), dialog = AddArea("dialog", {200, 200});
    Ref<SceneObject> beside = AddArea("beside", {300, 200});
};

TEST_F(QuickPressTest, TheSecondOneIsForWhatTheFirstOneHit) {
    // 245 lies in dialog and 255 in beside, only ten pixels away.
    EXPECT_TRUE(Press({245, 200}));
    EXPECT_TRUE(Press({255, 200})) << "hits the one beside it, and both are still there";
    EXPECT_TRUE(Press({245, 200}));
    // This uncovers behind at 245. The player has aimed at the dialog there, and only 0.15 of the
    // 0.4 seconds pass before the next press.
    dialog->SetActive(false);
    client.Run(0.15);
    client.PressMouse(Vector2{245, 200});
    EXPECT_TRUE(Pointer::IsOverUi());
    client.ReleaseMouse(Vector2{245, 200});
    EXPECT_TRUE(Pointer::IsOverUi()) << "things behind the UI hear of the release, too";
    // The press was over the UI and still nobody heard of it, neither down nor up.
    EXPECT_EQ(TakeStory(), Story());
    // This is behind as well, which was kept from the press just before. 170 is 75 pixels away
    // from that one, so it counts as a new aim and needs no waiting.
    EXPECT_TRUE(Press({170, 200})) << "aimed elsewhere";
}

TEST_F(QuickPressTest, WhoeverHadTimeToLookPressesWhatIsThere) {
    EXPECT_TRUE(Press({200, 200}));
    dialog->SetActive(false);
    // Just over the 0.4 seconds, so the press goes to behind.
    client.Run(0.45);
    EXPECT_TRUE(Press({200, 200}));
}

TEST_F(QuickPressTest, LoadingIsNoTimeToLookAndWhoeverPressesOnIsHeard) {
    EXPECT_TRUE(Press({200, 200}));
    dialog->SetActive(false);
    // One frame of two seconds, five times what a player needs, and still it does not count as
    // time to look.
    client.Step(2);
    EXPECT_FALSE(Press({200, 200})) << "nothing was drawn while the client loaded for two seconds";
    client.Run(0.15);
    EXPECT_FALSE(Press({200, 200}));
    // Only 0.15 seconds since the last press in vain. Had that press started the wait anew, this
    // one would be lost as well.
    client.Run(0.15);
    EXPECT_TRUE(Press({200, 200})) << "the presses before it put nothing off";
}

TEST_F(PointerTest, PressForNobodyStillPullsTheList) {
    auto list = AddArea("list", {200, 200});
    list->AddComponent<Dragged>();
    // Both lie at the same place. row comes later and covers next until it is switched off.
    auto next = AddArea("next", {200, 200}, list.Get()), row = AddArea("row", {200, 200}, list.Get());
    for (const auto& one : {next, row}) {
        one->AddComponent<Pressed>();
        one->AddComponent<Dragged>();
    }
    client.Tap(row);
    // The row's own Dragged takes the prepare, so the list hears nothing. Without a movement there
    // is no begin.
    EXPECT_EQ(TakeStory(), (Story{"row down", "row prepare", "row up", "row click"}));
    row->SetActive(false);
    // next has only just come to light, so the press is for nobody: next hears neither down nor
    // prepare. The list was there all along and takes the drag instead.
    client.Touch(next, TouchPhase::Began);
    client.Touch(Vector2{200, 225}, TouchPhase::Moved);
    client.Touch(Vector2{200, 225}, TouchPhase::Ended);
    EXPECT_EQ(TakeStory(), (Story{"list prepare", "list begin", "list drag", "list end"}));
}

TEST_F(PointerTest, EnterAndExitGoToAllAncestors) {
    auto window = AddArea("window", {200, 200}), other = AddArea("other", {400, 200});
    auto button = AddArea("button", {200, 200}, window.Get());
    for (const auto& object : {window, other, button})
        object->AddComponent<Hovered>();
    // It reaches from 190 to 210 now, so 240, 240 lies in the window but outside the button.
    button->GetComponent<Graphic>()->Rectangle().SetSize({20, 20});

    client.MoveMouse(button);
    // Enter goes from the outermost object inwards. Exit goes the other way, as the end of this
    // test shows.
    EXPECT_EQ(TakeStory(), (Story{"window enter", "button enter"}));
    EXPECT_TRUE(Pointer::IsOverUi());
    client.MoveMouse(Vector2{240, 240});
    EXPECT_EQ(TakeStory(), (Story{"button exit"}));
    client.MoveMouse(other);
    // What the mouse leaves hears of it before what it enters.
    EXPECT_EQ(TakeStory(), (Story{"window exit", "other enter"}));

    // What is switched off cleans up by itself.
    client.MoveMouse(button);
    TakeStory();
    // The button gets no exit for this, and the window stays entered, so nothing is written.
    button->SetActive(false);
    client.Step();
    EXPECT_EQ(TakeStory(), (Story{}));
    // The mouse has not moved. One step is enough to find what lies under it now.
    button->SetActive(true);
    client.Step();
    EXPECT_EQ(TakeStory(), (Story{"button enter"}));
    client.MoveMouse(Vector2{900, 600});
    EXPECT_EQ(TakeStory(), (Story{"button exit", "window exit"}));
    EXPECT_FALSE(Pointer::IsOverUi());
}

TEST_F(PointerTest, ClickNeedsPressAndReleaseOnTheSameObject) {
    auto button = AddArea("button", {200, 200}), other = AddArea("other", {400, 200});
    auto handler = button->AddComponent<Pressed>();
    other->AddComponent<Pressed>();
    // Inside a button lies a picture that handles nothing.
    auto picture = AddArea("picture", {200, 200}, button.Get());

    // The picture is what is hit, and the events rise from it to the button. Under still names the
    // picture.
    client.Click(picture, MouseButton::Right);
    EXPECT_EQ(TakeStory(), (Story{"button down", "button up", "button click"}));
    EXPECT_EQ(handler->Last.Button, MouseButton::Right);
    EXPECT_EQ(handler->Last.Under, picture);

    client.PressMouse(button);
    // The release goes to the object that was pressed, not to the one under the pointer, so other
    // hears nothing.
    client.ReleaseMouse(other);
    EXPECT_EQ(TakeStory(), (Story{"button down", "button up"}));

    // Another window comes to the front.
    client.PressMouse(button);
    // Losing the focus ends the press like a release, but without a click, although the mouse is
    // still over the button.
    InputEvents::SetFocus(false);
    client.Step();
    EXPECT_EQ(TakeStory(), (Story{"button down", "button up"}));
}

TEST_F(PointerTest, QuickClicksAreCounted) {
    auto handler = AddArea("button", {200, 200})->AddComponent<Pressed>();
    std::vector<int> counts;
    // The pause before each click. After 0.2 seconds the count goes on, up to 3; 0.4 are too long,
    // and it starts again at 1.
    for (double pause : {0.0, 0.2, 0.2, 0.4}) {
        client.SetClocksForward(pause);
        client.Click(handler);
        counts.push_back(handler->Last.ClickCount);
    }
    EXPECT_EQ(counts, (std::vector{1, 2, 3, 1}));
}

TEST_F(PointerTest, AnotherObjectThatTakesTheDragPreventsTheClick) {
    auto list = AddArea("list", {200, 200}), bin = AddArea("bin", {400, 200});
    auto row = AddArea("row", {200, 200}, list.Get());
    list->AddComponent<Dragged>();
    // The row has nothing that takes a drag, so the prepare rises to the list.
    row->AddComponent<Pressed>();
    bin->AddComponent<DropTarget>();

    client.PressMouse(row);
    EXPECT_EQ(TakeStory(), (Story{"row down", "list prepare"}));
    // About 7 pixels from the press, too few for a drag. The 12 pixels of the next move are
    // enough, and they bring begin and the first drag together.
    client.MoveMouse(Vector2{205, 205});
    EXPECT_EQ(TakeStory(), (Story{})) << "a trembling hand";
    EXPECT_TRUE(Pointer::MayClick(*row));
    client.MoveMouse(Vector2{212, 200});
    EXPECT_EQ(TakeStory(), (Story{"list begin", "list drag"}));
    EXPECT_FALSE(Pointer::MayClick(*row));
    client.MoveMouse(bin);
    EXPECT_EQ(TakeStory(), (Story{"list drag"}));
    client.ReleaseMouse(bin);
    // The pressed row hears up but no click. The drop names the list, which took the drag, and not
    // the row where it started.
    EXPECT_EQ(TakeStory(), (Story{"row up", "bin drop list", "list end"}));
}

TEST_F(PointerTest, ReleaseComesInOrder) {
    auto card = AddArea("card", {200, 200});
    card->AddComponent<Hovered>();
    card->AddComponent<Pressed>();
    card->AddComponent<Dragged>();
    card->AddComponent<DropTarget>();
    client.Touch(card, TouchPhase::Began);
    // 30 pixels make it a drag, yet the finger is still on the card, which reaches to 250. So the
    // card is dropped on itself.
    client.Touch(Vector2{230, 200}, TouchPhase::Moved);
    EXPECT_TRUE(Pointer::IsOverUi(0));
    TakeStory();
    client.Touch(Vector2{230, 200}, TouchPhase::Ended);
    // No click, since the card was dragged. The exit comes last, because a lifted finger is no
    // longer over anything.
    EXPECT_EQ(TakeStory(), (Story{"card up", "card drop card", "card end", "card exit"}));
    EXPECT_TRUE(Pointer::IsOverUi(0)) << "where it was lifted in this frame";
    client.Step();
    EXPECT_FALSE(Pointer::IsOverUi(0));
}

TEST_F(PointerTest, AFingerIsLargerThanAPointer) {
    auto panel = AddArea("panel", {200, 200});
    // Behind the panel, and a little larger.
    auto shade = AddArea("shade", {200, 200});
    // Around 200, the panel reaches from 0 to 400 and the shade from -10 to 410.
    panel->GetComponent<Graphic>()->Rectangle().SetSize({400, 400});
    shade->GetComponent<Graphic>()->Rectangle().SetSize({420, 420});
    shade->SetSiblingIndex(0);
    shade->AddComponent<Button>();
    shade->AddComponent<Pressed>();
    auto row = AddArea("row", {200, 200});
    row->AddComponent<Button>();
    row->AddComponent<Pressed>();
    constexpr float Edge = 250;
    client.Tap(Vector2{200, Edge + 8});
    EXPECT_EQ(TakeStory(), (Story{"row down", "row up", "row click"})) << "just beside it";
    // 40 pixels beside the row are too far even for a finger, and the panel under it handles
    // nothing.
    client.Tap(Vector2{200, Edge + 40});
    // On the edge of the panel, which keeps the finger from the shade.
    client.Tap(Vector2{200, 395});
    // A mouse gets no margin: the place from which a finger reached the row reaches nobody here.
    client.Click(Vector2{200, Edge + 8});
    EXPECT_EQ(TakeStory(), (Story{}));
}

TEST_F(PointerTest, AFingerRollsWhileItTapsAndMayRest) {
    auto handler = AddArea("button", {200, 200})->AddComponent<Pressed>();
    for (const double seconds : {0.1, 0.6}) {
        // This is 2 pixels inside the button, which ends at 250, and the finger is lifted 10
        // pixels outside. Nothing here takes a drag, so neither the 12 pixels nor a rest of 0.6
        // seconds costs the click.
        client.Touch(Vector2{200, 248}, TouchPhase::Began);
        client.Run(seconds);
        client.Touch(Vector2{200, 260}, TouchPhase::Ended);
        EXPECT_EQ(TakeStory(), (Story{"button down", "button up", "button click"}));
        // The time can still be asked for after the finger was lifted.
        EXPECT_NEAR(Pointer::SecondsHeld(handler->Last.Finger), seconds, 0.1);
        client.Run(1);
    }
}

TEST_F(PointerTest, APressElsewhereClearsTheSelection) {
    auto field = AddArea("field", {200, 200});
    Selection::Set(field);
    // Nothing lies at this place, and even such a press takes the selection away.
    client.Click(Vector2{600, 600});
    EXPECT_EQ(Selection::Current(), nullptr);
}

// --- Events of the game's own ---

UI_EVENT_HANDLER(PageHandler, OnPage, UiEvent);

// Marks the event as used, which is how the sender learns that somebody handled it.
class Book : public Component, public PageHandler {
    DESCRIBED(Book, Component)

public:
    bool IsTorn = false;

private:
    void OnPage(UiEvent& event) override {
        // Throws before anything is written or used, so to the sender a torn book looks like
        // nobody.
        if (IsTorn)
            throw std::runtime_error("torn");
        Write(*this, "page");
        event.Use();
    }
};
DESCRIBE(Book) {}

TEST_F(PointerTest, EventsRiseToTheFirstThatHandlesThem) {
    auto outer = client.Add<Book>("outer"), inner = client.Add<Book>("inner", &outer->Object());
    auto page = client.Add<Rectangle>("page", &inner->Object());
    // Makes a fresh event each time, or the mark from one call would count for the next.
    auto send = [&] {
        UiEvent event;
        UiEvents::SendUp(Ref<SceneObject>(&page->Object()), &PageHandler::OnPage, event);
        return event.IsUsed();
    };
    EXPECT_TRUE(send());
    // Its object stays active, but a disabled component is passed over, and outer gets the event.
    inner->SetEnabled(false);
    EXPECT_TRUE(send());
    EXPECT_EQ(TakeStory(), (Story{"inner page", "outer page"}));
    outer->IsTorn = true;
    // inner is still disabled, so the event reaches outer. The exception does not come out of
    // SendUp; it ends up among the errors of the client.
    EXPECT_FALSE(send());
    EXPECT_EQ(client.TakeErrors().size(), 1);
}

}  // namespace
