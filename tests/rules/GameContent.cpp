/*
 * Checks the game's content as a whole. The real content must load without findings, match its
 * generated files and survive the way into binary form and back, with each card still found by id
 * and by name. A small made-up content then shows which random selectors are reported.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "config/authoring/AuthoredContent.h"
#include "config/binary/BinaryReader.h"
#include "config/binary/BinaryWriter.h"
#include "tests/support/config/TestSource.h"

// What the content tool would say, and whether the client would find every card.
TEST(GameContent, IsReadyToBeShipped) {
    ASSERT_TRUE(Files::FolderExists(GameConfiguration::RootPath()));
    AuthoredContent source(GameConfiguration::RootPath());
    for (const std::string& finding : source.Findings)
        ADD_FAILURE() << finding;
    for (const AuthoredContent::Change& change : source.FindChanges())
        ADD_FAILURE() << change.Path << " is not up to date; build_content does that";

    // Writing, reading and writing again must give the same bytes, so a field that is written but
    // not read back shows up. EXPECT_TRUE keeps a failure from printing both byte strings.
    std::string bytes = WriteBinaryForm(*source.Content);
    auto loaded = ReadBinaryForm<GameConfiguration>(bytes);
    EXPECT_TRUE(WriteBinaryForm(*loaded) == bytes);
    loaded->IndexCards();
    for (const Ptr<CardSet>& set : source.Content->CardCollection) {
        for (const Ptr<Card>& card : set->Cards) {
            Ptr<Card> found = loaded->FindCardById(card->ResourceId.Id);
            ASSERT_TRUE(found) << card->Name;
            EXPECT_EQ(found->Name, card->Name);
            EXPECT_TRUE(loaded->FindCardByName(card->Name));
        }
    }
}

// A random pick from the board is reported unless it leaves out the dying; picks from the hand or
// in a fixed order are fine.
TEST(GameContent, LetsChancePickOnlyTheLiving) {
    struct {
        std::string Zone, More, Sort;
        bool IsFine;
    } cases[] = {
        {"Board", "", "Random", false},
        {"Board", R"(, {"$type": "CardConditionals.IsDying", "Dying": "IsNot"})", "Random", true},
        {"Hand", "", "Random", true},
        {"Board", "", "ByInstanceId", true},
    };
    for (const auto& [zone, more, sort, isFine] : cases) {
        TestSource source;
        source.Write("card_definitions.json", R"([{"Name": "Action"}])");
        source.Write("CardCollection/Core.json",
                     R"({"Cards": [{"ResourceId": {"UniqueName": "hail"}, "Definition": "Action", "TriggeredEffects": [
                        {"EffectGroup": {"Effects": [{"CardActions": [{"SelectorSort": {"Method": ")" +
                         sort + R"("}, "Selectors": [{"$type": "CardConditionals.Zone", "ZoneTypeMask": {"List": [")" +
                         zone + R"("]}})" + more + "]}]}]}}]}]}");
        const std::vector<std::string> findings = AuthoredContent(source.Folder()).Findings;
        // The message is built only on failure. If the row is fine, that means there is a finding,
        // so front() has something to return.
        EXPECT_EQ(findings.empty(), isFine) << zone << more << sort << (isFine ? findings.front() : "");
    }
}
