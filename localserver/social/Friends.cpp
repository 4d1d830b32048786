/*
 * Answers the calls of the friends service from one table that gives each path a function to list
 * with, one to act with, or both. Reading calls build a whole list from Relations or the accounts,
 * and AnswerPage cuts the wanted part out of it. Acting calls go through Perform, which runs the
 * action once for each id in the body. All lasting changes are made by Relations, so the actions
 * here decide only which records must exist or go.
 */
#include <array>

#include "base/Text.h"
#include "base/TextSearch.h"
#include "localserver/social/Presence.h"
#include "localserver/social/Relations.h"

namespace LocalServer {

// The friends service of the account platform.

namespace {

using Kind = Relations::Kind;

const std::string& NameOf(const LocalBackend& backend, const std::string& ouid) {
    return backend.AccountOf(ouid).username;
}

JsonValue DescribeUser(const LocalBackend& backend, const std::string& ouid) {
    JsonValue user;
    user.Set("ouid", ouid).Set("username", NameOf(backend, ouid)).Set("avatar", "");
    return user;
}

// The part of a list that the call asks for. The next page begins at its start key.
JsonValue AnswerPage(const Action& action, const char* name, const JsonValue::List& items) {
    constexpr int UsualSize = 50;
    // A parameter that gives no number takes the usual value, and a negative one becomes 0 before
    // the cast, which would otherwise make it huge.
    auto number = [&](const char* key, int otherwise) {
        return static_cast<size_t>(std::max(Text::ToInt(action.Request.Parameter(key)).value_or(otherwise), 0));
    };
    // A start beyond the end is pulled back to it and gives an empty page instead of an iterator
    // out of range.
    size_t begin = std::min(number("start_keys", 0), items.size());
    // At least one item is taken, or a size of 0 would give the same start key again and again.
    // With 120 items and the usual size, start 50 gives items 50 to 99 and the next key "100";
    // start 100 gives the last 20 and an empty key.
    size_t end = std::min(begin + std::max<size_t>(number("size", UsualSize), 1), items.size());

    JsonValue page;
    page.Set(name, JsonValue::List(items.begin() + static_cast<ptrdiff_t>(begin),
                                   items.begin() + static_cast<ptrdiff_t>(end)));
    page.Set("total_count", static_cast<int64_t>(items.size()));
    page.Set("next_start_keys", end < items.size() ? std::to_string(end) : "");
    return JsonValue().Set("code", 0).Set("response", page);
}

// --- Lists ---

JsonValue::List ListFriends(LocalBackend& backend, const Action& action) {
    Relations relations(backend);
    JsonValue::List items;
    for (const auto& [other, since] : relations.From(Kind::Friend, action.Ouid)) {
        JsonValue item = DescribeUser(backend, other);
        item.Set("blocked", relations.Has(Kind::Blocked, action.Ouid, other));
        item.Set("friends_since", since);
        // The asking player is the reader, so a friend who has blocked this player is described
        // without a way to watch.
        item.Set("presence", Presence::Describe(backend, other, action.Ouid));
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

// A request is stored once, from the asker to the asked. This list finds it by its receiving end,
// ListSentRequests by its sending end.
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

// Clients show only the first ones, so the nearest names come first: whole ones before beginnings before others, and
// each time those with the accents that were typed.
JsonValue::List Search(LocalBackend& backend, const Action& action) {
    // Two forms of the term are kept: the simplified one decides whether a name matches at all,
    // the typed one only how early it comes.
    const std::string typed = Text::ToLower(Text::Trim(action.Request.Parameter("search_term")));
    const std::string term = TextSearch::Simplify(typed);
    std::array<JsonValue::List, 6> found;
    for (const auto& [ouid, account] : backend.State().accounts) {
        const std::string name = TextSearch::Simplify(account.username);
        // An empty term has to be caught here, because it would be found in every name.
        if (term.empty() || name.find(term) == std::string::npos)
            continue;
        const size_t likeness = name == term ? 0 : name.starts_with(term) ? 1 : 2;
        const bool isAsTyped = Text::ToLower(account.username).find(typed) != std::string::npos;
        // Likeness weighs more than accents: a name that begins with the term goes to list 2 if it
        // also holds the text as typed, or else to list 3. Both come after the whole names in
        // lists 0 and 1, and before lists 4 and 5.
        found[2 * likeness + (isAsTyped ? 0 : 1)].push_back(DescribeUser(backend, ouid));
    }
    JsonValue::List all;
    for (const JsonValue::List& some : found)
        all.insert(all.end(), some.begin(), some.end());
    return all;
}

// --- Actions ---

bool Befriend(Relations& relations, const std::string& own, const std::string& other) {
    // Without a request from the other player nothing changes, and the answer tells whether the
    // two are friends already. Accepting twice thus succeeds, while nobody can become a friend
    // unasked.
    if (!relations.Has(Kind::Request, other, own))
        return relations.Has(Kind::Friend, own, other);
    relations.Remove(Kind::Request, other, own);
    // A request the other way would be pointless now, and would stay in the lists of both.
    relations.Remove(Kind::Request, own, other);
    relations.Add(Kind::Friend, own, other);
    return true;
}

// The order of the checks matters. The player's own block refuses the request openly, while a
// block by the other player must be noticed before anything is stored or pushed.
bool Ask(Relations& relations, const std::string& own, const std::string& other) {
    if (own == other || relations.Has(Kind::Friend, own, other) || relations.Has(Kind::Blocked, own, other))
        return false;
    // A blocked player is not told so: the request just seems to wait for an answer.
    if (relations.Has(Kind::Blocked, other, own))
        return true;
    // If the other one has asked already, the two are friends now.
    if (!Befriend(relations, own, other))
        relations.Add(Kind::Request, own, other);
    return true;
}

// Also succeeds when the other player has ended it before.
template <Kind kind>
bool End(Relations& relations, const std::string& own, const std::string& other) {
    relations.Remove(kind, own, other);
    return true;
}

// The request to reject runs from the other player to this one, so the ends are swapped.
// Cancelling uses End directly, as there the player is the sender.
bool Reject(Relations& relations, const std::string& own, const std::string& other) {
    return End<Kind::Request>(relations, other, own);
}

// Works in one direction and leaves a friendship in place. What the blocked friend sends or may
// watch is held back by looking for the Blocked record, so removing that record is enough to undo
// it.
bool Block(Relations& relations, const std::string& own, const std::string& other) {
    if (own == other)
        return false;
    relations.Remove(Kind::Request, other, own);
    // Otherwise the blocked player could still accept the request.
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
// Each row needs a List or a Do, since the handler calls one of them without a further check. A
// row with only one of them uses it for whatever method the call has; only rows with both look at
// the method.
constexpr Service Services[] = {
    {"", "friend_list", &ListFriends, nullptr},
    {"/requests", "requests_list", &ListRequests, &Ask},
    {"/requests/sent", "requests_list", &ListSentRequests, nullptr},
    {"/requests/accept", nullptr, nullptr, &Befriend},
    {"/requests/reject", nullptr, nullptr, &Reject},
    {"/requests/cancel", nullptr, nullptr, &End<Kind::Request>},
    {"/unfriend", nullptr, nullptr, &End<Kind::Friend>},
    {"/block", "blocked", &ListBlocked, &Block},
    {"/unblock", nullptr, nullptr, &End<Kind::Blocked>},
    {"/search", "result", &Search, nullptr},
};

// Each id gets its own result, in the order of the body, so one refusal does not stop the rest. An
// id without a username counts as no player and never reaches the action, which keeps records
// about unknown ids out of the state.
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
        // The handler goes on using its row after this loop, so the table must live as long as the
        // program.
        backend.ForPlayers(EndpointType::Beam, path, [&](const Action& action) {
            if (!service.List || (service.Do && action.Request.Method == "POST"))
                return Perform(backend, service, action);
            return AnswerPage(action, service.ListName, service.List(backend, action));
        });
    }
});

}  // namespace

}  // namespace LocalServer
