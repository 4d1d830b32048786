/*
 * Runs three small parts of the deck screens: a row that reports its deck when toggled on, a popup
 * for a deck's details, and a line of filter tabs. The popup fills its own controls first, then
 * sets up the shared popup window and shows itself inside it. The tabs are known by their position
 * among the buttons of their container.
 */
#include "collection/decks/DeckWidgets.h"

#include "collection/UIDeckUtils.h"
#include "collection/decks/DeckMagicaCosts.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(DeckPickerWinEntry) {
    FIELD(_toggle);
    FIELD(_nameLbl);
    FIELD(_deckTypeImages);
    FIELD(_backgroundImage);
}

DESCRIBE(DeckInfoPopupController) {
    FIELD(ButtonDeleteDeck);
    FIELD(ButtonNextImage);
    FIELD(ButtonPrevImage);
    FIELD(DeckNameInput);
    FIELD(DeckIconImage);
    FIELD(MagicaCostsWidget);
    FIELD(DeckAttributeImages);
}

DESCRIBE(FilterTabsController) {
    FIELD(TabContainer);
}

void DeckPickerWinEntry::Created() {
    _toggle->OnValueChanged.Add(this, [this](bool isOn) {
        if (isOn)
            OnDeckSelected(_deck);
    });
}

void DeckPickerWinEntry::SetData(const Ptr<InventoryDeck>& deck) {
    _deck = deck;
    _nameLbl->SetPlain(true);
    _nameLbl->SetText(deck->DisplayName());
    UIDeckUtils::UpdateDeckAttributeImages(UIDeckUtils::ColorsOf(*deck), _deckTypeImages, true);
    Ptr<DeckArtData> art = FindById(GameManager::Instance().Config->DeckArt, deck->artTypeHash);
    _backgroundImage->Show(art ? art->CroppedImagePath : "");
}

void DeckInfoPopupController::Created() {
    // The id is the one from the latest Show, so one listener serves all decks.
    ButtonDeleteDeck->OnClick.Add(this, [this] { OnDeleteDeckPressed(_deckId); });
    ButtonPrevImage->OnClick.Add(this, [this] { StepImage(-1); });
    ButtonNextImage->OnClick.Add(this, [this] { StepImage(1); });
}

void DeckInfoPopupController::Show(InventoryDeck& deck, UIPopupWindow& popupWindow) {
    _deckId = deck.id;
    _pendingDeckImageId = 0;
    DeckNameInput->SetText(deck.DisplayName());
    UIDeckUtils::UpdateDeckAttributeImages(UIDeckUtils::ColorsOf(deck), DeckAttributeImages, false);
    MagicaCostsWidget->UpdateUI(deck);
    popupWindow.SetTitleText("DECK INFO");
    popupWindow.SetConfirmButtonText("OK");
    // The name is read when the player confirms, not while typing, and both events go out
    // together, the name first. Until then this popup reports no change.
    popupWindow.SetConfirmCallback(Bound(this, [this] {
        OnDeckNameChanged(_deckId, DeckNameInput->Text());
        OnDeckImageChanged(_deckId, _pendingDeckImageId);
    }));
    popupWindow.Show(
        {.Object = &Object(), .ShowCloseBtn = true, .ShowConfirmBtn = true, .ClickingBackgroundTriggersHide = true});
    // Comes last, when the window with the field in it has been shown.
    DeckNameInput->Focus();
}

void DeckInfoPopupController::StepImage(int32_t step) {
    _pendingDeckImageId += step;
    if (Ptr<Card> card = GameManager::Instance().GetCard(_pendingDeckImageId))
        DeckIconImage->Show(card->Image);
}

void FilterTabsController::Created() {
    // The capture is evaluated once for each tab, so the listeners keep 0, 1, 2 and so on, and the
    // index moves on with them.
    for (int index = 0; const Ref<Button>& tab : TabContainer->GetComponentsInChildren<Button>())
        tab->OnClick.Add(this, [this, type = index++] { HandleTabClicked(type); });
    // No tab has the number -1, so all glows are off at the beginning.
    HandleTabClicked(-1);
}

void FilterTabsController::HandleTabClicked(int filterType) {
    // Counts the buttons in the same order as Created did. For three tabs and filterType 1, the
    // glows become off, on, off. Each tab needs a child with this name.
    for (int index = 0; const Ref<Button>& tab : TabContainer->GetComponentsInChildren<Button>())
        tab->Object().FindChild("SelectedGlow")->SetActive(index++ == filterType);
}
