/*
 * Joins three sources of input for the local player: the host's offers and events, the HUD's
 * buttons, and the pointer or gamepad, one of which is updated each frame. Everything works on a
 * single BoardInput built in Created, so the handlers may only run after that. A list from the
 * host goes into the board's CommandOffer, and a change there refreshes the highlights. When a
 * shown offer is replaced or withdrawn, DropList first ends a gesture that was answering it.
 */
#include "match/input/BoardInputController.h"

#include "base/Log.h"
#include "cards/MatchCardPool.h"
#include "config/GameManager.h"
#include "config/match/Scenario.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "match/board/BoardState.h"
#include "match/board/mat/PlaymatSelector.h"
#include "match/board/players/Board3DUI.h"
#include "match/hud/MatchUI.h"
#include "match/hud/log/GameHistoryLog.h"
#include "match/hud/mulligan/MulliganController.h"
#include "match/hud/prompts/DiscardController.h"
#include "match/hud/speech/UserEmoteData.h"
#include "match/input/BoardMessageTranslator.h"
#include "match/input/choices/CustomCommandController.h"
#include "match/input/gamepad/GamepadUi.h"
#include "match/input/gamepad/Updater.h"
#include "match/input/pointer/PointerInput.h"
#include "ui/PlatformUtils.h"

using enum InputCommandType;

DESCRIBE(BoardInputController, NetworkClient, CastDepth, DragCardVPlaneHeight, DrawDebugInfo);

// Both are defined here because the header only forward-declares the types that the unique_ptr
// members own, and destroying them needs the complete types.
BoardInputController::BoardInputController() = default;
BoardInputController::~BoardInputController() = default;

// ---- Setting up ----

void BoardInputController::Created() {
    BoardConductor& conductor = *GetComponent<BoardConductor>();
    BoardState& board = *conductor.BoardState;
    // The same height goes into the pointer's CastRange below, so the conductor and the pointer
    // work from one value.
    conductor.SetDragCardHeight(DragCardVPlaneHeight);

    CustomCommandController& choices = *GetComponent<CustomCommandController>();
    choices.Initialize(board);
    // Has to exist before the pointer, the gamepad and ListenToHud, which all take it or read from
    // it. It is also declared before both devices in the class, so it is destroyed after them.
    _input = std::make_unique<BoardInput>(conductor, choices, *NetworkClient->GetComponent<BoardMessageTranslator>());
    _pointer = std::make_unique<PointerInput>(*_input, CastRange{CastDepth, DragCardVPlaneHeight});
    // There are no gamepad marks to pass yet, as FirstFrame loads them. ChangeInputType builds the
    // updater again and hands them over then.
    _gamepad = std::make_unique<GamepadBoardInput::Updater>(*_input, nullptr);
    ListenToHud();
    board.Board3DUI->OnRingPressed.Add(this, [this] { OnButtonActionClicked(Action_UseRing); });
    board.Board3DUI->OnEndTurnPressed.Add(this, [this] { OnButtonActionClicked(Action_EndTurn); });
    board.CommandOffer.OnChanged.Add(this, &BoardInputController::HandleOnOfferChanged);
    board.Highlights.OnDiscardHighlights.Add(this, [this] { _input->Hud().DiscardController->UpdateHighlights(); });
    NetworkClient->OnScenarioId.Add(this, &BoardInputController::ReceiveScenarioId);
    NetworkClient->OnFlushCardPool.Add(this, [&board] { board.MatchCardPool->Flush(); });
}

// Without the template `_gamepadUi` stays none, and ChangeInputType checks for that before it sets
// a zone.
void BoardInputController::FirstFrame() {
    if (auto marks = AssetCache::Load<ObjectTemplate>("DebugUI/GamepadUi"))
        _gamepadUi = SceneObject::Copy(marks, &Object())->GetComponent<GamepadUi>();
}

// Turns the conductor's HUD events into the same commands that the ring and end turn buttons of
// the board use. Where an event carries a side, the side picks the command. It reads the conductor
// through `_input`, so Created calls it only once that is built.
void BoardInputController::ListenToHud() {
    BoardConductor& conductor = _input->Conductor();
    conductor.OnUserEmote.Add(this, &BoardInputController::HandleOnUserEmote);
    conductor.OnEndTurnPressed.Add(this, [this] { OnButtonActionClicked(Action_EndTurn); });
    conductor.OnDisplayGraveyardContents.Add(this, [this](PlayerControllerType side) {
        OnButtonActionClicked(side == PlayerControllerType::Player ? Action_DisplayPlayerGraveyard
                                                                   : Action_DisplayOpponentGraveyard);
    });
    conductor.OnDeckIconPressed.Add(this, [this](PlayerControllerType side) {
        OnButtonActionClicked(side == PlayerControllerType::Player ? Action_PlayerDeck : Action_OpponentDeck);
    });
    // Closing the list does two things: the hide command waits for the pointer to carry it out,
    // while the choices hear of the closing at once.
    conductor.OnCloseCardPickerList.Add(this, [this] {
        OnButtonActionClicked(Action_HideGenericCardList);
        _input->Choices().HandleCardPickerClose();
    });
}

// For an unknown scenario the AI delay keeps its earlier value, but the playmat selector is still
// called, with null for the scenario.
void BoardInputController::ReceiveScenarioId(int32_t scenarioId) {
    _input->Board().SetScenarioId(scenarioId);
    const Ptr<Scenario> scenario = GameManager::Instance().FindScenario(scenarioId);
    if (scenario)
        _input->Conductor().SetAiDelayTime(scenario->GameProperties->AiDelayBetweenActions);
    GetComponent<PlaymatSelector>()->SetPlaymatFromScenario(scenario.Get(), &_input->Board());
}

// ---- Each frame ----

void BoardInputController::EachFrame() {
    // InputUpdate goes through the HUD without checking for it, so no input is read until the HUD
    // is there.
    if (!_input->Board().MatchUI)
        return;
    InputUpdate();
    // Comes after the input, so that the highlights show what this frame's input has changed.
    _input->Board().Highlights.UpdateHighlightedCards();
}

void BoardInputController::InputUpdate() {
    const SettingsManager::InputType type = SettingsManager::Instance()->CurrentInputType();
    // Worked out before ChangeInputType overwrites `_inputType`, because the gamepad's update
    // further down needs to know of the switch too.
    const bool hasSwitched = type != _inputType;
    if (hasSwitched)
        ChangeInputType(type);
    // The discard prompt is updated only while a list is offered, since the list is dereferenced
    // for it.
    if (const BoardState& board = _input->Board(); board.IsDiscardUI && _input->List())
        _input->Hud().DiscardController->Update(*_input->List(), *board.InputCamera);
    // When the time is up, the host takes the first card, even if the player has marked another.
    if (_input->Hud().IsPlayersTimeUp() && !BoardInput::IsSpectating() && _input->Choices().ChooseMarked())
        _input->AnswerCustomChoice();
    // The setting alone is not enough: where the platform allows no gamepad, the pointer goes on
    // working.
    if (SettingsManager::UseGamepad() && PlatformUtils::IsGamepadAllowed())
        _gamepad->Update(hasSwitched);
    else
        _pointer->Update();
    // Runs after either device, so a frame played with the gamepad is told as well.
    _pointer->TellOthers();
}

// Lets no half-made gesture pass from one device to the other: the pointer restarts, and a new
// updater replaces the old one with all it held. The new updater also receives the marks, which
// were still missing when Created built the first.
void BoardInputController::ChangeInputType(SettingsManager::InputType type) {
    _inputType = type;
    _pointer->Restart();
    _gamepad = std::make_unique<GamepadBoardInput::Updater>(*_input, _gamepadUi);
    if (_gamepadUi)
        _gamepadUi->SetInputZone(GamepadBoardInput::InputZone::None);
    _input->Conductor().GameHistoryLog->SetGamepadSelection(-1);
}

void BoardInputController::GuiPass() {
    if (DrawDebugInfo)
        _pointer->DrawOverlay();
}

// ---- From the HUD ----

void BoardInputController::OnButtonActionClicked(InputCommandType command) {
    _pointer->OnButtonActionClicked(command);
}

// The emote is shown here first, without waiting for an answer from the host, and then sent on.
void BoardInputController::HandleOnUserEmote(UserEmoteType emoteType) {
    _input->Conductor().ShowUserEmote({.EmoteType = emoteType});
    CcgRpc::InputVisualization emote;
    emote.set_type(CcgRpc::INPUT_INSTANT_EMOTE);
    emote.set_emote_type(static_cast<int32_t>(emoteType));
    GameNetworkManager::Instance()->SendInputVisualization(emote, _input->Hud().HasSpectators());
}

// ---- From the history ----

void BoardInputController::ReceiveNewActionSequence(const Ptr<ActionSequenceInstance>& instance) {
    // A few types change the offer or the pointer before the conductor hears of them. Whatever the
    // type, the sequence is passed on at the end.
    const CcgRpc::HistoryType type = instance->SequenceTemplate->GetHistoryType();
    if (type == CcgRpc::FULL_GAME_STATE) {
        // The state puts every card where it belongs, and may be that of a later turn.
        _input->ForgetPredictedPlay();
        // Clears the pointer in any case, whereas DropList does so only when the gesture is
        // answering an offer.
        _pointer->ClearState();
        DropList();
    } else if (type == CcgRpc::EVENT_GAME_START) {
        ForgetEarlierStart(*instance->MatchLogData->HeaderContext);
    } else if (type == CcgRpc::EVENT_AI_DECISION) {
        _input->Board().CommandOffer.WaitForOpponent();
    } else if (type == CcgRpc::EVENT_TURN_START) {
        _input->Board().CommandOffer.WaitForCommandListReady();
    }
    // Comes last, so that a game start already carries the asset hash that ForgetEarlierStart may
    // have copied into its header.
    _input->Conductor().ReceiveNewActionSequence(instance);
}

// After a lost connection the start is told again, with all that was not shown yet. An intro that still waits has not
// been seen, and comes all the same.
void BoardInputController::ForgetEarlierStart(CcgRpc::HistoryItem& start) {
    // The exchange empties the board's queue at once and leaves the loop with the old entries. Of
    // these only the asset hash of an intro survives, written into the new start; if several
    // intros wait, the last one's hash stands.
    for (const auto& waiting : std::exchange(_input->Board().ActionSequenceQueue, {})) {
        if (waiting->SequenceTemplate->GetHistoryType() == CcgRpc::ACTION_MATCH_INTRO)
            start.set_asset_hash(waiting->MatchLogData->HeaderContext->asset_hash());
    }
}

void BoardInputController::ReceiveCardCommandState(std::shared_ptr<const CcgRpc::CardCommandList> list) {
    // None withdraws the offer, as the translator does when the game ends. The pointer is cleared
    // even if its gesture answers nothing.
    if (!list) {
        _pointer->ClearState();
        return DropList();
    }
    if (_input->Offer().Shown())
        DropList();
    if (list->is_mulligan_phase() && _input->Hud().MulliganController)
        _input->Hud().MulliganController->OnCommandListUpdated();
    // The list is moved from here, so anything that reads it, such as the mulligan check above,
    // has to come earlier.
    _input->Board().CommandOffer.Hold(std::move(list));
}

void BoardInputController::ReceiveOpponentCardCommandState(
    std::shared_ptr<const CcgRpc::OpponentCardCommandList> list) {
    // The opponent is to act, so the local offer goes into waiting and a shown list is dropped.
    // The opponent's own list is used only when spectating.
    _input->Board().CommandOffer.WaitForOpponent();
    if (_input->Offer().Shown())
        DropList();
    if (list && BoardInput::IsSpectating())
        _input->Board().CommandOffer.UpdateOpponentCommandList(list);
}

void BoardInputController::HandleOnOfferChanged() {
    // A uid of 0 tells the board's UI that no list is offered.
    const CcgRpc::CardCommandList* list = _input->List();
    _input->Board().Board3DUI->CurrentCommandListUid = list ? list->list_uid() : 0;
    _input->Board().Highlights.UpdateCardHighlightData();
}

// A gesture that was begun for one list must not answer the next.
void BoardInputController::DropList() {
    // A gesture that answers nothing, such as a mere look at a card, may go on while the list is
    // dropped.
    if (_pointer->IsAnswering())
        _pointer->ClearState();
    _input->InvalidateCommandList();
}

void BoardInputController::UpdateTurnTimer(bool isThisPlayer, int32_t initialAllowedMilliseconds,
                                           int32_t timeRemainingMilliseconds) {
    // The host counts in milliseconds and the HUD in seconds. The cast comes before the division
    // to keep the fraction: 1500 becomes 1.5, not 1.
    const float allowed = static_cast<float>(initialAllowedMilliseconds) / 1000;
    const float remaining = static_cast<float>(timeRemainingMilliseconds) / 1000;
    // The mulligan has one clock for both sides, so `isThisPlayer` plays no part in it. Both HUD
    // calls take the remaining time first, the reverse of this method's own parameters.
    if (_input->IsWaitingOnMulliganDecision())
        _input->Hud().SetMulliganTimeLength(remaining, allowed);
    else
        _input->Hud().SetTurnTimeLength(isThisPlayer ? PlayerControllerType::Player : PlayerControllerType::Opponent,
                                        remaining, allowed);
}

void BoardInputController::ReceiveInputInstantMessage(PlayerControllerType side, CcgRpc::HistoryType type,
                                                      const CcgRpc::HistoryInputVisualization& visualization) {
    // A player's own gestures are already on the screen and must not be played back. A spectator
    // makes none, so both sides are accepted then.
    if (side == PlayerControllerType::Player && !BoardInput::IsSpectating()) {
        return Log::Warning(
            "Received an Input Visualization message for this Player; the simulation should only send us opponent "
            "input visualizations.");
    }
    _input->Conductor().ReceiveInstantInputVisualization(side, type, visualization);
}
