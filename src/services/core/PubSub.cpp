/*
 * Delivers notices by type to listeners, whether they come over the socket or from the client
 * itself. Once a session is set, `EachFrame` requests a token, and its answer opens the socket,
 * which logs in with that token on every connect. Pushes then go through `CallHandlers`, the same
 * way as local notices. The listeners are static and outlast `Abort`, which drops only the
 * session, the token request and the socket.
 */
#include "services/core/PubSub.h"

#include <map>
#include <utility>
#include <vector>

#include "base/ClassWide.h"
#include "base/Log.h"
#include "engine/GameTime.h"
#include "services/core/HTTPUtils.h"
#include "services/core/ServicePlace.h"

static const ServicePlaceOf<PubSub> pubSubPlace(ServiceEnum::PubSub, &ServicesManager::PubSub);

struct PubSub::PubSubResponse : HTTPUtils::BaseResult {
    DESCRIBED(PubSubResponse, HTTPUtils::BaseResult)

    std::string authToken;
};

// Sent first, so that the server knows whose socket this is.
struct PubSub::LoginData {
    DESCRIBED(LoginData)

    std::string auth;
    std::vector<std::string> features;
};

DESCRIBE(PubSub) {}
DESCRIBE(PubSub::PubSubResponse, authToken);
DESCRIBE(PubSub::LoginData, auth, features);

// --- Who listens ---

// By id, from 1 on.
static ClassWide<std::vector<std::pair<const void*, EventToken>>> handlersById;

// A type without listeners gets an empty list on first use. The map never moves its entries, so
// `IdOf` can keep a list's address as the mark of its type.
PubSub::Handlers& PubSub::HandlersOf(const std::string& type) {
    static ClassWide<std::map<std::string, Handlers>> handlers;
    return (*handlers)[type];
}

// The id is the length of the list after adding: the third handler gets 3 and lies at index 2.
// Entries must stay in the list after removal, or later ids would shift.
int32_t PubSub::IdOf(const std::string& type, EventToken token) {
    handlersById->emplace_back(&HandlersOf(type), token);
    return static_cast<int32_t>(handlersById->size());
}

void PubSub::RemoveHandler(const PushType& type, int32_t id) {
    if (id < 1 || id > std::ssize(*handlersById))
        return;
    Handlers& handlers = HandlersOf(type);
    // An id that was given out for another type is ignored, since its token belongs to a different
    // event.
    if (const auto& [owner, token] = (*handlersById)[static_cast<size_t>(id) - 1]; owner == &handlers)
        handlers.Remove(token);
}

// --- The socket ---

void PubSub::SetEndpoints(const std::string& authEndPoint, const Ptr<AuthData>& authData) {
    // Another account has signed on, and the socket still belongs to the last one.
    if (_authData && _authData->ouid != authData->ouid)
        Abort();
    BackendService::SetEndpoints(authEndPoint, authData);
    // Stored only after a possible `Abort`, which clears the endpoint and the session.
    _connectionEndPoint = ServicesManager::Instance()->Endpoint(EndpointType::PubsubConnections);
    _authData = authData;
}

void PubSub::Abort() {
    ForgetSession();
    _tokenRequest.Abort();
    if (_socket)
        std::exchange(_socket, nullptr)->Close();
    _authData = nullptr;
    _connectionEndPoint.clear();
    _lastResponseTime = LongAgo;
    _failCounter = 0;
    _failDialogTriggered = false;
}

void PubSub::EachFrame() {
    constexpr int32_t MaxFailRetries = 5;
    constexpr double SecondsBetweenRequests = 3;
    // A socket that has lost its connection still counts here, so a new token is requested only
    // after `Abort` has dropped it.
    if (!_authData || _socket || _tokenRequest.IsInFlight() ||
        GameTime::RealSinceStart() - _lastResponseTime < SecondsBetweenRequests)
        return;
    // Five refused requests lead to the dialog, once. Lost answers don't count, so without a line
    // the token is requested every 3 seconds or so, and only `Abort` sets the counter back.
    if (_failCounter < MaxFailRetries)
        RequestToken();
    else if (!std::exchange(_failDialogTriggered, true))
        ServicesManager::Instance()->AvailabilityManager.ReportFailedService(
            ServiceEnum::Count, AvailabilityManager::RequestedAction::ReconnectDialog);
}

void PubSub::RequestToken() {
    _tokenRequest.Get(*this, "", [this](const PubSubResponse& answer) {
        _lastResponseTime = GameTime::RealSinceStart();
        if (answer.resultCode == ResultCode::Ok)
            Connect(answer.authToken);
        else if (!HTTPUtils::IsAnswerLost(answer.resultCode))
            _failCounter++;
    });
}

// What arrives may be private or hold a match's key, so the log gets only its length.
void PubSub::Connect(const std::string& token) {
    using Text = SocketIoClient::Text;
    Log::Info("ConnectToPubSub at " + _connectionEndPoint);
    _socket = SocketIoClient::Open(_connectionEndPoint);
    // `wasConnected` lives in the handler, hence `mutable`, and so starts as false for each new
    // socket. The token is copied because every later connect needs it again.
    _socket->OnConnect.Add(this, [this, token, wasConnected = false]() mutable {
        _socket->Emit("message", Json::Write(LoginData{token}));
        Log::Info("Connected to PubSub");
        // Notices of the time without a connection are lost, so their subjects are fetched anew.
        if (std::exchange(wasConnected, true)) {
            // These calls reach only the client's own listeners, as if the backend had pushed;
            // "servermessage", for example, makes ServerMessages fetch its list.
            CreatePushNotification("packages");
            CreatePushNotification("servermessage");
            CreatePushNotification("friends_changed");
        }
    });
    _socket->OnDisconnect.Add(this, [] { Log::Warning("Disconnected from PubSub"); });
    _socket->OnError.Add(this, [](const std::string& error) { Log::Warning("PubSub socket error (" + error + ")"); });
    _socket->On("message").Add(this, [](const Text& payload, const Text&) {
        Log::Info("PubSub message of " + std::to_string(payload.value_or("").size()) + " bytes");
    });
    _socket->On("push").Add(this, [](const Text& type, const Text& payload) {
        // A push without a type reaches nobody. One without a payload is delivered with an empty
        // text, not with the "{}" of local notices.
        if (type)
            CallHandlers(*type, payload.value_or(""));
        Log::Info("push received (" + type.value_or("") + "): " + std::to_string(payload.value_or("").size()) +
                  " bytes");
    });
}
