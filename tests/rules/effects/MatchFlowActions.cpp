/*
 * Covers actions that change the course of a match rather than single cards: winning and losing,
 * swapping a player's deck or avatar, filling lanes with fiends, exchanging lanes, and sending
 * effects or hints to players. The tests run an action for chosen players and then read player
 * state, boards, history, events and the log. The log matters here because several actions report
 * what they could not do and carry on. RaiseHorde needs a chosen lane, so it has a helper that
 * builds its arguments by hand.
 */
#include "rules/effects/players/MatchFlowActions.h"

#include <gtest/gtest.h>

#include "match/protocol/PlayerService.pb.h"
#include "tests/support/rules/LogLines.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum EffectTriggerType;
using Zone = GameZoneName;

namespace {

TEST(WinAndLoseGame, MarkWhoLost) {
    const struct {
        // Both actions are run for me, the Hero: WinGame marks the Rival as the loser and LoseGame
        // marks me. The event names the protected player first and the other one second.
        const char* Action;
        // Whom something keeps from losing.
        const char* Protected;
        const char* Loser;
        const char* Events;
    } rows[] = {
        {"WinGame", "", "Rival", ""},
        {"WinGame", "Rival", "", "WhenMatchEndIsPrevented:Rival,Hero"},
        {"LoseGame", "", "Hero", ""},
        {"LoseGame", "Hero", "", "WhenMatchEndIsPrevented:Hero,Rival"},
    };
    for (const auto& [action, protectedPlayer, loser, events] : rows) {
        SCOPED_TRACE(std::string(action) + " " + events);
        TestMatch match;
        EventListener listener(match, {WhenMatchEndIsPrevented});
        // Sets the attribute for both players, to 1 for the protected one and to 0 for the other.
        // An empty name matches nobody.
        for (PlayerState* player : match.State().Players)
            player->SetRareAttribute(RareAttributeType::BlockMatchEnd, player->Name == protectedPlayer);
        match.RunForPlayers(&match.Put("Wolf"), {&match.Me}, action);
        for (const PlayerState* player : match.State().Players)
            EXPECT_EQ(player->ForceLoss, player->Name == loser) << player->Name;
        // A prevented end is told by the event alone, so the history is then empty.
        EXPECT_EQ(match.History(), *events ? "" : "SPECIAL_GAME_END");
        EXPECT_EQ(listener.Heard(), events);
    }
}

TEST(WinAndLoseGame, ChangeNothingForWhoHasLost) {
    TestMatch match;
    match.Me.ForceLoss = true;
    for (const char* action : {"WinGame", "LoseGame"})
        match.RunForPlayers(nullptr, {&match.Me}, action);
    EXPECT_FALSE(match.Opponent.ForceLoss);
    EXPECT_EQ(match.History(), "");
}

void AddAvatars(TestMatch& match, std::initializer_list<const char*> names) {
    for (const char* name : names) {
        auto avatar = Make<AiOpponent>();
        // Ids follow the position in the list, starting at 1, which is why the tests can name Ann
        // as 1 and Ben as 2. The size has to be read before the avatar is added.
        avatar->ResourceId = {.Id = static_cast<int32_t>(match.Configuration->AiOpponents.size()) + 1,
                              .UniqueName = name};
        match.Configuration->AiOpponents.push_back(avatar);
    }
}

// Deck 7: Wolves, or Bears for who wants it hard. It also names a card that content no longer has.
void AddDeck(const TestMatch& match) {
    auto deck = Make<CustomDeck>();
    deck->ResourceId = {.Id = 7, .UniqueName = "Forest"};
    deck->Colors = {CardSubtype::Agility};
    // The order matters: the first entry is what a player gets when the wanted difficulty does not
    // exist.
    deck->Decks = {{.Difficulty = DeckDifficulty::Normal,
                    .Cards = {{.Id = match.IdOf("Wolf"), .Count = 3}, {.Id = 999, .Count = 1}}},
                   {.Difficulty = DeckDifficulty::Hard, .Cards = {{.Id = match.IdOf("Bear"), .Count = 2}}}};
    // Replaces the whole list, so 7 is the only deck id that can be found.
    match.Configuration->CustomDecks = {deck};
}

TEST(ChangePlayerInfo, ReplacesAvatarDeckAndHealth) {
    TestMatch match;
    AddDeck(match);
    // A card of the old deck, which must leave the match when the new deck comes in.
    match.Put("Rat", Zone::Deck);
    match.Me.VoAvatarOverride = "Old voice";

    match.RunForPlayers(nullptr, {&match.Me}, "ChangePlayerInfo",
                        "'AvatarInfoId': {'resourceId': 5}, 'NewDeckId': {'resourceId': 7}, 'Difficulty': 'Hard', "
                        "'SetNewHp': true, 'NewHp': {'ConstantValue': 12}");
    EXPECT_EQ(match.Names(Zone::Deck), "Bear, Bear");
    // The old cards are set aside in their own zone and not mixed into the new deck.
    EXPECT_EQ(match.Names(Zone::RemoveFromGame), "Rat");
    // A new avatar brings its own voice, so the old override is cleared.
    EXPECT_EQ(match.Me.VoAvatarOverride, "");
    EXPECT_EQ(match.Hero(match.Me).CurrentHealth, 12);
    const CcgRpc::HistoryQueue history = match.NewItems();
    // Avatar, deck and health are told together in a single entry. Stops here otherwise, as
    // queue(0) below needs one.
    ASSERT_EQ(history.queue_size(), 1);
    const CcgRpc::HistoryPlayerDescription& player = history.queue(0).match_intro_players(0);
    EXPECT_EQ(player.ai_opponent_id(), 5);
    EXPECT_EQ(player.health(), 12);
    EXPECT_EQ(player.deck_color_names(0), static_cast<int32_t>(CardSubtype::Agility));
}

TEST(ChangePlayerInfo, MakesDoWithWhatThereIs) {
    TestMatch match;
    AddDeck(match);
    LogLines log;
    match.RunForPlayers(nullptr, {&match.Me}, "ChangePlayerInfo",
                        "'NewDeckId': {'resourceId': 7}, 'Difficulty': 'Hardest'");
    // The unknown difficulty is logged and the first list is used instead. The card with id 999 is
    // left out without a line in the log, so three Wolves remain of four cards.
    EXPECT_EQ(log.Take(), "Failed to find difficulty Hardest\n");
    EXPECT_EQ(match.Names(Zone::Deck), "Wolf, Wolf, Wolf") << "the first will do";
    match.RunForPlayers(nullptr, {&match.Me}, "ChangePlayerInfo", "'NewDeckId': {'resourceId': 8}");
    EXPECT_EQ(log.Take(), "Failed to find deck id 8\n");
    // An unknown deck id changes nothing, and the deck from the run before stays.
    EXPECT_EQ(match.Names(Zone::Deck), "Wolf, Wolf, Wolf");
}

TEST(RandomizePlayerAvatar, ChangesTheFaceButNotTheVoice) {
    TestMatch match;
    AddAvatars(match, {"Ann", "Ben"});
    // The avatar the player owns counts as the present one until the first change, so of Ann (1)
    // and Ben (2) the first pick has to be 2.
    match.Me.AccountInventory["avatar"] = "Ann";
    // Each time there is one other face to change to.
    for (int32_t expected : {2, 1, 2, 1, 2}) {
        match.RunForPlayers(nullptr, {&match.Me}, "RandomizePlayerAvatar",
                            "'Avatars': [{'resourceId': 1}, {'resourceId': 2}]");
        EXPECT_EQ(match.Me.AiOpponentReference.resourceId, expected);
        // The face goes back and forth, but the voice stays that of the avatar the player came
        // with.
        EXPECT_EQ(match.Me.VoAvatarOverride, "Ann");
    }
    match.RunForPlayers(nullptr, {&match.Me}, "RandomizePlayerAvatar", "'Avatars': [{'resourceId': 1}]");
    // Now the only choice is the face already worn, and it stays. The run before changed it from 2
    // to 1.
    match.RunForPlayers(nullptr, {&match.Me}, "RandomizePlayerAvatar", "'Avatars': [{'resourceId': 1}]");
    EXPECT_EQ(match.Me.AiOpponentReference.resourceId, 1);
    match.History();
    // Without a list there is nothing to choose from, and nothing is told.
    match.RunForPlayers(nullptr, {&match.Me}, "RandomizePlayerAvatar");
    EXPECT_EQ(match.History(), "");
}

// The player has chosen the left lane. Returns what the log says.
std::string RaiseHorde(TestMatch& match, int32_t mana, PlayerState& target) {
    LogLines log;
    PlayerActions::RaiseHorde action;
    action.ManaSpend = mana;
    PlayerActionArguments arguments;
    // Fills the inherited part from the match's usual arguments. The lane has to be set
    // afterwards, as this assignment would overwrite it.
    static_cast<ActionArguments&>(arguments) = match.Arguments(&match.Hero(match.Me), {});
    arguments.CardArguments.LaneDecision = {Zone::CreatureBoard, match.Me.NetId, 0};
    // The player whose free places are counted, who need not be the owner of the acting Hero.
    arguments.ValidTargetList = {&target};
    action.Execute(arguments);
    return log.Take();
}

TEST(RaiseHorde, SpendsItsMagicaOnFiends) {
    const struct {
        int32_t Mana;
        // How many Rats lie in my lanes.
        int32_t Left, Right;
        const char* Board;
        // Whether the whole sum found a use. If not, the log has to name the player who had no
        // space.
        bool IsSpent;
    } rows[] = {
        {2, 0, 0, "Imp 1/1, Imp 1/1 | -", true},
        {2, 3, 0, "Rat 1/1, Rat 1/1, Rat 1/1, Imp 1/1 | Imp 1/1", true},
        // The last place is for the best of them.
        {6, 4, 3, "Rat 1/1, Rat 1/1, Rat 1/1, Rat 1/1 | Rat 1/1, Rat 1/1, Rat 1/1, Balor 5/5", false},
        {4, 4, 3, "Rat 1/1, Rat 1/1, Rat 1/1, Rat 1/1 | Rat 1/1, Rat 1/1, Rat 1/1, Imp 1/1", false},
        {3, 4, 4, "Rat 1/1, Rat 1/1, Rat 1/1, Rat 1/1 | Rat 1/1, Rat 1/1, Rat 1/1, Rat 1/1", false},
        {0, 0, 0, "- | -", true},
    };
    for (const auto& [mana, left, right, board, isSpent] : rows) {
        TestMatch match;
        // The Imp costs 1 and the Balor 5. They are the fiends these tests expect, so the sums can
        // be followed: with one place free, 6 buys a Balor and leaves 1 unspent, while 4 does not
        // reach for it and buys an Imp, leaving 3.
        match.Define({"Imp", "Creature", 1, 1, 1, "", R"({"Subtypes": ["Fiend"]})"});
        match.Define({"Balor", "Creature", 5, 5, 5, "", R"({"Subtypes": ["Fiend"]})"});
        // The first Rats fill the chosen left lane. With 3 of them one Imp still fits there, and
        // the second goes over to the right.
        for (int32_t i = 0; i < left + right; i++)
            match.Put("Rat", Zone::CreatureBoard, i >= left);
        EXPECT_EQ(RaiseHorde(match, mana, match.Me),
                  isSpent ? "" : "Raise Horde action has unspent mana and no space for Player " + match.Me.Name + "\n");
        EXPECT_EQ(match.Board(), board);
        EXPECT_EQ(match.Board(match.Opponent), "- | -");
    }
}

// The fiends are for the owner of the acting card, whoever is chosen.
TEST(RaiseHorde, CountsThePlacesOfTheChosenPlayer) {
    TestMatch match;
    match.Define({"Imp", "Creature", 1, 1, 1, "", R"({"Subtypes": ["Fiend"]})"});
    match.Define({"Balor", "Creature", 5, 5, 5, "", R"({"Subtypes": ["Fiend"]})"});
    // Four Rats on the left and three on the right leave the opponent one place. So the Balor is
    // picked first for 5 of the 6, and the last 1 buys an Imp. Both land on my empty board, which
    // is why nothing stays unspent.
    for (int32_t i = 0; i < 7; i++)
        match.Put("Rat", match.Opponent, Zone::CreatureBoard, i >= 4);
    EXPECT_EQ(RaiseHorde(match, 6, match.Opponent), "");
    EXPECT_EQ(match.Board(), "Balor 5/5, Imp 1/1 | -");
}

TEST(RaiseHorde, NeedsALane) {
    TestMatch match;
    LogLines log;
    // RunForPlayers chooses no lane, so the action only logs and stops.
    match.RunForPlayers(&match.Hero(match.Me), {&match.Me}, "RaiseHorde");
    EXPECT_EQ(log.Take(), "Raise Horde action couldn't find a selected lane.\n");
}

TEST(VizozIrov, LetsTheLanesChangePlaces) {
    TestMatch match;
    match.BeginQuest(QuestGoalType::ChangeLaneCount);
    ServerCard& wolf = match.Put("Wolf");
    match.Put("Bear", Zone::CreatureBoard, 1);
    match.Put("Troll", Zone::CreatureBoard, 1);
    match.RunForPlayers(&wolf, {&match.Me}, "VizozIrov");
    // Creatures keep their order within a lane while the lanes trade places.
    EXPECT_EQ(match.Board(), "Bear 4/5, Troll 3/7 | Wolf 3/2");
    EXPECT_EQ(match.History(), "GRAND_BALL:Bear,Troll,Wolf");
    // The quest counts each creature that moved, not the exchange as one change.
    EXPECT_EQ(match.QuestProgress(), 3);
}

TEST(PlayCustomFx, MayComeFromAnotherCard) {
    const struct {
        const char* Fields;
        // The name of the card that the effect starts from. It is the acting Wolf by default, and
        // empty when the selector finds none; the effect is played even then.
        const char* Source;
        const char* History;
    } rows[] = {
        {"", "Wolf", "PLAY_CUSTOM_FX:Bear"},
        {"'UseSelectorAsSource': true, 'SourceSelector': [{'$type': 'CardConditionals.Subtype', "
         "'SubtypeName': 'Avatar'}]",
         "Hero", "PLAY_CUSTOM_FX:Bear"},
        {"'UseSelectorAsSource': true, 'SourceSelector': [{'$type': 'CardConditionals.Subtype', "
         "'SubtypeName': 'Dragon'}]",
         "", "PLAY_CUSTOM_FX:Bear"},
        {"'IgnoreWhenOnlyEvent': true, 'SanitizeRule': 'ShowHiddenInfoToAll'", "Wolf",
         "FULL_CARD_REFRESH:Wolf POSSIBLE_CUSTOM_FX:Bear"},
    };
    for (const auto& [fields, source, history] : rows) {
        TestMatch match;
        ServerCard& wolf = match.Put("Wolf");
        match.Put("Bear");
        // Of the two creatures only the Bear costs 4, so it is the one target in each row.
        const std::string targets =
            "'TargetSelector': [{'$type': 'CardConditionals.AttributeValue', 'AttributeName': 'ManaCost', "
            "'Is': 'EqualTo', 'Value': {'ConstantValue': 4}}]";
        match.RunForPlayers(&wolf, {&match.Me}, "PlayCustomFx", targets + (*fields ? ", " : "") + fields);
        const CcgRpc::HistoryQueue items = match.NewItems();
        // The last entry is taken because a refresh of the acting card may stand before the
        // effect, as in the last row.
        const CcgRpc::HistoryItem& item = items.queue(items.queue_size() - 1);
        const ServerCard* actor = match.Cards.FindServerCard(CardNetUid(item.actor_card_net_uid()));
        EXPECT_EQ(actor ? actor->GetCardName() : "", source) << fields;
        // What was read is gone from the history.
        match.RunForPlayers(&wolf, {&match.Me}, "PlayCustomFx", targets + (*fields ? ", " : "") + fields);
        EXPECT_EQ(match.History(), history) << fields;
    }
}

TEST(TutorialHints, ReachOnePlayer) {
    TestMatch match;
    match.RunForPlayers(nullptr, {&match.Opponent}, "ToggleDoinkers",
                        "'DoinkerIdShow': {'resourceId': 3}, 'DoinkerIdHide': {'resourceId': 4}");
    for (const char* fields : {"'DialogueId': {'resourceId': 9}", "'DialogueId': {'resourceId': 9}",
                               "'DialogueId': {'resourceId': 9}, 'AllowDuplicate': true"})
        match.RunForPlayers(nullptr, {&match.Opponent}, "ShowDialogue", fields);
    const CcgRpc::HistoryQueue history = match.NewItems();
    // One entry for the toggle and two for the dialogue: the second request for dialogue 9 is
    // dropped, and the third gets through because it allows duplicates.
    ASSERT_EQ(history.queue_size(), 3) << "nobody says the same again unless told to";
    EXPECT_EQ(history.queue(0).doinker_information().doinker_id_show(), 3);
    EXPECT_EQ(history.queue(0).doinker_information().doinker_id_hide(), 4);
    EXPECT_EQ(history.queue(1).dialogue_id(), 9);
    // Each hint must carry the id of the player it was run for.
    for (const CcgRpc::HistoryItem& item : history.queue())
        EXPECT_EQ(item.acting_player_instance_id(), match.Opponent.NetId.Id);
}

}  // namespace
