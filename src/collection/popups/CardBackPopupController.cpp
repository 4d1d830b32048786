/*
 * Presents one card back in a popup window and offers to select it. Show looks up the texts, opens
 * the window and then fills the card and its button through UpdateSelectedUi. A press on the
 * button only raises OnCardBackSelected with the shown key; the display follows the new selection
 * when UpdateSelectedUi is called again.
 */
#include "collection/popups/CardBackPopupController.h"

#include "collection/cards/CardBacks.h"
#include "config/GameManager.h"
#include "config/looks/CardSharedGraphics.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(CardBackPopupController, _cardHolder, _uiDeckCard, _unlockText, _setCardBackButton);

void CardBackPopupController::Created() {
    _uiDeckCard->ToggleInteractability(false);
    _setCardBackButton->OnClick.Add(this, [this] { OnCardBackSelected(_uiDeckCard->GetCardBackItemKey()); });
}

void CardBackPopupController::Show(const std::string& cardBackItemKey, UIPopupWindow& popupWindow) {
    Ptr<CardBackData> back = GameManager::Instance().Config->CardSharedGraphics->FindCardBackData(cardBackItemKey);
    // The lookup may find nothing. The title then names the key that failed, and the unlock text
    // below repeats it, so the popup still opens.
    std::string titleKey = back ? back->NameTextKey.RawKey : "NO DATA:" + cardBackItemKey;
    std::string unlockKey = back ? back->UnlockTextKey.RawKey : titleKey;
    popupWindow.SetTitleText(Localized(titleKey.empty() ? "NO LOC:" + cardBackItemKey : titleKey));
    popupWindow.SetBeginHideCallback(Bound(this, [this] { AnimationUtils::PlayQuickShrinkAnimation(*_cardHolder); }));
    popupWindow.Show({.Object = &Object(),
                      .ShowCloseBtn = true,
                      .ClickingBackgroundTriggersHide = true,
                      .DefaultSelectable = &_setCardBackButton->Object()});
    _unlockText->SetKey(unlockKey.empty() ? "NO LOC:" : unlockKey);
    _cardHolder->SetActive(true);
    UpdateSelectedUi(cardBackItemKey);
    AnimationUtils::PlayQuickGrowAnimation(*_cardHolder);
}

void CardBackPopupController::UpdateSelectedUi(const std::string& cardBackItemKey) {
    bool isSelected = CardBacks::Selected() == cardBackItemKey;
    // Hidden both for the card back already in use and for one the player can't use yet.
    _setCardBackButton->Object().SetActive(!isSelected && CardBacks::IsAvailable(cardBackItemKey));
    _uiDeckCard->ShowCardBack(cardBackItemKey, isSelected);
}
