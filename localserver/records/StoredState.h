#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "localserver/records/Account.h"

namespace LocalServer {

ENUM(RelationKind, uint8_t, Friend, Request, Blocked);

struct StoredRelation : StoredRecord {
    STORED_RECORD(StoredRelation, StoredRecord)

    STORED(kind, RelationKind);
    // The ids of both accounts.
    STORED(from, std::string);
    STORED(to, std::string);
    STORED(since, std::string);
};

// The answer to a call that may come again.
struct GivenAnswer : StoredRecord {
    STORED_RECORD(GivenAnswer, StoredRecord)

    STORED(call, std::string);
    STORED(time, int64_t);
    STORED(answer, std::string);
};

// A message to all players. Whatever else was posted goes to the clients as it is.
struct PostedMessage : StoredRecord {
    STORED_RECORD(PostedMessage, StoredRecord)

    STORED(id, int64_t);
    STORED(createdTime, int64_t);
    STORED(messageType, std::string);
};

// For an account, from whoever runs the server.
struct Grant : StoredRecord {
    STORED_RECORD(Grant, StoredRecord)

    // None: whoever signs on next.
    STORED(deviceId, std::string);
    // None leaves it as it is.
    STORED(tester, std::optional<bool>);
    STORED(unlocked, bool);
};

// A row of the database for each record, by its key.
template <class T>
using Section = OrderedMap<std::string, T>;

// All that the backend keeps.
struct StoredState : StoredRecord {
    STORED_RECORD(StoredState, StoredRecord)

    // By their ids.
    STORED(accounts, Section<Account>);
    // Which account signs on: by the device, by the name at a store, by that of a developer and by a code.
    STORED(devices, Section<std::string>);
    STORED(stores, Section<std::string>);
    STORED(developers, Section<std::string>);
    STORED(gamecodes, Section<std::string>);
    // By `Relations::KeyOf`.
    STORED(relations, Section<StoredRelation>);
    // By account.
    STORED(answers, Section<std::vector<GivenAnswer>>);

    // --- Single rows ---

    STORED(developerSecret, std::string);
    STORED(waitingGrants, std::vector<Grant>);
    STORED(messages, std::vector<PostedMessage>);
    // The highest numbers that messages and rewards have got so far.
    STORED(lastMessage, int64_t);
    STORED(lastReward, int64_t);
    // The place in `EventKinds`, or `WeeklyEvent::InTurn`.
    STORED(eventKind, int64_t);
};

}  // namespace LocalServer
