#include "audio/AudioPlaybackManager.h"
#include "cards/Card3D.h"
#include "config/GameManager.h"
#include "match/board/BoardState.h"
#include "match/board/MatchIntroSettings.h"
#include "match/board/effects/VisualDirector.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/hud/MatchUI.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"
#include "match/sequences/start/MatchStart.h"
#include "match/sequences/turns/Dialogue.h"
#include "match/session/GameNetworkManager.h"
#include "ui/loading/Afterglow.h"
#include "ui/neighbours/Tutorial.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UiInputController.h"

using namespace SequenceFxUtils;
using namespace SequenceUtils;

SEQUENCE(SequenceGameStart, EVENT_GAME_START) {
    co_await AudioPlaybackManager::LoadSfx();
    for (PlayerControllerType side : BothPlayers) {
        if (auto zone = board->FindAvatarZone(side))
            zone->Object().SetActive(data->HeaderContext->asset_hash() == HistoryUtilities::StartWithoutIntro);
    }
}

namespace {

Routine PlayAvatarFx(Ref<BoardState> board, CardFxAction action, PlayerControllerType side) {
    const Ref<Card3D> avatar = board->FindAvatar(side);
    if (!avatar || !avatar->ClientCard)
        co_return;
    auto definition = avatar->ClientCard->GetFxDefinitionOverride(action);
    if (!definition)
        definition = SequenceDataLookup::FindDefaultFxDefinition(action);
    if (action == CardFxAction::Death)
        SequenceUtils::PlayCardVO(avatar, CardVOType::Death);
    // The effect takes the avatar away by hiding an object above it. Inactive itself, it doesn't come back when the
    // effect is over.
    auto keepAway = [&](VisualDirector&) {
        if (action == CardFxAction::MatchEndTeleport && !avatar->Object().IsActive())
            avatar->Object().SetActive(false);
    };
    co_await PlayFx(board, {.Definition = definition,
                            .Owner = side,
                            .Target = avatar,
                            .SourceModel = avatar->ClientCard,
                            .EachFrame = keepAway});
}

Routine SpeakClosingLines(Ref<BoardState> board, Ptr<Scenario> scenario) {
    if (scenario->MatchEndDialogues.empty())
        co_return;
    if (scenario->MatchEndDialogueAction != CardFxAction::CountOf)
        co_await PlayAvatarFx(board, scenario->MatchEndDialogueAction, PlayerControllerType::Opponent);
    for (const UniqueResourceReference& line : scenario->MatchEndDialogues)
        co_await SpeakMatchDialogue(board, line.resourceId);
}

void StopPlay(BoardState& board) {
    MatchUI& hud = *board.MatchUI;
    hud.SetEndTurnButtonState(EndTurnButtonState::EndTurnButton_Disabled);
    hud.ResetAllTurnTimers();
    for (PlayerControllerType side : BothPlayers) {
        hud.SetTurnTimeLength(side, 0, 0);
        // Nobody waits any longer for a player who is away.
        hud.SetReconnectVisibility(side, false);
    }
    board.Highlights.UpdateFloatingCards({});
    board.CommandOffer.InvalidateCommandList();
    // Whoever gives up in the middle of a choice never ends it.
    board.StartRoutine(board.StopOpponentCustomUI());
    // The light of the current turn would go on shining in the empty ring of the player who falls.
    for (PlayerControllerType side : BothPlayers) {
        if (auto zone = board.FindAvatarZone(side))
            zone->ToggleCurrentTurn(false);
    }
    // The cards of an opening hand would hide who has lost.
    if (!board.IntroSettings->CardsForMulligan.empty())
        MatchStart::EndMulliganPhase(board);
    MatchStart::FadeMemoryHaze(board, false);
}

void KeepLastPicture(const BoardState& board, PlayerControllerType standing) {
    constexpr float PortraitRadius = 2.7f;
    const auto zone = board.FindAvatarZone(standing);
    if (!zone)
        return;
    const Vector3 middle = zone->Transform().Position();
    const Vector2 portrait(board.InputCamera->WorldToScreen(middle));
    const float radius = PortraitRadius * zone->Transform().LocalScale().x;
    const Vector2 edge(board.InputCamera->WorldToScreen(middle + Vector3(radius, 0, 0)));
    Afterglow::Keep(portrait, edge.x - portrait.x);
}

SettingsData::EndGameType ResultOf(bool hasWon) {
    using enum SettingsData::EndGameType;
    if (GameNetworkManager::Instance()->IsSpectating())
        return hasWon ? SpectatorWin : SpecatorLose;
    return hasWon ? Win : Lose;
}

}  // namespace

// The conductor stops the match when nothing is left to play after this.
SEQUENCE(SequenceGameEnd, EVENT_GAME_END) {
    Tutorial::Get().OnMatchEnd();
    StopPlay(*board);
    // The match is over: closing the client from now on interrupts nothing.
    GameNetworkManager::TakeInterruption();
    const int32_t winner = data->HeaderContext->acting_player_instance_id();
    // A draw leaves no result, so the menus are told none.
    if (winner == 0)
        co_return GameNetworkManager::Instance()->StopMatch();

    const bool hasWon = SideOf(winner) == PlayerControllerType::Player;
    CardFxAction action = CardFxAction::Death;
    if (auto scenario = GameManager::Instance().FindScenario(board->ScenarioId()); scenario && hasWon) {
        action = scenario->AiDeathAction;
        co_await SpeakClosingLines(board, scenario);
    }
    for (const auto& card : board->GatherAllCards())
        card->Attacking = false;
    // A story may want the winner to fall.
    const bool opponentFalls = hasWon && action != CardFxAction::DeathEnemy;
    GameNetworkManager::Instance()->PrepareToLeave();
    co_await PlayAvatarFx(board, action == CardFxAction::DeathEnemy ? CardFxAction::Death : action,
                          opponentFalls ? PlayerControllerType::Opponent : PlayerControllerType::Player);
    SettingsManager::Instance()->GameCompletionType = ResultOf(hasWon);
    // Of an open window, it would be the wrong one.
    if (!UiInputController::IsCovered(board->Object()))
        KeepLastPicture(*board, opponentFalls ? PlayerControllerType::Player : PlayerControllerType::Opponent);
}

// A card wins the match.
SEQUENCE(SequenceSpecialGameEnd, ACTION_SPECIAL_GAME_END) {
    auto definition = SequenceDataLookup::GetCardFxDefinition(data->ActionData->asset_hash());
    if (!definition)
        co_return Log::Warning("Could not find fx definition from sim message in SequenceSpecialGameEnd");
    co_await PlayFx(board, {.Definition = definition,
                            .Owner = SideOf(data->HeaderContext->acting_player_instance_id()),
                            .Source = board->FindCardByNetUid(data->ActionData->actor_card_net_uid())});
}

SEQUENCE(SequenceKickedFromGame, EVENT_KICKED_FROM_GAME) {
    co_return GameNetworkManager::Instance()->KickFromMatch();
}
