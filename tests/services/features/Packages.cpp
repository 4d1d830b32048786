/*
 * Tests the packages service with a client whose HTTP answers are either scripted or given by a
 * local backend. A test signs on, asks for something through the service and then calls Run to let
 * the answers come in; what it checks before a Run is what the service does on its own.
 * PackOpening is the common start of the scripted tests: it loads a fixed list and keeps the
 * answers as text in Heard. The other tests use ClientWithBackend directly, mostly to put packages
 * into the account and see them counted and opened.
 */
#include "services/features/shop/Packages.h"

#include <gtest/gtest.h>

#include "localserver/collection/Possessions.h"
#include "services/core/PubSub.h"
#include "services/features/progress/Rewards.h"
#include "tests/support/localserver/ClientWithBackend.h"

using Texts = std::vector<std::string>;

namespace {

// Core has 3 + 2 = 5 packages and gift has 1, so 6 in all. The first core entry is locked, so
// opening core by its key has to pass over it. The expected counts in the tests below depend on
// these numbers.
constexpr const char* TwoKinds = R"({"massOpenMinCount": 4, "packageInfos": [
    {"packageId": 1, "bundleKey": "core", "numRemaining": 3, "deliveryMode": "manual_locked"},
    {"packageId": 2, "bundleKey": "core", "numRemaining": 2, "deliveryMode": "manual"},
    {"packageId": 3, "bundleKey": "gift", "numRemaining": 1, "deliveryMode": "manual"}]})";
constexpr const char* OneCard = R"({"delivered": {"items": [{"typeHash": 7}]}})";

// A player whose packages are told by the test.
struct PackOpening : ClientWithBackend {
    Ref<Packages> Service;
    // Keeps the answers in the order they come. Comparing the whole list also catches a callback
    // that ran twice or not at all.
    Texts Heard;

    // The list is scripted before the sign-on, so a request made during the sign-on gets it too.
    // Run(1) lets the refresh finish before the test goes on.
    explicit PackOpening(std::string list = TwoKinds) {
        Http.Answer("GET", "/Packages/list", {.Body = std::move(list)});
        Service = SignOn().Packages;
        Service->Refresh();
        Run(1);
        // The questions of the sign-on.
        Player.Seen.clear();
    }
    // The callback holds a pointer to this object, so it must not be called after the test has
    // ended. One delivered card gives "core Ok 1"; an answer without a delivered part counts as 0.
    Packages::Delivered Hear(const std::string& name) {
        return [this, name](const DeliverResponse& answer) {
            Heard.push_back(name + " " + ToString(answer.resultCode) + " " +
                            std::to_string(answer.delivered ? answer.delivered->items.size() : 0));
        };
    }
};

}  // namespace

TEST(Packages, AreReadyOnceTheAccountWasFetchedAnew) {
    ClientWithBackend client;
    auto packages = client.SignOn().Packages;
    bool isAnnounced = false;
    PubSub::AddPushHandler("packages_refresh", [&](auto&&...) { isAnnounced = true; });
    bool isAnswered = false;
    // A failed fetch still has to call back, or a waiting caller would hang, but it must not make
    // the service ready.
    client.AnswerOnce("/Packages/list", {.Status = 500});
    packages->Refresh([&] { isAnswered = true; });
    client.Run(1);
    EXPECT_TRUE(isAnswered);
    EXPECT_FALSE(packages->IsReady());

    // When the callback runs, the push has gone out and the service is ready, so a caller may read
    // the packages right there.
    packages->Refresh([&] { EXPECT_TRUE(isAnnounced && packages->IsReady()); });
    client.Run(1);
    EXPECT_TRUE(packages->IsReady());
    EXPECT_EQ(client.Calls(EndpointType::Campaigns, "list").size(), 1u);

    packages->OnRebootApplication();
    EXPECT_FALSE(packages->IsReady());
}

TEST(Packages, AreNotReadyThroughTheAnswersOfAnEndedSession) {
    ClientWithBackend client;
    // The delay outlasts the Run(1) below, so this answer is still on its way when the first
    // session ends.
    client.Http.Answer("GET", "/Rewards/list", {.Body = "{}", .Delay = 2});
    ServicesManager& services = client.SignOn();
    LocalServer::Possessions(client.Backend, services.AuthData()->ouid).AddPackages("cardpack_core", 1);
    services.Packages->Refresh();
    client.Run(1);
    EXPECT_EQ(services.Packages->PackageDescriptions().size(), 1u);
    services.OnRebootApplication();
    // The second session gets no list of its own. If the service became ready now, it would be
    // through something left over from the first.
    client.Http.Answer("GET", "/Packages/list", {.Status = 500});
    client.SignOn();
    client.Run(6);
    EXPECT_TRUE(services.Rewards->IsReady());
    EXPECT_FALSE(services.Packages->IsReady());
}

TEST(Packages, ThatWereOpenedWithoutAnAnswerAreGone) {
    ClientWithBackend client;
    ServicesManager& services = client.SignOn();
    LocalServer::Possessions(client.Backend, services.AuthData()->ouid).AddPackages("cardpack_core", 1);
    services.Packages->Refresh();
    client.Run(1);
    ASSERT_EQ(services.Packages->TotalPackagesRemaining(), 1);
    // The capture copies the handlers before Add is called, so the copy does not hold this new
    // handler. Passing the request to the copy reaches the backend instead of coming back here
    // without end.
    client.Http.Handlers.Add("POST", "/Packages/deliver",
                             [backend = client.Http.Handlers](const ServerRequest& request) {
                                 backend.Answer(request);
                                 // The backend has already opened the package, but the client is
                                 // told of a failure, as if the answer had been lost on the way.
                                 return ServerReply{.Status = 500};
                             });
    services.Packages->DeliverPackageByBundleKey(
        "cardpack_core", [](const DeliverResponse& answer) { EXPECT_NE(answer.resultCode, ResultCode::Ok); });
    client.Run(1);
    EXPECT_EQ(services.Packages->TotalPackagesRemaining(), 0);
}

TEST(Packages, AreCountedByTheirKind) {
    PackOpening test;
    EXPECT_EQ(test.Service->TotalPackagesRemaining(), 6);
    EXPECT_EQ(test.Service->GetBundleKeyCountLookup(), (std::map<std::string, int32_t>{{"core", 5}, {"gift", 1}}));
    EXPECT_EQ(test.Service->MassOpenMinCount(), 4);
    EXPECT_TRUE(test.Service->PackageDescriptions()[0].IsLocked());

    // A reboot drops the list and all that was derived from it. Without a list the minimum for a
    // mass opening reads -1, not 0.
    test.Service->OnRebootApplication();
    EXPECT_EQ(test.Service->TotalPackagesRemaining(), 0);
    EXPECT_TRUE(test.Service->GetBundleKeyCountLookup().empty());
    EXPECT_EQ(test.Service->MassOpenMinCount(), -1);
    EXPECT_TRUE(test.Service->PackageDescriptions().empty());
}

TEST(Packages, StayClosedWhenTheyAreLockedOrUnknown) {
    PackOpening test;
    test.Service->DeliverPackage(1, test.Hear("locked"));
    test.Service->DeliverPackage(9, test.Hear("unknown"));
    test.Service->DeliverPackageByBundleKey("none", test.Hear("no such"));
    // There was no Run since the calls, so all three were answered before they returned. Callers
    // must be prepared for a callback that comes that early.
    EXPECT_EQ(test.Heard, (Texts{"locked InternalError 0", "unknown InternalError 0", "no such InternalError 0"}));
}

TEST(Packages, OpenOneByOne) {
    PackOpening test;
    test.Http.Answer("POST", "/Packages/deliver", {.Body = OneCard});
    // Listing now fails, so the counts expected below can't come from a fresh list; the service
    // has to subtract the opened packages itself.
    test.Http.Answer("GET", "/Packages/list", {.Status = 500});
    // Package 1 comes first but is locked, so the key leads to package 2, as the request checked
    // below shows.
    test.Service->DeliverPackageByBundleKey("core", test.Hear("core"));
    test.Service->DeliverPackage(3, test.Hear("gift"));
    EXPECT_TRUE(test.Service->IsSinglePackOpening());
    test.Run(1);
    EXPECT_EQ(test.Heard, (Texts{"core Ok 1", "gift Ok 1"}));
    EXPECT_FALSE(test.Service->IsSinglePackOpening());
    EXPECT_EQ(test.Calls(EndpointType::Packages, "deliver").at(0),
              JsonValue::Parse(R"({"packageId": 2, "bundleTypeName": "core"})"));
    // Gift went from 1 to 0 and left the list, while package 2 went from 2 to 1 and stays at index
    // 1.
    EXPECT_EQ(test.Service->PackageDescriptions().size(), 2u);
    EXPECT_EQ(test.Service->PackageDescriptions()[1].numRemaining, 1);
    EXPECT_FALSE(test.Service->GetBundleKeyCountLookup().contains("gift"));
    EXPECT_EQ(test.Service->LastDeliverResponse()->delivered->items.at(0).typeHash, 7);
}

TEST(Packages, AreHeardOfOnlyByThoseWhoStillWait) {
    PackOpening test;
    test.Http.Answer("POST", "/Packages/deliver", {.Body = OneCard});
    test.Service->DeliverPackage(2, test.Hear("stopped"));
    // Stopping silences the callback of the request under way and lets the next delivery start at
    // once. The late answer to the first must not be taken for the second.
    test.Service->StopDeliverPackage();
    test.Service->DeliverPackage(2, test.Hear("next"));
    test.Run(1);
    EXPECT_EQ(test.Heard, Texts{"next Ok 1"});
}

TEST(Packages, ThatFailToOpenDoNotShowTheCardsOfTheLastOne) {
    PackOpening test;
    // The two answers are used in turn: the first delivery brings a card, the second a result code
    // that stands for failure.
    test.Http.Answer("POST", "/Packages/deliver", {{.Body = OneCard}, {.Body = R"({"resultCode": 38})"}});
    for (const char* name : {"opened", "failed"}) {
        test.Service->DeliverPackage(2, test.Hear(name));
        test.Run(1);
    }
    EXPECT_EQ(test.Heard, (Texts{"opened Ok 1", "failed PackagesFailedDelivery 0"}));
    EXPECT_EQ(test.Player.Seen, Texts{"unavailable Packages"});
    // The response of the first opening must be gone, or its card would be shown for the second.
    EXPECT_FALSE(test.Service->LastDeliverResponse());
}

TEST(Packages, StopOpeningWhenNothingComesOfIt) {
    PackOpening test;
    // Six were asked for and six remain, so this call opened nothing. The run has to end here,
    // since asking again could go on forever.
    test.Http.Answer("POST", "/Packages/massPackOpening", {.Body = R"({"remaining": 6})"});
    test.Service->StartMassPackOpening(
        1, "core", 6, [](int32_t, int32_t) {}, [&](auto&&) { test.Heard.push_back("over"); });
    test.Run(1);
    EXPECT_EQ(test.Heard, Texts{"over"});
}

TEST(Packages, OpenAllOfAKindInSeveralCalls) {
    // Opened is the total minus what remains: with a total of 10, remaining 6 gives 4/10. An
    // answer without cards is not reported but doesn't end the run as long as the remainder falls,
    // so the step from 2 to 1 is silent and the next report is 10/10.
    const std::vector<ServerReply> batches{
        {.Body = R"({"remaining": 10})"},
        {.Body = R"({"remaining": 6, "delivered": [{"typeHash": 1, "numRegular": 2}, {"typeHash": 2, "numPremium": 1},
                                                   {"typeHash": 3, "numRegular": 1}, {"typeHash": 4}]})"},
        {.Body = R"({"remaining": 2, "delivered": [{"typeHash": 2, "numRegular": 3, "numPremium": 1}]})"},
        {.Body = R"({"remaining": 1})"},
        {.Body = R"({"remaining": 0, "delivered": [{"typeHash": 5, "numRegular": 1}]})"}};
    struct Case {
        int32_t Count;
        bool StopsAfterFirst;
        Texts Heard;
    };
    // A count of 0 takes the total from the first answer, which is 10. With 12 that same answer
    // means 2 opened without cards, so the first report is 12 - 6 = 6.
    const Case cases[] = {{0, false, {"4/10", "8/10", "10/10", "5 cards"}},
                          {12, false, {"6/12", "10/12", "12/12", "5 cards"}},
                          {0, true, {"4/10", "4 cards"}}};
    for (const Case& row : cases) {
        PackOpening test;
        test.Http.Answer("POST", "/Packages/massPackOpening", batches);
        auto finish = [&](const std::vector<MassPackOpeningResponse::ItemDesc>& items) {
            test.Heard.push_back(std::to_string(items.size()) + " cards");
        };
        auto progress = [&](int32_t opened, int32_t total) {
            test.Heard.push_back(std::to_string(opened) + "/" + std::to_string(total));
            // Stopping from inside the progress callback still calls finish, with the four cards
            // gathered so far.
            if (row.StopsAfterFirst)
                test.Service->StopMassPackOpening();
        };
        test.Service->StartMassPackOpening(1, "core", row.Count, progress, finish);
        // Only one run may be under way. Of these two starts one finishes at once with no cards,
        // and the other goes on.
        test.Service->StartMassPackOpening(1, "core", row.Count, progress, finish);
        EXPECT_EQ(test.Heard, Texts{"0 cards"});
        test.Heard.clear();
        test.Run(2);
        EXPECT_EQ(test.Heard, row.Heard);
        EXPECT_FALSE(test.Service->IsMassPackOpening());
        // Cards of the same typeHash are merged into one entry, in order of first appearance.
        // Index 1 is typeHash 2, with 1 premium from the first batch with cards and 1 more from
        // the next, unless the run was stopped before.
        const auto& merged = test.Service->LastMassPackOpeningResponse().delivered.at(1);
        EXPECT_EQ(merged.numPremium, row.StopsAfterFirst ? 1 : 2);
    }
}

TEST(Packages, OfTheLocalBackendBringCardsIntoTheCollection) {
    ClientWithBackend client;
    ServicesManager& services = client.SignOn();
    LocalServer::Possessions owned(client.Backend, services.AuthData()->ouid);
    owned.AddPackages("cardpack_core", 3);
    client.Run(1);
    services.Packages->Refresh();
    client.Run(1);
    int32_t count = services.Packages->TotalPackagesRemaining();
    // At least two are needed: one to open alone and the rest for the mass opening.
    ASSERT_GT(count, 1);

    int32_t card = 0;
    services.Packages->DeliverPackageByBundleKey(
        "cardpack_core", [&](const DeliverResponse& answer) { card = answer.delivered->items.at(5).typeHash; });
    client.Run(1);
    EXPECT_GT(owned.CopiesOf(card).Regular + owned.CopiesOf(card).Premium, 0);
    EXPECT_EQ(services.Packages->TotalPackagesRemaining(), count - 1);

    // One package is already open, so count - 1 takes all that are left.
    services.Packages->StartMassPackOpening(1, "", count - 1, [](auto&&...) {}, [](auto&&...) {});
    client.Run(1);
    EXPECT_EQ(services.Packages->TotalPackagesRemaining(), 0);
}
