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
#include "services/features/collection/DeckDrafts.h"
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

        // None for an unknown id.
        Ptr<Deck> FindDeck(int64_t deckId) const;
        void RemoveDeck(int64_t deckId);
        void PutDeckToFront(const Ptr<Deck>& deck);
    };

    // "inventory_refresh" tells of each new one.
    bool IsReady() const override { return _inventoryDescription != nullptr; }
    // None until the service is ready.
    const Ptr<InventoryDesc>& InventoryDescription() const { return _inventoryDescription; }
    // By type hash; empty until the service is ready.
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
    // For an empty deck that nobody misses: it leaves the list at once. Should the backend not hear of it, the deck
    // comes back.
    void DiscardDeck(int64_t deckId, Success callback = {});
    // Only when it has changed. After a failure the changes are kept.
    void SaveDeck(const Ptr<Deck>& deck, Success callback);
    // Saves the deck of a coming match, so that what the player sees is played. An event's own deck has the id 0 here.
    void SavePlayedDeck(int64_t deckId, int64_t eventId, Success callback);
    // Saves all changed decks, also the open one, before the player leaves.
    std::vector<Ptr<HttpRequest>> SaveChangedDecks();

    // --- Changes to the deck that is open ---
    //
    // They outlast every fetch and the client itself, and show up only in the account that made them. Once the deck is
    // closed, they are sent until the backend has them.

    // None while no deck is open.
    const Ptr<Deck>& GetActiveDeck() const { return _activeDeck; }
    // Opens the deck, unless it is open and no refresh is forced. None for an unknown deck.
    const CardTypes* GetCardTypesForDeck(int64_t deckId, bool forceRefresh = false);
    // Counts the copies anew when it is open already.
    const CardTypes* OpenDeck(int64_t deckId) { return GetCardTypesForDeck(deckId, true); }
    void CloseDeck() { _activeDeck = nullptr; }
    // The open deck is again as it was opened, or as `SaveDeck` has saved it since.
    void UndoChanges(int64_t deckId);
    // Drops all that the backend doesn't have yet, after an erasure of the account. Screens keep what they show until
    // the restart.
    void ForgetChanges();
    // Recounts all decks, on which their validity depends. The marks on card types stay with the open deck.
    void RecountDecks();
    void AddCardToDeck(int64_t deckId, CardType& cardType, DeckAddition copy = {});
    void RemoveCardFromDeck(int64_t deckId, CardType& cardType, bool isPremium);
    void RenameDeck(int64_t deckId, const std::string& newName, bool fromUser = true);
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
    // Both are false unless the active deck is empty. The import fills it, and leaves out what the rules refuse.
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

    // The codes of counts; each has two characters.
    static std::string CountToCode(int32_t count, bool forCollection);
    static int32_t CodeToCount(std::string_view code, bool forCollection);
    // Empty when there are no codes left.
    static std::string GetExportCodeFromIndex(int32_t index);
    // The codes of the last inventory's cards, which are kept after a log-out.
    const std::unordered_map<int32_t, std::string>& HashToCodeLookup() const { return _hashToCodeCached; }
    const std::unordered_map<std::string, int32_t>& CodeToHashLookup() const { return _codeToHashCached; }

    bool ShouldAutoRefresh() const override;
    std::vector<Ptr<HttpRequest>> SendHeldBack() override;
    void OnRebootApplication() override;

private:
    void Init() override;
    std::string GetUrlPath() const override { return "list_v2"; }
    void OnResponse(const InventoryListResponse& answer, Completed completed) override;
    Routine ProcessResponse(InventoryListResponse answer, Completed completed);
    void TakeInventory(const InventoryListResponse::InventoryDescLoadable& answer);
    static void KeepStateOf(const CardType& before, CardType& now);
    static Ptr<Deck> MakeDeck(int64_t deckId, const std::string& storedName);
    void EndFailedCopy(int64_t deckId, const Success& callback);
    // Calls with the same name leave one after another; see `PostInTurn`.
    static std::string CallsAbout(int64_t deckId) { return "deck " + std::to_string(deckId); }

    void EachFrame() override;
    void Quitting() override;
    void SendSeenCards();

    // --- Changes that the backend does not have yet: InventoryDrafts.cpp ---

    void TakeDrafts(const InventoryDesc& inventory);
    void TakeDraftFromDevice(const InventoryDesc& inventory, DeckDraft draft);
    void PutInto(Deck& deck, const DeckDraft& draft) const;
    void KeepDrafts();
    void SendDrafts();
    void SendIfChanged(const Ptr<Deck>& deck, Success callback);
    void MakeDeckOf(const DeckDraft& draft);
    Ptr<HttpRequest> SendDeck(const Ptr<Deck>& deck, Success callback);
    void TakeSaved(const Ptr<Deck>& deck, const Deck::Content& saved);
    void WaitAfterFailure();

    bool IsActiveDeckEmpty() const { return IsReady() && _activeDeck && _activeDeck->cards.empty(); }
    void BuildCodeLookups();
    void AddImportedCard(CardType& cardType, int32_t count);

    Ptr<InventoryDesc> _inventoryDescription;
    std::unordered_map<int32_t, Ptr<CardType>> _cardTypeLookup;
    Ptr<Deck> _activeDeck;
    Deck::Content _contentToUndoTo;
    RoutineHandle _processingResponse;
    std::unordered_map<int32_t, std::string> _hashToCodeCached;
    std::unordered_map<std::string, int32_t> _codeToHashCached;

    static constexpr float SET_SEEN_CHECK_INTERVAL_SECONDS = 5;
    float _lastSetSeenCheckTime = 0;
    ServiceAction _setSeensInflight;

    DeckDrafts _drafts;
    // Drafts of decks that were changed or deleted on another device. Each becomes a new deck.
    std::vector<DeckDraft> _draftsWithoutDeck;
    // Calls that save a deck and are still under way.
    std::vector<Ptr<HttpRequest>> _saves;
    ExpectedAnswer _newDeck;
    double _nextSaveTime = 0;
    double _pauseAfterFailure = 0;
};
