/*
 * Puts a real match host into the test's own process and leads the whole client to it over a local
 * TCP connection, as if it were rejoining a running match. `Begin` builds the host and must come
 * first, for nearly all else reads `_match`. The host then advances in the steps of the backend,
 * where the other players also decide by chance. What the client hears leaves the player's open
 * command list in `_match->List`; each decision empties it, and `UntilAsked` waits until the next
 * has come and the board has shown everything. Cheats go straight to the host, past the
 * connection.
 */
#include "tests/support/app/TestTable.h"

#include <gtest/gtest.h>

#include "base/Random.h"
#include "config/GameManager.h"
#include "engine/Scenes.h"
#include "localserver/matches/MatchPlayers.h"
#include "match/hud/intro/MatchIntroModalController.h"
#include "match/protocol/TcpNetworkServer.h"
#include "match/session/GameNetworkManager.h"
#include "rules/host/MatchConfiguration.h"
#include "services/features/matches/Matching.h"
#include "tests/support/app/BoardDifferences.h"

namespace {

// The host knows its two players by these keys: they seat them in `SetUp`, connect them in
// `Begin`, and lead to their ids in `UidOf`.
constexpr const char* MiasKey = "00000000-0000-4000-8000-0123456789ab";
constexpr const char* BensKey = "11111111-0000-4000-8000-0123456789ab";
// Named and random decks are filled up to this; a preset deck keeps its own size.
constexpr int DeckSize = 50;
// A long turn of the computer, or the closing lines of a story.
constexpr double LongestWait = 240;
// Any value switches it on, even "0", as the pointer alone is tested.
const bool TellsHistory = std::getenv("HISTORY");

GameNetworkManager& Session() {
    return *GameNetworkManager::Instance();
}

// The name has to be in the configuration, as what is found is used unchecked.
int32_t IdOfCard(const std::string& uniqueName) {
    return GameManager::Instance().Config->FindCardByUniqueName(uniqueName)->ResourceId.Id;
}

// Draws differently for each kind of deck: one number for a preset, one a card for "random", none
// for named cards. Both players share `chance`, so the kind of Mia's deck also moves what is drawn
// for Ben.
std::shared_ptr<CcgRpc::PlayerDescription> Describe(const char* name, const std::string& deck,
                                                    RandomIntegerGenerator& chance) {
    // The upper end belongs to the range, hence the minus one. The list must not be empty.
    auto anyOf = [&](const auto& list) { return list[chance.GenerateInRange(0, static_cast<int>(list.size()) - 1)]; };
    auto player = std::make_shared<CcgRpc::PlayerDescription>();
    player->set_player_name(name);
    if (deck.empty()) {
        for (const DeckCardInfo& line : anyOf(GameManager::Instance().Config->CustomDecks)->Decks.front().Cards) {
            for (int32_t i = 0; i < line.Count; i++)
                player->add_deck(line.Id);
        }
    } else if (deck == "random") {
        // This is a copy, so the filter leaves the collection as it is. Drawing does not remove a
        // card, so one may come up several times.
        auto cards = GameManager::Instance().GetCollectionCardList();
        std::erase_if(cards, [](const Ptr<Card>& card) { return card->Source != CardSource::Normal; });
        while (player->deck_size() < DeckSize)
            player->add_deck(anyOf(cards)->ResourceId.Id);
    } else {
        // Two names give 25 cards of each, three give 17, 17 and 16; names past the fiftieth are
        // dropped. Trimming allows a blank after the comma.
        const std::vector<std::string> names = Text::Split(deck, ',');
        for (size_t i = 0; i < DeckSize; i++)
            player->add_deck(IdOfCard(std::string(Text::Trim(names[i % names.size()]))));
    }
    return player;
}

// The host's generator and `chance` have the same seed but are separate, so drawing decks uses up
// none of the host's numbers. Mia is described before Ben, and that order is part of what a seed
// yields.
MatchConfiguration::StartInfo SetUp(const MatchOptions& options) {
    MatchConfiguration::StartInfo start;
    start.RandomNumberGenerator = Make<RandomIntegerGenerator>(options.Seed);
    start.ScenarioId = options.Scenario.empty() ? 0 : UniqueResourceId::FromName(options.Scenario).Id;
    start.MatchType = options.MatchType;
    start.MatchMode = MatchMode::PracticeBattle;
    start.SkipIntro = !options.HasIntro;
    RandomIntegerGenerator chance(options.Seed);
    const std::vector<uint8_t> key(ZAVOEncryption::Key().size());
    auto request = std::make_shared<CcgRpc::RetryInfo>();
    request->set_match_type(static_cast<int32_t>(options.MatchType));
    start.Users[0] = {.EncryptionKey = key,
                      .ObserverEncryptionKey = key,
                      .SecretKey = MiasKey,
                      .CustomDeck = Describe("Mia", options.Deck, chance),
                      .RetryInfo = request,
                      .AllowTP = true};
    start.Users[1] = {.Type = options.IsOpponentHuman ? PlayerType::Normal : PlayerType::AiOpponent,
                      .SecretKey = BensKey,
                      .CustomDeck = Describe("Ben", options.OpponentDeck, chance),
                      .Difficulty = DeckDifficulty::Normal};
    // A computer without a given deck is replaced as a whole, so the description made for Ben
    // above does not count then, though it has already drawn from `chance`. With a given deck that
    // description stays.
    auto scenario = GameManager::Instance().FindScenario(start.ScenarioId);
    if (!options.IsOpponentHuman && options.OpponentDeck.empty())
        start.Users[1].CustomDeck = LocalServer::MatchPlayers::MakeComputer(
            {.Scenario = scenario, .Difficulty = DeckDifficulty::Normal}, chance);
    return start;
}

// Commands are flags, and a state can carry several, so one shared bit is enough.
bool Offers(const CcgRpc::CardCommandList& list, CardCommand command) {
    return std::ranges::any_of(list.valid_commands(), [&](const CcgRpc::CardCommandState& state) {
        return CardCommandStateUtilities::LogicalAnd(&state, command) != 0;
    });
}

}  // namespace

// Port 0 lets the system choose a free one, so tables running side by side don't collide. Whoever
// connects asks `_door` for the real port.
TestTable::TestTable(const GameOptions& options)
    : TestGame(options), _door(std::make_shared<TcpNetworkServer>("127.0.0.1", 0)) {
    // Members of this class are gone before the backend in the base class, so the step holds a
    // weak pointer and does nothing once `_self` has died. What is locked points to a pointer,
    // hence the two stars.
    Backend.InEachStep([self = std::weak_ptr(_self)] {
        if (auto table = self.lock())
            (*table)->RunHost();
    });
}

// --- The host ---

bool TestTable::Begin(const MatchOptions& options) {
    // The configuration has to be complete before `SetUp` looks up cards. Mia joins `Others`
    // before Ben: `Decide` and `ComeBack` take the front for Mia, and `Opponent` takes the back
    // for Ben. In a watched match the client stays in the menu until `Watch` or `ComeBack`.
    GameManager::Instance().Config->EnsureFullConfigurationLoad();
    _match = std::make_shared<Match>();
    Host().SetUseHeartbeats(false);
    Host().Start(_door, SetUp(options));
    _match->Chance.emplace(options.Seed, Host().CardCatalog.get());
    if (options.IsWatched)
        Host().Connect(MiasKey, _match->Others.emplace_back().Connection, "Mia");
    if (options.IsOpponentHuman)
        Host().Connect(BensKey, _match->Others.emplace_back().Connection, "Ben");
    return options.IsWatched || Enter(false);
}

// Meant for a match begun with `IsWatched`, since `Decide` then speaks through Mia's connection at
// the front of `Others`.
bool TestTable::Watch() {
    return Enter(true);
}

// Removes Mia's other device, so that chance no longer decides for her and the client takes her
// seat. Without `IsWatched` the front would be Ben, or nobody.
bool TestTable::ComeBack() {
    _match->Others.erase(_match->Others.begin());
    return Enter(false);
}

// The invitation is made while the login is built, so the host knows the key before the watcher
// connects with it. A deque leaves the earlier clients where they are when another is added.
void TestTable::AddWatcher(const std::string& name) {
    _watchers.emplace_back("127.0.0.1", _door->Port(), LoginData{Invite(name), name},
                           EncryptionKey(ZAVOEncryption::Key()));
}

// Each call makes a new key, so the same name can be invited twice. The invitation is bound to
// Mia, whoever is watching.
std::string TestTable::Invite(const std::string& name) {
    const std::string key = Random::Guid();
    Host().Connections.InviteObserver(
        {.SecretKey = key, .UserName = name, .PlayerUid = Host().GetPlayerUnqiueId(MiasKey).Id});
    return key;
}

// As when the client finds a running match at its start.
bool TestTable::Enter(bool isWatching) {
    // The backend knows nothing of this match, so the client's question about a running one gets a
    // prepared answer that points to `_door`.
    MatchReady ready;
    // The key of zeros that the host has for Mia.
    ready.encryptionKeyBase64 = std::string(43, 'A') + "=";
    // Both keys go along in either case, Mia's own and that of an invited watcher; `isWatching`
    // comes into play when the session processes the answer.
    ready.requestId = MiasKey;
    ready.spectatorId = Invite("Zoe");
    ready.ip = "127.0.0.1";
    ready.port = _door->Port();
    ready.matchId = "table";
    // Must be in place before `AttemptRejoin` asks, or the backend would give its own answer.
    AnswerOnce("/Matching/rejoin", {.Body = R"({"gameReadyPlayerClient": )" + Json::Write(ready) + "}"});
    Services().Matching->AttemptRejoin([isWatching](const ClientMatchRejoinResult& answer) {
        Session().ProcessMatchReady(*answer.gameReadyPlayerClient, isWatching);
    });
    if (!Until([] { return Scenes::Active() == GameNetworkManager::MatchScene; }))
        return false;
    // Listens as soon as the scene is active and before the wait for the loading screen, so that a
    // command list arriving meanwhile is not missed.
    SceneObject::FindAll<MatchNetworkClient>().at(0)->OnLogHistory.Add(
        [this](const MatchNetworkClient::History& history) { Hear(*history); });
    return Reach(GameNetworkManager::MatchScene);
}

// The backend also makes its steps before `Begin`, when there is no match yet.
void TestTable::RunHost() {
    if (!_match)
        return;
    Host().Update();
    // Keeps the last result that is not `None`, so it outlasts the menus' reset of the setting.
    if (const auto result = SettingsManager::Instance()->GameCompletionType; result != SettingsData::EndGameType::None)
        _match->Result = result;
    if (!AreOthersPaused)
        LetOthersDecide();
}

// Empties each inbox before reading it, so no message is handled twice. A list may still come
// again in another message, so the ids count too: after an answer to list 7, a list 5 or 7 is
// skipped and 8 is answered. Items without commands read as an empty list and are passed over.
void TestTable::LetOthersDecide() {
    for (Other& other : _match->Others) {
        for (const auto& history : std::exchange(other.Connection->HistoryMessages, {})) {
            for (const CcgRpc::HistoryItem& item : history->queue()) {
                const CcgRpc::CardCommandList& list = item.card_command_item().command_list();
                if (list.valid_commands().empty() || list.list_uid() <= other.AnsweredList)
                    continue;
                other.AnsweredList = list.list_uid();
                other.Connection->Decisions.push_back(std::make_shared<CcgRpc::Decision>(_match->Chance->Decide(list)));
            }
        }
    }
}

// Called for what reaches the client, not for what the host sends, so `List` never runs ahead of
// the connection. A newer list replaces the older one; the start of a turn or the end of the game
// makes an open one void.
void TestTable::Hear(const CcgRpc::HistoryQueue& history) {
    _match->LastHeardInFrame = GameTime::FrameNumber();
    for (const CcgRpc::HistoryItem& item : history.queue()) {
        const CcgRpc::CardCommandItem& lists = item.card_command_item();
        // Items that carry command lists are left out of the print.
        if (TellsHistory && !item.has_card_command_item())
            std::cout << item.ShortDebugString() << '\n';
        if (!lists.command_list().valid_commands().empty())
            _match->List = lists.command_list();
        else if (item.type() == CcgRpc::EVENT_GAME_END || item.type() == CcgRpc::EVENT_TURN_START)
            _match->List.reset();
    }
}

// The list from before the cut is dropped, so that `UntilAsked` waits for one that comes over the
// new connection. The flag stays up for two fixed steps and must go down again, or the session
// could not return.
void TestTable::CutConnection() {
    _match->List.reset();
    Session().ForceClientDisconnect = true;
    Run(2 * GameTime::FixedDelta);
    Session().ForceClientDisconnect = false;
    // One may have arrived just before the cut.
    _match->List.reset();
}

// Goes into the client's queue alone; the host's state does not change, so `Differences` may
// report what was told here.
void TestTable::Tell(const CcgRpc::HistoryQueue& history) {
    SceneObject::FindAll<MatchNetworkClient>().at(0)->AddHistoryQueue(std::make_shared<CcgRpc::HistoryQueue>(history));
}

// --- Looking ---

BoardConductor& TestTable::Conductor() {
    // Outlives a single table, and is looked up anew once the reference has become empty. Without
    // a board in the scene `at` throws, so ask only during a match.
    static Ref<BoardConductor> conductor;
    if (!conductor)
        conductor = SceneObject::FindAll<BoardConductor>().at(0);
    return *conductor;
}

std::vector<Ref<Card3D>> TestTable::Cards(GameZoneName zone, Side side, int lane) {
    return Board().FindLane(zone, side, static_cast<ClientGameZonePosition>(lane))->AllCards();
}

// Goes by key, so callers need not know which id the host gave to whom.
int32_t TestTable::UidOf(Side side) {
    return Host().GetPlayerUnqiueId(side == Side::Player ? MiasKey : BensKey).Id;
}

// Ids begin at 1 and the list at 0: the player with id 1 is at index 0.
int32_t TestTable::TurnCount() {
    return Host()
        .Players.at(static_cast<size_t>(UidOf(Side::Player) - 1))
        ->QueryAttribute(AttributeType::TurnCount)
        .Value;
}

// Compares at once, so call it when the board has caught up, as after `UntilShown`. Only stray
// cards get up to three seconds to reach their places; they are gathered again afterwards, so
// those that made it are not reported.
std::vector<std::string> TestTable::Differences() {
    CcgRpc::FullGameState state = Host().CreateFullGameState();
    HistoryLog::SanitizeFullGameState(state, {PlayerUniqueId(UidOf(Side::Player))});
    std::vector<std::string> differences = BoardDifferences::From(state, Board());
    constexpr double SecondsToSettle = 3;
    if (!Until([] { return BoardDifferences::StrayCards(Board()).empty(); }, SecondsToSettle))
        std::ranges::move(BoardDifferences::StrayCards(Board()), std::back_inserter(differences));
    return differences;
}

// --- Playing ---

bool TestTable::IsAllShown() {
    // What the host has sent takes a few frames to arrive.
    constexpr int QuietFrames = 4;
    // Asking also acts: the intro's dialog is confirmed here, since the board would otherwise wait
    // for it. The reference turns empty if the dialog is destroyed, which counts as closed.
    if (!Board().IntroPlayed) {
        for (const auto& rules : SceneObject::FindAll<MatchIntroModalController>()) {
            if (Press("_buttonConfirm"))
                Until([&] { return !rules || !rules->Object().IsActive(); });
        }
    }
    // With the last message in frame 100, this is true from frame 105 on, provided no sequence is
    // running.
    return !Conductor().HasSequenceInProgress() && GameTime::FrameNumber() > _match->LastHeardInFrame + QuietFrames;
}

// A decision that was made on the board is answered by another list.
bool TestTable::IsOffered() {
    // Watchers need no offer of their own. A deciding opponent counts as well, so that `Cheat`
    // does not wait for an offer to the player then; `IsAsked` still demands a list.
    const CommandOffer& offer = Board().CommandOffer;
    return Session().IsSpectating() || offer.CommandList() || offer.IsOpponentDeciding();
}

// Starts the quiet frames anew, so that what the host has just sent has time to arrive even if
// nothing was heard lately.
bool TestTable::UntilShown() {
    _match->LastHeardInFrame = GameTime::FrameNumber();
    return Until([this] { return IsAllShown(); }, LongestWait);
}

// The end of the game is checked first, because `IsAsked` needs a board and that may already be
// gone. If time runs out, the failure says "hangs" when a sequence is still running and "waits"
// when the board is idle.
bool TestTable::UntilAsked() {
    if (!Until([this] { return Host().IsGameOver() || IsAsked(); }, LongestWait)) {
        ADD_FAILURE() << "The player is not asked; the board "
                      << (Conductor().HasSequenceInProgress() ? "hangs" : "waits");
        TakePicture("NotAsked");
        return false;
    }
    return !Host().IsGameOver();
}

// Needs an open list, for `List` throws without one. The id is read before the list is dropped,
// and the list is dropped before sending; else `UntilAsked` would take the answered list for a new
// question. The opening hand is answered with id 0.
void TestTable::Decide(CcgRpc::Decision decision) {
    decision.set_command_uid(List().is_mulligan_phase() ? 0 : List().list_uid());
    _match->List.reset();
    if (Session().IsSpectating())
        _match->Others.front().Connection->Decisions.push_back(std::make_shared<CcgRpc::Decision>(decision));
    else
        Session().SendDecision(decision);
}

// Uses the same `Chance` as the others, so the order in which all of them decide is part of what a
// seed yields.
void TestTable::DecideByChance() {
    Decide(_match->Chance->Decide(List()));
}

// If something must be chosen and the turn cannot be ended, an empty decision is no way out, so
// chance picks.
void TestTable::Pass() {
    if (List().must_select_command() && !List().is_mulligan_phase() && !Offers(List(), CardCommand::EndTurn))
        return DecideByChance();
    CcgRpc::Decision decision;
    decision.set_type(List().is_mulligan_phase() ? CcgRpc::MULLIGAN_COMMIT : CcgRpc::NO_COMMAND);
    Decide(decision);
}

// The offer to end the turn tells the main phase from a choice in between. From turn 1,
// `PlayToTurn(3)` passes through turns 1 and 2 and any choices early in turn 3. If that turn is
// already behind, it stops at the player's next main phase.
bool TestTable::PlayToTurn(int32_t turn) {
    while (UntilAsked()) {
        if (TurnCount() >= turn && Offers(List(), CardCommand::EndTurn))
            return true;
        Pass();
    }
    return false;
}

// `whenAsked` may answer by itself, and then no list is left to decide on. If the player is never
// asked again though the game goes on, the loop ends and the result is false without waiting for
// the menu.
bool TestTable::PlayToEnd(const std::function<bool()>& whenAsked) {
    while (UntilAsked()) {
        if (whenAsked && !whenAsked())
            return false;
        if (_match->List)
            DecideByChance();
    }
    return Host().IsGameOver() && UntilBackInMenu();
}

// Looks at the scene alone; a loading screen may still cover it, which `Reach` would wait out.
bool TestTable::UntilBackInMenu() {
    const bool isBack = Until([] { return Scenes::Active() == "MainMenu"; }, LongestWait);
    // The menus may be there in the frame after the result.
    RunHost();
    return isBack;
}

// --- Cheats ---

void TestTable::Cheat(CcgCheat::CheatRequest request) {
    // Cheats don't take the way over the line, so one would overtake the decision before it.
    if (Board().IsLocalPlayersTurn() && !IsOffered())
        UntilAsked();
    // Dropped before the request, so that the list which follows it is kept and `UntilAsked`
    // cannot stop at the old one.
    _match->List.reset();
    // Sent in Mia's name even when it concerns the opponent; the side is in the request.
    Host().OnCheatRequest(request, PlayerUniqueId(UidOf(Side::Player)));
    UntilAsked();
}

// Finds the new card by comparing ids: with 4 and 9 before and 4, 9 and 12 after, it is 12. Other
// cards that appear meanwhile count as new too, and the first one found is returned. Null if none
// has appeared.
Ref<Card3D> TestTable::CheatCard(CcgCheat::CheatType type, const std::string& uniqueName, Side side, int lane) {
    std::vector<CardNetUid> before;
    for (const auto& card : Board().GatherAllCards())
        before.push_back(card->NetUid());
    CcgCheat::CheatRequest request;
    request.set_type(type);
    request.set_player_unique_id(UidOf(side));
    request.set_card_id(IdOfCard(uniqueName));
    request.set_lane_index(lane);
    Cheat(request);
    for (const auto& card : Board().GatherAllCards()) {
        if (std::ranges::count(before, card->NetUid()) == 0)
            return card;
    }
    return nullptr;
}

Ref<Card3D> TestTable::Give(const std::string& uniqueName, Side side) {
    return CheatCard(CcgCheat::ADD_CARD_TO_HAND, uniqueName, side);
}

Ref<Card3D> TestTable::Put(const std::string& uniqueName, Side side, int lane) {
    return CheatCard(CcgCheat::ADD_CARD_TO_BOARD, uniqueName, side, lane);
}

void TestTable::PutOnDeck(const std::string& uniqueName, Side side) {
    CheatCard(CcgCheat::ADD_CARD_TO_DECK, uniqueName, side);
}

// Goes by the card's id in the match, so of two equal cards just this one dies.
void TestTable::Kill(const Ref<Card3D>& card) {
    CcgCheat::CheatRequest request;
    request.set_type(CcgCheat::KILL_CARD);
    request.set_card_net_id(card->NetUid().Id);
    Cheat(request);
}

void TestTable::SetAttribute(Side side, AttributeType name, int32_t value) {
    CcgCheat::CheatRequest request;
    request.set_type(CcgCheat::SET_PLAYER_ATTRIBUTE);
    request.set_player_unique_id(UidOf(side));
    request.set_attribute_name(static_cast<int32_t>(name));
    request.set_attribute_value(value);
    Cheat(request);
}
