#include "localserver/social/Relations.h"

#include <algorithm>

#include "base/DateTime.h"

namespace LocalServer {

namespace {

// All relations are one list of {kind, from, to, since}.
constexpr auto StateName = "relations";

bool Is(const JsonValue& relation, Relations::Kind kind, const std::string& from, const std::string& to) {
    return relation["kind"].AsInt() == static_cast<int>(kind) && relation["from"].AsText() == from &&
           relation["to"].AsText() == to;
}

}  // namespace

std::vector<Relations::Relation> Relations::List(Kind kind, std::string_view own, std::string_view other,
                                                 const std::string& ouid) const {
    std::vector<Relation> found;
    for (const JsonValue& relation : _backend.State(StateName).Items()) {
        if (relation["kind"].AsInt() == static_cast<int>(kind) && relation[own].AsText() == ouid)
            found.push_back({relation[other].AsText(), relation["since"].AsText()});
    }
    return found;
}

std::vector<Relations::Relation> Relations::From(Kind kind, const std::string& ouid) const {
    return List(kind, "from", "to", ouid);
}

std::vector<Relations::Relation> Relations::To(Kind kind, const std::string& ouid) const {
    return List(kind, "to", "from", ouid);
}

bool Relations::Has(Kind kind, const std::string& from, const std::string& to) const {
    return std::ranges::any_of(_backend.State(StateName).Items(),
                               [&](const JsonValue& relation) { return Is(relation, kind, from, to); });
}

void Relations::Add(Kind kind, const std::string& from, const std::string& to) {
    if (Has(kind, from, to))
        return;
    JsonValue relation;
    relation.Set("kind", static_cast<int>(kind)).Set("from", from).Set("to", to);
    relation.Set("since", DateTime::UtcNow().ToIsoText());
    _backend.ChangeState(StateName).Append(relation);
    if (kind == Kind::Friend)
        Add(kind, to, from);
}

void Relations::Remove(Kind kind, const std::string& from, const std::string& to) {
    if (!Has(kind, from, to))
        return;
    JsonValue::List rest = _backend.State(StateName).Items();
    std::erase_if(rest, [&](const JsonValue& relation) { return Is(relation, kind, from, to); });
    _backend.ChangeState(StateName) = rest;
    if (kind == Kind::Friend)
        Remove(kind, to, from);
}

void Relations::Forget(const std::string& ouid) {
    JsonValue::List rest = _backend.State(StateName).Items();
    std::erase_if(rest, [&](const JsonValue& relation) {
        return relation["from"].AsText() == ouid || relation["to"].AsText() == ouid;
    });
    _backend.ChangeState(StateName) = rest;
}

void Relations::Rename(const std::string& from, const std::string& to) {
    JsonValue::List relations = _backend.State(StateName).Items();
    for (JsonValue& relation : relations) {
        for (const char* end : {"from", "to"}) {
            if (relation[end].AsText() == from)
                relation.Set(end, to);
        }
    }
    _backend.ChangeState(StateName) = relations;
}

}  // namespace LocalServer
