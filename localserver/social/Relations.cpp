/*
 * Keeps friendships, requests and blocks as single records in the backend's stored state, each
 * with a kind, two ends and the time it began. Reading goes by key for one pair or through all
 * records for one player. A friendship is two records, one each way, and Add and Remove keep them
 * together, so changes should go through them. Requests and blocks have one direction only.
 */
#include "localserver/social/Relations.h"

#include "base/DateTime.h"

namespace LocalServer {

// The time is left out, so a pair has at most one record of a kind and Has can find it without
// knowing when it began. For kind 1 from "a" to "b" the key is "1 a b".
std::string Relations::KeyOf(const StoredRelation& relation) {
    return std::to_string(static_cast<int>(relation.kind)) + " " + relation.from + " " + relation.to;
}

// The two member pointers say which end must match and which is handed out, so From and To differ
// only in their order. It walks through the records of all players, unlike Has.
std::vector<Relations::Relation> Relations::List(Kind kind, End own, End other, const std::string& ouid) const {
    std::vector<Relation> found;
    for (const auto& [key, relation] : _backend.State().relations) {
        if (relation.kind == kind && relation.*own == ouid)
            found.push_back({relation.*other, relation.since});
    }
    return found;
}

std::vector<Relations::Relation> Relations::From(Kind kind, const std::string& ouid) const {
    return List(kind, &StoredRelation::from, &StoredRelation::to, ouid);
}

std::vector<Relations::Relation> Relations::To(Kind kind, const std::string& ouid) const {
    return List(kind, &StoredRelation::to, &StoredRelation::from, ouid);
}

bool Relations::Has(Kind kind, const std::string& from, const std::string& to) const {
    return _backend.State().relations.contains(KeyOf({.kind = kind, .from = from, .to = to}));
}

// Only a block by the other player counts; the player's own block does not stop this direction.
bool Relations::MayReach(const std::string& own, const std::string& other) const {
    return Has(Kind::Friend, own, other) && !Has(Kind::Blocked, other, own);
}

void Relations::Add(Kind kind, const std::string& from, const std::string& to) {
    // A relation that exists keeps its first time. This also ends the recursion below: the second
    // call stores the way back, and the third finds the first record and returns.
    if (Has(kind, from, to))
        return;
    const StoredRelation relation{.kind = kind, .from = from, .to = to, .since = DateTime::UtcNow().ToIsoText()};
    _backend.Change(&StoredState::relations, KeyOf(relation)) = relation;
    if (kind == Kind::Request)
        _backend.Push(to, "friends_changed", "{}");
    if (kind != Kind::Friend)
        return;
    // Each of the two calls tells its own first end, so both friends hear of it once.
    _backend.Push(from, "friends_changed", "{}");
    Add(kind, to, from);
}

void Relations::Remove(Kind kind, const std::string& from, const std::string& to) {
    if (!Has(kind, from, to))
        return;
    // Deleted before the call for the other direction, which would otherwise never come to an end.
    _backend.Delete(&StoredState::relations, KeyOf({.kind = kind, .from = from, .to = to}));
    if (kind == Kind::Friend)
        Remove(kind, to, from);
}

// The records are copied out first and deleted afterwards, because deleting would disturb the walk
// through the container.
std::vector<StoredRelation> Relations::TakeAllOf(const std::string& ouid) {
    std::vector<StoredRelation> taken;
    for (const auto& [key, relation] : _backend.State().relations) {
        if (relation.from == ouid || relation.to == ouid)
            taken.push_back(relation);
    }
    for (const StoredRelation& relation : taken)
        _backend.Delete(&StoredState::relations, KeyOf(relation));
    return taken;
}

void Relations::Forget(const std::string& ouid) {
    TakeAllOf(ouid);
}

// The ids are part of the keys, so the records have to be taken out under the old ones and stored
// under new ones: "1 a c" becomes "1 b c" when a turns into b. Their times stay, and nobody is
// notified.
void Relations::Rename(const std::string& from, const std::string& to) {
    for (StoredRelation& relation : TakeAllOf(from)) {
        for (std::string* end : {&relation.from, &relation.to}) {
            if (*end == from)
                *end = to;
        }
        _backend.Change(&StoredState::relations, KeyOf(relation)) = relation;
    }
}

}  // namespace LocalServer
