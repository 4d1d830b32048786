#pragma once

#include <initializer_list>
#include <string>
#include <utility>

#include "services/core/HTTPUtils.h"
#include "services/core/PolledService.h"

// What a player does at a service, such as buying: one call at a time, and every call ends with an answer. A service
// keeps one for each kind of call that may be under way beside the others:
//
//     _purchase.Post<PurchaseResult>(*this, "purchase", PurchaseRequest{key}, [=, this](const PurchaseResult& answer) {
//
class ServiceAction {
public:
    bool IsInFlight() const { return _answer.IsExpecting(); }

    // The next call may leave as soon as `answered` runs.
    template <class Answer, class Body, class Answered>
    void Post(const BackendService& service, const std::string& path, const Body& body, Answered answered) {
        auto ended = Ending<Answer>(std::move(answered));
        _answer.Keep(HTTPUtils::Post(body, service.EndPoint(), path, service.AuthToken(), std::move(ended)));
    }
    template <class Answer, class Answered>
    void Get(const BackendService& service, const std::string& path, Answered answered) {
        auto ended = Ending<Answer>(std::move(answered));
        _answer.Keep(HTTPUtils::Get(service.EndPoint(), path, service.AuthToken(), std::move(ended)));
    }
    // Whoever waits gets a failure.
    void Abort() { _answer.GiveUp(); }

    // False, after telling the player, while one of the services is held back.
    static bool IsAllowed(const PolledService& service, std::initializer_list<ServiceEnum> requiredServices = {});
    // Silent after a log-out, which has ended the call by itself.
    static void ReportFailure(const PolledService& service);

private:
    template <class Answer, class Answered>
    auto Ending(Answered answered) {
        return [this, answered = std::move(answered), ticket = _answer.Expect()](const Answer& answer) {
            if (ticket)
                _answer.GiveUp();
            answered(answer);
        };
    }

    ExpectedAnswer _answer;
};
