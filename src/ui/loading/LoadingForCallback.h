#pragma once

#include <memory>
#include <optional>
#include <string>

#include "ui/loading/LoadingScreenRequest.h"

// The loading screen for as long as a callback keeps a copy of this. A player who has waited too long goes on without
// it, and the callback still runs.
class LoadingForCallback {
public:
    explicit LoadingForCallback(const std::string& requester,
                                const LoadingScreenOptions& options = {.HasClearBg = true})
        : _request(std::make_shared<std::optional<LoadingScreenRequest>>(std::in_place, requester, options)) {
        (*_request)->SetWayBack([kept = std::weak_ptr(_request)] {
            if (auto request = kept.lock())
                request->reset();
        });
    }
    void End() const { _request->reset(); }

private:
    std::shared_ptr<std::optional<LoadingScreenRequest>> _request;
};
