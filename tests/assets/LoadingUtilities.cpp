/*
 * Checks how paths of sound loaders are put together from pack, language and name, how a language
 * is read from a bundle's path, and what an empty picture path does. The paths depend on the list
 * of content packs in the global game configuration, which the fixture sets up before each test
 * and removes afterwards.
 */
#include "assets/LoadingUtilities.h"

#include <gtest/gtest.h>

#include "config/GameManager.h"
#include "engine/draw/Sprite.h"
#include "tests/support/engine/TestClient.h"

namespace {

class LoadingUtilitiesTest : public testing::Test {
protected:
    LoadingUtilitiesTest() {
        GameManager::Instance().Config = Make<GameConfiguration>();
        // Two packs share index 3 on purpose. The paths below expect Harvest, so the first entry
        // in the list wins.
        GameManager::Instance().Config->ContentPackData = {{.directory = "ContentPack000", .packIndex = 0},
                                                           {.directory = "Harvest", .packIndex = 3},
                                                           {.directory = "Later", .packIndex = 3}};
    }
    // The game manager outlives the test, and its configuration would otherwise reach the tests
    // that follow.
    ~LoadingUtilitiesTest() override { GameManager::Instance().Config = nullptr; }

    TestClient client;
};

TEST_F(LoadingUtilitiesTest, PathsOfSoundLoaders) {
    using namespace LoadingUtilities;
    // Voices carry the language twice, as a folder and in brackets after the name. Effects have no
    // language, and interface sounds lie in AppBase whatever the pack.
    const std::pair<std::string, const char*> Paths[] = {
        {GetAudioCreatorPath("en_US", "Guard", 0),
         "ContentPack000/Cards/Audio/Prefabs/en_US/Guard Audio Loader [en_US]"},
        {GetVideoAudioCreatorPath("de_DE", "Intro", 3),
         "Harvest/Videos/Audio/Prefabs/de_DE/Intro Audio Loader [de_DE]"},
        {GetDialogueAudioCreatorPath("en_US", "Act1", 0),
         "ContentPack000/Audio/StoryDialogue/Prefabs/en_US/Act1 Audio Loader [en_US]"},
        {GetScenarioEmoteAudioCreatorPath("en_US", "Orla", 0),
         "ContentPack000/Audio/ScenarioEmote/Prefabs/en_US/Orla Audio Loader [en_US]"},
        {GetUserEmoteAudioCreatorPath("en_US", "Orla", 0),
         "ContentPack000/Audio/UserEmote/Prefabs/en_US/Orla Audio Loader [en_US]"},
        {GetDoinkerAudioCreatorPath("en_US", "Hint", 0),
         "ContentPack000/Audio/TutorialVO/Prefabs/en_US/Hint Audio Loader [en_US]"},
        {GetArenaAudioCreatorPath("en_US", "Win", 0),
         "ContentPack000/Audio/ArenaVO/Prefabs/en_US/Win Audio Loader [en_US]"},
        {GetFxSfxAudioCreatorPath("Boom", 3), "Harvest/Audio/FxSfx/Prefabs/Boom"},
        {GetUiSfxPath("Click"), "AppBase/UI/SFX/Prefabs/Click"},
    };
    for (const auto& [path, expected] : Paths)
        EXPECT_EQ(path, expected);

    // An index that is not listed still gives a path, made from the number with three digits: 7
    // becomes ContentPack007. The error below is the single one of the whole test, so the listed
    // indices have logged none.
    EXPECT_EQ(GetFxSfxAudioCreatorPath("Boom", 7), "ContentPack007/Audio/FxSfx/Prefabs/Boom");
    EXPECT_EQ(client.TakeErrors(), std::vector<std::string>{"Unable to find listing for content pack index 7"});
}

TEST_F(LoadingUtilitiesTest, LanguageInAPath) {
    // A language folder below text yields no language; one below audio does, as the last line
    // shows.
    EXPECT_FALSE(LoadingUtilities::ParseLocLanguage("common000/text/en_us.bundle"));
    // Bundles have names in lower case.
    EXPECT_FALSE(LoadingUtilities::ParseLocLanguage("common000/audio/en_US.bundle"));
    EXPECT_EQ(LoadingUtilities::ParseLocLanguage("common000/audio/de_de.bundle"), LocalizedLanguage::de_DE);
}

TEST_F(LoadingUtilitiesTest, ACardWithoutAPictureLoadsNone) {
    // An empty path gives back no load at all, so there is nothing to wait for, and a message is
    // logged.
    EXPECT_FALSE(LoadingUtilities::LoadCardImageAsync<Sprite>(""));
    EXPECT_TRUE(client.HasLogged("Attempting to load card image with empty path string."));
}

}  // namespace
