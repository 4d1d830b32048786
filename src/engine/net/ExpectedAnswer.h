#pragma once

#include <memory>
#include <utility>

#include "engine/net/HttpRequest.h"

// Tells the answer that is still waited for from late ones. The owner has one for each kind of request:
//
//     _answer.Keep(HTTPUtils::Post(..., [this, ticket = _answer.Expect()](const Reply& reply) {
//         if (!ticket)
//             return;  // a newer request took its place, or it was given up
//         _answer.GiveUp();
//     }));
class ExpectedAnswer {
public:
    class Ticket {
    public:
        explicit operator bool() const { return !_current.expired(); }

    private:
        friend class ExpectedAnswer;
        std::weak_ptr<const char> _current;
    };

    ExpectedAnswer() = default;
    // A copy of the owner waits for nothing.
    ExpectedAnswer(const ExpectedAnswer&) {}
    ExpectedAnswer& operator=(const ExpectedAnswer&) { return *this; }

    // Earlier tickets are void from now on.
    Ticket Expect() {
        _current = std::make_shared<const char>();
        Ticket ticket;
        ticket._current = _current;
        return ticket;
    }
    // To be aborted when its answer is given up.
    void Keep(Ptr<HttpRequest> request) { _request = std::move(request); }
    void GiveUp() {
        _current = nullptr;
        if (_request)
            std::exchange(_request, nullptr)->Abort();
    }
    bool IsExpecting() const { return _current != nullptr; }

private:
    std::shared_ptr<const char> _current;
    Ptr<HttpRequest> _request;
};
