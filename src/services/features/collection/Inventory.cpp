/*
 * Holds the player's cards and decks as last fetched, and carries the player's changes to the
 * backend. An answer passes from OnResponse through ProcessResponse, which waits for the card
 * data, to TakeInventory, which builds a new InventoryDesc and moves over what the answer lacks:
 * marks on cards, drafts and the open deck. Changes to a deck go through GetCardTypesForDeck,
 * which makes it the active one, and SaveDeck sends a deck only if it is dirty. EachFrame looks
 * after the drafts and, at intervals, reports the cards that the player has looked at.
 */
#include "services/features/collection/Inventory.h"

#include <algorithm>
#include <utility>

#include "base/Lists.h"
#include "engine/GameTime.h"
#include "engine/Guarded.h"
#include "engine/SceneObject.h"
#include "services/core/PubSub.h"
#include "services/core/ServicePlace.h"
#include "services/core/neighbours/StartUp.h"
#include "services/features/collection/ClientCardDataLookupProviderGameImpl.h"
#include "services/features/matches/Events.h"

static const ServicePlaceOf<Inventory> inventoryPlace(ServiceEnum::Inventory, &ServicesManager::Inventory);

namespace {

struct InventoryCreateDeckRequest {
    DESCRIBED(InventoryCreateDeckRequest)

    std::string displayName;
};

struct InventoryCreateDeckResponse : HTTPUtils::BaseResult {
    DESCRIBED(InventoryCreateDeckResponse, HTTPUtils::BaseResult)

    int64_t deckId = 0;
};

struct InventoryDeleteDeckRequest {
    DESCRIBED(InventoryDeleteDeckRequest)

    int64_t deckId = 0;
};

struct SetSeens {
    DESCRIBED(SetSeens)

    struct Entry {
        DESCRIBED(Entry)

        int32_t cardTypeHash = 0;
        // Both may be true in one entry, as a card's premium and regular marks are set and cleared
        // separately.
        bool isPremium = false;
        bool isRegular = false;
    };
    std::vector<Entry> entries;
};

DESCRIBE(InventoryCreateDeckRequest, displayName);
DESCRIBE(InventoryCreateDeckResponse, deckId);
DESCRIBE(InventoryDeleteDeckRequest, deckId);
DESCRIBE(SetSeens::Entry, cardTypeHash, isPremium, isRegular);
DESCRIBE(SetSeens, entries);

}  // namespace

DESCRIBE(Inventory) {}

// Card types and their alternates hold each other, and would never be freed.
Inventory::InventoryDesc::~InventoryDesc() {
    for (const Ptr<CardType>& cardType : cardTypes)
        cardType->alternates.clear();
}

Ptr<Inventory::Deck> Inventory::InventoryDesc::FindDeck(int64_t deckId) const {
    return Lists::Find(decks, deckId, &Deck::id);
}

// --- What the player has looked at ---

static std::vector<SetSeens> SeenCardsOf(const Inventory::InventoryDesc& inventory) {
    // With 23 marked cards this gives three calls, with 10, 10 and 3 entries.
    constexpr size_t MostPerCall = 10;
    std::vector<SetSeens> calls;
    for (const Ptr<InventoryCardType>& cardType : inventory.cardTypes) {
        if (!cardType->hasBeenSeenRegularRequest && !cardType->hasBeenSeenPremiumRequest)
            continue;
        // A call is begun only when a marked card needs it, so no call is without entries, and an
        // empty result means that there is nothing to send.
        if (calls.empty() || calls.back().entries.size() == MostPerCall)
            calls.emplace_back();
        calls.back().entries.push_back({.cardTypeHash = cardType->TypeHash,
                                        .isPremium = cardType->hasBeenSeenPremiumRequest,
                                        .isRegular = cardType->hasBeenSeenRegularRequest});
    }
    return calls;
}

static auto ForgettingMarks(Inventory& inventory, const SetSeens& seen) {
    return [&inventory, seen, connection = ServicesManager::Connection()](const HTTPUtils::BaseResult& answer) {
        // The marks stay and are sent again; otherwise cards that the player has seen would be shown as new.
        if (!connection || HTTPUtils::IsAnswerLost(answer.resultCode))
            return;
        // Any other answer, even a refusal, ends the marks, or the same cards would be sent again
        // and again.
        for (const SetSeens::Entry& entry : seen.entries) {
            // Looked up by hash, because a fetch may have replaced the card types since the call
            // was sent.
            if (Ptr<InventoryCardType> cardType = inventory.FindCardType(entry.cardTypeHash)) {
                // Clears only what this call has sent. If the entry had isRegular false and the
                // player has looked at the regular card since, that mark stays true and goes with
                // a later call.
                cardType->hasBeenSeenPremiumRequest &= !entry.isPremium;
                cardType->hasBeenSeenRegularRequest &= !entry.isRegular;
            }
        }
    };
}

static std::vector<Ptr<HttpRequest>> SendAllSeenCards(Inventory& inventory) {
    std::vector<Ptr<HttpRequest>> calls;
    if (!inventory.IsReady() || inventory.AuthToken().empty())
        return calls;
    // Sends all batches at once, unlike SendSeenCards, because there may be no later frame to send
    // the rest.
    for (const SetSeens& seen : SeenCardsOf(*inventory.InventoryDescription()))
        calls.push_back(inventory.Post("setSeens", seen, ForgettingMarks(inventory, seen)));
    return calls;
}

// --- The fetch ---

void Inventory::Init() {
    ClientCardDataProvider = GetComponent<ClientCardDataLookupProvider>();
    if (!ClientCardDataProvider)
        ClientCardDataProvider = Object().AddComponent<ClientCardDataLookupProviderGameImpl>();
}

IClientCardDataLookup& Inventory::ClientCardDataLookup() {
    return ClientCardDataProvider->GetClientCardDataLookup();
}

bool Inventory::ShouldAutoRefresh() const {
    // While an answer waits for the card data, IsReady is still false; without the last condition
    // another fetch would be asked for in the meantime.
    return StartUp::Get().IsIniting() && !IsReady() && !_processingResponse.IsRunning();
}

void Inventory::OnRebootApplication() {
    // Must come before the inventory is dropped below, since the marks are read from its card
    // types.
    SendAllSeenCards(*this);
    // Changed decks are not sent but wait on this device, because another one may have changed them, too.
    KeepDrafts();
    _drafts.WriteNow();
    PolledService::OnRebootApplication();
    // Otherwise an answer that still waits for the card data would fill the inventory again after
    // this reset.
    _processingResponse.Stop();
    _inventoryDescription = nullptr;
    _cardTypeLookup.clear();
    _activeDeck = nullptr;
    _draftsWithoutDeck.clear();
    // These calls would be repeated after the restart, and undo what the player changes from then on.
    std::ranges::for_each(std::exchange(_saves, {}), &HttpRequest::Abort);
    _newDeck.GiveUp();
    _nextSaveTime = _pauseAfterFailure = 0;
    _lastSetSeenCheckTime = 0;
    _setSeensInflight.Abort();
}

// A failed answer leaves the inventory as it is. `completed` is called here at once, or else at
// the end of ProcessResponse.
void Inventory::OnResponse(const InventoryListResponse& answer, Completed completed) {
    if (answer.resultCode != ResultCode::Ok)
        return completed();
    _processingResponse = StartRoutine(ProcessResponse(answer, std::move(completed)));
}

// Takes the answer by value, because the routine goes on after OnResponse has returned and a
// reference might no longer be valid.
Routine Inventory::ProcessResponse(InventoryListResponse answer, Completed completed) {
    // TakeInventory reads the card types with the help of this lookup.
    co_await WaitUntil([this] { return ClientCardDataLookup().IsReady(); });
    Guarded(Name(), [&] { TakeInventory(answer.inventory); });
    completed();
}

void Inventory::TakeInventory(const InventoryListResponse::InventoryDescLoadable& answer) {
    constexpr int32_t UsualDeckLimit = 50;
    auto inventory = Make<InventoryDesc>();
    // A limit below 1 counts as none: 0 becomes 50, while 1 stays 1.
    inventory->deckLimit = answer.deckLimit >= 1 ? answer.deckLimit : UsualDeckLimit;
    inventory->decks = answer.decks;
    inventory->cardTypes = answer.ReadCardTypes(ClientCardDataLookup());

    // Built beside the old lookup, which is still needed to find each card's earlier state.
    std::unordered_map<int32_t, Ptr<CardType>> lookup;
    for (const Ptr<CardType>& cardType : inventory->cardTypes) {
        lookup[cardType->TypeHash] = cardType;
        if (auto before = _cardTypeLookup.find(cardType->TypeHash); before != _cardTypeLookup.end())
            KeepStateOf(*before->second, *cardType);
    }
    _cardTypeLookup = std::move(lookup);
    // Done before the new inventory is put in place, so that readers don't meet its decks without
    // the player's drafts.
    TakeDrafts(*inventory);
    _inventoryDescription = inventory;
    BuildCodeLookups();

    if (const auto& events = ServicesManager::Instance()->Events)
        events->SetDeckEventDataIfPossible(inventory->decks);
    // This copy keeps the old deck alive for the comparison below, after `_activeDeck` has been
    // replaced.
    if (const Ptr<Deck> before = _activeDeck) {
        // None if the answer no longer has the deck, which closes it.
        _activeDeck = inventory->FindDeck(before->id);
        // As long as the player has changed nothing, there is nothing to undo, and the newest content counts.
        if (_activeDeck && before->GetContent() == _contentToUndoTo)
            _contentToUndoTo = _activeDeck->GetContent();
    }
    if (_activeDeck)
        _activeDeck->SetupForEdit(inventory->cardTypes);
    // Comes last, so that listeners find the lookups and the open deck already renewed.
    PubSub::CreatePushNotification("inventory_refresh");
}

void Inventory::KeepStateOf(const CardType& before, CardType& now) {
    // The answer's card types are new objects; these counts belong to the open deck and would
    // otherwise be lost with the old ones.
    now.SetIsValidInDeck(before.IsValidInDeck());
    now.SetNumBaseTypeUsedInDeck(before.NumBaseTypeUsedInDeck());
    now.numRegularUsedInDeck = before.numRegularUsedInDeck;
    now.numPremiumUsedInDeck = before.numPremiumUsedInDeck;

    // The player has looked at these cards, but the backend has not heard of it yet.
    now.regularSeen |= now.hasBeenSeenRegularRequest = before.hasBeenSeenRegularRequest;
    // Runs from right to left: the request mark is copied, then added to premiumSeen. A true mark
    // makes the card seen; a false one leaves premiumSeen as fetched.
    now.premiumSeen |= now.hasBeenSeenPremiumRequest = before.hasBeenSeenPremiumRequest;
}

Ptr<Inventory::CardType> Inventory::FindCardType(int32_t typeHash) const {
    return Lists::ValueAt(_cardTypeLookup, typeHash);
}

// --- Decks at the backend ---

void Inventory::CreateDeck(const std::string& displayName, std::function<void(bool success, int64_t deckId)> callback) {
    auto answered = [=, this, connection = ServicesManager::Connection()](const InventoryCreateDeckResponse& answer) {
        const bool isMade = answer.resultCode == ResultCode::Ok;
        if (!isMade)
            ServiceAction::ReportFailure(*this);
        else if (connection && IsReady() && !_inventoryDescription->FindDeck(answer.deckId)) {
            // A fetch may have brought the deck before this answer. The check by id keeps it from
            // being in the list twice.
            NoteChange();
            _inventoryDescription->decks.push_back(MakeDeck(answer.deckId, displayName));
        }
        // Success means that the backend has made the deck, not that the list here has it: the
        // connection may have ended. CopyDeck therefore looks the deck up again.
        callback(isMade, isMade ? answer.deckId : 0);
    };
    Post("createDeck", InventoryCreateDeckRequest{displayName}, answered);
}

Ptr<Inventory::Deck> Inventory::MakeDeck(int64_t deckId, const std::string& storedName) {
    auto deck = Make<Deck>();
    deck->id = deckId;
    deck->displayName = storedName;
    deck->hasBeenSeen = true;
    // There must be at least one entry, because EndFailedCopy reads the first.
    deck->contentAtBackend = {deck->GetContent()};
    return deck;
}

// The answer was lost, but the copy's cards may have arrived. If they have not, the empty copy is deleted.
void Inventory::EndFailedCopy(int64_t deckId, const Success& callback) {
    const Ptr<Deck> copy = IsReady() ? _inventoryDescription->FindDeck(deckId) : nullptr;
    // Called after a refresh. A missing copy is a failure with nothing to delete, and a copy with
    // cards is a success after all.
    if (!copy || !copy->contentAtBackend.front().cards.empty())
        return callback(copy != nullptr);
    PostInTurn(CallsAbout(deckId), "deleteDeck", InventoryDeleteDeckRequest{deckId},
               [=, this](const HTTPUtils::BaseResult&) { Refresh([=] { callback(false); }); });
}

void Inventory::CopyDeck(const Ptr<Deck>& deck, const std::string& copiedDeckName, Success callback) {
    // A copy takes two calls: one makes an empty deck, the next saves the cards into it. The
    // source is read in between, so changes made to it until then are copied, too.
    CreateDeck(copiedDeckName, [=, this](bool isMade, int64_t deckId) {
        const Ptr<Deck> copy = isMade && IsReady() ? _inventoryDescription->FindDeck(deckId) : nullptr;
        if (!copy)
            return callback(false);
        copy->SetDisplayName(copiedDeckName);
        copy->artTypeHash = deck->artTypeHash;
        copy->isValid = deck->isValid;
        copy->cards = deck->cards;
        // Without this, SendIfChanged would report success without sending anything, and the copy
        // would stay empty at the backend.
        copy->isDirty = true;
        SaveDeck(copy, [=, this](bool isSaved) {
            if (isSaved)
                return Refresh([=] { callback(true); });
            Refresh([=, this] { EndFailedCopy(deckId, callback); });
        });
    });
}

void Inventory::DeleteDeck(const Ptr<Deck>& deck, Success callback) {
    // The deck stays in the list until the backend has agreed, unlike in DiscardDeck.
    auto answered = [=, this](const HTTPUtils::BaseResult& answer) {
        bool isDeleted = answer.resultCode == ResultCode::Ok;
        if (!isDeleted)
            ServiceAction::ReportFailure(*this);
        else if (IsReady()) {
            NoteChange();
            _inventoryDescription->RemoveDeck(deck->id);
        }
        callback(isDeleted);
    };
    // For the id 7 the calls are named "deck 7", so the deletion leaves after earlier calls of
    // that name.
    PostInTurn(CallsAbout(deck->id), "deleteDeck", InventoryDeleteDeckRequest{deck->id}, answered);
}

void Inventory::DiscardDeck(int64_t deckId, Success callback) {
    auto remove = [this, deckId] {
        NoteChange();
        // Checked on each run, because a restart may have dropped the inventory before the answer
        // comes.
        if (IsReady())
            _inventoryDescription->RemoveDeck(deckId);
    };
    remove();
    // Removed again after the answer, because a fetch in between still brings the deck.
    PostInTurn(CallsAbout(deckId), "deleteDeck", InventoryDeleteDeckRequest{deckId},
               [=, this](const HTTPUtils::BaseResult& answer) {
                   const bool isDeleted = answer.resultCode == ResultCode::Ok;
                   // After a failure the backend may still have the deck, and the refresh brings
                   // it back into the list.
                   isDeleted ? remove() : Refresh();
                   // The callback may be left out, and calling an empty std::function throws.
                   if (callback)
                       callback(isDeleted);
               });
}

void Inventory::SaveDeck(const Ptr<Deck>& deck, Success callback) {
    // The content is noted when the save begins. If the player adds a card before the answer
    // comes, undoing leads back to the saved content, without that card.
    SendIfChanged(deck, [=, this, saved = deck->GetContent()](bool isSaved) {
        // Compared by id, because a fetch may have replaced the deck object meanwhile.
        if (isSaved && _activeDeck && _activeDeck->id == deck->id)
            _contentToUndoTo = saved;
        callback(isSaved);
    });
}

void Inventory::SavePlayedDeck(int64_t deckId, int64_t eventId, Success callback) {
    // With deckId 7 and eventId 0 this finds deck 7; with deckId 0 and eventId 3 it finds the deck
    // of event 3.
    auto isPlayed = [=](const Ptr<Deck>& deck) { return eventId == 0 ? deck->id == deckId : deck->eventId == eventId; };
    // Without an inventory or such a deck there is nothing to save, which counts as success.
    if (const Ptr<Deck> deck = IsReady() ? Lists::FindIf(_inventoryDescription->decks, isPlayed) : nullptr)
        SendIfChanged(deck, std::move(callback));
    else
        callback(true);
}

void Inventory::SendIfChanged(const Ptr<Deck>& deck, Success callback) {
    // The callback then runs before this method returns, so callers must be ready for it.
    if (!deck->isDirty)
        return callback(true);
    SendDeck(deck, std::move(callback));
}

void Inventory::InventoryDesc::RemoveDeck(int64_t deckId) {
    std::erase_if(decks, [deckId](const Ptr<Deck>& deck) { return deck->id == deckId; });
}

void Inventory::InventoryDesc::PutDeckToFront(const Ptr<Deck>& deck) {
    // Removed first, so that the deck is not listed twice. Don't pass a reference to an element of
    // `decks` itself: the removal shifts the elements under it.
    RemoveDeck(deck->id);
    decks.insert(decks.begin(), deck);
}

// --- Changes to one deck ---

const Inventory::CardTypes* Inventory::GetCardTypesForDeck(int64_t deckId, bool forceRefresh) {
    if (!IsReady())
        return nullptr;
    const CardTypes& cardTypes = _inventoryDescription->cardTypes;
    if (!forceRefresh && _activeDeck && _activeDeck->id == deckId)
        return &cardTypes;
    Ptr<Deck> deck = _inventoryDescription->FindDeck(deckId);
    if (!deck)
        return nullptr;
    deck->SetupForEdit(cardTypes);
    // Must come before `_activeDeck` is set. Opening the same deck again by force keeps the
    // earlier content, so that the player can still undo everything.
    if (!_activeDeck || _activeDeck->id != deckId)
        _contentToUndoTo = deck->GetContent();
    _activeDeck = deck;
    // Points into the current inventory, which the next fetch replaces, so callers must not keep
    // it.
    return &cardTypes;
}

void Inventory::AddCardToDeck(int64_t deckId, CardType& cardType, DeckAddition copy) {
    if (const CardTypes* cardTypes = GetCardTypesForDeck(deckId)) {
        _activeDeck->AddCardType(cardType, copy);
        // The deck's content has just changed, and with it which cards may still be added.
        _activeDeck->UpdateValidAdditions(*cardTypes);
    }
}

void Inventory::RemoveCardFromDeck(int64_t deckId, CardType& cardType, bool isPremium) {
    if (const CardTypes* cardTypes = GetCardTypesForDeck(deckId)) {
        _activeDeck->RemoveCardType(cardType, isPremium);
        _activeDeck->UpdateValidAdditions(*cardTypes);
    }
}

void Inventory::RenameDeck(int64_t deckId, const std::string& newName, bool fromUser) {
    // The order matters: GetCardTypesForDeck first makes this deck the active one, whose name is
    // then compared. An unchanged name doesn't make the deck dirty.
    if (!GetCardTypesForDeck(deckId) || newName == _activeDeck->DisplayName())
        return;
    _activeDeck->SetDisplayName(newName);
    _activeDeck->renameFromUser = fromUser;
    _activeDeck->isDirty = true;
}

void Inventory::RenameDeckLocKey(int64_t deckId, const std::string& newNameLocKey) {
    if (!GetCardTypesForDeck(deckId))
        return;
    _activeDeck->SetUnlocalizedName(newNameLocKey);
    _activeDeck->renameFromUser = false;
    _activeDeck->isDirty = true;
}

void Inventory::SetArtTypeHash(int64_t deckId, int32_t artTypeHash) {
    if (!GetCardTypesForDeck(deckId))
        return;
    _activeDeck->artTypeHash = artTypeHash;
    _activeDeck->isDirty = true;
}

void Inventory::SortDeckToFront(int64_t deckId) {
    // Changes the order only in the list held here; nothing is sent.
    if (Ptr<Deck> deck = IsReady() ? _inventoryDescription->FindDeck(deckId) : nullptr)
        _inventoryDescription->PutDeckToFront(deck);
}

// --- What the player has looked at ---

void Inventory::EachFrame() {
    PolledService::EachFrame();
    // Both stand above the check of the interval, whose early return would otherwise hold the
    // drafts up for seconds.
    KeepDrafts();
    SendDrafts();
    if (GameTime::Now() - _lastSetSeenCheckTime < SET_SEEN_CHECK_INTERVAL_SECONDS)
        return;
    _lastSetSeenCheckTime = GameTime::Now();
    // Marks stay until their call is answered, so a second call in the meantime would send the
    // same cards again.
    if (IsReady() && !_setSeensInflight.IsInFlight())
        SendSeenCards();
}

void Inventory::SendSeenCards() {
    const std::vector<SetSeens> calls = SeenCardsOf(*_inventoryDescription);
    // Sends one batch per check. Once its marks are cleared, the next check starts with the
    // following cards: 23 cards take at least three checks.
    if (!calls.empty())
        _setSeensInflight.Post(*this, "setSeens", calls.front(), ForgettingMarks(*this, calls.front()));
}

std::vector<Ptr<HttpRequest>> Inventory::SendHeldBack() {
    std::vector<Ptr<HttpRequest>> calls = SaveChangedDecks();
    std::ranges::move(SendAllSeenCards(*this), std::back_inserter(calls));
    return calls;
}
