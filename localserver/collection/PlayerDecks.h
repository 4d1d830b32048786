#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "localserver/collection/Possessions.h"

struct DeckInfo;

namespace LocalServer {

// The decks of an account, most recently saved or played first. Whether a deck may be played follows from its cards and
// from what the player owns of them now.
class PlayerDecks {
public:
    // The deck of an event does not count.
    static constexpr int64_t MostDecks = 50;

    PlayerDecks(LocalBackend& backend, std::string ouid)
        : _backend(backend), _ouid(std::move(ouid)), _owned(_backend, _ouid) {}

    static StoredDeck DeckOf(const DeckInfo& preset, int64_t id);

    // Some decks with their cards, once for each account.
    void GiveStart();

    // None for an unknown id.
    const StoredDeck* Find(int64_t id) const;
    bool IsValid(const StoredDeck& deck) const;
    // As it is played: without withdrawn cards and, unless it is for an event, the copies that the player doesn't own.
    StoredDeck PlayablePartOf(const StoredDeck& stored) const;

    // As clients get them and save them.
    JsonValue Describe() const;
    // The decks, and behind them the presets that stay locked until the player has got them.
    JsonValue DescribeWithLocked() const;
    bool Hold(int32_t card) const;
    // Where copies of one kind were sold, plain or premium, the decks take those of the other kind.
    void ReplaceSold(int32_t card);

    // None when there are too many.
    std::optional<int64_t> Add(const std::string& displayName);
    // An empty one, which follows the rules of the event, even when there are too many.
    int64_t AddForEvent(int64_t eventId);
    // Adds a preset deck, and the cards in it.
    void AddPreset(const DeckInfo& preset);
    // These are false for what the account does not have, or what no deck may be.
    bool Save(const JsonValue& deck);
    bool Remove(int64_t id);
    // Clients offer the first deck for the next match.
    void PutFirst(int64_t id);

private:
    const std::vector<StoredDeck>& All() const;
    std::vector<StoredDeck>& Change();
    // An empty one, behind the others.
    StoredDeck& AddEmpty();
    int64_t NextId() const;

    LocalBackend& _backend;
    const std::string _ouid;
    Possessions _owned;
};

}  // namespace LocalServer
