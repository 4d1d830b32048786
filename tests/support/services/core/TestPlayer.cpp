/*
 * Registers handlers with the services that stand in for a person at the screen. A dialog is noted
 * as one line of text and, where it expects something, answered by a coroutine a frame later from
 * lists that the test fills. Progress codes go to their own list and get no answer. The handlers
 * hold this, so the player must stay where it is while services can still call them.
 */
#include "tests/support/services/core/TestPlayer.h"

#include "engine/CoroutineHandler.h"
#include "services/core/ServicesManager.h"

// Takes the function by value, so that it lives in the coroutine until the next frame.
static Routine InNextFrame(std::function<void()> answer) {
    co_await NextFrame();
    answer();
}

template <class T>
static T TakeNext(std::vector<T>& answers) {
    // Copied before the erase, which would destroy it. From {A, B} the calls give A, B, B and so
    // on. The list must not be empty.
    T answer = answers.front();
    if (answers.size() > 1)
        answers.erase(answers.begin());
    return answer;
}

TestPlayer::TestPlayer() {
    ServicesManager::SetHandlers({
        .Error =
            [this](ResultCode code, const std::string&, int32_t, bool, std::function<void()> completed) {
                Answer("error " + ToString(code), PressesButtons ? completed : nullptr);
            },
        .Progress = [this](ProgressCode code) { Progress.push_back(code); },
        .UserChoice =
            [this](const std::string&, const std::string& description, const std::string&, const std::string&,
                   auto selected) {
                Answer("choice " + description, [=, this] { selected(TakeNext(Choices), Language); });
            },
        .LegalChoice =
            [this](const std::string& name, const std::string&, auto selected) {
                Answer("document " + name, [=, this] { selected(TakeNext(AcceptsDocuments)); });
            },
        .ProfileChoice =
            [this](const std::string& title, const std::string&, auto&&, auto&&, auto selected) {
                Answer("profiles " + title, [=, this] { selected(TakeNext(Choices)); });
            },
        .Login = [this](const std::string&, const std::string&,
                        auto entered) { Answer("login", [=, this] { entered(TakeNext(Credentials)); }); },
        .ServiceUnavailable = [this](ServiceEnum service) { Answer("unavailable " + ToString(service), nullptr); },
        .Disconnect = [this](ServiceEnum, DisconnectReason reason,
                             float) { Answer("disconnect " + ToString(reason), nullptr); },
    });
}

void TestPlayer::Answer(std::string dialog, std::function<void()> answer) {
    Seen.push_back(std::move(dialog));
    // Without an answer the dialog is noted but stays open.
    if (answer)
        CoroutineHandler::Start(InNextFrame(std::move(answer)));
}
