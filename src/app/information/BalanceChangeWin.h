#pragma once

#include <functional>
#include <vector>

#include "services/core/ServerMessages.h"
#include "ui/input/QuorrinEvents.h"
#include "ui/windows/EscapableWindow.h"

class BalanceChangeWinCardHighlights;
class DeckCard;
class QuorrinWindow;

// Shows the cards that have been changed, and what is new about them.
class BalanceChangeWin : public EscapableWindow, public IPageLeftHandler, public IPageRightHandler {
    DESCRIBED(BalanceChangeWin, EscapableWindow)

public:
    static constexpr const char* WIN_NAME = "BalanceChangeWin";
    static constexpr int CARDS_PER_PAGE = 3;

    // Raised when the player has seen the cards, and the window is gone.
    Event<> OnFinished;

    static void CreateWindow(std::function<void(SceneObject& window)> onCreated);
    void SetData(ServerMessages::BalanceChange balanceData);

    void OnPageLeft(UiEvent& eventData) override;
    void OnPageRight(UiEvent& eventData) override;

private:
    void Created() override;
    void LateFrame() override;

    void AddCard(const ServerMessages::BalanceChangeEntry& change);
    void UpdatePage();
    void SetupNavigation();
    void TurnPage(int step);
    void HandleCardPressed();
    void Continue();

    Ref<QuorrinWindow> _quorrinWindow;
    Ref<SceneObject> _cardParent;
    Ref<DeckCard> _card;
    Ref<Button> _continueBtn;
    Ref<Button> _pageLeftBtn;
    Ref<Button> _pageRightBtn;
    Ref<BalanceChangeWinCardHighlights> _balanceChangeHighlights;
    Ref<SceneObject> _particleFxFlash;

    ServerMessages::BalanceChange _balanceData;
    int _page = 0;
    int _numPages = 0;
    // Both have one entry for each changed card.
    std::vector<Ref<DeckCard>> _deckCardList;
    std::vector<Ref<BalanceChangeWinCardHighlights>> _cardHighlightsList;
};
