#pragma once

#include "collection/cards/DeckCard.h"

class LocalizeScrivenTelvo;
class UIPopupWindow;

// One card back, large, with how it is won and a button that makes it the player's.
class CardBackPopupController : public Component {
    DESCRIBED(CardBackPopupController, Component)

public:
    Event<const std::string&> OnCardBackSelected;

    void Show(const std::string& cardBackItemKey, UIPopupWindow& popupWindow);
    void UpdateSelectedUi(const std::string& cardBackItemKey);
    // The one that it shows.
    const std::string& CardBackItemKey() const { return _uiDeckCard->GetCardBackItemKey(); }

private:
    void Created() override;

    Ref<SceneObject> _cardHolder;
    Ref<DeckCard> _uiDeckCard;
    Ref<LocalizeScrivenTelvo> _unlockText;
    Ref<Button> _setCardBackButton;
};
