#include "localserver/LocalBackend.h"

#include <utility>
#include <vector>

#include "base/Files.h"
#include "base/Log.h"
#include "localserver/accounts/Sessions.h"

namespace LocalServer {

LocalBackend::LocalBackend(HttpHandlers& handlers, std::string stateFile, std::string answersFolder)
    : _handlers(handlers), _stateFile(std::move(stateFile)) {
    if (auto text = Files::Read(_stateFile)) {
        try {
            _state = JsonValue::Parse(*text);
        } catch (const Json::Error& error) {
            Log::Error("The players' state in " + _stateFile + " cannot be read, and begins anew: " + error.what());
            Files::Move(_stateFile, _stateFile + ".broken");
        }
    }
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
    // Clients put the path right behind it.
    document.Set("Beam", address + "/Beam/");
    return {.Body = document.Write({.Indented = true})};
}

// --- Actions ---

void LocalBackend::ForPlayers(EndpointType service, std::string_view name, Handler handler) {
    Answer(service, name, true, std::move(handler));
}

void LocalBackend::ForEverybody(EndpointType service, std::string_view name, Handler handler) {
    Answer(service, name, false, std::move(handler));
}

void LocalBackend::Answer(EndpointType service, std::string_view name, bool forPlayers, Handler handler) {
    auto answer = [this, forPlayers, handler = std::move(handler)](const ServerRequest& request) {
        return Run(handler, forPlayers, request);
    };
    std::string path = "/" + ToString(service) + "/" + std::string(name);
    _handlers.Add("GET", path, answer);
    _handlers.Add("POST", path, answer);
}

ServerReply LocalBackend::Run(const Handler& handler, bool forPlayers, const ServerRequest& request) {
    JsonValue body;
    try {
        if (!request.Body.empty())
            body = JsonValue::Parse(request.Body);
    } catch (const Json::Error& error) {
        Log::Warning(request.Path + " got a text that is no JSON: " + error.what());
        return {.Status = 400};
    }
    Action action{request, body};
    if (forPlayers) {
        Session session = Sessions::Find(*this, request);
        if (session.Refusal != ResultCode::Ok)
            return {.Body = Failure(session.Refusal).Write(), .Status = 401};
        action.Ouid = session.Ouid;
    }
    ServerReply reply{.Body = handler(action).Write()};
    SaveChanges();
    return reply;
}

void LocalBackend::Update() {
    for (const auto& work : _work)
        work();
    SaveChanges();
}

JsonValue LocalBackend::Failure(ResultCode code) {
    JsonValue answer;
    answer.Set("resultCode", static_cast<int>(code));
    return answer;
}

// --- State ---

JsonValue& LocalBackend::ChangeState(std::string_view name) {
    _hasChanged = true;
    return _state.Member(name);
}

void LocalBackend::SaveChanges() {
    if (std::exchange(_hasChanged, false))
        Save();
}

void LocalBackend::Save() {
    if (!Files::Write(_stateFile, _state.Write({.Indented = true})))
        Log::Error("The players' state cannot be saved in " + _stateFile);
}

// --- Parts ---

static std::vector<BackendPart::Connect>& Parts() {
    static std::vector<BackendPart::Connect> parts;
    return parts;
}

BackendPart::BackendPart(Connect connect) {
    Parts().push_back(connect);
}

void BackendPart::ConnectAll(LocalBackend& backend) {
    for (Connect connect : Parts())
        connect(backend);
}

}  // namespace LocalServer
