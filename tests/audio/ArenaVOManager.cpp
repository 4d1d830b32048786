/*
 * Checks which announcer line is spoken for an arena event by calling the real manager on entries
 * that the tests write into the game configuration. The sound groups of the fixture bear the same
 * names as the lines, so the name of the newest playing voice tells which line was chosen. The
 * configuration is reached through a global instance, and entries have to be added before the
 * event is raised. The last test goes through a match's ArenaVOState instead of calling the
 * manager's events itself.
 */
#include "audio/ArenaVOManager.h"

#include <gtest/gtest.h>

#include "audio/ArenaVOState.h"
#include "config/GameManager.h"
#include "engine/sound/SoundGroup.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/engine/TestSound.h"

namespace {

using enum ArenaAudioTriggerType;

class ArenaVOTest : public testing::Test {
protected:
    ArenaVOTest() {
        content.Write("sounds/Tone.wav", ToneFile(2));
        content.Write("templates/Lines.yaml", R"(
Lines:
  children:
    Welcome: {components: {SoundGroupLoader: {clip: Tone}}}
    Hello: {components: {SoundGroupLoader: {clip: Tone}}}
    Bronze: {components: {SoundGroupLoader: {clip: Tone}}}
    Gold: {components: {SoundGroupLoader: {clip: Tone}}}
)");
        // The template can only be loaded after both files above are written, and its groups come
        // into being with this copy.
        SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Lines"));
        // A new configuration, so that no entry of an earlier test can match an event.
        GameManager::Instance().Config = Make<GameConfiguration>();
    }

    // The returned pointer refers to the entry that is already in the list, so a test can still
    // set its condition afterwards, such as the rank or the scenario.
    static Ptr<ArenaVOData> Add(ArenaAudioTriggerType trigger, std::vector<ArenaWeightedVOAudio> lines) {
        auto entry = Make<ArenaVOData>();
        entry->TriggerType = trigger;
        entry->WeightedAudio = std::move(lines);
        GameManager::Instance().Config->SoloArenaData->VOData.push_back(entry);
        return entry;
    }
    // The newest voice is the last one. The check for emptiness must come first, as back() of an
    // empty list is undefined.
    static std::string Line() {
        const auto& voices = SoundGroup::PlayingVoices();
        return voices.empty() ? "" : voices.back()->GroupName();
    }

    TestContent content;
    TestClient client;
};

TEST_F(ArenaVOTest, SaysWhatFitsTheEvent) {
    // An entry without lines is passed over.
    Add(RankUpgrade, {});
    Add(RankUpgrade, {{"Bronze", 1}})->RankValue = 1;
    Add(RankUpgrade, {{"Gold", 1}})->RankValue = 5;
    // Rank 5 has to pass over the entry without lines and the one for rank 1 before it reaches
    // Gold.
    ArenaVOManager::OnArenaRankUpgrade(5);
    EXPECT_EQ(Line(), "Gold");
    ArenaVOManager::OnArenaRankUpgrade(0);
    EXPECT_EQ(Line(), "Bronze") << "any rank";
    // Without this, Line() would still report Bronze after the next call.
    ArenaVOManager::StopCurrentAudio();
    ArenaVOManager::OnArenaRankUpgrade(3);
    EXPECT_EQ(Line(), "");

    // The general event carries no rank, so a rank upgrade raised this way must be refused with an
    // error.
    ArenaVOManager::OnEventTriggered(RankUpgrade);
    EXPECT_EQ(Line(), "");
    EXPECT_TRUE(client.HasLogged("triggerType(RankUpgrade) requires RankValue data"));
}

TEST_F(ArenaVOTest, KnowsWhetherHeHasALineForTheIntro) {
    Add(MatchIntroBoss_SoloOnly, {{"Welcome", 1}})->Scenario.resourceId = 7;
    EXPECT_TRUE(ArenaVOManager::AudioDataExistsForBossScenario(7));
    EXPECT_FALSE(ArenaVOManager::AudioDataExistsForBossScenario(8));
    // The same number 7 under another trigger does not count: so far it is listed for a boss only.
    EXPECT_FALSE(ArenaVOManager::AudioDataExistsForSpecialScenario(7));
    EXPECT_FALSE(ArenaVOManager::AudioDataExistsForLaneType(CardLaneType::Jail));
    Add(MatchIntroSpecialScenario_SoloOnly, {{"Welcome", 1}})->Scenario.resourceId = 7;
    Add(MatchIntroSpecialLane_SoloOnly, {{"Welcome", 1}})->LaneType = CardLaneType::Jail;
    EXPECT_TRUE(ArenaVOManager::AudioDataExistsForSpecialScenario(7));
    EXPECT_TRUE(ArenaVOManager::AudioDataExistsForLaneType(CardLaneType::Jail));
}

TEST_F(ArenaVOTest, ChoosesLinesByTheirWeight) {
    Add(PayEntryCost, {{"Welcome", 1}, {"Gold", 0}, {"Hello", 3}});
    std::map<std::string, int> said;
    for (int i = 0; i < 2000; i++) {
        ArenaVOManager::OnEventTriggered(PayEntryCost);
        said[Line()]++;
    }
    EXPECT_EQ(said.size(), 2u);
    // The weights add up to 4, so Welcome is due 2000 * 1 / 4 = 500 times. The standard deviation
    // is about 19, so a tolerance of 150 does not fail by chance.
    EXPECT_NEAR(said["Welcome"], 500, 150);

    Add(DraftPrizePick, {{"Bronze", 0}, {"Gold", 0}});
    ArenaVOManager::OnEventTriggered(DraftPrizePick);
    // If all weights are zero, the first line is taken.
    EXPECT_EQ(Line(), "Bronze");
}

TEST_F(ArenaVOTest, ALineThatBeginsAnewIsNotEndedByItsFirstTime) {
    Add(PayEntryCost, {{"Welcome", 1}});
    ArenaVOManager::OnEventTriggered(PayEntryCost);
    client.Run(1);
    ArenaVOManager::OnEventTriggered(PayEntryCost);
    EXPECT_EQ(SoundGroup::PlayingVoices().size(), 1u);
    // 2.5 seconds after the first start its two seconds would be over, but the second start is
    // only 1.5 seconds old.
    client.Run(1.5);
    EXPECT_TRUE(ArenaVOManager::IsAudioPlaying());
    client.Run(0.6);
    EXPECT_FALSE(ArenaVOManager::IsAudioPlaying());
}

TEST_F(ArenaVOTest, ThreePropheciesOfAMatchAreWorthALine) {
    Add(MatchPlayerEvent_Prophecy1, {{"Welcome", 1}});
    Add(MatchPlayerEvent_Prophecy2, {{"Hello", 1}});
    Add(MatchPlayerEvent_Prophecy3, {{"Gold", 1}});
    ArenaVOState match;
    // Four rounds for three entries: the fourth prophecy must not begin again with the first line.
    for (std::string line : {"Welcome", "Hello", "Gold", ""}) {
        match.OnPlayerProphecyPlayed();
        EXPECT_EQ(Line(), line);
        ArenaVOManager::StopCurrentAudio();
    }
}

}  // namespace
