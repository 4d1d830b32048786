/*
 * Drives the debug cheats of a match and checks what they leave behind. The fixture's tests mostly
 * queue a request on Ann's connection and step the host, then compare boards, card counts or
 * attributes with fixed values. Where a cheat meets a match that has not begun, or is to end one,
 * the request goes to the match directly and needs no step. The fixture keeps one host per test,
 * so cheats within a test build on each other.
 */
#include <gtest/gtest.h>

#include "base/Text.h"
#include "match/protocol/CheatService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "tests/support/rules/TestHost.h"

namespace {

using enum CcgCheat::CheatType;

class Cheats : public testing::Test {
protected:
    static CcgCheat::CheatRequest Request(CcgCheat::CheatType type, int32_t player = 1) {
        CcgCheat::CheatRequest request;
        request.set_type(type);
        request.set_player_unique_id(player);
        return request;
    }
    // As Ann does it.
    void Cheat(const CcgCheat::CheatRequest& request) {
        // The queue holds shared pointers, so the request is copied and the caller may go on using
        // its own. It takes effect in the step that follows.
        Host.Ann.Connection->CheatRequests.push_back(std::make_shared<CcgCheat::CheatRequest>(request));
        Host.Step();
    }
    int32_t Count(GameZoneName zone) const {
        return Host.Match.CardCatalog->FindCardCount(zone, Host.Ann.State->NetId);
    }
    // "Wolf 3/2 | - hand 4 deck 26 cemetery 0"
    std::string Describe() const {
        return Host.Board(Host.Ann) + " hand " + std::to_string(Count(GameZoneName::Hand)) + " deck " +
               std::to_string(Count(GameZoneName::Deck)) + " cemetery " + std::to_string(Count(GameZoneName::Cemetery));
    }

    TestHost Host;
};

TEST_F(Cheats, MoveCards) {
    ServerCard& rat = Host.Put("Rat", Host.Ann);
    // Stands to the right of the bar from the start, so the copy added later, which lands on the
    // left, can be told apart.
    ServerCard& wolf = Host.Put("Wolf", Host.Ann, GameZoneName::None, 1);
    Host.Begin();
    // The cases share one match and run in order, so each text starts from the one before.
    // Discarding the hand adds its 6 cards to the 1 already in the cemetery, which makes 7. Card
    // 999 and net id 9999 do not exist, a hero cannot be killed this way and an empty deck gives
    // no card, so those rows repeat the text above them.
    const struct {
        CcgCheat::CheatType Type;
        int32_t CardId;
        int32_t CardNetId;
        const char* Match;
    } cases[] = {
        {DRAW_CARD, 0, 0, "Rat 1/1 | Wolf 3/2 hand 5 deck 25 cemetery 0"},
        {ADD_CARD_TO_HAND, rat.CardId, 0, "Rat 1/1 | Wolf 3/2 hand 6 deck 25 cemetery 0"},
        {ADD_CARD_TO_HAND, 999, 0, "Rat 1/1 | Wolf 3/2 hand 6 deck 25 cemetery 0"},
        {ADD_CARD_TO_DECK, rat.CardId, 0, "Rat 1/1 | Wolf 3/2 hand 6 deck 26 cemetery 0"},
        {ADD_CARD_TO_BOARD, wolf.CardId, 0, "Rat 1/1, Wolf 3/2 | Wolf 3/2 hand 6 deck 26 cemetery 0"},
        {ADD_CARD_TO_BOARD, 999, 0, "Rat 1/1, Wolf 3/2 | Wolf 3/2 hand 6 deck 26 cemetery 0"},
        {KILL_CARD, 0, rat.NetUid.Id, "Wolf 3/2 | Wolf 3/2 hand 6 deck 26 cemetery 1"},
        {KILL_CARD, 0, Host.Hero(Host.Ann).NetUid.Id, "Wolf 3/2 | Wolf 3/2 hand 6 deck 26 cemetery 1"},
        {KILL_CARD, 0, 9999, "Wolf 3/2 | Wolf 3/2 hand 6 deck 26 cemetery 1"},
        {DISCARD_HAND, 0, 0, "Wolf 3/2 | Wolf 3/2 hand 0 deck 26 cemetery 7"},
        {EMPTY_DISCARD, 0, 0, "Wolf 3/2 | Wolf 3/2 hand 0 deck 26 cemetery 0"},
        {DISCARD_DECK, 0, 0, "Wolf 3/2 | Wolf 3/2 hand 0 deck 0 cemetery 26"},
        {DRAW_CARD, 0, 0, "Wolf 3/2 | Wolf 3/2 hand 0 deck 0 cemetery 26"},
    };
    for (auto& [type, cardId, cardNetId, match] : cases) {
        CcgCheat::CheatRequest request = Request(type);
        request.set_card_id(cardId);
        request.set_card_net_id(cardNetId);
        Cheat(request);
        EXPECT_EQ(Describe(), match) << CcgCheat::CheatType_Name(type);
    }
    // The list knows what has changed.
    EXPECT_TRUE(Host.Ann.IsAsked());
}

// What a cheat sets off comes before the player's next decision, which would be lost to it.
TEST_F(Cheats, AreAnsweredBeforeTheNextDecision) {
    // A 1/3 that deals itself 1 damage on entering, so 1/2 on the board proves that its trigger
    // has run.
    Card& greeter = AddTestCard(*Host.Configuration, {"Greeter", "Creature", 0, 1, 3, "", R"({"TriggeredEffects": [{
        "TriggerType": "WhenCardEntersBoard", "SortOrder": "EndOfActiveQueue", "EffectGroup": {"Effects": [{
            "CardActions": [{"Selectors": [{"$type": "CardConditionals.CardRoleType", "Role": "Self"}],
                "Action": {"$type": "CardActions.Damage", "HealthLoss": {"ConstantValue": 1}}}]}]}}]})"});
    Host.Begin();
    CcgCheat::CheatRequest request = Request(ADD_CARD_TO_BOARD);
    request.set_card_id(greeter.ResourceId.Id);
    Cheat(request);
    EXPECT_EQ(Host.Board(Host.Ann), "Greeter 1/2 | -");
    // Passing works only if Ann still has an open list after the trigger; the turn going to Ben
    // shows that her decision was not lost.
    Host.Pass(Host.Ann);
    EXPECT_EQ(Host.Match.CurrentPlayer, Host.Ben.State);
}

TEST_F(Cheats, ChangeNumbers) {
    ServerCard& wolf = Host.Put("Wolf", Host.Ann);
    Host.Begin();
    auto set = [&](CcgCheat::CheatType type, AttributeType name, int32_t value) {
        CcgCheat::CheatRequest request = Request(type);
        request.set_card_net_id(wolf.NetUid.Id);
        request.set_attribute_name(static_cast<int32_t>(name));
        request.set_attribute_value(value);
        Cheat(request);
    };
    // Below the range, at its very end and far beyond it. None of them names an attribute, so the
    // host has to get over them and still carry out the cheats below.
    for (AttributeType outside : {AttributeType(-1), AttributeType::CountOf, AttributeType(1 << 30)}) {
        set(SET_CARD_ATTRIBUTE, outside, 5);
        set(SET_PLAYER_ATTRIBUTE, outside, 5);
    }
    set(SET_CARD_ATTRIBUTE, AttributeType::Attack, 9);
    EXPECT_EQ(Host.Board(Host.Ann), "Wolf 9/2 | -");
    // More mana makes more plays affordable, so a longer list shows that the host worked out the
    // commands anew after the cheat.
    const int32_t offered = Host.Ann.List.valid_commands_size();
    set(SET_PLAYER_ATTRIBUTE, AttributeType::Mana, 7);
    EXPECT_GT(Host.Ann.List.valid_commands_size(), offered);
    set(SET_PLAYER_ATTRIBUTE, AttributeType::Mana, -4);
    EXPECT_EQ(Host.Ann.State->QueryAttribute(AttributeType::Mana).Value, 0);
    // The value read back stops at 0, while this field keeps the negative number as it was sent.
    EXPECT_EQ(Host.Ann.State->CheatMana, -4);
}

TEST_F(Cheats, MostWaitForTheMatchToBegin) {
    // Begin has not been called. Setting the random card stores a number in the catalog and is
    // accepted, whereas Pause needs a turn and is refused with a log line.
    CcgCheat::CheatRequest request = Request(SET_RANDOM_CARD);
    request.set_card_id(4);
    Host.Match.OnCheatRequest(request, Host.Ann.State->NetId);
    EXPECT_EQ(Host.Log.Take(), "");
    EXPECT_EQ(Host.Match.CardCatalog->DebugRandomCardId, 4);
    Host.Match.OnCheatRequest(Request(PAUSE), Host.Ann.State->NetId);
    EXPECT_EQ(Host.Log.Take(), "Can't process Pause cheat when there's no turn state\n");
}

TEST_F(Cheats, SwitchSidesMovesThePlayers) {
    Host.Begin();
    Cheat(Request(SWITCH_SIDES));
    EXPECT_EQ(Host.Match.Connections.PlayerServiceClients[0]->GetSecretKey(), Host.Ben.Key);
    Host.Ben.Connection = std::make_shared<LocalConnection>();
    // An old list must not pass for a new question, so it goes before Ben connects again.
    Host.Ben.List.Clear();
    EXPECT_TRUE(Host.Match.Connect(Host.Ben.Key, Host.Ben.Connection, "Ben"));
    Host.Step();
    // Now it's his turn.
    EXPECT_TRUE(Host.Ben.IsAsked());
}

// There is no player 3. If he is to win, both lose; if he is to lose, player 2 wins.
TEST(CheatsThatEndMatches, NameTheWinner) {
    const struct {
        CcgCheat::CheatType Type;
        int32_t Player;
        int32_t Winner;
    } cases[] = {{FORCE_WIN, 1, 1},  {FORCE_WIN, 2, 2},  {FORCE_WIN, 3, -1},
                 {FORCE_LOSE, 1, 2}, {FORCE_LOSE, 2, 1}, {FORCE_LOSE, 3, 2}};
    for (auto& [type, player, winner] : cases) {
        TestHost host;
        host.Begin();
        CcgCheat::CheatRequest request;
        request.set_type(type);
        request.set_player_unique_id(player);
        // Ann sends the request in each case; the player number inside it, not the sender, decides
        // who wins.
        host.Match.OnCheatRequest(request, host.Ann.State->NetId);
        EXPECT_TRUE(host.Match.IsGameOver());
        EXPECT_EQ(host.Match.WinnerId.IsValid() ? host.Match.WinnerId.Id : -1, winner);
    }
}

}  // namespace
