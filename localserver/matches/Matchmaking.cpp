#include <algorithm>
#include <array>
#include <memory>
#include <vector>

#include "base/Lists.h"
#include "base/Random.h"
#include "base/Stopwatch.h"
#include "config/GameManager.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/matches/ArenaRuns.h"
#include "localserver/matches/EventRuns.h"
#include "localserver/matches/RankStandings.h"
#include "localserver/matches/RunningMatches.h"
#include "localserver/matches/Spectators.h"
#include "localserver/progress/StoryProgress.h"
#include "localserver/social/Relations.h"

namespace LocalServer {

// Who asks for a match against others waits for another player, and plays the computer when nobody comes. All other
// matches against the computer begin at once.

namespace {

constexpr int64_t SecondsToRefresh = 5;
// In seconds. A client that has not refreshed its request for so long is gone.
constexpr int64_t SecondsToForget = 6 * SecondsToRefresh;
// In seconds. A friend who has lost the connection may come back within this time.
constexpr int64_t SecondsToMissAFriend = 10;
// In seconds. So long a player waits for others before the computer sits down.
constexpr int64_t PatienceAlone = 5;
// Leaves time to somebody who is still choosing a deck.
constexpr int64_t PatienceInCompany = 30;

JsonValue Done() {
    return JsonValue();
}

// Matches need all of the content, not only what clients show.
void LoadRules() {
    GameManager& content = GameManager::Instance();
    if (!content.Config)
        content.InitializeForSim();
    content.Config->EnsureFullConfigurationLoad();
}

class Matchmaker {
public:
    Matchmaker(LocalBackend& backend, std::shared_ptr<RunningMatches> matches)
        : _backend(backend), _matches(std::move(matches)) {}

    JsonValue Reserve(const Action& action);
    JsonValue Add(const Action& action);
    JsonValue Refresh(const Action& action);
    JsonValue Cancel(const Action& action);
    JsonValue AnswerChallenge(const Action& action);
    JsonValue Rejoin(const Action& action);
    JsonValue DenyRejoin(const Action& action);

    void Update();

private:
    using Player = HostedMatch::Player;
    struct WaitingPlayer : Player {
        Stopwatch SinceAsked = Stopwatch::StartNew();
        Stopwatch SinceHeard = Stopwatch::StartNew();
        // When the friend who is challenged was last connected.
        Stopwatch SinceFriendSeen = Stopwatch::StartNew();
        // Until the client refreshes the request: it may have been started anew.
        bool WasAway = false;
        // What the friend's answer names: the request's own id lets players into the match.
        std::string ChallengeId = Random::Guid();
    };

    static bool IsFor(const Player& player, MatchType type) { return player.Request.Type == type; }
    static bool IsFor(const Player& player, MatchMode mode) { return player.Request.Mode == mode; }
    static bool FitTogether(const Player& a, const Player& b);

    // The one whose id the action names, if it is the player's own.
    std::vector<WaitingPlayer>::iterator FindRequest(const Action& action);
    void ForgetRequestOf(const std::string& ouid);
    bool HasRightOpponent(const Player& player) const;
    bool HasReachedStory(const Player& player) const;
    ResultCode Check(const Player& player) const;
    ResultCode CheckChallenge(const Player& player) const;
    void Challenge(const WaitingPlayer& player);
    void EndLostChallenges();
    void Send(const std::string& from, const std::string& to, const std::string& type,
              const std::string& challengeId = {});

    // For how long the player waits for others, in seconds; 0 in matches without others.
    int64_t PatienceOf(const Player& player) const;
    bool StartNextMatch();
    void Start(const std::array<Player, 2>& players);

    LocalBackend& _backend;
    // One of each account, in the order in which they came. Those without a request have only reserved its id.
    std::vector<WaitingPlayer> _waiting;
    const std::shared_ptr<RunningMatches> _matches;
};

// --- Requests ---

JsonValue Matchmaker::Reserve(const Action& action) {
    LoadRules();
    ForgetRequestOf(action.Ouid);
    _waiting.push_back({{.Ouid = action.Ouid, .RequestId = Random::Guid()}});
    return JsonValue().Set("requestId", _waiting.back().RequestId).Set("errorType", 0);
}

std::vector<Matchmaker::WaitingPlayer>::iterator Matchmaker::FindRequest(const Action& action) {
    return std::ranges::find_if(_waiting, [&](const Player& player) {
        return player.Ouid == action.Ouid && player.RequestId == action.Body["requestId"].AsText();
    });
}

JsonValue Matchmaker::Add(const Action& action) {
    auto player = FindRequest(action);
    if (player == _waiting.end())
        return LocalBackend::Failure(ResultCode::MatchFailedReservationFetch);
    const auto request = MatchRequest::Read(action.Body);
    if (!request)
        return LocalBackend::Failure(ResultCode::BadParameters);
    const auto deck = MatchPlayers::FindDeck(_backend, action.Ouid, *request);
    if (!deck)
        return LocalBackend::Failure(ResultCode::MatchDeckNotFound);
    if (!deck->IsValid)
        return LocalBackend::Failure(ResultCode::MatchDeckInvalid);

    // Anew, because an earlier request by the same id may have been for an arena's opponent.
    WaitingPlayer asking{{.Ouid = action.Ouid, .RequestId = player->RequestId, .Request = *request}};
    asking.Description = MatchPlayers::Describe(_backend, action.Ouid, deck->Deck);
    asking.MayCheat = _backend.AccountOf(action.Ouid).allowTP;
    asking.Device = _backend.AccountOf(action.Ouid).device;
    if (auto ladder = RankStandings::LadderOf(request->Mode); !ladder.empty()) {
        const RankStandings ranks(_backend, action.Ouid);
        asking.Rank = ranks.RankOn(ladder);
        asking.LegendRank = ranks.PositionOn(ladder);
    }
    if (ResultCode refusal = Check(asking); refusal != ResultCode::Ok)
        return LocalBackend::Failure(refusal);
    if (IsFor(asking, MatchMode::SoloArena)) {
        const auto match = ArenaRuns::FindMatch(_backend, action.Ouid, action.Body["arenaMatchOrderIndex"].AsInt());
        if (!match)
            return LocalBackend::Failure(ResultCode::BadParameters);
        asking.Arena = *match;
    }
    if (IsFor(asking, MatchMode::VersusArena))
        asking.Arena.avatarTypeHash = ArenaRuns::FindRival(_backend, action.Ouid);
    asking.Difficulty = MatchPlayers::FindDifficulty(_backend, action.Ouid, *request);
    asking.IsDeckForEvent = deck->Deck.eventId.has_value();

    *player = asking;
    PlayerDecks(_backend, action.Ouid).PutFirst(action.Body["deckId"].AsInt());
    Challenge(asking);
    return JsonValue()
        .Set("requestId", asking.RequestId)
        .Set("poolName", action.Body["region"].AsText() + "-" + std::to_string(static_cast<int>(request->Mode)))
        .Set("estimatedWaitSeconds", PatienceOf(asking))
        .Set("refreshPeriodSeconds", SecondsToRefresh);
}

// On the ladder a player meets whomever the backend finds, and can choose neither the computer nor a friend.
bool Matchmaker::HasRightOpponent(const Player& player) const {
    switch (player.Request.Mode) {
        case MatchMode::VersusBattle:
        case MatchMode::VersusArena:
            return IsFor(player, MatchType::Multi);
        case MatchMode::Campaign:
        case MatchMode::SoloArena:
            return IsFor(player, MatchType::Solo);
        case MatchMode::EventBattle:
            return IsFor(player, EventRuns::IsSolo(_backend, player.Ouid) ? MatchType::Solo : MatchType::Multi);
        default:
            return true;
    }
}

ResultCode Matchmaker::Check(const Player& player) const {
    if (RankStandings(_backend, player.Ouid).IsSeasonOver())
        return ResultCode::SeasonRolloverRequired;
    if (!HasRightOpponent(player))
        return ResultCode::BadParameters;
    if (IsFor(player, MatchType::Challenge))
        return CheckChallenge(player);
    const bool isReached = !IsFor(player, MatchMode::Campaign) || HasReachedStory(player);
    return isReached ? ResultCode::Ok : ResultCode::BadParameters;
}

ResultCode Matchmaker::CheckChallenge(const Player& player) const {
    const std::string other = player.Request["friendOuid"].AsText();
    if (!Relations(_backend).Has(Relations::Kind::Friend, player.Ouid, other))
        return ResultCode::BadParameters;
    // A blocked player is not told so: the other one just seems to be busy.
    const bool isFree =
        Relations(_backend).MayReach(player.Ouid, other) && !_matches->Find(other) && _backend.IsConnected(other);
    return isFree ? ResultCode::Ok : ResultCode::ChallengeFriendInMatch;
}

bool Matchmaker::HasReachedStory(const Player& player) const {
    const JsonValue& story = player.Request["campaignData"];
    return StoryProgress(_backend, player.Ouid, story["isMastery"].AsBool())
        .MayPlay(static_cast<int32_t>(story["chapterEventId"].AsInt()), story["scenarioName"].AsText());
}

JsonValue Matchmaker::Refresh(const Action& action) {
    const HostedMatch* match = _matches->Find(action.Ouid);
    if (match && match->InvitePlayer(action.Ouid)["requestId"] == action.Body["requestId"])
        return JsonValue().Set("gameReadyPlayerClient", match->InvitePlayer(action.Ouid));
    auto player = FindRequest(action);
    if (player == _waiting.end())
        return LocalBackend::Failure(ResultCode::MatchRefreshFailed);
    player->SinceHeard.Restart();
    player->WasAway = false;
    return JsonValue().Set("estimatedWaitSeconds", PatienceOf(*player));
}

JsonValue Matchmaker::Cancel(const Action& action) {
    // When the match was found in the meantime, it can't be cancelled: the opponent would have a result without a
    // match.
    const HostedMatch* match = _matches->Find(action.Ouid);
    if (match && match->InvitePlayer(action.Ouid)["requestId"] == action.Body["requestId"])
        return LocalBackend::Failure(ResultCode::MatchFailedCancel);
    // The call may be late, and mean an earlier request.
    const std::string requestId = action.Body["requestId"].AsText();
    if (std::erase_if(_waiting, [&](const Player& player) {
            return player.Ouid == action.Ouid && (requestId.empty() || player.RequestId == requestId);
        }) == 0)
        return Done();
    // A client that still waits sends no "cancel" to the friend, so the backend does.
    if (std::string other = action.Body["friendOuid"].AsText(); Relations(_backend).MayReach(action.Ouid, other))
        Send(action.Ouid, other, "cancel");
    return Done();
}

// --- Challenges ---

void Matchmaker::Send(const std::string& from, const std::string& to, const std::string& type,
                      const std::string& challengeId) {
    _backend.Push(to, "challenge",
                  JsonValue().Set("ouid", from).Set("type", type).Set("challengeId", challengeId).Write());
}

void Matchmaker::Challenge(const WaitingPlayer& player) {
    if (!IsFor(player, MatchType::Challenge))
        return;
    // If the friend has asked first, this request is the answer, and there is nothing to send.
    bool isAnswer = std::ranges::any_of(_waiting, [&](const Player& other) { return FitTogether(player, other); });
    if (!isAnswer)
        Send(player.Ouid, player.Request["friendOuid"].AsText(), "request", player.ChallengeId);
}

// Tells one side of a challenge when the other one has closed the game and can no longer say so itself.
void Matchmaker::EndLostChallenges() {
    std::erase_if(_waiting, [this](WaitingPlayer& player) {
        if (!IsFor(player, MatchType::Challenge))
            return false;
        const std::string other = player.Request["friendOuid"].AsText();
        if (_backend.IsConnected(other))
            player.SinceFriendSeen.Restart();
        const bool hasLeft = player.SinceHeard.ElapsedSeconds() > SecondsToForget;
        const bool isAlone = player.SinceFriendSeen.ElapsedSeconds() > SecondsToMissAFriend;
        if (hasLeft)
            Send(player.Ouid, other, "cancel");
        else if (isAlone)
            Send(other, player.Ouid, "busy");
        return hasLeft || isAlone;
    });
}

JsonValue Matchmaker::AnswerChallenge(const Action& action) {
    constexpr std::string_view Answers[] = {"accept", "decline", "busy", "locked", "cancel"};
    std::string to = action.Body["friendOuid"].AsText();
    std::string type = action.Body["type"].AsText();
    if (!Relations(_backend).MayReach(action.Ouid, to) || std::ranges::find(Answers, type) == std::end(Answers))
        return LocalBackend::Failure(ResultCode::BadParameters);
    // The same friend may have sent another challenge since, which this answer is not about.
    const std::string challengeId = action.Body["challengeId"].AsText();
    if (challengeId.empty() || Lists::Contains(_waiting, challengeId, &WaitingPlayer::ChallengeId))
        Send(action.Ouid, to, type);
    return Done();
}

// --- Matches ---

// A client that has just started, or asks for another match, waits for nothing that it asked for before.
void Matchmaker::ForgetRequestOf(const std::string& ouid) {
    std::erase_if(_waiting, [&](const Player& player) {
        if (player.Ouid != ouid)
            return false;
        if (IsFor(player, MatchType::Challenge))
            Send(ouid, player.Request["friendOuid"].AsText(), "cancel");
        return true;
    });
}

JsonValue Matchmaker::Rejoin(const Action& action) {
    ForgetRequestOf(action.Ouid);
    const Account& account = _backend.AccountOf(action.Ouid);
    if (HostedMatch* match = _matches->Find(action.Ouid)) {
        match->SetDevice(action.Ouid, account.device);
        return JsonValue().Set("gameReadyPlayerClient", match->InvitePlayer(action.Ouid));
    }
    return JsonValue()
        .Set("hasMissedEnd", _matches->TakeMissedEnd(action.Ouid))
        .Set("wasEndSeenElsewhere", !account.lastMatchDevice.empty() && account.lastMatchDevice != account.device)
        .Set("isLastDecided", account.isLastMatchDecided)
        .Set("lastResult", account.lastMatchResult);
}

JsonValue Matchmaker::DenyRejoin(const Action& action) {
    HostedMatch* match = _matches->Find(action.Ouid);
    const std::string denied = action.Request.Parameter("matchId");
    if (match && (denied.empty() || match->Id() == denied))
        match->Concede(action.Ouid);
    return Done();
}

void Matchmaker::Update() {
    EndLostChallenges();
    std::erase_if(_waiting, [](const auto& player) { return player.SinceHeard.ElapsedSeconds() > SecondsToForget; });
    for (WaitingPlayer& player : _waiting)
        player.WasAway |= !_backend.IsConnected(player.Ouid);
    while (StartNextMatch()) {
    }
    _matches->Update();
}

bool Matchmaker::FitTogether(const Player& a, const Player& b) {
    if (a.Ouid == b.Ouid || b.Request.IsEmpty() || !IsFor(b, a.Request.Type))
        return false;
    if (IsFor(a, MatchType::Challenge))
        return a.Request["friendOuid"].AsText() == b.Ouid && b.Request["friendOuid"].AsText() == a.Ouid;
    return IsFor(b, a.Request.Mode);
}

int64_t Matchmaker::PatienceOf(const Player& player) const {
    if (!IsFor(player, MatchType::Multi))
        return 0;
    const bool mayOthersCome = std::ranges::any_of(_backend.State().accounts, [&](const auto& account) {
        const std::string& other = account.first;
        // Who has lost the connection while waiting may soon be back.
        const bool isThere = _backend.IsConnected(other) || Lists::Contains(_waiting, other, &Player::Ouid);
        return other != player.Ouid && isThere && !_matches->Find(other);
    });
    return mayOthersCome ? PatienceInCompany : PatienceAlone;
}

bool Matchmaker::StartNextMatch() {
    for (size_t i = 0; i < _waiting.size(); i++) {
        const WaitingPlayer player = _waiting[i];
        if (player.Request.IsEmpty())
            continue;
        if (IsFor(player, MatchType::Solo)) {
            Start({player, {}});
            return true;
        }
        auto isOpponent = [&](const WaitingPlayer& candidate) {
            return FitTogether(player, candidate) && !player.WasAway && !candidate.WasAway;
        };
        auto other = std::find_if(_waiting.begin() + static_cast<ptrdiff_t>(i) + 1, _waiting.end(), isOpponent);
        if (other != _waiting.end()) {
            Start({player, *other});
            return true;
        }
        if (IsFor(player, MatchType::Multi) && !player.WasAway &&
            player.SinceAsked.ElapsedSeconds() >= static_cast<double>(PatienceOf(player))) {
            Start({player, {}});
            return true;
        }
    }
    return false;
}

void Matchmaker::Start(const std::array<Player, 2>& players) {
    std::erase_if(_waiting, [&](const Player& waiting) {
        return waiting.Ouid == players[0].Ouid || waiting.Ouid == players[1].Ouid;
    });
    _matches->Start(players);
}

const BackendPart matchmaking([](LocalBackend& backend) {
    auto matches = std::make_shared<RunningMatches>(backend);
    Spectators::Connect(backend, matches);
    auto matchmaker = std::make_shared<Matchmaker>(backend, matches);
    auto add = [&](std::string_view name, JsonValue (Matchmaker::*answer)(const Action& action)) {
        backend.ForPlayers(EndpointType::Matching, name,
                           [matchmaker, answer](const Action& action) { return (*matchmaker.*answer)(action); });
    };
    add("reserve", &Matchmaker::Reserve);
    add("add", &Matchmaker::Add);
    add("refresh", &Matchmaker::Refresh);
    add("cancel", &Matchmaker::Cancel);
    add("respondchallenge", &Matchmaker::AnswerChallenge);
    add("rejoin", &Matchmaker::Rejoin);
    add("rejoindeny", &Matchmaker::DenyRejoin);
    backend.InEachStep([matchmaker] { matchmaker->Update(); });
    backend.HasMatches = [matches] { return matches->HasAny(); };
    backend.HasFoundNobody = [matches](const std::string& ouid) {
        const HostedMatch* match = matches->Find(ouid);
        return match && match->OpponentOf(ouid).empty() && match->Players()[0].Request.Type == MatchType::Multi;
    };
});

}  // namespace

}  // namespace LocalServer
