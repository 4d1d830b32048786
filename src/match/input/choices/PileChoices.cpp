/*
 * Lets the player choose one card from a pile through the card list of the match HUD. A derived
 * class describes its pile in FindPile; Open fills in the title and opens the list, whose events
 * store the picked index or the refusal. The list can be closed and opened again while the
 * question stands, and an effect marks the pile while it is closed. The list belongs to the HUD
 * and is shared with other uses, so Cleanup has to detach the handlers and hide it.
 */
#include "match/input/choices/PileChoices.h"

#include "base/Lists.h"
#include "engine/ui/Label.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/VerticalGroup.h"
#include "match/board/BoardState.h"
#include "match/hud/MatchUI.h"
#include "match/hud/WatcherTexts.h"
#include "match/sequences/SequenceUtils.h"
#include "match/session/GameNetworkManager.h"
#include "ui/PlatformUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

using GamepadBoardInput::ButtonPress;

DESCRIBE(PileChoice, _titleText, _playerNameText);

MatchUI& PileChoice::Hud() const {
    return *_question.Board->MatchUI;
}

void PileChoice::Open(const CustomQuestion& question) {
    _question = question;
    _pile = FindPile(question);
    const std::string& prompt = question.Command->custom_prompt_loc_key();
    // A prompt sent by the host wins; the pile's own key serves only when that is empty.
    _titleText->SetKey(prompt.empty() ? _pile.DefaultPromptLocKey : prompt);
    if (_playerNameText)
        _playerNameText->SetText(WatcherTexts::WhoChooses(*question.Board, question.Side));
    if (GameNetworkManager::Instance()->IsSpectating())
        ShrinkForSpectator();
    OnCardPickerOpen();
}

// A spectator reads only who chooses, in the title. On phones, one line leaves the opponent's name and magica in sight.
void PileChoice::ShrinkForSpectator() {
    if (_playerNameText)
        _playerNameText->Object().SetActive(false);
    if (!PlatformUtils::IsMobileLayout())
        return;
    GetComponent<LayoutElement>()->SetEnabled(false);
    _titleText->GetComponent<LayoutElement>()->SetEnabled(false);
    GetComponent<VerticalGroup>()->SetPadding({.Left = 28, .Right = 28, .Top = 7, .Bottom = 9});
    Rectangle& plate = Rectangle::Of(*this);
    plate.SetAnchoredPosition({plate.AnchoredPosition().x, -4});
}

void PileChoice::Cleanup() {
    // Handlers go first, so nothing that hiding the list raises can be taken for an answer or a
    // refusal.
    StopListening();
    Hud().HideAndCleanupCardListPicker();
    Hud().StopFx(_pile.NeedActionFx, _pile.Owner);
}

void PileChoice::ChooseMarked() {
    // Stores nothing itself: the answer arrives through the select handler that OnCardPickerOpen
    // adds.
    Hud().ListPicker_Confirm();
}

void PileChoice::OnCardPickerOpen() {
    Hud().SetCardListPickerData(
        _pile.Cards, CardListPickerType::CustomUI,
        {.UsableCardIds = _pile.UsableCardIds, .SingleSelect = true, .AllowCancel = _pile.AllowsCancel});
    Hud().SetCardListPickerActive(true);
    Hud().StopFx(_pile.NeedActionFx, _pile.Owner);

    // The list may open many times for one question. Without this, each opening would add another
    // pair of handlers.
    StopListening();
    Hud().OnCardPickerSelect.Add(this, [this](CardListPicker&, const std::vector<CardListPicker::CardItemData>& items) {
        // The answer is the card's original index, not its id. An empty selection or a negative
        // index leaves the question unanswered.
        if (!items.empty() && items.front().OriginalIndex >= 0)
            _selected = items.front().OriginalIndex;
    });
    // Closing the list by cancel counts as a refusal only where the pile allows one; otherwise the
    // question remains.
    Hud().OnCardPickerCancel.Add(this, [this](CardListPicker&) { _userCancel = _pile.AllowsCancel; });
}

void PileChoice::OnCardPickerClose() {
    // Draws the eye to the pile that still waits for a choice; opening the list stops the effect
    // again.
    Hud().PlayFx(_pile.NeedActionFx, _pile.Owner, "");
}

void PileChoice::OnCardPickerToggle() {
    // Only asks whether a list is showing, so a visible list is closed and a hidden one is filled
    // anew and shown.
    if (!Hud().GetCardListPickerActive())
        return OnCardPickerOpen();
    Hud().SetCardListPickerActive(false);
    OnCardPickerClose();
}

void PileChoice::StopListening() {
    Hud().OnCardPickerSelect.RemoveAll(this);
    Hud().OnCardPickerCancel.RemoveAll(this);
}

using ListAction = std::pair<ButtonPress, void (MatchUI::*)()>;
// Cancel is missing here because HandleButton treats it as a refusal. Buttons without an entry do
// nothing beyond opening the list.
constexpr ListAction ListActions[] = {{ButtonPress::Idle, &MatchUI::ListPicker_EnsureFocusIsValid},
                                      {ButtonPress::Confirm, &MatchUI::ListPicker_SelectFocus},
                                      {ButtonPress::Advance, &MatchUI::ListPicker_Confirm},
                                      {ButtonPress::Up, &MatchUI::ListPicker_MoveFocusUp},
                                      {ButtonPress::Down, &MatchUI::ListPicker_MoveFocusDown}};

void PileChoice::HandleButton(ButtonPress button) {
    // A gamepad cannot press the pile's icon, so any of its buttons opens the list, also in place of another pile's.
    const bool isListed =
        Hud().GetCardListPickerActive() && Hud().GetCardListPickerType() == CardListPickerType::CustomUI;
    // Comes before the button's own action, so that the action meets this question's list. Once a
    // card is selected, the list is not opened again.
    if (!_selected && !isListed)
        OnCardPickerOpen();
    if (button == ButtonPress::Cancel)
        _userCancel = _pile.AllowsCancel;
    else if (auto action = Lists::Find(ListActions, button, &ListAction::first))
        (Hud().*action->second)();
}

// ---- The three piles ----

PileChoice::Pile PileChoice::DiscardPile(const CustomQuestion& question, PlayerControllerType owner,
                                         const char* promptKey) {
    // The list shows the whole discard pile, but only cards that are valid targets of the command
    // can be picked. Refusing is allowed only if the command includes DeclineToPlay.
    return {.Owner = owner,
            .NeedActionFx = MatchUiFxType::DiscardNeedAction,
            .DefaultPromptLocKey = promptKey,
            .Cards = question.Board->Piles.Graveyard(owner),
            .UsableCardIds = question.Board->Piles.GatherValidTargetCemeteryCards(*question.Command, owner),
            .AllowsCancel = Has(*question.Command, CardCommand::DeclineToPlay)};
}

DESCRIBE(CustomTargetCemeteryController) {}

PileChoice::Pile CustomTargetCemeteryController::FindPile(const CustomQuestion& question) const {
    return DiscardPile(question, question.Side, "selection.prompts.pickFromDiscard");
}

DESCRIBE(CustomTargetOpponentCemeteryController) {}

PileChoice::Pile CustomTargetOpponentCemeteryController::FindPile(const CustomQuestion& question) const {
    using enum PlayerControllerType;
    // The pile is the one across from the chooser: if Opponent chooses, it is the Player's.
    return DiscardPile(question, question.Side == Player ? Opponent : Player,
                       "selection.prompts.pickFromDiscardOpponent");
}

DESCRIBE(CustomTargetDeckController) {}

PileChoice::Pile CustomTargetDeckController::FindPile(const CustomQuestion& question) const {
    // The cards come from the command rather than from the board, in the order the host sent them,
    // and each one can be picked. AllowsCancel keeps its default.
    Pile deck{question.Side, MatchUiFxType::DeckNeedAction, "selection.prompts.pickFromDeck"};
    for (const CcgRpc::HistoryCard& card : question.Command->display_cards()) {
        deck.Cards.push_back(SequenceUtils::CreateClientCard(card));
        deck.UsableCardIds.push_back(card.card_net_uid());
    }
    return deck;
}
