#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "services/core/BackendService.h"
#include "services/core/ServiceAction.h"
#include "services/features/collection/InventoryCardType.h"

// Turns gems into cards and cards into gems. Purchases and sales of one card are collected first, can be taken back,
// and leave together; soul-trapping sells at once whatever the player has too many of.
class Crafting : public BackendService {
    DESCRIBED(Crafting, BackendService)

public:
    using CardType = InventoryCardType;

    // --- One card ---

    // Begins anew with this card, unless it cannot be crafted.
    void SetCardType(const Ptr<CardType>& cardType, bool isPremium = false);
    const Ptr<CardType>& CurrentCardType() const { return _cardType; }
    bool IsPremiumMode() const { return _isPremium; }

    // The numbers with all pending changes. Only while a card is chosen.
    int32_t CurrentGems() const;
    int32_t CurrentCount() const;
    int32_t CurrentSellPrice() const;
    int32_t CurrentPurchasePrice() const;

    bool CanSellCard() const { return _cardType && CurrentCount() > 0; }
    bool CanPurchaseCard() const;
    // Neither does anything while the opposite is pending.
    void Purchase();
    void Sell();
    int32_t GetNumToSell() const { return _numToSell; }
    bool HasPurchaseUndo() const { return _numToPurchase > 0; }
    bool HasSellUndo() const { return _numToSell > 0; }
    void UndoPurchase();
    void UndoSell();

    // The names of the decks that hold the card, as they are shown.
    const std::vector<std::string>& DecksContainingCardType() const { return _decksContainingCardType; }
    bool IsInDeck() const { return !_decksContainingCardType.empty(); }

    // Answers once the client knows what came of it.
    void FinalizeCrafting(std::function<void(bool success)> callback);

    // --- All that is too many ---

    // The player keeps as many copies as a deck may hold: with `TrapAll` of each kind, otherwise of both together, and
    // then the named kind is sold first.
    NESTED_ENUM(SoulTrapPriority, int32_t, TrapAll, TrapNonPremium, TrapPremium);

    struct SoulTrapExtrasReportStruct {
        int32_t numCommon = 0;
        int32_t numRare = 0;
        int32_t numEpic = 0;
        int32_t numLegendary = 0;
        int32_t numCommonGems = 0;
        int32_t numRareGems = 0;
        int32_t numEpicGems = 0;
        int32_t numLegendaryGems = 0;

        int32_t numTotalGems() const { return numCommonGems + numRareGems + numEpicGems + numLegendaryGems; }
    };

    bool CanSoulTrapAny() const;
    void GenerateSoulTrapExtrasReport(SoulTrapPriority priority);
    const SoulTrapExtrasReportStruct& SoulTrapExtrasReport() const { return _soulTrapExtrasReport; }
    // Answers the gems that the player got.
    void SoulTrapExtras(SoulTrapPriority priority, std::function<void(uint32_t gems)> callback);

    std::vector<Ptr<HttpRequest>> SendHeldBack() override;
    void OnRebootApplication() override;

    struct CraftingRequest;
    struct CraftingResponse;

private:
    bool HasPending() const { return _numToPurchase > 0 || _numToSell > 0; }
    const char* PendingPath() const { return _numToSell > 0 ? "sell" : "purchase"; }
    CraftingRequest PendingRequest() const;
    // Takes the answer to the pending request.
    std::function<void(const CraftingResponse& answer)> Taking(std::function<void(bool success)> callback);
    void TakeCrafted(int32_t typeHash, const CraftingResponse& answer);
    void ForgetCard();
    void ReportFailure() const;

    ServiceAction _craftRequest;
    ServiceAction _soultrapExtrasRequest;

    Ptr<CardType> _cardType;
    bool _isPremium = false;
    int32_t _numToPurchase = 0;
    int32_t _numToSell = 0;
    // The call for what is pending. The player may try again.
    bool _hasFailed = false;
    int32_t _availableGems = 0;
    std::vector<std::string> _decksContainingCardType;
    SoulTrapExtrasReportStruct _soulTrapExtrasReport;
};
