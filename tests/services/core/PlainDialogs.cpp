/*
 * Calls the service handlers directly, reads the dialogs as lists of texts and answers them with
 * clicks. The fixture copies the ServicesManager template, which has to fill
 * ServicesManager::Handlers before Show can be used. A button that still counts down is listed in
 * parentheses, one that is ready in square brackets.
 */
#include "services/core/dialogs/PlainDialogs.h"

#include <gtest/gtest.h>

#include "services/core/ServicesManager.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestGui.h"

using Texts = std::vector<std::string>;

namespace {

struct Dialogs {
    TestClient Client;

    Dialogs() { SceneObject::Copy(AssetCache::Load<ObjectTemplate>("ServicesManager")); }
    ServiceHandlers& Show() { return *ServicesManager::Handlers; }

    Texts Look() {
        // A step of zero seconds refreshes the dialogs without using up any of their countdown.
        Client.Step(0);
        return TestGui::Texts();
    }
    void Click(std::string_view text) {
        // The text has to be on screen before its place can be found.
        Client.Run(2 * TestClient::FrameTime);
        Client.Click(TestGui::PlaceOf(text));
        Client.Step();
    }
};

}  // namespace

TEST(PlainDialogs, ErrorWaitsBeforeItLetsThePlayerTryAgain) {
    constexpr bool ShowsRetry = true;
    Dialogs dialogs;
    int retries = 0;
    dialogs.Show().Progress(ProgressCode::AuthOrvo);
    EXPECT_EQ(dialogs.Look(), Texts{"AuthOrvo"});

    dialogs.Show().Error(ResultCode::HTTPError, "http://any", 3, !ShowsRetry, [&] { retries++; });
    for (const char* button : {"(Retry (3))", "(Retry (2))", "(Retry (1))", "[Retry]"}) {
        EXPECT_EQ(dialogs.Look(), (Texts{"DEFAULT ERROR HANDLER", "HTTPError", "http://any", button}));
        // Slightly more than a second, so that the rest falls clearly under the next number: 3 -
        // 1.01 = 1.99 is shown as 2.
        dialogs.Client.SetClocksForward(1.01);
    }
    dialogs.Click("Retry");
    EXPECT_EQ(retries, 1);
    EXPECT_EQ(dialogs.Look(), Texts{});

    // With neither a callback nor the flag the button reads Ok; either of them is enough for
    // Retry.
    dialogs.Show().Error(ResultCode::HTTPError, "", 0, !ShowsRetry, nullptr);
    dialogs.Click("Ok");
    dialogs.Show().Error(ResultCode::HTTPError, "", 0, ShowsRetry, nullptr);
    dialogs.Click("Retry");
    // Ok is no error, so no dialog opens.
    dialogs.Show().Error(ResultCode::Ok, "", 0, ShowsRetry, nullptr);
    EXPECT_EQ(dialogs.Look(), Texts{});
}

TEST(PlainDialogs, AnswerEveryQuestion) {
    Dialogs dialogs;
    Texts answers;
    dialogs.Show().Progress(ProgressCode::AuthOrvo);
    dialogs.Show().UserChoice("title", "text", "old", "new", [&](UserChoice choice, const std::string& language) {
        answers.push_back(ToString(choice) + " " + language);
    });
    EXPECT_EQ(dialogs.Look(), (Texts{"DEFAULT CHOICE HANDLER", "title", "text", "Language", "en", "[old]", "[new]"}));
    // The click puts the cursor into the language field, so X is added to en and the answer holds
    // enX.
    dialogs.Click("en");
    dialogs.Client.Type("X");
    dialogs.Click("new");

    dialogs.Show().LegalChoice("EULA", "http://any",
                               [&](bool accepted) { answers.push_back(accepted ? "yes" : "no"); });
    dialogs.Click("Accept");
    ProfileForOuidResponse mia, tom;
    mia.profile.nickname = "Mia";
    tom.profile.nickname = "Tom";
    dialogs.Show().ProfileChoice("", "", mia, tom, [&](UserChoice choice) { answers.push_back(ToString(choice)); });
    dialogs.Click("Tom");
    dialogs.Show().Login("", "", [&](const UsernameAndPassword& entered) { answers.push_back(entered.username); });
    dialogs.Click("Okay");
    EXPECT_EQ(answers, (Texts{"Option_2 enX", "yes", "Option_2", ""}));
    // Questions cover the progress text and give it back, whereas the error in the test above
    // ended it.
    EXPECT_EQ(dialogs.Look(), Texts{"AuthOrvo"});
}

TEST(PlainDialogs, ANoticeGoesAwayByItself) {
    Dialogs dialogs;
    dialogs.Show().ServiceUnavailable(ServiceEnum::Shop);
    EXPECT_EQ(dialogs.Look(), Texts{"Shop service not available. Try again later."});
    dialogs.Client.SetClocksForward(3.1);
    EXPECT_EQ(dialogs.Look(), Texts{});
}

TEST(PlainDialogs, ReconnectingWaitsForTheEndOfTheCountdown) {
    Dialogs dialogs;
    dialogs.Show().Disconnect(ServiceEnum::General, DisconnectReason::IdleDisconnect, 4.5);
    EXPECT_EQ(dialogs.Look(),
              (Texts{"You've been disconnected. Click to re-connect in 4 seconds.", "(Reconnect Now)"}));
    // 4.5 seconds are shown as 4, and the 0.9 that remain after 3.6 count as none, so the button
    // is ready already.
    dialogs.Client.SetClocksForward(3.6);
    EXPECT_EQ(dialogs.Look(),
              (Texts{"You've been disconnected (IdleDisconnect). Click to re-connect.", "[Reconnect Now]"}));
}
