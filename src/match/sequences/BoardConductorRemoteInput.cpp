/*
 * Shows live what a player points at, drags or says, apart from the sequences that play the match.
 * `ActiveInputVisualizations` keeps for each side the card that is shown and who shows it; what a
 * sequence shows is never disturbed from here. Drag and hover messages repeat, so both compare the
 * card with the stored one before they take it over. Connection changes and emotes are handled
 * before any of this and so get through even during a sequence's visualization.
 */
#include "cards/Card3D.h"
#include "cards/CardMomentum.h"
#include "config/GameManager.h"
#include "config/match/LaneSides.h"
#include "match/board/BoardState.h"
#include "match/board/players/MatchPlayerData.h"
#include "match/board/zones/CardHandController.h"
#include "match/hud/MatchUI.h"
#include "match/hud/speech/UserEmoteData.h"
#include "match/sequences/BoardConductor.h"
#include "match/sequences/SequenceUtils.h"
#include "match/session/GameNetworkManager.h"

namespace {

using Actuator = InputVisualizationCard::ActuationType;

// Whatever the side showed before is ended first, since the new entry overwrites the only record
// of it. `Instant` marks the entry as one that a lost connection may clear.
void TakeOver(BoardState& board, PlayerControllerType side, Ref<Card3D> card) {
    board.EndInputVisualization(side);
    board.ActiveInputVisualizations[side] = {.Card = card, .Actuator = Actuator::Instant};
}

// Out of the hand, towards the middle of the board.
void Nudge(Card3D& card, PlayerControllerType side) {
    Transform& transform = card.Transform();
    if (side == PlayerControllerType::Player)
        transform.Translate(transform.Forward());
    else if (card.IsRevealed())
        transform.Translate(transform.Forward() + transform.Up() * 0.5f);
    else
        transform.Translate(-transform.Forward());
}

void AddWordsOfAvatar(UserEmoteData& emote, const MatchPlayerData& player) {
    const AvatarCollection& avatars = *GameManager::Instance().Config->AvatarCollection;
    // The voice name, where there is one, takes precedence over the avatar's own name. If the
    // avatar, its package or the entry for this emote is missing, the emote keeps the words and
    // sound it came with.
    auto avatar =
        avatars.FindAvatar(player.AvatarUniqueVoName.empty() ? player.AvatarUniqueName : player.AvatarUniqueVoName);
    auto package = avatar ? avatars.FindEmotePackage(*avatar) : nullptr;
    const AvatarEmoteData* entry = package ? package->FindEmote(emote.EmoteType) : nullptr;
    if (!entry)
        return;
    emote.EmoteKey = entry->EmoteString.RawKey;
    emote.AudioPath = entry->EmoteAudio;
    emote.ContentPackIndex = entry->ContentPackIndex;
}

}  // namespace

void BoardConductor::ReceiveInstantInputVisualization(PlayerControllerType side, CcgRpc::HistoryType type,
                                                      const CcgRpc::HistoryInputVisualization& input) {
    if (type == CcgRpc::INPUT_INSTANT_DISCONNECT || type == CcgRpc::INPUT_INSTANT_RECONNECT) {
        // A player who is gone no longer tells when a card is let go.
        if (BoardState->ActiveInputVisualizations[side].Actuator == Actuator::Instant) {
            // The card goes back while it is still recorded as shown; the record is ended after
            // that. A reconnect runs through here too, so nothing stale survives it.
            ClearDragCard(side);
            BoardState->EndInputVisualization(side);
        }
        BoardState->MatchUI->SetReconnectVisibility(side, type == CcgRpc::INPUT_INSTANT_DISCONNECT);
        return;
    }
    if (type == CcgRpc::INPUT_INSTANT_EMOTE)
        return ShowUserEmote({.PlayerType = side, .EmoteType = static_cast<UserEmoteType>(input.emote_type())});

    const auto& shown = BoardState->ActiveInputVisualizations[side];
    if (shown.Actuator == Actuator::Sequence)
        return;
    if (type == CcgRpc::INPUT_INSTANT_DRAG) {
        ShowInstantDrag(side, input);
    } else if (type == CcgRpc::INPUT_INSTANT_HOVER && input.has_card()) {
        ShowInstantHover(side, BoardState->FindCardByNetUid(input.card().card_net_uid()));
    } else if (type == CcgRpc::INPUT_INSTANT_END) {
        // The card is detached and not put back, because the end of the input may mean that it was
        // played.
        if (shown.Card)
            DetachDragCard(side);
        BoardState->EndInputVisualization(side);
    }
}

void BoardConductor::ShowInstantDrag(PlayerControllerType side, const CcgRpc::HistoryInputVisualization& input) {
    const int32_t uid = input.card().card_net_uid();
    const auto holder = BoardState->FindGameZoneWithCard<CardHandController>(uid);
    // Players carry only what they hold themselves: in their hand, or as a prophecy or betrayed action beside it.
    if (!holder || holder->PlayerControllerType() != side)
        return;
    const Ref<Card3D> card = holder->FindCard(uid);
    const bool isShown = BoardState->ActiveInputVisualizations[side].Card == card;
    // While sequences are playing or waiting no drag is shown, and one that is under way is put
    // back. The messages after that are ignored until the queue is empty.
    if (_hasSequenceInProgress) {
        if (isShown) {
            ClearDragCard(side);
            BoardState->EndInputVisualization(side);
        }
        return;
    }
    // Only for a card that is not shown yet; otherwise every message would start the drag again,
    // with its click sound. Later messages just move the target below.
    if (!isShown) {
        TakeOver(*BoardState, side, card);
        SetDragCard(card);
    }

    auto momentum = card->GetComponent<CardMomentum>();
    // Without a lane for the index, the card keeps the target it had.
    auto lane = BoardState->FindLane(GameZoneName::CreatureBoard, side, LaneSides::PositionOf(input.drag_lane_index()));
    if (!momentum || !lane)
        return;
    // The message names a lane and no exact point, so the card heads for the lane's centre. It
    // floats at half the height given to `SetDragCardHeight`: 6 there gives y = 3 here.
    Vector3 target = lane->BoundsDefinition()->Definition.Centre;
    target.y = _dragCardVPlaneHeight;
    card->SetInputVisualizing(true);
    // A betrayed action lies open.
    const bool isHidden = !card->IsRevealed() && holder->GameZoneName() != GameZoneName::Betray;
    momentum->QueueTarget(target, side == PlayerControllerType::Opponent && isHidden);
}

void BoardConductor::ShowInstantHover(PlayerControllerType side, Ref<Card3D> card) {
    // A hover that may not be shown also ends the one before it, and its card is put back first.
    if (!IsHoverShown(side, card)) {
        if (BoardState->ActiveInputVisualizations[side].Card)
            ClearDragCard(side);
        return BoardState->EndInputVisualization(side);
    }
    // Each message repeats which card is held; lifting it again would move it further each time.
    if (BoardState->ActiveInputVisualizations[side].Card == card)
        return;
    TakeOver(*BoardState, side, card);
    // A card on the board only glows; a card in a hand is lifted instead.
    if (!card->IsInHand())
        return card->SetGlowState(CardGlowState::UsableHover);
    card->SetInputVisualizing(true);
    Nudge(*card, side);
}

bool BoardConductor::IsHoverShown(PlayerControllerType side, Ref<Card3D> card) const {
    if (!card || !card->ClientCard)
        return false;
    if (side == PlayerControllerType::Player && GameNetworkManager::Instance()->IsSpectating())
        return false;
    // On the board a hover shows only outside the local player's turn. In a hand it shows only for
    // the opponent's cards, so the local player's own hand is never moved by it.
    if (!card->IsInHand())
        return !BoardState->IsLocalPlayersTurn();
    return SequenceUtils::SideOf(card->OwnerNetId) == PlayerControllerType::Opponent;
}

void BoardConductor::ShowUserEmote(UserEmoteData emote) {
    auto player = BoardState->FindMatchPlayerData(emote.PlayerType);
    // `emote` is a copy, so filling it in does not reach the caller. Computer players keep what
    // was passed in.
    if (player && !player->isAIPlayer)
        AddWordsOfAvatar(emote, *player);
    // With neither words nor sound there is nothing to present, and the emote is dropped.
    if (!emote.EmoteKey.empty() || !emote.AudioPath.empty())
        BoardState->MatchUI->EmotesController->ShowUserEmote(emote);
}
