/*
 * Checks how lane types, lane sizes and starting cards chosen by a developer end up in the start
 * info of a match. One test compares the board overrides as short texts made by LanesOf, the other
 * follows where the chosen cards are sorted. Both fill a fresh StartInfo while a TestMatch is
 * alive.
 */
#include "rules/host/MatchConfiguration.h"

#include <gtest/gtest.h>

#include "tests/support/rules/TestMatch.h"

// "Default+Library 4, Stealth 2"
static std::string LanesOf(const GameZoneOverride& board) {
    std::string text;
    for (const LaneOverride& entry : board.LaneOverrides) {
        text += (text.empty() ? "" : ", ") + ToString(entry.Lane->LaneType);
        if (entry.Lane->ExtraLaneType != CardLaneType::None)
            text += "+" + ToString(entry.Lane->ExtraLaneType);
        text += " " + std::to_string(entry.Lane->GetCapacity());
    }
    return text;
}

TEST(MatchConfiguration, DevelopersChooseLanes) {
    // The types are laid over the lanes of the tests' board, Default and Stealth. A third lane is always Default with 4
    // places, and any size but 2, 4 and 6 means 4.
    struct {
        // An unknown type such as "Nowhere" leaves the lane as it is. A type laid over Default
        // replaces it, while "Library" over Stealth becomes the extra type.
        std::vector<std::string> Types;
        // No list at all gives both lanes 4 places, a size of 0 leaves its lane out, and an empty
        // list leaves no lane.
        std::optional<std::vector<int32_t>> Sizes;
        const char* Lanes;
    } cases[] = {
        {{"Library", "Library"}, {}, "Library 4, Stealth+Library 4"},
        {{"Library", "Water"}, std::vector{4, 0}, "Library 4"},
        {{"Library", "Water"}, std::vector<int32_t>(), ""},
        {{"", "Stealth"}, std::vector{2, 5}, "Default 2, Stealth 4"},
        {{"Nowhere", "Default", "Water"}, std::vector{6, 6, 6}, "Default 6, Stealth 6, Default 4"},
    };
    TestMatch match;
    for (auto& [types, sizes, lanes] : cases) {
        MatchConfiguration::StartInfo start;
        MatchConfiguration::AddCustomLanesToStartInfo(types, sizes, {}, {}, start);
        for (const auto& board : start.OptionalCreatureBoardOverride)
            EXPECT_EQ(LanesOf(*board), lanes);
    }
}

TEST(MatchConfiguration, DevelopersChooseStartingCards) {
    TestMatch match;
    DeckCardInfo wolves{match.IdOf("Wolf"), 2}, banner{match.IdOf("Banner"), 1}, spark{match.IdOf("Spark"), 1};
    MatchConfiguration::StartInfo start;
    // The first lane is offered more than it can take: the wolves stay, the banner moves to the
    // support board, and the spark and the unknown id 999 are dropped. The separate list with the
    // spark is for the hand.
    MatchConfiguration::AddCustomLanesToStartInfo({"", ""}, {}, {{wolves, banner, spark, {999, 1}}}, {spark}, start);

    for (const auto& board : start.OptionalCreatureBoardOverride)
        EXPECT_EQ(board->LaneOverrides[0].StartingCards, (std::vector{wolves}));
    ASSERT_EQ(start.OptionalExtraCards.size(), 2);
    EXPECT_EQ(start.OptionalExtraCards[0].ZoneName, GameZoneName::Hand);
    EXPECT_EQ(start.OptionalExtraCards[1].ZoneName, GameZoneName::SupportBoard);
    EXPECT_EQ(start.OptionalExtraCards[1].CardsToAdd, (std::vector{banner}));
}
