/*
 * Tests CampaignService against progress that each test writes itself: a small campaign from
 * inline JSON becomes the global configuration, a client signs on, and a canned reply to the
 * campaign list supplies what the player has done. The service's questions are static and read
 * this global state, so a Story must exist before they are asked, and each SetProgress changes
 * what they see. The gate tests build their events and chapters by hand and borrow only the
 * player's progress. The last test uses no canned reply: it plays the shipped campaigns.json
 * through the local backend, chapter by chapter.
 */
#include "services/features/progress/CampaignService.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "config/GameManager.h"
#include "config/loading/SourceForm.h"
#include "services/features/progress/StoryPlace.h"
#include "tests/support/localserver/BackendCalls.h"
#include "tests/support/localserver/ClientWithBackend.h"

using enum DialogueModalType;

namespace {

// The JSON below names things by text, while places, descriptions and outcomes carry numbers.
// Expected values have to go through the same conversion, or they would not match what the loader
// made of the names.
int32_t Id(const std::string& name) {
    return UniqueResourceId::FromName(name).Id;
}

// The inn lists only the brawl as needed, so the talk can stay open without holding the chapter
// back. Chapters such as the road and the stars list no needed event and count as complete once
// they are reached. Of the two endings, the hug asks for an answer given at the end of the brawl,
// while the farewell asks only that the brawl is won. The hug stands first, so it is preferred
// when both fit.
constexpr const char* Content = R"([{"ResourceId": {"Id": "tale", "UniqueName": "tale"}, "Acts": [
    {"ResourceId": {"Id": "dawn", "UniqueName": "dawn"}, "Chapters": [
        {"ResourceId": {"Id": "inn", "UniqueName": "inn"}, "ChapterEventsToComplete": [{"resourceId": "brawl"}],
         "IntroModal": {"DialogueDataEvents": [{}]},
         "GatedIntroCinematics": [{"Cinematic": {"resourceId": "arrival"}}, {"Cinematic": {"resourceId": "rain"}}],
         "GatedEndingCinematics": [
            {"Cinematic": {"resourceId": "hug"}, "RequiredOutcomes": [{"Act": {"resourceId": "dawn"},
             "Chapter": {"resourceId": "inn"}, "ChapterEvent": {"resourceId": "brawl"}, "ModalType": "Ending"}]},
            {"Cinematic": {"resourceId": "farewell"}, "RequiredOutcomes": [{"Act": {"resourceId": "dawn"},
             "Chapter": {"resourceId": "inn"}, "ChapterEvent": {"resourceId": "brawl"}}]}],
         "ChapterEvents": [{"ResourceId": {"Id": "talk"}}, {"ResourceId": {"Id": "brawl"}}]},
        {"ResourceId": {"Id": "road", "UniqueName": "road"}}]},
    {"ResourceId": {"Id": "dusk", "UniqueName": "dusk"}, "Chapters": [
        {"ResourceId": {"Id": "castle"}, "ChapterEvents": [{"ResourceId": {"Id": "throne"}}]},
        {"ResourceId": {"Id": "grave"}}]},
    {"ResourceId": {"Id": "night"}, "Chapters": [{"ResourceId": {"Id": "stars"}}]}]}])";

// A player of the tale. Names stand for ids.
class Story : public ClientWithBackend {
public:
    // The default is a player who has the campaign but has reached no act. The tale is in place
    // before the client signs on and before any progress is fetched, so both meet the same
    // content.
    explicit Story(const std::string& acts = "[]") {
        GameManager::Instance().Config = Make<GameConfiguration>();
        GameManager::Instance().Config->Campaigns =
            SourceForm::LoadJSONString<std::vector<Ptr<Campaign>>>(Content).value();
        SignOn();
        SetProgress(acts);
    }

    // Takes a JSON array, which is pasted in as the value of actData. The text is parsed into the
    // response type and written out again in the form of a reply body, which is what lets tests
    // write names where the client expects ids. Refresh only starts the request; the answer has
    // come in after Run, so questions asked before that would still see the old progress.
    void SetProgress(const std::string& acts) {
        auto progress = SourceForm::LoadJSONString<ListCampaignsResponse>(
            R"({"campaignDatas": [{"campaignId": "tale", "actData": )" + acts + "}]}");
        Http.Answer("GET", "/Campaigns/list", {.Body = Json::Write(progress.value(), HTTPUtils::BodyForm)});
        ServicesManager::Instance()->Campaign->Refresh();
        Run(1);
    }

    // Refers into the global configuration, so the reference must not be kept beyond a change of
    // Config.
    const Campaign& Tale() const { return *GameManager::Instance().Config->Campaigns[0]; }
};

}  // namespace

TEST(CampaignService, FindsThePlaceOfAnEvent) {
    Story story("[]");
    EXPECT_EQ(CampaignService::GetCampaignId(Id("throne")).UniqueName, "tale");
    // An event that no chapter holds is not an error: the result is an invalid id here, and a
    // default description below.
    EXPECT_TRUE(CampaignService::GetCampaignId(Id("nowhere")).IsInvalid());
    EXPECT_EQ(CampaignService::GetMatchCampaignDesc(Id("throne"), true),
              (MatchCampaignDesc{Id("tale"), Id("dusk"), Id("castle"), Id("throne"), true}));
    EXPECT_EQ(CampaignService::GetMatchCampaignDesc(Id("nowhere"), true), MatchCampaignDesc());

    // The question marks show which names are left untouched. The castle belongs to dusk and not
    // to dawn, so campaign and act are filled in and the chapter keeps its mark: "tale" + "dawn" +
    // "?".
    std::string campaign = "?", act = "?", chapter = "?";
    CampaignService::GetCampaignNameInfo({Id("tale"), Id("dawn"), Id("castle")}, campaign, act, chapter);
    EXPECT_EQ(campaign + act + chapter, "taledawn?");
    // The inn has an IntroModal with one dialogue event, the road has no IntroModal at all.
    EXPECT_TRUE(CampaignService::DoesChapterHaveIntroModal({Id("tale"), Id("dawn"), Id("inn")}));
    EXPECT_FALSE(CampaignService::DoesChapterHaveIntroModal({Id("tale"), Id("dawn"), Id("road")}));
}

// Completion is worked out from the events that the configuration lists as needed, and the
// chapter's own isComplete flag is not believed. In the second row the flag is true but the brawl
// is not won, so the inn stays incomplete.
TEST(CampaignService, ChaptersAreCompleteWithTheirEvents) {
    struct Case {
        const char* What;
        const char* Chapter;
        bool IsComplete;
    };
    const Case cases[] = {
        {"the needed event is won",
         R"({"chapterId": "inn", "chapterEventData": [{"chapterEventId": "brawl", "isComplete": true}]})", true},
        {"it is not, whatever the chapter says",
         R"({"chapterId": "inn", "isComplete": true, "chapterEventData": [{"chapterEventId": "brawl"}]})", false},
        {"another is won",
         R"({"chapterId": "inn", "isComplete": true,
             "chapterEventData": [{"chapterEventId": "talk", "isComplete": true}]})",
         false},
        {"only another chapter is reached", R"({"chapterId": "road"})", false},
    };
    Story story;
    for (const Case& row : cases) {
        // Progress of the two difficulties is kept apart by the isMastery flag of the act. Each
        // row is therefore stored for one difficulty, and the other one must find nothing.
        for (bool isMastery : {false, true}) {
            story.SetProgress(std::string(R"([{"actId": "dawn", "isMastery": )") + (isMastery ? "true" : "false") +
                              R"(, "chapterData": [)" + row.Chapter + "]}]");
            const StoryPlace inn{Id("tale"), Id("dawn"), Id("inn"), isMastery};
            EXPECT_EQ(CampaignService::IsChapterComplete(inn), row.IsComplete) << row.What;
            // Progress that is handed in takes the place of the signed-on player's. With an empty
            // one even the row with the won brawl is incomplete.
            EXPECT_FALSE(CampaignService::IsChapterComplete(inn, UserCampaigns())) << row.What;
            const StoryPlace other{Id("tale"), Id("dawn"), Id("inn"), !isMastery};
            EXPECT_FALSE(CampaignService::IsChapterComplete(other)) << row.What;
        }
    }
}

// The two questions look at different things. Unlocked means that the mastery act has a reached
// chapter; allowed means that the mastery act is listed and that each chapter of the normal act is
// complete. The last two rows have one without the other, so neither answer can stand in for the
// other.
TEST(CampaignService, MasteryIsOpenOnceTheBackendSaysSoAndTheActIsDone) {
    const std::string inn = R"({"chapterId": "inn", "chapterEventData": [{"chapterEventId": "brawl",
                                "isComplete": true}]})";
    struct Case {
        const char* What;
        std::string Acts;
        bool IsUnlocked;
        bool IsAllowed;
    };
    // The road needs no event, so naming it is enough to finish dawn. Without it, as in the next
    // text, the act is only half done although the brawl is won.
    const std::string done = R"({"actId": "dawn", "chapterData": [)" + inn + R"(, {"chapterId": "road"}]})";
    const std::string half = R"({"actId": "dawn", "chapterData": [)" + inn + "]}";
    const Case cases[] = {
        {"the backend says nothing of it", done, false, false},
        {"no chapter of it is reached", done + R"(, {"actId": "dawn", "isMastery": true})", false, true},
        {"the act is half done",
         half + R"(, {"actId": "dawn", "isMastery": true, "chapterData": [{"chapterId": "inn"}]})", true, false},
    };
    Story story;
    for (const Case& row : cases) {
        story.SetProgress("[" + row.Acts + "]");
        EXPECT_EQ(CampaignService::IsActMasterDifficultyUnlocked(Id("tale"), Id("dawn")), row.IsUnlocked) << row.What;
        EXPECT_EQ(CampaignService::IsUserAllowedToPlayMasteryAct(Id("tale"), Id("dawn")), row.IsAllowed) << row.What;
    }
}

TEST(CampaignService, TellsHowFarThePlayerIs) {
    Story story(R"([{"actId": "dawn", "chapterData": [{"chapterId": "inn"}, {"chapterId": "road"}]},
                    {"actId": "dusk", "chapterData": [{"chapterId": "castle"}]}, {"actId": "night"}])");
    constexpr bool IsMastery = true;
    Ptr<IUserCampaignData> progress = CampaignService::GetUserCampaignData(Id("tale"));
    // Night is listed but has no chapter yet, so it does not count as reached and the castle in
    // dusk is the highest place.
    EXPECT_TRUE(CampaignService::GetHighestUnlockedActAndChapterId(story.Tale(), *progress, !IsMastery) ==
                (StoryPlace{Id("tale"), Id("dusk"), Id("castle")}));
    EXPECT_EQ(CampaignService::GetHighestUnlockedChapterId(story.Tale(), *progress, Id("dawn"), !IsMastery),
              Id("road"));
    // No mastery act is listed. The answer then still carries the campaign and the difficulty,
    // with 0 for act and chapter, so callers have to expect a place without them.
    EXPECT_TRUE(CampaignService::GetHighestUnlockedActAndChapterId(story.Tale(), *progress, IsMastery) ==
                (StoryPlace{Id("tale"), 0, 0, IsMastery}));
    EXPECT_FALSE(CampaignService::IsCampaignComplete(Id("tale")));
    // The last chapter has no event that must be won.
    story.SetProgress(R"([{"actId": "night", "chapterData": [{"chapterId": "stars"}]}])");
    // Dawn and dusk are missing from this progress, and the campaign is complete all the same: the
    // last chapter of the last act decides.
    EXPECT_TRUE(CampaignService::IsCampaignComplete(Id("tale")));
}

TEST(CampaignService, KnowsWhichFilmsWereSeen) {
    using Films = std::vector<int32_t>;
    // Each row holds the inside of the inn's progress and what the four questions below must
    // answer. Choices count from 1 in the progress and from 0 in the gates: endingChoice 1 is
    // index 0, which the hug wants, and endingChoice 2 is index 1, which leaves only the farewell.
    struct Case {
        const char* What;
        const char* Chapter;
        Films Intros;
        Films Endings;
        // Also when no ending fits: then callers find no film.
        bool HasNewEnding;
        // True only where the backend has both the flag for the ending and the film's name. The
        // name alone, as in the second row, is not enough, and neither is the flag alone, as in
        // the first.
        bool HasSeenFarewell = false;
    };
    // When the intro was shown but no film is named, the first gated intro, the arrival, is
    // assumed. Endings get no such guess, so the first row has none. In the last two rows the
    // brawl is won and the farewell was seen: choice 2 leads to the farewell again, so nothing is
    // new, while choice 1 leads to the hug, which was not seen.
    const Case cases[] = {
        {"shown, but not which", R"("hasIntroBeenShown": true, "hasEndingBeenShown": true)", {Id("arrival")}, {}, true},
        {"shown by name",
         R"("hasIntroBeenShown": true, "chapterSeenCinematicTypeHashes": ["farewell", "rain"])",
         {Id("rain")},
         {Id("farewell")},
         true},
        {"the backend counts the ending as shown",
         R"("hasEndingBeenShown": true, "chapterSeenCinematicTypeHashes": ["farewell"])",
         {},
         {Id("farewell")},
         true,
         true},
        {"the brawl's ending leads to the farewell",
         R"("chapterSeenCinematicTypeHashes": ["farewell"],
            "chapterEventData": [{"chapterEventId": "brawl", "isComplete": true, "endingChoice": 2}])",
         {},
         {Id("farewell")},
         false},
        {"the brawl's ending leads to the hug",
         R"("chapterSeenCinematicTypeHashes": ["farewell"],
            "chapterEventData": [{"chapterEventId": "brawl", "isComplete": true, "endingChoice": 1}])",
         {},
         {Id("farewell")},
         true},
    };
    const StoryPlace inn{Id("tale"), Id("dawn"), Id("inn")};
    Story story;
    for (const Case& row : cases) {
        story.SetProgress(std::string(R"([{"actId": "dawn", "chapterData": [{"chapterId": "inn", )") + row.Chapter +
                          "}]}]");
        EXPECT_EQ(CampaignService::GetSeenChapterCinematics(inn, Intro), row.Intros) << row.What;
        EXPECT_EQ(CampaignService::GetSeenChapterCinematics(inn, Ending), row.Endings) << row.What;
        EXPECT_EQ(CampaignService::ChapterHasNewEndingCinematicToShow(inn), row.HasNewEnding) << row.What;
        EXPECT_EQ(CampaignService::HasChapterEndingBeenShown(inn, Id("farewell")), row.HasSeenFarewell) << row.What;
    }
}

TEST(CampaignService, KnowsTheAnswersOfThePlayer) {
    Story story(R"([{"actId": "dawn", "chapterData": [{"chapterId": "inn", "chapterEventData": [
                    {"chapterEventId": "brawl", "introChoice": 2}]}]}])");
    // The stored introChoice 2 is the answer with index 1, so index 0 must be refused. AnyChoice
    // asks only whether the modal was answered at all, and finds nothing for the ending. With None
    // there is no modal to have been answered.
    auto isMade = [](DialogueModalType modal, int32_t index) {
        return CampaignService::HasChapterEventModalChoiceBeenMade({Id("tale"), Id("dawn"), Id("inn")}, Id("brawl"),
                                                                   modal, index);
    };
    EXPECT_TRUE(isMade(Intro, CampaignService::AnyChoice));
    EXPECT_TRUE(isMade(Intro, 1));
    EXPECT_FALSE(isMade(Intro, 0));
    EXPECT_FALSE(isMade(Ending, CampaignService::AnyChoice));
    EXPECT_FALSE(isMade(None, CampaignService::AnyChoice));
}

TEST(CampaignService, GatesFollowTheProgressAndTheAnswerJustGiven) {
    // The player has won the brawl and had chosen the first answer before it.
    Story story(R"([{"actId": "dawn", "chapterData": [{"chapterId": "inn", "chapterEventData": [
                    {"chapterEventId": "brawl", "isComplete": true, "introChoice": 1}, {"chapterEventId": "talk"}]}]}])");
    // The index is left at 0 where the row does not care about an answer, as with None, which asks
    // for the event to be won.
    auto outcome = [](const char* event, DialogueModalType modal, int32_t index = 0, const char* act = "dawn") {
        return ChapterEventOutcome{.Act = {Id(act)},
                                   .Chapter = {Id("inn")},
                                   .ChapterEvent = {Id(event)},
                                   .ModalType = modal,
                                   .ModalChoiceIndex = index};
    };
    // The answer just given has index 1, while the saved one has index 0. It is handed in beside
    // the progress and not saved, so the same progress serves all rows.
    const ChapterEventOutcome second = outcome("brawl", Intro, 1);
    // IsOpen goes by the saved progress alone. The other two columns add the second answer, which
    // replaces the saved one for the same modal: the gate for the first answer is open before and
    // closed after.
    struct Case {
        const char* Wanted;
        std::vector<ChapterEventOutcome> Gate;
        bool IsOpen;
        bool IsOpenWithSecondAnswer;
        bool PlaysFilmAfterSecondAnswer;
    };
    // The row with dusk shows that the act is not compared when the given answer is matched. In
    // the last row the film plays although the talk is not won, since its gate names the given
    // answer; a gate with the talk alone stays closed for films too.
    const Case cases[] = {
        {"nothing", {}, true, true, true},
        {"the brawl", {outcome("brawl", None)}, true, true, true},
        {"the talk", {outcome("talk", None)}, false, false, false},
        {"the first answer", {outcome("brawl", Intro, 0)}, true, false, false},
        {"the second answer", {outcome("brawl", Intro, 1)}, false, true, true},
        {"the second answer in any act", {outcome("brawl", Intro, 1, "dusk")}, false, true, true},
        {"an answer at the end", {outcome("brawl", Ending, 0)}, false, false, false},
        // Films ask for no more than the answer.
        {"the second answer and the talk", {outcome("brawl", Intro, 1), outcome("talk", None)}, false, false, true},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.Wanted);
        ChapterEvent event;
        // The scenario 7 and the film 8 only have to be told apart from 0, which is returned when
        // no gate opens.
        event.GatedScenarios = {{.Scenario = {7}, .RequiredOutcomes = row.Gate}};
        Chapter chapter;
        chapter.PostRewardChoiceCinematics = {{.Cinematic = {8}, .RequiredOutcomes = row.Gate}};
        EXPECT_EQ(CampaignService::GetScenarioIdToLaunch(Id("tale"), false, event), row.IsOpen ? 7 : 0);
        EXPECT_EQ(CampaignService::GetScenarioIdToLaunch(Id("tale"), false, event, &second),
                  row.IsOpenWithSecondAnswer ? 7 : 0);
        EXPECT_EQ(CampaignService::GetPostRewardChoiceCinematicIdToPlay(Id("tale"), false, chapter, second),
                  row.PlaysFilmAfterSecondAnswer ? 8 : 0);
    }
}

TEST(CampaignService, MasteryMayHaveAMatchOfItsOwn) {
    Story story;
    ChapterEvent event;
    event.GatedScenarios = {{.Scenario = {7}}};
    // Without a MasterScenario mastery falls back to the ordinary one, 7. Once it is set, it wins.
    EXPECT_EQ(CampaignService::GetScenarioIdToLaunch(Id("tale"), true, event), 7);
    event.GatedScenarios[0].MasterScenario = {9};
    EXPECT_EQ(CampaignService::GetScenarioIdToLaunch(Id("tale"), true, event), 9);
}

// Through the backend of this machine, with the story that the client ships.
TEST(CampaignService, PlaysTheShippedStory) {
    ClientWithBackend client;
    BackendCalls::MakeTester(client.Backend);
    GameManager::Instance().Config = Make<GameConfiguration>();
    // A reference into the Config made just above, so filling it fills the configuration. It would
    // dangle if Config were replaced later in the test.
    auto& campaigns = GameManager::Instance().Config->Campaigns;
    campaigns = SourceForm::LoadJSONFile<std::vector<Ptr<Campaign>>>(
                    Files::Join(GameConfiguration::RootPath(), "campaigns.json"))
                    .value();
    Ref<VantorServices::Campaign> backend = client.SignOn().Campaign;
    backend->Refresh();
    client.Run(1);
    const Campaign& tale = *campaigns[0];
    const int32_t taleId = tale.ResourceId.Id;
    const Act& first = *tale.Acts[0];
    // Starts from a place that knows only its campaign and asks for the highest one in it. Act and
    // chapter are dereferenced unchecked, so some chapter must have been reached.
    auto reached = [&] {
        const StoryPlace highest = StoryPlace{taleId}.HighestUnlocked();
        return highest.FindAct()->ResourceId.UniqueName + " / " + highest.FindChapter()->ResourceId.UniqueName;
    };
    // Turns the id back into a name so that a failed comparison can be read; an unexpected
    // scenario shows up as its number.
    auto nameOf = [](int32_t scenario) {
        for (const char* name : {"narrow_bridge", "smugglers_quay"}) {
            if (scenario == Id(name))
                return std::string(name);
        }
        return std::to_string(scenario);
    };
    EXPECT_EQ(reached(), first.ResourceId.UniqueName + " / " + first.Chapters[0]->ResourceId.UniqueName);

    // Three steps lead from Chapters[0] to Chapters[3]. Each waits for its reply before the next
    // is asked for.
    for (int chapter = 0; chapter < 3; chapter++) {
        backend->DebugAddNextChapter(taleId, first.ResourceId.Id, false);
        client.Run(1);
    }
    EXPECT_EQ(reached(), first.ResourceId.UniqueName + " / chapter_road");

    const ChapterEvent& bridge = *first.Chapters[3]->ChapterEvents[0];
    const char* scenarios[] = {"narrow_bridge", "smugglers_quay"};
    // The answer to an event in Chapters[1] decides the match in Chapters[3]: 0 leads to the
    // bridge, 1 to the quay. The second round answers the same modal again, so it also shows that
    // a later answer replaces the earlier one. The callback refers to successes, so it has to be
    // called within the round.
    for (int32_t answer = 0; answer < 2; answer++) {
        int successes = 0;
        CampaignService::OnChapterEventModalOptionChosen(
            {taleId, first.ResourceId.Id, first.Chapters[1]->ResourceId.Id}, Id("event_flame"), Intro, answer,
            [&](const auto&) { successes++; }, {});
        client.Run(1);
        EXPECT_EQ(successes, 1);
        EXPECT_EQ(nameOf(CampaignService::GetScenarioIdToLaunch(taleId, false, bridge)), scenarios[answer]);
    }

    // The act passed in is still the first, yet two more steps end in the next act. Leaving the
    // first act behind is also what opens its mastery.
    for (int chapter = 0; chapter < 2; chapter++) {
        backend->DebugAddNextChapter(taleId, first.ResourceId.Id, false);
        client.Run(1);
    }
    EXPECT_EQ(reached(), "act_dark / chapter_quiet");
    EXPECT_TRUE(CampaignService::IsUserAllowedToPlayMasteryAct(taleId, first.ResourceId.Id));
}
