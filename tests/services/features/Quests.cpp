/*
 * Tests the quests service and the match statistics, which meet in the quests that count played
 * matches. The first two tests use scripted fetches to check the title lookup and the offered
 * choices. The third takes quests of the local backend through choosing, seeing and skipping. The
 * last one plays two matches up to their start, leaves them and reads the result from both the
 * stats and the quests. As elsewhere, a request has no answer until the client runs.
 */
#include "services/features/progress/Quests.h"

#include <gtest/gtest.h>

#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Stats.h"
#include "tests/support/localserver/ClientWithBackend.h"
#include "tests/support/localserver/Visitor.h"

using Texts = std::vector<std::string>;

TEST(Quests, TitlesBelongToTheFirstQuestThatGrantsThem) {
    ClientWithBackend client;
    // Quest a has no title and stays out of the lookup. Both b and c grant "hero", and b wins
    // because it comes first. The second fetch fails, to show that the lookup survives it.
    client.Http.Answer("GET", "/Quests/fetch",
                       {{.Body = R"({"quests": [{"typeName": "a"},
        {"typeName": "b", "titleKey": "hero"}, {"typeName": "c", "titleKey": "hero"}]})"},
                        {.Status = 500}});
    int announced = 0;
    // The two names differ by one letter pair: "quests_refresh" asks the service to fetch, and
    // "quests_refreshed" is what it announces after a fetch that worked.
    PubSub::AddPushHandler("quests_refreshed", [&](auto&&...) { announced++; });
    auto quests = client.SignOn().Quests;
    // The next session must not make the service listen twice.
    client.SignOn().SetAuthData(ServicesManager::Instance()->AuthData());
    for (int fetch = 0; fetch < 2; fetch++) {
        PubSub::CallHandlers("quests_refresh", "{}");
        client.Run(1);
        // One push must cause one fetch. A second subscription left by the repeated sign-on would
        // double the number.
        EXPECT_EQ(client.Calls(EndpointType::Quests, "fetch").size(), fetch + 1u);
        // Still 1 in the second round, because the failed fetch is not announced.
        EXPECT_EQ(announced, 1);
        EXPECT_EQ(quests->TitleToQuestLookup().size(), 1u);
        EXPECT_EQ(quests->TitleToQuestLookup().at("hero")->typeName, "b");
    }
    EXPECT_TRUE(client.HasLogged("Additional quest for titleKey: hero"));
}

TEST(Quests, AReplacedOneMayBeOfferedAgain) {
    ClientWithBackend client;
    // Each fetch offers quest 7 again. The service must take the list as it comes and not filter
    // out a quest because it was just skipped.
    client.Http.Answer("GET", "/Quests/fetch", {.Body = R"({"choice": [{"questTypeHash": 7}]})"});
    client.Http.Answer("POST", "/Quests/skip", {.Body = "{}"});
    auto quests = client.SignOn().Quests;
    quests->SkipQuest(7, [](auto&&) {});
    client.Run(2);
    EXPECT_EQ(quests->QuestChoices().size(), 1u);
}

TEST(Quests, AreChosenSeenAndSkippedOneActionAtATime) {
    ClientWithBackend client;
    ServicesManager& services = client.SignOn();
    services.Profile->SetOnboardingProgress(Profile::OnboardingProgressType::HasUnlockedMenu, [](const auto&) {});
    client.Run(1);
    auto quests = services.Quests;
    quests->Refresh();
    client.Run(1);
    Texts heard;
    auto hear = [&](const HTTPUtils::BaseResult& answer) { heard.push_back(ToString(answer.resultCode)); };
    size_t before = quests->QuestDescriptions().size();
    int32_t chosen = quests->QuestChoices().at(0).questTypeHash;
    quests->SelectQuest(chosen, hear);
    // The selection is still under way, so this skip is refused at once and never counts as the
    // player's skip.
    quests->SkipQuest(chosen, hear);
    EXPECT_EQ(heard, Texts{"ClientError"});
    client.Run(1);
    EXPECT_EQ(heard.back(), "Ok");
    // Choosing one quest moves it to the active ones and takes away the whole choice.
    EXPECT_EQ(quests->QuestDescriptions().size(), before + 1);
    EXPECT_TRUE(quests->QuestChoices().empty());

    // A copy of the pointer, since the skip below replaces entry 0 of the list and this quest is
    // still read afterwards.
    const Ptr<QuestDescription> first = quests->QuestDescriptions().at(0);
    // -1 means not seen yet, and 0 means seen without any progress.
    EXPECT_EQ(first->numAchievedSeen, -1);
    int32_t skipped = first->typeNameHash;
    // 12345 is not taken from the list. Such a hash must not keep the other one from being marked.
    quests->SetSeen({skipped, 12345}, hear);
    // What the player does need not wait for that.
    quests->SkipQuest(skipped, hear);
    client.Run(1);
    EXPECT_EQ(first->numAchievedSeen, 0);
    EXPECT_NE(quests->QuestDescriptions().at(0)->typeNameHash, skipped);
    // The earlier skip went through, so this second one is turned down by the backend, and the
    // player is told.
    quests->SkipQuest(quests->QuestDescriptions().at(0)->typeNameHash, hear);
    client.Run(1);
    EXPECT_EQ(heard.back(), "QuestFailedSkip");
    EXPECT_EQ(client.Player.Seen.back(), "unavailable Quests");
}

TEST(Stats, MatchesAreCountedAndRemembered) {
    ClientWithBackend client;
    ServicesManager& services = client.SignOn();
    // The quest that asks for three matches follows this one.
    LocalServer::Account& account = client.Backend.ChangeAccount(services.AuthData()->ouid);
    account.quests.done["quest_of_the_frozen_seed_under_the_strange_swan_pots"] = true;
    services.Stats->Refresh();
    client.Run(1);
    EXPECT_TRUE(services.Stats->StatsLookup().empty());

    // Starts a match and leaves it as soon as it has begun, so that it counts as lost. An ASSERT
    // in a lambda returns from the lambda only, so after a failure here the test body still goes
    // on.
    auto beginAndLeave = [&](const ClientMatchRequest& request) {
        services.Matching->MatchRequestAdd(request, [](auto&&) {});
        ASSERT_TRUE(client.RunUntil([&] {
            // The backend is moved on within the condition, so that it can make the match while
            // the client waits for it.
            client.Backend.Update();
            return services.Matching->CurrentMatchReady() != nullptr;
        }));
        // The match data goes through JSON text because the visitor takes a JsonValue.
        Visitor player(JsonValue::Parse(Json::Write(*services.Matching->CurrentMatchReady())));
        ASSERT_TRUE(client.RunUntil([&] {
            client.Backend.Update();
            return player.HasBegun();
        }));
        // The order matters: the refusal must reach the backend and be worked through there before
        // the stats are fetched. Forgetting the match keeps the next call from taking the old one
        // for a new one.
        services.Matching->DenyRejoin();
        client.Run(1);
        client.Backend.Update();
        services.Matching->ForgetMatch();
        services.Stats->Refresh();
        services.Quests->Refresh();
        client.Run(1);
    };
    beginAndLeave(
        {.deckId = 1, .matchMode = MatchMode::PracticeBattle, .aiDifficulty = IAiDifficulty::Adept, .matchSeed = 7});
    EXPECT_EQ(*services.Stats->StatsLookup().Find("matches"), 1);
    EXPECT_EQ(*services.Stats->StatsLookup().Find("losses"), 1);
    const PlayedMatch& match = services.Stats->MatchHistory().at(0);
    EXPECT_EQ(match.matchMode + " " + match.aiDifficulty + " " + match.result, "PracticeBattle Adept loss");
    EXPECT_FALSE(match.deckColors.empty() || match.opponentDeckColors.empty());
    // Asking for more than one match picks out the longer quest, which is still open after a
    // single match.
    auto asksForMatches = [](const auto& quest) { return quest->mechanicType == "PlayGame" && quest->numRequired > 1; };
    EXPECT_EQ((*std::ranges::find_if(services.Quests->QuestDescriptions(), asksForMatches))->numAchieved, 1);

    // A lesson brings the decks of both.
    beginAndLeave({.matchMode = MatchMode::Campaign,
                   .campaignData = {.chapterEventId = UniqueResourceId::FromName("event_lesson").Id,
                                    .scenarioName = "first_lesson"}});
    // The newest match comes first, so index 0 is now the lesson.
    const PlayedMatch& lesson = services.Stats->MatchHistory().at(0);
    EXPECT_EQ(lesson.deckColors + " " + lesson.opponentDeckColors, "Strength,Willpower Strength,Willpower");

    // A failed fetch keeps the two known matches, whereas Abort below clears them.
    client.AnswerOnce("/Stats/fetch", {.Status = 500});
    services.Stats->Refresh();
    client.Run(1);
    EXPECT_EQ(services.Stats->MatchHistory().size(), 2u);
    services.Stats->Abort();
    EXPECT_TRUE(services.Stats->MatchHistory().empty());
}
