#pragma once

#include <functional>
#include <vector>

#include "engine/Event.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "services/features/collection/InventoryDeck.h"
#include "services/features/matches/ArenaScore.h"
#include "ui/input/QuorrinEvents.h"

class DeckCardsOverview;
class LocalizeScrivenTelvo;
class QuorrinWindow;
class RankedPlayWidget;

// What lies around the table between matches: wins and losses, the deck in its drawer, and the way into a match.
class ArenaOpponentsWin : public Component, public IPageRightHandler {
    DESCRIBED(ArenaOpponentsWin, Component)

public:
    Event<> OnPlayButtonPressed;
    Event<> OnCancelButtonPressed;
    // True when the deck opens, false when it closes.
    Event<bool> OnDeckToggled;

    void Show(ArenaType arenaType, bool isMatchSeeking, Ptr<InventoryDeck> deck, ArenaScore::WinsAndLosses total);
    // Shows only the title and the count of wins and losses.
    void ShowForArenaEnd(ArenaType arenaType, ArenaScore::WinsAndLosses total);
    void Hide(std::function<void()> onHideComplete = {});

    void CelebrateWin();
    void TogglePlayButton(bool isVisible);
    void ToggleCancelButton(bool isVisible);
    // Without an estimate, which is 0 then, only the time that has passed is told.
    void SetSeekingStatusValues(float estimatedSeconds, float elapsedSeconds);
    QuorrinWindow& QuorrinWin() const { return *_quorrinWindow; }

    void OnPageRight(UiEvent& event) override;

private:
    void Created() override;
    void Open(ArenaType arenaType, ArenaScore::WinsAndLosses total);
    void CloseDeckAtOnce();
    void HandleDeckToggled(bool isOn);
    void SetDeckOpen(bool isOpen);
    void HandleExportPressed();

    Ref<QuorrinWindow> _quorrinWindow;
    Ref<LocalizeScrivenTelvo> _titleText;
    Ref<Label> _winsText;
    std::vector<Ref<Toggle>> _lossIcons;
    Ref<Button> _playButton;
    Ref<Button> _cancelButton;
    // Stands in the place of the play button until a coin is chosen.
    Ref<SceneObject> _chooseHint;
    Ref<SceneObject> _seekingStatusPanel;
    Ref<Label> _seekingStatusEstimatedValue;
    Ref<Label> _seekingStatusElapsedValue;
    Ref<RankedPlayWidget> _vsArenaRankedWidget;

    // The closed deck lies beside the screen, by its own width to the right.
    Ref<Rectangle> _deckContainer;
    Ref<Toggle> _toggleDeckToggle;
    Ref<DeckCardsOverview> _deckCardsOverview;
    Ref<Button> _exportDeckButton;
    Ref<SceneObject> _deckCardsInputBlocker;
    float _deckCardAnimateSeconds = 0.25f;

    Ptr<InventoryDeck> _arenaDeck;
    Tween _deckContainerTween;
    Ref<SceneObject> _selectedObjectBeforeShowingDeck;
};
