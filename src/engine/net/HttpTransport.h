#pragma once

#include <chrono>

#include "engine/net/HttpRequest.h"

// How requests reach their servers. Tests put a table of answers in the place of the network.
class HttpTransport {
public:
    virtual ~HttpTransport() = default;

    virtual void Send(const Ptr<HttpRequest>& request) = 0;
    // Nobody waits for its answer any more.
    virtual void Abort(const Ptr<HttpRequest>& request) = 0;

    static HttpTransport& Current();
    // None: back to the network.
    static void Replace(HttpTransport* transport);

    // By the monotonic clock, when something last arrived for a file; 0: nothing yet.
    static std::chrono::nanoseconds LastDownload();

    // For transports, from any thread.
    static void ReportProgress(HttpRequest& request, int64_t bytesReceived, int64_t bytesExpected);
    static void Finish(const Ptr<HttpRequest>& request, HttpAnswer answer);
};
