/*
 * Lets a test act as a player of the stories, both behind the screen and on it. The constructor,
 * Forget and Complete change the account at the backend and then refresh the client's campaign
 * data, so that both agree. Enter, Skip and PressCoin work on the screen and report false if a
 * step does not succeed. FinishMatch ends a match by a cheat and leaves the way back to ComeBack,
 * which clicks through the screens until the story state returns.
 */
#include "tests/story/StoryGame.h"

#include <gtest/gtest.h>

#include "cinematics/CinematicPlayer.h"
#include "engine/video/VideoPlayer.h"
#include "localserver/collection/Possessions.h"
#include "localserver/progress/StoryProgress.h"
#include "match/session/GameNetworkManager.h"
#include "services/features/progress/CampaignService.h"
#include "story/map/StoryMap3dUI.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/TestTable.h"
#include "ui/settings/SettingsManager.h"

// The refresh comes after all acts were added, so that one request brings the client up to date.
StoryGame::StoryGame(const std::vector<std::string>& acts) : TestGame({.IsTester = true}) {
    for (const std::string& act : acts)
        LocalServer::Possessions(Backend, Ouid).AddItem("act", act);
    RefreshProgress();
}

StoryPlace StoryGame::PlaceOf(const std::string& event, bool isMastery) {
    const MatchCampaignDesc place = CampaignService::GetMatchCampaignDesc(Id(event), isMastery);
    return {place.CampaignId, place.ActId, place.ChapterId, isMastery};
}

// The name must belong to an event of the config, because the event is looked up in its chapter
// and used at once.
bool StoryGame::IsComplete(const std::string& event, bool isMastery) {
    const StoryPlace place = PlaceOf(event, isMastery);
    return place.IsComplete(*FindById(place.FindChapter()->ChapterEvents, Id(event)));
}

// The leading colons reach the global Answer type, which the method of the same name would hide in
// here. Waiting to the end also keeps the local answer alive until it is given.
void StoryGame::RefreshProgress() {
    ::Answer<> refreshed;
    Services().Campaign->Refresh(refreshed);
    EXPECT_TRUE(Until([&] { return refreshed.IsGiven(); }));
}

void StoryGame::Forget() {
    Backend.ChangeAccount(Ouid).story = {};
    RefreshProgress();
}

void StoryGame::Complete(std::initializer_list<std::string> events) {
    constexpr bool IsMastery = false, IsSeen = true;
    constexpr int32_t NoFilm = 0;
    LocalServer::StoryProgress progress(Backend, Ouid, IsMastery);
    for (const std::string& event : events) {
        progress.CompleteEvent(Id(event));
        // The intro is recorded for the chapter, not for the event, so two events of one chapter
        // mark the same film again.
        progress.See(PlaceOf(event).ChapterId, DialogueModalType::Intro, NoFilm, IsSeen);
    }
    RefreshProgress();
}

int64_t StoryGame::Gold() {
    return LocalServer::Possessions(Backend, Ouid).Amount(LocalServer::Currency::gold);
}

int64_t StoryGame::Copies(const std::string& card) {
    return LocalServer::Possessions(Backend, Ouid).CopiesOf(Id(card)).Regular;
}

size_t StoryGame::PendingRewards() const {
    return Backend.AccountOf(Ouid).rewards.size();
}

// The value of the story is used as the index of its panel, so the enum must keep the order of the
// panels.
bool StoryGame::Enter(Story story) {
    return Press("_soloBtn") && Press("_modeSelectContainer/Story") && See("_storyPanelsContainer") &&
           Press(Find("_storyPanelsContainer")->Child(static_cast<int>(story))) &&
           Until([] { return CurrentState() == "StoryState"; });
}

// A player that already has the film's id does not count until its video runs. Skip relies on this
// before it presses anything.
bool StoryGame::Plays(const std::string& film) {
    return Until([&] {
        return std::ranges::any_of(SceneObject::FindAll<CinematicPlayer>(), [&](const Ref<CinematicPlayer>& player) {
            return player->GetCinematicId().UniqueName == film &&
                   player->Object().GetComponentInChildren<VideoPlayer>()->IsPlaying();
        });
    });
}

bool StoryGame::Skip(const std::string& film) {
    return Plays(film) && Press("_videoContainerButton") && Press("_skipButton");
}

bool StoryGame::PressCoin(const std::string& event) {
    // Looked up again at each use, so that no reference to the map is held while the game runs on.
    auto map = [] { return Find("StoryMap3dUI")->GetComponent<StoryMap3dUI>(); };
    if (!See("StoryMap3dUI") || !Until([&] {
            return map()->GetSelectableEventCoin(Id(event)) && !map()->IsAnimating() && !Journey::HasDialog();
        }))
        return false;
    PressAt(map()->GetSelectableEventCoin(Id(event)));
    return true;
}

bool StoryGame::Answer(const std::string& option) {
    return Press("Choices/" + option + "/Button");
}

bool StoryGame::FinishMatch(bool wins) {
    // Either the play window opens or the game is already on its way to the board. The result is
    // not needed: if neither happens, Reach fails below.
    Until([] { return Find("PlayWins/_playBtn") || CurrentState() != "StoryState"; });
    if ((Find("PlayWins/_playBtn") && !Press("PlayWins/_playBtn")) || !Reach("QRGameBoard") || !See("_endTurn"))
        return false;
    CcgCheat::CheatRequest cheat;
    cheat.set_type(wins ? CcgCheat::FORCE_WIN : CcgCheat::FORCE_LOSE);
    // The cheat names the local player in both cases, and its type alone decides between win and
    // loss.
    cheat.set_player_unique_id(GameNetworkManager::Instance()->GetLocalPlayerNetId().Id);
    GameNetworkManager::Instance()->SendCheat(cheat);
    return ComeBack();
}

// From the board to the story, through the result, quests and rewards.
bool StoryGame::ComeBack() {
    constexpr double Step = 0.5;
    // Each round deals with at most one screen and then lets the game run for half a second. Only
    // these steps count towards the limit, not the time spent in TakeRewards.
    for (double waited = 0; waited < 4 * Patience; waited += Step) {
        if (CurrentState() == "StoryState")
            return true;
        if (CurrentState() == "RewardsState") {
            Journey::TakeRewards(*this);
            // Rewards that are still open after being taken would not go away in another round, so
            // this ends in the failure below.
            if (CurrentState() == "RewardsState")
                break;
        } else if (Find("_clickAnywhereLbl"))
            PressAt(Find("_clickAnywhereBtn"));
        else if (Ref<SceneObject> confirm = Find("_buttonConfirm"))
            PressAt(confirm);
        else if (Find("QuestWin"))
            PressAt(Find("QuestWin/_hint"));
        Run(Step);
    }
    TakePicture("Stuck");
    ADD_FAILURE() << "Stuck in " << CurrentState();
    return false;
}

std::string StoryGame::LastScenario() {
    return SettingsManager::Instance()->LastRetryMatchRequestData->Request.campaignData.scenarioName;
}
