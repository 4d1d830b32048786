#include "engine/net/HttpTransport.h"

#include <utility>

#include "engine/net/Arrivals.h"
#include "engine/net/HttpNetwork.h"

static HttpTransport* replacement = nullptr;

HttpTransport& HttpTransport::Current() {
    return replacement ? *replacement : HttpNetwork::Instance();
}

void HttpTransport::Replace(HttpTransport* transport) {
    replacement = transport;
}

void HttpTransport::ReportProgress(HttpRequest& request, int64_t bytesReceived, int64_t bytesExpected) {
    request._bytesReceived = bytesReceived;
    request._bytesExpected = bytesExpected;
}

void HttpTransport::Finish(const Ptr<HttpRequest>& request, HttpAnswer answer) {
    Arrivals::Add([request, answer = std::move(answer)]() mutable { request->TakeUp(std::move(answer)); });
}
