/*
 * Asks the backend whether it wants reports and, if it does, sends a crash report that is waiting.
 * `SetEndpoints` starts the fetch, its answer goes to `OnResponse`, and a delivered report clears
 * the waiting ones. `SendErrorReport` shares the single `_report` action with the crash report, so
 * whichever comes second is refused while the first is under way.
 */
#include "services/core/ErrorReporting.h"

#include <utility>

#include "base/Files.h"
#include "base/Format.h"
#include "base/Log.h"
#include "services/core/CrashReports.h"
#include "services/core/ServicePlace.h"

static const ServicePlaceOf<ErrorReporting> errorReportingPlace(ServiceEnum::ErrorReporting,
                                                                &ServicesManager::ErrorReporting);

struct ErrorReporting::ErrorReport {
    DESCRIBED(ErrorReport)

    std::string report;
};

DESCRIBE(ErrorReportingFetchResponse, enableReporting);
DESCRIBE(ErrorReporting::ErrorReport, report);
DESCRIBE(ErrorReporting) {}

void ErrorReporting::SetEndpoints(const std::string& endPoint, const Ptr<AuthData>& authData) {
    PolledService::SetEndpoints(endPoint, authData);
    Refresh();
}

void ErrorReporting::OnResponse(const ErrorReportingFetchResponse& answer, Completed completed) {
    // Frees the fetch before anything else; of the answer only the flag counts, which is false by
    // default.
    completed();
    if (answer.enableReporting)
        SendCrashReport();
}

void ErrorReporting::SendErrorReport(const std::string& report, std::function<void(bool)> callback) {
    auto answer = [callback = std::move(callback)](bool isDelivered) {
        if (callback)
            callback(isDelivered);
    };
    if (_report.IsInFlight() || AuthToken().empty())
        return answer(false);
    _report.Post(*this, "reportError", ErrorReport{report},
                 [answer](const HTTPUtils::BaseResult& result) { answer(result.resultCode == ResultCode::Ok); });
}

void ErrorReporting::SendCrashReport() {
    const std::vector<std::string> files = CrashReports::Waiting();
    auto report = files.empty() ? std::nullopt : Files::Read(files.back());
    if (!report)
        return;
    Log::Info("Found Crash Report...sending");
    SendErrorReport(*report, [](bool isDelivered) {
        if (isDelivered) {
            // The other waiting reports go too, without being sent; after a failed delivery all of
            // them stay.
            CrashReports::RemoveAll();
            Log::Info("Crash Reports removed");
        }
        Log::Info(Format("Crash Report send result: {0}", isDelivered));
    });
}

void ErrorReporting::Abort() {
    PolledService::Abort();
    _report.Abort();
}
