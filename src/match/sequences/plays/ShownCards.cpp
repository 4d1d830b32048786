/*
 * Plays effects that show cards from decks and discard piles, or make hidden cards on the board
 * known. A card without an object on the board gets one from the pool through BorrowCard and stays
 * inactive until its effect starts and turns it on. Such an object has to go back to the pool,
 * either after an awaited PlayFx or in a callback of an FxSeries. Sequences that use a series wait
 * for all of it before they end.
 */
#include "base/Log.h"
#include "cards/MatchCardPool.h"
#include "match/board/BoardState.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"

using namespace SequenceFxUtils;
using namespace SequenceUtils;

// Inactive, and in no zone: the caller gives it back.
static Ref<Card3D> BorrowCard(Ref<BoardState> board, Ptr<ClientCard> model, GameZoneName pile) {
    Ref<Card3D> card = board->MatchCardPool->GetLaneCard(pile);
    // The owner has to be read before the model is moved into the card below.
    card->Transform().SetPosition(board->FindLocatorPosition(pile, SideOf(model->OwnerNetId)));
    card->SetLayoutStyle(CardVisualLayoutType::Default);
    card->SetCardAndRefreshVisuals(std::move(model), board);
    return card;
}

// --- Cards of a deck are shown to both players ---

SEQUENCE(SequenceRevealCard, ACTION_REVEAL_CARD) {
    std::vector<Ref<Card3D>> cards;
    for (const CcgRpc::HistoryCard& record : data->ActionData->affected_cards_array())
        cards.push_back(BorrowCard(board, CreateClientCard(record), GameZoneName::Deck));

    // Made outside the loop, because all plays of this item share it.
    auto repeats = NewRepeatHandle();
    // One card at a time: the effect is awaited to its end and the card given back before the next
    // one appears.
    for (Ref<Card3D> card : cards) {
        co_await PlayFx(board, {.Definition = FindFxDefinition(*data),
                                .Owner = SideOf(card->OwnerNetId),
                                .Source = card,
                                .Repeats = repeats,
                                .OnStart = [&](auto&) { card->Object().SetActive(true); }});
        board->MatchCardPool->ReturnCard(card);
    }
}

// --- Hidden cards on the board become known ---

SEQUENCE(SequenceRevealHidden, ACTION_REVEAL_HIDDEN) {
    // Used both when an effect starts and when there is none to play. A model without BaseCard is
    // still unknown, so a full record fills it in. With a known model or a partial record only the
    // flag is copied, and without a model nothing happens.
    auto reveal = [board](FxLoadedData& effect) {
        auto model = ModelOf(effect.TargetCard);
        if (model && !model->BaseCard && effect.HistoryCard.is_full_state())
            FullCardRefreshSingle(*board, effect.HistoryCard);
        else if (model)
            model->IsRevealed = effect.HistoryCard.isrevealed();
    };
    Ref<Card3D> source = board->FindCardByNetUid(data->HeaderContext->actor_card_net_uid());
    FxSeries series(board, FindFxDefinition(*data));

    for (const CcgRpc::HistoryCard& record : data->ActionData->affected_cards_array()) {
        Ref<Card3D> target = board->FindCardByNetUid(record.card_net_uid());
        // Without an acting card, the revealed one chooses the effect's variant.
        auto sourceModel = source ? source->ClientCard : board->Piles.FindNonVisualClientCard(record.card_net_uid());
        auto loaded = series.Load(sourceModel, ModelOf(target));
        co_await loaded;
        co_await series.PlayLoadedFxIndividual({
            .LoadResult = loaded,
            .HistoryCard = record,
            .SourceCard = source,
            .TargetCard = target,
            .OnEachStartPlay = reveal,
            .OnNonFxExecute = reveal,
        });
    }
    // The full refresh waits for the effects, so that it doesn't change cards while they are still
    // playing.
    co_await series.WaitForAll();
    FullCardRefresh(*data, *board);
}

// --- A card of each side is shown, side by side ---

SEQUENCE(SequencePrepDodudod, ACTION_PREP_TARVOLEN) {
    int32_t actingPlayer = data->HeaderContext->acting_player_instance_id();
    // As the acting player sees them.
    Ref<Card3D> mine, theirs;
    for (const CcgRpc::HistoryCard& record : data->ActionData->affected_cards_array()) {
        // The other player is not told which they are.
        if (record.card_id() == UniqueResourceId::InvalidResourceId_)
            continue;
        // A reference, so that the lines below fill the chosen place. If one side has two known
        // records, the first card is recycled and the second is the one shown.
        Ref<Card3D>& card = record.current_position().owning_player_uid() == actingPlayer ? mine : theirs;
        RecycleCard(*board, card);
        card = BorrowCard(board, CreateClientCard(record), GameZoneName::Deck);
    }
    // From here on one of the two may still be missing, which is why the start callback checks
    // each.
    if (!mine && !theirs)
        co_return;
    co_await PlayFx(board,
                    {.Definition = FindFxDefinition(*data),
                     .SourceModel = ModelOf(board->FindCardByNetUid(data->ActionData->actor_card_net_uid())),
                     .Aim = [&](VisualDirector& effect) { effect.SetData(board, SideOf(actingPlayer), mine, theirs); },
                     .OnStart =
                         [&](auto&) {
                             for (Ref<Card3D> card : {mine, theirs}) {
                                 if (card)
                                     card->Object().SetActive(true);
                             }
                         }});
    RecycleCard(*board, mine);
    RecycleCard(*board, theirs);
}

// --- Cards of a discard pile are consumed ---

MERGED_SEQUENCE(SequenceActionConsume, ACTION_CONSUME) {
    if (!data->ActionData)
        co_return;
    PlayerControllerType owner = SideOf(data->ActionData->acting_player_instance_id());
    Ref<Card3D> consumer =
        data->HeaderContext ? board->FindCardByNetUid(data->HeaderContext->actor_card_net_uid()) : nullptr;
    // Runs when the effect completes or when there is none to play, so that the borrowed card goes
    // back either way.
    auto giveBack = [board](FxLoadedData& effect) { RecycleCard(*board, effect.TargetCard); };
    FxSeries series(board, FindFxDefinition(*data));

    for (const CcgRpc::HistoryCard& record : data->ActionData->affected_cards_array()) {
        // BorrowCard needs an owner to find the pile's place, and this record can't tell it. The
        // remaining records are still played.
        if (!record.has_current_position()) {
            Log::Error("Could not determine the owner of a consumed card. It is not shown.");
            continue;
        }
        // The card leaves the pile's data here, before its effect plays. The removed model is
        // handed on as a candidate for the new one.
        auto model =
            CreateBestClientCard(record, nullptr, board->Piles.RemoveNonVisualClientCard(record.card_net_uid()));
        Ref<Card3D> consumed = BorrowCard(board, model, GameZoneName::Cemetery);
        // Holds the effect back until the art is there, so that the card isn't turned on half
        // loaded.
        co_await WaitUntil([consumed] { return !consumed->IsCardArtLoading(); });

        auto loaded = series.Load(ModelOf(consumer), model);
        co_await loaded;
        // The effect runs from the consumer to the consumed card. When no consumer is found on the
        // board, the acting player's avatar stands in as the source.
        co_await series.PlayLoadedFxIndividual({
            .LoadResult = loaded,
            .TargetCard = consumed,
            .OnEachPrePlay =
                [=](FxLoadedData& effect) {
                    // What an action consumes goes to its player.
                    effect.Visual()->SetData(board, owner, consumer ? consumer : board->FindAvatar(owner), consumed);
                },
            .OnEachStartPlay = [consumed](auto&) { consumed->Object().SetActive(true); },
            .OnEachComplete = giveBack,
            .OnNonFxExecute = giveBack,
        });
    }
    // Cards are given back in callbacks, so the item must not end before the effects have.
    co_await series.WaitForAll();
}
