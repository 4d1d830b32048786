/*
 * Brings card models and card objects to the state that a history record gives, and marks what has
 * changed. A record is either a full state, which replaces the whole model, or a list of
 * attributes, which are written into the present one. Marks come from comparing old values with
 * new ones, so the comparison runs before the model is written or replaced. Cards with an object
 * are refreshed on the board, those without one are looked for in the discard piles, and an avatar
 * also passes its health and mana on to its `PlayerInfoController`.
 */
#include <algorithm>

#include "base/Log.h"
#include "cards/Card3D.h"
#include "cards/UmbrathGateUtils.h"
#include "match/board/BoardState.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/sequences/effects/SequenceFxUtils.h"

namespace SequenceFxUtils {

namespace {

using enum CardVisualStatusType;

template <class Apply>
void ForEachAttribute(const CcgRpc::HistoryCard& card, Apply apply) {
    HistoryUtilities::ForEachAttribute<AttributeType>(card.affected_attribute_name(), card.affected_attribute_value(),
                                                      apply);
}

// Compares with the value still in the model, so it has to run before the new one is stored. For
// cost less is better: from 3 to 2 sets `CostBuff`, while attack from 3 to 2 sets `PowerDebuff`.
void MarkChange(Card3D& card, AttributeType name, int32_t value) {
    int32_t old = card.ClientCard->GetAttributeValue(name);
    if (value == old)
        return;
    if (name == AttributeType::ManaCost) {
        card.SetStatusState(value < old ? CostBuff : CostDebuff, true);
    } else if (name == AttributeType::Attack) {
        card.SetStatusState(value > old ? PowerBuff : PowerDebuff, true);
        card.CardUI->BounceAttackText();
    } else if (name == AttributeType::UmbrathGateLevel && value > old &&
               card.ClientCard->HasCardSubtype(CardSubtype::UmbrathGate)) {
        if (auto mark = UmbrathGateUtils::UmbrathGateLevelFxLookup(value))
            card.SetStatusState(*mark, true);
    }
}

void UpdateHealth(Card3D& card, int32_t health, CcgRpc::HistoryType cause) {
    // Stores the new health and gets the difference in one step: from 5 to 3 the gain is -2, which
    // marks a debuff and shows -2 as damage.
    int32_t gain = health - std::exchange(card.ClientCard->CurrentHealth, health);
    if (gain == 0) {
        // A hit that takes nothing still shows its 0.
        if (cause == CcgRpc::ACTION_DAMAGE)
            card.ShowDamage(0);
        return;
    }
    card.SetStatusState(gain > 0 ? HealthBuff : HealthDebuff, true);
    card.CardUI->BounceHealthText();
    if (card.IsInHand())
        return;
    if (gain < 0)
        card.ShowDamage(gain);
    else if (cause == CcgRpc::ACTION_HEAL)
        card.ShowHealth(gain);
}

bool TryUpdateIn(std::vector<Ptr<ClientCard>>& cards, const CcgRpc::HistoryCard& historyCard) {
    auto card = std::ranges::find(cards, historyCard.card_net_uid(), [](const auto& one) { return one->NetUid.Id; });
    if (card == cards.end())
        return false;
    // A full record puts a new model into the list, so whoever holds the old pointer keeps the old
    // state. Attributes alone are written into the shared model.
    if (historyCard.is_full_state())
        *card = Make<ClientCard>(historyCard);
    else
        ForEachAttribute(historyCard, [&](AttributeType name, int32_t value) { (*card)->SetAttribute(name, value); });
    return true;
}

}  // namespace

void UpdateModifiedAttributes(BoardState& board, const MatchLogAnimationData& data, Ref<Card3D> existingCard,
                              const CcgRpc::HistoryCard& updateData) {
    if (!existingCard) {
        TryUpdateCemeteryModifiedAttributes(board, updateData);
        return;
    }
    Card3D& card = *existingCard;
    if (!card.ClientCard)
        return Log::Error("Cannot update modified attributes. Null ClientCard in Card3D");

    ForEachAttribute(updateData, [&](AttributeType name, int32_t value) {
        MarkChange(card, name, value);
        // With a full record nothing is stored here, as the whole model is replaced below.
        if (!updateData.is_full_state())
            card.ClientCard->SetAttribute(name, value);
    });
    // A card that has just died keeps its last health and shows no further number.
    if (updateData.use_current_health() && !FindDeadCardPosition(board, card.NetUid().Id)) {
        UpdateHealth(card, updateData.current_health(),
                     data.ActionData ? data.ActionData->type() : CcgRpc::INVALID_HISTORY_TYPE);
    }
    if (updateData.is_full_state())
        card.SetCardAndRefreshVisuals(Make<ClientCard>(updateData), &board);
    else
        card.RefreshAllVisuals(&board);
    // Comes last because it compares the health with `StartingHealth` of the model that the card
    // has now.
    UpdateForAvatar(board, updateData, existingCard);
}

void UpdateModifiedAttributesMultiple(BoardState& board, const MatchLogAnimationData& data,
                                      const std::vector<int32_t>& skipCardNetUids) {
    if (!data.ActionData)
        return;
    for (const CcgRpc::HistoryCard& card : data.ActionData->affected_cards_array()) {
        if (std::ranges::count(skipCardNetUids, card.card_net_uid()) == 0)
            UpdateModifiedAttributes(board, data, board.FindCardByNetUid(card.card_net_uid()), card);
    }
}

void UpdateForAvatar(BoardState& board, const CcgRpc::HistoryCard& historyCard, Ref<Card3D> card) {
    auto player = board.FindGameZoneWithCard(card).As<PlayerInfoController>();
    if (!player || !card->ClientCard)
        return;
    if (historyCard.use_current_health()) {
        player->SetHealth(historyCard.current_health(), PlayerInfoController::HealFx::Show);
        // Strictly above: with a starting health of 30, 31 switches it on and 30 switches it off.
        player->ToggleHealthAboveMax(card->ClientCard->GetAttributeValue(AttributeType::StartingHealth) <
                                     historyCard.current_health());
    }
    ForEachAttribute(historyCard, [&](AttributeType name, int32_t value) {
        if (name == AttributeType::MaxMana && value >= 0)
            player->SetMaxAP(value);
    });
}

bool TryUpdateItemBoardModifiedAttributes(BoardState& board, const CcgRpc::HistoryCard& historyCard) {
    return TryUpdateIn(board.Piles.ItemBoard, historyCard);
}

bool TryUpdateCemeteryModifiedAttributes(BoardState& board, const CcgRpc::HistoryCard& historyCard) {
    for (PlayerControllerType side : BothPlayers) {
        if (TryUpdateIn(board.Piles.Graveyard(side), historyCard)) {
            board.Piles.SetGraveyardUiDirty(side);
            board.Piles.UpdateDirtyGraveyardUi();
            return true;
        }
    }
    return false;
}

void UpdateCardFromHistoryCard(Ref<Card3D> card, const CcgRpc::HistoryCard& historyCard, BoardState& board) {
    auto model = ModelOf(card);
    // Only a model with the invalid id is replaced. A card that is already known keeps its state
    // until its effect is complete.
    if (historyCard.is_full_state() && model && model->CardId == UniqueResourceId::InvalidResourceId_)
        card->SetCardAndRefreshVisuals(Make<ClientCard>(historyCard), &board);
}

}  // namespace SequenceFxUtils
