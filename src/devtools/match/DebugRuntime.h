#pragma once

#include <map>
#include <optional>
#include <string>

#include "devtools/match/DebugFields.h"
#include "engine/Component.h"
#include "engine/gui/GuiSkin.h"
#include "match/protocol/PlayerService.pb.h"
#include "ui/neighbours/DeveloperTools.h"

class BoardState;
class ClientCard;
struct Card;

// Gives testers the window of the match.
class DebugManager : public Component {
    DESCRIBED(DebugManager, Component)

private:
    void Created() override;
};

// Lets a tester change the running match, and how fast it is shown.
class DebugRuntime : public Component {
    DESCRIBED(DebugRuntime, Component)

public:
    void UpdateBoardStateRef(BoardState& board);
    void UpdatePlayerStates(const CcgRpc::FullGameState& state) { _lastPlayerStatesUpdate = state; }
    void SetTurnTimeLength(bool isPlayer, float time, float initialTimeAllowed);
    // Kills the card, or shows its attributes.
    void DebugCardClick(CardNetUid card);

private:
    struct DisplayState {
        bool turnPaused = false;
        bool mainWindow = false;
        bool basicSection = false;
        bool speedSection = false;
        bool cardAttributeSection = false;
        bool playerAttributeSection = false;
        bool showZoneSpecific = false;
        size_t speedIncrement = 0;
    };
    struct TurnTimer {
        bool localPlayer = false;
        float timeLeft = 0;
        float originalTime = 0;
    };
    struct LaneTypeSelect {
        DropdownButton type;
        DropdownButton extraType;
    };

    void FirstFrame() override;
    void Destroyed() override;
    void GuiPass() override;
    void DrawPanel();
    void DrawBasicCheats();
    void DrawTurnTimer() const;
    void DrawSpeedCheats();
    void DrawTools() const;

    // --- DebugRuntimeSections.cpp ---

    void DrawPlayerAttributesSection();
    void DrawCardChooser();
    void DrawPlayerSwitch();
    void DrawPlayer(const CcgRpc::FullPlayerState& state);
    void DrawLanes(const CcgRpc::FullPlayerState& state);
    void DrawCardAttributeSection();
    static void DrawCard(const ClientCard& card, const Card& definition);

    // Loaded only where there is a match to change. Without it, nothing is drawn.
    Asset<GuiSkin> _debugSkin;
    int32_t _command = 0;
    DisplayState _displayState;
    Vector2 _mainScrollPosition;
    // Changes nothing but the text of its own button.
    bool _drawCardInstanceIDs = false;
    bool _killCards = false;

    Ref<BoardState> _boardState;
    std::optional<CcgRpc::FullGameState> _lastPlayerStatesUpdate;
    TurnTimer _turnTimer;
    Ptr<ClientCard> _selectedCard;

    int32_t _cardReference = 0;
    PlayerUniqueId _playerReference;
    std::string _cardNameFilter;
    bool _showCardSelector = false;
    bool _givePremium = false;
    // By lane, for whichever player is shown.
    std::map<int, LaneTypeSelect> _zoneLanes;
};

// Hands what board, HUD, sequences and input tell on to the window, if there is one.
class DebugRuntimeInterface : public DeveloperTools {
public:
    static void SetDebugRuntime(const Ref<DebugRuntime>& window);

private:
    void SetBoardState(BoardState& board) override;
    void SetTurnTimeLength(bool isPlayer, float time, float initialTimeAllowed) override;
    void NotifyUpdatePlayerStates(const CcgRpc::FullGameState& state) override;
    void DebugCardClick(CardNetUid card) override;
};
