/*
 * Builds the deck of an arena run from its list of drafted card ids, merging copies of a card into
 * one entry, and takes name and art from the run's class when the content has it.
 */
#include "modes/arena/ArenaDeck.h"

#include <algorithm>

#include "collection/UIDeckUtils.h"
#include "collection/decks/DeckLooks.h"
#include "config/GameManager.h"

Ptr<ArenaClass> ArenaDeck::FindClass(int32_t id) {
    return FindById(GameManager::Instance().Config->SoloArenaData->ArenaClasses, id);
}

Ptr<InventoryDeck> ArenaDeck::Make(const ArenaClientInstance& run) {
    auto deck = ::Make<InventoryDeck>();
    deck->isValid = true;
    for (size_t i = 0; i < run.cardTypeHashes.size(); i++) {
        const int32_t id = run.cardTypeHashes[i];
        if (!deck->HoldsCard(id))
            deck->cards.push_back({.typeHash = id});
        // Ids 7 and 7 with premiums {true} give one entry with one premium and one regular copy,
        // as a missing flag counts as regular.
        auto line = std::ranges::find(deck->cards, id, &InventoryDeck::DeckCard::typeHash);
        (i < run.premiums.size() && run.premiums[i] ? line->numPremium : line->numRegular)++;
        if (auto cardType = UIDeckUtils::FindCardType(id); cardType && cardType->ClientCardData)
            deck->Tally(*cardType, 1, 1);
    }
    if (Ptr<ArenaClass> arenaClass = FindClass(run.selectedClassTypeHash)) {
        deck->SetUnlocalizedName(arenaClass->Name.RawKey);
        if (Ptr<DeckArtData> art = UIDeckUtils::FindArtOfClass(run.selectedClassTypeHash))
            deck->artTypeHash = art->ResourceId.Id;
    }
    return deck;
}
