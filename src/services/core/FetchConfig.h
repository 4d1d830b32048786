#pragma once

#include <functional>
#include <string>

#include "engine/Component.h"
#include "services/core/Endpoints.h"
#include "services/core/ServicesManager.h"

// Fetches the document that tells where the backend lives. What goes wrong is told to the player, who then tries again.
class FetchConfig : public Component {
    DESCRIBED(FetchConfig, Component)

public:
    using Callback = std::function<void(const Endpoints& endpoints)>;
    void StartProcess(const std::string& localConfigUrl, const std::string& configUrl, bool attemptLocalConnect,
                      Callback callback);

private:
    struct Attempt {
        std::string Url;
        FetchConfig::Callback Callback;
        // Tries another address instead of telling the player that the document is missing.
        std::function<void()> GoElsewhere = {};
        ExpectedAnswer::Ticket Connection = ServicesManager::Connection();
    };

    Routine Fetch(Attempt attempt);
    Routine ReportMaintenance(Attempt attempt);
    void Report(ResultCode code, const Attempt& attempt);
};
