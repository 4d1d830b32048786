/*
 * Runs card actions that mostly add to the history which a match reports, and compares that
 * history with what is expected. Tests put cards into a TestMatch, run an action by name with a
 * source, targets and optional fields, then read the outcome as short text from History() or as
 * protocol items from NewItems(). Both hand over what was added since the last read, so a second
 * run is compared on its own once the first has been read.
 */
#include "rules/effects/cards/PresentationActions.h"

#include <gtest/gtest.h>

#include "match/protocol/PlayerService.pb.h"
#include "tests/support/rules/TestMatch.h"

using enum GameZoneName;

namespace {

TEST(PresentationActions, SayWhatTheyShow) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    ServerCard& wolf = match.Put("Wolf");
    const std::pair<const char*, const char*> rows[] = {
        {"TriggerIconFx", "MECHANICS_ICON_SUCCESS"},
        {"PlaySuccessVO", "SUCCESS_VO"},
        {"PlayFailureVO", "FAILURE_VO"},
        {"PlayCustomFx", "PLAY_CUSTOM_FX:Wolf"},
        {"ProcessDiscards", ""},
        // Nobody granted the effect.
        {"SetLogMessageSourceCard", ""},
    };
    // All rows share one match, so each must read its history before the next row runs. An action
    // that reports nothing has to read as an empty string.
    for (const auto& [action, history] : rows) {
        match.Run(&bear, {&wolf}, action);
        EXPECT_EQ(match.History(), history);
    }
    match.Run(&bear, {&wolf}, "TriggerIconFx", "'Type': 'Rally'");
    const CcgRpc::HistoryQueue history = match.NewItems();
    EXPECT_EQ(history.queue(0).actor_card_net_uid(), bear.NetUid.Id);
    EXPECT_EQ(history.queue(0).mechanic_type(), static_cast<int32_t>(UIGameMechanicTypes::Rally));
}

TEST(PlayCustomFx, IntroducesItsSourceToThoseWhoMaySeeIt) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& secret = match.Put("Spark", Hand);
    // Spark, found by the selector in the hand, takes Bear's place as the acting card. Its refresh
    // must come ahead of the effect, or the effect would name a card not yet shown.
    match.Run(&match.Put("Bear"), {&wolf}, "PlayCustomFx",
              "'IgnoreWhenOnlyEvent': true, 'SanitizeRule': 'ShowHiddenInfoToOpponent', 'UseSelectorAsSource': true, "
              "'Selector': [{'$type': 'CardConditionals.Subtype', 'SubtypeName': 'Spell'}]");
    const CcgRpc::HistoryQueue history = match.NewItems();
    // ASSERT leaves the test here on a wrong count, before the items below are read by index.
    ASSERT_EQ(history.queue_size(), 2);
    EXPECT_EQ(history.queue(0).type(), CcgRpc::ACTION_FULL_CARD_REFRESH);
    EXPECT_EQ(history.queue(0).affected_cards_array(0).card_net_uid(), secret.NetUid.Id);
    EXPECT_EQ(history.queue(1).type(), CcgRpc::ACTION_POSSIBLE_CUSTOM_FX);
    EXPECT_EQ(history.queue(1).actor_card_net_uid(), secret.NetUid.Id);
    EXPECT_TRUE(history.queue(1).affected_cards_array(0).is_full_state());
    for (const CcgRpc::HistoryItem& item : history.queue())
        EXPECT_EQ(item.sanitize_rule(), CcgRpc::SHOW_HIDDEN_INFO_TO_OPPONENT);
}

TEST(SetLogMessageSourceCard, NamesWhoGrantedTheEffect) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    ServerCard& wolf = match.Put("Wolf");
    // This one object is both nested in Wolf's enchantment and executed below. That lets the
    // action be traced back through effect, group and enchantment to Bear, who gave it.
    auto action = Make<CardActions::SetLogMessageSourceCard>();
    auto effect = Make<Effect>();
    effect->CardActions.push_back({.Action = action});
    auto granted = Make<TriggeredEffect>();
    granted->EffectGroup.Effects = {effect};
    auto gift = Make<Enchantment>();
    gift->GrantedEffects = {granted};
    wolf.Enchantments.push_back(Make<EnchantmentInstance>(gift, 1, &bear, &wolf));

    // Run takes an action by name and could not be handed this object, so the arguments are filled
    // by hand.
    CardActionArguments arguments;
    arguments.TriggerGameState = match.State();
    arguments.CardArguments.SelfCard = &wolf;
    action->Execute(arguments);
    const CcgRpc::HistoryQueue history = match.NewItems();
    ASSERT_EQ(history.queue_size(), 1);
    EXPECT_EQ(history.queue(0).type(), CcgRpc::ACTION_SET_LOG_SOURCE_CARD);
    EXPECT_EQ(history.queue(0).actor_card_net_uid(), bear.NetUid.Id);
}

TEST(SetPremiumState, ChangesWhatDiffers) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    ServerCard& wolf = match.Put("Wolf");
    wolf.Premium = true;
    // Wolf is premium already, so the history names Bear alone. The second run finds nothing to
    // change and adds no item.
    match.Run(&bear, {&bear, &wolf}, "SetPremiumState");
    EXPECT_TRUE(bear.Premium);
    EXPECT_EQ(match.History(), "CHANGE_PREMIUM:Bear");
    match.Run(&bear, {&bear, &wolf}, "SetPremiumState");
    EXPECT_EQ(match.History(), "");
}

TEST(SetRevealedState, RevealsBothHalvesOfADoubleCard) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf", Hand);
    ServerCard& bear = match.Put("Bear", Hand);
    wolf.CreateLink(&bear, LinkType::SharedDoubleCard);
    match.Run(nullptr, {&wolf}, "SetRevealedState");
    EXPECT_TRUE(wolf.IsRevealed && bear.IsRevealed);
    EXPECT_EQ(match.History(), "REVEAL_HIDDEN:Wolf,Bear");
    // Hiding does not follow the link: Bear stays revealed. The first round names Wolf; the second
    // has nothing left to hide, yet still adds an item, without cards.
    for (const char* expected : {"REVEAL_HIDDEN:Wolf", "REVEAL_HIDDEN"}) {
        match.Run(nullptr, {&wolf}, "SetRevealedState", "'Reveal': false");
        EXPECT_EQ(match.History(), expected);
    }
    EXPECT_TRUE(bear.IsRevealed);
}

}  // namespace
