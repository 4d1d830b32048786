/*
 * Sets up a solo match against the computer without an announcement from the backend: two decks
 * are loaded, a TCP server is opened on this machine, and the client connects to it over a socket
 * as it would to a remote host. StartSinglePlayerMatch keeps a strict order, from start info
 * through server, session and key to the connection and the simulation. StepLocalHost then drives
 * the simulation, and StopLocalHost ends both simulation and server.
 */
#include <utility>

#include "base/DateTime.h"
#include "base/Log.h"
#include "base/Random.h"
#include "config/GameConfiguration.h"
#include "config/GameManager.h"
#include "config/cards/CustomDeck.h"
#include "config/cards/Deck.h"
#include "config/match/AiOpponent.h"
#include "config/match/MatchMode.h"
#include "config/match/RandomIntegerGenerator.h"
#include "match/protocol/Socket.h"
#include "match/protocol/TcpNetworkServer.h"
#include "match/protocol/ZAVOEncryption.h"
#include "match/session/GameNetworkManager.h"
#include "match/session/LockablePlayerDescriptions.h"
#include "rules/host/MatchConfiguration.h"
#include "rules/host/Simulation.h"
#include "services/features/matches/MatchRecords.h"
#include "ui/settings/SettingsData.h"
#include "ui/settings/SettingsManager.h"

#include "match/protocol/PlayerService.pb.h"

// A match for developers, whose host runs inside the client.

static constexpr int DevelopmentPort_ = 4001;
// Only this machine can reach the match.
static constexpr const char* LocalIPAddress = "127.0.0.1";

using PlayerDescription = std::shared_ptr<CcgRpc::PlayerDescription>;

// None without a deck.
static PlayerDescription LoadPlayer(PlayerType type) {
    auto player = LockablePlayerDescriptions::LoadPlayerDescription(type);
    if (player->deck().empty())
        return nullptr;
    // Keeps one premium flag for each card. Missing ones become false and surplus ones are cut: 30
    // cards with 10 flags get 20 more, with 35 flags they lose 5.
    player->mutable_premium()->Resize(player->deck_size(), false);
    return player;
}

// Makes the computer look like the owner of the deck that the developer has chosen for it.
static void DressComputer(CcgRpc::PlayerDescription& computer, RandomIntegerGenerator& random) {
    const Ptr<Deck>& chosen = GameManager::Instance().AiOpponentSelectedDeck;
    if (!chosen)
        return;
    // Decks are matched by name. If none fits, the computer keeps the description it was loaded
    // with.
    for (const Ptr<CustomDeck>& deck : GameManager::Instance().Config->CustomDecks) {
        if (deck->ResourceId.UniqueName == chosen->Name)
            CustomDeckUtilities::SetAIAvatarData(computer, random, deck.Get());
    }
}

// None without two decks.
static std::optional<MatchConfiguration::StartInfo> DescribeMatch(int32_t scenarioId, bool skipIntro) {
    constexpr size_t StatsOfASeat = 28;
    const PlayerDescription player = LoadPlayer(PlayerType::Normal), computer = LoadPlayer(PlayerType::AiOpponent);
    if (!player || !computer)
        return std::nullopt;

    MatchConfiguration::StartInfo start;
    // The cast keeps the low 32 bits of the ticks. They change fastest, so matches started one
    // after another normally get different seeds.
    start.RandomNumberGenerator = Make<RandomIntegerGenerator>(static_cast<int32_t>(DateTime::UtcNow().Ticks));
    start.ScenarioId = scenarioId;
    start.SkipIntro = skipIntro;
    // A scenario makes it a campaign match; without one it is practice. RetryInfo below repeats
    // the same mode and type.
    start.MatchMode =
        scenarioId == UniqueResourceId::InvalidResourceId_ ? MatchMode::PracticeBattle : MatchMode::Campaign;
    start.MatchType = MatchType::Solo;
    // Gives each seat 28 zeros.
    start.MatchStats.assign(MatchConfiguration::PlayerCount_, std::vector<int32_t>(StatsOfASeat));
    // Shares the match's generator, so whatever is drawn here comes ahead of the match's own
    // draws.
    DressComputer(*computer, *start.RandomNumberGenerator);

    for (MatchConfiguration::User& user : start.Users) {
        user.SecretKey = Random::Guid();
        user.AllowTP = true;
    }
    auto retry = std::make_shared<CcgRpc::RetryInfo>();
    retry->set_match_mode(static_cast<int32_t>(start.MatchMode));
    retry->set_match_type(static_cast<int32_t>(start.MatchType));
    // Bound by reference, so the assignments below change start itself. The first seat is the
    // developer's, the second the computer's.
    auto& [first, second] = start.Users;
    first.CustomDeck = player;
    first.RetryInfo = retry;
    first.Rank = 12;
    second.Type = PlayerType::AiOpponent;
    second.CustomDeck = computer;
    second.Rank = 11;
    return start;
}

void GameNetworkManager::StartSinglePlayerMatch(LocalMatch options) {
    if (!IsOutsideOfMatch())
        return Log::Warning("A match is under way already; no local one is started.");
    // Has to come before DescribeMatch, which goes through the configured custom decks.
    GameManager::Instance().Config->EnsureFullConfigurationLoad();
    // A missing deck is noticed before the server or the session is touched, so the early return
    // leaves nothing to undo.
    auto start = DescribeMatch(DebugScenarioId(), options.SkipIntro);
    if (!start)
        return Log::Error("There is no deck for a local match; none is started.");
    // Comes before the match is described, because the port is known only when the server exists.
    StartTcpServer();

    MatchReady match;
    match.ip = LocalIPAddress;
    match.port = _tcpServer->Port();
    match.requestId = start->Users[0].SecretKey;
    ResetForMatch(match, false);
    SettingsManager::Instance()->GameCompletionType = SettingsData::EndGameType::None;
    // Both ends need the same key: the client before it connects, the host's first seat before the
    // simulation starts.
    _encryptionKey = ZAVOEncryption::GenerateKey();
    start->Users[0].EncryptionKey.assign(_encryptionKey->begin(), _encryptionKey->end());
    AttemptConnection();

    // From here on IsHostingMatch is true and StepLocalHost has something to update. The switches
    // are set before Start so that they hold from the first step.
    _simulation = std::make_shared<Simulation>();
    _simulation->SetUseHeartbeats(false);
    _simulation->SetDisableAi(options.DisableAi);
    _simulation->SetDualSpectateTest(options.ShowAll);
    _simulation->Start(_tcpServer, *start);
    LoadGameBoard();
}

void GameNetworkManager::StartTcpServer() {
    // A server left from an earlier match would still occupy the port.
    StopLocalHost();
    try {
        _tcpServer = std::make_shared<TcpNetworkServer>(LocalIPAddress, DevelopmentPort_);
    } catch (const SocketError&) {
        // Port 0 lets the system pick a free one, for example when another program holds 4001. The
        // caller therefore asks Port() for the actual number. If this attempt fails too, the
        // exception reaches the caller.
        constexpr int AnyFreePort = 0;
        _tcpServer = std::make_shared<TcpNetworkServer>(LocalIPAddress, AnyFreePort);
    }
}

void GameNetworkManager::StepLocalHost() {
    if (_simulation)
        _simulation->Update();
}

// The members are emptied before Stop runs, so a nested call finds nothing to stop, while the
// local pointers keep the objects alive until Stop returns. The simulation goes first because it
// was started with the server.
void GameNetworkManager::StopLocalHost() {
    if (auto simulation = std::exchange(_simulation, nullptr))
        simulation->Stop();
    if (auto server = std::exchange(_tcpServer, nullptr))
        server->Stop();
}
