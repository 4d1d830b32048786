/*
 * Runs a full match through the simulation with two players whose connections lie within the test.
 * The constructor sets up content, users and scenario, starts the match and finds out which user
 * became Ann and which Ben. After that, Step drives everything: it updates the match once and then
 * moves what arrived at each connection into that player's History and List. Send answers the open
 * list and takes one such step, so a test moves between decisions and what they led to.
 */
#include "tests/support/rules/TestHost.h"

#include <stdexcept>

#include "base/ClassWide.h"
#include "base/Json.h"
#include "base/Text.h"
#include "config/GameManager.h"
#include "tests/support/rules/TestMatch.h"

static const std::string Keys[] = {"00000000-0000-4000-8000-000000000001", "00000000-0000-4000-8000-000000000002"};

static MatchConfiguration::User MakeUser(const GameConfiguration& configuration, const TestHost::Options& options,
                                         const std::string& key, size_t seat) {
    auto description = std::make_shared<CcgRpc::PlayerDescription>();
    // Own content may have no card called Hero, so there the avatar is left unset.
    if (!options.Content)
        description->set_avatarcardid(configuration.FindCardByName("Hero")->ResourceId.Id);
    const std::vector<std::string> cards = Text::Split(options.Deck, ',');
    // Goes round the list until there are thirty cards: ten names give three of each. An empty
    // Deck adds none.
    for (size_t i = 0; i < 30 && !options.Deck.empty(); i++)
        description->add_deck(configuration.FindCardByName(Text::Trim(cards[i % cards.size()]))->ResourceId.Id);
    return {.EncryptionKey = options.EncryptionKey,
            .ObserverEncryptionKey = options.EncryptionKey,
            .Type = options.Types[seat],
            .SecretKey = key,
            .CustomDeck = description,
            .Difficulty = options.Difficulty,
            .AllowTP = true};
}

// The configuration is also made the global one of GameManager, and both refer to the same object,
// so what Prepare changes is seen through either.
TestHost::TestHost(const Options& options)
    : Configuration(GameManager::Instance().Config = options.Content ? options.Content : MakeTestConfiguration()) {
    // Comes before the users are made, so that Deck can name cards which Prepare adds.
    if (options.Prepare)
        options.Prepare(*Configuration);
    MatchConfiguration::StartInfo start;
    start.RandomNumberGenerator = Make<RandomIntegerGenerator>(options.Seed);
    // "'MulliganDisabled': true" becomes {"MulliganDisabled": true}. An apostrophe within a value
    // would be turned into a quote as well.
    const std::string properties = Text::Replace("{" + options.Properties + "}", "'", "\"");
    if (options.Content) {
        Json::ReadInto(*Configuration->Properties, properties);
    } else {
        Scenario& duel = *Configuration->Scenarios.front();
        Json::ReadInto(*duel.GameProperties, properties);
        start.ScenarioId = duel.ResourceId.Id;
    }
    start.MatchType = options.MatchType;
    // Chance decides between them; the names follow afterwards.
    start.Users = {MakeUser(*Configuration, options, Keys[0], 0), MakeUser(*Configuration, options, Keys[1], 1)};
    Match.SetUseHeartbeats(false);
    Match.Start(options.Server, start);
    Player* players[] = {&Ann, &Ben};
    for (const std::string& key : Keys) {
        // The id, not the order of the keys, tells who is who: if the first key got id 2, it
        // belongs to Ben and to Players[1].
        const int32_t uid = Match.GetPlayerUnqiueId(key).Id;
        Player& player = *players[uid - 1];
        player.State = Match.Players[static_cast<size_t>(uid - 1)];
        player.State->Name = &player == &Ann ? "Ann" : "Ben";
        player.Key = key;
        if (!options.Server)
            Match.Connect(key, player.Connection, player.State->Name);
    }
    // Drops what the log said during the start, so that a test begins with an empty one.
    Log.Take();
}

TestHost::~TestHost() {
    ClassWideBase::ResetAll();
}

ServerCard& TestHost::Put(std::string_view name, const Player& owner, GameZoneName zone, int32_t lane) {
    const Ptr<Card> card = Configuration->FindCardByName(name);
    if (zone == GameZoneName::None)
        zone = card->FindGameZoneName(GameZoneType::Board);
    TriggerGameState state = Match.MakeTriggerGameState();
    state.Log = nullptr;
    // A card put in a deck goes on top, to be drawn next; elsewhere it goes to the bottom.
    const auto end = zone == GameZoneName::Deck ? CardInsertionType::Top : CardInsertionType::Bottom;
    ServerCard* created = Match.CardCatalog->CreateCard(
        state, {.CardId = card->ResourceId.Id, .Owner = owner.State->NetId}, zone, lane, end);
    // A card that ended up in another zone than the one asked for counts as a failure too, so a
    // test doesn't go on with a wrong board.
    if (!created || created->CurrentGameZoneName != zone)
        throw std::invalid_argument(std::string(name) + " finds no place in " + ToString(zone));
    return *created;
}

void TestHost::Step(int32_t count) {
    for (int32_t i = 0; i < count; i++) {
        Match.Update();
        Ann.Read();
        Ben.Read();
    }
}

// Fills in the id of the open list when the decision has none, which must happen before the list
// is cleared. Clearing it first also means that IsAsked afterwards tells of a new question, not
// the old one. The log is emptied at the start, so only lines from this step are returned.
std::string TestHost::Send(Player& player, CcgRpc::Decision decision) {
    Log.Take();
    if (decision.command_uid() == 0)
        decision.set_command_uid(player.List.list_uid());
    player.List.Clear();
    player.Connection->Decisions.push_back(std::make_shared<CcgRpc::Decision>(std::move(decision)));
    Step();
    return Log.Take();
}

void TestHost::Pass(Player& player) {
    Send(player, MakeDecision(CcgRpc::NO_COMMAND));
}

std::string TestHost::Board(const Player& owner) const {
    return DescribeBoard(*Match.CardCatalog, *owner.State);
}

void TestHost::Player::Read() {
    for (const auto& message : Connection->HistoryMessages) {
        for (const CcgRpc::HistoryItem& item : message->queue()) {
            *History.add_queue() = item;
            // A later list replaces an earlier one, so List ends up as the newest even if several
            // came at once.
            if (item.card_command_item().has_command_list())
                List = item.card_command_item().command_list();
        }
    }
    // Without this, the next Read would add the same items to History again.
    Connection->HistoryMessages.clear();
}

std::string TestHost::Player::NewTypes() {
    std::vector<std::string> types;
    // ItemsTold stays where the last call stopped: with 5 told and 7 there, only the last two are
    // named.
    for (; ItemsTold < History.queue_size(); ItemsTold++)
        types.push_back(CcgRpc::HistoryType_Name(History.queue(ItemsTold).type()));
    return Text::Join(types, " ");
}

const CcgRpc::HistoryItem* TestHost::Player::Find(CcgRpc::HistoryType type) const {
    for (int32_t i = History.queue_size() - 1; i >= 0; i--) {
        if (History.queue(i).type() == type)
            return &History.queue(i);
    }
    return nullptr;
}

// A card left out leaves its field unset. The command id stays 0, which Send takes as the sign to
// fill it in.
CcgRpc::Decision MakeDecision(CcgRpc::DecisionType type, const ServerCard* actor, const ServerCard* target,
                              int32_t lane) {
    CcgRpc::Decision decision;
    decision.set_type(type);
    if (actor)
        decision.set_actor_card_net_uid(actor->NetUid.Id);
    if (target)
        decision.set_target_card_net_uid(target->NetUid.Id);
    decision.set_lane_index(lane);
    return decision;
}
