/*
 * Posts messages as the backend's operator and checks which dialogs the player gets, in what
 * order, and when a message counts as seen. The tests hand the messages over by one call of
 * HandleServerMessages or by polling, and ReadAll plays the player who confirms each dialog.
 * Dialogs, polling and delayed answers all depend on the time that client.Run lets pass, so its
 * lengths are part of what is tested.
 */
#include <gtest/gtest.h>

#include "app/information/BalanceChangeWin.h"
#include "app/prompts/ServerMessagesHandler.h"
#include "base/Text.h"
#include "engine/Scenes.h"
#include "engine/device/Browser.h"
#include "services/core/AccountWide.h"
#include "services/core/ServerMessages.h"
#include "services/features/progress/Profile.h"
#include "tests/support/localserver/BackendCalls.h"
#include "tests/support/localserver/ClientWithBackend.h"
#include "tests/support/ui/TestWindows.h"

namespace {

using Texts = std::vector<std::string>;

class ServerMessagesTest : public TestWindows<ClientWithBackend> {
protected:
    ServerMessagesTest() { client.SignOn(); }

    void Post(const std::string& message) {
        BackendCalls::AsOperator(client.Backend, "message", JsonValue::Parse(message));
        ServicesManager::Instance()->ServerMessages->Refresh();
    }
    // Presses the button of each dialog, and answers their texts.
    Texts ReadAll() {
        Texts texts;
        client.Run(1.8);
        // The dialogs are searched anew after each press, as one may bring the next. The bound of
        // 9 ends the loop if a dialog keeps coming back.
        for (auto dialogs = SceneObject::FindAll<UIPopupWindow>(); !dialogs.empty() && texts.size() < 9;
             dialogs = SceneObject::FindAll<UIPopupWindow>()) {
            texts.push_back(client.TextOf(dialogs.front(), "_genericBodyText") + ": " +
                            client.TextOf(dialogs.front(), "_buttonConfirm"));
            client.Click(Button(dialogs.front(), "_buttonConfirm"));
            client.Run(1.8);
        }
        return texts;
    }
    // Without this the account counts as new and isn't shown a polled notice. The run between lets
    // the backend take the progress before Refresh asks for it.
    void OpenMenu() {
        ServicesManager::Instance()->Profile->SetOnboardingProgress(Profile::OnboardingProgressType::HasUnlockedMenu,
                                                                    [](auto&&) {});
        client.Run(1);
        ServicesManager::Instance()->Profile->Refresh();
        client.Run(1);
    }

    // Member initializers run before the constructor's body, so the handler exists when the client
    // signs on.
    Ref<ServerMessagesHandler> handler = client.Add<ServerMessagesHandler>();
};

}  // namespace

TEST_F(ServerMessagesTest, PlayerReadsOneAfterAnotherAndEachOnce) {
    OpenMenu();
    Post(R"({"messageType": "notice", "message": "One", "url": "http://any/news"})");
    Post(R"({"messageType": "popup", "message": "Two", "imageKey": "RewardAvailable"})");
    Post(R"({"subType": "Balance", "message": "Nothing"})");
    client.Run(1);
    // The backend doesn't hear of the first one.
    client.AnswerOnce("/ServerMessages/setSeen", {.Status = 500});
    Texts ends;
    // Expects exactly one call after both dialogs, with an empty state name.
    handler->HandleServerMessages([&](const StateInfo& nextState) { ends.push_back(nextState.stateName); });
    EXPECT_EQ(ReadAll(), (Texts{"One: OK", "Two: OK"}));
    EXPECT_EQ(ends, Texts{""});
    EXPECT_EQ(Browser::LastAddress(), "http://any/news");
    EXPECT_EQ(client.TakeErrors().size(), 1u);

    handler->BeginPolling();
    Post(R"({"message": "Three"})");
    EXPECT_EQ(ReadAll(), Texts{"Three: OK"});

    // The first one is marked again, unseen.
    EXPECT_EQ(ServicesManager::Instance()->ServerMessages->Messages().size(), 1u);
    // One was read but its mark failed, so it is still listed. It has to leave the list without a
    // second dialog.
    client.Run(61);
    EXPECT_EQ(ReadAll(), Texts{});
    EXPECT_TRUE(ServicesManager::Instance()->ServerMessages->Messages().empty());
}

TEST_F(ServerMessagesTest, NextOneWaitsForTheBackendButNotForADeadLine) {
    handler->BeginPolling();
    client.AnswerOnce("/ServerMessages/setSeen", {.Status = 500, .Delay = 20});
    Post(R"({"messageUrgency": "push", "message": "One"})");
    Post(R"({"messageUrgency": "push", "message": "Two"})");
    EXPECT_EQ(ReadAll(), Texts{"One: OK"});
    // Two is held back for the 1.8 seconds after the press on One. By the end of the next wait 1.8
    // + 3.5 + 1.8 = 7.1 seconds have passed, far fewer than the 20 of the answer, so Two has come
    // without it.
    client.Run(3.5);
    EXPECT_EQ(ReadAll(), Texts{"Two: OK"});
}

TEST_F(ServerMessagesTest, NextAccountReadsWhatTheFirstHasRead) {
    // Here each mark fails, so what keeps One from coming back is the client's own note, which
    // belongs to one account.
    client.Http.Answer("POST", "/ServerMessages/setSeen", {.Status = 500});
    handler->BeginPolling();
    Post(R"({"messageUrgency": "push", "message": "One"})");
    EXPECT_EQ(ReadAll(), Texts{"One: OK"});
    AccountNotes::Open("somebody else");
    EXPECT_EQ(ReadAll(), Texts{"One: OK"});
}

TEST_F(ServerMessagesTest, ChangedCardsComeBeforeTheNextMessage) {
    OpenMenu();
    Post(R"({"subType": "Balance", "balanceChange": {"changes": [{"cardTypeHash": 7}]}})");
    Post(R"({"messageType": "notice", "message": "Next"})");
    client.Run(1);
    handler->HandleServerMessages();
    // The window of the changed cards isn't among the dialogs that ReadAll finds, so an empty list
    // means that Next is held back.
    EXPECT_EQ(ReadAll(), Texts{});
    Ref<SceneObject> window = Manager().GetWindow(BalanceChangeWin::WIN_NAME);
    ASSERT_TRUE(window);
    EXPECT_EQ(client.TakeErrors(), Texts{"Card data is null"}) << "The content has no card 7.";
    client.Click(window->FindChild("_continueBtn"));
    EXPECT_EQ(ReadAll(), Texts{"Next: OK"});
}

TEST_F(ServerMessagesTest, NewPlayerOnlyGetsOrders) {
    // OpenMenu is left out on purpose: the notice must vanish from the list unshown, while the
    // restart gets its dialog.
    handler->BeginPolling();
    Post(R"({"messageUrgency": "poll", "messageType": "notice", "message": "News"})");
    Post(R"({"messageUrgency": "poll", "messageType": "restart", "message": "The servers restart."})");
    EXPECT_EQ(ReadAll(), Texts{"The servers restart.: Restart"});
    EXPECT_EQ(Scenes::Active(), "MainMenu");
    EXPECT_TRUE(ServicesManager::Instance()->ServerMessages->Messages().empty());
    // The new start finds no bundles here.
    for (const std::string& error : client.TakeErrors())
        EXPECT_NE(Text::ToLower(error).find("bundle"), std::string::npos) << error;
}
