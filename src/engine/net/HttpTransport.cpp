/*
 * Holds what transports share: the choice between the network and a replacement, the progress
 * counts, and the way an answer gets back to its request.
 */
#include "engine/net/HttpTransport.h"

#include <atomic>
#include <utility>

#include "base/Stopwatch.h"
#include "engine/net/Arrivals.h"
#include "engine/net/HttpNetwork.h"

static HttpTransport* replacement = nullptr;
static std::atomic<std::chrono::nanoseconds> lastDownload{std::chrono::nanoseconds(0)};

HttpTransport& HttpTransport::Current() {
    return replacement ? *replacement : HttpNetwork::Instance();
}

void HttpTransport::Replace(HttpTransport* transport) {
    replacement = transport;
}

void HttpTransport::ReportProgress(HttpRequest& request, int64_t bytesReceived, int64_t bytesExpected) {
    // The exchange yields the former count, so only growth moves the time; a download that starts
    // anew with a lower count does not.
    if (request._bytesReceived.exchange(bytesReceived) < bytesReceived && !request.Call().File.empty())
        lastDownload = MonotonicClock::Now();
    request._bytesExpected = bytesExpected;
}

std::chrono::nanoseconds HttpTransport::LastDownload() {
    return lastDownload;
}

void HttpTransport::Finish(const Ptr<HttpRequest>& request, HttpAnswer answer) {
    // The queued call holds the request as well as the answer.
    Arrivals::Add([request, answer = std::move(answer)]() mutable { request->TakeUp(std::move(answer)); });
}
