#include "services/core/PubSub.h"

#include <algorithm>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "base/ClassWide.h"
#include "base/Log.h"
#include "engine/GameTime.h"
#include "engine/Guarded.h"
#include "services/core/HTTPUtils.h"
#include "services/core/ServicePlace.h"

static const ServicePlaceOf<PubSub> place(ServiceEnum::PubSub, &ServicesManager::PubSub);

struct PubSub::PubSubResponse : HTTPUtils::BaseResult {
    DESCRIBED(PubSubResponse, HTTPUtils::BaseResult)

    std::string authToken;
};

// Tells the server who is there.
struct PubSub::LoginData {
    DESCRIBED(LoginData)

    std::string auth;
    std::vector<std::string> features;
};

namespace {

struct PushHandler {
    int32_t ID;
    PubSub::PushCallback Callback;
    bool IsRemoved = false;
};
ClassWide<std::map<std::string, std::vector<std::shared_ptr<PushHandler>>>> pushHandlersByType;
ClassWide<int32_t> lastId;

}  // namespace

DESCRIBE(PubSub) {}

DESCRIBE(PubSub::PubSubResponse) {
    FIELD(authToken);
}

DESCRIBE(PubSub::LoginData) {
    FIELD(auth);
    FIELD(features);
}

// --- Who listens ---

int32_t PubSub::AddPushHandler(const std::string& type, PushCallback callback) {
    (*pushHandlersByType)[type].push_back(std::make_shared<PushHandler>(++*lastId, std::move(callback)));
    return *lastId;
}

void PubSub::RemoveHandler(const std::string& type, int32_t id) {
    auto found = pushHandlersByType->find(type);
    if (found == pushHandlersByType->end())
        return;
    std::erase_if(found->second, [id](const auto& handler) {
        bool isIt = handler->ID == id;
        handler->IsRemoved = handler->IsRemoved || isIt;
        return isIt;
    });
}

void PubSub::CallHandlers(const std::string& type, const std::string& payload) {
    auto found = pushHandlersByType->find(type);
    if (found == pushHandlersByType->end())
        return;
    auto present = found->second;
    for (const auto& handler : present) {
        if (!handler->IsRemoved)
            Guarded(type, [&] { handler->Callback(type, payload); });
    }
}

// --- The socket ---

void PubSub::SetEndpoints(const std::string& authEndPoint, const Ptr<AuthData>& authData) {
    // The socket still speaks for the other account.
    if (_authData && _authData->ouid != authData->ouid)
        Abort();
    _authEndPoint = authEndPoint;
    _connectionEndPoint = ServicesManager::Instance()->Endpoint(EndpointType::PubsubConnections);
    _authData = authData;
}

void PubSub::Abort() {
    _token.GiveUp();
    if (_socket)
        std::exchange(_socket, nullptr)->Close();
    _authData = nullptr;
    _authEndPoint.clear();
    _connectionEndPoint.clear();
    _lastResponseTime = LongAgo;
    _failCounter = 0;
    _failDialogTriggered = false;
}

void PubSub::EachFrame() {
    constexpr int32_t MaxFailRetries = 5;
    constexpr double SecondsBetweenRequests = 3;
    if (!_authData || _socket || _token.IsExpecting() ||
        GameTime::RealSinceStart() - _lastResponseTime < SecondsBetweenRequests)
        return;
    if (_failCounter < MaxFailRetries)
        RequestToken();
    else if (!std::exchange(_failDialogTriggered, true))
        ServicesManager::Instance()->AvailabilityManager.ReportFailedService(
            ServiceEnum::Count, AvailabilityManager::RequestedAction::ReconnectDialog);
}

void PubSub::RequestToken() {
    HTTPUtils::Get(_authEndPoint, "", _authData->token, [this, ticket = _token.Expect()](const PubSubResponse& answer) {
        if (!ticket)
            return;
        _token.GiveUp();
        _lastResponseTime = GameTime::RealSinceStart();
        if (answer.resultCode == ResultCode::Ok)
            Connect(answer.authToken);
        else
            _failCounter++;
    });
}

// What arrives may be private or hold a match's key, so the log gets only its length.
void PubSub::Connect(const std::string& token) {
    using Text = SocketIoClient::Text;
    Log::Info("ConnectToPubSub at " + _connectionEndPoint);
    _socket = SocketIoClient::Open(_connectionEndPoint);
    _socket->OnConnect.Add(this, [this, token] {
        _socket->Emit("message", Json::Write(LoginData{token}));
        Log::Info("Connected to PubSub");
    });
    _socket->OnDisconnect.Add(this, [] { Log::Warning("Disconnected from PubSub"); });
    _socket->OnError.Add(this, [](const std::string& error) { Log::Warning("PubSub socket error (" + error + ")"); });
    _socket->On("message").Add(this, [](const Text& payload, const Text&) {
        Log::Info("PubSub message of " + std::to_string(payload.value_or("").size()) + " bytes");
    });
    _socket->On("push").Add(this, [](const Text& type, const Text& payload) {
        if (!type)
            return Log::Warning("A push without a type is ignored.");
        CallHandlers(*type, payload.value_or(""));
        Log::Info("push received (" + *type + "): " + std::to_string(payload.value_or("").size()) + " bytes");
    });
}
