/*
 * Handles the small items of the match log that change data or offers and have no animation of
 * their own. Those derived from StateOnlySequence do their work in UpdateState and never need a
 * coroutine. The others act in their routine and then give up one frame before the log goes on.
 */
#include "cards/Card3D.h"
#include "cards/face/MechanicIconController.h"
#include "match/board/BoardState.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/sequences/SequenceUtils.h"
#include "match/session/GameNetworkManager.h"

using namespace SequenceUtils;

// ---- Applied together with the step before them ----

class StateOnlySequence : public AnimationSequence {
    // Final together with the empty Execute, so a subclass can't bring in a routine of its own;
    // its work belongs in UpdateState.
    bool RequiresCoroutine(const MatchLogAnimationData&) const final { return false; }
    Routine Execute(Ptr<MatchLogAnimationData>, Ref<BoardState>) final { co_return; }
};

// The conductor shows the counts that any item carries; this one carries nothing else.
class SequenceSetHandAndDeckCounts : public StateOnlySequence {
    DESCRIBED(SequenceSetHandAndDeckCounts, AnimationSequence)
    CcgRpc::HistoryType GetHistoryType() const override { return CcgRpc::ACTION_SET_HAND_AND_DECK_COUNTS; }
};
DESCRIBE(SequenceSetHandAndDeckCounts) {}

class SequenceSetCardRareAttribute : public StateOnlySequence {
    DESCRIBED(SequenceSetCardRareAttribute, AnimationSequence)
    CcgRpc::HistoryType GetHistoryType() const override { return CcgRpc::ACTION_SET_CARD_RARE_ATTRIBUTE; }
    void UpdateState(const MatchLogAnimationData& data, BoardState& board) override;
};
DESCRIBE(SequenceSetCardRareAttribute) {}

void SequenceSetCardRareAttribute::UpdateState(const MatchLogAnimationData& data, BoardState& board) {
    for (const CcgRpc::HistoryCard& historyCard : data.ActionData->affected_cards_array()) {
        Ref<Card3D> card = board.FindCardByNetUid(historyCard.card_net_uid());
        // A card without an object on the board can still have a model in the piles, and its
        // attributes must be kept there. Cards known in neither place are skipped.
        Ptr<ClientCard> model =
            card ? card->ClientCard : board.Piles.FindNonVisualClientCard(historyCard.card_net_uid());
        if (!model)
            continue;
        auto icons = card ? card->CardUI->MechanicKeywordIconController : nullptr;
        HistoryUtilities::ForEachAttribute<RareAttributeType>(
            historyCard.affected_rare_attribute_name(), historyCard.affected_rare_attribute_value(),
            [&](RareAttributeType name, int32_t value) {
                // The model is changed first because the icons are filled from it. A
                // VeteranTracker of 0 is stored but leaves the icons alone; from 1 on they are
                // refreshed.
                model->SetRareAttribute(name, value);
                if (icons && name == RareAttributeType::VeteranTracker && value >= 1)
                    icons->SetData(model);
            });
    }
}

class SequenceSetPlayerRareAttribute : public StateOnlySequence {
    DESCRIBED(SequenceSetPlayerRareAttribute, AnimationSequence)
    CcgRpc::HistoryType GetHistoryType() const override { return CcgRpc::ACTION_SET_PLAYER_RARE_ATTRIBUTE; }
    void UpdateState(const MatchLogAnimationData& data, BoardState& board) override;
};
DESCRIBE(SequenceSetPlayerRareAttribute) {}

void SequenceSetPlayerRareAttribute::UpdateState(const MatchLogAnimationData& data, BoardState& board) {
    const CcgRpc::HistoryItem& item = *data.ActionData;
    if (auto player = board.FindAvatarZone(SideOf(item.acting_player_instance_id())))
        player->SetRareAttribute(static_cast<RareAttributeType>(item.player_attribute_name()),
                                 item.player_attribute_value());
    // Texts of cards may show this number.
    if (auto hand = board.FindLane(GameZoneName::Hand, PlayerControllerType::Player)) {
        // Runs whichever player the attribute belongs to, and even if that player has no avatar
        // zone.
        for (const auto& card : hand->AllCards())
            card->RefreshAllVisuals(&board, {.DontRefreshStatus = true});
    }
}

// ---- One frame each ----

// The player may use an announced list once all that came before it has been shown.
SEQUENCE(SequenceCardCommandList, CARD_COMMAND_LIST) {
    const CcgRpc::CardCommandItem& lists = data->ActionData->card_command_item();
    // A list for the opponent is not offered, but the sequence still takes its frame.
    if (lists.has_command_list() &&
        SideOf(data->HeaderContext->acting_player_instance_id()) == PlayerControllerType::Player) {
        board->CommandOffer.SetCommandListReady(lists.command_list().list_uid());
        GameNetworkManager::Instance()->NotifyControlStarted(lists.command_list().list_uid());
    }
    co_await NextFrame();
}

SEQUENCE(SequenceFloatingCards, FLOATING_CARDS) {
    // The action's own update comes first and the header's is the fallback. If both carry one, the
    // header's is ignored because of the break; an item that is null is passed over.
    for (const auto& item : {data->ActionData, data->HeaderContext}) {
        if (item && item->has_floating_cards_update()) {
            board->Highlights.UpdateFloatingCards(item->floating_cards_update());
            break;
        }
    }
    co_await NextFrame();
}

// Does the same work as SequenceFullCardRefresh, for a history type of its own.
SEQUENCE(SequenceEnchantmentsExpired, ACTION_ENCHANTMENTS_EXPIRED) {
    FullCardRefresh(*data, *board);
    co_await NextFrame();
}

SEQUENCE(SequenceFullCardRefresh, ACTION_FULL_CARD_REFRESH) {
    FullCardRefresh(*data, *board);
    co_await NextFrame();
}
