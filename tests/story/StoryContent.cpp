/*
 * Tests the story content and its rules, mostly against the local backend's progress and without
 * matches on the screen. The first test walks the configured campaigns down to their events, and
 * at each event plays it, claims what it brought and plays it again. Further tests check that acts
 * which are not owned stay closed, and that StoryCheck reports one finding for each broken
 * chapter. The last two show how StoryDialogue settles its answer and chooses its lines.
 */
#include <gtest/gtest.h>

#include "config/GameManager.h"
#include "config/authoring/StoryCheck.h"
#include "config/loading/SourceForm.h"
#include "localserver/progress/StoryProgress.h"
#include "services/features/progress/CampaignService.h"
#include "story/dialogue/StoryDialogue.h"
#include "tests/story/StoryGame.h"

using enum DialogueModalType;

namespace {

// Claims them, and counts the cards.
int32_t ClaimRewards(StoryGame& game) {
    // All pairs of reward and pass go into one acceptReward call, so a reward with two passes adds
    // two entries. With nothing pending the call is still made, with an empty list.
    JsonValue ids{JsonValue::List()};
    for (const LocalServer::PendingReward& reward : game.Backend.AccountOf(game.Ouid).rewards) {
        for (const LocalServer::RewardPart& part : reward.rewardPasses)
            ids.Append(JsonValue().Set("rewardId", reward.rewardId).Set("passIndex", part.rewardPassIndex));
    }
    int32_t cards = 0;
    const JsonValue claimed =
        game.CallAs(game.Ouid, EndpointType::Rewards, "acceptReward", JsonValue().Set("rewards", ids));
    // An item adds 1 only if its type is card and GameManager knows its typeId. A card missing
    // from the config therefore lowers the count, and the caller's comparison fails.
    for (const JsonValue& result : claimed["results"].Items()) {
        for (const JsonValue& item : result["items"].Items())
            cards += item["type"].AsText() == "card" &&
                     GameManager::Instance().GetCard(static_cast<int32_t>(item["typeId"].AsInt()));
    }
    return cards;
}

// An event without gated scenarios is finished by a choice in its intro, any other by winning its
// first scenario. The test calls this twice for each event, so choosing and playing must also be
// allowed when the event is already complete.
void Play(LocalServer::StoryProgress& progress, const ChapterEvent& event) {
    constexpr int64_t SecondAnswer = 2;
    if (event.GatedScenarios.empty()) {
        EXPECT_TRUE(progress.Choose(event.ResourceId.Id, Intro, SecondAnswer));
        return;
    }
    const std::string scenario =
        GameManager::Instance().FindScenario(event.GatedScenarios.front().Scenario.resourceId)->ResourceId.UniqueName;
    EXPECT_TRUE(progress.MayPlay(event.ResourceId.Id, scenario));
    EXPECT_FALSE(progress.MayPlay(event.ResourceId.Id, "market_day")) << "No story has this match.";
    progress.WinMatch(event.ResourceId.Id, scenario, SecondAnswer);
}

}  // namespace

TEST(StoryContent, EveryEventOpensInTurnAndBringsItsCardsOnce) {
    StoryGame game({"story_ostrevane_act_1", "story_ostrevane_act_2", "story_brennach_act_1", "story_corvell_act_1",
                    "puzzle_kitchen_act_1", "puzzle_market_act_2"});
    // Empties the account's story record before the walk, so that the first event starts without
    // earlier progress. The owned acts are needed afterwards and stay.
    game.Forget();
    LocalServer::StoryProgress progress(game.Backend, game.Ouid, false);
    for (const Ptr<Campaign>& campaign : GameManager::Instance().Config->Campaigns) {
        for (const Ptr<Act>& act : campaign->Acts) {
            for (const Ptr<Chapter>& chapter : act->Chapters) {
                for (const Ptr<ChapterEvent>& event : chapter->ChapterEvents) {
                    SCOPED_TRACE(event->ResourceId.UniqueName);
                    Play(progress, *event);
                    // Rewards must be pending exactly when the event names a bundle, be it its own
                    // or the one for the second choice of its intro.
                    EXPECT_EQ(game.PendingRewards() > 0,
                              !event->RewardsBundleKey.empty() || !event->IntroSecondChoiceRewardsBundleKey.empty());
                    // Claiming also empties the pending list. The zero after the second play thus
                    // shows that a repeated event brings nothing more.
                    EXPECT_EQ(ClaimRewards(game), event->NormalCardRewardUiCount);
                    Play(progress, *event);
                    EXPECT_EQ(game.PendingRewards(), 0);
                }
                EXPECT_TRUE(progress.IsOpen(*chapter) && progress.IsComplete(*chapter))
                    << chapter->ResourceId.UniqueName;
                // The list was empty after the last event, so whatever is pending below comes from
                // seeing these endings.
                for (const GatedCinematic& ending : chapter->GatedEndingCinematics)
                    progress.See(chapter->ResourceId.Id, Ending, ending.Cinematic.resourceId, true);
                // A linear story goes on without a place to show rewards.
                EXPECT_EQ(game.PendingRewards() > 0, !campaign->IsLinear) << chapter->ResourceId.UniqueName;
                // Without this, the leftovers would be counted at the first event of the next
                // chapter.
                ClaimRewards(game);
            }
        }
    }
}

TEST(StoryContent, WhatIsNotOwnedCannotBePlayed) {
    StoryGame game;
    LocalServer::StoryProgress progress(game.Backend, game.Ouid, false);
    EXPECT_FALSE(progress.MayPlay(game.Id("tower_stairs"), "tower_stairs"));
    EXPECT_FALSE(progress.Choose(game.Id("supper_guest"), Intro, 1));
    EXPECT_EQ(game.Services().Campaign->CampaignDatas().size(), 1);
}

TEST(StoryContent, TheCheckFindsDeadEnds) {
    // Chapter is the inside of a JSON object, set into a campaign with one act and one chapter.
    // Finding is a part of the message that this chapter must cause.
    struct Case {
        bool IsLinear;
        const char* Chapter;
        const char* Finding;
    };
    const Case cases[] = {
        {true, R"("IntroModal": {"DialogueDataEvents": [{}]})", "has no option"},
        {true, R"("GatedEndingCinematics": [{"RequiredOutcomes": [{}]}])", "last ending film"},
        {true, R"("ChapterEvents": [{"GatedScenarios": [{}, {"RequiredOutcomes": [{}]}]}])", "last scenario"},
        {true, R"("ChapterEvents": [{}, {"GatedScenarios": [{}]}])", "only the match of its first event"},
        {true, R"("ChapterEvents": [{"Position": {"x": 0, "y": -1.5}}])", "outside the map"},
        {false, R"("ChapterEvents": [])", "needs an ending film"},
    };
    for (const Case& row : cases) {
        auto campaigns = SourceForm::LoadJSONString<std::vector<Ptr<Campaign>>>(
            std::string(R"([{"Acts": [{"Chapters": [{)") + row.Chapter + "}]}]}]");
        campaigns->at(0)->IsLinear = row.IsLinear;
        const std::vector<std::string> findings = StoryCheck::FindDeadEnds(*campaigns);
        // Exactly one finding is wanted: none would make the access below invalid, and a second
        // would mean that the row breaks more than the rule it is for.
        ASSERT_EQ(findings.size(), 1) << row.Chapter;
        EXPECT_NE(findings[0].find(row.Finding), std::string::npos) << findings[0];
    }
}

TEST(StoryDialogue, KnowsItsAnswerWithoutAChoice) {
    const auto option = Make<GatedStoryDialogueOption>();
    auto line = [&](auto first, auto second) {
        auto data = Make<StoryDialogueData>();
        data->Option1 = first;
        data->Option2 = second;
        return data;
    };
    const Ptr<GatedStoryDialogueOption> none;
    // Answers count from 0, and the last line decides. If it offers only the first option the
    // answer is 0, if only the second it is 1, and if both it stays open until the player chooses.
    const struct {
        std::vector<Ptr<StoryDialogueData>> Lines;
        std::optional<int32_t> Answer;
    } cases[] = {
        {{line(option, none), line(option, none)}, 0},
        {{line(option, none), line(none, option)}, 1},
        {{line(option, none), line(option, option)}, std::nullopt},
    };
    for (const auto& [lines, answer] : cases) {
        StoryDialogue dialogue{.Modal = Make<StoryDialogueModal>()};
        dialogue.Modal->DialogueDataEvents = lines;
        ASSERT_TRUE(dialogue.Begin());
        EXPECT_EQ(dialogue.AnswerWithoutChoice(), answer);
    }
}

TEST(StoryDialogue, EarlierAnswersChooseTheBranchAndTheResult) {
    // Builds an option that is offered only if the intro of event 7 was answered with this index.
    // The dialogue below has the same event id and type, so its own first answer can meet the
    // condition.
    auto after = [](int answer) {
        return R"({"RequiredOutcomes": [{"ChapterEvent": {"resourceId": 7}, "ModalType": "Intro", "ModalChoiceIndex": )" +
               std::to_string(answer) + "}]}";
    };
    const auto modal = SourceForm::LoadJSONString<Ptr<StoryDialogueModal>>(R"({"DialogueDataEvents": [
        {"Option1": {}, "Option2": {}, "Option3": {}},
        {"Option1": )" + after(0) + R"(, "EndConversationBranch": true},
        {"Option1": )" + after(1) + R"(},
        {"Option1": {}}]})");
    // By the first answer: the lines that follow.
    const std::vector<size_t> ways[] = {{1}, {2, 3}, {3}};
    for (int32_t answer = 0; answer < 3; answer++) {
        StoryDialogue dialogue{.ChapterEventId = 7, .Modal = modal.value(), .Type = Intro};
        ASSERT_TRUE(dialogue.Begin());
        EXPECT_FALSE(dialogue.PassLine());
        std::vector<size_t> way;
        // Choose returns nothing while lines remain. The later choices are all 0, yet the result
        // must be the first answer.
        std::optional<int32_t> result = dialogue.Choose(answer);
        for (; !result; result = dialogue.Choose(0))
            way.push_back(dialogue.LineIndex);
        EXPECT_EQ(way, ways[answer]);
        EXPECT_EQ(result, answer);
    }
}
