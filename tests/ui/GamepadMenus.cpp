/*
 * Drives menus with a simulated gamepad and mouse and checks what is selected, shown or changed
 * afterwards. The window tests share a fixture whose gamepad feeds the same client that they step,
 * and they read the selection back by its object's name. The other tests build single components
 * in a bare client: icon sets, action tags in texts, scrolling lists, tabs and the hiding of the
 * mouse's arrow. Many checks depend on how much time has passed, so the steps and runs between a
 * press and its expectation belong to the test.
 */
#include "base/Files.h"
#include "engine/input/Cursor.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Selection.h"
#include "engine/ui/VerticalGroup.h"
#include "tests/support/assets/TestBundles.h"
#include "tests/support/services/core/TestStartUp.h"
#include "tests/support/ui/TestGamepad.h"
#include "tests/support/ui/TestWindows.h"
#include "ui/input/EventTriggers.h"
#include "ui/input/GamepadActionIcon.h"
#include "ui/input/GamepadActionText.h"
#include "ui/input/GamepadIconCatalog.h"
#include "ui/input/InactiveCursorHider.h"
#include "ui/input/ScrollRectGamepadInput.h"
#include "ui/input/TabGroup.h"
#include "ui/windows/QuorrinWindow.h"

namespace {

using Story = std::vector<std::string>;

// Writes down what its object hears as "<object name> <event>", in the order of arrival. Heard
// must point to a Story before the first event comes, because Note writes through it without
// looking.
class Listener : public Component,
                 public IInspectChangeHandler,
                 public SubmitHandler,
                 public CancelHandler,
                 public ITabLeftHandler,
                 public ITabRightHandler {
    DESCRIBED(Listener, Component)

public:
    // Not owned. Several listeners may share one Story, which then also shows the order of events
    // between objects.
    Story* Heard = nullptr;

    // One handler hears both the start and the end of an inspection, so the flag picks the word.
    void OnInspectChange(InspectEventData& event) override { Note(event.IsInspecting ? "inspected" : "rests"); }
    void OnSubmit(UiEvent&) override { Note("submit"); }
    void OnCancel(UiEvent&) override { Note("cancel"); }
    void OnTabLeft(UiEvent&) override { Note("tab left"); }
    void OnTabRight(UiEvent&) override { Note("tab right"); }

private:
    void Note(const std::string& what) const { Heard->push_back(Name() + " " + what); }
};
DESCRIBE(Listener) {}

class GamepadMenusTest : public TestWindows<> {
protected:
    // With nothing selected this gives an empty string, so an expectation fails with readable text
    // instead of following a null reference.
    static std::string Selected() { return Selection::Current() ? Selection::Current()->Name() : ""; }

    // The client comes from the base class, which is built before this member, so it is ready to
    // be passed here.
    TestGamepad gamepad{client};
};

// Goes from the start menu through the options to the volume slider, and checks that leaving with
// B undoes the change.
TEST_F(GamepadMenusTest, ChangesASettingFromTheStartMenu) {
    gamepad.Press(SDL_CONTROLLER_BUTTON_A);
    EXPECT_EQ(Selected(), "_welcomeButton") << "The first press only wakes the menu.";
    gamepad.Press(SDL_CONTROLLER_BUTTON_DPAD_DOWN);
    EXPECT_EQ(Selected(), "_optionsButton");
    gamepad.Press(SDL_CONTROLLER_BUTTON_A);
    // Waits for the window itself rather than for a guessed time; the half second after it lets
    // the window settle before the next press.
    ASSERT_TRUE(client.RunUntil([] { return Manager().IsWindowVisible("OptionsWinMobile"); }));
    client.Run(0.5);
    gamepad.Press(SDL_CONTROLLER_BUTTON_A);
    ASSERT_TRUE(client.RunUntil([] { return Manager().PopupCount() == 1; }));
    client.Run(0.5);
    gamepad.Press(SDL_CONTROLLER_BUTTON_RIGHTSHOULDER);
    EXPECT_EQ(Selected(), "Slider");
    // Kept for two checks: one step to the left takes 0.1 away, and cancelling must bring back
    // exactly this value.
    float before = SettingsManager::Instance()->GetSettings().MasterVolume;
    gamepad.Press(SDL_CONTROLLER_BUTTON_DPAD_LEFT);
    // Needs a tolerance, since 0.1 has no exact form as a float.
    EXPECT_NEAR(SettingsManager::Instance()->GetSettings().MasterVolume, before - 0.1f, 1e-4f);

    gamepad.Press(SDL_CONTROLLER_BUTTON_B);
    client.Run(0.5);
    EXPECT_EQ(Manager().PopupCount(), 0);
    // Compared exactly: the old value has to be put back, not reached again by arithmetic.
    EXPECT_EQ(SettingsManager::Instance()->GetSettings().MasterVolume, before);
}

TEST_F(GamepadMenusTest, ListsOfDropdownsBelongToTheirWindow) {
    auto dropdown = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Dropdown"), Find("Screen/StartMenu").Get())
                        ->GetComponent<Dropdown>();
    dropdown->AddOptions(std::vector<std::string>{"one", "two"});
    // An unwoken menu spends its first press on waking, as the first test shows, so this has to
    // come before the presses that count.
    gamepad.Wake();
    dropdown->Select();
    // The first A opens the list, Down goes from "one" to "two" and the second A takes it, which
    // makes the value 1, counted from zero.
    gamepad.Press(SDL_CONTROLLER_BUTTON_A);
    gamepad.Press(SDL_CONTROLLER_BUTTON_DPAD_DOWN);
    gamepad.Press(SDL_CONTROLLER_BUTTON_A);
    EXPECT_EQ(dropdown->Value(), 1);
}

TEST_F(GamepadMenusTest, WindowsWithoutADefaultSelectTheirFirstControl) {
    gamepad.Wake();
    auto window = client.Add<QuorrinWindow>("Window", Find("_dynamicUiRoot").Get());
    int cancels = 0;
    window->CancelHandler = [&](UiEvent& event) {
        event.Use();
        cancels++;
    };
    client.Step();
    // The window has no control yet that could be selected, so the press must reach the window's
    // own handler.
    gamepad.Press(SDL_CONTROLLER_BUTTON_B);
    EXPECT_EQ(cancels, 1);

    // A control that arrives after the window has opened is selected on the next step, though
    // nobody has named it as the default.
    client.Add<Selectable>("late", &window->Object());
    client.Step();
    EXPECT_EQ(Selected(), "late");
    auto wanted = client.Add<Selectable>("default", &window->Object());
    // Naming a default moves the selection away from "late" at once; no step is needed before the
    // check.
    window->UpdateDefaultSelectable(&wanted->Object());
    EXPECT_EQ(Selected(), "default");
}

TEST_F(GamepadMenusTest, SelectedObjectHearsWhatWasPressed) {
    gamepad.Wake();
    Story story;
    auto window = client.Add<QuorrinWindow>("Window", Find("_dynamicUiRoot").Get());
    auto first = client.Add<Listener>("first", &window->Object());
    auto second = client.Add<Listener>("second", &window->Object());
    // Both write into one story, so that the expectations cover the order between the two objects
    // as well.
    first->Heard = second->Heard = &story;
    Selection::Set(&first->Object());
    client.Step();
    // The exchange empties the story, so each expectation sees only what came since the last one.
    // Being selected while X is up is reported as resting.
    EXPECT_EQ(std::exchange(story, {}), Story{"first rests"});

    gamepad.Hold(SDL_CONTROLLER_BUTTON_X);
    client.Step();
    // The selection moves while X is still held. The inspection passes on to the second object,
    // and the first hears nothing of its end: only the second "rests" when X is let go.
    Selection::Set(&second->Object());
    client.Step();
    gamepad.Release(SDL_CONTROLLER_BUTTON_X);
    client.Step();
    EXPECT_EQ(std::exchange(story, {}), (Story{"first inspected", "second inspected", "second rests"}));

    // Both buttons go down before the same step. Neither swallows the other, and submit is heard
    // before cancel.
    for (auto button : {SDL_CONTROLLER_BUTTON_A, SDL_CONTROLLER_BUTTON_B})
        gamepad.Hold(button);
    client.Step();
    EXPECT_EQ(std::exchange(story, {}), (Story{"second submit", "second cancel"}));
    // With both shoulders down in one step only the left one counts. A and B are still held here
    // and must not report again.
    for (auto button : {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, SDL_CONTROLLER_BUTTON_RIGHTSHOULDER})
        gamepad.Hold(button);
    client.Step();
    EXPECT_EQ(story, Story{"second tab left"});
}

// --- Pictures of buttons ---

TEST_F(GamepadMenusTest, TextsAndIconsShowTheButtonsWhileAGamepadIsUsed) {
    auto label = client.Add<Label>("Label", Find("_dynamicUiRoot").Get());
    // Set before the component is added, which must then find the tag and take it out as long as
    // no gamepad is used: "OK <gamepadAction=Confirm>" reads "OK ".
    label->SetText("OK <gamepadAction=Confirm>");
    GamepadActionText::DEBUG_AddAndInitializeComponent(label);
    auto button = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("IconButton"), Find("_dynamicUiRoot").Get());
    auto icon = button->FindChild("Icon")->GetComponent<Image>();
    // Remembered so that the test can tell when the icon has changed and whether it gets its own
    // picture back.
    auto usual = AssetCache::Load<Sprite>("UI/Icons/Close");
    icon->SetSprite(usual);
    GamepadActionIcon::DEBUG_AddAndInitializeComponent(*button, GamepadInput::ActionType::Cancel);
    EXPECT_EQ(label->Text(), "OK ");

    // Pictures may take some frames to load, so the test waits for any change first and only then
    // checks which picture came.
    auto isLoaded = [&] { return icon->Sprite() != usual; };
    gamepad.Wake();
    ASSERT_TRUE(client.RunUntil(isLoaded));
    EXPECT_EQ(icon->Sprite()->Path(), "UI/Gamepad/East");
    EXPECT_EQ(label->Text(), "OK <sprite name=\"gamepadButton_South\">");
    EXPECT_EQ(TextSprites::Find("gamepadButton_South")->Path(), "UI/Gamepad/South");

    // A mouse press ends the use of the gamepad: the icon returns to its usual picture and the tag
    // becomes empty text again.
    client.PressMouse(Vector2{1, 1});
    EXPECT_EQ(icon->Sprite(), usual);
    EXPECT_EQ(label->Text(), "OK ");
}

TEST_F(GamepadMenusTest, PicturesThatComeTooLateStayAway) {
    auto label = client.Add<Label>("Label", Find("_dynamicUiRoot").Get());
    label->SetText("<gamepadAction=Advance>");
    GamepadActionText::DEBUG_AddAndInitializeComponent(label);
    TestStartUp start;
    gamepad.Wake();
    // The mouse takes over before IsStarting is cleared. Whatever finishes loading in the second
    // after that comes too late, and must not put a picture into the text.
    client.PressMouse(Vector2{1, 1});
    start.IsStarting = false;
    client.Run(1);
    EXPECT_EQ(label->Text(), "");
}

TEST(GamepadIconCatalog, EveryLoadEndsWithASet) {
    using enum GamepadSpriteSetData::IconType;
    TestClient client;
    const struct {
        GamepadSpriteSetData::IconType Type;
        // The errors logged by one load and the icons in its set. Xbox brings 16 icons, Default an
        // empty set without complaint, PS4 and Count an empty set and one error each.
        size_t Errors, Icons;
    } rows[] = {{Xbox, 0, 16}, {Default, 0, 0}, {PS4, 1, 0}, {Count, 1, 0}};
    for (const auto& row : rows) {
        // New for each row, or the set of the row before would end the wait at once. The callback
        // writes to it by reference, so it has to live until the wait is over.
        Ref<GamepadSpriteSetData> set;
        GamepadIconCatalog::LoadSpriteSet(row.Type, [&](const auto& loaded) { set = loaded; });
        // A load that fails must still call back with a set, otherwise whoever waits for it would
        // wait forever.
        ASSERT_TRUE(client.RunUntil([&] { return static_cast<bool>(set); }));
        EXPECT_EQ(set->Type, row.Type);
        EXPECT_EQ(set->ButtonIcons.size(), row.Icons);
        // Taken after each row, so that the errors of one load are not counted again for the next.
        EXPECT_EQ(client.TakeErrors().size(), row.Errors) << ToString(row.Type);
    }
}

TEST(GamepadIconCatalog, FindsSetsInBundles) {
    const std::string file = "templates/AppBase/UI/Prefabs/GamepadSpriteSets/PS4SpriteSet.yaml";
    TestBundles content;
    content.Write(file, "Set: {components: {GamepadSpriteSetData: {Type: PS4, ButtonIcons: [Cross]}}}");
    content.Write("pictures/Cross.png", TestBundles::PictureFile());
    content.Pack();
    // Once packed, the loose file goes, so that the set can only be found in the bundle. This has
    // to happen after Pack, which needs the file.
    Files::Delete(Files::Join(content.Folder(), file));
    TestClient client;
    content.StartCatalog(client);

    Ref<GamepadSpriteSetData> set;
    GamepadIconCatalog::LoadSpriteSet(GamepadSpriteSetData::IconType::PS4, [&](const auto& loaded) { set = loaded; });
    ASSERT_TRUE(client.RunUntil([&] { return static_cast<bool>(set); }));
    // Leaves time for the icon's picture, whose size is read below.
    client.Run(0.5);
    ASSERT_EQ(set->ButtonIcons.size(), 1u);
    EXPECT_EQ(set->ButtonIcons[0]->Size(), Vector2(2, 3));
}

TEST(GamepadActionText, TagsNameActions) {
    TestClient client;
    // WithPictures is the text after replacing, Plain the text after stripping. Names must match
    // in case, so "confirm" gives no picture and an error. A tag without its closing bracket stays
    // in the text as it is. Unusable tags leave nothing behind, and the same one twice in a text
    // is still a single error.
    const struct {
        const char *Text, *WithPictures, *Plain;
        size_t Errors;
    } rows[] = {
        {"no tag", "no tag", "no tag", 0},
        {"<gamepadAction=History>, <gamepadAction=Options>",
         "<sprite name=\"gamepadButton_RTrigger\">, <sprite "
         "name=\"gamepadButton_Start\">",
         ", ", 0},
        {"<gamepadAction=TooltipMode>a<gamepadAction=TooltipMode>", "a", "a", 1},
        {"<gamepadAction=confirm>b", "b", "b", 1},
        {"<gamepadAction=Friends>c<gamepadAction=Cancel",
         "<sprite name=\"gamepadButton_Select\">c<gamepadAction=Cancel", "c<gamepadAction=Cancel", 1},
    };
    for (const auto& row : rows) {
        EXPECT_EQ(GamepadActionText::StripAllGamepadActionTags(row.Text), row.Plain);
        EXPECT_EQ(GamepadActionText::ReplaceGamepadActionsWithGamepadSprites(row.Text), row.WithPictures);
        // Counts the errors of the strip and the replace above together.
        EXPECT_EQ(client.TakeErrors().size(), row.Errors) << row.Text;
    }
}

// --- Lists and tabs ---

TEST_F(GamepadMenusTest, MovesThroughAGridAndKeepsItInView) {
    auto window = client.Add<QuorrinWindow>("Shop", Find("_dynamicUiRoot").Get());
    auto view = client.Add<ScrollView>("View", &window->Object());
    // Lower than the content's 400, so the list has to scroll before its last row can be seen.
    Rectangle::Of(*view).SetSize({300, 150});
    auto grid = client.Add<Grid>("Content", &view->Object());
    grid->SetConstraint(GridConstraint::FixedColumnCount);
    // Eleven cells in three columns make the rows 0 to 2, 3 to 5, 6 to 8 and a last one with only
    // 9 and 10.
    grid->SetConstraintCount(3);
    Rectangle::Of(*grid).SetPivot({0.5f, 1});
    Rectangle::Of(*grid).SetSize({300, 400});
    view->SetContent(&Rectangle::Of(*grid));
    for (int i = 0; i < 11; i++)
        Rectangle::Of(*client.Add<Selectable>(std::to_string(i), &grid->Object()));
    // Leaves a hole in the third column that moving down has to jump over.
    grid->Object().Child(5)->GetComponent<Selectable>()->SetInteractable(false);
    // 1 is the top of the content and 0 its bottom.
    view->SetVerticalPosition(1);
    view->Object().AddComponent<ScrollRectGamepadInput>();
    gamepad.Wake();
    client.Run(0.1);

    // Left stays on 0 and Right stays on 2, as rows do not wrap. Down from 2 skips the disabled 5
    // and lands on 8. Down from 8 stays, because there is no cell 11, while 7 has 10 below it.
    constexpr struct {
        SDL_GameControllerButton Button;
        const char* Selected;
    } steps[] = {
        {SDL_CONTROLLER_BUTTON_DPAD_LEFT, "0"},  {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "1"},
        {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "2"}, {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "2"},
        {SDL_CONTROLLER_BUTTON_DPAD_DOWN, "8"},  {SDL_CONTROLLER_BUTTON_DPAD_DOWN, "8"},
        {SDL_CONTROLLER_BUTTON_DPAD_LEFT, "7"},  {SDL_CONTROLLER_BUTTON_DPAD_DOWN, "10"},
    };
    for (const auto& step : steps) {
        gamepad.Press(step.Button);
        EXPECT_EQ(Selected(), step.Selected);
    }
    client.Step();
    // Cell 10 is in the last row, so the view must have followed the selection nearly to the
    // bottom.
    EXPECT_LT(view->VerticalPosition(), 0.1f);
    // SDL counts a stick's upward tilt as negative, so this scrolls back towards the top without
    // moving the selection.
    gamepad.Push(SDL_CONTROLLER_AXIS_RIGHTY, -0.8f);
    client.Run(0.5);
    EXPECT_GT(view->VerticalPosition(), 0.3f);
}

TEST(ScrollRectGamepadInput, JumpsOfNothingFindNothing) {
    TestClient client;
    auto content = client.Add<Selectable>("Content");
    client.Add<Selectable>("Row", &content->Object());
    // Both directions answer alike when no starting point is given: zero steps find nothing, one
    // step finds a control.
    for (auto find :
         {&ScrollRectGamepadInput::FindNextSelectableChild, &ScrollRectGamepadInput::FindPreviousSelectableChild}) {
        EXPECT_FALSE(find(content->Object(), {}, 0).Selectable);
        EXPECT_TRUE(find(content->Object(), {}, 1).Selectable);
    }
}

TEST(ScrollRectGamepadInput, LeadsOnFromARowThatWasHidden) {
    TestClient client;
    auto view = client.Add<ScrollView>("View");
    auto list = client.Add<VerticalGroup>("Content", &view->Object());
    view->SetContent(&Rectangle::Of(*list));
    for (const char* name : {"0", "1", "2"})
        client.Add<Selectable>(name, &list->Object());
    auto input = view->Object().AddComponent<ScrollRectGamepadInput>();
    // The first row goes after the input component has been added, so moving down has to lead past
    // it to row 1.
    list->Object().Child(0)->SetActive(false);

    MoveEvent down;
    down.Direction = MoveDirection::Down;
    input->HandleSelectionOnMove(down);
    // The trigger on the row serves as the sign that it was selected.
    EXPECT_TRUE(list->Object().Child(1)->GetComponent<MoveEventTrigger>()) << "It has been selected.";
}

TEST(TabGroup, StepsAroundItsEndsAndKeepsOneTabOn) {
    TestClient client;
    auto tabs = client.Add<TabGroup>("Tabs");
    std::vector<Ref<Toggle>> toggles;
    for (const char* name : {"0", "1", "2", "3"}) {
        toggles.push_back(client.Add<Toggle>(name, &tabs->Object()));
        toggles.back()->SetGroup(tabs);
    }
    tabs->SetToggles(toggles);
    // Tab 0 can't be chosen, so stepping in either direction must pass over it.
    toggles[0]->SetInteractable(false);
    std::vector<int> chosen;
    tabs->OnTabSelected.Add([&](int tab) { chosen.push_back(tab); });

    // Next gives 1. Previous skips 0 and wraps round to 3, then gives 2. Next gives 3, then wraps
    // past 0 to 1. Switching tab 1 off reports it once more, since one tab has to stay on.
    tabs->ActivateNextTab();
    tabs->ActivatePreviousTab();
    tabs->ActivatePreviousTab();
    tabs->ActivateNextTab();
    tabs->ActivateNextTab();
    // Switches itself on again.
    toggles[1]->SetOn(false);
    EXPECT_EQ(chosen, (std::vector{1, 3, 2, 3, 1, 1}));
    EXPECT_EQ(tabs->GetActiveIndex(), 1);
}

// --- The mouse's arrow ---

TEST(InactiveCursorHider, HidesTheArrowUntilTheMouseMoves) {
    TestClient client;
    auto hider = client.Add<InactiveCursorHider>();
    hider->SetInactivityTimeUntilHide(3);
    client.Step();
    hider->StartMonitoringCursorActivity();
    // 2.9 and then 3.1 seconds lie just on either side of the limit of 3.
    client.Run(2.9);
    EXPECT_TRUE(Cursor::IsVisible());
    client.Run(0.2);
    EXPECT_FALSE(Cursor::IsVisible());
    client.MoveMouse(Vector2{5, 5});
    EXPECT_TRUE(Cursor::IsVisible());
    // The movement has started the count anew, so the arrow goes only after another full 3
    // seconds.
    client.Run(3.1);
    EXPECT_FALSE(Cursor::IsVisible());
    // A hider that is switched off must give the arrow back, or nothing would bring it back while
    // the mouse rests.
    hider->SetEnabled(false);
    EXPECT_TRUE(Cursor::IsVisible());
}

}  // namespace
