#pragma once

#include <vector>

#include "config/match/MatchIds.h"
#include "engine/Component.h"

class BoardState;
class Card3D;
class MulliganCardController;
class MulliganWin;

// The choice of which cards of the opening hand go back. The HUD adds one to its own object.
class MulliganController : public Component {
    DESCRIBED(MulliganController, Component)

public:
    void Initialize(Ref<MulliganWin> window, Ref<MulliganCardController> stage);

    // `time` is when the mulligan ends, in seconds on the game's clock. Nothing is shown when no time is allowed.
    void SetMulliganTimeLength(float time, float initialTimeAllowed);
    // With the present time of the same clock.
    void Update(float accTime);

    // ---- The player's part ----

    void ToggleMulliganCard(Ref<Card3D> card);
    void MulliganFocusCard(Ref<Card3D> card);
    void MulliganFocusNone();
    // In each frame, with the area of the boxes beside a card or of the enlarged card, which may lie over the header.
    void MakeRoomFor(std::optional<Rect> hangers);
    void OnMulliganConfirmed();
    // Keeping the hand is a commit, too: of no cards.
    void OnMulliganRejected() { SendMarkedCards(); }
    bool IsMinimized() const;

    // ---- The host's part ----

    void OnMulliganStart(BoardState& board, const std::vector<Ref<Card3D>>& cards, bool isPlayerFirst);
    // The host offers the choice again, as after a reconnection. A player who had committed chooses anew.
    void OnCommandListUpdated();
    Routine OnMulliganResponseReceived(std::vector<CardNetUid> discardCardUids);
    void RedrawCard(Ref<Card3D> card, int32_t index);
    // The new hand goes to its place.
    void MinimizeCards() { MoveStage(true); }
    void OnMulliganPhaseComplete();
    void ClearMulliganCards();

    bool AreMulliganAnimationsRunning() const;
    bool IsPhaseEnded() const { return _isEnded; }
    // The cards lie on the darkened board, not with the hand.
    bool IsOnStage() const { return _isOnStage; }

private:
    void HandleOnMinimize(bool minimize);
    void SendMarkedCards();
    void MoveStage(bool isAside);
    Routine LeaveStage();
    void RefreshButtons();

    Ref<MulliganWin> _window;
    Ref<MulliganCardController> _stage;
    Ref<BoardState> _board;

    // In the order in which they were marked.
    std::vector<CardNetUid> MulliganCardInstanceIds;
    bool _isStarted = false;
    bool _commandSent = false;
    bool _isEnded = false;
    bool _isOnStage = false;
    RoutineHandle _leaving;

    float _playerMulliganTimeLength = 0;
    float _playerMulliganTimeAllowed = 0;
    int32_t _lastTimeRemaining = -1;
};
