#pragma once

#include <span>

#include "config/cards/FixedCollection.h"
#include "store/shop/picker/PurchasePickerElement.h"
#include "ui/windows/UiGamepadInputProcessor.h"

class DeckCard;
struct DeckInfo;

// Sells a preset deck: its last card stands large beside the rows of the others.
class DeckPurchaseWin : public Component {
    DESCRIBED(DeckPurchaseWin, Component)

public:
    Ref<::PurchasePickerElement> PurchasePickerElement;

    // False, with a logged error, for an item that names no deck. Else the window is active now.
    bool SetData(const Ptr<CatalogItem>& item);
    void PlayFeaturedCardAnimation(bool isActive);
    Button& GetCloseBtn() const { return *_closeBtn; }
    // The last line of the deck that is shown.
    int GetFeaturedCardIndex() const { return static_cast<int>(_deckInfo->Cards.size()) - 1; }
    Ptr<Card> GetFeaturedCard() const;
    DeckCard& GetFeaturedCardUi() const { return *_deckCard; }

private:
    void ShowFeaturedCard();

    Ref<Button> _closeBtn;
    Ref<DeckCard> _deckCard;

    Ptr<DeckInfo> _deckInfo;
};

// Sells one of the fixed collections of cards.
class CollectionPurchaseWin : public Component {
    DESCRIBED(CollectionPurchaseWin, Component)

public:
    Ref<::PurchasePickerElement> PurchasePickerElement;

    static bool HasDefinition(const std::string& itemKey);
    // Its cards, and whether they are premium. None, and not, for an item without a definition.
    static std::span<const FixedCollection::Line> GetCollection(const std::string& itemKey);
    static bool GetIsPremium(const std::string& itemKey);
    void SetData(const Ptr<CatalogItem>& item);
};

// Leads the gamepad between the rows of these windows, their purchase buttons, and the featured card if there is one.
class CardPurchaseGamepadInput : public UiGamepadInputProcessor {
    DESCRIBED(CardPurchaseGamepadInput, UiGamepadInputProcessor)

public:
    void ProcessInput() override;
    const Ref<SceneObject>& GetPurchaseButtonsParent() const { return _purchaseButtonsParent; }

private:
    // Logs the other text when the control can't be selected.
    void LeaveRowsFor(const Ref<Selectable>& control, const char* otherwise);

    Ref<SceneObject> _purchaseButtonsParent;
    Ref<DeckCard> _featuredCard;

    Ref<SceneObject> _lastSelection;
};
