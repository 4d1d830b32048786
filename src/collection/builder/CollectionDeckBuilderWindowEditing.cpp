// What a press or a drop of a single card does.
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/UIDeckUtils.h"
#include "collection/builder/CollectionDeckBuilderWindow.h"
#include "collection/cards/CardDragging.h"
#include "collection/grid/MainMenuCardCollection.h"
#include "collection/popups/CraftingPopups.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "menu/hints/MenuHints.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/WinManager.h"

using namespace UIDeckUtils;

// Asks whether one more copy would be too many: with 3 copies allowed, the third one in the deck
// already makes this true. Ghosted cards take up room as well.
static bool IsAtLimit(const InventoryDeck& deck, const InventoryCardType& cardType) {
    return deck.TotalCardsWithGhosted() >= InventoryDeck::MaxDeckSize_ ||
           cardType.NumBaseTypeUsedInDeck() >= cardType.MaxCopiesForDeckEdit();
}

// A card that exists only as a premium one may be added to any deck, not just to those of events that lend cards.
static bool MayAddUnowned(const Ptr<InventoryDeck>& deck, const Card& card, bool isPremium) {
    // The lending of an event does not extend to premium copies. A premium card must also be no
    // alternate of another card, which a resourceId of 0 tells.
    return isPremium ? card.IsPremiumOnly && card.AlternateOfCard.resourceId == 0 : AllowDeckUnownedCards(deck);
}

static void ShowInvalidCardAddPopup(const InventoryDeck& deck, const InventoryCardType& cardType) {
    Ptr<Card> card = GameManager::Instance().GetCard(cardType.TypeHash);
    // Stays silent behind another popup, so that repeated presses don't stack messages.
    if (!card || WinManager::Instance()->PopupCount() > 0)
        return;
    // Starts with the limit of copies and replaces it where another reason comes first: a full
    // deck goes before a unique card. A unique card refused by a full deck thus gets the text
    // about the deck.
    std::pair limit{"deckbuilder.ui.cardmax.default.body", cardType.MaxCopiesForDeckEdit()};
    if (deck.TotalCardsWithGhosted() >= InventoryDeck::MaxDeckSize_)
        limit = {"deckbuilder.ui.deckmax.default.body", InventoryDeck::MaxDeckSize_};
    else if (card->Unique)
        limit = {"deckbuilder.ui.cardmax.unique.body", 1};
    Notices::Tell("deckbuilder.ui.cardmax.header", Localized(limit.first, limit.second));
}

bool CollectionDeckBuilderWindow::CanShowModals() const {
    return !MenuHints::CheckProgress_IsAnyDeckBuilderTutorialActive() && !_craftingPopups->IsBusy();
}

// Sounds as it refuses, so ask it last, when nothing else could still handle the press.
bool CollectionDeckBuilderWindow::Allowed(bool isAllowed) {
    if (!isAllowed)
        AudioPlaybackManager::PlayGenericEvent("globalui_nodelocked");
    return isAllowed;
}

void CollectionDeckBuilderWindow::HandleCollectionDeckCardPressed(int32_t compositeCardId, int32_t componentCardId,
                                                                  bool isPremium, bool isRightClick) {
    Ptr<InventoryCardType> type = FindCardType(compositeCardId);
    if (!type)
        return;
    // Comes before the branches, so that a press marks the card as seen whatever else it leads to.
    TryUpdateCardTypeSeenStatus(compositeCardId, isPremium);
    Ptr<InventoryDeck> deck = Edit().Deck();
    const Card& card = *GameManager::Instance().GetCard(compositeCardId);
    bool wantsToAdd = deck && !isRightClick;
    // The order of the branches decides. A card at its limit is explained, one that may be added
    // is added, and a right click by touch without an open deck shows the large copy. What
    // remains, such as an unowned card pressed while editing, opens the crafting popup if no
    // tutorial forbids it.
    if (wantsToAdd && IsAtLimit(*deck, *type))
        ShowInvalidCardAddPopup(*deck, *type);
    else if (wantsToAdd && (type->HasFreeCopy(isPremium) || MayAddUnowned(deck, card, isPremium)))
        AddPressedCard(compositeCardId, isPremium);
    else if (!deck && isRightClick && SettingsManager::Instance()->UseTouchInput())
        ShowMozCard(compositeCardId, componentCardId, isPremium);
    else if (Allowed(CanShowModals()))
        _craftingPopups->ShowCard(type, isPremium);
}

void CollectionDeckBuilderWindow::AddPressedCard(int32_t cardId, bool isPremium) {
    // Looked up before the addition, which refreshes the grid and could change what is visible.
    // Without a visible card, or without a row for it afterwards, there is no flight.
    Ref<DeckCard> card = CollectionPane->GetVisibleCard(cardId, isPremium);
    TryAddCardToActiveDeck(cardId, isPremium);
    if (card && DeckCardsPane->FindRow(cardId, isPremium))
        CardDragManager::ShowFlight(cardId, isPremium, card->Transform().Position(),
                                    DeckCardsPane->ActiveDeckTile()->Transform().Position());
}

void CollectionDeckBuilderWindow::HandleDeckRowPressed(int32_t cardId, bool isPremium, bool isGhosted) {
    if (!isGhosted)
        return TryRemoveCardFromDeck(cardId, isPremium);
    // The player lacks a ghosted card, so the press leads to crafting and not to removal. A
    // refusal makes no sound here.
    if (Ptr<InventoryCardType> type = FindCardType(cardId); type && CanShowModals())
        _craftingPopups->ShowCard(type, isPremium);
}

void CollectionDeckBuilderWindow::TryAddCardToActiveDeck(int32_t cardId, bool isPremium) {
    Ptr<InventoryDeck> deck = Edit().Deck();
    Ptr<InventoryCardType> type = FindCardType(cardId);
    if (!deck) {
        return Log::Error(
            Format("CollectionDeckBuilderWindow.TryAddCardToActiveDeck() Inventory.GetActiveDeck() returned null deck. "
                   "_editDeckId:{0}",
                   Edit().DeckId()));
    }
    if (!type)
        return;
    // Cards dropped on the rows arrive here without the checks of HandleCollectionDeckCardPressed,
    // so the deck itself is asked.
    if (!deck->IsValidAddition(*type, {.isPremium = isPremium}))
        return ShowInvalidCardAddPopup(*deck, *type);

    // Has to be read before AddCard, as the tutorial compares the sizes before and after.
    int32_t countBefore = GetDeckPlayableCardCount(deck);
    Edit().AddCard(*type, isPremium);
    PlayCardPickupAudio();
    PlayCardDropAudio();
    UpdateActiveDeck(true);
    if (!IsEventDeckRelevant(deck))
        TellTutorialOfAddition(*type, countBefore);
}

void CollectionDeckBuilderWindow::TellTutorialOfAddition(const InventoryCardType& cardType, int32_t countBefore) {
    Ptr<InventoryDeck> deck = Edit().Deck();
    int32_t count = GetDeckPlayableCardCount(deck);
    // Tells of the full deck as it is reached: with a minimum of 50, going from 49 to 50 counts. A
    // copy that doesn't raise the playable count leaves 50 at 50 and is not told again.
    if (countBefore < count && count == deck->MinimumRequiredCards())
        TellTutorialOfFullDeck();
    if (count == 1)
        MenuHints::Tell(MenuHints::OnDeckEditorFirstCardAdded);
    else if (count == 2)
        MenuHints::Tell(MenuHints::OnDeckEditorSecondCardAdded);
    else if (count == 3)
        MenuHints::Tell(MenuHints::OnDeckEditorThirdCardAdded);
    MenuHints::Tell(MenuHints::OnDeckEditorCardAdded);
    if (cardType.ColorSubTypes.size() == 3)
        MenuHints::Tell(MenuHints::OnDeckEditorTriColorCardAdded);
}

void CollectionDeckBuilderWindow::TellTutorialOfFullDeck() {
    // Hands over the deck's tile and the Done button, so that the hint has places to point at.
    MenuHints::Tell(MenuHints::OnDeckEditorCardCountMeetsMinimumRequirement,
                    &DeckCardsPane->ActiveDeckTile()->Transform(), &DeckBuilderDoneButton->Transform());
}

void CollectionDeckBuilderWindow::TryRemoveCardFromDeck(int32_t cardId, bool isPremium) {
    if (!IsDeckBuilderActive())
        return Log::Error("Small deck cards should only visable/clickable while the deck builder is active.");
    Ptr<InventoryDeck> deck = Edit().Deck();
    Ptr<InventoryCardType> type = FindCardType(cardId);
    // Asks first when the deck's triColorCount is 1 and the card has three attributes, since the
    // removal would take away the last such card. With a count of 2 it goes ahead at once. A
    // missing deck or type goes on too, and RemoveCardFromDeck logs it.
    if (!deck || !type || deck->triColorCount != 1 || type->ColorSubTypes.size() < 3)
        return RemoveCardFromDeck(cardId, isPremium);
    // Passes on the ids, because the records may be replaced before the player confirms; they are
    // looked up again then.
    Notices::Ask(
        {.TitleText = Localized("deckbuilder.ui.saveDeck.invalid.header"),
         .BodyText = Localized("com.gorsefendigital.deck.core.3ColorDeckFail"),
         .ImageType = UIPopupWindow::GenericImageType::InvalidDeck,
         .ConfirmCallback = Bound(this, [this, cardId, isPremium] { RemoveCardFromDeck(cardId, isPremium); })});
}

void CollectionDeckBuilderWindow::RemoveCardFromDeck(int32_t cardId, bool isPremium) {
    Ptr<InventoryDeck> deck = Edit().Deck();
    Ptr<InventoryCardType> type = FindCardType(cardId);
    if (!deck || !type)
        return Log::Error(Format("Failed to find cardType given cardId {0} or active deck is null:{1}", cardId, !deck));
    Edit().RemoveCard(*type, isPremium);
    PlayCardDropAudio();
    UpdateActiveDeck();
    // The tutorial does not follow event decks, here as after an addition.
    if (!IsEventDeckRelevant(deck))
        MenuHints::Tell(MenuHints::OnDeckEditorCardRemoved, &DeckBuilderDoneButton->Transform());
}

void CollectionDeckBuilderWindow::ShowMozCard(int32_t compositeCardId, int32_t componentCardId, bool isPremium) {
    // The two ids serve different ends: the component gives the face that is shown large, the
    // composite finds the card in the grid that it is placed beside.
    Ptr<Card> card = GameManager::Instance().GetCard(componentCardId);
    Ref<DeckCard> held = CollectionPane->GetVisibleCard(compositeCardId, isPremium);
    if (!card || !held) {
        return Log::Error(
            Format("CollectionDeckBuilderWindow.ShowMozCard() can't show MOZ card; card is null ({0}) or mozedDeckCard "
                   "is null ({1}",
                   !card, !held));
    }
    _collectionMozCard->ToggleDisplay(true);
    // In a window 1000 high, a part of 0.75 makes the card 750 high.
    _collectionMozCard->SetDesiredHeight(Rectangle::Of(*this).Height() * MozCardHeightPercent);
    DeckCardContextHandler::SetContext(*_collectionMozCard, card, isPremium);
    // On a screen 1920 wide, a card at 600 lies left of the middle at 960, so the copy goes to its
    // right, where there is more room. A card exactly at 960 counts as left.
    bool isInLeftHalf = held->GetPositionScreenPoint().x <= Screen::Width() / 2.f;
    _collectionMozCard->PlaceBeside(held->RectTransform(), isInLeftHalf ? RectangleEdge::Right : RectangleEdge::Left,
                                    1);
    _collectionMozCard->ShowHangers();
}

void CollectionDeckBuilderWindow::TryUpdateCardTypeSeenStatus(int32_t cardId, bool isPremium) {
    Ptr<InventoryCardType> type = FindCardType(cardId);
    // Hovering calls this again and again; once a card is marked, or if it isn't owned, nothing
    // further happens.
    if (!type || !IsCardTypeOwnedAndNew(*type, isPremium))
        return;
    // The record is marked before the grid is told, so that a redraw there finds the new state.
    type->MarkSeen(isPremium);
    CollectionPane->OnCardTypeMarkSeen(cardId, isPremium);
}
