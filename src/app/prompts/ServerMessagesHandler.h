#pragma once

#include <functional>

#include "engine/Singleton.h"
#include "menu/State.h"
#include "services/core/ServerMessages.h"

// Shows the backend's messages one after another, and does what they order: restart or quit.
class ServerMessagesHandler : public Singleton<ServerMessagesHandler> {
    DESCRIBED(ServerMessagesHandler, Component)

public:
    // From now on, messages are shown as soon as they come.
    void BeginPolling() { _isPolling = true; }
    // Calls back when there are none left and none is up, with the state that the menus should go to next, or an empty
    // name.
    using Completed = std::function<void(const StateInfo& nextState)>;
    void HandleServerMessages(Completed completed = {}) { StartRoutine(HandleWhenFree(std::move(completed))); }

private:
    using Message = ServerMessages::ServerMessageData;

    void EachFrame() override;
    Routine HandleWhenFree(Completed completed);
    void HandleNext(const Completed& completed);
    void Exit(const Completed& completed, const StateInfo& nextState);
    Routine SetSeen(int64_t messageId, std::function<void()> goOn);

    void ShowPopup(const Message& message, const Completed& completed);
    void HandleBalanceChange(const Message& message, const Completed& completed);
    Routine ShowBalanceChangeWindow(ServerMessages::BalanceChange changes, Completed completed);

    bool _isPolling = false;
    bool _isMessageUp = false;
};
