#pragma once

#include <optional>
#include <string>

#include "base/ClassWide.h"
#include "engine/Singleton.h"
#include "services/core/PubSub.h"
#include "services/core/ServiceHandlers.h"

// A component of the UI scene that speaks to the player for the services: it puts its functions into the handlers.
class ServiceDialog {
public:
    virtual ~ServiceDialog() = default;
    virtual void AddTo(ServiceHandlers& handlers) = 0;
    // To be called when the player has signed on.
    virtual void DestroyFirstTimeSignOnWin() {}
};

// Hands the services all dialogs of the UI scene, and tells of failed calls and lost connections itself.
class ServiceDialogs : public Singleton<ServiceDialogs> {
    DESCRIBED(ServiceDialogs, Component)

public:
    static void ServiceUnavailableHandler(ServiceEnum service);
    static void DisconnectHandler(ServiceEnum service, DisconnectReason reason, float secondsToAllowReconnect);
    static void HandleLoginElsewhere(const std::string& type, const std::string& data);
    static void ShowIdlePopup();
    static void ShowLoginElsewherePopup();
    // Until the restart calls this, each new scene shows the dialog of a disconnect again.
    static void ForgetDisconnect() { _unansweredDisconnect->reset(); }
    void DestroyFirstTimeLoginWin();

private:
    void OnRegistration() override;
    void FirstFrame() override;
    void Destroyed() override;

    ServiceHandlers _handlersBefore;
    int32_t _loginElsewhereHandler = PubSub::InvalidID;
    static ClassWide<std::optional<DisconnectReason>> _unansweredDisconnect;
    bool _hasShownDisconnect = false;
};
