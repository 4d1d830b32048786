/*
 * Answers questions about the two players of a match and keeps the state of the turn. Questions
 * about a card go from its OwnerNetId through GameNetworkManager to a side, and from there to that
 * side's avatar, data or lanes. Changes of the turn or of running sequences mark the highlights
 * dirty instead of working them out here. The rest shows the other player's choices and takes them
 * away again.
 */
#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "engine/motion/Animator.h"
#include "match/board/ActionSequenceInstance.h"
#include "match/board/BoardDecks.h"
#include "match/board/BoardState.h"
#include "match/board/players/MatchPlayerData.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/board/targeting/TargetingInputController.h"
#include "match/session/GameNetworkManager.h"
#include "ui/neighbours/Tutorial.h"

// ---- What cards ask ----

static PlayerControllerType OwnerOf(const ClientCard& card) {
    // Needs an existing GameNetworkManager. BelongsToLocalPlayer and FindOwnerPlayerState test for
    // one first and answer false and null without it.
    return GameNetworkManager::Instance()->GetPlayerControllerType(card.OwnerNetId);
}

bool BoardState::BelongsToLocalPlayer(const ClientCard& card) const {
    return GameNetworkManager::Instance() && OwnerOf(card) == PlayerControllerType::Player;
}

Ref<Card3D> BoardState::FindEnlargedCard() const {
    // An inspection card that exists but is inactive counts as none.
    return InspectionCard && InspectionCard->IsActive() ? InspectionCard->GetComponent<Card3D>() : nullptr;
}

BoardState::Cards BoardState::FindItemsOf(const ClientCard& bearer) const {
    Cards items;
    // The link is read from the item's side: its ItemTarget holds the NetUid of the bearer. The
    // result keeps the order of the pile.
    std::ranges::copy_if(Piles.ItemBoard, std::back_inserter(items),
                         [&](const Ptr<ClientCard>& item) { return item->ItemTarget == bearer.NetUid; });
    return items;
}

Ptr<ClientPlayerState> BoardState::FindOwnerPlayerState(const ClientCard& card) const {
    if (!GameNetworkManager::Instance())
        return nullptr;
    auto avatar = FindAvatarZone(OwnerOf(card));
    return avatar ? avatar->GetPlayerState() : nullptr;
}

Ptr<CardBackData> BoardState::FindOwnersCardBack(const ClientCard& card) const {
    const Ptr<MatchPlayerData> owner = FindMatchPlayerData(OwnerOf(card));
    return owner ? owner->CardBackData : nullptr;
}

BoardState::Cards BoardState::FindOwnersCards(const ClientCard& card, GameZoneName zone) const {
    const PlayerControllerType owner = OwnerOf(card);
    // The graveyards are piles of card data, while other zones are read from the 3D cards that
    // their lanes hold. A 3D card without a ClientCard is skipped.
    if (zone == GameZoneName::Cemetery)
        return owner == PlayerControllerType::Player ? Piles.PlayerGraveyard : Piles.OpponentGraveyard;
    Cards cards;
    for (const auto& lane : FindAllLanes<IClientGameZone>(zone, owner)) {
        for (const Ref<Card3D>& held : lane->AllCards()) {
            if (held->ClientCard)
                cards.push_back(held->ClientCard);
        }
    }
    return cards;
}

// ---- Players ----

Ptr<MatchPlayerData> BoardState::FindMatchPlayerData(PlayerControllerType side) const {
    // Count is no player, so it gives null before it can be used as an index.
    return side == PlayerControllerType::Count ? nullptr : _playerData[side];
}

void BoardState::AssignMatchPlayerData(const Ptr<MatchPlayerData>& playerData, PlayerControllerType side) {
    // The data is stored before the avatar is looked up, so it stays assigned even when the zone
    // is missing and only the portrait is left out.
    _playerData[side] = playerData;
    auto avatar = FindAvatarZone(side);
    if (!avatar) {
        return Log::Error(
            Format("BoardState failed to fine lane for player type {0}. Maybe the GameStart sequence didn't run?",
                   ToString(side)));
    }
    avatar->SetPortrait(playerData->Tex);
}

// ---- Decks ----

void BoardState::UpdateCardBackVisuals() {
    for (PlayerControllerType side : BothPlayers) {
        if (_playerData[side] && _playerData[side]->CardBackData)
            Decks->LoadCardBackVisual(_playerData[side]->CardBackData->VisualAsset, side);
    }
}

// ---- The turn ----

void BoardState::SetIsLocalPlayersTurn(bool isLocal) {
    // Marks the highlights even when the value stays the same, unlike SetAreSequencesRunning,
    // which does so only on a real change.
    _isLocalPlayersTurn = isLocal;
    Highlights.MarkHighlightsDirty();
}

void BoardState::SetAreSequencesRunning(bool areRunning) {
    if (std::exchange(_areSequencesRunning, areRunning) != areRunning)
        Highlights.MarkHighlightsDirty();
}

bool BoardState::IsTurnControlChangeQueued() const {
    auto countEvents = [this](CcgRpc::HistoryType type) {
        return std::ranges::count_if(ActionSequenceQueue, [type](const Ptr<ActionSequenceInstance>& next) {
            // Only entries that consist of a header count; one with ActionData is ignored whatever
            // its type.
            const MatchLogAnimationData& data = *next->MatchLogData;
            return !data.ActionData && data.HeaderContext && data.HeaderContext->type() == type;
        });
    };
    // One queued AI decision is enough. Events that set turn control cancel out in pairs: after
    // two of them control is back where it was, after one or three it has changed.
    return countEvents(CcgRpc::EVENT_AI_DECISION) > 0 || countEvents(CcgRpc::EVENT_SET_TURN_CONTROL) % 2 == 1;
}

void BoardState::SetScenarioId(int32_t scenarioId) {
    // The new id is already stored when the tutorial gets the board, and setting the same id again
    // doesn't restart it.
    if (std::exchange(_scenarioId, scenarioId) != scenarioId)
        Tutorial::Get().InitScenario(*this);
}

// ---- Choices, and what is seen of the other player ----

Routine BoardState::StartOpponentCustomUI(Ref<Animator> customAnim) {
    // The former display has to be finished before the member is overwritten, or nothing would
    // stop it any more. A null animator thus only ends what is shown.
    co_await StopOpponentCustomUI();
    _opponentCustomAnim = customAnim;
    if (customAnim)
        customAnim->SetTrigger("start");
}

Routine BoardState::StopOpponentCustomUI() {
    // A local reference, so the wait below stays with this display even if the member changes
    // meanwhile.
    Ref<Animator> display = _opponentCustomAnim;
    if (!display)
        co_return;
    display->SetTrigger("stop");
    // A looping state doesn't count as an end, however long it has run; the wait goes on until a
    // state that plays once reaches time 1. A display that is disabled or destroyed ends the wait
    // early.
    while (display && display->IsActiveAndEnabled() &&
           (display->Current().Loops || display->Current().NormalisedTime < 1))
        co_await NextFrame();
    if (display)
        SceneObject::Destroy(&display->Object());
}

void BoardState::EndInputVisualization(PlayerControllerType side) {
    // The entry is emptied first, so a second call for the same side finds nothing to undo. The
    // drag ends even when there is no card.
    InputVisualizationCard shown = std::exchange(ActiveInputVisualizations[side], {});
    if (shown.IsControllingTargetController && TargetController)
        TargetController->DragEnd();
    if (!shown.Card)
        return;
    shown.Card->SetInputVisualizing(false);
    // Cards in play were lit while the player pointed at them, and now get their usual glow back. Cards in the hand
    // weren't.
    if (!shown.Card->IsInHand()) {
        shown.Card->SetGlowState(CardGlowState::None);
        Highlights.MarkHighlightsDirty();
    }
}
