/*
 * Trades gems and cards with the backend. The dialog's steps only move two counters, of which at
 * most one is above zero, and the current numbers are computed from them; FinalizeCrafting or
 * SendHeldBack turns the counters into one request. Taking builds the handler of its answer, which
 * stores the backend's totals, lets go of the card and tells the listeners. Selling extras is
 * separate: a report is made locally first, and the backend is asked only if the report is worth
 * gems.
 */
#include "services/features/collection/Crafting.h"

#include "services/core/PubSub.h"
#include "services/core/ServicePlace.h"
#include "services/core/WhileConnected.h"
#include "services/features/collection/Inventory.h"
#include "services/features/progress/Profile.h"

static const ServicePlaceOf<Crafting> craftingPlace(ServiceEnum::Crafting, &ServicesManager::Crafting);

// Says nothing of the direction: whether the amount is bought or sold lies in the path it is
// posted to.
struct Crafting::CraftingRequest {
    DESCRIBED(CraftingRequest)

    int32_t typeHash = 0;
    int32_t amount = 0;
    bool isPremium = false;
};

struct Crafting::CraftingResponse : HTTPUtils::BaseResult {
    DESCRIBED(CraftingResponse, HTTPUtils::BaseResult)

    int32_t cardTypeHash = 0;
    // Totals after the trade, not differences, here and in the two counts below.
    int32_t gems = 0;
    int32_t numRegular = 0;
    int32_t numPremium = 0;
    // Decks that hold the card have changed with it.
    bool ghostedChange = false;
};

namespace {

struct SoulTrapExtrasRequest {
    DESCRIBED(SoulTrapExtrasRequest)

    std::string priority;
};

struct SoultTrapExtrasResponse : HTTPUtils::BaseResult {
    DESCRIBED(SoultTrapExtrasResponse, HTTPUtils::BaseResult)

    uint32_t numGems = 0;
};

DESCRIBE(SoulTrapExtrasRequest, priority);
DESCRIBE(SoultTrapExtrasResponse, numGems);

}  // namespace

DESCRIBE(Crafting::CraftingRequest, typeHash, amount, isPremium);
DESCRIBE(Crafting::CraftingResponse, cardTypeHash, gems, numRegular, numPremium, ghostedChange);
DESCRIBE(Crafting) {}

void Crafting::OnRebootApplication() {
    // Has to come first: it needs the card and the counters that ForgetCard clears, and must still
    // see a craft request that is under way before that is aborted.
    SendHeldBack();
    ForgetSession();
    _craftRequest.Abort();
    _soultrapExtrasRequest.Abort();
    ForgetCard();
    _availableGems = 0;
    _decksContainingCardType.clear();
    _soulTrapExtrasReport = {};
}

// Drops the choice with whatever is pending on it. The gems and the deck names stay, so callers
// that need them fresh reset them on their own.
void Crafting::ForgetCard() {
    _cardType = nullptr;
    _numToPurchase = 0;
    _numToSell = 0;
    _hasFailed = false;
}

static void RefreshCardsAndGems() {
    for (ServiceEnum service : {ServiceEnum::Inventory, ServiceEnum::Profile})
        ServicesManager::Instance()->RefreshService(service);
}

// Silent after a log-out, which has ended the call by itself.
void Crafting::ReportFailure() const {
    if (AuthToken().empty())
        return;
    ServicesManager::Instance()->AvailabilityManager.ReportFailedService(ServiceEnum::Crafting);
    // The backend may have done it although its answer was lost.
    RefreshCardsAndGems();
}

// --- One card ---

void Crafting::SetCardType(const Ptr<CardType>& cardType, bool isPremium) {
    // The card chosen before stays chosen, with its pending numbers.
    if (!cardType->CanCraft)
        return;
    // Clears the counters of the former card, which would otherwise be charged at the new card's
    // prices.
    ForgetCard();
    _cardType = cardType;
    _isPremium = isPremium;
    auto services = ServicesManager::Instance();
    _availableGems = services->Profile ? services->Profile->ProfileDescription().gems : 0;
    _decksContainingCardType.clear();
    if (!services->Inventory || !services->Inventory->IsReady())
        return;
    for (const Ptr<InventoryDeck>& deck : services->Inventory->InventoryDescription()->decks) {
        if (deck->HoldsCard(cardType->TypeHash))
            _decksContainingCardType.push_back(deck->DisplayName());
    }
}

int32_t Crafting::CurrentSellPrice() const {
    return _isPremium ? _cardType->PremiumSellPriceGems : _cardType->SellPriceGems;
}

int32_t Crafting::CurrentPurchasePrice() const {
    return _isPremium ? _cardType->PremiumPurchasePriceGems : _cardType->PurchasePriceGems;
}

int32_t Crafting::CurrentGems() const {
    // With 500 gems, two pending sales at 100 each show 700; two purchases at 200 each show 100.
    return _availableGems + _numToSell * CurrentSellPrice() - _numToPurchase * CurrentPurchasePrice();
}

int32_t Crafting::CurrentCount() const {
    return _cardType->Owned(_isPremium) + _numToPurchase - _numToSell;
}

bool Crafting::CanPurchaseCard() const {
    // Both numbers already include what is pending, so this asks about one more copy. With 500
    // gems and a price of 200, two purchases leave 100 and the third is refused.
    return _cardType && CurrentCount() < _cardType->MaxCopies() && CurrentGems() >= CurrentPurchasePrice();
}

void Crafting::Purchase() {
    // Keeping one counter at 0 is what lets PendingPath and PendingRequest describe everything
    // with a single direction and amount.
    if (CanPurchaseCard() && _numToSell == 0)
        _numToPurchase++;
}

void Crafting::Sell() {
    if (CanSellCard() && _numToPurchase == 0)
        _numToSell++;
}

void Crafting::UndoPurchase() {
    _numToPurchase = std::max(0, _numToPurchase - 1);
}

void Crafting::UndoSell() {
    _numToSell = std::max(0, _numToSell - 1);
}

// Tells those who show the collection. Decks that have changed, too, have to be fetched first.
static void ShowCrafted(bool haveDecksChanged, const std::function<void(bool success)>& callback) {
    auto services = ServicesManager::Instance();
    if (haveDecksChanged) {
        return services->RefreshService(ServiceEnum::Inventory, [callback] {
            ServicesManager::Instance()->RefreshService(ServiceEnum::Profile);
            callback(true);
        });
    }
    services->RefreshService(ServiceEnum::Profile);
    PubSub::CreatePushNotification("inventory_refresh");
    callback(true);
}

auto Crafting::PendingRequest() const -> CraftingRequest {
    return {_cardType->TypeHash, _numToSell > 0 ? _numToSell : _numToPurchase, _isPremium};
}

auto Crafting::Taking(std::function<void(bool success)> callback)
    -> std::function<void(const CraftingResponse& answer)> {
    // Copied now, because the counters and the card may have changed when the answer comes;
    // SendHeldBack even clears them right after posting.
    const CraftingRequest request = PendingRequest();
    // While the call was under way the player may have chosen another card, which must stay chosen.
    auto isStillChosen = [=, this] {
        return _cardType && _cardType->TypeHash == request.typeHash && _isPremium == request.isPremium;
    };
    return [=, this](const CraftingResponse& answer) {
        if (answer.resultCode != ResultCode::Ok) {
            // Marks the failure only if the card that failed is still the chosen one. The counters
            // stay for another try, and SendHeldBack leaves them alone while the mark is set.
            _hasFailed = isStillChosen();
            ReportFailure();
            return callback(false);
        }
        TakeCrafted(request.typeHash, answer);
        if (isStillChosen())
            ForgetCard();
        ShowCrafted(answer.ghostedChange, callback);
    };
}

// Answers false while an earlier request is under way and true when there is nothing to send.
void Crafting::FinalizeCrafting(std::function<void(bool success)> callback) {
    if (_craftRequest.IsInFlight())
        return callback(false);
    if (!HasPending())
        return callback(true);
    _craftRequest.Post(*this, PendingPath(), PendingRequest(), Taking(std::move(callback)));
}

// Sends what is pending, because the dialog has already shown the copies and the gems change. Not what has failed: the
// player was told, and it may be done all the same. No ServiceAction: the call outlives the session.
std::vector<Ptr<HttpRequest>> Crafting::SendHeldBack() {
    // The counters stay set while their request is under way, so posting them here would trade
    // them twice.
    if (_craftRequest.IsInFlight() || _hasFailed || !HasPending())
        return {};
    const Ptr<HttpRequest> call =
        Post(PendingPath(), PendingRequest(),
             [take = WhileConnected(Taking([](bool) {}))](const CraftingResponse& answer) { take(answer); });
    // Only after the post, since path, request and handler are made from what this clears.
    ForgetCard();
    return {call};
}

void Crafting::TakeCrafted(int32_t typeHash, const CraftingResponse& answer) {
    auto services = ServicesManager::Instance();
    services->Inventory->NoteChange();
    services->Profile->SetGems(answer.gems);
    // A fetch may have replaced the one that was chosen.
    if (Ptr<CardType> cardType = services->Inventory->FindCardType(typeHash)) {
        cardType->numRegular = answer.numRegular;
        cardType->numPremium = answer.numPremium;
    }
    _availableGems = answer.gems;
}

// --- All that is too many ---

namespace {

struct Extras {
    int32_t Regular;
    int32_t Premium;
};

// With a limit of 3, take 3 regular and 2 premium copies. TrapAll sells none, since neither kind
// exceeds 3; TrapNonPremium keeps the 2 premium and 1 regular and sells 2 regular; TrapPremium
// keeps the 3 regular and sells both premium.
Extras ExtrasOf(const InventoryCardType& cardType, Crafting::SoulTrapPriority priority) {
    using enum Crafting::SoulTrapPriority;
    const int32_t regular = cardType.numRegular;
    const int32_t premium = cardType.numPremium;
    const int32_t most = cardType.MaxCopies();
    const int32_t keptRegular = std::min(regular, most);
    const int32_t keptPremium = std::min(premium, most);
    switch (priority) {
        case TrapAll:
            return {regular - keptRegular, premium - keptPremium};
        case TrapNonPremium:
            // Premium copies fill the limit first, and regular ones get the places left. Since
            // keptPremium is at most the limit, the remainder cannot be negative.
            return {regular - std::min(regular, most - keptPremium), premium - keptPremium};
        case TrapPremium:
            return {regular - keptRegular, premium - std::min(premium, most - keptRegular)};
    }
    return {};
}

}  // namespace

bool Crafting::CanSoulTrapAny() const {
    const auto& inventory = ServicesManager::Instance()->Inventory;
    return inventory && std::ranges::any_of(inventory->CardTypeLookup(), [](const auto& entry) {
               const CardType& cardType = *entry.second;
               return cardType.numRegular + cardType.numPremium > cardType.MaxCopies();
           });
}

void Crafting::GenerateSoulTrapExtrasReport(SoulTrapPriority priority) {
    using Report = SoulTrapExtrasReportStruct;
    struct Row {
        int32_t Report::* Count;
        int32_t Report::* Gems;
    };
    // The rarity's number is the index into these rows, so their order has to follow that enum,
    // and a new rarity needs a row.
    constexpr Row ByRarity[] = {{&Report::numCommon, &Report::numCommonGems},
                                {&Report::numRare, &Report::numRareGems},
                                {&Report::numEpic, &Report::numEpicGems},
                                {&Report::numLegendary, &Report::numLegendaryGems}};
    const auto& inventory = ServicesManager::Instance()->Inventory;
    if (!inventory)
        return;
    _soulTrapExtrasReport = {};
    for (const auto& [typeHash, cardType] : inventory->CardTypeLookup()) {
        if (!cardType->CanCraft)
            continue;
        const Extras extras = ExtrasOf(*cardType, priority);
        const Row& row = ByRarity[static_cast<size_t>(cardType->CardRarity)];
        _soulTrapExtrasReport.*row.Count += extras.Regular + extras.Premium;
        _soulTrapExtrasReport.*row.Gems +=
            extras.Regular * cardType->SellPriceGems + extras.Premium * cardType->PremiumSellPriceGems;
    }
}

// Answers 0 for a call under way, for nothing to sell and for a failure, so 0 alone does not tell
// which.
void Crafting::SoulTrapExtras(SoulTrapPriority priority, std::function<void(uint32_t gems)> callback) {
    if (_soultrapExtrasRequest.IsInFlight())
        return callback(0);
    GenerateSoulTrapExtrasReport(priority);
    if (_soulTrapExtrasReport.numTotalGems() == 0)
        return callback(0);
    const char* name = priority == SoulTrapPriority::TrapNonPremium ? "nonPremiums"
                       : priority == SoulTrapPriority::TrapPremium  ? "premiums"
                                                                    : "allExtras";
    _soultrapExtrasRequest.Post(*this, "soulTrapExtras", SoulTrapExtrasRequest{name},
                                [=, this](const SoultTrapExtrasResponse& answer) {
                                    if (answer.resultCode != ResultCode::Ok) {
                                        ReportFailure();
                                        return callback(0);
                                    }
                                    RefreshCardsAndGems();
                                    // The report described copies that are now sold, so it is
                                    // emptied before the callback can read it.
                                    _soulTrapExtrasReport = {};
                                    callback(answer.numGems);
                                });
}
