#pragma once

#include "collection/cards/DeckCard.h"

class Crafting;
class CurrencyWidget;
class LocalizeScrivenTelvo;
class UIPopupWindow;

// One card, large, with where it comes from and the two buttons that make and melt copies. Presses are only collected;
// they leave together when the dialog has closed.
class CardInfoPopupController : public Component {
    DESCRIBED(CardInfoPopupController, Component)

public:
    // Tells the card, whether it is premium, and the change of gems. Without a handler the dialog sends the change.
    Event<int32_t, bool, int32_t> OnReadyToFinalizeCrafting;

    void Show(const Ptr<InventoryCardType>& cardType, bool usePremium, UIPopupWindow& popupWindow);
    bool IsHiding() const { return _isHiding; }
    // What was made or melted is forgotten when the dialog closes.
    void DontSaveCraftingOnHide() { _dontSaveCraftingOnHide = true; }

private:
    struct ButtonFace {
        std::string LabelKey;
        std::string Amount;
        bool IsEnabled = true;
        std::string TooltipKey;
    };

    void Created() override;
    void Disabled() override { _isHiding = false; }
    void Destroyed() override;
    // The crafting service; none unless it is at work on this card.
    Ref<Crafting> CraftingOfCard() const;

    void ShowCard(const Ptr<Card>& card);
    void UpdateUi();
    void ShowButton(Button& button, const ButtonFace& face) const;
    void ShowUndo(Button& button, const std::string& amount) const;
    void UpdateSellButton(const Crafting& crafting, const Card& card);
    void UpdatePurchaseButton(const Crafting& crafting, const Card& card);

    // When the number of copies has changed, the bench shows how one is made or melted.
    void Craft(void (Crafting::*change)());
    void HandleOnSellBtnPressed();
    void HandleOnPurchaseBtnPressed();
    void SellUnlessDecksLose();
    void HandleHidden();
    bool HasPendingCrafts() const;

    Ref<Rectangle> CardHolder;
    Ref<DeckCard> _uiDeckCard;
    float _legendaryCardPadding = 25;
    Ref<SceneObject> _craftingContainer;
    // Each has the labels `Label` and `Amount`.
    Ref<Button> _sellButton;
    Ref<Button> _purchaseButton;
    Ref<Animator> _benchAnimator;
    Ref<CurrencyWidget> _currencyWidget;
    Ref<Image> _setIcon;
    Ref<LocalizeScrivenTelvo> _sourceText;
    Ref<LocalizeScrivenTelvo> _availabilityText;

    bool _usePremium = false;
    int32_t _cardTypeHash = 0;
    int32_t _gemsAtShow = 0;
    float _defaultButtonTooltipDistance = 0;
    bool _isOpen = false;
    bool _isHiding = false;
    bool _dontSaveCraftingOnHide = false;
};
