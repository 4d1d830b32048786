#pragma once

#include <concepts>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/JsonValue.h"
#include "engine/net/server/HttpHandlers.h"
#include "localserver/Database.h"
#include "localserver/GivenAnswers.h"
#include "localserver/records/StoredState.h"
#include "localserver/social/PostedPresence.h"
#include "services/core/Endpoints.h"
#include "services/core/PushType.h"
#include "services/core/ResultCode.h"

namespace LocalServer {

// One call of a client.
struct Action {
    const ServerRequest& Request;
    const JsonValue& Body;
    // The account that is signed on; empty in actions for everybody.
    std::string Ouid = {};
};

// A small backend for playing and testing without the real one. Each service is a `BackendPart` in a file of its own.
// State is JSON and lasts over restarts. What no part answers comes from a folder of files, if there is one:
// "Shop/list.json".
class LocalBackend {
public:
    // More than any client sends.
    static constexpr size_t MostRequestBytes = 256 << 10;

    // Answers through `handlers`: those of a server, or of a test without a network.
    // Keeps its state in `folder`; throws with a sentence when that cannot be used.
    LocalBackend(HttpHandlers& handlers, const std::string& folder, std::string answersFolder = {});
    LocalBackend(const LocalBackend&) = delete;

    // --- Calls ---

    // Takes the backend and the action, or the action alone. Answers a JSON object, or null when there is nothing to
    // tell; without a "resultCode" the call has worked.
    struct Handler : std::function<JsonValue(LocalBackend& backend, const Action& action)> {
        using function::function;
        template <std::invocable<const Action&> Callable>
        Handler(Callable answer)
            : function([answer = std::move(answer)](LocalBackend&, const Action& action) { return answer(action); }) {}
    };
    // `ForPlayers` refuses everybody who is not signed on.
    void ForPlayers(EndpointType service, std::string_view name, Handler handler);
    void ForEverybody(EndpointType service, std::string_view name, Handler handler);
    // Only testers may make these calls, which are cheats.
    void ForTesters(EndpointType service, std::string_view name, Handler handler);
    // At "/operator/NAME", for whoever runs the server and so can read its key. Without a result the answer is 404.
    void ForOperator(std::string_view name, std::function<std::optional<JsonValue>(const JsonValue& body)> handler);
    const std::string& OperatorKey() const { return _operatorKey; }

    static JsonValue Failure(ResultCode code);

    // For what goes on between the calls, such as matches. Whoever runs the backend calls `Update` in steps of 20 ms.
    void InEachStep(std::function<void()> work) { _work.push_back(std::move(work)); }
    void Update();

    // For requests that are no action, such as those of web pages.
    HttpHandlers& Handlers() { return _handlers; }
    // Where clients reach the server: "http://127.0.0.1:3000".
    static std::string AddressFor(const ServerRequest& request);

    // --- State ---

    // Lasts over restarts. An answer leaves when all that it may tell of is saved.
    const StoredState& State() const { return _state; }
    // One record of a section; an empty one where there is none.
    template <class T>
    const T& Find(Section<T> StoredState::* section, const std::string& key) const {
        static const T none;
        const T* record = (_state.*section).Find(key);
        return record ? *record : none;
    }
    const Account& AccountOf(const std::string& ouid) const { return Find(&StoredState::accounts, ouid); }

    // These return a record that is about to change, or begin it. Only what was asked for in this way is written.
    template <class T>
    T& Change(Section<T> StoredState::* section, const std::string& key) {
        NoteChange(&(_state.*section), key);
        return (_state.*section)[key];
    }
    template <class T>
    T& Change(T StoredState::* row) {
        static_assert(!requires { typename T::mapped_type; }, "Name the record that changes");
        NoteChange(&(_state.*row));
        return _state.*row;
    }
    Account& ChangeAccount(const std::string& ouid) { return Change(&StoredState::accounts, ouid); }
    template <class T>
    void Delete(Section<T> StoredState::* section, const std::string& key) {
        if ((_state.*section).erase(key))
            NoteChange(&(_state.*section), key);
    }
    // Waits for the disk. False when that takes nothing now; the backend tries again each second.
    bool SaveChanges();
    // False while the disk takes nothing. Calls are answered all the same.
    bool CanSave() const { return !_database.IsFailing(); }

    // --- What is known only while the backend runs ---

    // By account. Clients tell it twice a minute, and it counts for a minute, so it needs no disk.
    std::map<std::string, PostedPresence> Presences;

    // Sends a notice to the account's clients that are connected now, or to all clients without an account.
    std::function<void(const std::string& ouid, const PushType& type, const std::string& payload)> Push =
        [](auto&&...) {};
    // Whether a push would reach the account.
    std::function<bool(const std::string& ouid)> IsConnected = [](auto&&) { return true; };
    // Whether a match goes on, or waits for somebody who may come back.
    std::function<bool()> HasMatches = [] { return false; };
    // Whether the account looked for others, and now plays the computer.
    std::function<bool(const std::string& ouid)> HasFoundNobody = [](auto&&) { return false; };

private:
    enum class Access : uint8_t { Everybody, Players };
    void Register(EndpointType service, std::string_view name, Access access, Handler handler);
    ServerReply Run(const Handler& handler, Access access, const ServerRequest& request);
    // Sent once the changes are saved.
    ServerReply AfterSaving(ServerReply reply);
    void NoteChange(const void* section, const std::string& key = {});
    void WriteChanges();
    JsonValue TakeOverEarlierState(const std::string& folder);
    void ReadOperatorKey(const std::string& folder);
    static ServerReply DescribeEndpoints(const ServerRequest& request);

    HttpHandlers& _handlers;
    std::string _operatorKey;
    Database _database;
    StoredState _state;
    // What is still to be handed to the database: records by their section and key, and single rows without a key.
    std::set<std::pair<const Field*, std::string>> _changes;
    GivenAnswers _givenAnswers{*this};
    std::vector<std::function<void()>> _work;
};

// One service of the backend. Stands as a static object in a file of its own:
//
//     static const BackendPart shop([](LocalBackend& backend) {
//         backend.ForPlayers(EndpointType::Shop, "fetchCatalog", [](const Action& action) { ... });
//     });
//
class BackendPart {
public:
    using Connect = void (*)(LocalBackend& backend);
    explicit BackendPart(Connect connect);
    static void ConnectAll(LocalBackend& backend);
};

}  // namespace LocalServer
