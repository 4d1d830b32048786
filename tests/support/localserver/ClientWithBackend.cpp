/*
 * Starts the real services in the test's client and signs the player on, while their requests are
 * met by handlers in `Http`.
 */
#include "tests/support/localserver/ClientWithBackend.h"

#include <memory>
#include <utility>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "tests/support/localserver/BackendCalls.h"

// `Http` must stay declared before `Backend`, which is built with its handlers.
ClientWithBackend::ClientWithBackend() : Backend(Http.Handlers, Files::PersistentFolder()) {}

ServicesManager& ClientWithBackend::StartServices() {
    if (!ServicesManager::Instance()) {
        SceneObject::Copy(AssetCache::Load<ObjectTemplate>("ServicesManagerLoader"));
        // The instance has to exist after this one frame, as it is dereferenced below.
        Step();
    }
    return *ServicesManager::Instance();
}

ServicesManager& ClientWithBackend::SignOn() {
    ServicesManager& root = StartServices();
    for (int second = 0; second < 60 && !root.IsReady(); second++)
        Run(1);
    // Without a sign-on the test fails but still gets the services back.
    EXPECT_TRUE(root.IsReady());
    return root;
}

std::vector<JsonValue> ClientWithBackend::Calls(EndpointType service, std::string_view action) const {
    std::vector<JsonValue> bodies;
    // A call without a body counts, too, as an empty JsonValue, so the size is the number of
    // calls.
    for (const ServerRequest& request : Http.RequestsTo("/" + ToString(service) + "/" + std::string(action)))
        bodies.push_back(request.Body.empty() ? JsonValue() : JsonValue::Parse(request.Body));
    return bodies;
}

void ClientWithBackend::AnswerOnce(const std::string& path, ServerReply reply) {
    BackendCalls::AnswerOnce(Http.Handlers, path, std::move(reply));
}
