/*
 * Writes small content folders and checks what `AuthoredContent` finds wrong in them and which
 * changes it proposes. Each test builds its files in a `TestSource` and hands over the folder.
 * Findings are compared as text, including file and line, so the line breaks inside the JSON
 * literals count. The last test writes the proposed texts back and expects a second pass to
 * propose nothing.
 */
#include "config/authoring/AuthoredContent.h"

#include <gtest/gtest.h>

#include "base/MurmurHash3.h"
#include "tests/support/config/TestSource.h"

namespace {

// The line breaks matter: "wolf" stands on the third line, and a finding below names that line.
constexpr std::string_view TwoCards = R"({"Name": "Core", "Cards": [
    {"ResourceId": {"UniqueName": "fox"}, "Definition": "Creature"},
    {"ResourceId": {"UniqueName": "wolf"}, "Definition": "Creature"}]})";

// Finds the one mistake in a card set that stands beside a good one.
std::vector<std::string> FindingsIn(std::string_view cards) {
    TestSource source;
    source.Write("card_definitions.json", R"([{"Name": "Creature"}])");
    source.Write("CardCollection/Core.json", TwoCards);
    source.Write("CardCollection/More.json", R"({"Cards": [)" + std::string(cards) + "]}");
    return AuthoredContent(source.Folder()).Findings;
}

}  // namespace

TEST(AuthoredContent, TellsAuthorsWhatIsWrongAndWhere) {
    // `Card` is a piece of JSON put into an otherwise good card, and `Finding` is the end of the
    // message it must cause.
    struct {
        std::string_view Card;
        std::string_view Finding;
    } cases[] = {
        {R"("Rarty": "Epic")", R"(Card has no field "Rarty"; did you mean "Rarity"?)"},
        {R"("Rarity": "Epik")", R"(CardRarity has no member "Epik"; did you mean "Epic"?)"},
        {R"("EntityAttributes": [{"$type": "IntAtribute"}])",
         R"(Attribute has no class "IntAtribute"; did you mean "IntAttribute"?)"},
        {R"("EntityAttributes": [{"Value": 1}])", R"(this must begin with "$type" and name a class of Attribute)"},
        {R"("CardReferences": [{"resourceId": "fix"}])", R"(there is no Card named "fix"; did you mean "fox"?)"},
        {R"("MobilizeRecruitId": {"CardIdReference": 12})", "there is no Card with the id 12"},
        {R"("Unique": true, "Unique": false)", R"(the field "Unique" stands here twice)"},
        {R"("MaxCopies": "3")", "expected a number"},
        {R"("MaxCopies": 1.5)", "expected a whole number, at or after the field MaxCopies"},
        {R"("Auras": [{"EnchantmentsToApply": [{"StackCount": {"ValueMethod": "CountOfSelector"}}]}])",
         R"(StackCount begins at 1 and counts on; say which "ConstantValue" it begins at)"},
        {R"("Subtypes": [null])", "an entry of a list must not be null"},
    };
    for (auto& [card, finding] : cases) {
        auto findings = FindingsIn(R"({"ResourceId": {"UniqueName": "bear"}, "Definition": "Creature",)"
                                   "\n" +
                                   std::string(card) + "}");
        // Exactly one finding, so a mistake must not cause others in its wake. A failure here ends
        // the test, as `findings[0]` might not exist.
        ASSERT_EQ(findings.size(), 1) << card;
        EXPECT_NE(findings[0].find("/CardCollection/More.json: Line 2, column "), std::string::npos) << findings[0];
        EXPECT_TRUE(findings[0].ends_with(": " + std::string(finding))) << findings[0];
    }
}

TEST(AuthoredContent, NamesMustBeGivenOnceAndBeThere) {
    auto twice = FindingsIn(R"({"ResourceId": {"UniqueName": "wolf"}, "Definition": "Creature"})");
    ASSERT_EQ(twice.size(), 1);
    // The card in More.json is the one complained about, and the message ends with the place of
    // the first "wolf" in Core.json.
    EXPECT_NE(twice[0].find(R"(the id of Card "wolf" is taken by "wolf" in )"), std::string::npos);
    EXPECT_TRUE(twice[0].ends_with("/CardCollection/Core.json, line 3"));

    // Two faulty cards in one list: the missing id of the first must not hide the missing
    // definition of the second.
    auto missing = FindingsIn(R"({"Definition": "Creature"}, {"ResourceId": {"UniqueName": "bear"}})");
    ASSERT_EQ(missing.size(), 2);
    EXPECT_TRUE(missing[0].ends_with("Card needs a ResourceId with a UniqueName")) << missing[0];
    EXPECT_TRUE(missing[1].ends_with("Card needs a Definition")) << missing[1];
}

TEST(AuthoredContent, AScenarioHasNoMoreLanesThanTheBoard) {
    auto findingsFor = [](const std::string& lanes) {
        TestSource source;
        source.Write("scenarios.json", R"([{"ResourceId": {"UniqueName": "crowd"}, "GameZoneOverrides": [
            {"ZoneList": [{"ZoneToOverride": "CreatureBoard", "LaneOverrides": [)" +
                                           lanes + "]}]}]}]");
        return AuthoredContent(source.Folder()).Findings.size();
    };
    // Two lanes pass and a third causes a single finding. The scenario file alone is enough for
    // this check.
    EXPECT_EQ(findingsFor("{}, {}"), 0);
    EXPECT_EQ(findingsFor("{}, {}, {}"), 1);
}

TEST(AuthoredContent, BringsTheFilesUpToDateAndLeavesTheRestAsWritten) {
    TestSource source;
    source.Write("card_definitions.json", R"([{"Name": "Creature"}])");
    source.Write("CardCollection/Core.json", TwoCards);
    source.Write("card_fx_definitions.json", R"([{"Name": "flames"}])");
    // The first action has neither a hash nor an effect, the second a wrong hash. The two spaces
    // after `3,` are there on purpose: they must survive the change.
    source.Write("game_properties.json", R"({"GameStartActions": [{}, {"HashId": 3,  "CardFxDefinition": "flames"}]})");
    source.Write("campaigns.json", R"([{
  "ResourceId": {"UniqueName": "story"}, "Production": true, "IsLinear": true,
  "Acts": [{
    "ResourceId": {"UniqueName": "act"},
    "Chapters": [{
      "ResourceId": {"UniqueName": "chapter"},
      "ChapterEvents": [{"ResourceId": {"UniqueName": "event"}}]
    }]
  }]
}])");
    // Ids are expected as the decimal hash of the unique name.
    auto hash = [](std::string_view name) { return std::to_string(MurmurHash3::Hash(name)); };

    // `FindChanges` gives paths with the new texts, and the loop below writes them. The folder is
    // cut off the front of each path, because `Write` takes names within the folder.
    auto changes = AuthoredContent(source.Folder()).FindChanges();
    EXPECT_EQ(changes.size(), 4);
    for (auto& [path, text] : changes)
        source.Write(path.substr(source.Folder().size()), text);
    // The action without an effect gains a hash of -1, while the wrong 3 gives way to the hash of
    // "flames". The spacing stays.
    EXPECT_EQ(source.Read("game_properties.json"), R"({"GameStartActions": [{"HashId": -1}, {"HashId": )" +
                                                       hash("flames") + R"(,  "CardFxDefinition": "flames"}]})");
    // Each id goes right behind its name. `Production` is passed down from the campaign to act,
    // chapter and event, and the chapter gains a list with the id of its event. What was there
    // keeps its layout.
    EXPECT_EQ(source.Read("campaigns.json"), R"([{
  "ResourceId": {"UniqueName": "story", "Id": )" +
                                                 hash("story") + R"(}, "Production": true, "IsLinear": true,
  "Acts": [{
    "ResourceId": {"UniqueName": "act", "Id": )" +
                                                 hash("act") + R"(},
    "Chapters": [{
      "ResourceId": {"UniqueName": "chapter", "Id": )" +
                                                 hash("chapter") + R"(},
      "ChapterEvents": [{"ResourceId": {"UniqueName": "event", "Id": )" +
                                                 hash("event") + R"(}, "Production": true}],
      "Production": true,
      "ChapterEventsToComplete": [{"resourceId":)" +
                                                 hash("event") + R"(}]
    }],
    "Production": true
  }]
}])");
    // The result must be stable: a pass over the files just written finds nothing left to change.
    EXPECT_TRUE(AuthoredContent(source.Folder()).FindChanges().empty());
}
