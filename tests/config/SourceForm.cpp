/*
 * Checks how the configuration is filled from a folder of JSON files, and how failures are
 * reported. TestSource provides the folder and collects the error lines; the files are written
 * first, then the load runs and its result is compared. Single values and single files are also
 * read directly, to pin down the treatment of names as ids and of files that give no value.
 */
#include "config/loading/SourceForm.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "base/MurmurHash3.h"
#include "tests/support/config/TestSource.h"

TEST(SourceForm, BrokenAndMissingFilesLeaveTheirSectionsAlone) {
    TestSource source;
    source.Write("titles.json", "[{]");
    source.Write("quests.json", R"([{"QuestRank": 3}])");
    // The deeper file must come first in the collection although it is written second, so order
    // follows the path and subfolders are included.
    source.Write("CardCollection/b.json", R"({"Name": "second", "Cards": [{"ResourceId": {"Id": 7}}]})");
    source.Write("CardCollection/a/deep.json", R"({"Name": "first"})");
    source.Write("Decks/one.json", R"([{"TypeName": "starter"}])");
    source.Write("lane_triggers.json", R"({"Triggers": {"Stealth": {"LaneWeight": 3}}})");

    auto config = Make<GameConfiguration>();
    // Something is put into both sections beforehand: the broken titles file must leave its entry,
    // while the card sets found on disk replace theirs, giving 2 and not 3.
    config->Titles = {Make<TitleData>()};
    config->CardCollection = {Make<CardSet>()};
    config->EnsureFullConfigurationLoad();

    EXPECT_EQ(config->Titles.size(), 1);
    EXPECT_EQ(config->Quests.at(0)->QuestRank, 3);
    ASSERT_EQ(config->CardCollection.size(), 2);
    EXPECT_EQ(config->CardCollection[0]->Name, "first");
    EXPECT_TRUE(config->FindCardById(7));
    EXPECT_EQ(config->DeckInfo.at(0)->TypeNameHash, MurmurHash3::Hash("starter"));
    // The key "Stealth" in the file becomes the index of that lane type in the list.
    EXPECT_EQ(config->LaneTriggers.at(static_cast<size_t>(CardLaneType::Stealth))->LaneWeight, 3);
    EXPECT_FALSE(config->initialized);

    // For the broken file and each that is missing, but for no folder.
    ASSERT_EQ(source.Errors.size(), 24);
    EXPECT_EQ(source.Errors[0], "Failed to load file " + source.Folder() + "game_properties.json");
    // Searched by its beginning, because its place among the errors for missing files is not fixed
    // here.
    auto broken = std::ranges::find_if(
        source.Errors, [](const std::string& error) { return error.starts_with("Exception loading file: "); });
    ASSERT_NE(broken, source.Errors.end());
    EXPECT_TRUE(broken->starts_with("Exception loading file: " + source.Folder() + "titles.json. Exception: Line 1"));

    config->EnsureFullConfigurationLoad();
    EXPECT_EQ(source.Errors.size(), 24) << "read only once";
}

TEST(SourceForm, NamesStandForIdsButForNoOtherNumbers) {
    auto reference = SourceForm::LoadJSONString<UniqueResourceReference>(R"({"resourceId": "abc"})");
    // The name is turned into the same number that UniqueResourceId::FromName gives for "abc".
    EXPECT_EQ(reference->resourceId, -2031728091);
    EXPECT_THROW(SourceForm::LoadJSONString<Quest>(R"({"QuestRank": "3"})"), Json::Error);
}

TEST(SourceForm, FileWithoutAValueTellsWhyUnlessItIsNull) {
    TestSource source;
    source.Write("null.json", " null\n");
    source.Write("text.json", "nothing");
    // A file that is there and gives no byte, whoever reads it.
    std::filesystem::create_symlink("/proc/self/mem", source.Folder() + "locked.json");
    // An empty second text means that no error may be reported: null is a legitimate way to say
    // that there is no value.
    constexpr std::pair<const char*, const char*> Cases[] = {
        {"null.json", ""},
        {"text.json", "Exception loading file: "},
        {"locked.json", "Exception loading file: "},
        {"missing.json", "Failed to load file "},
    };
    for (const auto& [name, error] : Cases) {
        SCOPED_TRACE(name);
        // Errors pile up in the source, so the count below holds for one case only after clearing.
        source.Errors.clear();
        const std::string path = source.Folder() + name;
        EXPECT_FALSE(SourceForm::LoadJSONFile<std::vector<int32_t>>(path));
        ASSERT_EQ(source.Errors.size(), *error ? 1 : 0);
        if (*error)
            EXPECT_TRUE(source.Errors[0].starts_with(error + path)) << source.Errors[0];
    }
}
