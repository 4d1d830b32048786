#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/Component.h"
#include "engine/net/ExpectedAnswer.h"
#include "services/core/Endpoints.h"
#include "services/core/ResultCode.h"

// Fetches the document that tells where the backend lives. What goes wrong is told to the player, who then tries again.
class FetchConfig : public Component {
    DESCRIBED(FetchConfig, Component)

public:
    using Callback = std::function<void(const Endpoints& endpoints)>;
    // Ends without a further step once nobody waits for it any more.
    void StartProcess(const std::string& localConfigUrl, const std::string& configUrl, bool attemptLocalConnect,
                      ExpectedAnswer::Ticket ticket, Callback callback);

private:
    struct Attempt {
        std::string Url;
        ExpectedAnswer::Ticket Ticket;
        Callback Callback;
        // In place of telling the player that there was no document.
        std::function<void()> GoElsewhere = {};
    };

    Routine Fetch(Attempt attempt);
    Routine ReportMaintenance(Attempt attempt);
    void Report(ResultCode code, const Attempt& attempt);
};
