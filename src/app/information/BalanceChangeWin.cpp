/*
 * Presents changed cards in pages of three, with an overlay on each that marks what is new.
 * SetData builds a copy of the card template for each change up front; turning a page then merely
 * switches copies on and off. Page buttons and page events both end in TurnPage, which redraws
 * through UpdatePage. LateFrame keeps the overlays in step with the cards. Continue fades the
 * window out, destroys it and raises OnFinished, so listeners should be added before the player
 * can confirm.
 */
#include "app/information/BalanceChangeWin.h"

#include "app/information/BalanceChangeWinCardHighlights.h"
#include "cards/face/CardFullView.h"
#include "collection/cards/DeckCard.h"
#include "config/GameManager.h"
#include "engine/ui/Button.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/localisation/LocalizationKeys.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(BalanceChangeWin, _quorrinWindow, _cardParent, _card, _continueBtn, _pageLeftBtn, _pageRightBtn,
         _balanceChangeHighlights, _particleFxFlash);

void BalanceChangeWin::CreateWindow(std::function<void(SceneObject&)> onCreated) {
    WinManager::Instance()->ShowWindow(WIN_NAME, std::move(onCreated));
}

void BalanceChangeWin::Created() {
    _continueBtn->OnClick.Add(this, &BalanceChangeWin::Continue);
    _pageLeftBtn->OnClick.Add(this, [this] { TurnPage(-1); });
    _pageRightBtn->OnClick.Add(this, [this] { TurnPage(1); });
    if (PlatformUtils::IsGamepadAllowed())
        _continueBtn->Object()
            .GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include)
            ->SetKey(LocalizationKeys::Common_Dialog_Ok_Gamepad);
    // Submitting doesn't go through the button's click, so the handler has to check for itself
    // that the button is usable. The event is used up either way.
    _quorrinWindow->SubmitHandler = [this](UiEvent& event) {
        event.Use();
        if (_continueBtn->IsUsable())
            Continue();
    };
}

// --- The cards ---

void BalanceChangeWin::SetData(ServerMessages::BalanceChange balanceData) {
    _balanceData = std::move(balanceData);
    auto count = static_cast<int>(_balanceData.changes.size());
    // Rounds up, so a partly filled last page counts: 7 changes give (7 + 2) / 3 = 3 pages, 3 give
    // 1, and none give 0.
    _numPages = (count + CARDS_PER_PAGE - 1) / CARDS_PER_PAGE;
    for (const ServerMessages::BalanceChangeEntry& change : _balanceData.changes)
        AddCard(change);
    SetupNavigation();
    UpdatePage();
}

void BalanceChangeWin::AddCard(const ServerMessages::BalanceChangeEntry& change) {
    // The template serves only as a source for copies, which are switched on one by one here.
    auto card = SceneObject::Copy(_card->Object(), _cardParent.Get())->GetComponent<DeckCard>();
    card->Object().SetActive(true);
    card->OnPress.Add(this, &BalanceChangeWin::HandleCardPressed);

    // As a child of the card, the overlay disappears with it when the page is turned. Its Created
    // must have run before SetHighlights, which looks the areas up in the array filled there.
    auto highlights = SceneObject::Copy(_balanceChangeHighlights->Object(), &card->Object())
                          ->GetComponent<BalanceChangeWinCardHighlights>();
    highlights->Object().SetActive(true);
    highlights->SetHighlights(change.balanceAreas);
    SceneObject::Copy(*_particleFxFlash, &card->Object())->SetActive(true);

    // Both lists grow together and in the order of the changes. UpdatePage and LateFrame rely on
    // the same index meaning the same card in all three.
    _deckCardList.push_back(card);
    _cardHighlightsList.push_back(highlights);
}

void BalanceChangeWin::SetupNavigation() {
    std::vector<Ref<Selectable>> row;
    // The row holds the cards of all pages and is built once; turning a page doesn't rebuild it.
    for (const Ref<DeckCard>& card : _deckCardList)
        row.push_back(card->GetDefaultSelectable());
    UiSelectableUtils::NavigateInRow(row);
}

void BalanceChangeWin::UpdatePage() {
    // On page 1 this is 3, so the cards with index 3 to 5 are shown and the rest are hidden.
    int first = _page * CARDS_PER_PAGE;
    for (int i = 0; i < static_cast<int>(_deckCardList.size()); i++) {
        const Ref<DeckCard>& card = _deckCardList[i];
        card->Object().SetActive(first <= i && i < first + CARDS_PER_PAGE);
        // Only cards on the current page get their data, so a card stays unfilled until its page
        // is first shown.
        if (card->Object().IsActiveSelf())
            DeckCardContextHandler::SetContext(*card,
                                               GameManager::Instance().GetCard(_balanceData.changes[i].cardTypeHash));
    }
    for (const Ref<Button>& button : {_pageLeftBtn, _pageRightBtn})
        button->Object().SetActive(_numPages > 1);
    // With 3 pages, page 0 blocks the left button and page 2 the right one, because 2 + 1 equals
    // the number of pages. This is what keeps _page in range, as TurnPage doesn't check it.
    _pageLeftBtn->SetInteractable(_page != 0);
    _pageRightBtn->SetInteractable(_page + 1 != _numPages);
    // The card selected before may just have been hidden, so the default moves to the first card
    // of the new page.
    if (!_deckCardList.empty())
        _quorrinWindow->SelectAsDefault(&_deckCardList[first]->GetDefaultSelectable()->Object());
}

void BalanceChangeWin::LateFrame() {
    for (size_t i = 0; i < _deckCardList.size(); i++) {
        DeckCard& card = *_deckCardList[i];
        // Hidden cards and those without an id are passed over, because their description elements
        // needn't be set up.
        if (!card.Object().IsActive() || card.GetCardId() == 0)
            continue;
        CardVisualElementData* longText = card.FindCardVisualElement(CardVisualElement::LongDescription);
        // Reads from the card itself which of its two descriptions is showing, and does so each
        // frame, so the highlight follows whenever the card switches between them.
        _cardHighlightsList[i]->TryToggleActiveDescriptionHighlight(longText->GetSceneObject(0)->IsActiveSelf());
    }
}

// --- Pages ---

// The buttons can be used only while there is a page on their side.
void BalanceChangeWin::TurnPage(int step) {
    _page += step;
    UpdatePage();
}

// Page events arrive without a click on the button, so its state is checked here before turning.
void BalanceChangeWin::OnPageLeft(UiEvent& eventData) {
    eventData.Use();
    if (_pageLeftBtn->IsUsable())
        TurnPage(-1);
}

void BalanceChangeWin::OnPageRight(UiEvent& eventData) {
    eventData.Use();
    if (_pageRightBtn->IsUsable())
        TurnPage(1);
}

// --- The end ---

void BalanceChangeWin::HandleCardPressed() {
    // With a gamepad, pressing a card confirms the window like the button does. With other input a
    // press on a card does nothing here.
    if (SettingsManager::UseGamepad() && _continueBtn->IsUsable())
        Continue();
}

void BalanceChangeWin::Continue() {
    if (auto loadingScreen = LoadingScreenManager::Instance())
        loadingScreen->Blackout({});
    // The window is destroyed before the event, because a listener may open the next one by the same name.
    AnimationUtils::PlayStandardOutAnimation(Object(), {.CompleteCallback =
                                                            [this] {
                                                                WinManager::Instance()->DestroyWindow(WIN_NAME);
                                                                OnFinished();
                                                            },
                                                        .KeepsPointer = true});
}
