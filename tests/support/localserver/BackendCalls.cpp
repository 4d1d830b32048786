/*
 * Calls the handlers of a LocalBackend directly, with requests made in memory. Calls of players
 * and of the operator both go through Post and differ in path and bearer token. For faults,
 * HandleOnce lays a handler over a path; it deals with one call and passes later ones to the
 * handlers that were there before.
 */
#include "tests/support/localserver/BackendCalls.h"

#include <memory>
#include <utility>

#include <gtest/gtest.h>

#include "localserver/accounts/Accounts.h"
#include "localserver/accounts/Sessions.h"

using LocalServer::LocalBackend;

// An unknown path fails the test, but other error statuses do not, so callers judge by the body.
// An empty body becomes an empty JsonValue.
static JsonValue Post(LocalBackend& backend, const std::string& path, const JsonValue& body,
                      const std::string& token = {}) {
    ServerRequest request{.Method = "POST", .Body = body.Write()};
    if (!token.empty())
        request.Headers = {{"authorization", "Bearer " + token}};
    request.SetTarget(path);
    ServerReply reply = backend.Handlers().Answer(request);
    EXPECT_NE(reply.Status, 404) << path;
    return reply.Body.empty() ? JsonValue() : JsonValue::Parse(reply.Body);
}

std::string BackendCalls::AddPlayer(LocalBackend& backend, const std::string& name) {
    std::string ouid = LocalServer::Accounts::Add(backend, name, "Secret12");
    backend.ChangeAccount(ouid).accepted = {{"1", true}, {"2", true}, {"3", true}, {"4", true}};
    return ouid;
}

JsonValue BackendCalls::As(LocalBackend& backend, const std::string& ouid, EndpointType service,
                           const std::string& action, const JsonValue& body) {
    // Each call opens a session anew. The device is named after the player, so two players never
    // share one.
    JsonValue session = LocalServer::Sessions::Open(backend, ouid, "the device of " + ouid)["data"];
    return Post(backend, "/" + ToString(service) + "/" + action, body, session["token"].AsText());
}

JsonValue BackendCalls::AsOperator(LocalBackend& backend, const std::string& call, const JsonValue& body) {
    return Post(backend, "/operator/" + call, body, backend.OperatorKey());
}

void BackendCalls::MakeTester(LocalBackend& backend, const std::string& ouid) {
    AsOperator(backend, "grant", JsonValue().Set("ouid", ouid).Set("tester", true));
}

// One call goes to `answer`, which may ask the others.
static void HandleOnce(
    HttpHandlers& handlers, const std::string& path,
    const std::function<ServerReply(const HttpHandlers& usual, const ServerRequest& request)>& answer) {
    // Shared by the handlers for GET and POST: whichever is called first uses up the one answer
    // for both.
    auto isAnswered = std::make_shared<bool>(false);
    // Shared: a copy in each handler would multiply the table with every call.
    auto usual = std::make_shared<const HttpHandlers>(handlers);
    // `usual` was copied before these go in, so it leads to the earlier handlers and not back
    // here.
    for (const char* method : {"GET", "POST"}) {
        handlers.Add(method, path, [=](const ServerRequest& request) {
            // The flag is set before `answer` runs, so a call that comes in meanwhile already goes
            // the usual way.
            return std::exchange(*isAnswered, true) ? usual->Answer(request) : answer(*usual, request);
        });
    }
}

void BackendCalls::AnswerOnce(HttpHandlers& handlers, const std::string& path, ServerReply reply) {
    HandleOnce(handlers, path, [reply](auto&&...) { return reply; });
}

void BackendCalls::LoseAnswerOnce(HttpHandlers& handlers, const std::string& path, double seconds) {
    HandleOnce(handlers, path, [seconds](const HttpHandlers& usual, const ServerRequest& request) {
        // Runs for its effects on the backend; its reply is dropped, and a status of 0 goes back
        // instead.
        usual.Answer(request);
        return ServerReply{.Status = 0, .Delay = seconds};
    });
}
