#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/net/ExpectedAnswer.h"
#include "services/core/BackendService.h"
#include "services/core/social/RateLimiter.h"

// Tells the player's friends what the player is doing. Whoever knows sets it at any time; the next frame posts it.
class Presence : public BackendService {
    DESCRIBED(Presence, BackendService)

public:
    NESTED_ENUM(UserPresence, int32_t, offline, online, idle, donotdisturb, inmatch, vsmatch, loggingin,
                drafting_versusdeck, drafting_solodeck, practicing, battling_versusarena, battling_soloarena, instore,
                rewards, watchingmovie, battling_gauntlet, observingabattleingauntlet, observingapracticematch,
                observingastorymatch, observingapvparenamatch, observingaarenamatch, observingaversusmatch,
                observingamatch, battlinginastorymatch, battling_friend, battling_event, observingevent, casualmatch,
                observingacasualmatch, Count);

    // Friends read it as JSON.
    struct State {
        DESCRIBED(State)

        UserPresence Status = UserPresence::offline;
        bool DoNotDisturb = false;
        bool DisallowSpectators = false;
        int32_t BuildSetId = 0;
        // Of the latest match; none before the first. Empty for friends who tell nothing, which is another state.
        std::optional<std::string> MatchId;

        // The state of a friend who tells nothing.
        static State ConstructInvalid() { return {.MatchId = ""}; }
        friend bool operator==(const State&, const State&) = default;
    };

    // --- The player's own ---

    void SetPresence(UserPresence status) { _requestedState.Status = status; }
    void SetDoNotDisturb(bool doNotDisturb) { _requestedState.DoNotDisturb = doNotDisturb; }
    void SetDisallowSpectators(bool disallow) { _requestedState.DisallowSpectators = disallow; }
    void SetMatchId(const std::string& matchId) { _requestedState.MatchId = matchId; }
    void SetBuildSetId(int32_t buildSetId) { _requestedState.BuildSetId = buildSetId; }
    // As it was set, posted or not.
    const State& GetState() const { return _requestedState; }

    // --- Anybody's ---

    static bool IsOffline(const State& state) { return state.Status == UserPresence::offline; }
    static bool IsInAMatch(const State& state);
    // Against another player.
    static bool IsInMPMatch(const State& state);
    static bool IsObserving(const State& state);
    // Testers may challenge friends who are offline, too.
    static bool CanAcceptChallenge(const State& state);
    static bool CanBeSentChallenge(const State& state) { return !state.DoNotDisturb && CanAcceptChallenge(state); }

    // Both together are the localisation key of a status.
    static constexpr std::string_view PresenceLocKeyPrefix_ = "social.userstatus.";
    static std::string_view GetUserPresenceLocKeySuffix(UserPresence status);
    // Without regard to case; `offline` for an unknown one.
    static UserPresence FindUserPresenceFromSuffix(std::string_view suffix);

    // --- The service ---

    void SetEndpoints(const std::string& beamEndpoint, const Ptr<AuthData>& authData) override;
    // Friends see the player go offline.
    void OnRebootApplication() override { GoOffline(); }
    void Abort();
    // Writes into the log what the service has stored.
    void DebugOnly_GetPresence();

private:
    void Created() override;
    void EachFrame() override;
    void Paused(bool paused) override;

    Ptr<HttpRequest> PostPresence(const State& state);
    void HandlePosted(const State& state, const std::optional<std::string>& answer);
    // Tells friends that the player is offline. Answers that request, or none when there is nothing to tell.
    Ptr<HttpRequest> GoOffline();

    // Empty: not signed on.
    std::string _endpoint;
    ExpectedAnswer _post;
    RateLimiter _rateLimiter;

    // What the service has accepted last.
    State _currentState;
    State _requestedState;
    UserPresence _onPauseStatus = UserPresence::offline;
    // The service forgets what is not posted again.
    DateTime _refreshTime;
};
