#include "base/DateTime.h"
#include "base/Text.h"
#include "localserver/social/Relations.h"

namespace LocalServer {

// The account platform's social services.

namespace {

using Kind = Relations::Kind;

std::string NameOf(const LocalBackend& backend, const std::string& ouid) {
    return backend.State("accounts")[ouid]["username"].AsText();
}

JsonValue DescribeUser(const LocalBackend& backend, const std::string& ouid) {
    JsonValue user;
    user.Set("ouid", ouid).Set("username", NameOf(backend, ouid)).Set("avatar", "");
    return user;
}

// The part of a list that the call asks for. The next page begins at its start key.
JsonValue AnswerPage(const Action& action, const char* name, const JsonValue::List& items) {
    constexpr int UsualSize = 50;
    auto number = [&](const char* key, int otherwise) {
        return static_cast<size_t>(std::max(Text::ToInt(action.Request.Parameter(key)).value_or(otherwise), 0));
    };
    size_t begin = std::min(number("start_keys", 0), items.size());
    size_t end = std::min(begin + std::max<size_t>(number("size", UsualSize), 1), items.size());

    JsonValue page;
    page.Set(name, JsonValue::List(items.begin() + static_cast<ptrdiff_t>(begin),
                                   items.begin() + static_cast<ptrdiff_t>(end)));
    page.Set("total_count", static_cast<int64_t>(items.size()));
    page.Set("next_start_keys", end < items.size() ? std::to_string(end) : "");
    return JsonValue().Set("code", 0).Set("response", page);
}

// --- Presence ---

JsonValue DescribePresence(const LocalBackend& backend, const std::string& ouid) {
    const JsonValue& posted = backend.State("presence")[ouid];
    bool isCurrent = posted["expires"].AsInt() > DateTime::UtcNow().ToUnixSeconds();
    JsonValue presence;
    presence.Set("status", isCurrent ? "online" : "offline");
    presence.Set("status_info", isCurrent ? JsonValue::List{posted["info"]} : JsonValue::List());
    return presence;
}

// Who is blocked sees no way to watch, and is not told why.
JsonValue DescribePresenceTo(LocalBackend& backend, const std::string& reader, const std::string& ouid) {
    JsonValue presence = DescribePresence(backend, ouid);
    const JsonValue::List& infos = presence["status_info"].Items();
    if (infos.empty() || !Relations(backend).Has(Kind::Blocked, ouid, reader))
        return presence;
    JsonValue info = infos.front();
    JsonValue state = JsonValue::Parse(info["custom_data"].AsText());
    info.Set("custom_data", state.Set("DisallowSpectators", true).Write());
    return presence.Set("status_info", JsonValue::List{info});
}

std::string ShortText(const JsonValue& value) {
    constexpr size_t MostCharacters = 64;
    return std::string(Text::First(value.AsText(), MostCharacters));
}

// What the player's friends read; none for anything else.
std::optional<JsonValue> ReadPresence(const std::string& text) {
    try {
        const JsonValue sent = JsonValue::Parse(text);
        return JsonValue()
            .Set("Status", sent["Status"].AsInt())
            .Set("DoNotDisturb", sent["DoNotDisturb"].AsBool())
            .Set("DisallowSpectators", sent["DisallowSpectators"].AsBool())
            .Set("BuildSetId", sent["BuildSetId"].AsInt())
            .Set("MatchId", ShortText(sent["MatchId"]));
    } catch (const Json::Error&) {
        return std::nullopt;
    }
}

JsonValue AnswerPresence(LocalBackend& backend, const Action& action) {
    constexpr int SecondsToExpire = 60;
    JsonValue answer;
    answer.Set("message", "ok").Set("code", 0);
    if (action.Request.Method == "GET")
        return answer.Set("response", DescribePresence(backend, action.Ouid));
    auto state = ReadPresence(action.Body["custom_data"].AsText());
    if (!state)
        return LocalBackend::Failure(ResultCode::BadParameters);
    JsonValue info;
    info.Set("product_id", ShortText(action.Body["product_id"]));
    info.Set("player_status", ShortText(action.Body["player_status"]));
    info.Set("custom_data", state->Write());
    info.Set("platform", ShortText(action.Request.Header("x-platform")));
    info.Set("last_activity_timestamp", DateTime::UtcNow().ToIsoText());
    JsonValue posted;
    posted.Set("info", info).Set("expires", DateTime::UtcNow().ToUnixSeconds() + SecondsToExpire);
    backend.ChangeState("presence", action.Ouid) = posted;
    return answer.Set("response", JsonValue().Set("time_to_expire", SecondsToExpire));
}

// --- Lists ---

JsonValue::List ListFriends(LocalBackend& backend, const Action& action) {
    Relations relations(backend);
    JsonValue::List items;
    for (const auto& [other, since] : relations.From(Kind::Friend, action.Ouid)) {
        JsonValue item = DescribeUser(backend, other);
        item.Set("blocked", relations.Has(Kind::Blocked, action.Ouid, other));
        item.Set("friends_since", since);
        item.Set("presence", DescribePresenceTo(backend, action.Ouid, other));
        items.push_back(item);
    }
    return items;
}

JsonValue::List DescribeRequests(const LocalBackend& backend, const std::vector<Relations::Relation>& requests,
                                 const char* role) {
    JsonValue::List items;
    for (const auto& [other, since] : requests)
        items.push_back(JsonValue().Set("request_date", since).Set(role, DescribeUser(backend, other)));
    return items;
}

JsonValue::List ListRequests(LocalBackend& backend, const Action& action) {
    return DescribeRequests(backend, Relations(backend).To(Kind::Request, action.Ouid), "requester");
}

JsonValue::List ListSentRequests(LocalBackend& backend, const Action& action) {
    return DescribeRequests(backend, Relations(backend).From(Kind::Request, action.Ouid), "receiver");
}

JsonValue::List ListBlocked(LocalBackend& backend, const Action& action) {
    JsonValue::List items;
    for (const auto& [other, since] : Relations(backend).From(Kind::Blocked, action.Ouid))
        items.push_back(DescribeUser(backend, other));
    return items;
}

JsonValue::List Search(LocalBackend& backend, const Action& action) {
    std::string term = Text::ToLower(action.Request.Parameter("search_term"));
    JsonValue::List items;
    for (auto& [ouid, account] : backend.State("accounts").Members()) {
        std::string name = Text::ToLower(account["username"].AsText());
        if (!name.empty() && name.find(term) != std::string::npos)
            items.push_back(DescribeUser(backend, ouid));
    }
    return items;
}

// --- Actions ---

bool Befriend(Relations& relations, const std::string& own, const std::string& other) {
    if (!relations.Has(Kind::Request, other, own))
        return false;
    relations.Remove(Kind::Request, other, own);
    relations.Remove(Kind::Request, own, other);
    relations.Add(Kind::Friend, own, other);
    return true;
}

bool Ask(Relations& relations, const std::string& own, const std::string& other) {
    if (own == other || relations.Has(Kind::Friend, own, other) || relations.Has(Kind::Blocked, other, own))
        return false;
    // Both want it.
    if (!Befriend(relations, own, other))
        relations.Add(Kind::Request, own, other);
    return true;
}

template <Kind kind, bool isOwn>
bool End(Relations& relations, const std::string& own, const std::string& other) {
    const std::string& from = isOwn ? own : other;
    const std::string& to = isOwn ? other : own;
    bool was = relations.Has(kind, from, to);
    relations.Remove(kind, from, to);
    return was;
}

bool Block(Relations& relations, const std::string& own, const std::string& other) {
    if (own == other)
        return false;
    relations.Remove(Kind::Request, other, own);
    // Else the blocked one could still accept it.
    relations.Remove(Kind::Request, own, other);
    relations.Add(Kind::Blocked, own, other);
    return true;
}

// What a path lists when it is read, and does when it is posted to.
struct Service {
    const char* Path;
    const char* ListName;
    JsonValue::List (*List)(LocalBackend& backend, const Action& action);
    bool (*Do)(Relations& relations, const std::string& own, const std::string& other);
};
constexpr Service Services[] = {
    {"", "friend_list", &ListFriends, nullptr},
    {"/requests", "requests_list", &ListRequests, &Ask},
    {"/requests/sent", "requests_list", &ListSentRequests, nullptr},
    {"/requests/accept", nullptr, nullptr, &Befriend},
    {"/requests/reject", nullptr, nullptr, &End<Kind::Request, false>},
    {"/requests/cancel", nullptr, nullptr, &End<Kind::Request, true>},
    {"/unfriend", nullptr, nullptr, &End<Kind::Friend, true>},
    {"/block", "blocked", &ListBlocked, &Block},
    {"/unblock", nullptr, nullptr, &End<Kind::Blocked, true>},
    {"/search", "result", &Search, nullptr},
};

JsonValue Perform(LocalBackend& backend, const Service& service, const Action& action) {
    constexpr int Refused = 400;
    Relations relations(backend);
    JsonValue results{JsonValue::List()};
    for (const JsonValue& other : action.Body["ouids"].Items()) {
        bool isPlayer = !NameOf(backend, other.AsText()).empty();
        bool isDone = isPlayer && service.Do(relations, action.Ouid, other.AsText());
        results.Append(JsonValue().Set("message", isDone ? "ok" : "refused").Set("code", isDone ? 0 : Refused));
    }
    return JsonValue().Set("response_list", results);
}

const BackendPart friends([](LocalBackend& backend) {
    for (const Service& service : Services) {
        std::string path = std::string("social/v3/friends") + service.Path;
        backend.ForPlayers(EndpointType::Beam, path, [&](const Action& action) {
            if (!service.List || (service.Do && action.Request.Method == "POST"))
                return Perform(backend, service, action);
            return AnswerPage(action, service.ListName, service.List(backend, action));
        });
    }
    backend.ForPlayers(EndpointType::Beam, "presence/v1/presence", &AnswerPresence);
});

}  // namespace

}  // namespace LocalServer
