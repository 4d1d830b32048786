/*
 * Translates the cards and players of history messages into the client's sides, zones and card
 * models, and writes them to the board. The SideOf overloads funnel into one lookup in the network
 * manager, which the deck counts here rely on too. A full card state replaces the model of a card
 * on the board, while a partial one is merged into a model already known or written attribute by
 * attribute. Cards without an object on the board go on to the cemetery or item board updates of
 * SequenceFxUtils.
 */
#include "cards/Card3D.h"
#include "config/match/LaneSides.h"
#include "match/board/BoardState.h"
#include "match/board/zones/CardHandController.h"
#include "match/hud/MatchUI.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"
#include "match/session/GameNetworkManager.h"

using CcgRpc::HistoryCard;

PlayerControllerType SequenceUtils::SideOf(PlayerUniqueId player) {
    return GameNetworkManager::Instance()->GetPlayerControllerType(player);
}

PlayerControllerType SequenceUtils::SideOf(int32_t playerUid) {
    return SideOf(PlayerUniqueId(playerUid));
}

PlayerControllerType SequenceUtils::SideOf(const HistoryCard& card) {
    return SideOf(card.current_position().owning_player_uid());
}

GameZoneName SequenceUtils::ZoneOf(const HistoryCard& card) {
    return static_cast<GameZoneName>(card.current_position().game_zone_name());
}

ClientGameZonePosition SequenceUtils::LaneOf(const HistoryCard& card) {
    return LaneSides::PositionOf(card.current_position().lane_index());
}

GameZoneName SequenceUtils::PileLeftBy(const HistoryCard& card) {
    // Deck and cemetery are the piles told apart here. A card that comes from another zone, such
    // as the hand, gives None.
    switch (static_cast<GameZoneType>(card.previous_game_zone_type())) {
        case GameZoneType::Deck:
            return GameZoneName::Deck;
        case GameZoneType::Cemetery:
            return GameZoneName::Cemetery;
        default:
            return GameZoneName::None;
    }
}

Ptr<ClientCard> SequenceUtils::CreateClientCard(const HistoryCard& historyCard) {
    return Make<ClientCard>(historyCard);
}

Ptr<ClientCard> SequenceUtils::CreateBestClientCard(const HistoryCard& historyCard, Ref<Card3D> oldCard,
                                                    Ptr<ClientCard> cemeteryClientCard) {
    // The model on the card object wins. The cemetery's model counts only when there is no object
    // or the object has no model.
    Ptr<ClientCard> known = oldCard && oldCard->ClientCard ? oldCard->ClientCard : std::move(cemeteryClientCard);
    // A full state replaces the known model only if it names a real card. A full state with the
    // invalid id is merged below instead, so that it does not wipe out an identity the client
    // already knows.
    if (!known || (historyCard.is_full_state() && historyCard.card_id() != UniqueResourceId::InvalidResourceId_))
        return CreateClientCard(historyCard);
    // Changes the known model in place, so the card object it was taken from sees the new values
    // as well.
    known->UpdateWithMinimalData(historyCard);
    return known;
}

RoutineHandle SequenceUtils::ShowInHand(Card3D& card, Ptr<ClientCard> model, BoardState& board) {
    // Must be read before the model is moved into the card at the end.
    const bool isHidden = model->CardId == UniqueResourceId::InvalidResourceId_;
    // Only a hidden card is turned over. A known one keeps the rotation it has, so a caller that
    // reuses a turned card has to turn it back.
    if (isHidden)
        card.Transform().SetEulerAngles({0, 0, 180});
    card.SetLayoutStyle(isHidden ? CardVisualLayoutType::BackShowing : CardVisualLayoutType::Default);
    return card.SetCardAndRefreshVisuals(std::move(model), &board);
}

void SequenceUtils::RecycleCard3D(BoardState& board, Ref<Card3D> card) {
    // A card that is null or lies in no zone counts as None and still reaches RecycleCard. Cards
    // in the equip hand are left where they are, without a warning.
    auto zone = card ? board.FindGameZoneWithCard(card) : nullptr;
    const GameZoneName name = zone ? zone->GameZoneName() : GameZoneName::None;
    if (name == GameZoneName::AvatarBoard)
        Log::Warning("Avatar cards should not be recycled");
    else if (name != GameZoneName::EquipHandBoard)
        SequenceFxUtils::RecycleCard(board, card);
}

void SequenceUtils::UpdateDeckAndHandCount(BoardState& board, const CcgRpc::HistoryPlayer& player,
                                           PlayerControllerType side) {
    // The deck count comes from the message but the hand count from the lane on the board, so the
    // hand must be up to date before this call. Without a hand lane the deck count is not shown
    // either.
    auto hand = board.FindLane(GameZoneName::Hand, side);
    if (hand && board.MatchUI)
        board.MatchUI->UpdateDeckCount(side, player.deck_card_count(), hand->GetCardCount());
}

void SequenceUtils::SetPlayerDeckCardCounts(const MatchLogAnimationData& data, BoardState& board) {
    if (!data.ActionData)
        return;
    for (const CcgRpc::HistoryPlayer& player : data.ActionData->affected_players_array()) {
        const PlayerControllerType side = SideOf(player.player_uid());
        // Without the flag the count in the message means nothing and would overwrite a good
        // number in the HUD.
        if (player.valid_deck_count() && board.FindAvatarZone(side))
            UpdateDeckAndHandCount(board, player, side);
    }
}

void SequenceUtils::MakeRoomForDraw(const BoardState& board) {
    // Goes by the number the HUD shows: with 3 cards in the deck the hand keeps one place open,
    // with 0 it keeps none.
    const bool isDeckEmpty = board.MatchUI->DeckCount(PlayerControllerType::Player) == 0;
    board.FindLane<CardHandController>(GameZoneName::Hand, PlayerControllerType::Player)
        ->AwaitCards(isDeckEmpty ? 0 : 1);
}

void SequenceUtils::FullCardRefresh(const MatchLogAnimationData& data, BoardState& board) {
    // Changed attributes go first for the whole message; the loop then replaces the models of
    // those cards that came with a full state. ActionData must be set.
    SequenceFxUtils::UpdateModifiedAttributesMultiple(board, data);
    for (const HistoryCard& card : data.ActionData->affected_cards_array())
        FullCardRefreshSingle(board, card);
}

void SequenceUtils::FullCardRefreshSingle(BoardState& board, const HistoryCard& historyCard) {
    // A new model made from a partial record would lack whatever the record leaves out.
    if (!historyCard.is_full_state())
        return;
    if (auto card = board.FindCardByNetUid(historyCard.card_net_uid())) {
        card->SetCardAndRefreshVisuals(CreateClientCard(historyCard), &board);
        SequenceFxUtils::UpdateForAvatar(board, historyCard, card);
    } else if (historyCard.item_owner_net_uid() == 0) {
        SequenceFxUtils::TryUpdateCemeteryModifiedAttributes(board, historyCard);
    } else {
        SequenceFxUtils::TryUpdateItemBoardModifiedAttributes(board, historyCard);
    }
}

Routine SequenceUtils::AttributeModificationAnimation(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    for (const HistoryCard& historyCard : data->ActionData->affected_cards_array()) {
        auto card = board->FindCardByNetUid(historyCard.card_net_uid());
        if (!card)
            continue;
        // Names and values are two lists that are read in pairs. The values go straight into the
        // existing model, without an effect.
        HistoryUtilities::ForEachAttribute<AttributeType>(
            historyCard.affected_attribute_name(), historyCard.affected_attribute_value(),
            [&](AttributeType name, int32_t value) { card->ClientCard->SetAttribute(name, value); });
        card->RefreshAllVisuals(board);
    }
    co_await NextFrame();
}
