#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "cards/hangers/CardHangersController.h"
#include "config/looks/CardFxDefinition.h"
#include "config/match/CardLaneType.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "match/board/PerPlayer.h"
#include "match/board/players/MatchPlayerData.h"
#include "match/hud/EndTurnControl.h"
#include "match/hud/picker/CardListPicker.h"
#include "match/hud/players/TurnClock.h"
#include "match/hud/prompts/CancelActionWin.h"
#include "match/hud/spectators/SpectatorInfo.h"
#include "match/hud/speech/EmotesController.h"
#include "match/hud/speech/MatchDialogueController.h"
#include "ui/options/OptionsController.h"

class BoardOverlay;
class BoardState;
class Card3D;
class DiscardController;
class LaneTooltipTrigger;
class LocalizeScrivenTelvo;
class MatchIntroWin;
class MulliganController;
class PlayerInfoPanel;
class SpectatorUi;
class TooltipTrigger;
class TooltipTrigger3D;
class UserEmotesWin;
struct LaneDisplayData;

ENUM(CardListPickerType, int32_t, None, MyGraveyard, OtherGraveyard, CustomUI);

// All that lies flat over the board, and the one door to it for the rest of a match. The scene has one for desktops and
// one for phones; only the chosen one is initialized.
class MatchUI : public Component {
    DESCRIBED(MatchUI, Component)

public:
    using Cards = std::vector<Ptr<ClientCard>>;

    // --- What the player does ---
    Event<> OnEndTurnPressed;
    // Conceding is an emote, too.
    Event<UserEmoteType> OnUserEmote;
    Event<> OnPlayerGraveyardPressed;
    Event<> OnOpponentGraveyardPressed;
    Event<> OnPlayerDeckIconPressed;
    Event<> OnOpponentDeckIconPressed;
    Event<PlayerControllerType> OnDeckTooltipShow;
    Event<CardListPicker&> OnCardPickerClose;
    Event<CardListPicker&> OnCardPickerCancel;
    Event<CardListPicker&, const std::vector<CardListPicker::CardItemData>&> OnCardPickerSelect;

    // --- Setting up: MatchUI.cpp ---
    void Initialize(BoardState& boardState);
    // The mulligan's window and controller are there, or never will be.
    bool InitLoadComplete() const { return _loadComplete; }
    void SetMatchPlayerData(const Ptr<MatchPlayerData>& myData, const Ptr<MatchPlayerData>& urData);
    Ref<PlayerInfoPanel> FindPlayerInfoPanel(PlayerControllerType ownerType) const;

    // --- Turns, with times in seconds: MatchUITurns.cpp ---
    // Clocks run from the first call on.
    void SetIsPlayerTurn(bool isPlayerTurn);
    // `time` is what remains of `initialTimeAllowed`.
    void SetTurnTimeLength(PlayerControllerType side, float time, float initialTimeAllowed);
    void SetMulliganTimeLength(float time, float initialTimeAllowed);
    void ResetTurnTimer(PlayerControllerType side);
    void ResetAllTurnTimers();
    // -1 for the side whose turn it is not.
    float GetTurnTimingRemaining(PlayerControllerType side) const;
    // The host still takes an answer that is on its way.
    bool IsPlayersTimeUp() const { return _localTurnTimerTicking && _turnClock.IsUp(); }
    void UpdateTurnCount(PlayerControllerType ownerType, int32_t count);
    // The button stays dark until the player may press it.
    void SetEndTurnButtonState(EndTurnButtonState newState);

    void ShowPlayerTurnWidget();
    void ShowPlayerTurnWidgetFirstTurn(bool isPlayerFirst);
    void ShowPlayerTurnWidgetProphecy();
    // Shows the text that was set last.
    void ShowPlayerTurnWidgetWithAudio();
    void HidePlayerTurnWidget();

    // --- Decks and discard piles: MatchUIPiles.cpp ---
    void UpdateDeckCount(PlayerControllerType ownerType, int32_t deckCount, int32_t handCount);
    int32_t DeckCount(PlayerControllerType ownerType) const { return _lastDeckCount[ownerType]; }
    void UpdateHandCount(PlayerControllerType ownerType, int32_t handCount);
    // The pile has changed: lights it, and fills its list anew if that is open.
    void TriggerPlayerGraveyardUIAndList(const Cards& currentCardList);
    void TriggerOpponentGraveyardUIAndList(const Cards& currentCardList);
    void UpdateGraveyards(const Cards& playerGraveyard, const Cards& opponentGraveyard);
    void PlayFx(MatchUiFxType type, PlayerControllerType ownerType, const std::string& fxAudioName);
    void StopFx(MatchUiFxType type, PlayerControllerType ownerType);
    void SetPlayerDeckIconInteract(bool canInteract);
    void SetOpponentDeckIconInteract(bool canInteract);

    // Without options the list is only looked at.
    void SetCardListPickerData(Cards clientCards, CardListPickerType pickerType, CardListPicker::Options options = {});
    void SetCardListPickerActive(bool active);
    bool GetCardListPickerActive() const;
    CardListPickerType GetCardListPickerType() const { return _currentPickerType; }
    void HideAndCleanupCardListPicker();
    void ListPicker_Confirm() { _cardListPicker->ConfirmSelection(); }
    void ListPicker_SelectFocus() { _cardListPicker->Focus_Select(); }
    void ListPicker_EnsureFocusIsValid() { _cardListPicker->Focus_EnsureValidity(); }
    void ListPicker_MoveFocusUp() { _cardListPicker->Focus_MoveUp(); }
    void ListPicker_MoveFocusDown() { _cardListPicker->Focus_MoveDown(); }
    void ListPicker_ShowPreview() { _cardListPicker->Focus_ShowPreview(); }
    void ListPicker_HidePreview() { _cardListPicker->Focus_HidePreview(); }

    // --- Lanes, speech, watchers and help: MatchUI.cpp ---
    // For the lanes that the board has now.
    void SetCardLaneTooltips();
    void DisableLaneTooltips();
    void EnableLaneTooltips();
    void ToggleUserEmotesWin();
    void ToggleOpponentEmotesWin();
    Ref<SceneObject> OpenQuestion(const Asset<ObjectTemplate>& window);
    // While the player chooses among cards that lie over it.
    bool IsBoardDarkened() const;
    void OnBoardPress();
    void SetSpectators(std::vector<SpectatorInfo> spectators);
    bool HasSpectators() const;
    // `componentCardIndex` names the half of a double card; -1 for none.
    void ShowCardHangers(Card3D& card3d, BoardState& boardState, int32_t componentCardIndex);
    void ShowCardHangers(Card3D& card3d, Rectangle& rectTransform, BoardState& boardState);
    void HideCardHangers() { _cardHangersController.Hide(); }
    void ShowCancelActionWin(::CancelActionWin::CancelLayout layoutStyle, bool showCancel,
                             std::function<void()> onCancel);
    void HideCancelActionWin();
    // Tells that somebody has lost the connection. Only a watcher sees it of the local player.
    void SetReconnectVisibility(PlayerControllerType ownerType, bool isVisible);

    // --- What others work with ---
    Ref<::MatchIntroWin> MatchIntroWin;
    Ref<::UserEmotesWin> UserEmotesWin;
    Ref<::SpectatorUi> SpectatorUi;
    Ref<::CancelActionWin> CancelActionWin;
    Ref<Button> EndTurnButton;
    Ref<Button> ButtonMenuOpen;
    // The avatars' zones show the mana here.
    PerPlayer<Ref<Label>> APTexts;
    PerPlayer<Ref<Slider>> APCounters;
    PerPlayer<Ref<SceneObject>> APGainFx;
    PerPlayer<Ref<Button>> GraveyardButtons;

    // From Initialize on; that of the mulligan once it is loaded.
    Ref<::MulliganController> MulliganController;
    Ref<::DiscardController> DiscardController;
    std::unique_ptr<::EmotesController> EmotesController;
    std::unique_ptr<MatchDialogueController> DialogueController;

private:
    void ListenToMenus();
    void ListenToTurns();
    void ListenToPiles();
    void ListenToSpeech();
    Routine InitLoadProcess();
    void LateFrame() override;
    void OpenOptions();
    void SetLaneTooltips(size_t lane, const Ptr<LaneDisplayData>& display, CardLaneType extraType);
    // Fades what raised cards and their explanations cover.
    void YieldTo(const std::vector<Rect>& covers);
    void LayQuestionsOverCards();
    void FollowLaneSigns();
    std::vector<Ref<LaneTooltipTrigger>> AllLaneTooltips() const;

    void EachFrame() override;
    void SetConnectionIssueActive(bool isCutOff);
    void Announce(const char* key);

    void ShowGraveyard(PlayerControllerType side);
    void RefillOpenGraveyard(CardListPickerType type, const Cards& cards);

    Asset<ObjectTemplate> MulliganWinPrefab;
    Asset<ObjectTemplate> DiscardWinPrefab;
    // These stand beside the HUD, which is still hidden while they are first needed.
    Ref<EmotesWin> _emotesWin;
    Ref<EmotesWin> _dialogueWin;
    Ref<CardHangers> _cardHangers;
    Ref<SceneObject> _playerTurnWidget;
    Ref<LocalizeScrivenTelvo> _playerTurnWidgetText;
    Ref<SceneObject> ConnectionIssueIcon;
    Ref<BoardOverlay> _overlay;
    Ref<EndTurnControl> _endTurn;
    Ref<Button> _friendsBtn;
    Ref<CardListPicker> _cardListPicker;
    Ref<PlayerInfoPanel> _myInfoPanel;
    Ref<PlayerInfoPanel> _urInfoPanel;
    PerPlayer<Ref<SceneObject>> GraveyardFx;
    PerPlayer<Ref<Director>> GraveyardBanishVisuals;
    PerPlayer<Ref<Director>> DeckBanishVisuals;
    PerPlayer<Ref<TooltipTrigger>> _deckCountTooltips2d;
    PerPlayer<Ref<Label>> _deckCountTexts;
    // These fade where a raised card would meet them, and while the board is darkened.
    std::vector<Ref<CanvasGroup>> _yieldsToPreview;
    // These fade for a raised card, too, but stay while the board is darkened.
    std::vector<Ref<CanvasGroup>> _yieldsOnlyToPreview;
    Ref<SceneObject> _detailsOfLog;
    // One for each lane.
    std::vector<Ref<LaneTooltipTrigger>> _laneIconTooltips;
    std::vector<Ref<LaneTooltipTrigger>> _laneExtraIconTooltips;

    Ref<BoardState> _boardState;
    // On the board's decks.
    PerPlayer<Ref<TooltipTrigger3D>> _deckCountTooltips3d;
    TurnClock _mulliganClock;
    // Of the side that has to decide.
    TurnClock _turnClock;
    bool _localTurnTimerTicking = false;
    bool _gameStarted = false;
    bool _isPlayerTurn = false;
    bool _loadComplete = false;
    PerPlayer<int32_t> _lastDeckCount{};
    CardListPickerType _currentPickerType = CardListPickerType::None;
    CardHangersController _cardHangersController;
    OptionsController _optionsController;
};
