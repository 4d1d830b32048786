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
    auto records = std::views::reverse(action.affected_cards_array());
    return Lists::Find(records, netUid, &CcgRpc::HistoryCard::card_net_uid);
}

// --- An effect hands a creature an item ---

SEQUENCE(SequenceCardEquip, ACTION_EQUIP_CARD);

Routine SequenceCardEquip::Execute(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    if (!data->ActionData) {
        Log::Error("Card play sequence has null action data");
        co_return;
    }
    const CcgRpc::HistoryItem& action = *data->ActionData;
    int32_t itemUid = action.actor_card_net_uid(), bearerUid = action.target_card_net_uid();
    const CcgRpc::HistoryCard* bearer = FindRecord(action, bearerUid);
    if (!bearer && bearerUid == 0 && action.affected_cards_array_size() == 1)
        bearer = &action.affected_cards_array(0);

    if (bearerUid != 0 && board->Piles.GetItemOwner(CardNetUid(itemUid)).Id == bearerUid) {
        if (auto card = board->FindCardByNetUid(bearerUid); card && bearer)
            UpdateModifiedAttributes(*board, *data, card, *bearer);
        co_return;
    }

    Ref<Card3D> item = board->RemoveAndGetCard(itemUid);
    Ptr<ClientCard> model = item ? item->ClientCard : board->Piles.RemoveNonVisualClientCard(itemUid);
    if (const auto* record = FindRecord(action, itemUid); record && (!model || !model->BaseCard))
        model = CreateClientCard(*record);
    if (!item && model) {
        item = board->MatchCardPool->GetLaneCard(model->GameZoneName);
        if (auto card = bearer ? board->FindCardByNetUid(bearer->card_net_uid()) : nullptr)
            item->Transform().SetPosition(card->Transform().Position());
    }
    if (item && item->ClientCard != model) {
        item->SetLayoutStyle(CardVisualLayoutType::Default);
        co_await item->SetCardAndRefreshVisuals(model, board);
    }

    if (bearer) {
        co_await PlayNewItem(data, item, *bearer, board);
    } else {
        if (!action.affected_cards_array().empty())
            Log::Error("Cannot play item. Null HistoryCard");
        RecycleCard(*board, item);
    }
    board->Piles.UpdateDirtyGraveyardUi();
    SetPlayerDeckCardCounts(*data, *board);
}

// --- Items go from one creature to another ---

SEQUENCE(SequenceGainItems, ACTION_GAIN_ITEMS);

// Each item belongs to the next creature in the list.
static void AssignBearersByOrder(BoardState& board, const CcgRpc::HistoryItem& action) {
    CardNetUid bearer;
    for (const CcgRpc::HistoryCard& record : std::views::reverse(action.affected_cards_array())) {
        if (record.item_owner_net_uid() == 0)
            bearer = CardNetUid(record.card_net_uid());
        else
            board.Piles.UpdateItemOwner(record, bearer);
    }
}

Routine SequenceGainItems::Execute(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    if (!data->ActionData || data->ActionData->affected_cards_array().empty())
        co_return;
    auto handOver = [board](FxLoadedData& effect) {
        board->Piles.UpdateItemOwner(effect.HistoryCard, CardNetUid(effect.HistoryCard.item_owner_net_uid()));
        board->MatchCardPool->ReturnCard(effect.SourceCard);
    };
    FxSeries series(board);
    bool hasMovedAny = false;

    for (const CcgRpc::HistoryCard& record : data->ActionData->affected_cards_array()) {
        Ref<Card3D> newBearer = board->FindCardByNetUid(record.item_owner_net_uid());
        Ref<Card3D> oldBearer =
            board->FindCardByNetUid(board->Piles.GetItemOwner(CardNetUid(record.card_net_uid())).Id);
        if (!newBearer || !oldBearer)
            continue;
        hasMovedAny = true;
        Ref<Card3D> item = board->MatchCardPool->GetLaneCard(ZoneOf(record));
        item->Transform().SetPosition(oldBearer->Transform().Position());
        item->SetLayoutStyle(CardVisualLayoutType::Default);
        co_await item->SetCardAndRefreshVisuals(CreateClientCard(record), board);

        auto loaded =
            LoadCardFx(board, FindFxDefinition(*data), item->ClientCard, newBearer->ClientCard, {}, series.Repeats);
        co_await loaded;
        co_await series.PlayLoadedFxIndividual({
            .LoadResult = loaded,
            .HistoryCard = record,
            .SourceCard = item,
            .TargetCard = newBearer,
            .OnEachPrePlay =
                [board](FxLoadedData& effect) {
                    effect.Visual()->SetData(board, SideOf(effect.HistoryCard), effect.SourceCard, effect.TargetCard);
                },
            .OnEachStartPlay = [](FxLoadedData& effect) { effect.SourceCard->Object().SetActive(true); },
            .OnEachComplete = handOver,
            .OnNonFxExecute = handOver,
        });
    }
    co_await series.WaitForAll();
    if (!hasMovedAny)
        AssignBearersByOrder(*board, *data->ActionData);
    FullCardRefresh(*data, *board);
}
