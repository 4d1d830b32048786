/*
 * Runs the actions that queue triggers, run them directly, link cards and hang texts on them, then
 * checks what they leave behind. The actions are called by name on a fresh TestMatch, with their
 * fields as single-quoted JSON, and the results are read from the queues, from the LinkedCards and
 * Hangers of the cards, or from the history. Reading the history also empties it, so the link
 * tests read it once after their preparations to see just what the next action tells.
 */
#include <gtest/gtest.h>

#include "match/protocol/PlayerService.pb.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum EffectTriggerType;

namespace {

TEST(AddTrigger, WaitsInItsQueue) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& bear = match.Put("Bear");
    // One entry is queued for each target, so the second entry belongs to the Bear. The target
    // becomes owner and inciter of the trigger, not the Wolf that runs the action.
    match.Run(&wolf, {&wolf, &bear}, "AddTriggerToActiveQueue", "'TriggeredEffect': {'TriggerType': 'Slay'}");
    match.Run(&wolf, {&bear}, "AddTriggerToPendingQueue", "'TriggeredEffect': {'TriggerType': 'Pilfer'}");
    // Stops the test here if entries are missing, before they are reached by index.
    ASSERT_EQ(match.Queues.Active.size(), 2);
    EXPECT_EQ(match.Queues.Active[1].EffectOwner, &bear);
    EXPECT_EQ(match.Queues.Active[1].TriggerEvent.Inciter, &bear);
    EXPECT_EQ(match.Queues.Active[1].TriggerEvent.Type, Slay);
    EXPECT_EQ(match.Queues.Active[1].QueueAddCounter, 1);
    ASSERT_EQ(match.Queues.Pending.size(), 1);
    EXPECT_EQ(match.Queues.Pending[0].TriggerEvent.Type, Pilfer);
    // The pending queue counts for itself: its first entry has 0 although the active queue already
    // holds two.
    EXPECT_EQ(match.Queues.Pending[0].QueueAddCounter, 0);
}

TEST(RunDirectTrigger, RunsTheTargetsEffects) {
    TestMatch match;
    // Without trigger types of its own, the listener hears just what is attached to the Bear's
    // definition on the next line.
    EventListener listener(match, {});
    listener.ListenAt(*match.Configuration->FindCardByName("Bear"), LastGaspTrigger);
    ServerCard& bear = match.Put("Bear");
    ServerCard& wolf = match.Put("Wolf");
    CardActionArguments arguments = match.Arguments(&wolf, {&bear, &wolf});
    arguments.CardArguments.EventTargetCard = &wolf;
    arguments.TriggerArguments.TriggerValue = 4;
    // Both cards are targets, but only the Bear has an effect for this trigger, so one line is
    // heard. The 4 comes from the prepared arguments.
    match.Run(arguments, "RunDirectTrigger");
    EXPECT_EQ(listener.Heard(), "LastGaspTrigger:Bear,Wolf=4");
    match.Run(arguments, "RunDirectTriggerOfTarget");
    EXPECT_EQ(listener.Heard(), "LastGaspTrigger:Wolf,Wolf=4") << "as if they were the Wolf's";
    // Both cards still stand: the effects of LastGaspTrigger ran without a death.
    EXPECT_EQ(match.Board(), "Bear 4/5, Wolf 3/2 | -");
}

TEST(CreateLink, LinksTheSourceToEachTarget) {
    const struct {
        const char* Behavior;
        CcgRpc::SanitizeRule Rule;
    } rows[] = {
        {"", CcgRpc::DEFAULT},
        {"'HiddenFromOpponent': true", CcgRpc::REMOVE_OPPONENT},
        {"'HiddenFromOwner': true", CcgRpc::REMOVE_FRIENDLY},
    };
    for (const auto& [behavior, rule] : rows) {
        TestMatch match;
        ServerCard& wolf = match.Put("Wolf");
        ServerCard& bear = match.Put("Bear");
        ServerCard& troll = match.Put("Troll", match.Opponent);
        // The link is checked from both ends, once at the Wolf as source and once at the Troll as
        // target. Two targets still make a single history item, with two affected cards.
        match.Run(&wolf, {&bear, &troll}, "CreateLink",
                  std::string("'LinkType': 'Link3', 'Behavior': {") + behavior + "}");
        EXPECT_TRUE(wolf.IsLinkedTo(&bear, LinkType::Link3, LinkedCard::LinkRole::Source));
        EXPECT_TRUE(troll.IsLinkedTo(&wolf, LinkType::Link3, LinkedCard::LinkRole::Target));
        const CcgRpc::HistoryItem item = match.NewItems().queue(0);
        EXPECT_EQ(item.type(), CcgRpc::ACTION_LINK);
        EXPECT_EQ(item.actor_card_net_uid(), wolf.NetUid.Id);
        EXPECT_EQ(item.affected_cards_array_size(), 2);
        EXPECT_EQ(item.sanitize_rule(), rule) << behavior;

        // NewItems has already taken the item of the first link, so an empty history means that
        // this one made none.
        match.Run(&wolf, {&bear}, "CreateLink", "'Behavior': {'HiddenFromOwner': true, 'HiddenFromOpponent': true}");
        EXPECT_EQ(match.History(), "") << "nobody hears of it";
    }
}

TEST(CreateLink, SurvivesWhatItIsToldTo) {
    // An exception is kept at the end of the link that it names; the other end holds the empty
    // value.
    const struct {
        const char* Exception;
        LinkBreakExceptions Source, Target;
    } rows[] = {
        {"SourceSilenceException", LinkBreakExceptions::Silenced, {}},
        {"SourceStealException", LinkBreakExceptions::SwitchedOwners, {}},
        {"SourceLeavingBoardException", LinkBreakExceptions::LeftBoard, {}},
        {"TargetSilenceException", {}, LinkBreakExceptions::Silenced},
        {"TargetStealException", {}, LinkBreakExceptions::SwitchedOwners},
        {"TargetLeavingBoardException", {}, LinkBreakExceptions::LeftBoard},
    };
    for (const auto& [exception, source, target] : rows) {
        TestMatch match;
        ServerCard& wolf = match.Put("Wolf");
        ServerCard& bear = match.Put("Bear");
        match.Run(&wolf, {&bear}, "CreateLink", std::string("'Behavior': {'") + exception + "': true}");
        EXPECT_EQ(wolf.LinkedCards.front().BreakExceptions, source) << exception;
        EXPECT_EQ(bear.LinkedCards.front().BreakExceptions, target) << exception;
    }
}

TEST(CreateLink, MayBeginAtASelectedCard) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& bear = match.Put("Bear");
    // Ends before the name of the subtype, so that the runs can add their own.
    const std::string from =
        "'UseSelfAsSource': false, 'SourceSelectors': [{'$type': 'CardConditionals.Subtype', "
        "'SubtypeName': ";
    // No Troll is in the match, so there is no source and neither link nor history comes of it.
    match.Run(&wolf, {&wolf}, "CreateLink", from + "'Troll'}]");
    EXPECT_EQ(match.History(), "");
    match.Run(&wolf, {&wolf}, "CreateLink", from + "'Beast'}]");
    // The Bear is the source although the Wolf runs the action. A link without a given type is
    // Link0.
    EXPECT_TRUE(bear.IsLinkedTo(&wolf, LinkType::Link0, LinkedCard::LinkRole::Source));
}

TEST(RemoveLinksByType, LeavesTheOthers) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& bear = match.Put("Bear");
    match.Run(&wolf, {&bear}, "CreateLink", "'LinkType': 'Link1'");
    match.Run(&wolf, {&bear}, "CreateLink", "'LinkType': 'Link2'");
    match.Run(&bear, {&wolf}, "CreateLink", "'LinkType': 'Link1'");
    match.History();
    // The role is that of the target card. The Bear is the target of Link2, so asking for it as
    // source removes nothing.
    match.Run(&wolf, {&bear}, "RemoveLinksByType", "'LinkType': 'Link2', 'LinkRole': 'Source'");
    EXPECT_EQ(match.History(), "");
    match.Run(&wolf, {&bear}, "RemoveLinksByType", "'LinkType': 'Link2', 'LinkRole': 'Target'");
    EXPECT_EQ(match.History(), "REMOVE_LINK:Wolf");
    // Of three links, Link1 remains in both directions. The Wolf lost its end of Link2 although
    // the action was aimed at the Bear.
    EXPECT_EQ(wolf.LinkedCards.size(), 2);
    EXPECT_FALSE(wolf.HasLinkType(LinkType::Link2, LinkedCard::LinkRole::Source));
}

TEST(AddHanger, GoesWithTheLinkThatItTellsOf) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& bear = match.Put("Bear");
    // No link exists yet, so this text depends on none and outlives the removal below.
    match.Run(&wolf, {&bear}, "AddHanger", "'DisplayTitle': {'RawKey': 'stays'}");
    match.Run(&wolf, {&bear}, "CreateLink", "'LinkType': 'Link1'");
    match.Run(&wolf, {&bear}, "AddHanger", "'DisplayTitle': {'RawKey': 'goes'}");
    match.History();
    match.Run(nullptr, {&wolf}, "RemoveLinksByType", "'LinkType': 'Link1', 'LinkRole': 'Source'");
    ASSERT_EQ(bear.Hangers.size(), 1);
    EXPECT_EQ(bear.Hangers[0].HangerText.DisplayTitle.RawKey, "stays");
    // The Wolf is the target of the removal, yet the Bear loses its text and is sent anew in full.
    EXPECT_EQ(match.History(), "REMOVE_LINK:Bear FULL_CARD_REFRESH:Bear");
}

TEST(AddHanger, MayShowWhoseItIs) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    match.Run(&match.Put("Bear"), {&wolf}, "AddHanger", "'DisplayTitle': {'RawKey': 'one'}");
    match.Run(&match.Put("Bear"), {&wolf}, "AddHanger",
              "'DisplayTitle': {'RawKey': 'two'}, 'RemoveOnLeavingBoard': false, 'IncludeSelfAsSourceImage': true");
    ASSERT_EQ(wolf.Hangers.size(), 2);
    EXPECT_EQ(wolf.Hangers[0].SourceCardReference.resourceId, 0);
    EXPECT_EQ(wolf.Hangers[1].SourceCardReference.resourceId, match.IdOf("Bear"));
    // The first text leaves with the board, because RemoveOnLeavingBoard counts as true when it is
    // left out.
    match.Move(wolf, GameZoneType::Hand);
    EXPECT_EQ(wolf.Hangers.size(), 1);
}

}  // namespace
