/*
 * Shows how a run stands between matches and passes clicks on play and cancel to its owner as
 * events. Show and ShowForArenaEnd both begin with Open, which resets buttons, search status and
 * deck drawer; Show then switches on what the arena type needs. The drawer follows its toggle:
 * HandleDeckToggled fills it from the deck that Show has kept, slides it, and blocks input until
 * the slide ends. Both the slide and the instant reset report through SetDeckOpen, which raises
 * OnDeckToggled.
 */
#include "modes/arena/windows/ArenaOpponentsWin.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/decks/DeckCardsOverview.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selection.h"
#include "engine/ui/Toggle.h"
#include "modes/arena/ArenaDeck.h"
#include "modes/arena/ArenaUtils.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/Inventory.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/ranks/RankedPlayWidget.h"
#include "ui/windows/Notices.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WindowUtils.h"

DESCRIBE(ArenaOpponentsWin, _quorrinWindow, _titleText, _winsText, _lossIcons, _playButton, _cancelButton, _chooseHint,
         _seekingStatusPanel, _seekingStatusEstimatedValue, _seekingStatusElapsedValue, _vsArenaRankedWidget,
         _deckContainer, _toggleDeckToggle, _deckCardsOverview, _exportDeckButton, _deckCardsInputBlocker,
         _deckCardAnimateSeconds);

void ArenaOpponentsWin::Created() {
    _toggleDeckToggle->OnValueChanged.Add(this, &ArenaOpponentsWin::HandleDeckToggled);
    _playButton->OnClick.Add(this, [this] { OnPlayButtonPressed(); });
    _cancelButton->OnClick.Add(this, [this] { OnCancelButtonPressed(); });
    _exportDeckButton->OnClick.Add(this, &ArenaOpponentsWin::HandleExportPressed);
}

void ArenaOpponentsWin::Show(ArenaType arenaType, bool isMatchSeeking, Ptr<InventoryDeck> deck,
                             ArenaScore::WinsAndLosses total) {
    // Has to come first, since it hides both buttons, the hint and the status panel, which the
    // lines below switch on again as needed.
    Open(arenaType, total);
    const bool isVersus = arenaType == ArenaType::Versus;
    // In the solo arena a gamepad chooses among the coins, not the buttons.
    UiSelectableUtils::DisableNavigation(*_playButton, isVersus);
    UiSelectableUtils::DisableNavigation(*_cancelButton, isVersus);
    _chooseHint->SetActive(!isVersus);
    // The rank is only asked for in the versus arena, and its result decides whether the widget
    // appears.
    _vsArenaRankedWidget->Object().SetActive(isVersus && _vsArenaRankedWidget->ShowOwnRank(RankLadders::ArenaLadder));
    // In the solo arena both buttons stay hidden here, until TogglePlayButton or
    // ToggleCancelButton shows one.
    if (isVersus) {
        SceneObject& button = (isMatchSeeking ? _cancelButton : _playButton)->Object();
        button.SetActive(true);
        _seekingStatusPanel->SetActive(isMatchSeeking);
        _quorrinWindow->SelectAsDefault(&button);
    }
    _toggleDeckToggle->Object().SetActive(true);
    // Only kept for now; the cards are laid out when the drawer opens.
    _arenaDeck = std::move(deck);
}

void ArenaOpponentsWin::ShowForArenaEnd(ArenaType arenaType, ArenaScore::WinsAndLosses total) {
    Open(arenaType, total);
    // This also turns off OnPageRight, which ignores the input while the toggle is inactive.
    _toggleDeckToggle->Object().SetActive(false);
}

void ArenaOpponentsWin::Open(ArenaType arenaType, ArenaScore::WinsAndLosses total) {
    AnimationUtils::PlayStandardInAnimation(Object());
    // An unsupported type is only logged, and the window opens all the same.
    if (arenaType != ArenaType::Solo && arenaType != ArenaType::Versus)
        Log::Error(Format("Unsupported arena type:{0}", arenaType));
    _titleText->SetKey(ArenaUtils::GetTitleKey(arenaType));
    _winsText->SetText(std::to_string(total.Wins));
    // Counts down in the local copy of the score. With 2 losses and three icons the tests see 2, 1
    // and 0, so two icons are on and the third is off.
    for (const Ref<Toggle>& icon : _lossIcons)
        icon->SetOn(total.Losses-- > 0);
    TogglePlayButton(false);
    ToggleCancelButton(false);
    _seekingStatusPanel->SetActive(false);
    CloseDeckAtOnce();
}

void ArenaOpponentsWin::Hide(std::function<void()> onHideComplete) {
    AnimationUtils::PlayStandardOutAnimation(Object(), {.CompleteCallback = std::move(onHideComplete)});
}

void ArenaOpponentsWin::CelebrateWin() {
    Tween::Scale(_winsText->Transform(), {1, 1, 1}, {.From = Vector3(1.3f, 1.3f, 1), .Seconds = 0.2f, .Delay = 0.5f});
}

// The hint goes in either case, also when the button is hidden. Show therefore sets the hint after
// Open, which calls this.
void ArenaOpponentsWin::TogglePlayButton(bool isVisible) {
    _playButton->Object().SetActive(isVisible);
    _chooseHint->SetActive(false);
}

void ArenaOpponentsWin::ToggleCancelButton(bool isVisible) {
    _cancelButton->Object().SetActive(isVisible);
}

void ArenaOpponentsWin::SetSeekingStatusValues(float estimatedSeconds, float elapsedSeconds) {
    // Switches the parent, so that everything beside the number disappears with it when the
    // estimate is below one second.
    _seekingStatusEstimatedValue->Object().Parent()->SetActive(estimatedSeconds >= 1);
    _seekingStatusEstimatedValue->SetText(WindowUtils::MinutesAndSeconds(estimatedSeconds));
    _seekingStatusElapsedValue->SetText(WindowUtils::MinutesAndSeconds(elapsedSeconds));
}

// --- The deck ---

void ArenaOpponentsWin::OnPageRight(UiEvent&) {
    if (_toggleDeckToggle->Object().IsActive() && !_deckCardsInputBlocker->IsActiveSelf())
        _toggleDeckToggle->SetOn(!_toggleDeckToggle->IsOn());
}

void ArenaOpponentsWin::CloseDeckAtOnce() {
    // The slide must stop before the drawer is placed, or it would go on moving it. The blocker is
    // then cleared here, without waiting for the end of the slide.
    _deckContainerTween.Stop();
    _deckContainer->SetAnchoredPosition({_deckContainer->SizeDelta().x, _deckContainer->AnchoredPosition().y});
    _deckCardsInputBlocker->SetActive(false);
    // Silent, so that HandleDeckToggled does not start a new slide. Listeners still hear of the
    // closing through SetDeckOpen, even if the deck was closed already.
    _toggleDeckToggle->SetOnSilently(false);
    _deckCardsOverview->Object().SetActive(false);
    SetDeckOpen(false);
}

void ArenaOpponentsWin::SetDeckOpen(bool isOpen) {
    OnDeckToggled(isOpen);
    _deckCardsOverview->SetGamepadForceSelection(isOpen);
    _exportDeckButton->Object().SetActive(isOpen);
    _toggleDeckToggle->GetComponent<TooltipTrigger>()->SetLocKeys(
        {isOpen ? "adventure.tooltip.closeDeck" : "adventure.tooltip.viewDeck"});
}

void ArenaOpponentsWin::HandleDeckToggled(bool isOn) {
    // The toggle has already flipped when this runs, so a change during a slide is taken back,
    // silently to keep this handler from running again.
    if (_deckContainerTween.IsRunning())
        return _toggleDeckToggle->SetOnSilently(!isOn);
    _deckCardsInputBlocker->SetActive(true);
    AudioPlaybackManager::PlayGenericEvent(isOn ? "ui_reward_deckopen" : "Db_selectbuilderswitch");
    _deckContainerTween = Tween::AnchoredPosition(
        *_deckContainer, {isOn ? 0 : _deckContainer->SizeDelta().x, _deckContainer->AnchoredPosition().y},
        {.Seconds = _deckCardAnimateSeconds, .Curve = Curve::EaseOut, .OnEnd = [this, isOn] {
             // Matters for closing: the cards stay visible until the drawer has left the screen.
             // For opening they are activated below, before the slide ends.
             _deckCardsOverview->Object().SetActive(isOn);
             _deckCardsInputBlocker->SetActive(false);
         }});
    if (isOn) {
        // Must be read before SetDeckOpen forces the gamepad selection into the deck; closing
        // returns the selection to this object.
        _selectedObjectBeforeShowingDeck = Selection::Current();
        _deckCardsOverview->Object().SetActive(true);
        _deckCardsOverview->SetData(_arenaDeck, ArenaDeck::InitialDeckSize_, {.IgnoreGhosting = true});
        _deckCardsOverview->ActiveDeckTile()->SetPressable(false);
    }
    SetDeckOpen(isOn);
    if (!isOn)
        _quorrinWindow->SetSelectedGameObject(_selectedObjectBeforeShowingDeck);
}

void ArenaOpponentsWin::HandleExportPressed() {
    Ref<Inventory> inventory = Services().Inventory;
    // A missing inventory, a missing deck and a failed export all end in the same error notice.
    // The order of the tests keeps the null pointers from being used.
    const bool isExported = inventory && _arenaDeck && inventory->ExportDeckToClipboard(*_arenaDeck);
    Notices::Insist(
        isExported ? "deck.import.hover.export" : "deck.import.title.error.export.failed",
        Localized(isExported ? "deck.export.confirmation.text" : "deck.import.text.error.failed.to.read.clipboard"));
}
