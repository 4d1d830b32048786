/*
 * Shows items that reach a creature through an effect, either newly equipped or handed over by
 * another creature. Who bears an item is recorded in board->Piles, and both sequences read the old
 * owner there before they change anything. Objects for items without one come from the
 * MatchCardPool, and those used for a handover go back once the item has arrived. Both end by
 * bringing the surrounding display up to date.
 */
#include <ranges>

#include "base/Lists.h"
#include "base/Log.h"
#include "cards/MatchCardPool.h"
#include "match/board/BoardState.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"

using namespace SequenceFxUtils;
using namespace SequenceUtils;

// The last one with that net uid, or none.
static const CcgRpc::HistoryCard* FindRecord(const CcgRpc::HistoryItem& action, int32_t netUid) {
    // Searched from the end, so of two records with uid 7 the later one is found. The pointer
    // leads into the action and must not outlive it.
    auto records = std::views::reverse(action.affected_cards_array());
    return Lists::Find(records, netUid, &CcgRpc::HistoryCard::card_net_uid);
}

// --- An effect hands a creature an item ---

static const CcgRpc::HistoryCard* FindBearerRecord(const CcgRpc::HistoryItem& equip) {
    if (const auto* bearer = FindRecord(equip, equip.target_card_net_uid()))
        return bearer;
    // A lone record stands for the bearer only if no target is named. With a named target that has
    // no record the answer is null, and the item is not played.
    const bool isOnlyRecord = equip.target_card_net_uid() == 0 && equip.affected_cards_array_size() == 1;
    return isOnlyRecord ? &equip.affected_cards_array(0) : nullptr;
}

// Takes the item out of the piles. `shown` is its object, if it has one.
static Ptr<ClientCard> TakeItemModel(BoardState& board, const CcgRpc::HistoryItem& equip, Ref<Card3D> shown) {
    const int32_t netUid = equip.actor_card_net_uid();
    // An item without an object is taken out of the piles by this call, so it must run only once
    // for each equip.
    auto model = shown ? shown->ClientCard : board.Piles.RemoveNonVisualClientCard(netUid);
    const auto* record = FindRecord(equip, netUid);
    // The record is used only if there is no model or the model lacks its base card. Otherwise the
    // known model is kept.
    return record && (!model || !model->BaseCard) ? CreateClientCard(*record) : model;
}

SEQUENCE(SequenceCardEquip, ACTION_EQUIP_CARD) {
    if (!data->ActionData) {
        Log::Error("Card play sequence has null action data");
        co_return;
    }
    const CcgRpc::HistoryItem& action = *data->ActionData;
    int32_t itemUid = action.actor_card_net_uid(), bearerUid = action.target_card_net_uid();
    const CcgRpc::HistoryCard* bearer = FindBearerRecord(action);
    // The item may already be with this bearer. Then only the bearer's numbers are updated, and
    // nothing flies a second time.
    if (bearerUid != 0 && board->Piles.GetItemOwner(CardNetUid(itemUid)).Id == bearerUid) {
        if (auto card = board->FindCardByNetUid(bearerUid); card && bearer)
            UpdateModifiedAttributes(*board, *data, card, *bearer);
        co_return;
    }

    // Comes before TakeItemModel, which searches the piles only if no object was found here.
    Ref<Card3D> item = board->RemoveAndGetCard(itemUid);
    Ptr<ClientCard> model = TakeItemModel(*board, action, item);
    if (!item && model) {
        // An item that had no object gets one for the zone of its model, and it appears at the
        // bearer if that is on the board.
        item = board->MatchCardPool->GetLaneCard(model->GameZoneName);
        if (auto card = bearer ? board->FindCardByNetUid(bearer->card_net_uid()) : nullptr)
            item->Transform().SetPosition(card->Transform().Position());
    }
    // Needed for a new object and for one whose model TakeItemModel has replaced. An object that
    // already shows the model is left alone.
    if (item && item->ClientCard != model) {
        item->SetLayoutStyle(CardVisualLayoutType::Default);
        co_await item->SetCardAndRefreshVisuals(model, board);
    }

    if (bearer) {
        co_await PlayNewItem(data, item, *bearer, board);
    } else {
        // An empty list ends quietly. The error is for records among which no bearer could be
        // found.
        if (!action.affected_cards_array().empty())
            Log::Error("Cannot play item. Null HistoryCard");
        RecycleCard(*board, item);
    }
    board->Piles.UpdateDirtyGraveyardUi();
    SetPlayerDeckCardCounts(*data, *board);
}

// --- Items go from one creature to another ---

// Each item belongs to the next creature in the list.
static void AssignBearersByOrder(BoardState& board, const CcgRpc::HistoryItem& action) {
    // Reads the list backwards to know the creature before its items. For item A, item B, creature
    // X, item C, creature Y it goes: Y, C to Y, X, B to X, A to X.
    CardNetUid bearer;
    for (const CcgRpc::HistoryCard& record : std::views::reverse(action.affected_cards_array())) {
        // The owner's uid serves only as a mark here: 0 is a creature, another number an item. The
        // bearer comes from the order.
        if (record.item_owner_net_uid() == 0)
            bearer = CardNetUid(record.card_net_uid());
        else
            board.Piles.UpdateItemOwner(record, bearer);
    }
}

SEQUENCE(SequenceGainItems, ACTION_GAIN_ITEMS) {
    if (!data->ActionData || data->ActionData->affected_cards_array().empty())
        co_return;
    // Used with and without an effect, so the owner changes and the object returns to the pool in
    // either case. Until then the item still counts as the old bearer's.
    auto handOver = [board](FxLoadedData& effect) {
        board->Piles.UpdateItemOwner(effect.HistoryCard, CardNetUid(effect.HistoryCard.item_owner_net_uid()));
        board->MatchCardPool->ReturnCard(effect.SourceCard);
    };
    FxSeries series(board, FindFxDefinition(*data));
    bool hasMovedAny = false;

    for (const CcgRpc::HistoryCard& record : data->ActionData->affected_cards_array()) {
        Ref<Card3D> newBearer = board->FindCardByNetUid(record.item_owner_net_uid());
        // The old bearer is known only from the piles, so it has to be read before handOver writes
        // the new one.
        Ref<Card3D> oldBearer =
            board->FindCardByNetUid(board->Piles.GetItemOwner(CardNetUid(record.card_net_uid())).Id);
        if (!newBearer || !oldBearer)
            continue;
        hasMovedAny = true;
        // A temporary object that exists only for the flight from the old bearer to the new.
        Ref<Card3D> item = board->MatchCardPool->GetLaneCard(ZoneOf(record));
        item->Transform().SetPosition(oldBearer->Transform().Position());
        item->SetLayoutStyle(CardVisualLayoutType::Default);
        co_await item->SetCardAndRefreshVisuals(CreateClientCard(record), board);

        auto loaded = series.Load(item->ClientCard, newBearer->ClientCard);
        co_await loaded;
        co_await series.PlayLoadedFxIndividual({
            .LoadResult = loaded,
            .HistoryCard = record,
            .SourceCard = item,
            .TargetCard = newBearer,
            .OnEachStartPlay = [](FxLoadedData& effect) { effect.SourceCard->Object().SetActive(true); },
            .OnEachComplete = handOver,
            .OnNonFxExecute = handOver,
        });
    }
    co_await series.WaitForAll();
    // Only if no record had both creatures on the board. A single item that was shown is enough to
    // leave out this way of assigning.
    if (!hasMovedAny)
        AssignBearersByOrder(*board, *data->ActionData);
    // Comes after WaitForAll, when the handovers have been made, so that the cards are drawn with
    // their new owners.
    FullCardRefresh(*data, *board);
}
