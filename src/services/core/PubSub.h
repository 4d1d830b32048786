#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/Event.h"
#include "engine/net/SocketIoClient.h"
#include "services/core/PushType.h"
#include "services/core/ServiceAction.h"

// Notices by type. The backend sends them over a socket ("matchready", "chatmessage"), and the client's own services
// announce in the same way that their data is new ("packages_refresh").
class PubSub : public BackendService {
    DESCRIBED(PubSub, BackendService)

public:
    // --- Who listens; stays over reboots ---

    // Stands for "no handler" where ids of handlers are kept.
    static constexpr int32_t InvalidID = -1;
    using PushCallback = std::function<void(const std::string& type, const std::string& payload)>;
    static int32_t AddPushHandler(const PushType& type, PushCallback callback) {
        return IdOf(type, HandlersOf(type).Add(std::move(callback)));
    }
    // The handler is removed together with the component.
    template <class T, class Callable>
    static int32_t AddPushHandler(const PushType& type, T* component, Callable handler) {
        return IdOf(type, HandlersOf(type).Add(component, std::move(handler)));
    }
    // May be called during a delivery, too: a handler that is gone is not called any more.
    static void RemoveHandler(const PushType& type, int32_t id);
    // In order of adding. What arrives may be of any type.
    static void CallHandlers(const std::string& type, const std::string& payload) { HandlersOf(type)(type, payload); }
    static void CreatePushNotification(const PushType& type, const std::string& payload = "{}") {
        CallHandlers(type, payload);
    }

    // --- The socket ---

    // There is a session; the socket may still be on its way.
    bool IsReady() const { return _authData != nullptr; }
    void SetEndpoints(const std::string& authEndPoint, const Ptr<AuthData>& authData) override;
    void OnRebootApplication() override { Abort(); }
    void Abort();

    struct PubSubResponse;
    struct LoginData;

private:
    using Handlers = Event<const std::string&, const std::string&>;
    static Handlers& HandlersOf(const std::string& type);
    // Counts over all types, unlike the events.
    static int32_t IdOf(const std::string& type, EventToken token);

    void EachFrame() override;
    void Destroyed() override { Abort(); }
    void RequestToken();
    void Connect(const std::string& token);

    Ptr<AuthData> _authData;
    std::string _connectionEndPoint;
    ServiceAction _tokenRequest{ServiceAction::WhenAborted::Nothing};
    Ptr<SocketIoClient> _socket;

    // In real seconds since the start.
    static constexpr double LongAgo = -10;
    double _lastResponseTime = LongAgo;
    int32_t _failCounter = 0;
    bool _failDialogTriggered = false;
};
