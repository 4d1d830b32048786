#include "localserver/social/Relations.h"

#include "base/DateTime.h"

namespace LocalServer {

namespace {

// Each relation is {kind, from, to, since}, and null once it has ended.
constexpr auto StateName = "relations";

JsonValue Describe(Relations::Kind kind, const std::string& from, const std::string& to) {
    return JsonValue().Set("kind", static_cast<int>(kind)).Set("from", from).Set("to", to);
}

}  // namespace

std::string Relations::KeyOf(const JsonValue& relation) {
    return std::to_string(relation["kind"].AsInt()) + " " + relation["from"].AsText() + " " + relation["to"].AsText();
}

std::vector<Relations::Relation> Relations::List(Kind kind, std::string_view own, std::string_view other,
                                                 const std::string& ouid) const {
    std::vector<Relation> found;
    for (auto& [key, relation] : _backend.State(StateName).Members()) {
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
    return !_backend.State(StateName)[KeyOf(Describe(kind, from, to))].IsNull();
}

bool Relations::MayReach(const std::string& own, const std::string& other) const {
    return Has(Kind::Friend, own, other) && !Has(Kind::Blocked, other, own);
}

void Relations::Add(Kind kind, const std::string& from, const std::string& to) {
    if (Has(kind, from, to))
        return;
    Put(Describe(kind, from, to).Set("since", DateTime::UtcNow().ToIsoText()));
    if (kind == Kind::Request)
        _backend.Push(to, "friends_changed", "{}");
    if (kind != Kind::Friend)
        return;
    _backend.Push(from, "friends_changed", "{}");
    Add(kind, to, from);
}

void Relations::Put(const JsonValue& relation) {
    _backend.ChangeState(StateName, KeyOf(relation)) = relation;
}

void Relations::Remove(Kind kind, const std::string& from, const std::string& to) {
    if (!Has(kind, from, to))
        return;
    _backend.ChangeState(StateName, KeyOf(Describe(kind, from, to))) = nullptr;
    if (kind == Kind::Friend)
        Remove(kind, to, from);
}

std::vector<JsonValue> Relations::TakeAllOf(const std::string& ouid) {
    std::vector<JsonValue> taken;
    for (auto& [key, relation] : _backend.State(StateName).Members()) {
        if (relation["from"].AsText() == ouid || relation["to"].AsText() == ouid)
            taken.push_back(relation);
    }
    for (const JsonValue& relation : taken)
        _backend.ChangeState(StateName, KeyOf(relation)) = nullptr;
    return taken;
}

void Relations::Forget(const std::string& ouid) {
    TakeAllOf(ouid);
}

void Relations::Rename(const std::string& from, const std::string& to) {
    for (JsonValue& relation : TakeAllOf(from)) {
        for (const char* end : {"from", "to"}) {
            if (relation[end].AsText() == from)
                relation.Set(end, to);
        }
        Put(relation);
    }
}

}  // namespace LocalServer
