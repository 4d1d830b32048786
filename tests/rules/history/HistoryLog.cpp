/*
 * Writes events and instants into a HistoryLog and checks what it keeps, what it joins and what
 * each recipient gets to read. Write turns a short outline into calls on the log, and OutlineOf
 * turns the log back into the same notation, so that a case is a pair of strings. Events stay open
 * in the log between calls of Write, so one call may close what was opened before it. The Secrets
 * tests add a configuration with a hidden, a private and a public zone, place a card of player 1
 * in them and read the result from four seats.
 */
#include "rules/history/HistoryLog.h"

#include <gtest/gtest.h>

#include <sstream>

#include "base/Log.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "tests/support/rules/Outline.h"

namespace {

using SendRule = HistoryLog::FullGameStateSendRule;

// Sees everything that is not removed for all.
const PlayerServiceClient::Seat SeesAll = {.PlayerUid = 1, .IsObserver = true, .IsDualObserver = true};

// Reads the log from the seat that sees most, so that an item missing here was dropped by the log
// rather than kept from the recipient.
std::string OutlineOf(const HistoryLog& log) {
    return Outline(log.GetCompleteHistoryQueue(PlayerServiceClient(SeesAll)));
}

// Outlines leave out the prefix: TRIGGER becomes EVENT_TRIGGER, and DAMAGE, which is no event,
// becomes ACTION_DAMAGE. A name that fits neither fails the test and gives INVALID_HISTORY_TYPE.
CcgRpc::HistoryType TypeNamed(const std::string& name) {
    CcgRpc::HistoryType type = CcgRpc::INVALID_HISTORY_TYPE;
    EXPECT_TRUE(CcgRpc::HistoryType_Parse("EVENT_" + name, &type) || CcgRpc::HistoryType_Parse("ACTION_" + name, &type))
        << name;
    return type;
}

// Writes what an outline shows. "|" sends what is there; "&" joins instants, "&&" events, if they can be joined.
void Write(HistoryLog& log, const std::string& outline) {
    // Words are split at spaces, so an opening bracket has to touch its name and a closing one has
    // to stand alone, as in "TRIGGER( )".
    std::istringstream words(outline);
    for (std::string word; words >> word;) {
        if (word == "|") {
            // What has been sent can no longer be dropped or joined, so the place of this word in
            // an outline decides what is kept.
            log.SendUnsentMessages({}, {}, SendRule::Include);
        } else if (word == "&") {
            log.AttemptInstantItemMerge();
        } else if (word == "&&") {
            log.AttemptEffectEventMerge();
        } else if (word == ")") {
            log.EndEvent();
        } else if (word.ends_with("(")) {
            log.StartEvent({.Type = TypeNamed(word.substr(0, word.size() - 1))});
        } else {
            HistoryItemPtr item = NewHistoryItem(TypeNamed(word.substr(0, word.find(':'))));
            // For "BUFF:1,2" this reads "1,2". Without a colon, find gives npos, adding 1 wraps
            // around to 0 and the stream holds the whole word; the loop therefore asks for the
            // colon again before it reads a number.
            std::istringstream cards(word.substr(std::min(word.size(), word.find(':') + 1)));
            for (std::string card; word.find(':') != std::string::npos && std::getline(cards, card, ',');)
                item->add_affected_cards_array()->set_card_net_uid(std::stoi(card));
            log.AddInstant(item);
        }
    }
}

// Two instants are joined if they have the same type and have not been sent: CREATE_TOKEN:1 and
// CREATE_TOKEN:2 become CREATE_TOKEN:1,2. Triggers are joined if they follow each other directly
// and hold one instant of the same type each, so another HEAL before, between or beside them
// prevents it. POSSIBLE_CUSTOM_FX alone does not save a trigger from being dropped, but it stays
// when something like a DEATH comes with it.
TEST(HistoryLog, KeepsWhatIsWorthTelling) {
    struct {
        const char* Written;
        const char* Kept;
    } cases[] = {
        {"PLAY_CARD( DAMAGE:1 TRIGGER( HEAL:2 ) )", "PLAY_CARD( DAMAGE:1 TRIGGER( HEAL:2 ) )"},
        // Effects that did nothing leave no trace, other events do.
        {"TRIGGER( TRIGGER( POSSIBLE_CUSTOM_FX ) )", ""},
        {"TURN_END( TRIGGER( ) POSSIBLE_CUSTOM_FX )", "TURN_END( )"},
        {"TURN_END( TRIGGER( POSSIBLE_CUSTOM_FX DEATH:1 ) )", "TURN_END( TRIGGER( POSSIBLE_CUSTOM_FX DEATH:1 ) )"},
        // Sent items stay.
        {"TURN_END( TRIGGER( | ) )", "TURN_END( TRIGGER( ) )"},
        {"TURN_END( POSSIBLE_CUSTOM_FX | )", "TURN_END( POSSIBLE_CUSTOM_FX )"},

        {"TRIGGER( CREATE_TOKEN:1 CREATE_TOKEN:2 & )", "TRIGGER( CREATE_TOKEN:1,2 )"},
        {"TRIGGER( CREATE_TOKEN:1 MOVE_CARDS:2 & )", "TRIGGER( CREATE_TOKEN:1 MOVE_CARDS:2 )"},
        {"TRIGGER( CREATE_TOKEN:1 | CREATE_TOKEN:2 & )", "TRIGGER( CREATE_TOKEN:1 CREATE_TOKEN:2 )"},

        // The newer record of a card counts.
        {"TURN_END( TRIGGER( BUFF:1,2 ) TRIGGER( BUFF:2,3 ) && )", "TURN_END( TRIGGER( BUFF:1,2,3 ) )"},
        {"TRIGGER( BUFF:1 ) TRIGGER( HEAL:2 ) &&", "TRIGGER( BUFF:1 ) TRIGGER( HEAL:2 )"},
        {"TRIGGER( BUFF:1 HEAL:1 ) TRIGGER( HEAL:2 ) &&", "TRIGGER( BUFF:1 HEAL:1 ) TRIGGER( HEAL:2 )"},
        {"TRIGGER( BUFF:1 ) | TRIGGER( BUFF:2 ) &&", "TRIGGER( BUFF:1 ) TRIGGER( BUFF:2 )"},
        {"TURN_END( TRIGGER( BUFF:1 ) HEAL:4 TRIGGER( BUFF:2 ) && )",
         "TURN_END( TRIGGER( BUFF:1 ) HEAL:4 TRIGGER( BUFF:2 ) )"},
    };
    for (auto [written, kept] : cases) {
        HistoryLog log;
        Write(log, written);
        EXPECT_EQ(OutlineOf(log), kept) << written;
        // Dropped events have to be closed as well, or later items would end up inside them.
        EXPECT_EQ(log.OpenEventCount(), 0);
    }
}

TEST(HistoryLog, OnlyTwoKindsOfLanesAreNamedAsASource) {
    for (CardLaneType type : {CardLaneType::Campfire, CardLaneType::Mania, CardLaneType::Dementia}) {
        HistoryLog log;
        log.StartEvent(
            {.Type = CcgRpc::EVENT_TRIGGER, .ActingLaneIndex = 1, .ActingLaneType = static_cast<int32_t>(type)});
        // Keeps the trigger alive: an empty one would be dropped at its end, and there would be no
        // first item to look at.
        log.AddInstant(NewHistoryItem(CcgRpc::ACTION_DAMAGE));
        log.TryEndAllEvents();
        const CcgRpc::HistoryQueue history = log.GetCompleteHistoryQueue(PlayerServiceClient(SeesAll));
        // Campfire is the one type of the three that is not named as the acting lane.
        EXPECT_EQ(history.queue(0).use_acting_lane(), type != CardLaneType::Campfire);
    }
}

TEST(HistoryLog, ClientsThatComeBackHearTheLastTwentyEvents) {
    HistoryLog log;
    for (int event = 1; event <= 25; ++event) {
        // The inner trigger is part of its turn and takes no place of its own among the twenty.
        // The empty one after the turn is dropped and takes none either.
        Write(log, "TURN_END( HEAL:" + std::to_string(event) + " TRIGGER( HEAL:99 ) ) TRIGGER( )");
        // What nobody has to hear again.
        Write(log, "INPUT_VISUALIZATION( )");
    }
    // The two effects are joined before they are sent, so they count as one event.
    Write(log, "TRIGGER( BUFF:1 ) TRIGGER( BUFF:2 ) && |");
    // Written after the last sending, so this turn takes one of the twenty places but is not told:
    // turns 8 to 25 are 18 events, the joined effects are the 19th and this is the 20th.
    Write(log, "TURN_START( HEAL:100 )");

    CcgRpc::FullGameState state;
    log.AddPastHistoryToFullState(state, PlayerServiceClient(SeesAll));
    std::string history = Outline(state.history_queue());
    // 18 turns, the joined effects, and the new turn, which has not been sent yet.
    EXPECT_TRUE(history.starts_with("TURN_END( HEAL:8 ")) << history;
    // Input visualizations are still in the history, though they do not use up places. The new
    // turn is missing at the end.
    EXPECT_TRUE(history.ends_with("INPUT_VISUALIZATION( ) TRIGGER( BUFF:1,2 )")) << history;
}

TEST(HistoryLog, MisuseIsLoggedAndChangesNothing) {
    HistoryLog log;
    Write(log, "TURN_END( HEAL:1 )");
    std::vector<std::string> lines;
    // Added after the proper turn has been written, so that just the lines about misuse are
    // collected.
    int listener = Log::AddListener([&](const LogEntry& entry) { lines.push_back(entry.Text); });

    // An item of another type is refused as a full game state.
    log.AddFullGameState(NewHistoryItem(CcgRpc::CARD_COMMAND_LIST));
    EXPECT_FALSE(log.EndEvent());
    // An instant needs an open event, and the only turn has ended.
    log.AddInstant(NewHistoryItem(CcgRpc::ACTION_DAMAGE));
    log.SetProcessingCheat(true);
    // The same fault is logged again while a cheat is processed.
    log.AddInstant(NewHistoryItem(CcgRpc::ACTION_DAMAGE));
    log.RemoveInstant(NewHistoryItem(CcgRpc::ACTION_DAMAGE));
    // The listener writes into a local vector, so it has to be gone before the test ends.
    Log::RemoveListener(listener);

    EXPECT_EQ(OutlineOf(log), "TURN_END( HEAL:1 )");
    // Two of the five faults have a second line, with the latest items.
    EXPECT_EQ(lines.size(), 7u);
}

// What recipients get of what player 1 does with a card of his own.
class Secrets : public testing::Test {
protected:
    // Neither the log nor its clients are handed a configuration, so the zones with their
    // visibility are put where the whole program finds them, in the GameManager.
    Secrets() {
        auto content = Make<GameConfiguration>();
        for (auto [name, visibility] : {std::pair(GameZoneName::Deck, GameZone::VisibilityRule::Hidden),
                                        std::pair(GameZoneName::Hand, GameZone::VisibilityRule::Private),
                                        std::pair(GameZoneName::CreatureBoard, GameZone::VisibilityRule::Public)}) {
            auto zone = Make<DynamicGameZone>();
            zone->Name = name;
            zone->Visibility = visibility;
            content->Zones.push_back(zone);
        }
        GameManager::Instance().Config = content;
    }
    // The GameManager outlives the test, so the configuration is taken out again for the tests
    // that follow.
    ~Secrets() override { GameManager::Instance().Config = nullptr; }

    // The card belongs to player 1 wherever it lies. Its net uid 7, id 700 and position 3 are the
    // values that Seen looks for afterwards.
    static CcgRpc::HistoryCard CardIn(GameZoneName zone) {
        CcgRpc::HistoryCard card;
        card.set_card_net_uid(7);
        card.set_card_id(700);
        card.set_is_full_state(true);
        card.mutable_current_position()->set_owning_player_uid(1);
        card.mutable_current_position()->set_game_zone_name(static_cast<int>(zone));
        card.mutable_current_position()->set_position_index(3);
        return card;
    }
    // A recipient who may not see the card still gets its net uid, but not its id; that makes it a
    // "stub". The position in a deck is told to nobody, not even to those who see the card itself,
    // and reads 0.
    static std::string Seen(const CcgRpc::HistoryCard& card) {
        EXPECT_EQ(card.card_net_uid(), 7);
        bool isInDeck = card.current_position().game_zone_name() == static_cast<int>(GameZoneName::Deck);
        EXPECT_EQ(card.current_position().position_index(), isInDeck ? 0 : 3);
        return card.card_id() == 700 ? "all " : "stub ";
    }

    // Player 1, player 2, a spectator of player 2, and one who sees both hands.
    const std::vector<PlayerServiceClient::Seat> _recipients = {
        {.PlayerUid = 1},
        {.PlayerUid = 2},
        {.PlayerUid = 2, .IsObserver = true},
        {.PlayerUid = 2, .IsObserver = true, .IsDualObserver = true}};
};

TEST_F(Secrets, RecipientsSeeOfACardWhatTheyMay) {
    using enum GameZoneName;
    using enum CcgRpc::SanitizeRule;
    // The expected text has one word for each of the recipients above, in their order, and "-"
    // where the whole item is missing. The last one, who sees both hands, loses an item just by
    // REMOVE_ALL. Gaining keywords in the hand is not even told as a stub, while revealing a card
    // shows it to everyone without a special rule.
    struct {
        CcgRpc::HistoryType Type;
        CcgRpc::SanitizeRule Rule;
        GameZoneName Zone;
        std::string Seen;
    } cases[] = {
        {CcgRpc::ACTION_DAMAGE, DEFAULT, CreatureBoard, "all all all all "},
        {CcgRpc::ACTION_DAMAGE, DEFAULT, Hand, "all stub stub all "},
        {CcgRpc::ACTION_DAMAGE, DEFAULT, Deck, "stub stub stub all "},
        {CcgRpc::ACTION_GAIN_KEYWORDS, DEFAULT, Hand, "all - - all "},
        {CcgRpc::ACTION_REVEAL_CARD, DEFAULT, Hand, "all all all all "},
        {CcgRpc::ACTION_DAMAGE, SHOW_HIDDEN_INFO_TO_ALL, Deck, "all all all all "},
        {CcgRpc::ACTION_DAMAGE, SHOW_HIDDEN_INFO_TO_FRIENDLY, Deck, "all stub stub all "},
        {CcgRpc::ACTION_DAMAGE, SHOW_HIDDEN_INFO_TO_OPPONENT, Deck, "stub all all all "},
        {CcgRpc::ACTION_DAMAGE, SHOW_HIDDEN_INFO_TO_ACTOR, Deck, "all stub stub all "},
        {CcgRpc::ACTION_DAMAGE, REMOVE_ALL, Hand, "- - - - "},
        {CcgRpc::ACTION_DAMAGE, REMOVE_FRIENDLY, Hand, "- stub stub all "},
        {CcgRpc::ACTION_DAMAGE, REMOVE_OPPONENT, Hand, "all - - all "},
    };
    for (const auto& [type, rule, zone, expected] : cases) {
        HistoryLog log;
        HistoryItemPtr item = NewHistoryItem(type);
        // Rules that speak of the actor, the friendly side or the opponent are judged from player
        // 1.
        item->set_acting_player_instance_id(1);
        item->set_sanitize_rule(rule);
        *item->add_affected_cards_array() = CardIn(zone);
        // The turn stays open, because the instant has to go into an event. Unfinished events can
        // be read as well.
        Write(log, "TURN_END(");
        log.AddInstant(item);

        std::string seen;
        for (const PlayerServiceClient::Seat& recipient : _recipients) {
            auto history = log.GetCompleteHistoryQueue(PlayerServiceClient(recipient));
            // The start of the turn is item 0 and the instant is item 1. A queue with fewer than
            // two items means that the instant was removed for this recipient.
            seen += history.queue_size() < 2 ? "- " : Seen(history.queue(1).affected_cards_array(0));
        }
        EXPECT_EQ(seen, expected) << CcgRpc::HistoryType_Name(type) << " " << CcgRpc::SanitizeRule_Name(rule);
    }
}

TEST_F(Secrets, RemovedEventsGoWithEverythingInThem) {
    // One digit for each recipient in their order, "1" for those who get the event: "1001" is
    // player 1 and the one who sees both hands.
    struct {
        CcgRpc::HistoryType Type;
        ::SanitizeRule Rule;
        std::string Receivers;
    } cases[] = {
        {CcgRpc::EVENT_TRIGGER, SanitizeRule::RemoveOpponent, "1001"},
        {CcgRpc::EVENT_TRIGGER, SanitizeRule::RemoveAll, "0000"},
        // Players know their own pointer.
        {CcgRpc::EVENT_INPUT_VISUALIZATION, SanitizeRule::Default, "0111"},
    };
    for (const auto& [type, rule, expected] : cases) {
        HistoryLog log;
        log.StartEvent({.Type = type, .ActingPlayer = PlayerUniqueId(1), .SanitizeRule = rule});
        // The second closing bracket ends the event that was started by hand. The HEAL keeps the
        // inner trigger from being dropped as empty, so it is missing only where the removal took
        // it along.
        Write(log, "TRIGGER( HEAL:1 ) ) TURN_END( )");

        std::string receivers;
        for (const PlayerServiceClient::Seat& recipient : _recipients) {
            std::string history = Outline(log.GetCompleteHistoryQueue(PlayerServiceClient(recipient)));
            // The removal has to stop at the end of the event: the turn after it reaches every
            // recipient.
            EXPECT_TRUE(history.ends_with("TURN_END( )")) << history;
            receivers += history == "TURN_END( )" ? "0" : "1";
        }
        EXPECT_EQ(receivers, expected) << CcgRpc::HistoryType_Name(type);
    }
}

TEST_F(Secrets, FullStatesLeaveOutHiddenZones) {
    HistoryItemPtr item = NewHistoryItem(CcgRpc::FULL_GAME_STATE);
    CcgRpc::FullPlayerState& player = *item->mutable_full_game_state()->add_player_states();
    for (GameZoneName name : {GameZoneName::Deck, GameZoneName::Hand}) {
        auto& zone = *player.add_dynamic_game_zones();
        zone.set_zone_name(static_cast<int>(name));
        *zone.add_lanes()->add_cards() = CardIn(name);
    }
    HistoryLog log;
    log.AddFullGameState(item);
    Write(log, "TURN_END( )");

    std::string seen;
    for (const PlayerServiceClient::Seat& recipient : _recipients) {
        PlayerServiceClient client(recipient);
        // An event takes two items, its start and its end. The full state makes it three, but only
        // if the send rule includes it.
        EXPECT_EQ(log.GenerateFullReplayForPlayer(client, SendRule::Exclude).queue_size(), 2);
        auto history = log.GenerateFullReplayForPlayer(client, SendRule::Include);
        ASSERT_EQ(history.queue_size(), 3);
        const auto& zones = history.queue(0).full_game_state().player_states(0).dynamic_game_zones();
        // Two zones went in and one comes out. The deck is left out for all four, even for the one
        // who sees both hands.
        ASSERT_EQ(zones.size(), 1);
        seen += Seen(zones[0].lanes(0).cards(0));
    }
    EXPECT_EQ(seen, "all stub stub all ");

    // The log holds the same item and not a copy, so the mark still takes effect after the item
    // has been added.
    item->mutable_full_game_state()->set_never_exclude(true);
    EXPECT_EQ(log.GetCompleteHistoryQueue(PlayerServiceClient(SeesAll)).queue_size(), 3);
}

TEST_F(Secrets, OnlyTheActingPlayerGetsTheCommands) {
    HistoryItemPtr item = NewHistoryItem(CcgRpc::CARD_COMMAND_LIST);
    item->set_acting_player_instance_id(1);
    item->mutable_card_command_item()->mutable_command_list()->set_list_uid(5);
    item->mutable_card_command_item()->mutable_command_list()->add_valid_commands();
    // Touching the field is enough to make it present, although it stays empty.
    item->mutable_card_command_item()->mutable_opponent_command_list();
    HistoryLog log;
    log.AddCardCommandItem(item);

    std::string seen;
    for (const PlayerServiceClient::Seat& recipient : _recipients) {
        auto history = log.GetCompleteHistoryQueue(PlayerServiceClient(recipient));
        const CcgRpc::CardCommandItem& commands = history.queue(0).card_command_item();
        // Each recipient gets one of the two lists, never both and never neither.
        EXPECT_NE(commands.has_command_list(), commands.has_opponent_command_list());
        seen +=
            commands.has_command_list() ? "all " : std::to_string(commands.opponent_command_list().list_uid()) + " ";
    }
    // Player 2 and his spectator get the opponent's list without an id, which reads as 0. The one
    // who sees both hands gets that list too, but with the id 5 of the real one.
    EXPECT_EQ(seen, "all 0 0 5 ");
}

TEST_F(Secrets, LinksStayHiddenFromWhomTheyShould) {
    // Hidden from the owner, from the opponent, from both.
    CcgRpc::HistoryCard card = CardIn(GameZoneName::CreatureBoard);
    // The number serves as the link's name and as two flags: bit 1 hides it from the owner, bit 2
    // from the opponent, and 3 sets both.
    for (int hidden : {1, 2, 3}) {
        CcgRpc::CardLink& link = *card.add_links();
        link.set_linked_to_card_uid(hidden);
        link.set_link_owner_net_id(1);
        link.set_hidden_from_owner(hidden & 1);
        link.set_hidden_from_oppponent(hidden & 2);
    }
    std::string seen;
    for (const PlayerServiceClient::Seat& recipient : _recipients) {
        // SanitizeCard changes the card that it is given, so each recipient starts from a new
        // copy. Otherwise links removed for player 1 would be missing for those after him.
        CcgRpc::HistoryCard copy = card;
        HistoryLog::SanitizeCard(copy, {PlayerUniqueId(recipient.PlayerUid), recipient.IsDualObserver},
                                 PlayerUniqueId(1), SanitizeRule::Default);
        for (const CcgRpc::CardLink& link : copy.links())
            seen += std::to_string(link.linked_to_card_uid());
        seen += " ";
    }
    // Player 1 owns the links and sees the one hidden from his opponent; player 2 and his
    // spectator see the one hidden from the owner. The last recipient sees both of these, and link
    // 3 reaches nobody.
    EXPECT_EQ(seen, "2 1 1 12 ");
}

}  // namespace
