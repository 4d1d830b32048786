#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "services/core/BaseServicesFetch.h"
#include "services/core/PubSub.h"

struct BalanceChangeEntryRaw {
    DESCRIBED(BalanceChangeEntryRaw)

    int32_t cardTypeHash = 0;
    std::string balanceType;
    std::vector<std::string> balanceAreas;
};

struct BalanceChangeRaw {
    DESCRIBED(BalanceChangeRaw)

    // Without a list there is no change at all; an empty one is told as such.
    std::optional<std::vector<BalanceChangeEntryRaw>> changes;
};

// What a message is for the backend and the client alike.
struct ServerMessageContent {
    DESCRIBED(ServerMessageContent)

    int64_t id = 0;
    std::string title;
    std::string message;
    std::string url;
    int64_t createdTime = 0;
    bool isUserSpecific = false;
    std::string subType;
    std::string imageKey;
};

struct ServerMessageDataRaw : ServerMessageContent {
    DESCRIBED(ServerMessageDataRaw, ServerMessageContent)

    std::string messageUrgency;
    std::string messageType;
    std::string messageSubType;
    std::optional<BalanceChangeRaw> balanceChange;
};

struct ServerMessagesFetchResponse : HTTPUtils::BaseResult {
    DESCRIBED(ServerMessagesFetchResponse, HTTPUtils::BaseResult)

    std::vector<ServerMessageDataRaw> messages;
};

// Notices of the backend to all players or to this one.
class ServerMessages : public BaseServicesFetch<ServerMessagesFetchResponse> {
    DESCRIBED(ServerMessages, PolledService)

public:
    NESTED_ENUM(Urgency, int32_t, Poll, Push, Disable);
    NESTED_ENUM(Type, int32_t, Popup, Notice, Disconnect, Exit, Restart);
    NESTED_ENUM(SubType, int32_t, None, Balance);
    NESTED_ENUM(BalanceType, int32_t, Nerf, Buff);

    struct BalanceChangeEntry {
        int32_t cardTypeHash = 0;
        BalanceType balanceType = BalanceType::Nerf;
        std::vector<std::string> balanceAreas;
    };
    struct BalanceChange {
        std::vector<BalanceChangeEntry> changes;
    };
    struct ServerMessageData : ServerMessageContent {
        Urgency messageUrgency = Urgency::Disable;
        Type messageType = Type::Popup;
        std::optional<BalanceChange> balanceChange = {};
    };

    // A fetch has ended since the client was started, even without an answer. A new session changes nothing about it.
    bool IsReady() const override { return _isReady; }
    // The messages that the player has not seen. "server_messages_refresh" tells of new ones.
    const std::vector<ServerMessageData>& Messages() const { return _messages; }
    // Once the backend knows, the list loses the message and is fetched anew. The callback runs after that, or after a
    // failure.
    void SetSeen(int64_t messageId, Callback callback = {});

    void Init() override;
    void SetEndpoints(const std::string& endPoint, const Ptr<AuthData>& authData) override;
    void Abort() override;

    struct SetSeenRequest;

private:
    std::string GetUrlPath() const override;
    void OnResponse(const ServerMessagesFetchResponse& answer, Completed completed) override;

    std::vector<ServerMessageData> _messages;
    bool _isReady = false;
    // Of this session; some may be answered. None where the service may not be called.
    std::vector<Ptr<HttpRequest>> _marks;
};
