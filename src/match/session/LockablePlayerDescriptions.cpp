/*
 * Builds the message with a player's avatar and cards, and keeps the normal player's one for other
 * threads. LoadPlayerDescription takes the deck selected in GameManager, then the one stored in
 * the preferences, then the shipped one, and gives up only when none of them can be used. Caching
 * and copying share one mutex, and the copy is handed out as serialized bytes, so other threads
 * don't hold the cached message itself.
 */
#include "match/session/LockablePlayerDescriptions.h"

#include "base/Format.h"
#include "base/Json.h"
#include "base/Log.h"
#include "base/Preferences.h"
#include "config/GameManager.h"
#include "config/cards/Deck.h"
#include "config/match/AiOpponent.h"
#include "engine/content/AssetCache.h"
#include "engine/content/TextAsset.h"

#include "match/protocol/PlayerService.pb.h"

// None when it cannot be read, or has no card that content knows.
static Ptr<Deck> ReadDeck(const std::string& json) {
    auto deck = Make<Deck>();
    try {
        Json::ReadInto(*deck, json);
    } catch (const Json::Error&) {
        return nullptr;
    }
    // Unknown cards go before the size is checked, so a deck of nothing but unknown cards counts
    // as none and the caller tries its next source.
    std::erase_if(deck->Cards, [](const DeckCardInfo& line) { return !GameManager::Instance().GetCard(line.Id); });
    return deck->Size() > 0 ? deck : nullptr;
}

static Ptr<Deck> LoadDeckFromDisk(const std::string& deckName, const std::string& defaultDeck) {
    if (Ptr<Deck> stored = ReadDeck(Preferences::GetText(deckName)))
        return stored;
    // A developer's deck that is broken stays where it is, to be mended.
    if (Preferences::GetText(deckName).empty())
        LockablePlayerDescriptions::CreateDefaultDeck(deckName, defaultDeck);
    // Read from content and not from the preference, so a match still gets a deck when the stored
    // text is broken.
    auto shipped = AssetCache::Load<TextAsset>(defaultDeck);
    return shipped ? ReadDeck(shipped->Text) : nullptr;
}

void LockablePlayerDescriptions::CreateDefaultDeck(const std::string& keyName, const std::string& deckName) {
    if (auto shipped = AssetCache::Load<TextAsset>(deckName))
        Preferences::SetText(keyName, shipped->Text);
}

std::shared_ptr<CcgRpc::PlayerDescription> LockablePlayerDescriptions::LoadPlayerDescription(PlayerType type) {
    Ptr<Deck> deck;
    if (type == PlayerType::Normal)
        deck = GameManager::Instance().SelectedDeck;
    else if (type == PlayerType::AiOpponent)
        deck = GameManager::Instance().AiOpponentSelectedDeck;
    else
        Log::Error(Format("PlayerServiceServer.LoadPlayerDescription Error: Invalid PlayerType {0}", type));
    // A missing selection and an invalid type both end up here with the standard deck.
    if (!deck)
        deck = LoadDeckFromDisk(_standardDeckKey, DefaultDeckName);

    auto description = std::make_shared<CcgRpc::PlayerDescription>();
    if (!deck)
        return description;
    description->set_avatarcardid(deck->AvatarCardId);
    for (int32_t id : deck->GetIDsAsList())
        description->add_deck(id);
    return description;
}

void LockablePlayerDescriptions::MainThread_CachePlayerDescriptions() {
    std::scoped_lock lock(_mutex);
    _playerDescription = LoadPlayerDescription(PlayerType::Normal);
}

std::optional<std::string> LockablePlayerDescriptions::ThreadSafe_CopyPlayerDescriptionToByteArray() {
    std::scoped_lock lock(_mutex);
    // None means that nothing was cached yet. A description without a deck still gives a value, an
    // empty string.
    return _playerDescription ? std::optional(_playerDescription->SerializeAsString()) : std::nullopt;
}
