#pragma once

#include <optional>
#include <string>

#include "engine/net/server/HttpHandlers.h"
#include "localserver/records/StoredState.h"

namespace LocalServer {

class LocalBackend;

// What clients were answered within the last minute. A call whose answer was lost comes again with the same id, and
// gets that answer instead of being done twice.
class GivenAnswers {
public:
    explicit GivenAnswers(LocalBackend& backend) : _backend(backend) {}

    struct Call {
        // The account is empty in calls for everybody.
        Call(const ServerRequest& request, std::string ouid);

        std::string Ouid;
        // A hash, because the call's tokens must not stand in the state. Empty for a call without an id.
        std::string Fingerprint = {};
        // The request is a GET.
        bool IsReading;
    };
    // None for a call that is new.
    std::optional<std::string> Find(const Call& call) const;
    // What the call has changed in the backend's state is saved together with its answer.
    void Keep(const Call& call, const std::string& answer, bool hasChangedState);

private:
    LocalBackend& _backend;
    // Answers to calls that have changed nothing in the state: they may have found a match, or sent a line of a chat.
    Section<std::vector<GivenAnswer>> _passing;
};

}  // namespace LocalServer
