/*
 * Gives an account the wanted packs in place of its core packs and plays through their opening.
 * The exchange is handed to the base class as the Prepare step of the game's options. Enter then
 * leads from the menu to the idle mode.
 */
#include "tests/support/app/PackTable.h"

static GameOptions WithPacks(const PackTable::Packs& packs, GameOptions options) {
    // Holds its own copy of the packs, as it outlives this call, and replaces a Prepare that the
    // caller has set.
    options.Prepare = [packs](TestGame& game) {
        LocalServer::Possessions owned(game.Backend, game.Ouid);
        // Adding the negative count leaves none: 3 and -3 make 0.
        owned.AddPackages("cardpack_core", -owned.Packages("cardpack_core"));
        for (const auto& [key, count] : packs)
            owned.AddPackages(key, count);
    };
    return options;
}

PackTable::PackTable(const Packs& packs, GameOptions options) : TestGame(WithPacks(packs, std::move(options))) {}

int64_t PackTable::CardsOwned() {
    int64_t count = 0;
    for (const auto& [card, copies] : Owned().Cards())
        count += copies.regular + copies.premium;
    return count;
}

bool PackTable::Enter() {
    // Each step runs only if the one before it has succeeded.
    return Press("_packsContainer") && Reach("PackOpenState") && ReachMode(PackOpenMode::PACK_SELECT_IDLE);
}

bool PackTable::ReachMode(PackOpenMode mode) {
    return Until([mode] {
        auto states = SceneObject::FindAll<PackOpenState>();
        return !states.empty() && states[0]->Mode() == mode;
    });
}

Ref<SceneObject> PackTable::PackOf(const std::string& key) {
    for (const Ref<Pack3D>& pack : SceneObject::FindAll<Pack3D>()) {
        if (pack->BundleKey == key)
            return &pack->Object();
    }
    return nullptr;
}

std::vector<Ref<Card3D>> PackTable::Cards() {
    // Throws if there is no PackOpen3d in the scene.
    std::vector<Ref<Card3D>> cards = SceneObject::FindAll<PackOpen3d>().at(0)->Cards;
    std::erase_if(cards, [](const Ref<Card3D>& card) { return !card->Object().IsActive(); });
    return cards;
}

void PackTable::DragPack(const std::string& key, const Place& to) {
    Place from = PackOf(key);
    auto act = [this](const Place& at, TouchPhase phase) {
        if (IsPhone())
            Touch(at, phase);
        else
            phase == TouchPhase::Began ? PressMouse(at) : phase == TouchPhase::Moved ? MoveMouse(at) : ReleaseMouse(at);
    };
    act(from, TouchPhase::Began);
    // A stop halfway gives the drag a move between its two ends.
    act(Lerp(from.Position, to.Position, 0.5f), TouchPhase::Moved);
    act(to, TouchPhase::Moved);
    act(to, TouchPhase::Ended);
}
