/*
 * Turns HTTP requests into calls of handlers that the parts of the backend register, and keeps the
 * players' state in memory with a database behind it. A request goes through ReadBody, the answers
 * already given, the session and the handler, while NoteChange gathers in _changes what is
 * changed. WriteChanges then makes rows of it, and AfterSaving holds the reply until the database
 * has tried to write them. The constructor reads the state before it connects the parts, since
 * their handlers work on it.
 */
#include "localserver/LocalBackend.h"

#include <algorithm>
#include <stdexcept>
#include <utility>
#include <vector>

#include "base/Files.h"
#include "base/Log.h"
#include "base/Random.h"
#include "base/Text.h"
#include "engine/net/Url.h"
#include "localserver/EarlierState.h"
#include "localserver/accounts/Sessions.h"

namespace LocalServer {

// None for a body that no client would send. The state has limits of its own for the texts in it.
static std::optional<JsonValue> ReadBody(const ServerRequest& request) {
    constexpr Json::ReadOptions Sane{.MostBytes = LocalBackend::MostRequestBytes, .MostDepth = 16};
    try {
        // A call without a body gets a null value and goes on; only a text that cannot be parsed
        // ends with none.
        return request.Body.empty() ? JsonValue() : JsonValue::Parse(request.Body, Sane);
    } catch (const Json::Error& error) {
        Log::Warning(request.Path + " got a text that it cannot take: " + error.what());
        return std::nullopt;
    }
}

// Web pages of other sites can reach this port, too, even by a host name that they have pointed at this machine.
static bool IsFromThisMachine(const ServerRequest& request) {
    const std::string host = request.Header("host"), origin = request.Header("origin");
    auto own = Url::Parse("http://" + (host.empty() ? "localhost" : host));
    if (!own || !(own->Host == "localhost" || own->Host == "127.0.0.1" || own->Host == "[::1]"))
        return false;
    auto page = Url::Parse(origin);
    return origin.empty() || (page && page->Origin() == own->Origin());
}

LocalBackend::LocalBackend(HttpHandlers& handlers, const std::string& folder, std::string answersFolder)
    : _handlers(handlers), _database(Files::Join(folder, "players.db")) {
    JsonValue stored = _database.Read();
    // Only an empty database looks for the earlier file, so players already taken over are not
    // overwritten.
    if (stored.IsNull())
        stored = TakeOverEarlierState(folder);
    StoredForm::Read(FieldTypeOf<StoredState>::Value, &_state, stored, "players");
    ReadOperatorKey(folder);
    _handlers.Admit = &IsFromThisMachine;
    auto answerFromFile = [answersFolder](const ServerRequest& request) {
        std::string file = request.Path.substr(1) + ".json";
        std::string path = Files::Join(answersFolder, file);
        if (answersFolder.empty() || !Files::IsPathInside(file) || !Files::Exists(path))
            return ServerReply{.Status = 404};
        return ServerReply{.File = path};
    };
    _handlers.Add("GET", "*", answerFromFile);
    _handlers.Add("POST", "*", answerFromFile);
    _handlers.Add("GET", "/config.json", &DescribeEndpoints);
    BackendPart::ConnectAll(*this);
}

std::string LocalBackend::AddressFor(const ServerRequest& request) {
    std::string host = request.Header("host");
    return "http://" + (host.empty() ? "127.0.0.1:3000" : host);
}

ServerReply LocalBackend::DescribeEndpoints(const ServerRequest& request) {
    std::string address = AddressFor(request);
    JsonValue document;
    for (const EnumInfo::Member& type : DescribeEnum(EndpointType()).Members())
        document.Set(type.Name, address + "/" + std::string(type.Name));
    document.Set("PubsubConnections", address);
    // Ends in a slash, because clients put the path right behind it.
    document.Set("Beam", address + "/Beam/");
    document.Set("RepeatedCalls", "Known");
    return {.Body = document.Write({.Indented = true})};
}

// --- Actions ---

void LocalBackend::ForPlayers(EndpointType service, std::string_view name, Handler handler) {
    Register(service, name, Access::Players, std::move(handler));
}

void LocalBackend::ForEverybody(EndpointType service, std::string_view name, Handler handler) {
    Register(service, name, Access::Everybody, std::move(handler));
}

void LocalBackend::ForTesters(EndpointType service, std::string_view name, Handler handler) {
    // ForPlayers has checked the session by then, so the account is known. The flag is read with
    // each call, so a change counts at once.
    ForPlayers(service, name, [this, handler = std::move(handler)](const Action& action) {
        bool isTester = AccountOf(action.Ouid).allowTP;
        return isTester ? handler(*this, action) : Failure(ResultCode::Unauthorized);
    });
}

void LocalBackend::ForOperator(std::string_view name,
                               std::function<std::optional<JsonValue>(const JsonValue& body)> handler) {
    _handlers.Add("POST", "/operator/" + std::string(name),
                  [this, handler = std::move(handler)](const ServerRequest& request) {
                      // The key is not empty here, because ReadOperatorKey makes one where the
                      // file has none.
                      if (request.Header("authorization") != "Bearer " + _operatorKey)
                          return ServerReply{.Status = 401};
                      std::optional<JsonValue> body = ReadBody(request);
                      if (!body)
                          return ServerReply{.Status = 400};
                      std::optional<JsonValue> answer = handler(*body);
                      return AfterSaving(answer ? ServerReply{.Body = answer->Write()} : ServerReply{.Status = 404});
                  });
}

void LocalBackend::Register(EndpointType service, std::string_view name, Access access, Handler handler) {
    auto answer = [this, access, handler = std::move(handler)](const ServerRequest& request) {
        return Run(handler, access, request);
    };
    std::string path = "/" + ToString(service) + "/" + std::string(name);
    _handlers.Add("GET", path, answer);
    _handlers.Add("POST", path, answer);
}

ServerReply LocalBackend::Run(const Handler& handler, Access access, const ServerRequest& request) {
    std::optional<JsonValue> body = ReadBody(request);
    if (!body)
        return {.Status = 400};
    // Looked up before the session: a repeated log-out has ended its session already.
    const GivenAnswers::Call call(request, access == Access::Players ? Sessions::AccountIn(request) : "");
    // A repeated answer waits for the database, too: the changes of the first call may not be
    // written yet.
    if (auto given = _givenAnswers.Find(call))
        return AfterSaving({.Body = std::move(*given)});
    Action action{request, *body};
    Session session;
    if (access == Access::Players) {
        session = Sessions::Find(*this, request);
        if (session.Refusal != ResultCode::Ok)
            return {.Body = Failure(session.Refusal).Write(), .Status = 401};
        action.Ouid = session.Ouid;
    }
    const JsonValue answer = handler(*this, action);
    // Most players are only told that something didn't work.
    if (const auto code = static_cast<ResultCode>(answer["resultCode"].AsInt()); code != ResultCode::Ok)
        Log::Info(request.Path + " is refused: " + ToString(code));
    ServerReply reply{.Body = answer.IsNull() ? "{}" : answer.Write()};
    // Comes after the handler, which runs within the session, and before Keep, so that a change
    // made here is counted.
    if (session.IsLeaving)
        Sessions::End(*this, request);
    // Has to come before AfterSaving, which empties _changes. So the answer is written together
    // with what the call changed.
    _givenAnswers.Keep(call, reply.Body, !_changes.empty());
    return AfterSaving(std::move(reply));
}

void LocalBackend::Update() {
    for (const auto& work : _work)
        work();
    // The work has no reply that would save its changes, so they are written here.
    WriteChanges();
}

JsonValue LocalBackend::Failure(ResultCode code) {
    JsonValue answer;
    answer.Set("resultCode", static_cast<int>(code));
    return answer;
}

// --- State ---

JsonValue LocalBackend::TakeOverEarlierState(const std::string& folder) {
    const std::string file = Files::Join(folder, "state.json");
    if (!Files::Exists(file))
        return {};
    JsonValue state = EarlierState::Read(file);
    _database.Write(Database::RowsOf(state));
    // The earlier file is renamed only once the rows are written. If that fails, it stays where it
    // is and the next start can try again.
    if (!_database.Finish())
        throw std::runtime_error("The players in " + file + " cannot be taken over");
    Files::Move(file, file + ".taken-over");
    Log::Info("The players in " + file + " are taken over. The file is kept as state.json.taken-over.");
    return state;
}

void LocalBackend::ReadOperatorKey(const std::string& folder) {
    const std::string file = Files::Join(folder, "operator-key");
    _operatorKey = Text::Trim(Files::Read(file).value_or(""));
    if (!_operatorKey.empty())
        return;
    _operatorKey = Random::Guid();
    if (!Files::Write(file, _operatorKey + "\n"))
        Log::Warning("The key for operators cannot be written to " + file + ", so nobody can make their calls.");
}

void LocalBackend::NoteChange(const void* section, const std::string& key) {
    const auto& fields = StoredState::StaticClass().Fields();
    // Finds the field by its address in _state. The section must be one of its fields, because the
    // result is used without a look at the end.
    const auto field = std::ranges::find_if(fields, [&](const Field& each) { return each.In(&_state) == section; });
    // Notes the place and not the value: WriteChanges reads it later, so two changes of one record
    // become one row with the last value.
    _changes.emplace(&*field, key);
}

void LocalBackend::WriteChanges() {
    Database::Changes rows;
    for (const auto& [field, key] : std::exchange(_changes, {})) {
        const void* value = field->In(&_state);
        // A field that is no map is one row with an empty section, as in Database::RowsOf.
        if (field->Type->Kind != FieldKind::Map) {
            rows[{"", std::string(field->Name)}] = StoredForm::Write(*field->Type, value);
            continue;
        }
        // A record that is gone from the map gets an empty text, which deletes its row.
        const void* record = field->Type->Map->Find(value, &key);
        rows[{std::string(field->Name), key}] = record ? StoredForm::Write(*field->Type->Element, record) : "";
    }
    _database.Write(std::move(rows));
}

ServerReply LocalBackend::AfterSaving(ServerReply reply) {
    WriteChanges();
    // The reply may be sent on the database's thread, and also after a failed try, so a full disk
    // delays replies but does not stop them.
    reply.Postpone = [this](std::function<void()> send) { _database.AfterWriting(std::move(send)); };
    return reply;
}

bool LocalBackend::SaveChanges() {
    WriteChanges();
    return _database.Finish();
}

// --- Parts ---

static std::vector<BackendPart::Connect>& Parts() {
    // Parts are static objects of several files, whose order of construction is not fixed. A
    // static inside a function is made with the first call, so the list exists before the first
    // part joins it.
    static std::vector<BackendPart::Connect> parts;
    return parts;
}

BackendPart::BackendPart(Connect connect) {
    Parts().push_back(connect);
}

void BackendPart::ConnectAll(LocalBackend& backend) {
    // Parts from different files come in no fixed order, so none may count on another being
    // connected.
    for (Connect connect : Parts())
        connect(backend);
}

}  // namespace LocalServer
