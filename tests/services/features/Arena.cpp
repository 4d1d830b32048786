/*
 * Takes the arena service through its runs against a local backend. One test follows a run from
 * purchase through class, cards, matches and resignation to the accepted reward. The others cover
 * answers that get lost, actions that are not possible at the moment, and kinds of runs the client
 * doesn't know. Actions are started first and take effect while the client runs, so nearly every
 * step is followed by client.Run before the state is read.
 */
#include "services/features/matches/Arena.h"

#include <gtest/gtest.h>

#include "config/ResourceIds.h"
#include "localserver/matches/ArenaRuns.h"
#include "localserver/shop/ShopOffers.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Rewards.h"
#include "tests/support/localserver/ClientWithBackend.h"
#include "tests/support/localserver/Outcome.h"

using Currency = Arena::ArenaPurchaseCurrencyType;
using Texts = std::vector<std::string>;

TEST(Arena, ARunLeadsFromTheDraftToItsReward) {
    ClientWithBackend client;
    ServicesManager& services = client.SignOn();
    client.Run(1);
    ASSERT_TRUE(services.Arena->ArenaClientData());
    EXPECT_TRUE(services.Arena->ArenaClientData()->instances.empty());
    // Looks the run up anew each time, because an answer or a refresh may put another instance in
    // its place. Throws when there is no run.
    auto run = [&] { return services.Arena->ArenaClientData()->instances.at(0); };
    auto succeeds = [](bool succeeded) { EXPECT_TRUE(succeeded); };

    services.Arena->Purchase("solo", Currency::Tickets, succeeds);
    client.Run(1);
    EXPECT_EQ(services.Profile->ProfileDescription().tickets, 2) << "Each player begins with three.";
    EXPECT_EQ(run()->arenaTypeEnum, ArenaType::Solo);
    services.Arena->SelectClass("solo", run()->potentialClassTypeHashes.at(0), succeeds);
    client.Run(0.1);
    // Checked a second time because the enum has to hold after the answer to the class choice as
    // well, not just after the purchase.
    EXPECT_EQ(run()->arenaTypeEnum, ArenaType::Solo);
    // The number of picks is left to the backend, which ends the draft by changing the phase. The
    // 30 cards are counted afterwards.
    while (run()->phase == ArenaPhase::CardSelection) {
        services.Arena->SelectCard("solo", run()->cardSelectionTypeHashes.at(2), succeeds);
        client.Run(0.1);
    }
    EXPECT_EQ(run()->cardTypeHashes.size(), 30u);
    EXPECT_EQ(run()->premiums.size(), 30u);
    EXPECT_TRUE(run()->matches.front().canSelect);
    EXPECT_FALSE(run()->matches.back().canSelect);
    // The deck the backend would play with has to be as long as the one the client shows.
    EXPECT_EQ(LocalServer::ArenaRuns::FindDeck(client.Backend, services.AuthData()->ouid, "solo")->cards.size(), 30u);

    // The request needs time to arrive, the backend then has to update to make the match, and the
    // client needs time again to hear of it. The result is null without a match. The refused index
    // is asked for first, so that no earlier match can be mistaken for its result.
    auto ask = [&](int32_t orderIndex) {
        services.Matching->MatchRequestAdd(
            {.matchMode = MatchMode::SoloArena, .matchSeed = 7, .arenaMatchOrderIndex = orderIndex}, [](auto&&) {});
        client.Run(1);
        client.Backend.Update();
        client.Run(6);
        return services.Matching->CurrentMatchReady();
    };
    // The boss waits for the others to be beaten.
    EXPECT_FALSE(ask(8));
    const Ptr<MatchReady> ready = ask(3);
    ASSERT_TRUE(ready);
    // The match names its opponent by text and the run by hash, so the name is turned into an id
    // before the two are compared.
    EXPECT_EQ(UniqueResourceId::FromName(ready->opponentAvatarName).Id, run()->matches.at(3).avatarTypeHash);

    // Enters the win in the backend without playing. The client knows nothing of it until the
    // refresh.
    LocalServer::ArenaRuns::AddMatch(client.Backend, services.AuthData()->ouid, "solo", 3, LocalServer::Outcome::Won);
    services.Arena->Refresh();
    client.Run(0.1);
    EXPECT_TRUE(run()->matches.at(3).completed);
    // The draft loop ended by leaving this phase; a win brings it back for a further pick.
    EXPECT_EQ(run()->phase, ArenaPhase::CardSelection);

    services.Arena->Resign("solo", succeeds);
    client.Run(0.1);
    EXPECT_TRUE(run()->isCompleted && run()->hasRewards);
    // Rewards and profile are fetched separately from the run, so both have to be refreshed to
    // show what its end has changed.
    services.Rewards->Refresh();
    services.Profile->Refresh();
    client.Run(0.1);
    EXPECT_TRUE(services.Profile->HasOnboardingProgress(OnboardingProgressType::HasUnlockedVersusArena));
    const int64_t reward = services.Rewards->RewardDescriptions().back().rewardId;
    // One reward is accepted with two entries, 0 and 1, in a single call.
    services.Rewards->AcceptReward({{reward, 0}, {reward, 1}}, [](auto&&) {});
    client.Run(0.1);
    // Once its reward has been accepted the run is gone, which the client learns from this fetch.
    services.Arena->Refresh();
    client.Run(0.1);
    EXPECT_TRUE(services.Arena->ArenaClientData()->instances.empty());
}

// The backend carries out each action, but the client gets an error instead of the answer. It has
// to find out that the action was done and report success.
TEST(Arena, FindsOutWhatWasDoneWhenNoAnswerCame) {
    ClientWithBackend client;
    ServicesManager& services = client.SignOn();
    services.Profile->Refresh();
    client.Run(1);
    auto arena = services.Arena;
    // A copy from before the replacement. The new handlers call it, and would end up calling
    // themselves if they went through the client's current ones. They hold it by reference, so it
    // has to outlive the requests.
    const HttpHandlers usual = client.Http.Handlers;
    for (const char* action : {"purchaseArena", "selectClassType", "selectCard"}) {
        client.Http.Handlers.Add("POST", std::string("/Arena/") + action, [&usual](const ServerRequest& request) {
            usual.Answer(request);
            return ServerReply{.Status = 500};
        });
    }
    int done = 0;
    // A success adds 1 and a failure 0, so the 3 expected below stands for three successes.
    auto hear = [&](bool succeeded) { done += succeeded; };
    const int64_t goldBefore = services.Profile->ProfileDescription().gold;
    arena->Purchase("solo", Currency::Gold, hear);
    client.Run(1);
    const Ptr<ArenaClientInstance> bought = arena->FindRun(ArenaType::Solo);
    ASSERT_TRUE(bought);
    arena->SelectClass("solo", bought->potentialClassTypeHashes.at(0), hear);
    client.Run(1);
    // Finds the run again, as the instance held in bought dates from before the class was chosen
    // and does not show the cards on offer now.
    arena->SelectCard("solo", arena->FindRun(ArenaType::Solo)->cardSelectionTypeHashes.at(0), hear);
    client.Run(1);
    EXPECT_EQ(done, 3);
    // Exactly one price is gone, so the lost answer did not lead to a second purchase.
    EXPECT_EQ(services.Profile->ProfileDescription().gold, goldBefore - LocalServer::TicketPrice);
}

TEST(Arena, RefusesWhatCannotBeDoneNow) {
    ClientWithBackend client;
    auto arena = client.StartServices().Arena;
    Texts heard;
    // Each callback keeps its own copy of the name, so the list tells both who was answered and in
    // which order.
    auto hear = [&](std::string name) {
        return [&heard, name](bool succeeded) { heard.push_back(name + (succeeded ? " done" : " refused")); };
    };
    arena->Purchase("solo", Currency::Gold, hear("signed out"));
    client.SignOn();
    // A value the purchase doesn't accept is turned down in the client: one error is logged and no
    // call goes out.
    arena->Purchase("solo", static_cast<Currency>(2), hear("shells"));
    EXPECT_EQ(client.TakeErrors().size(), 1u);
    EXPECT_TRUE(client.Calls(EndpointType::Arena, "purchaseArena").empty());
    arena->Purchase("solo", Currency::Gold, hear("first"));
    // Comes while the purchase is still under way and is refused at once. That is why "second
    // refused" stands before "first done" in the list.
    arena->SelectCard("solo", 1, hear("second"));
    client.Run(1);
    arena->SelectCard("solo", 1, hear("no such card"));
    client.Run(1);
    EXPECT_EQ(heard,
              (Texts{"signed out refused", "shells refused", "second refused", "first done", "no such card refused"}));
    // The refusals made inside the client show the player nothing. The card the backend turned
    // down accounts for this one, and the resignation below for the other.
    EXPECT_EQ(std::ranges::count(client.Player.Seen, "unavailable Arena"), 1);
    arena->Resign("versus", hear("no such run"));
    client.Run(1);
    EXPECT_EQ(std::ranges::count(client.Player.Seen, "unavailable Arena"), 2);
}

TEST(Arena, NamesUnknownKindsOfRuns) {
    ClientWithBackend client;
    // Set up before the sign-on, so that the first fetch of the runs already gets it.
    client.Http.Answer("GET", "/Arena/fetchActiveArenaInstances",
                       {.Body = R"({"clientData": {"instances": [{"arenaType": "versus", "premiums": [true, false]},
                                                                 {"arenaType": "chaos"}]}})"});
    auto arena = client.SignOn().Arena;
    client.Run(1);
    const auto& runs = arena->ArenaClientData()->instances;
    EXPECT_EQ(runs.at(0)->arenaTypeEnum, ArenaType::Versus);
    // The flags arrive as booleans and are kept as bytes, true as 1 and false as 0.
    EXPECT_EQ(runs.at(0)->premiums, (std::vector<uint8_t>{1, 0}));
    // An unknown kind costs one error but does not drop the run or spoil the one before it.
    EXPECT_EQ(runs.at(1)->arenaTypeEnum, ArenaType::Unknown);
    EXPECT_EQ(client.TakeErrors().size(), 1u);
}
