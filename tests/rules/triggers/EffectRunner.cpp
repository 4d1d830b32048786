/*
 * Checks how the text of a played card runs: who answers before and after it, what its actions are
 * told, and which effects a player's choice leads to. The fixture holds one TriggeredEffect that
 * each test fills in, and Playing wraps it in a context for a card. Effects made by Tell write
 * their names into Story, so a single comparison shows both which effects ran and in what order.
 */
#include <gtest/gtest.h>

#include "match/protocol/PlayerService.pb.h"
#include "rules/triggers/ServerEffectUtilities.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using namespace ServerEffectUtilities;

namespace {

class EffectRunner : public testing::Test {
protected:
    // The text of a card that is played.
    TriggerContext Playing(ServerCard& card) {
        // The context points to the fixture's Text and does not copy it, so a test may still
        // change Text until the context is run.
        return {.TriggeredEffect = &Text,
                .EffectOwner = &card,
                .TriggerEvent = TriggerEvent(EffectTriggerType::ActionEffect)};
    }
    TestEffect Tell(const std::string& name) {
        return [this, name](const ActionArguments&) { Story += name + " "; };
    }

    TestMatch Match;
    TriggeredEffect Text;
    std::string Story;
};

TEST_F(EffectRunner, PlayedCardsKnowWhatThePlayerChose) {
    ServerCard& bear = Match.Put("Bear", Match.Opponent);
    ServerCard& wolf = Match.Put("Wolf");
    AddTriggeredEffect(Match.Define({"Watcher", "Creature", 1, 1, 1}), EffectTriggerType::WhenPlayerTargetsCard,
                       Tell("Watcher"));
    AddTriggeredEffect(Match.Define({"Host", "Creature", 1, 1, 1}), EffectTriggerType::WhenCardEntersBoard,
                       Tell("Host"));
    // Putting cards on the board raises no event here; otherwise Host would stand at the start of
    // Story.
    Match.Put("Watcher");
    Match.Put("Host");

    // These expectations are checked while the effect runs. The word Text in Story proves that it
    // did, since an effect left out would let them pass unseen.
    Text.EffectGroup.Effects = {MakeEffect([&](const ActionArguments& arguments) {
        EXPECT_EQ(arguments.CardArguments.DecisionTargetCard, &bear);
        EXPECT_EQ(arguments.PlayerArguments.DecisionTargetPlayerState, &Match.Opponent);
        EXPECT_EQ(arguments.PlayerArguments.OpponentPlayerState, &Match.Opponent);
        EXPECT_EQ(arguments.CardArguments.LaneDecision,
                  LaneIdentifier(GameZoneName::CreatureBoard, Match.Opponent.NetId, 1));
        Story += "Text ";
    })};
    CcgRpc::Decision decision;
    decision.set_target_card_net_uid(bear.NetUid.Id);
    // Seen from the player, this is lane 1 on the opponent's side, where the bear's owner is also
    // the target player.
    decision.set_lane_target(CcgRpc::OTHER_RIGHT_LANE);
    ExecuteOnPlayCardEffects(Match.State(), Playing(wolf), &decision, nullptr);
    EXPECT_EQ(Story, "Watcher Text Host ");

    // The choice that follows aims at nothing anew.
    Story.clear();
    CcgRpc::Decision choice;
    choice.set_type(CcgRpc::CUSTOM_CHOICE);
    // The first decision is handed over again, but the choice beside it means that the targeting
    // and the text are over. What remains is the arrival on the board.
    ExecuteOnPlayCardEffects(Match.State(), Playing(wolf), &decision, &choice);
    EXPECT_EQ(Story, "Host ");
}

TEST_F(EffectRunner, ChoicesLeadToTheirEffects) {
    using Ui = CustomCardUiType;
    // A choice is an index into the offers, and the offer's number picks the group: offers {1, 0}
    // with choice 0 lead to group 1. Without offers the choice is the group itself. A number
    // without a group falls back to group 0, as 7 does with two groups. An index out of range, or
    // declining where that is not allowed, takes the first offer: {1, 0} with choice 5 leads to
    // group 1.
    struct {
        const char* Name;
        Ui Type;
        // Each offer leads to the group of that number.
        std::vector<int32_t> Offers;
        int32_t Groups;
        int32_t Choice;
        std::string Expected;
        // Stands last with a default, so that rows which do not allow declining can leave it out.
        // TargetDeck can be declined even so.
        bool MayDecline = false;
    } cases[] = {
        {"a button", Ui::Exalt, {}, 2, 1, "1 After "},
        {"a card", Ui::Assemble, {1, 0}, 2, 0, "1 After "},
        {"one of many for the same effects", Ui::DrawOne, {4, 5, 6}, 1, 2, "0 After "},
        {"declined", Ui::TargetDeck, {0}, 1, -1, ""},
        {"declined as the text allows", Ui::DrawOne, {0, 1}, 2, -1, "", true},
        {"declined although it must not be", Ui::DrawOne, {0, 1}, 2, -1, "0 After "},
        {"out of range", Ui::DrawOne, {1, 0}, 2, 5, "1 After "},
        {"an offer that leads nowhere", Ui::DrawOne, {7, 0}, 2, 0, "0 After "},
        {"nothing to choose", Ui::DrawOne, {0}, 0, 0, ""},
    };
    ServerCard& wolf = Match.Put("Wolf");
    for (const auto& [name, type, offers, groups, choice, expected, mayDecline] : cases) {
        Story.clear();
        // Text and the offers outlive a case, so whatever the last one added has to go first.
        Match.Offers.clear();
        for (int32_t order : offers)
            Match.Offers.push_back({.CardOrder = order});
        Text.CustomUiType = type;
        Text.OptionalCustomUiType = mayDecline;
        Text.CustomUiEffectGroups.clear();
        for (int32_t group = 0; group < groups; ++group)
            Text.CustomUiEffectGroups.push_back({{MakeEffect(Tell(std::to_string(group)))}});
        // Follows a group that ran. When the player declines or there is no group, it stays out as
        // well.
        Text.PostCustomUiEffectGroup.Effects = {MakeEffect(Tell("After"))};

        TriggerContext context = Playing(wolf);
        // Marks the text itself as done, which leaves the choice to be carried out.
        context.DidMainEffectsRun = true;
        CcgRpc::Decision decision;
        decision.set_type(CcgRpc::CUSTOM_CHOICE);
        decision.set_custom_choice(choice);
        TestAndExecuteTriggeredEffectFromQueue(Match.State(), context, &decision);
        EXPECT_EQ(Story, expected) << name;
    }
}

TEST_F(EffectRunner, ChosenCardIsTheTargetOfWhatFollows) {
    ServerCard& first = Match.Put("Wolf", GameZoneName::Deck);
    ServerCard& second = Match.Put("Bear", GameZoneName::Deck);
    Match.Put("Rat", GameZoneName::Deck);
    for (ServerCard* card : {&first, &second}) {
        auto shown = std::make_shared<CcgRpc::HistoryCard>(card->HistoryCreate_FullStateCard(Match.Cards));
        // The shown copy gets an id of its own, so it cannot be taken for the card in the deck by
        // that id. The effect must still receive the real card.
        shown->set_card_net_uid(Match.Cards.GenerateNewCardNetUid().Id);
        // The comparison gives 0 for the first card and 1 for the second.
        Match.Offers.push_back({.HistoryCard = shown, .CardOrder = card == &second});
    }
    // There is one group for both offers, so the choice decides the target and not the effects.
    Text.CustomUiEffectGroups = {{{MakeEffect([&](const ActionArguments& arguments) {
        EXPECT_EQ(arguments.CardArguments.CustomUITargetCard, &second);
        Story += "chosen";
    })}}};
    CcgRpc::Decision decision;
    decision.set_custom_choice(1);
    ExecuteOnActivateCardEffects(Match.State(), Playing(Match.Put("Lancer")), nullptr, &decision);
    EXPECT_EQ(Story, "chosen");
}

}  // namespace
