#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/FrameSystem.h"
#include "engine/net/HttpTransport.h"
#include "engine/net/server/HttpHandlers.h"

// Answers the client's requests from a table, without a network, as long as it lives. Delays pass with the client's
// steps. Paths are those of the URLs, whatever the host:
//
//     FakeHttp http;
//     http.Answer("POST", "/account/login", {.Body = R"({"resultCode":0})"});
//     http.Answer("GET", "/shop/*", {{.Status = 500}, {.Status = 0}, {.Body = "{}", .Delay = 2}});
//     HttpRequest::Send({.Url = "http://any/account/login", .Method = "POST"});
//
class FakeHttp final : private HttpTransport {
public:
    FakeHttp();
    ~FakeHttp() override;

    // Handlers in code: `http.Handlers.Add("POST", "/chat/send", [&](const ServerRequest& request) { ... })`.
    HttpHandlers Handlers;
    // One reply after another; the last one stays. Status 0 is no answer.
    void Answer(std::string method, std::string path, std::vector<ServerReply> replies);
    void Answer(std::string method, std::string path, ServerReply reply);

    // All requests so far, in order.
    std::vector<ServerRequest> Requests;
    std::vector<ServerRequest> RequestsTo(std::string_view path) const;

private:
    struct Pending {
        Ptr<HttpRequest> Request;
        ServerReply Reply;
        double SentAt;

        bool IsOver() const;
    };

    void Send(const Ptr<HttpRequest>& request) override;
    void Abort(const Ptr<HttpRequest>& request) override;
    static void AnswerDue();

    static FakeHttp* _running;
    static const FrameSystem _answers;
    std::vector<Pending> _pending;
};
