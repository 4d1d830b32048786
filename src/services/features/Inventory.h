#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "services/core/BaseServicesFetch.h"
#include "services/features/ClientCardDataLookupProvider.h"
#include "services/features/InventoryDeck.h"

struct InventoryListResponse : HTTPUtils::BaseResult {
    DESCRIBED(InventoryListResponse, HTTPUtils::BaseResult)

    struct CardTypeLoadable {
        DESCRIBED(CardTypeLoadable)

        int32_t typeHash = 0;
        std::string typeName;
        std::string exportCode;
        int32_t numRegular = 0;
        int32_t numPremium = 0;
        bool regularSeen = false;
        bool premiumSeen = false;
        bool canCraft = false;
        int32_t maxCopies = 0;
        std::string rarity;
        int32_t purchasePriceGems = 0;
        int32_t sellPriceGems = 0;
        int32_t premiumPurchasePriceGems = 0;
        int32_t premiumSellPriceGems = 0;
        int32_t alternateOfCardTypeHash = 0;
        std::vector<std::string> colorSubTypes;
    };
    struct InventoryDescLoadable {
        DESCRIBED(InventoryDescLoadable)

        int32_t deckLimit = 0;
        std::vector<Ptr<InventoryDeck>> decks;
        std::vector<CardTypeLoadable> cardTypes;
    };
    InventoryDescLoadable inventory;
};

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
    bool IsReady() const { return _inventoryDescription != nullptr; }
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

    // --- Changes to one deck, until it is saved ---

    // The one that was last set up for editing.
    const Ptr<Deck>& GetActiveDeck() const { return _activeDeck; }
    // Sets the deck up for editing, unless it is the active one and no refresh is forced. None for an unknown deck.
    const CardTypes* GetCardTypesForDeck(int64_t deckId, bool forceRefresh);
    void AddCardToDeck(int64_t deckId, CardType& cardType, bool isPremium, bool ignoreTriColorRules);
    void RemoveCardFromDeck(int64_t deckId, CardType& cardType, bool isPremium);
    void RenameDeck(int64_t deckId, const std::string& newName, bool fromUser);
    void RenameDeckLocKey(int64_t deckId, const std::string& newNameLocKey);
    void SetArtTypeHash(int64_t deckId, int32_t artTypeHash);
    void SortDeckToFront(int64_t deckId);

    void SetEndpoints(const std::string& endPoint, const Ptr<AuthData>& authData) override;
    ServiceEnum GetServiceEnum() const override { return ServiceEnum::Inventory; }
    bool ShouldAutoRefresh() const override;
    void OnRebootApplication() override;

private:
    void Init() override;
    void OnResponse(const InventoryListResponse& answer, Completed completed) override;
    Routine ProcessResponse(InventoryListResponse answer, Completed completed);
    void TakeInventory(const InventoryListResponse::InventoryDescLoadable& answer);
    // Throws for what cannot be shown.
    CardTypes ReadCardTypes(const std::vector<InventoryListResponse::CardTypeLoadable>& answer);
    static void KeepStateOf(const CardType& before, CardType& now);
    void FetchAnew();
    static Ptr<Deck> MakeDeck(int64_t deckId, const std::string& storedName);

    // False, after telling the player, while the service is held back.
    static bool CanCall();
    static void ReportFailure();

    void EachFrame() override;
    void SendSeenCards();

    Ptr<InventoryDesc> _inventoryDescription;
    std::unordered_map<int32_t, Ptr<CardType>> _cardTypeLookup;
    Ptr<Deck> _activeDeck;
    RoutineHandle _processingResponse;

    static constexpr float SET_SEEN_CHECK_INTERVAL_SECONDS = 5;
    float _lastSetSeenCheckTime = 0;
    ExpectedAnswer _setSeensInflight;
};
