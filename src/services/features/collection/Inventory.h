#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "services/core/BaseServicesFetch.h"
#include "services/core/ServiceAction.h"
#include "services/features/collection/ClientCardDataLookupProvider.h"
#include "services/features/collection/InventoryListResponse.h"

// The player's cards and decks, and what the player does with them.
class Inventory : public BaseServicesFetch<InventoryListResponse> {
    DESCRIBED(Inventory, PolledService)

public:
    using CardType = InventoryCardType;
    using CardTypes = std::vector<Ptr<CardType>>;
    using Deck = InventoryDeck;

    // Replaced as a whole by each fetch.
    struct InventoryDesc : Record {
        ~InventoryDesc() override;

        // The most decks that the player may have.
        int32_t deckLimit = 0;
        // Most recently saved first.
        std::vector<Ptr<Deck>> decks;
        CardTypes cardTypes;

        // None for an unknown one.
        Ptr<Deck> FindDeck(int64_t deckId) const;
        void RemoveDeck(int64_t deckId);
        void PutDeckToFront(const Ptr<Deck>& deck);
    };

    // "inventory_refresh" tells of each new one.
    bool IsReady() const override { return _inventoryDescription != nullptr; }
    // None until then.
    const Ptr<InventoryDesc>& InventoryDescription() const { return _inventoryDescription; }
    // By type hash; empty until then.
    const std::unordered_map<int32_t, Ptr<CardType>>& CardTypeLookup() const { return _cardTypeLookup; }
    Ptr<CardType> FindCardType(int32_t typeHash) const;

    // Facts that the backend does not send. Without a provider of its own the service uses the game's configuration.
    Ref<ClientCardDataLookupProvider> ClientCardDataProvider;
    IClientCardDataLookup& ClientCardDataLookup();

    // --- Decks at the backend ---

    using Success = std::function<void(bool success)>;
    // The name is a typed one or a key of the texts.
    void CreateDeck(const std::string& displayName, std::function<void(bool success, int64_t deckId)> callback);
    void CopyDeck(const Ptr<Deck>& deck, const std::string& copiedDeckName, Success callback);
    void DeleteDeck(const Ptr<Deck>& deck, Success callback);
    // Only when it has changed. After a failure the backend's decks are fetched anew.
    void SaveDeck(const Ptr<Deck>& deck, Success callback);
    // Drops what is not saved. There is no inventory until the backend has answered.
    void FetchAnew();

    // --- Changes to one deck, until it is saved ---

    // The one that was last set up for editing.
    const Ptr<Deck>& GetActiveDeck() const { return _activeDeck; }
    // Sets the deck up for editing, unless it is the active one and no refresh is forced. None for an unknown deck.
    const CardTypes* GetCardTypesForDeck(int64_t deckId, bool forceRefresh);
    void AddCardToDeck(int64_t deckId, CardType& cardType, DeckAddition copy = {});
    void RemoveCardFromDeck(int64_t deckId, CardType& cardType, bool isPremium);
    void RenameDeck(int64_t deckId, const std::string& newName, bool fromUser);
    void RenameDeckLocKey(int64_t deckId, const std::string& newNameLocKey);
    void SetArtTypeHash(int64_t deckId, int32_t artTypeHash);
    void SortDeckToFront(int64_t deckId);

    // --- Codes: decks and collections as short texts, for the clipboard ---

    static constexpr std::string_view ExportFormatVersion_ = "KX";
    // Copies in one line of a deck, and how many groups that makes from 0 on.
    static constexpr int32_t MaxCardsOfType_ = 8;
    static constexpr int32_t MaxCardsOfTypeRange_ = MaxCardsOfType_ + 1;
    static constexpr int32_t MaxDeckNameLength_ = 24;

    // False, and the clipboard stays, when something has no code.
    bool ExportDeckToClipboard(const Deck& deck) const;
    bool ExportCollectionToClipboard() const;
    // Fill the active deck, if it is empty. What the rules refuse is left out.
    bool CheckForDeckInClipboard() const;
    bool ImportDeckFromClipboard();

    struct ImportedDeck {
        std::string displayName;
        // Type hashes by the number of copies.
        std::array<std::vector<int32_t>, MaxCardsOfTypeRange_> cards;
    };
    // Any text may come. Reads up to the first fault; none when the text is no deck code at all.
    std::optional<ImportedDeck> ImportDeckFromString(const std::string& text) const;
    bool CheckForDeckInString(const std::string& text) const { return ImportDeckFromString(text).has_value(); }

    // Two characters each.
    static std::string CountToCode(int32_t count, bool forCollection);
    static int32_t CodeToCount(std::string_view code, bool forCollection);
    // Empty when there are no codes left.
    static std::string GetExportCodeFromIndex(int32_t index);
    // Of the last inventory, also after a log-out.
    const std::unordered_map<int32_t, std::string>& HashToCodeLookup() const { return _hashToCodeCached; }
    const std::unordered_map<std::string, int32_t>& CodeToHashLookup() const { return _codeToHashCached; }

    bool ShouldAutoRefresh() const override;
    void OnRebootApplication() override;

private:
    void Init() override;
    std::string GetUrlPath() const override { return "list_v2"; }
    void OnResponse(const InventoryListResponse& answer, Completed completed) override;
    Routine ProcessResponse(InventoryListResponse answer, Completed completed);
    void TakeInventory(const InventoryListResponse::InventoryDescLoadable& answer);
    static void KeepStateOf(const CardType& before, CardType& now);
    void TakeSaved(const Ptr<Deck>& deck);
    static Ptr<Deck> MakeDeck(int64_t deckId, const std::string& storedName);

    void EachFrame() override;
    void SendSeenCards();

    bool IsActiveDeckEmpty() const { return IsReady() && _activeDeck && _activeDeck->cards.empty(); }
    void BuildCodeLookups();
    void AddImportedCard(CardType& cardType, int32_t count);

    Ptr<InventoryDesc> _inventoryDescription;
    std::unordered_map<int32_t, Ptr<CardType>> _cardTypeLookup;
    // From a failed save until the next inventory, which keeps what the player has seen of them.
    std::unordered_map<int32_t, Ptr<CardType>> _droppedCardTypes;
    Ptr<Deck> _activeDeck;
    RoutineHandle _processingResponse;
    std::unordered_map<int32_t, std::string> _hashToCodeCached;
    std::unordered_map<std::string, int32_t> _codeToHashCached;

    static constexpr float SET_SEEN_CHECK_INTERVAL_SECONDS = 5;
    float _lastSetSeenCheckTime = 0;
    ServiceAction _setSeensInflight;
};
