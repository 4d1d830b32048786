#include "config/loading/SourceForm.h"

#include <gtest/gtest.h>

#include "base/MurmurHash3.h"
#include "tests/support/config/TestSource.h"

TEST(SourceForm, BrokenAndMissingFilesLeaveTheirSectionsAlone) {
    TestSource source;
    source.Write("titles.json", "[{]");
    source.Write("quests.json", R"([{"QuestRank": 3}])");
    source.Write("CardCollection/b.json", R"({"Name": "second", "Cards": [{"ResourceId": {"Id": 7}}]})");
    source.Write("CardCollection/a/deep.json", R"({"Name": "first"})");
    source.Write("Decks/one.json", R"([{"TypeName": "starter"}])");
    source.Write("lane_triggers.json", R"({"Triggers": {"Stealth": {"LaneWeight": 3}}})");

    auto config = Make<GameConfiguration>();
    config->Titles = {Make<TitleData>()};
    config->CardCollection = {Make<CardSet>()};
    config->EnsureFullConfigurationLoad();

    EXPECT_EQ(config->Titles.size(), 1);
    EXPECT_EQ(config->Quests.at(0)->QuestRank, 3);
    ASSERT_EQ(config->CardCollection.size(), 2);
    EXPECT_EQ(config->CardCollection[0]->Name, "first");
    EXPECT_TRUE(config->FindCardById(7));
    EXPECT_EQ(config->DeckInfo.at(0)->TypeNameHash, MurmurHash3::Hash("starter"));
    EXPECT_EQ(config->LaneTriggers.at(static_cast<size_t>(CardLaneType::Stealth))->LaneWeight, 3);
    EXPECT_FALSE(config->initialized);

    // For the broken file and each that is missing, but for no folder.
    ASSERT_EQ(source.Errors.size(), 24);
    EXPECT_EQ(source.Errors[0], "Failed to load file " + source.Folder() + "game_properties.json");
    auto broken = std::ranges::find_if(
        source.Errors, [](const std::string& error) { return error.starts_with("Exception loading file: "); });
    ASSERT_NE(broken, source.Errors.end());
    EXPECT_TRUE(broken->starts_with("Exception loading file: " + source.Folder() + "titles.json. Exception: Line 1"));

    config->EnsureFullConfigurationLoad();
    EXPECT_EQ(source.Errors.size(), 24) << "read only once";
}

TEST(SourceForm, NamesStandForIds) {
    auto reference = SourceForm::LoadJSONString<UniqueResourceReference>(R"({"resourceId": "abc"})");
    EXPECT_EQ(reference.resourceId, -2031728091);
}
