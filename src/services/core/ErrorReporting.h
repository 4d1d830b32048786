#pragma once

#include <functional>
#include <string>

#include "services/core/BaseServicesFetch.h"
#include "services/core/ServiceAction.h"

struct ErrorReportingFetchResponse : HTTPUtils::BaseResult {
    DESCRIBED(ErrorReportingFetchResponse, HTTPUtils::BaseResult)

    bool enableReporting = false;
};

// Sends reports of errors and of crashes to the backend, one at a time.
class ErrorReporting : public BaseServicesFetch<ErrorReportingFetchResponse> {
    DESCRIBED(ErrorReporting, PolledService)

public:
    bool IsReady() const override { return true; }
    // Tells whether the report has arrived. None leaves before the sign-on, or while another one is under way.
    void SendErrorReport(const std::string& report, std::function<void(bool isDelivered)> callback = {});

    void SetEndpoints(const std::string& endPoint, const Ptr<AuthData>& authData) override;
    void Abort() override;

    struct ErrorReport;

private:
    std::string GetUrlPath() const override { return "reportingConfig"; }
    void OnResponse(const ErrorReportingFetchResponse& answer, Completed completed) override;
    void SendCrashReport();

    ServiceAction _report;
};
