/*
 * Posts the player's state to the presence service, and answers questions about anybody's state
 * from one table of statuses. Setters change only `_requestedState`; `EachFrame` compares it with
 * `_currentState` and posts when they differ or a refresh is due, and `HandlePosted` notes what
 * was accepted or starts the rate limiter. `_post` stands for the one post whose answer still
 * counts. Nothing is posted before `SetEndpoints`, nor after `GoOffline` until the endpoint is set
 * again.
 */
#include "services/core/social/Presence.h"

#include <algorithm>
#include <array>
#include <utility>

#include "base/Format.h"
#include "base/Text.h"
#include "engine/Engine.h"
#include "engine/device/Device.h"
#include "services/core/ServicePlace.h"
#include "services/core/auth/OrvoAuthUtilities.h"
#include "services/core/social/SocialRequest.h"

static const ServicePlaceOf<Presence> presencePlace(ServiceEnum::Presence, &ServicesManager::Presence);

struct PostPresenceBody {
    DESCRIBED(PostPresenceBody)

    std::string product_id{OrvoAuthUtilities::ProductId_};
    // For players who are offline, too: their friends read `custom_data`.
    std::string player_status = "online";
    // Stays empty; `PostPresence` fills in `custom_data` alone.
    std::string main_game_status;
    std::string custom_data;
};

struct PostPresenceResponse {
    DESCRIBED(PostPresenceResponse)

    struct Response {
        DESCRIBED(Response)

        // In seconds.
        std::optional<int32_t> time_to_expire;
    };
    std::string message;
    int32_t code = 0;
    Response response;
};

struct GetPresenceResponse {
    DESCRIBED(GetPresenceResponse)

    struct Response {
        DESCRIBED(Response)

        std::string status;
    };
    std::string message;
    Response response;
};

namespace {

// `Match` leaves out matches against other players, so a question about any match must look at
// both values.
enum Activity : uint8_t { Other, Match, MatchOfPlayers, Observing };
struct StatusRow {
    std::string_view Suffix;
    Activity Activity;
};
// In the order of UserPresence. Two of them share the text "observingamatch".
constexpr std::array<StatusRow, static_cast<size_t>(Presence::UserPresence::Count)> Statuses{{
    {"offline", Other},
    {"online", Other},
    {"idle", Other},
    {"donotdisturb", Other},
    {"inmatch", Match},
    {"vsmatch", MatchOfPlayers},
    {"loggingin", Other},
    {"drafting.versusdeck", Other},
    {"drafting.solodeck", Other},
    {"practicing", Match},
    {"battling.versusarena", MatchOfPlayers},
    {"battling.soloarena", Match},
    {"instore", Other},
    {"rewards", Other},
    {"watchingmovie", Other},
    {"battling.gauntlet", Match},
    {"observingabattleingauntlet", Observing},
    {"observingapracticematch", Observing},
    {"observingastorymatch", Observing},
    {"observingapvparenamatch", Observing},
    {"observingaarenamatch", Observing},
    {"observingamatch", Observing},
    {"observingamatch", Observing},
    {"battlinginastorymatch", Match},
    {"battling.friend", MatchOfPlayers},
    {"battling.event", MatchOfPlayers},
    {"observingevent", Observing},
    {"battling.casual", MatchOfPlayers},
    {"observingacasualmatch", Observing},
}};

const StatusRow& RowOf(Presence::UserPresence status) {
    // A negative value becomes a huge index, so it gets the offline row just as one past the end
    // does.
    auto index = static_cast<size_t>(status);
    return index < Statuses.size() ? Statuses[index] : Statuses[0];
}

}  // namespace

DESCRIBE(Presence) {}
DESCRIBE(Presence::State, Status, DoNotDisturb, DisallowSpectators, BuildSetId, MatchId);
DESCRIBE(PostPresenceBody, product_id, player_status, main_game_status, custom_data);
DESCRIBE(PostPresenceResponse::Response, time_to_expire);
DESCRIBE(PostPresenceResponse, message, code, response);
DESCRIBE(GetPresenceResponse::Response, status);
DESCRIBE(GetPresenceResponse, message, response);

// --- Anybody's ---

bool Presence::IsInAMatch(const State& state) {
    // `practicing` is a match only here; `battling_friend` is one here and in `IsInMPMatch`.
    return RowOf(state.Status).Activity == Match || IsInMPMatch(state);
}

bool Presence::IsInMPMatch(const State& state) {
    return RowOf(state.Status).Activity == MatchOfPlayers;
}

bool Presence::IsObserving(const State& state) {
    return RowOf(state.Status).Activity == Observing;
}

bool Presence::CanAcceptChallenge(const State& state) {
    if (IsOffline(state))
        return ServicesManager::AllowTP();
    // The `DoNotDisturb` flag is not looked at here; `CanBeSentChallenge` adds it.
    return state.Status == UserPresence::online || state.Status == UserPresence::idle;
}

std::string_view Presence::GetUserPresenceLocKeySuffix(UserPresence status) {
    return RowOf(status).Suffix;
}

Presence::UserPresence Presence::FindUserPresenceFromSuffix(std::string_view suffix) {
    // The first row wins: "observingamatch" gives `observingaversusmatch`, even when it was
    // written for `observingamatch`. Both count as observing.
    auto row = std::ranges::find_if(
        Statuses, [&](const StatusRow& status) { return Text::EqualIgnoringCase(status.Suffix, suffix); });
    return row == Statuses.end() ? UserPresence::offline : static_cast<UserPresence>(row - Statuses.begin());
}

// --- The player's own ---

void Presence::Created() {
    // The engine gets the request to wait for; friends could otherwise see the old state until it
    // expires.
    Engine::OnBeforeQuit->Add(this, [this] { Engine::WaitBeforeEnd(GoOffline()); });
}

void Presence::SetEndpoints(const std::string& beamEndpoint, const Ptr<AuthData>& authData) {
    _endpoint = beamEndpoint + "presence/v1";
    _requestedState.BuildSetId = authData->buildSetId;
    // After a refused post the last session had to wait; this one need not.
    _rateLimiter.StopBlocking();
}

void Presence::EachFrame() {
    // Changes made while posting is held back are not lost: they stay in `_requestedState`, and
    // the next post carries the latest of them.
    if (_endpoint.empty() || _post.IsExpecting() || _rateLimiter.IsBlocking() || !OrvoAuthUtilities::IsFullAccount())
        return;
    // Zero ticks mean that nothing has been accepted yet; such a time lies in the past and would
    // otherwise count as due.
    const bool isDueAgain = _refreshTime.Ticks != 0 && DateTime::SteadyUtcNow() > _refreshTime;
    if (_currentState != _requestedState || isDueAgain)
        _post.Keep(PostPresence(_requestedState));
}

Ptr<HttpRequest> Presence::PostPresence(const State& state) {
    PostPresenceBody body;
    body.custom_data = Json::Write(state, HTTPUtils::BodyForm);
    // `state` is copied, as `_requestedState` can change before the answer comes. When the post
    // has been given up meanwhile, the ticket is false and the answer is dropped.
    auto answered = [this, state, ticket = _post.Expect()](const std::optional<std::string>& answer) {
        if (ticket)
            HandlePosted(state, answer);
    };
    return SocialRequest::Send({.Url = _endpoint + "/presence",
                                .Method = "POST",
                                .Headers = {{"content-type", "application/json"}},
                                .Body = Json::Write(body, HTTPUtils::BodyForm)},
                               answered);
}

void Presence::HandlePosted(const State& state, const std::optional<std::string>& answer) {
    // Needed after success and failure alike, or `EachFrame` would go on waiting for this post.
    _post.GiveUp();
    auto accepted = SocialRequest::Read<PostPresenceResponse>(answer);
    // An answer without an expiry time counts as refused. `_currentState` and `_refreshTime` stay
    // as they were, so `EachFrame` tries again after the block.
    if (!accepted || !accepted->response.time_to_expire)
        return _rateLimiter.StartBlocking("Presence");
    int32_t timeToExpire = *accepted->response.time_to_expire;
    Log::Info(Format("Post Presence ({0}): {1}, {2}", state.Status, accepted->message, timeToExpire));
    _rateLimiter.StopBlocking();
    // The posted state, not the requested one: a change made meanwhile still differs and goes out
    // next.
    _currentState = state;
    constexpr int32_t ShortestPause = 1;
    // Posts again at half time, before the state expires: 60 seconds give 30, while 1 gives 0 and
    // is raised to 1.
    _refreshTime = DateTime::SteadyUtcNow() + TimeSpan::FromSeconds(std::max(ShortestPause, timeToExpire / 2));
}

// --- Ways out ---

void Presence::Abort() {
    _post.GiveUp();
    // Equal states and no refresh time leave `EachFrame` nothing to post until something is set
    // again.
    _currentState = _requestedState = State();
    _onPauseStatus = UserPresence::offline;
    _refreshTime = {};
}

Ptr<HttpRequest> Presence::GoOffline() {
    Abort();
    Ptr<HttpRequest> last;
    if (!_endpoint.empty() && OrvoAuthUtilities::IsFullAccount())
        last = PostPresence(State());
    // Cleared only now, because `PostPresence` builds its address from it.
    _endpoint.clear();
    // The call goes on, but its answer must not reach the next session.
    _post.GiveUp();
    return last;
}

void Presence::Paused(bool paused) {
    if (Device::Platform() == PlatformKind::Desktop || _endpoint.empty() || !OrvoAuthUtilities::IsFullAccount())
        return;
    if (paused) {
        _post.GiveUp();
        // A player in `inmatch` has that status put aside, and `offline` is posted at once,
        // without waiting for `EachFrame` or the rate limiter.
        _onPauseStatus = std::exchange(_requestedState.Status, UserPresence::offline);
        _post.Keep(PostPresence(_requestedState));
    } else if (_requestedState.Status == UserPresence::offline) {
        // A status set during the pause wins over the one put aside. `EachFrame` posts the
        // restored one if it differs from what was accepted last.
        _requestedState.Status = _onPauseStatus;
    }
}

void Presence::DebugOnly_GetPresence() {
    std::string query = Format("?product_id={0}&country={1}&language={2}&allowed_platforms={3}",
                               OrvoAuthUtilities::ProductId_, OrvoAuthUtilities::GetCountry(),
                               OrvoAuthUtilities::GetLanguage(), OrvoAuthUtilities::GetLoginPlatform());
    SocialRequest::Send({.Url = _endpoint + "/presence" + query, .Headers = {{"content-type", "application/json"}}},
                        [](const std::optional<std::string>& text) {
                            if (auto answer = SocialRequest::Read<GetPresenceResponse>(text))
                                Log::Info("Get Presence: " + answer->message + ", " + answer->response.status);
                        });
}
