#pragma once

#include <string>

#include "ui/LaterFloors.h"

// Shows the loading screen while it lives, so that it also goes when the work is given up.
class LoadingScreenRequest {
public:
    explicit LoadingScreenRequest(std::string requester) : _requester(std::move(requester)) { Send(true); }
    LoadingScreenRequest(const LoadingScreenRequest&) = delete;
    ~LoadingScreenRequest() { Send(false); }

private:
    void Send(bool isActive) const { LaterFloors::SetLoadingWinActive(isActive, _requester, false, false, false, 1); }

    std::string _requester;
};
