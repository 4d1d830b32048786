/*
 * Collects events and posts them in batches, with at most one report under way. Events that arrive
 * meanwhile wait in _batchedEvents until the answer sends them on. Both the fetched configuration
 * and the answer to a report can switch reporting off.
 */
#include "services/core/Analytics.h"

#include <utility>

#include "base/ClassWide.h"
#include "base/Log.h"
#include "base/Random.h"
#include "services/core/ServicePlace.h"
#include "services/core/SourceControlVersion.h"
#include "services/core/auth/OrvoAuthUtilities.h"

static const ServicePlaceOf<Analytics> analyticsPlace(ServiceEnum::Analytics, &ServicesManager::Analytics);

DESCRIBE(AnalyticsFetchResponse, enableReporting);
DESCRIBE(Analytics) {}
DESCRIBE(Analytics::SendEventRequest::EventPayload, eventType, data);
DESCRIBE(Analytics::SendEventRequest, platformId, clientVersion, eventData, events);
DESCRIBE(Analytics::SendEventResult, disable);

const std::string& Analytics::ClientSessionId() {
    static ClassWide<std::string> id([] { return Random::Guid(); });
    return *id;
}

void Analytics::SetEndpoints(const std::string& endPoint, const Ptr<AuthData>& authData) {
    PolledService::SetEndpoints(endPoint, authData);
    Refresh();
    // Groups of an earlier sign-on must not linger. If a set key comes twice, the last group
    // holds.
    _abTestingLookup.clear();
    for (const ABTestingSet& set : authData->abTestingSets)
        _abTestingLookup[set.setKey] = set.groupKey;
}

std::optional<std::string> Analytics::GetABTestingGroup(const std::string& setName) const {
    auto found = _abTestingLookup.find(setName);
    return found == _abTestingLookup.end() ? std::nullopt : std::optional(found->second);
}

void Analytics::OnResponse(const AnalyticsFetchResponse& answer, Completed completed) {
    _enableReporting = answer.enableReporting;
    completed();
}

void Analytics::SendEvent(EventType eventType, const std::string& data) {
    if (!_enableReporting)
        return;
    _batchedEvents.push_back({eventType, data});
    SendBatch();
}

void Analytics::Report(EventType eventType, const std::string& data) {
    auto services = ServicesManager::Instance();
    // The address is checked first because SendBatch switches reporting off when it finds none.
    if (services && services->Analytics && !services->Analytics->Address().empty())
        services->Analytics->SendEvent(eventType, data);
}

std::string Analytics::Address() const {
    // The session's own endpoint goes first; before the sign-on, the one from the services root
    // stands in.
    return EndPoint().empty() ? ServicesManager::Instance()->Endpoint(EndpointType::Analytics) : EndPoint();
}

void Analytics::SendBatch() {
    if (_report.IsExpecting() || _batchedEvents.empty())
        return;
    SendEventRequest request;
    // Taking the whole list leaves an empty one behind, so events that come during the request
    // form the next batch.
    request.events = std::exchange(_batchedEvents, {});

    const std::string endPoint = Address();
    if (endPoint.empty()) {
        Log::Error("Analytics has no endpoint yet. Reporting is switched off.");
        _enableReporting = false;
        return;
    }

    // The ticket is drawn before the request is posted and kept in the callback. Once it no longer
    // holds, the answer is ignored and the service isn't touched.
    auto answered = [this, ticket = _report.Expect()](const SendEventResult& result) {
        if (!ticket)
            return;
        // Must come before SendBatch below, which returns at once while an answer is expected.
        _report.GiveUp();
        // An answer can only switch reporting off: once the flag is false, it stays so here,
        // whatever the result says. Only OnResponse can set it to true again.
        _enableReporting = _enableReporting && !result.disable;
        // Without an endpoint the client is starting anew, and the next event takes the others along.
        if (!Address().empty())
            SendBatch();
    };
    // Without a token nobody is signed on, so the report carries the platform and client version
    // itself and goes to a path that needs no token.
    if (AuthToken().empty()) {
        request.platformId = OrvoAuthUtilities::GetOrvoPlatformId();
        request.clientVersion = SourceControlVersion::GetChangelist();
        HTTPUtils::Post(request, endPoint, "clientEventPA", std::nullopt, answered);
    } else {
        HTTPUtils::Post(request, endPoint, "clientEvent", AuthToken(), answered);
    }
}
