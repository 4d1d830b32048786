#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "services/core/ServiceAction.h"
#include "services/features/matches/MatchRecords.h"

// Finds a match: asks the backend for one, keeps asking until it is ready, and holds where it takes place. The match
// session takes over from there.
class Matching : public BackendService {
    DESCRIBED(Matching, BackendService)

public:
    // --- What the player is after: a match to play, or a seat to watch from ---

    // True from the request until its match is ready.
    bool IsLocalPlayerMatching() const;
    // The match that is ready, until it is over.
    const Ptr<MatchReady>& CurrentMatchReady() const { return _matchReady; }
    // Whether the session may enter it.
    bool IsExpected(const MatchReady& match) const;
    // The session has left it.
    void ForgetMatch();

    // The id of the match that is sought or played; empty before it is reserved.
    const std::string& CurrentMatchRequestId() const { return _currMatchRequestId; }
    const std::string& CurrentMatchPool() const { return _currMatchPool; }
    int32_t CurrentMatchRefreshPeriodSeconds() const { return _currMatchRefreshPeriodSeconds; }
    int32_t EstimatedWaitSeconds() const { return _estimatedWaitSeconds; }

    // --- Matches ---

    // The callback gets InternalError when no request can be made now.
    using MatchRequested = std::function<void(const ClientMatchRequestResult& answer)>;
    void MatchRequestAdd(const ClientMatchRequest& request, MatchRequested callback);
    // Does nothing once the match is ready.
    void MatchRequestCancel(const std::string& friendOuid = {});
    // Whoever waits gets InternalError, with `IsCancelled`.
    void CancelInFlightAdd();

    // "accept", "decline", "busy", "locked", and "cancel" as long as there is no request; anything else is ignored.
    void MatchChallengeRespond(const std::string& friendOuid, const std::string& type);

    // --- Matches of others ---

    // The seat is kept until the callback has returned, so that the match session can enter.
    using SpectateRequested = std::function<void(const ClientSpectateRequestResult& answer)>;
    void MatchRequestSpectate(const std::string& friendOuid, SpectateRequested callback);
    // Two friends who play each other, with the cards of both.
    void MatchRequestSpectate(const std::string& friendOuidA, const std::string& friendOuidB,
                              SpectateRequested callback);
    // Does either of these: the ids that it doesn't need are empty.
    void MatchRequestSpectate(const std::string& friendOuid, const std::string& friendOuidA,
                              const std::string& friendOuidB, SpectateRequested callback);
    void CancelInFlightSpectate();
    // Whom a friend is playing: empty when the match is over, none when nobody knows.
    void MatchRequestOpponentOuid(const std::string& friendOuid,
                                  std::function<void(const std::optional<std::string>& ouid)> callback);

    // --- After a restart ---

    // Asks for a match to come back to, once the player is signed on.
    using RejoinAnswered = std::function<void(const ClientMatchRejoinResult& answer)>;
    void AttemptRejoin(RejoinAnswered callback);
    void DenyRejoin();

    void Init() override;
    void OnRebootApplication() override;

    struct RefreshResult;

private:
    void Reserve(ClientMatchRequest request);
    void HandleSaved(bool isSaved, const ClientMatchRequest& request);
    void HandleAdded(const ClientMatchRequestResult& answer);
    void HandleCancelled(const HTTPUtils::BaseResult& answer, const std::string& requestId);
    void HandleSpectate(const ClientSpectateRequestResult& answer);
    // Both answer whoever still waits, and do nothing otherwise.
    void AnswerAdd(const ClientMatchRequestResult& answer);
    void AnswerSpectate(const ClientSpectateRequestResult& answer);
    void ForgetRequest();
    void ForgetSeat() { _seatId.clear(); }

    void EachFrame() override;
    void SendRejoinQuery();
    void SendRefresh();
    void HandleRefresh(const RefreshResult& answer);
    void HandleMatchReady(const std::string& type, const std::string& data);
    void NoteChallenge(const std::string& type, const std::string& data);

    // For the log: the whole id lets players into their match.
    std::string ShownId() const;
    static void ReportFailure();

    std::string _currMatchRequestId;
    std::string _currMatchPool;
    int32_t _currMatchRefreshPeriodSeconds = 0;
    int32_t _estimatedWaitSeconds = 0;
    Ptr<MatchReady> _matchReady;
    // The id of the seat that is reserved to watch a match.
    std::string _seatId;

    // Whoever gives a request up decides what its caller hears.
    static constexpr auto Silent = ServiceAction::WhenAborted::Nothing;
    ServiceAction _addRequest = Silent;
    MatchRequested _addRequestCompletionCallback;
    ServiceAction _spectateRequest = Silent;
    SpectateRequested _spectateRequestCompletionCallback;
    ServiceAction _cancelRequest = Silent;
    ServiceAction _refreshRequest = Silent;
    ServiceAction _rejoinRequest = Silent;
    RejoinAnswered _rejoinCompletionCallback;
    // By friend: which challenge an answer is about.
    std::map<std::string, std::string> _challengeIds;

    // In real seconds since the start.
    double _nextRefreshTime = 0;
    int32_t _refreshRetries = 0;
};
