/*
 * Types, clicks and pastes into a text field and checks its text, its caret and what it reports.
 * The fixture loads the field from a template and writes the three reports, changed, submitted and
 * ended, into a story that a test takes and compares. Input reaches the field as events in a queue
 * that a step of the client works off, so tests that need several events in one frame add them by
 * hand before the step. The last test looks at drawn pixels instead of the field's values.
 */
#include "engine/ui/TextField.h"

#include <gtest/gtest.h>

#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/device/Clipboard.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selection.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/engine/TestScreen.h"

namespace {

// Shared with the last test, which has a screen of its own and no use for the fixture. The label
// is stretched over the whole field.
constexpr char FieldTemplate[] = R"(
Field:
  rect: {size: [200, 40]}
  components: {TextField: {}, Image: {}}
  children:
    placeholder: {components: {Label: {text: Name}}}
    label: {rect: {anchorMin: [0, 0], anchorMax: [1, 1], size: [0, 0]}, components: {Label: {}}}
)";

struct TextFieldTest : testing::Test {
    TextFieldTest() {
        content.Write("templates/Field.yaml", FieldTemplate);
        field =
            SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Field"), client.Canvas())->GetComponent<TextField>();
        field->OnValueChanged.Add([this](const std::string& text) { story.push_back("changed " + text); });
        field->OnSubmitted.Add([this](const std::string& text) { story.push_back("submitted " + text); });
        field->OnEndEdit.Add([this](const std::string& text) {
            // Asked at the moment of the report: the field has to be still selected when its
            // editing ends, even if a click elsewhere ends it.
            story.push_back("ended " + text + (Selection::Current() == &field->Object() ? "" : ", not selected"));
        });
    }

    using Story = std::vector<std::string>;
    Story TakeStory() { return std::exchange(story, {}); }
    // What the label draws. It differs from Text() for a secret and while an input method
    // composes.
    std::string Shown() const { return client.TextOf(field, "label"); }

    TestContent content;
    TestClient client;
    Ref<TextField> field;
    Story story;
};

TEST_F(TextFieldTest, TellsWhatThePlayerWrites) {
    // Nobody has the focus, so the letters go nowhere and do not turn up later either.
    client.Type("lost");
    EXPECT_EQ(field->Text(), "");
    EXPECT_TRUE(field->Placeholder()->Object().IsActive());

    client.Click(field);
    EXPECT_TRUE(field->HasFocus());
    // Written at once and reported once, not letter by letter.
    client.Type("Zoë");
    client.Type("!");
    client.PressKey(Key::Backspace);
    EXPECT_EQ(TakeStory(), (Story{"changed Zoë", "changed Zoë!", "changed Zoë"}));
    EXPECT_EQ(Shown(), "Zoë");
    EXPECT_FALSE(field->Placeholder()->Object().IsActive());

    client.PressKey(Key::Return);
    EXPECT_EQ(TakeStory(), (Story{"submitted Zoë", "ended Zoë"}));
    EXPECT_FALSE(field->HasFocus());
    // Return took the focus away but left the field selected, which is why the same key can bring
    // it back.
    client.PressKey(Key::Return);
    EXPECT_TRUE(field->HasFocus());
    // Taken for a new press, the repeat would submit the text and end the editing again.
    InputEvents::Add({.Kind = InputKind::KeyDown, .Key = Key::Return, .IsRepeat = true});
    client.Step();
    EXPECT_TRUE(field->HasFocus()) << "a held key is one press";
    // Leaving by a click ends the editing without submitting.
    client.Click(Vector2{10, 10});
    EXPECT_EQ(TakeStory(), (Story{"ended Zoë"}));
    EXPECT_EQ(Selection::Current(), nullptr);
}

TEST_F(TextFieldTest, HearsWhatWasWrittenBeforeAPressInTheSameFrame) {
    auto send = client.Add<Image>("Send", client.Canvas())->Object().AddComponent<Button>();
    send->Transform().SetLocalPosition({0, -200, 0});
    std::string sent;
    send->OnClick.Add([&] { sent = field->Text(); });
    client.Click(field);
    client.Type("hell");
    // Only put in the queue. The click comes behind it, so the field must have written the letter
    // before the button reads the text.
    InputEvents::Add({.Kind = InputKind::Written, .Text = "o"});
    client.Click(send);
    client.Step();
    EXPECT_EQ(sent, "hello");

    client.Click(field);
    // The same for a key, which must not be overtaken by the click either.
    InputEvents::Add({.Kind = InputKind::KeyDown, .Key = Key::Backspace});
    client.Click(send);
    client.Step();
    EXPECT_EQ(sent, "hell");
}

TEST_F(TextFieldTest, KeysMoveSelectAndDelete) {
    struct Case {
        Key Pressed;
        std::initializer_list<Key> Held;
        // Anchor is the end of the selection that stays, Caret the one that the keys move. Without
        // a selection both are equal.
        int Anchor, Caret;
    };
    field->SetText("one two, three");
    field->Focus();
    EXPECT_EQ(field->Edited().Selected(), U"one two, three") << "so that writing replaces it";
    const Key shift = Key::LeftShift, control = Key::RightControl;
    // The rounds build on each other. With everything selected, Right goes to the end, 14. Control
    // jumps to the starts of words: 9 for "three", 7 for the comma, 4 for "two". Shift leaves the
    // anchor at 4, a plain Left returns to the start of the selection, and at 0 Left does nothing.
    for (const Case& one :
         {Case{Key::Right, {}, 14, 14}, Case{Key::Left, {control}, 9, 9}, Case{Key::Left, {control}, 7, 7},
          Case{Key::Left, {control}, 4, 4}, Case{Key::Right, {shift}, 4, 5}, Case{Key::Right, {shift, control}, 4, 7},
          Case{Key::Left, {}, 4, 4}, Case{Key::End, {shift}, 4, 14}, Case{Key::Home, {}, 0, 0},
          Case{Key::Left, {}, 0, 0}, Case{Key::Right, {control}, 4, 4}}) {
        client.PressKey(one.Pressed, one.Held);
        EXPECT_EQ(std::pair(field->Edited().Anchor(), field->Edited().Caret()), std::pair(one.Anchor, one.Caret))
            << ToString(one.Pressed);
    }
    // The caret is at 4. Delete takes the word behind it, up to the comma, and Backspace then the
    // word before it together with its space.
    client.PressKey(Key::Delete, {control});
    EXPECT_EQ(field->Text(), "one , three");
    client.PressKey(Key::Backspace, {control});
    EXPECT_EQ(field->Text(), ", three");
    EXPECT_EQ(Selection::Current(), &field->Object()) << "arrows stay in the field";
}

TEST_F(TextFieldTest, CopiesAndPastes) {
    field->SetText("Ash Berserker");
    field->Focus();
    // Four characters, so the space is cut out as well and comes back with the paste.
    field->SelectText(0, 4);
    client.PressKey(Key::X, {Key::LeftControl});
    EXPECT_EQ(field->Text(), "Berserker");
    client.PressKey(Key::End);
    client.PressKey(Key::V, {Key::LeftControl});
    EXPECT_EQ(field->Text(), "BerserkerAsh ");

    // A line break becomes a space in a single line, and the control character behind it is
    // dropped.
    Clipboard::SetText("two\nlines\x07");
    client.PressKey(Key::A, {Key::LeftControl});
    client.PressKey(Key::V, {Key::LeftControl});
    EXPECT_EQ(field->Text(), "two lines");

    // At the end of the text a line break leaves nothing, not even a space.
    Clipboard::SetText("a line\r\n");
    client.PressKey(Key::A, {Key::LeftControl});
    client.PressKey(Key::V, {Key::LeftControl});
    EXPECT_EQ(field->Text(), "a line");
}

TEST_F(TextFieldTest, ASecretIsNeitherShownNorCopied) {
    Clipboard::SetText("copied before");
    field->SetText("a line");
    field->Focus();
    field->SetSecret(true);
    // Selects everything, so there would be something to copy if the field allowed it.
    client.PressKey(Key::A, {Key::LeftControl});
    client.PressKey(Key::C, {Key::LeftControl});
    EXPECT_EQ(Clipboard::Text(), "copied before");
    // One dot for each of the six characters.
    EXPECT_EQ(Shown(), "••••••");
}

TEST_F(TextFieldTest, ShortcutsWriteNoLetterOnAnyKeyboard) {
    // Without Latin letters, the letter comes right behind the key.
    auto press = [&](Key control, Key key, const char* letter) {
        InputEvents::Add({.Kind = InputKind::KeyDown, .Key = control});
        InputEvents::Add({.Kind = InputKind::KeyDown, .Key = key});
        InputEvents::Add({.Kind = InputKind::Written, .Text = letter});
        // One step for all three, so the letter arrives while control is still held.
        client.Step();
        for (Key held : {key, control})
            InputEvents::Add({.Kind = InputKind::KeyUp, .Key = held});
        client.Step();
    };
    field->SetText("козёл");
    field->Focus();
    // Everything is selected after this. A letter that slipped through, here or with the next two,
    // would replace the whole word.
    press(Key::LeftControl, Key::A, "ф");
    press(Key::RightControl, Key::C, "с");
    press(Key::LeftControl, Key::Z, "я");
    EXPECT_EQ(field->Text(), "козёл");
    // Gives up the selection, so the paste adds to the text instead of replacing it.
    client.PressKey(Key::End);
    press(Key::LeftControl, Key::V, "м");
    EXPECT_EQ(field->Text(), "козёлкозёл");
    // No shortcut: on some keyboards this key writes further letters.
    press(Key::RightControl, Key::E, "œ");
    client.Type("!");
    EXPECT_EQ(field->Text(), "козёлкозёлœ!");
}

TEST_F(TextFieldTest, LimitsAndFilters) {
    field->SetCharacterLimit(5);
    // Returning 0 drops a character, any other value is written in its place.
    field->SetFilter([](const std::string&, int, char32_t character) {
        return character == U'x' ? 0 : character == U'ö' ? U'o' : character;
    });
    field->Focus();
    // The x is dropped and does not count towards the limit. "Koln " has five characters, so the
    // rest is cut off.
    client.Type("xKöln Dom");
    EXPECT_EQ(field->Text(), "Koln ");
    client.Type("m");
    EXPECT_EQ(field->Text(), "Koln ");
    // The selected space makes room for one character. The é counts as one, although it takes two
    // bytes in UTF-8.
    field->SelectText(4, 5);
    client.Type("é");
    EXPECT_EQ(field->Text(), "Kolné");
    field->SetText("set in code");
    EXPECT_EQ(field->Text(), "set i");
}

TEST_F(TextFieldTest, AReadOnlyTextCanBeCopiedButNotChanged) {
    field->SetText("read me");
    field->Focus();
    // Set while the field has the focus, so it has to count at once for what is typed next.
    field->SetReadOnly(true);
    client.Type("a");
    client.PressKey(Key::Backspace);
    EXPECT_EQ(field->Text(), "read me");
    client.PressKey(Key::A, {Key::LeftControl});
    client.PressKey(Key::C, {Key::LeftControl});
    EXPECT_EQ(Clipboard::Text(), "read me");
}

TEST_F(TextFieldTest, ThePointerPlacesTheCaretAndSelects) {
    field->SetText("Hello brave world");
    auto& label = *field->Object().FindChild("label")->GetComponent<Label>();
    // Where the caret stands before the character at this index, as a point for the mouse. The
    // label has to be brought up to date first, or the places could be those of an older text.
    auto at = [&](int place) {
        return static_cast<Vector2>(label.Rectangle().ToWorld(Vector3(label.UpToDate().CaretAt(place).Centre())));
    };
    client.Click(at(5));
    EXPECT_EQ(field->Edited().Caret(), 5);
    EXPECT_FALSE(field->Edited().HasSelection());
    // Enough time that the next press does not count as the second click of a row.
    client.SetClocksForward(1);
    client.Drag(at(2), at(8));
    EXPECT_EQ(field->Edited().Selected(), U"llo br");
    client.SetClocksForward(1);
    client.Click(at(7));
    // The second click in a row selects the word under it, the third the whole text.
    client.Click(at(7));
    EXPECT_EQ(field->Edited().Selected(), U"brave");
    client.Click(at(7));
    EXPECT_EQ(field->Edited().Selected(), U"Hello brave world");
}

// Like the eye beside a password.
TEST_F(TextFieldTest, AButtonInItTakesATremblingPress) {
    auto eye = client.Add<Image>("eye", &field->Object())->Object().AddComponent<Button>();
    int presses = 0;
    eye->OnClick.Add([&] { presses++; });
    const Vector2 at = TestClient::Place(eye).Position;
    // The expected numbers add up over the rounds. One pixel of trembling still gives a press;
    // after 40 pixels there is none, even though the mouse comes back before the release.
    for (auto [pixels, expected] : {std::pair(0.f, 1), std::pair(1.f, 2), std::pair(40.f, 2)}) {
        client.PressMouse(at);
        client.MoveMouse(at + Vector2(pixels, 0));
        client.MoveMouse(at);
        client.ReleaseMouse(at);
        EXPECT_EQ(presses, expected) << pixels;
    }
}

TEST_F(TextFieldTest, LongTextsMoveWithTheCaret) {
    field->Focus();
    auto& label = *field->Object().FindChild("label")->GetComponent<Label>();
    // The left edge of the caret on the screen.
    auto caretX = [&] {
        return label.Rectangle().ToWorld(Vector3(label.UpToDate().CaretAt(field->Edited().Caret()).Min())).x;
    };
    // The field reaches from 540 to 740.
    client.Type("a text that is much longer than the field is wide");
    client.Step();
    // Within the last 20 pixels of the field: the text has moved just so far that the caret stays
    // in sight at the right end.
    EXPECT_LE(caretX(), 740);
    EXPECT_GT(caretX(), 720);
    client.PressKey(Key::Home);
    client.Step();
    // Going to the start has to move the text back again.
    EXPECT_GE(caretX(), 540);
    EXPECT_LT(caretX(), 560);
}

TEST_F(TextFieldTest, ShowsWhatAnInputMethodComposes) {
    field->Focus();
    client.Type("日");
    // Text that is still being composed appears in the label but does not belong to the field's
    // text yet.
    InputEvents::Add({.Kind = InputKind::Composed, .Text = "ほn"});
    client.Step();
    EXPECT_EQ(Shown(), "日ほn");
    EXPECT_EQ(field->Text(), "日");
    client.PressKey(Key::Backspace);
    EXPECT_EQ(field->Text(), "日") << "keys belong to the input method";
    // The finished character takes the place of what was being composed.
    client.Type("本");
    EXPECT_EQ(Shown(), "日本");
    InputEvents::Add({.Kind = InputKind::Composed, .Text = "ご"});
    client.Step();
    TakeStory();
    // Leaving in the middle of composing keeps what is there: it is added to the text first, and
    // then the editing ends.
    client.Click(Vector2{10, 10});
    EXPECT_EQ(TakeStory(), (Story{"changed 日本ご", "ended 日本ご"}));
}

TEST_F(TextFieldTest, EndsWhenItIsHidden) {
    field->Focus();
    client.Type("draft");
    TakeStory();
    field->Object().SetActive(false);
    EXPECT_EQ(TakeStory(), (Story{"ended draft"}));
    // A hidden field cannot have the focus, but it remembers the wish and takes it as soon as it
    // is shown.
    field->Focus();
    EXPECT_FALSE(field->HasFocus());
    field->Object().SetActive(true);
    EXPECT_TRUE(field->HasFocus());
}

TEST(TextFieldLooks, ALongTextStaysInSight) {
    TestContent content;
    content.Write("templates/Field.yaml", FieldTemplate);
    TestScreen screen(200, 40);
    auto camera = screen.Add<Camera>();
    camera->SetOrthographic(true);
    // Half the height of the screen, so one unit is one pixel.
    camera->SetOrthographicSize(20);
    screen.Canvas()->GetComponent<Canvas>()->SetCamera(camera);
    auto field =
        SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Field"), screen.Canvas())->GetComponent<TextField>();
    // Black behind the text, so that the letters are what makes pixels bright.
    field->Object().GetComponent<Image>()->SetColour({0, 0, 0, 1});
    screen.Click(field);
    // Far wider than the 200 pixels of the field, so the text has to move along with the caret.
    screen.Type(std::string(60, 'W'));
    screen.Run(0.1);
    Picture picture = TestScreen::TakePicture();
    // Counts bright pixels along the middle line. Text that had moved out of sight or was cut away
    // would leave it dark.
    int bright = 0;
    for (int x = 0; x < 200; x++)
        bright += picture.At(x, 20)[0] > 100;
    EXPECT_GT(bright, 20);
}

}  // namespace
