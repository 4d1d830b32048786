/*
 * Answers clients' usage events without keeping them, and writes the text of their error reports
 * to the log.
 */
#include "base/Log.h"
#include "localserver/LocalBackend.h"

namespace LocalServer {

// Usage events and error reports.
static const BackendPart reports([](LocalBackend& backend) {
    // Both services are asked for their settings under the same name, so each gets its own
    // handler.
    for (EndpointType service : {EndpointType::Analytics, EndpointType::ErrorReporting}) {
        backend.ForPlayers(service, "reportingConfig",
                           [](const Action&) { return JsonValue().Set("enableReporting", true); });
    }
    // Shared by the calls with and without a signed-on player, as neither looks at the events.
    auto takeEvents = [](const Action&) { return JsonValue().Set("disable", false); };
    backend.ForEverybody(EndpointType::Analytics, "clientEventPA", takeEvents);
    backend.ForPlayers(EndpointType::Analytics, "clientEvent", takeEvents);

    backend.ForPlayers(EndpointType::ErrorReporting, "reportError", [](const Action& action) {
        Log::Info("A client reports: " + action.Body["report"].AsText());
        return JsonValue();
    });
});

}  // namespace LocalServer
