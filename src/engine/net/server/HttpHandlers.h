#pragma once

#include <cstddef>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/net/HttpMessage.h"

struct ServerRequest {
    std::string Method;
    // Without the query, and decoded.
    std::string Path;
    std::string Query;
    std::vector<HttpHeader> Headers;
    std::string Body;

    // Empty when missing.
    std::string Header(std::string_view name) const { return FindHeader(Headers, name); }
    std::string Parameter(std::string_view name) const;
    // "/path?query" as it stands in a request.
    void SetTarget(std::string_view target);
};

struct ServerReply {
    std::string Body = {};
    // 0: the connection is closed without an answer.
    int Status = 200;
    std::string ContentType = "application/json; charset=UTF-8";
    std::vector<HttpHeader> Headers = {};
    // Sent in place of the body. Clients may ask for the rest of it.
    std::string File = {};
    // Seconds before it is sent.
    double Delay = 0;
    // So many bytes of the body: then the connection breaks.
    size_t BreaksOffAfter = SIZE_MAX;
    // Gets what sends the answer, and calls it when the time has come, on any thread.
    std::function<void(std::function<void()> send)> Postpone = {};
};

// Which function answers which request. One table serves a real server and the tests' fake one alike.
class HttpHandlers {
public:
    using Handler = std::function<ServerReply(const ServerRequest&)>;

    // A path that ends with "*" stands for all that begin like it. The last one added counts.
    void Add(std::string method, std::string path, Handler handler);
    // Whom it refuses gets no WebSocket either.
    std::function<bool(const ServerRequest&)> Admit = [](const ServerRequest&) { return true; };
    // All that were added.
    std::set<std::string> Paths() const;

    // 403 for who is refused, 404 when nothing fits, 500 when the handler throws.
    ServerReply Answer(const ServerRequest& request) const;

private:
    struct Row {
        std::string Method;
        std::string Path;
        Handler Handle;
    };
    std::vector<Row> _rows;
};
