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
    DESCRIBED(ErrorReporting, Component)

public:
    bool IsReady() const { return true; }
    // The callback tells whether it arrived. It is dropped while another one is on its way, and before the sign-on.
    void SendErrorReport(const std::string& report, std::function<void(bool isDelivered)> callback = {});

    void SetEndpoints(const std::string& endPoint, const Ptr<AuthData>& authData) override;
    ServiceEnum GetServiceEnum() const override { return ServiceEnum::ErrorReporting; }
    void Abort() override;

    struct ErrorReport;

private:
    std::string GetUrlPath() const override { return "reportingConfig"; }
    void OnResponse(const ErrorReportingFetchResponse& answer) override;
    void SendCrashReport();

    ServiceAction _report;
};
