/*
 * Checks how a polled service shares, repeats and gives up its requests. Notes is a small service
 * that asks for one address, and Fetching runs it in a client with scripted replies, so that the
 * tests can let a given time pass and count what was sent. Refresh adds a callback that writes a
 * name into Done; the order of the names shows who was answered by which fetch.
 */
#include "services/core/BaseServicesFetch.h"

#include <gtest/gtest.h>

#include "services/core/ServicesManager.h"
#include "tests/support/engine/FakeHttp.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/services/core/TestPlayer.h"
#include "tests/support/services/core/TestStartUp.h"

using Texts = std::vector<std::string>;

namespace {

class Notes : public BaseServicesFetch<HTTPUtils::BaseResult> {
    DESCRIBED(Notes, PolledService)

public:
    // Lets the service start asking on its own, without a call to Refresh.
    bool NeedsData = false;

    bool ShouldAutoRefresh() const override { return NeedsData; }
    void SignOn() {
        auto player = Make<AuthData>();
        player->token = "token";
        SetEndpoints("http://any/notes", player);
    }

private:
    std::string GetUrlPath() const override { return "list"; }
};
DESCRIBE(Notes) {}

struct Fetching {
    TestClient Client;
    FakeHttp Http;
    TestPlayer Player;
    Ref<Notes> Service;
    Texts Done;

    explicit Fetching(ServerReply reply) {
        Http.Answer("GET", "/notes/list", std::move(reply));
        Client.Add<HTTPUtils>();
        Client.Add<ServicesManager>();
        Service = Client.Add<Notes>();
        Service->SetServiceEnum(ServiceEnum::Quests);
        Service->SignOn();
    }
    void Refresh(std::string who) {
        Service->Refresh([this, who] { Done.push_back(who); });
    }
};

using Status = PolledService::StatusType;
using ResponseStatus = PolledService::ResponseStatus;

}  // namespace

TEST(BaseServicesFetch, SharesOneRequestAndSendsAnotherForWhoComesDuringIt) {
    Fetching test({.Body = "{}", .Delay = 1});
    test.Refresh("one");
    test.Refresh("two");
    EXPECT_EQ(test.Service->GetResponseStatus(), ResponseStatus::Waiting);
    test.Client.Run(0.5);
    test.Refresh("three");
    test.Refresh("four");
    EXPECT_EQ(test.Http.Requests.size(), 1u);

    // At 1.1 seconds the first request has answered "one" and "two". Those who came at 0.5 need
    // data no older than their question, so a second request goes out and answers them by 2.2.
    test.Client.Run(0.6);
    EXPECT_EQ(test.Done, (Texts{"one", "two"}));
    EXPECT_EQ(test.Http.Requests.size(), 2u);
    test.Client.Run(1.1);
    EXPECT_EQ(test.Done, (Texts{"one", "two", "three", "four"}));
    EXPECT_EQ(test.Service->GetResponseStatus(), ResponseStatus::Succeeded);
}

TEST(BaseServicesFetch, AnAnswerOlderThanAChangeIsAskedForAgain) {
    Fetching test({.Body = "{}", .Delay = 1});
    test.Refresh("one");
    test.Client.Run(0.5);
    test.Service->NoteChange();
    // The change at 0.5 makes the running request worthless. At 1.8 seconds "one" is answered, too
    // early for a request sent after the old answer at 1.0, so the new one must go out soon after
    // the change.
    test.Client.Run(0.8);
    EXPECT_EQ(test.Done, Texts{});
    EXPECT_EQ(test.Http.Requests.size(), 2u);
    test.Client.Run(0.5);
    EXPECT_EQ(test.Done, Texts{"one"});
    test.Service->NoteChange();
    test.Client.Run(5);
    EXPECT_EQ(test.Http.Requests.size(), 2u);
}

TEST(BaseServicesFetch, KeepsAskingForWhatItLacksAndGivesUpAfterFiveRefusals) {
    Fetching test({.Body = R"({"resultCode": 3})"});
    test.Service->NeedsData = true;
    test.Client.Run(60);
    EXPECT_EQ(test.Http.Requests.size(), 5u);
    EXPECT_EQ(test.Player.Seen, Texts{"disconnect ServicesDown"});
    EXPECT_EQ(test.Service->GetResponseStatus(), ResponseStatus::Waiting);

    // Somebody who asks explicitly still gets one request after the service has given up, and is
    // answered even though it is refused.
    test.Refresh("asked");
    test.Client.Run(1);
    EXPECT_EQ(test.Http.Requests.size(), 6u);
    EXPECT_EQ(test.Done, Texts{"asked"});

    // A reboot clears the count of refusals: five more requests make 6 + 5 = 11, and the player is
    // told a second time.
    test.Service->OnRebootApplication();
    test.Service->SignOn();
    test.Client.Run(60);
    EXPECT_EQ(test.Http.Requests.size(), 11u);
    EXPECT_EQ(test.Player.Seen.size(), 2u);
}

TEST(BaseServicesFetch, GoesOnAskingABackendThatIsNotHeardOnceTheClientHasStarted) {
    for (int status : {0, 500}) {
        for (bool isStarting : {true, false}) {
            TestStartUp start;
            start.IsStarting = isStarting;
            Fetching test({.Status = status});
            test.Service->NeedsData = true;
            test.Client.Run(120);
            // While the client starts, the failure ends in a dialog and the service stays failed.
            // Later it goes on quietly and succeeds once the backend answers.
            EXPECT_EQ(test.Player.Seen, isStarting ? Texts{"disconnect ServicesDown"} : Texts{});
            test.Http.Answer("GET", "/notes/list", {.Body = "{}"});
            test.Client.Run(20);
            EXPECT_EQ(test.Service->Status(), isStarting ? Status::FetchFailed : Status::FetchSuccessful);
        }
    }
}

TEST(BaseServicesFetch, RepeatsAFailedRefreshLessAndLessOftenUntilItSucceeds) {
    Fetching test({.Status = 500});
    std::vector<int> sentAfter;
    test.Refresh("action");
    for (size_t second = 0; second < 200; second++) {
        test.Client.Run(1);
        if (test.Http.Requests.size() > sentAfter.size())
            sentAfter.push_back(static_cast<int>(second));
        if (second == 0)
            EXPECT_EQ(test.Done, Texts{"action"});
    }
    // The gaps double from 1 to 32 seconds and then stay at 60: 1, 2, 4, 8, 16, 32, 60, 60. The
    // callback is not held back by this; it comes after the first failure.
    EXPECT_EQ(sentAfter, (std::vector{0, 1, 3, 7, 15, 31, 63, 123, 183}));

    test.Http.Answer("GET", "/notes/list", {.Body = "{}"});
    test.Client.Run(100);
    EXPECT_EQ(test.Http.Requests.size(), sentAfter.size() + 1);
    EXPECT_EQ(test.Service->GetResponseStatus(), ResponseStatus::Succeeded);
    EXPECT_EQ(test.Done, Texts{"action"});
}

TEST(BaseServicesFetch, KeepsNobodyWaitingLongWhoHasDataAtHand) {
    Fetching test({.Body = "{}"});
    const auto isWaiting = [&] { return test.Service->GetResponseStatus() == ResponseStatus::Waiting; };
    const RoutineWait first = test.Service->News();
    test.Client.Run(0.1);
    EXPECT_TRUE(first.IsDone());

    test.Http.Answer("GET", "/notes/list", {.Status = 0, .Delay = 8});
    const RoutineWait next = test.Service->News();
    // The reply takes 8 seconds, but with data from the first fetch at hand the waiting ends at
    // about 5, between 4.8 and 5.2.
    test.Client.Run(4.8);
    EXPECT_TRUE(isWaiting() && !next.IsDone());
    test.Client.Run(0.4);
    EXPECT_TRUE(!isWaiting() && next.IsDone());
    // The service repeats the fetch by itself, and nobody waits for that.
    for (int seconds = 0; seconds < 100; seconds++, test.Client.Run(1))
        ASSERT_FALSE(isWaiting()) << seconds;
    while (test.Service->IsUnderWay())
        test.Client.Run(1);
    test.Service->Refresh();
    EXPECT_TRUE(isWaiting()) << "Somebody wants to know again.";
}

TEST(BaseServicesFetch, AnswersWhoWaitedThroughAnAbortWithTheNextFetch) {
    Fetching test({.Body = "{}", .Delay = 1});
    test.Refresh("early");
    test.Client.Run(0.5);
    test.Refresh("later");
    // Abort drops the request and the session but not the callbacks: they stay until the fetch
    // after the next SignOn, and then come in the order of their arrival.
    test.Service->Abort();
    EXPECT_EQ(test.Service->Status(), Status::None);
    test.Client.Run(2);
    EXPECT_EQ(test.Service->Status(), Status::None);
    EXPECT_EQ(test.Http.Requests.size(), 1u);
    EXPECT_EQ(test.Done, Texts{});

    // Without a session it waits for one.
    test.Refresh("new");
    test.Client.Run(1);
    EXPECT_EQ(test.Http.Requests.size(), 1u);
    test.Service->SignOn();
    test.Client.Run(1.1);
    EXPECT_EQ(test.Done, (Texts{"early", "later", "new"}));
}
