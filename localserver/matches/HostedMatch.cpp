/*
 * Builds a match out of two players' data, starts the rules host for it, and answers questions
 * about it by account. The constructor settles the seed, the scenario and, where needed, the
 * computer's cards before the host starts, because the host gets all of this in a single start
 * structure. Later calls turn an account into a seat, the seat into its request id, and that into
 * the host's player id. Update and TakeResult share the list of players who missed the end:
 * TakeResult fills it once, and Update strikes out whoever is connected again.
 */
#include "localserver/matches/HostedMatch.h"

#include <algorithm>

#include <sodium.h>

#include "config/GameManager.h"
#include "config/modes/RankLadders.h"
#include "localserver/matches/ArenaRuns.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "match/protocol/TcpNetworkServer.h"

namespace LocalServer {

namespace {

// The encoded length counts a terminating zero: 16 bytes need 25 characters, of which 24 are text.
// Returning the char pointer builds a new string that stops at this zero, so that it doesn't end
// up in the JSON.
std::string ToBase64(const ZAVOEncryption::Key& key) {
    std::string text(sodium_base64_ENCODED_LEN(key.size(), sodium_base64_VARIANT_ORIGINAL), '\0');
    return sodium_bin2base64(text.data(), text.size(), key.data(), key.size(), sodium_base64_VARIANT_ORIGINAL);
}

int32_t Number(const JsonValue& value) {
    return static_cast<int32_t>(value.AsInt());
}

// Clients get the request back, with which they can ask for the same match again.
std::shared_ptr<CcgRpc::RetryInfo> DescribeRequest(const MatchRequest& request) {
    auto info = std::make_shared<CcgRpc::RetryInfo>();
    info->set_player_deck_id(request["deckId"].AsInt());
    info->set_match_type(static_cast<int32_t>(request.Type));
    info->set_match_mode(static_cast<int32_t>(request.Mode));
    info->set_ai_difficulty(Number(request["aiDifficulty"]));
    info->set_region(request["region"].AsText());
    info->set_match_seed(Number(request["matchSeed"]));
    info->set_arena_match_order_index(Number(request["arenaMatchOrderIndex"]));
    info->set_friend_ouid(request["friendOuid"].AsText());
    // Calling mutable_campaign_match_info creates the sub-message even if nothing is set in it. It
    // is therefore called only for requests with story data, and stays unset for the others.
    if (const JsonValue& story = request["campaignData"]; !story.IsNull()) {
        CcgRpc::CampaignMatchInfo& storyMatch = *info->mutable_campaign_match_info();
        storyMatch.set_chapter_event_id(Number(story["chapterEventId"]));
        storyMatch.set_is_mastery(story["isMastery"].AsBool());
        storyMatch.set_scenario_name(story["scenarioName"].AsText());
        storyMatch.set_intro_choice(Number(story["introChoice"]));
    }
    return info;
}

// True for matches whose scenario the client chooses: those of stories, and all of testers against the computer.
bool MayNameScenario(const HostedMatch::Player& player) {
    return player.Request.Mode == MatchMode::Campaign || (player.MayCheat && player.Request.Type == MatchType::Solo);
}

// Story matches name theirs, and so do bosses and featured matches of the arena.
int32_t FindScenarioId(const HostedMatch::Player& player) {
    // The arena goes before the request, and a featured match before an ordinary scenario; 0 means
    // none. With hashes 0 and 77 the result is 77, whatever scenario the request names.
    for (int32_t ofArena : {player.Arena.featuredMatchTypeHash, player.Arena.scenarioTypeHash}) {
        if (ofArena)
            return ofArena;
    }
    const std::string name = player.Request["campaignData"]["scenarioName"].AsText();
    // A name from a player who may not choose is ignored, not refused: the match then starts
    // without a scenario.
    return name.empty() || !MayNameScenario(player) ? UniqueResourceId::InvalidResourceId_
                                                    : UniqueResourceId::FromName(name).Id;
}

// Describes the computer from the data of the player it faces, so it needs the human's seat.
// Difficulty is empty where the scenario decides; Normal then only fills the field that the choice
// of a deck reads.
MatchPlayers::Role RoleOfComputer(const HostedMatch::Player& against) {
    return {.Scenario = GameManager::Instance().FindScenario(FindScenarioId(against)),
            .DeckId = against.Arena.deckTypeHash,
            .OpponentId = against.Arena.avatarTypeHash,
            .Difficulty = against.Difficulty.value_or(DeckDifficulty::Normal),
            .IsForEvent = against.IsDeckForEvent,
            .HasDrafted = against.Request.Mode == MatchMode::VersusArena};
}

}  // namespace

// The port is read here because the body moves the door into the host at its end.
HostedMatch::HostedMatch(std::shared_ptr<TcpNetworkServer> door, const std::array<Player, 2>& players)
    : _id(Random::Guid()), _port(door->Port()), _players(players) {
    const Player& first = _players[0];
    // Only testers may choose the seed, because whoever knows it knows both decks.
    const int32_t seed = first.MayCheat ? Number(first.Request["matchSeed"]) : 0;
    MatchConfiguration::StartInfo start;
    // A seed of 0 counts as no wish, so testers who send none get a random match like everybody
    // else.
    start.RandomNumberGenerator = Make<RandomIntegerGenerator>(seed ? seed : Random::Below(INT32_MAX));
    start.ScenarioId = FindScenarioId(first);
    if (auto lanes = ArenaRuns::FindLanes(first.Arena); !lanes.empty())
        MatchConfiguration::AddCustomLanesToStartInfo(lanes, {}, {}, {}, start);
    start.MatchMode = first.Request.Mode;
    start.MatchType = first.Request.Type;
    if (_players[1].Ouid.empty()) {
        // Draws from the match's own generator, so a chosen seed also repeats these draws. Any
        // draw added or removed here shifts those that follow, and the same seed then gives
        // another match.
        _players[1].Description = MatchPlayers::MakeComputer(RoleOfComputer(first), *start.RandomNumberGenerator);
        // Clients show a rank for both. It plays as well as the player's rank asks for, but has no position at the top.
        _players[1].Rank = first.Rank;
        _players[1].LegendRank = ::RankLadders::NoPosition;
    }
    // UserAt copies the descriptions and ranks, so the computer's seat must be filled in before
    // this.
    start.Users = {UserAt(0), UserAt(1)};
    _host.SetUseChallengeTurnTimers(start.MatchType == MatchType::Challenge &&
                                    first.Request["useChallengeTurnTimers"].AsBool());
    _host.Start(std::move(door), start);
}

// The request id doubles as the secret key by which the host finds the player again, in
// IsConnected and IdOf. The computer's is empty. Only the computer's seat carries a difficulty,
// and it is the one stored with the human.
MatchConfiguration::User HostedMatch::UserAt(size_t seat) const {
    const Player& player = _players[seat];
    const SeatKeys& keys = _keys[seat];
    const bool isComputer = player.Ouid.empty();
    return {.EncryptionKey = {keys.Players.begin(), keys.Players.end()},
            .ObserverEncryptionKey = {keys.Spectators.begin(), keys.Spectators.end()},
            .Type = isComputer ? PlayerType::AiOpponent : PlayerType::Normal,
            .SecretKey = player.RequestId,
            .CustomDeck = player.Description,
            .RetryInfo = isComputer ? nullptr : DescribeRequest(player.Request),
            .Difficulty = isComputer ? _players[0].Difficulty : std::nullopt,
            .Rank = player.Rank,
            .LegendRank = player.LegendRank,
            .AllowTP = player.MayCheat};
}

void HostedMatch::Update() {
    _host.Update();
    // Runs after the host's update, to see the connections as that has left them. The accounts
    // come from _players, so FindSeat finds a seat for them.
    std::erase_if(_missedBy, [this](const std::string& ouid) { return IsConnected(_players[FindSeat(ouid)]); });
}

bool HostedMatch::TakeResult() {
    // The exchange must stand last: it is reached only when the match has begun and is over.
    // Placed earlier, a call during the match would use up the result.
    if (!IsOver() || !_host.HasBegun || std::exchange(_isResultTaken, true))
        return false;
    for (const Player& player : _players) {
        if (!player.Ouid.empty() && !IsConnected(player))
            _missedBy.insert(player.Ouid);
    }
    return true;
}

bool HostedMatch::IsConnected(const Player& player) const {
    const PlayerServiceClient* client = _host.Connections.FindPlayer(player.RequestId);
    return client && client->GetConnectionStatus() == PlayerServiceClient::ConnectionStatus::Connected;
}

// Returns 2, the number of seats, for an unknown account. The empty one is caught separately, as
// it would otherwise match the computer's seat. Functions that index with the result need an
// account for which HasPlayer is true.
size_t HostedMatch::FindSeat(const std::string& ouid) const {
    auto player = std::ranges::find(_players, ouid, &Player::Ouid);
    return ouid.empty() ? _players.size() : static_cast<size_t>(player - _players.begin());
}

// Seat 0 gives 1 and seat 1 gives 0. Against the computer the result is empty.
std::string HostedMatch::OpponentOf(const std::string& ouid) const {
    return _players[1 - FindSeat(ouid)].Ouid;
}

bool HostedMatch::HasWon(const std::string& ouid) const {
    // The winner's id is checked first, so that after a draw an invalid id can't count as a win.
    return _host.WinnerId.IsValid() && IdOf(ouid) == _host.WinnerId;
}

bool HostedMatch::HasPlayed(const std::string& ouid) const {
    auto isUsed = [id = IdOf(ouid)](const ServerCard& card) {
        return card.QueryGameJournalCount(id, CardJournal::Played) > 0 ||
               card.QueryGameJournalCount(id, CardJournal::Attacked) > 0;
    };
    return !_host.CardCatalog->GatherCardList(isUsed).empty();
}

std::vector<CardSubtype> HostedMatch::ColorsOf(const Player& player) const {
    const bool isComputer = player.Ouid.empty();
    // The host knows players by their requests, and the computer has none: it is whoever is not the other player.
    const PlayerUniqueId known = IdOf(isComputer ? _players[0].Ouid : player.Ouid);
    // The comparison is turned round for the computer. For a human, the state whose id equals the
    // known one fits; for the computer, the known id is the human's, and the state with a
    // different id fits.
    auto state = std::ranges::find_if(
        _host.Players, [&](const PlayerState* candidate) { return (candidate->NetId == known) != isComputer; });
    // An empty list means that the host has no such player, while a deck without colors counts as
    // Neutral below.
    if (state == _host.Players.end())
        return {};
    const std::vector<CardSubtype>& colors = (*state)->StartingDeckColors;
    return colors.empty() ? std::vector{CardSubtype::Neutral} : colors;
}

Ptr<Scenario> HostedMatch::FindScenario() const {
    return GameManager::Instance().FindScenario(FindScenarioId(_players[0]));
}

std::map<int32_t, int32_t> HostedMatch::QuestProgressOf(const std::string& ouid) const {
    std::map<int32_t, int32_t> progress;
    for (const ActiveQuest& quest : _host.ActiveQuests) {
        if (quest.Owner == IdOf(ouid) && quest.GetValueAddedDuringMatch() > 0)
            progress[quest.Quest->ResourceId.Id] = quest.GetValueAddedDuringMatch();
    }
    return progress;
}

void HostedMatch::Concede(const std::string& ouid) {
    CcgRpc::Interrupt interrupt;
    interrupt.set_type(CcgRpc::CONCEDE);
    _host.OnInterrupt(interrupt, IdOf(ouid));
}

PlayerUniqueId HostedMatch::IdOf(const std::string& ouid) const {
    return _host.GetPlayerUnqiueId(_players[FindSeat(ouid)].RequestId);
}

// The avatar is that of the seat opposite. The address is always the local machine, so the client
// has to run there, too.
JsonValue HostedMatch::Invite(size_t seat, const ZAVOEncryption::Key& key, const std::string& requestId) const {
    return JsonValue()
        .Set("encryptionKeyBase64", ToBase64(key))
        .Set("requestId", requestId)
        .Set("ip", "127.0.0.1")
        .Set("port", _port)
        .Set("opponentAvatarName", MatchPlayers::AvatarOf(_players[1 - seat].Description))
        .Set("matchId", _id);
}

// Hands out the same key and request id at every call, so a player can be invited again after
// losing the connection.
JsonValue HostedMatch::InvitePlayer(const std::string& ouid) const {
    const size_t seat = FindSeat(ouid);
    return Invite(seat, _keys[seat].Players, _players[seat].RequestId);
}

JsonValue HostedMatch::InviteSpectator(const std::string& watchedOuid, const Spectator& spectator, Sight sight) {
    // The first invitation of an account creates its key, and later ones reuse it, even for
    // another seat or sight. The host can thus recognize the spectator.
    std::string& key = _spectatorKeys[spectator.Ouid];
    if (key.empty())
        key = Random::Guid();
    _host.Connections.InviteObserver({.SecretKey = key,
                                      .UserName = spectator.Name,
                                      .PlayerUid = IdOf(watchedOuid).Id,
                                      .IsDual = sight == Sight::BothHands});
    // Uses the spectators' key of the watched seat, not the players' key, together with the
    // spectator's own request id.
    return Invite(FindSeat(watchedOuid), _keys[FindSeat(watchedOuid)].Spectators, spectator.RequestId)
        .Set("spectatorId", key);
}

}  // namespace LocalServer
