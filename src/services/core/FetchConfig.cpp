/*
 * Loads the configuration document and hands the endpoints made from it to the callback. Each step
 * gets the same `Attempt`, which carries the address, the callback and the connection it began in.
 * An unreadable local document leads on to the remote address; other failures end in a dialog,
 * from which `Report` starts the same attempt again.
 */
#include "services/core/FetchConfig.h"

#include "base/JsonValue.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/GameTime.h"
#include "engine/device/Device.h"
#include "engine/net/HttpRequest.h"
#include "services/core/ErrorDialogs.h"
#include "services/core/neighbours/ClientTexts.h"

using Document = std::map<std::string, std::string>;

// None for anything but a JSON object, such as a proxy's error page.
static std::optional<Document> ReadDocument(const HttpRequest& request) {
    if (!request.IsSuccess())
        return std::nullopt;
    try {
        JsonValue json = JsonValue::Parse(request.Body());
        if (!json.IsObject())
            return std::nullopt;
        Document document;
        for (auto& [key, value] : json.Members()) {
            // A value of another kind is skipped, so an endpoint given as a number counts as
            // missing later.
            if (value.IsText())
                document[key] = value.AsText();
        }
        return document;
    } catch (const Json::Error&) {
        return std::nullopt;
    }
}

DESCRIBE(FetchConfig) {}

void FetchConfig::StartProcess(const std::string& localConfigUrl, const std::string& configUrl,
                               bool attemptLocalConnect, Callback callback) {
    Attempt remote{configUrl, callback};
    if (Device::Platform() == PlatformKind::Mobile || !attemptLocalConnect || localConfigUrl.empty()) {
        Log::Info("Trying non-local config url: " + configUrl);
        StartRoutine(Fetch(remote));
        return;
    }
    Attempt local{localConfigUrl, [localConfigUrl, callback](const Endpoints& endpoints) {
                      Log::Info("Connected to local url: " + localConfigUrl);
                      callback(endpoints);
                  }};
    // Runs after this method has returned, and so holds copies.
    local.GoElsewhere = [this, localConfigUrl, remote] {
        Log::Info("Failed connection to local url: " + localConfigUrl);
        Log::Info("Trying non-local config url: " + remote.Url);
        StartRoutine(Fetch(remote));
    };
    StartRoutine(Fetch(local));
}

Routine FetchConfig::Fetch(Attempt attempt) {
    auto request = HttpRequest::Send({.Url = attempt.Url});
    co_await request;
    // Once the connection has ended, neither the callback nor a dialog may follow.
    if (!attempt.Connection)
        co_return;

    auto document = ReadDocument(*request);
    if (!document) {
        // Only an unreadable document leads elsewhere: a local one in maintenance or with missing
        // entries is reported, and the remote address isn't tried.
        if (attempt.GoElsewhere)
            attempt.GoElsewhere();
        else
            Report(ResultCode::FailedConfigFetch, attempt);
    } else if (Text::EqualIgnoringCase((*document)["MaintenanceMode"], "Active")) {
        co_await ReportMaintenance(attempt);
    } else if (auto endpoints = Endpoints::Make(*document, Endpoints::RootUrlOf(attempt.Url))) {
        attempt.Callback(*endpoints);
    } else {
        Report(ResultCode::MissingConfigData, attempt);
    }
}

// Waits for the texts of the client, so that the player can read the message.
Routine FetchConfig::ReportMaintenance(Attempt attempt) {
    // Bounds the wait in case the texts never come: begun at 5, it gives up from 15 on.
    constexpr double LongestWait = 10;
    double start = GameTime::RealSinceStart();
    co_await WaitUntil([start] {
        return ClientTexts::Get().IsLoginTextDataLoadAttemptCompleted() ||
               GameTime::RealSinceStart() - start >= LongestWait;
    });
    // The connection may have ended during the wait.
    if (attempt.Connection)
        Report(ResultCode::DownForMaintenance, attempt);
}

void FetchConfig::Report(ResultCode code, const Attempt& attempt) {
    AskToRetry(code, attempt.Url, [this, attempt] { StartRoutine(Fetch(attempt)); });
}
