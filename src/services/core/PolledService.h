#pragma once

#include <cstdint>
#include <vector>

#include "engine/net/ExpectedAnswer.h"
#include "services/core/BackendService.h"

// The part of BaseServicesFetch that is the same for all answers.
class PolledService : public BackendService {
    DESCRIBED(PolledService, BackendService)

public:
    NESTED_ENUM(StatusType, int32_t, None, FetchRequested, FetchInFlight, FetchSuccessful, FetchFailed);
    NESTED_ENUM(ResponseStatus, int32_t, None, Waiting, Succeeded, Failed);

    // All who ask before the next request leaves share it. Their callbacks run in order, once it was answered and the
    // answer was handled. After a failure the service asks again by itself, because what the player has bought or
    // opened would be missing until then.
    using Callback = std::function<void()>;
    void Refresh(Callback callback = {}) override;
    // For a screen that wants news and has some data already: asks for a fetch, and ends with its answer, or after 5
    // seconds without one.
    RoutineWait News();
    // A call has just changed what this service holds a copy of. An answer that is under way may be older than that, so
    // it is asked for again, and who waits for it gets the next one.
    void NoteChange();
    StatusType Status() const { return _status; }
    // A fetch is on its way, however late its answer is. For screens that can use only news.
    bool IsUnderWay() const;
    // Waiting while a fetch that somebody has asked for is under way, but only for 5 seconds when there is data at
    // hand, and not while the service repeats a failed one by itself. Always waiting while `ShouldAutoRefresh` is true.
    ResponseStatus GetResponseStatus() const;

    // A good answer has come in this session. Services that need more than that say so themselves.
    virtual bool IsReady() const { return _hasDocument; }
    // Gives the fetch up and forgets the session. Who waits for it gets the next one.
    virtual void Abort();
    // The service still lacks its data: it is asked for every 3 seconds.
    virtual bool ShouldAutoRefresh() const { return false; }
    void OnRebootApplication() override;

protected:
    // Where the document is fetched, below the service's endpoint.
    virtual std::string GetUrlPath() const = 0;
    void EachFrame() override;
    // The service is not ready until the next good answer.
    virtual void ForgetDocument() { _hasDocument = false; }

    using Completed = std::function<void()>;
    // Takes note of the answer and tells how the service reports that it is done with it; none when nobody waits for
    // it any more.
    using Answered = std::function<Completed(ResultCode code)>;
    virtual Ptr<HttpRequest> SendFetch(Answered answered) = 0;

private:
    void Await();
    void RefreshWhenDue();
    void ForgetWish();
    void Send();
    void Complete();

    // In real seconds.
    static constexpr double LongestWaitForNews = 5;

    StatusType _status = StatusType::None;
    // When the fetch that is awaited was asked for.
    double _awaitedSince = 0;
    // The fetch repeats one that has failed, and nobody has asked for it since.
    bool _isRepetition = false;
    bool _hasDocument = false;
    ExpectedAnswer _answer;

    // In real seconds since the start.
    double _lastResponseTime = LongAgo;
    static constexpr double LongAgo = -10;
    // Somebody has asked for a fetch, and none has succeeded since.
    bool _isWanted = false;
    double _secondsToNextTry = FirstPause;
    static constexpr double FirstPause = 1;
    static constexpr double LongestPause = 60;
    int32_t _refreshFailCounter = 0;
    bool _failDialogTriggered = false;
    // Who waits for the fetch that has left, and who has asked since and gets the next one.
    std::vector<Callback> _waitingForAnswer;
    std::vector<Callback> _waiting;
};
