#pragma once

#include "cards/Card3D.h"
#include "localserver/collection/Possessions.h"
#include "store/packs/Pack3D.h"
#include "store/packs/PackOpen3d.h"
#include "store/packs/PackOpenState.h"
#include "tests/support/app/TestGame.h"

// A player with packs to open.
class PackTable : public TestGame {
public:
    using Packs = std::vector<std::pair<std::string, int>>;

    // They take the place of those that an account begins with.
    explicit PackTable(const Packs& packs, GameOptions options = {});

    LocalServer::Possessions Owned() { return {Backend, Ouid}; }
    int64_t CardsOwned();

    // From the menu, until the packs lie there.
    bool Enter();
    bool ReachMode(PackOpenMode mode);
    // The one on the table.
    static Ref<SceneObject> PackOf(const std::string& key);
    static Ref<SceneObject> Target() { return Find("_dropTarget"); }
    // Those that have come out of the last pack.
    static std::vector<Ref<Card3D>> Cards();
    void DragPack(const std::string& key, const Place& to);
};
