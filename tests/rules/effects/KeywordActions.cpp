/*
 * Covers the actions that give, copy, steal and remove keywords and permanent changes. Each test
 * runs an action by name on cards in a TestMatch, then compares the keywords as text, together
 * with the history that players are shown. The tables hold one case per row and build a new match
 * for each, since keywords stay on a card and would add up between cases.
 */
#include <gtest/gtest.h>

#include "base/Text.h"
#include "match/protocol/PlayerService.pb.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

namespace {

// "Taunt, Rally 2"
std::string Keywords(const ServerCard& card) {
    std::vector<std::string> keywords;
    for (AttributeType keyword : EnchantmentUtilities::GetKeywordsOnCard(card)) {
        // The number appears only above 1, so "Rally" stands for Rally 1. The order comes from
        // GetKeywordsOnCard and not from the card's text: a card defined with "Taunt, Ward" reads
        // "Ward, Taunt".
        int32_t value = card.QueryAttribute(keyword).Value;
        keywords.push_back(ToString(keyword) + (value > 1 ? " " + std::to_string(value) : ""));
    }
    return Text::Join(keywords, ", ");
}

TEST(GiveKeyword, GivesTheKeywordOrAnyOther) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& sentry = match.Put("Sentry");
    match.Run(&wolf, {&wolf, &sentry}, "GiveKeyword", "'KeywordAttrib': 'Drain'");
    EXPECT_EQ(Keywords(wolf), "Drain");
    EXPECT_EQ(Keywords(sentry), "Taunt, Drain");
    match.Run(&wolf, {&wolf}, "GiveKeyword", "'KeywordAttrib': 'Indestructible'");
    EXPECT_EQ(Keywords(wolf), "Drain");
    // Covers both runs above, as the history was not read in between. Only the Drain run left an
    // entry.
    EXPECT_EQ(match.History(), "GAIN_KEYWORDS:Wolf,Sentry") << "nothing is told of what is no keyword";

    // Drain and seven more make all eight, which works out only if each random pick is one that
    // the Wolf still lacks.
    for (int i = 0; i < 7; i++)
        match.Run(&wolf, {&wolf}, "GiveKeyword", "'RandomKeyword': true");
    const char* all = "Ward, Taunt, Breakthrough, Regenerate, Charge, Deathtouch, Drain, Rally";
    EXPECT_EQ(Keywords(wolf), all);
    match.History();
    // With none left to give, the keywords and their values stay as they are, yet the history
    // still tells of a gain.
    match.Run(&wolf, {&wolf}, "GiveKeyword", "'RandomKeyword': true");
    EXPECT_EQ(Keywords(wolf), all);
    EXPECT_EQ(match.History(), "GAIN_KEYWORDS:Wolf");
}

TEST(GiveRandomKeywords, GivesSoManyDifferentOnes) {
    const struct {
        const char* Fields;
        size_t Keywords;
        size_t Hangers;
        int32_t QuestProgress;
    } rows[] = {
        // Without a text there is no hanger, and quests count only what a hanger tells of.
        {"'NumKeywords': {'ConstantValue': 3}", 3, 0, 0},
        {"'NumKeywords': {'ConstantValue': 3}, 'DisplayTitle': {'RawKey': 'title'}", 3, 0, 0},
        {"'NumKeywords': {'ConstantValue': 3}, 'DisplayTitle': {'RawKey': 'title'}, 'DisplayText': {'RawKey': 'text'}",
         3, 1, 3},
        {"'DisplayTitle': {'RawKey': 'title'}, 'DisplayText': {'RawKey': 'text'}", 0, 0, 0},
    };
    for (const auto& [fields, keywords, hangers, questProgress] : rows) {
        TestMatch match;
        match.BeginQuest(QuestGoalType::RandomKeywordCount);
        ServerCard& wolf = match.Put("Wolf");
        // The acting card is a Bear, so the counts on the Wolf come from being a target. The last
        // row has both texts but no NumKeywords: nothing is given, and no hanger appears either.
        match.Run(&match.Put("Bear"), {&wolf}, "GiveRandomKeywords", fields);
        EXPECT_EQ(EnchantmentUtilities::GetKeywordsOnCard(wolf).size(), keywords) << fields;
        EXPECT_EQ(wolf.Hangers.size(), hangers) << fields;
        EXPECT_EQ(match.QuestProgress(), questProgress) << fields;
    }
}

TEST(GiveRandomKeywords, HidesNothingThatIsKnown) {
    for (bool isRevealed : {false, true}) {
        TestMatch match;
        ServerCard& wolf = match.Put("Wolf", GameZoneName::Hand);
        wolf.IsRevealed = isRevealed;
        match.Run(&match.Put("Bear"), {&wolf}, "GiveRandomKeywords",
                  "'NumKeywords': {'ConstantValue': 1}, 'SanitizeRule': 'RemoveOpponent'");
        // A hidden card in hand keeps the rule that was asked for. Once the card is revealed there
        // is nothing to hide, and the rule falls back to the default.
        EXPECT_EQ(match.NewItems().queue(0).sanitize_rule(), isRevealed ? CcgRpc::DEFAULT : CcgRpc::REMOVE_OPPONENT);
    }
}

TEST(CopyKeywords, FromTheFirstThatHasThem) {
    const struct {
        // Target, First and Second are the keywords expected afterwards on the Wolf and on the two
        // cards copied from. Values add up over the sources: Rally 1 and Rally 2 give Rally 3.
        // Only sources that have the keyword are named in the history, so stealing Ward names
        // Second alone. Attack is no keyword, and asking for it leaves no entry at all.
        const char* Action;
        const char* Fields;
        const char* Target;
        const char* First;
        const char* Second;
        const char* History;
    } rows[] = {
        {"CopyKeyword", "", "Taunt", "Taunt, Rally", "Ward, Taunt, Rally 2",
         "COPY_KEYWORDS:First,Second GAIN_KEYWORDS:Wolf"},
        {"CopyKeyword", "'KeywordAttrib': 'Rally'", "Rally 3", "Taunt, Rally", "Ward, Taunt, Rally 2",
         "COPY_KEYWORDS:First,Second GAIN_KEYWORDS:Wolf"},
        {"CopyKeyword", "'KeywordAttrib': 'Ward', 'RemoveOnCopy': true", "Ward", "Taunt, Rally", "Taunt, Rally 2",
         "STEAL_KEYWORDS:Second GAIN_KEYWORDS:Wolf"},
        // To find nothing is shown like a comparison of health that fails.
        {"CopyKeyword", "'KeywordAttrib': 'Drain'", "", "Taunt, Rally", "Ward, Taunt, Rally 2",
         "CONDITION_MORE_HEALTH_THAN_OPPONENT_FAILURE"},
        {"CopyKeyword", "'KeywordAttrib': 'Attack'", "", "Taunt, Rally", "Ward, Taunt, Rally 2", ""},
        {"CopyAllKeywords", "", "Ward, Taunt, Rally 3", "Taunt, Rally", "Ward, Taunt, Rally 2",
         "COPY_KEYWORDS:First,Second GAIN_KEYWORDS_SIMULTANEOUS:Wolf"},
        {"CopyAllKeywords", "'RemoveOnCopy': true", "Ward, Taunt, Rally 3", "", "",
         "STEAL_KEYWORDS:First,Second GAIN_KEYWORDS_SIMULTANEOUS:Wolf"},
        {"CopyAllKeywords",
         "'CopyFromSorting': {'Method': 'ByAttribute', 'SortAttribute': 'Rally', 'Order': 'HighestFirst', "
         "'NumToReturn': {'ConstantValue': 1}}",
         "Ward, Taunt, Rally 2", "Taunt, Rally", "Ward, Taunt, Rally 2",
         "COPY_KEYWORDS:Second GAIN_KEYWORDS_SIMULTANEOUS:Wolf"},
    };
    for (const auto& [action, fields, target, first, second, history] : rows) {
        TestMatch match;
        match.Define({"First", "Creature", 1, 1, 1, "Taunt, Rally 1"});
        match.Define({"Second", "Creature", 1, 1, 1, "Taunt, Ward, Rally 2"});
        // The Wolf waits in the hand because the selector below takes cards on the board, which
        // keeps it from being a source for itself.
        ServerCard& wolf = match.Put("Wolf", GameZoneName::Hand);
        ServerCard& from = match.Put("First", match.Opponent);
        ServerCard& next = match.Put("Second", match.Opponent);
        match.Run(&wolf, {&wolf}, action,
                  std::string(fields) + (fields[0] ? ", " : "") +
                      "'CopyFromSelectors': [{'$type': 'CardConditionals.Zone', 'ZoneTypeMask': {'List': ['Board']}}]");
        const std::string row = std::string(action) + " " + fields;
        EXPECT_EQ(Keywords(wolf), target) << row;
        EXPECT_EQ(Keywords(from), first) << row;
        EXPECT_EQ(Keywords(next), second) << row;
        EXPECT_EQ(match.History(), history) << row;
    }
}

TEST(RemovePermanentEnchantments, GivesBackThePrintedNumbers) {
    TestMatch match;
    EventListener listener(match, {EffectTriggerType::WhenCardAttributesHaveChanged});
    ServerCard& wolf = match.Put("Wolf");
    match.Run(&wolf, {&wolf}, "BuffAttributeToValue",
              "'AttributeName': 'Attack', 'Value': {'ConstantValue': 2}, 'Permanent': true");
    // The permanent buff adds to the value: 3+2 = 5. Removing it must lead back to 3 and not to
    // some stored total.
    EXPECT_EQ(match.Board(), "Wolf 5/2 | -");
    match.Run(&wolf, {&wolf}, "RemovePermanentEnchantments");
    EXPECT_EQ(match.Board(), "Wolf 3/2 | -");
    EXPECT_EQ(match.History(), "BUFF:Wolf FULL_CARD_REFRESH:Wolf");
    // Neither the buff nor its removal raises this event here; players learn of the removal
    // through a full refresh of the card.
    EXPECT_EQ(listener.Heard(), "");
}

}  // namespace
