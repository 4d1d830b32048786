#pragma once

#include <string>
#include <vector>

#include "localserver/LocalBackend.h"

namespace LocalServer {

// Who is whose friend, wants to be, or is blocked.
class Relations {
public:
    explicit Relations(LocalBackend& backend) : _backend(backend) {}

    // A friendship holds both ways, whoever began it.
    using Kind = RelationKind;
    struct Relation {
        std::string Ouid;
        std::string Since;
    };
    std::vector<Relation> From(Kind kind, const std::string& ouid) const;
    std::vector<Relation> To(Kind kind, const std::string& ouid) const;
    bool Has(Kind kind, const std::string& from, const std::string& to) const;
    // They are friends, and the other one has not blocked this one.
    bool MayReach(const std::string& own, const std::string& other) const;

    void Add(Kind kind, const std::string& from, const std::string& to);
    void Remove(Kind kind, const std::string& from, const std::string& to);
    void Forget(const std::string& ouid);
    // An account has got another id.
    void Rename(const std::string& from, const std::string& to);

    // The key of its record in the state.
    static std::string KeyOf(const StoredRelation& relation);

private:
    using End = std::string StoredRelation::*;
    std::vector<Relation> List(Kind kind, End own, End other, const std::string& ouid) const;
    std::vector<StoredRelation> TakeAllOf(const std::string& ouid);

    LocalBackend& _backend;
};

}  // namespace LocalServer
