// Changes of decks that the backend does not have yet: on the device, and on their way.
#include <algorithm>

#include "base/Lists.h"
#include "config/cards/CardCopies.h"
#include "engine/GameTime.h"
#include "services/core/PubSub.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/DeckNames.h"
#include "services/features/collection/Inventory.h"

void Inventory::Quitting() {
    KeepDrafts();
    _drafts.WriteNow();
}

// --- A new inventory ---

void Inventory::TakeDrafts(const InventoryDesc& inventory) {
    for (const Ptr<Deck>& deck : inventory.decks)
        deck->contentAtBackend = {deck->GetContent()};
    if (!IsReady()) {
        for (const DeckDraft& draft : _drafts.Open(ServicesManager::Instance()->AuthData()->ouid))
            TakeDraftFromDevice(inventory, draft);
        return;
    }
    for (const Ptr<Deck>& before : _inventoryDescription->decks) {
        if (Ptr<Deck> now = before->isDirty ? inventory.FindDeck(before->id) : nullptr)
            PutInto(*now, DeckDraft::Of(*before));
    }
}

// The player may have used another device since, whose changes must not be lost either.
void Inventory::TakeDraftFromDevice(const InventoryDesc& inventory, DeckDraft draft) {
    // Cards that were withdrawn since have left the deck at the backend, too.
    auto leaveOutWithdrawn = [this](Deck::Content& content) {
        std::erase_if(content.cards, [this](const Deck::DeckCard& line) { return !FindCardType(line.typeHash); });
    };
    leaveOutWithdrawn(draft.Content);
    std::ranges::for_each(draft.ContentAtBackend, leaveOutWithdrawn);
    const Ptr<Deck> deck = inventory.FindDeck(draft.DeckId);
    auto isStored = [&](const Deck::Content& content) { return DeckDraft::AreAlike(content, deck->GetContent()); };
    if (deck && std::ranges::any_of(draft.ContentAtBackend, isStored))
        return PutInto(*deck, draft);
    // A deck for an event ends with the event, so its draft isn't kept without the deck.
    const bool isWanted = deck ? !isStored(draft.Content) : draft.EventId == 0;
    if (!isWanted)
        return;
    _draftsWithoutDeck.push_back(draft);
    _draftsWithoutDeck.back().DeckId = -std::ssize(_draftsWithoutDeck);
}

void Inventory::PutInto(Deck& deck, const DeckDraft& draft) const {
    deck.SetContent(draft.Content);
    for (Deck::DeckCard& line : deck.cards) {
        const Ptr<CardType> owned = deck.NeedsOwnedCards() ? FindCardType(line.typeHash) : nullptr;
        if (!owned)
            continue;
        const CardCopies held =
            ReplaceMelted({line.numRegular, line.numPremium}, {owned->numRegular, owned->numPremium});
        line.numRegular = static_cast<int32_t>(held.Regular);
        line.numPremium = static_cast<int32_t>(held.Premium);
    }
    deck.isDirty = deck.GetContent() != deck.contentAtBackend.front();
    for (const Deck::Content& content : draft.ContentAtBackend) {
        if (!Lists::Find(deck.contentAtBackend, content))
            deck.contentAtBackend.push_back(content);
    }
}

// --- Each frame ---

void Inventory::KeepDrafts() {
    if (!IsReady())
        return;
    std::vector<DeckDraft> drafts = _draftsWithoutDeck;
    for (const Ptr<Deck>& deck : _inventoryDescription->decks) {
        if (deck->isDirty)
            drafts.push_back(DeckDraft::Of(*deck));
    }
    _drafts.Keep(std::move(drafts));
}

// Sends one deck that has changed, or makes one for a draft without a deck. The player doesn't wait for it, so a failed
// save is not shown.
void Inventory::SendDrafts() {
    if (!IsReady() || !_saves.empty() || _newDeck.IsExpecting() || GameTime::RealSinceStart() < _nextSaveTime)
        return;
    for (const Ptr<Deck>& deck : _inventoryDescription->decks) {
        // The open deck waits until it is closed, because the player may still undo changes.
        if (deck->isDirty && (deck != _activeDeck || _drafts.AreInDanger())) {
            SendDeck(deck, [](bool) {});
            return;
        }
    }
    const auto nonEventDecks =
        std::ranges::count(_inventoryDescription->decks, 0, [](const auto& deck) { return deck->eventId; });
    if (!_draftsWithoutDeck.empty() && nonEventDecks < _inventoryDescription->deckLimit)
        MakeDeckOf(_draftsWithoutDeck.front());
}

void Inventory::MakeDeckOf(const DeckDraft& draft) {
    auto deck = Make<Deck>();
    deck->SetContent(draft.Content);
    if (std::string name = DeckNames::GetValidDeckName(*deck, _inventoryDescription->decks);
        name != deck->DisplayName())
        deck->SetDisplayName(name);
    auto fill = [this, deck, id = draft.DeckId, ticket = _newDeck.Expect()](bool isMade, int64_t deckId) {
        if (!ticket)
            return;
        _newDeck.GiveUp();
        const Ptr<Deck> made = isMade ? _inventoryDescription->FindDeck(deckId) : nullptr;
        if (!made)
            return WaitAfterFailure();
        made->SetContent(deck->GetContent());
        made->isDirty = true;
        std::erase_if(_draftsWithoutDeck, [id](const DeckDraft& one) { return one.DeckId == id; });
        PubSub::CreatePushNotification("inventory_refresh");
    };
    CreateDeck(deck->displayName, fill);
}

// --- To the backend and back ---

std::vector<Ptr<HttpRequest>> Inventory::SaveChangedDecks() {
    std::vector<Ptr<HttpRequest>> requests;
    if (!IsReady() || AuthToken().empty())
        return requests;
    for (const Ptr<Deck>& deck : std::vector(_inventoryDescription->decks)) {
        if (deck->isDirty)
            requests.push_back(SendDeck(deck, [](bool) {}));
    }
    return requests;
}

Ptr<HttpRequest> Inventory::SendDeck(const Ptr<Deck>& deck, Success callback) {
    const Deck::Content sent = deck->GetContent();
    if (deck->contentAtBackend.back() != sent)
        deck->contentAtBackend.push_back(sent);
    auto answered = [=, this, connection = ServicesManager::Connection()](const HTTPUtils::BaseResult& answer) {
        const bool isSaved = answer.resultCode == ResultCode::Ok;
        std::erase_if(_saves, [](const Ptr<HttpRequest>& save) { return save->IsDone(); });
        if (connection && isSaved && IsReady())
            TakeSaved(deck, sent);
        if (connection && !isSaved) {
            WaitAfterFailure();
            Refresh();
        }
        callback(isSaved);
    };
    return _saves.emplace_back(PostInTurn(CallsAbout(deck->id), "saveDeck_v2", *deck, std::move(answered)));
}

void Inventory::WaitAfterFailure() {
    constexpr double FirstPause = 2, LongestPause = 120;
    _pauseAfterFailure = std::clamp(2 * _pauseAfterFailure, FirstPause, LongestPause);
    _nextSaveTime = GameTime::RealSinceStart() + _pauseAfterFailure;
}

void Inventory::TakeSaved(const Ptr<Deck>& deck, const Deck::Content& saved) {
    _pauseAfterFailure = 0;
    deck->isDirty = false;
    // A fetch in between may have brought another record for it.
    Ptr<Deck> now = _inventoryDescription->FindDeck(deck->id);
    if (!now)
        now = deck;
    // Another save of the same deck may already be under way, so its content may be at the backend, too.
    const Deck::Content lastSent = now->contentAtBackend.back();
    now->contentAtBackend = {saved};
    if (lastSent != saved)
        now->contentAtBackend.push_back(lastSent);
    // The player may have gone on editing.
    now->isDirty = now->GetContent() != saved;
    _inventoryDescription->PutDeckToFront(now);
}

// --- The deck that is open ---

void Inventory::UndoChanges(int64_t deckId) {
    const Ptr<Deck> deck = _activeDeck;
    if (!deck || deck->id != deckId)
        return;
    PutInto(*deck, {.Content = _contentToUndoTo});
    // Changes that were sent may have arrived all the same.
    deck->isDirty |= deck->contentAtBackend.size() > 1;
    RecountDecks();
}

void Inventory::ForgetChanges() {
    if (!IsReady())
        return;
    _draftsWithoutDeck.clear();
    for (const Ptr<Deck>& deck : _inventoryDescription->decks)
        deck->isDirty = false;
    for (const Ptr<CardType>& cardType : _inventoryDescription->cardTypes)
        cardType->hasBeenSeenRegularRequest = cardType->hasBeenSeenPremiumRequest = false;
}

void Inventory::RecountDecks() {
    if (!IsReady())
        return;
    for (const Ptr<Deck>& deck : _inventoryDescription->decks) {
        if (deck != _activeDeck)
            deck->SetupForEdit(_inventoryDescription->cardTypes);
    }
    if (_activeDeck)
        _activeDeck->SetupForEdit(_inventoryDescription->cardTypes);
}
