// The example of docs/adding-a-window.md, word by word. What has to change here changes there, too.

#include <deque>

#include <gtest/gtest.h>

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

// Shows short notices, one after another.
class NoticeBoard : public Component {
    DESCRIBED(NoticeBoard, Component)

public:
    // Raised when the last notice has had its time or was dismissed.
    Event<> OnEmptied;

    void Post(std::string text);

private:
    void Created() override;
    void HandleDismissPressed();
    Routine ShowAll();

    Ref<Label> _text;
    Ref<Button> _dismissButton;
    // The template below sets 4, which replaces this default.
    float _secondsEach = 3;

    // Holds the notices still to come; the one on show has already been taken out.
    std::deque<std::string> _waiting;
    RoutineHandle _showing;
};

DESCRIBE(NoticeBoard, _text, _dismissButton, _secondsEach);

void NoticeBoard::Created() {
    _dismissButton->OnClick.Add(this, &NoticeBoard::HandleDismissPressed);
}

void NoticeBoard::Post(std::string text) {
    _waiting.push_back(std::move(text));
    // A running routine finds the new text by itself. A second one would overwrite the notice on
    // show.
    if (!_showing.IsRunning())
        _showing = StartRoutine(ShowAll());
}

void NoticeBoard::HandleDismissPressed() {
    // Stopping ends the wait, and the new routine starts with the next notice. If none waits, it
    // clears the text and raises OnEmptied.
    _showing.Stop();
    _showing = StartRoutine(ShowAll());
}

Routine NoticeBoard::ShowAll() {
    while (!_waiting.empty()) {
        // Runs at once up to the first wait, so a notice is visible as soon as Post returns.
        _text->SetText(_waiting.front());
        _waiting.pop_front();
        co_await WaitSeconds(_secondsEach);
    }
    _text->SetText("");
    OnEmptied();
}

constexpr const char* Template = R"(
NoticeBoard:
  use: Panel
  components: {NoticeBoard: {_secondsEach: 4}}
  children:
    _text: {use: BodyText, alignment: Centre, rect: {position: [0, 60, 0], size: [680, 110]}}
    _dismissButton: {use: Button, text: Dismiss, rect: {position: [0, -60, 0]}}
)";

TEST(NoticeBoard, NoticesComeOneAfterAnother) {
    TestContent content;
    // The template builds on Panel, BodyText and Button, so the real content is needed beside it.
    for (const char* part : {"templates", "pictures", "materials", "theme.yaml"})
        content.AddReal(part);
    content.Write("templates/NoticeBoard.yaml", Template);

    TestClient client;
    auto board = client.Open<NoticeBoard>();
    board->Post("one");
    board->Post("two");
    board->Post("three");
    EXPECT_EQ(client.TextOf(board, "_text"), "one");

    // At 4 seconds each, "one" lasts until 4 and "two" until 8, so second 5 falls to "two".
    client.Run(5);
    EXPECT_EQ(client.TextOf(board, "_text"), "two");
    // Skips the three seconds that "two" had left.
    client.Click(board->Object().FindChild("_dismissButton"));
    EXPECT_EQ(client.TextOf(board, "_text"), "three");
}

}  // namespace
