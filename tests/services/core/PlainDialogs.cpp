#include "services/core/dialogs/PlainDialogs.h"

#include <gtest/gtest.h>

#include "services/core/ServicesManager.h"
#include "services/core/dialogs/DefaultUserChoiceHandler.h"
#include "services/core/dialogs/DialogGui.h"
#include "tests/support/engine/TestClient.h"

using Texts = std::vector<std::string>;

namespace {

// Writes down what a pass shows, and clicks one button.
class FakeGui final : public DialogGui {
public:
    FakeGui() { Current = this; }
    ~FakeGui() override { Current = nullptr; }

    Texts Shown;
    std::string Click;
    std::string Typed;

private:
    void BeginBox(Vector2) override {}
    void EndBox() override {}
    void BeginRow() override {}
    void EndRow() override {}
    void Text(const std::string& text) override { Shown.push_back(text); }
    bool Button(const std::string& text, bool isEnabled) override {
        Shown.push_back((isEnabled ? "[" : "(") + text + (isEnabled ? "]" : ")"));
        return isEnabled && text == Click;
    }
    void Field(const std::string&, std::string& text, bool isMasked) override {
        if (!isMasked && !Typed.empty())
            text = Typed;
        Shown.push_back("_" + text);
    }
};

struct Dialogs {
    TestClient Client;
    FakeGui Gui;

    Dialogs() { SceneObject::Copy(AssetCache::Load<ObjectTemplate>("ServicesManager")); }
    ServiceHandlers& Show() { return *ServicesManager::Handlers; }
    Texts Look(std::string click = {}, double seconds = TestClient::FrameTime) {
        Gui.Click = std::move(click);
        Gui.Shown.clear();
        Client.Step(seconds);
        return Gui.Shown;
    }
};

}  // namespace

TEST(PlainDialogs, ErrorWaitsBeforeItLetsThePlayerTryAgain) {
    Dialogs dialogs;
    int retries = 0;
    dialogs.Show().Progress(ProgressCode::AuthOrvo);
    EXPECT_EQ(dialogs.Look(), Texts{"AuthOrvo"});
    dialogs.Show().Error(ResultCode::HTTPError, "http://any", 3, false, [&] { retries++; });

    Texts rows{"DEFAULT ERROR HANDLER", "HTTPError", "http://any"};
    for (const char* button : {"(Retry (3))", "(Retry (2))", "(Retry (1))", "[Retry]"}) {
        Texts expected = rows;
        expected.push_back(button);
        EXPECT_EQ(dialogs.Look("Retry", 0), expected);
        dialogs.Client.SetClocksForward(1.01);
    }
    EXPECT_EQ(retries, 1);
    EXPECT_EQ(dialogs.Look(), Texts{});

    dialogs.Show().Error(ResultCode::HTTPError, "", 0, false, nullptr);
    EXPECT_EQ(dialogs.Look("Ok").back(), "[Ok]");
    dialogs.Show().Error(ResultCode::Ok, "", 0, true, [&] { retries++; });
    EXPECT_EQ(dialogs.Look("Retry"), Texts{});
    EXPECT_EQ(retries, 1);
}

TEST(PlainDialogs, AnswerEveryQuestion) {
    Dialogs dialogs;
    Texts answers;
    dialogs.Show().UserChoice("title", "text", "old", "new", [&](UserChoice choice, const std::string& language) {
        answers.push_back(ToString(choice) + " " + language);
    });
    EXPECT_EQ(dialogs.Look(), (Texts{"DEFAULT CHOICE HANDLER", "title", "text", "_en", "[old]", "[new]"}));
    dialogs.Gui.Typed = "de";
    dialogs.Look("new");

    dialogs.Show().LegalChoice("EULA", "http://any",
                               [&](bool accepted) { answers.push_back(accepted ? "yes" : "no"); });
    dialogs.Look("Accept");
    ProfileForOuidResponse mia, tom;
    mia.profile.nickname = "Mia";
    tom.profile.nickname = "Tom";
    dialogs.Show().ProfileChoice("", "", mia, tom, [&](UserChoice choice) { answers.push_back(ToString(choice)); });
    dialogs.Look("Tom");
    dialogs.Show().Login("", "", [&](const UsernameAndPassword& entered) { answers.push_back(entered.username); });
    dialogs.Look("Okay");
    EXPECT_EQ(answers, (Texts{"Option_2 de", "yes", "Option_2", "de"}));
    EXPECT_EQ(dialogs.Look(), Texts{});
}

TEST(PlainDialogs, NoticesCountDownAndGoAway) {
    Dialogs dialogs;
    dialogs.Show().ServiceUnavailable(ServiceEnum::Shop);
    EXPECT_EQ(dialogs.Look(), Texts{"Shop service not available. Try again later."});
    EXPECT_EQ(dialogs.Look("", 3.1), Texts{});

    dialogs.Show().Disconnect(ServiceEnum::General, DisconnectReason::IdleDisconnect, 4.5);
    EXPECT_EQ(dialogs.Look("Reconnect Now"),
              (Texts{"You've been disconnected. Click to re-connect in 4 seconds.", "(Reconnect Now)"}));
    EXPECT_EQ(dialogs.Look("", 3.8),
              (Texts{"You've been disconnected (IdleDisconnect). Click to re-connect.", "[Reconnect Now]"}));
}
