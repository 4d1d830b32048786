#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "rules/host/MatchConfiguration.h"

// The decks of a match on this device: those that a developer chose, or else the one in the preference store.
class LockablePlayerDescriptions {
public:
    static constexpr const char* _standardDeckKey = "StandardDeck";
    // Below content/texts.
    static constexpr const char* DefaultDeckName = "StandardDeck";

    // Only avatar and cards. Without any deck it has no cards.
    static std::shared_ptr<CcgRpc::PlayerDescription> LoadPlayerDescription(PlayerType type);
    // Stores a shipped deck under the key, if there is one of that name.
    static void CreateDefaultDeck(const std::string& keyName, const std::string& deckName);

    // Hands the player's description to other threads.
    void MainThread_CachePlayerDescriptions();
    std::optional<std::string> ThreadSafe_CopyPlayerDescriptionToByteArray();

private:
    std::mutex _mutex;
    std::shared_ptr<CcgRpc::PlayerDescription> _playerDescription;
};
