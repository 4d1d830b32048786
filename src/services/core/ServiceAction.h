#pragma once

#include <string>
#include <utility>

#include "engine/net/ExpectedAnswer.h"
#include "services/core/BackendService.h"

// What a player does at a service, such as buying: one call at a time, and every call ends with an answer. A service
// keeps one for each kind of call that may be under way beside the others:
//
//     _purchase.Post(*this, "purchase", PurchaseRequest{key}, [=, this](const PurchaseResult& answer) { ... });
//
class ServiceAction {
public:
    // How an aborted call is answered: with a failure, or not at all.
    enum class WhenAborted { Failure, Nothing };
    ServiceAction(WhenAborted whenAborted = WhenAborted::Failure) : _whenAborted(whenAborted) {}

    bool IsInFlight() const { return _answer.IsExpecting(); }
    // In flight from now on, for what has to be done before the call.
    ExpectedAnswer::Ticket Begin() { return _answer.Expect(); }

    // The next call may leave as soon as `answered` runs.
    template <class Body, class Answered>
    void Post(const BackendService& service, const std::string& path, const Body& body, Answered answered) {
        _answer.Keep(service.Post(path, body, Ending(std::move(answered))));
    }
    template <class Answered>
    void Get(const BackendService& service, const std::string& path, Answered answered) {
        _answer.Keep(service.Get(path, Ending(std::move(answered))));
    }
    void Abort() { _answer.GiveUp(); }

    // Silent after a log-out, which has ended the call by itself, whoever has signed on since.
    static void ReportFailure(const BackendService& service);
    // The same without a word to the player.
    static void RefreshAfterFailure(const BackendService& service);

private:
    template <class Answered>
    auto Ending(Answered answered) {
        return [this, answered = std::move(answered), whenAborted = _whenAborted,
                ticket = _answer.Expect()](const HTTPUtils::AnswerTo<Answered>& answer) mutable {
            if (ticket)
                _answer.GiveUp();
            else if (whenAborted == WhenAborted::Nothing)
                return;
            answered(answer);
        };
    }

    WhenAborted _whenAborted;
    ExpectedAnswer _answer;
};
