/*
 * Plays the history's items that move, discard, burn, banish or rearrange cards, each body serving
 * one kind of action. General moves and burned draws go through `CardMoves`, which prepares the
 * cards one after another and then plays them together. The others work on the board directly:
 * they put models into the piles, or take a card object, wait for its effect and give it back to
 * the pool. Board-wide updates, such as deck counts and discard piles, follow once the cards are
 * done.
 */
#include "base/StableSort.h"
#include "cards/Card3D.h"
#include "cards/MatchCardPool.h"
#include "config/GameManager.h"
#include "match/board/BoardState.h"
#include "match/board/effects/VisualDirector.h"
#include "match/hud/MatchUI.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"
#include "match/sequences/moves/CardMoves.h"

using CcgRpc::HistoryCard;
using namespace SequenceFxUtils;
using namespace SequenceUtils;

// Every change of zone that is no play: draws, deaths, returns, prophecies.
MERGED_SEQUENCE(SequenceMoveCards, ACTION_MOVE_CARDS) {
    board->DeadCardCache.clear();
    CardMoves moves(data, board);
    for (const HistoryCard& card : data->ActionData->affected_cards_array())
        co_await moves.Prepare(card);
    co_await moves.Play();
    // Must stay behind the moves: while draws are prepared, the item's deck counts are compared
    // with the old ones to find the deck that a card leaves.
    SetPlayerDeckCardCounts(*data, *board);
    board->OnNewCardsCreated();
    board->Highlights.UpdateHighlightedCards();
}

// Nothing in the history names it: draws are moves, which show them by themselves.
SEQUENCE(SequenceDrawCard, ACTION_FIRST) {
    Log::Warning("SequenceDrawCards is being executed directly. That should never happen.");
    co_await NextFrame();
}

SEQUENCE(SequenceShuffleCards, ACTION_SHUFFLE_CARDS) {
    // Only an effect of its own is played: that of the event around it would flash in the middle of the board, once for
    // each card of the deck.
    if (data->ActionData->asset_hash() != CardFxRelationData::InvalidAssetHash_)
        co_await PlayCardFx(board, data);
}

SEQUENCE(SequencePreDestroy, ACTION_PRE_DESTROY) {
    // As with shuffling, an item without a hash of its own passes with no effect and no wait.
    if (data->ActionData->asset_hash() != CardFxRelationData::InvalidAssetHash_)
        co_await PlayCardFx(board, data);
}

SEQUENCE(SequenceAddToDiscard, ACTION_ADD_TO_DISCARD) {
    board->DeadCardCache.clear();
    // Only models go into the piles; no object on the board is touched. The display is refreshed
    // once, after the last card.
    for (const HistoryCard& card : data->ActionData->affected_cards_array())
        board->Piles.Discard(CreateClientCard(card), SideOf(card));
    board->Piles.UpdateDirtyGraveyardUi();
    // Nothing above is awaited, so this keeps the body a coroutine.
    co_return;
}

SEQUENCE(SequenceActionDrawHandFull, ACTION_DRAW_HAND_FULL) {
    if (!data->ActionData)
        co_return Log::Error("ActionData for SequenceActionDrawHandFull is null");
    // One object for the whole item, since it collects the entries that the single `Play` below
    // lets go together.
    CardMoves moves(data, board);
    for (const HistoryCard& card : data->ActionData->affected_cards_array())
        co_await moves.PrepareBurning(card);
    co_await moves.Play();
}

// A card that says "out of cards" comes from the deck and falls apart.
SEQUENCE(SequenceEventDeckEmptyDraw, EVENT_DECK_EMPTY_DRAW) {
    const int32_t OutOfCardsId_ = UniqueResourceId::FromName("Out of Cards").Id;
    constexpr const char *OutOfCardsFx_ = "Card_Out_Of_Cards", *DestroyCardFx_ = "card_death";
    const PlayerUniqueId player(data->HeaderContext->acting_player_instance_id());
    const PlayerControllerType side = SideOf(player);
    const auto definition = GameManager::Instance().Config->FindCardById(OutOfCardsId_);
    const auto drawFx = FindFxDefinition(OutOfCardsFx_);
    const auto destroyFx = FindFxDefinition(DestroyCardFx_);
    const auto view = board->FindLane(GameZoneName::View, side);
    // The pool is asked last, only when the definition, both effects and the lane are there, so
    // the exit below never holds a card.
    const auto card =
        definition && drawFx && destroyFx && view ? board->MatchCardPool->GetLaneCard(GameZoneName::Hand) : nullptr;
    if (!card)
        co_return;

    auto model = Make<ClientCard>(definition);
    // The model is built from the definition and not from a history card, so its owner has to be
    // set by hand.
    model->OwnerNetId = player;
    card->SetLayoutStyle(CardVisualLayoutType::Default);
    card->SetCardAndRefreshVisuals(model, board);
    card->Transform().SetPosition(board->FindLocatorPosition(GameZoneName::Deck, side));
    // Together, so that the card doesn't hang in the air until it falls apart.
    const auto draw = LoadCardFx(board, drawFx, nullptr, model), destroy = LoadCardFx(board, destroyFx, nullptr, model);
    // Both loads are already under way, so the wait is that of the slower one: loads of 2 and 3
    // frames take 3, not 5.
    co_await draw;
    co_await destroy;
    if (draw->Visual && destroy->Visual) {
        // Shown only now, with its model, its place on the deck and both effects ready.
        card->Object().SetActive(true);
        draw->Visual->SetData(board, side, card, view->Transform().Position(), view);
        draw->Visual->Play();
        co_await VisualDirector::WaitForComplete(draw->Visual);
        destroy->Visual->SetData(board, side, nullptr, card);
        destroy->Visual->Play();
        co_await VisualDirector::WaitForComplete(destroy->Visual);
    } else if (Ref<VisualDirector> unused = draw->Visual ? draw->Visual : destroy->Visual) {
        // At most one effect was loaded in this branch. It will not be played, so it has to be
        // given up here.
        unused->Discard();
    }
    // Reached with and without the effects, so the card goes back to the pool either way.
    board->MatchCardPool->ReturnCard(card);
}

// Takes one card off the board, plays the effect towards its side's discard pile and recycles the
// object. A card without an object gets one from the pool, lying on the pile it leaves, but only
// if the record has its full state; otherwise it is skipped.
static Routine Banish(Ref<BoardState> board, HistoryCard historyCard, Ptr<CardFxDefinition> definition,
                      RepeatHandle repeats) {
    const PlayerControllerType side = SideOf(historyCard);
    Ref<Card3D> card = board->RemoveAndGetCard(historyCard.card_net_uid());
    auto model =
        CreateBestClientCard(historyCard, card, board->Piles.FindNonVisualClientCard(historyCard.card_net_uid()));
    if (!card) {
        if (!historyCard.is_full_state() || !(card = board->MatchCardPool->GetLaneCard(ZoneOf(historyCard))))
            co_return;
        card->Transform().SetPosition(board->FindLocatorPosition(PileLeftBy(historyCard), side));
        card->SetLayoutStyle(CardVisualLayoutType::Default);
        // Awaited, so that the card has its new look before `aim` makes it visible.
        co_await card->SetCardAndRefreshVisuals(model, board);
    }
    // Capturing by reference is enough: the locals live in this routine's frame, which waits for
    // `PlayFx` to end.
    auto aim = [&](VisualDirector& director) {
        director.SetData(board, side, card, board->FindLocatorPosition(GameZoneName::Cemetery, side));
        card->Object().SetActive(true);
    };
    co_await PlayFx(board, {.Definition = definition, .SourceModel = model, .Repeats = repeats, .Aim = aim});
    RecycleCard(*board, card);
}

SEQUENCE(SequenceActionBanish, ACTION_BANISH) {
    // Leaves before the HUD effects, which would otherwise play for no card.
    if (data->ActionData->affected_cards_array().empty())
        co_return;
    const auto definition = FindFxDefinition(*data);
    PlayHudEffects(*board, definition, SideOf(data->ActionData->acting_player_instance_id()));
    // Made outside the loop so that the effects of all the item's cards share one handle. The
    // cards are banished one after another, since each is awaited.
    const RepeatHandle repeats = NewRepeatHandle();
    for (const HistoryCard& card : data->ActionData->affected_cards_array())
        co_await Banish(board, card, definition, repeats);
}

// Creatures of both lanes change places, without an effect.
SEQUENCE(SequenceVizozIrov, ACTION_GRAND_BALL) {
    struct Creature {
        // Points into the item's own array, so the item has to outlive this list.
        const CcgRpc::HistoryCard* Record;
        Ptr<ClientCard> Model;
        // Empty for a creature that had no object on the board; its new object then stays where
        // the lane puts it.
        std::optional<Vector3> LeavesFrom;
        int Place() const { return Record->current_position().position_index(); }
    };
    std::vector<Creature> creatures;
    // All creatures leave before any is added again, as one may take a place that another still
    // holds. Model and position are read before the object is recycled.
    for (const CcgRpc::HistoryCard& record : data->ActionData->affected_cards_array()) {
        Ref<Card3D> card = board->FindCardByNetUid(record.card_net_uid());
        creatures.push_back({&record, CreateBestClientCard(record, card, nullptr),
                             card ? std::optional(card->Transform().Position()) : std::nullopt});
        RecycleCard3D(*board, card);
    }
    // A lane has no gaps, so each is filled from its first place on.
    StableSort(creatures, [](const auto& a, const auto& b) { return a.Place() < b.Place(); });
    // Both lanes are sorted together, which still fills each in rising order. Places 1 and 0 in
    // one lane and 1 and 0 in the other are added as 0, 0, 1, 1.
    for (const Creature& creature : creatures) {
        auto card = board->AddNewCardToZone(creature.Model, creature.Place(), GameZoneName::CreatureBoard,
                                            SideOf(*creature.Record), LaneOf(*creature.Record));
        // The lane lets it glide to its place. An object from the pool lies where another creature was.
        if (card && creature.LeavesFrom)
            card->Transform().SetPosition(*creature.LeavesFrom);
    }
    co_await NextFrame();
}
