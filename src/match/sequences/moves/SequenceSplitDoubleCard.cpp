/*
 * Splits one card into the cards named by the item. The whole card plays its split effect and goes
 * back to the pool, and its last position becomes the start of the halves. Each half bound for a
 * hand gets an object and joins that hand; one bound for the discard pile is only a model there.
 * If exactly two reach a hand, a shared effect moves them, and at the end each is set on its final
 * place.
 */
#include "cards/Card3D.h"
#include "cards/MatchCardPool.h"
#include "match/board/BoardState.h"
#include "match/board/effects/VisualDirector.h"
#include "match/hud/MatchUI.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"

using CcgRpc::HistoryCard;
using namespace SequenceFxUtils;
using namespace SequenceUtils;

namespace {

struct Half {
    Ref<Card3D> Card;
    Ref<IClientGameZone> Hand;
    // Has to be awaited before the card is made visible, so that it appears with its finished
    // look.
    RoutineHandle Showing;

    // Asks the hand anew on each call, as the place can shift when the other half joins. The card
    // must already be in the hand.
    Vector3 Place() const { return Hand->FindCardPosition(Card->NetUid().Id); }
};

// The half has no card of its own when it doesn't go to a hand.
Half MakeHalf(BoardState& board, const HistoryCard& historyCard, const Vector3& start) {
    if (!historyCard.has_current_position()) {
        Log::Error("Could not determine card owner for split double sequence");
        return {};
    }
    const GameZoneName zone = ZoneOf(historyCard);
    auto model = CreateClientCard(historyCard);
    if (zone == GameZoneName::Cemetery) {
        // The model is added straight to the pile, so the display has to be updated here too.
        board.Piles.Graveyard(SideOf(historyCard)).push_back(model);
        board.MatchUI->UpdateGraveyards(board.Piles.PlayerGraveyard, board.Piles.OpponentGraveyard);
        return {};
    }
    if (zone != GameZoneName::Hand) {
        Log::Error(Format("Trying to split double card in invalid zone {0}", zone));
        return {};
    }

    auto hand = board.FindLane(zone, SideOf(historyCard));
    auto card = hand ? board.MatchCardPool->GetLaneCard(zone) : nullptr;
    if (!card)
        return {};
    // An object from the pool may still have the transform of its last use. The reset comes first,
    // or it would undo the start position.
    card->ResetTransform();
    card->Transform().SetPosition(start);
    return {card, hand, ShowInHand(*card, model, board)};
}

}  // namespace

// A double card breaks apart, and its halves become cards of their own.
SEQUENCE(SequenceSplitDoubleCard, ACTION_SPLIT_DOUBLE_CARD) {
    constexpr CardFxAction DefaultSplitFx_ = CardFxAction::SplitDoubleCard;
    constexpr CardFxAction DefaultSplitMoveFx_ = CardFxAction::SplitDoubleCardMove;
    const CcgRpc::HistoryItem& item = *data->ActionData;
    const PlayerControllerType owner = SideOf(item.acting_player_instance_id());
    Vector3 start;
    if (Ref<Card3D> whole = board->RemoveAndGetCard(item.actor_card_net_uid())) {
        // The item's own effect comes first, then the one for the card, which falls back to the
        // default.
        auto split = FindFxDefinition(*data);
        if (!split)
            split = FindOverrideOrDefaultFxDefinition(whole->ClientCard->BaseCard.Get(), DefaultSplitFx_);
        co_await PlayFx(board, {.Definition = split, .Owner = owner, .Source = whole});
        // Read after the effect, which may have moved the card, and before the pool takes the
        // object back.
        start = whole->Transform().Position();
        board->MatchCardPool->ReturnCard(whole);
    } else {
        // Without an object only a model can be left in the piles, and it must go as well, since
        // the halves replace it.
        board->Piles.RemoveNonVisualClientCard(item.actor_card_net_uid());
    }

    std::vector<Half> halves;
    for (const HistoryCard& historyCard : item.affected_cards_array()) {
        const Half half = MakeHalf(*board, historyCard, start);
        if (!half.Card)
            continue;
        co_await half.Showing;
        half.Hand->AddCardAnimating(half.Card, historyCard.current_position().position_index());
        half.Card->Object().SetActive(true);
        halves.push_back(half);
    }
    // The effect needs both halves, one at each end. A single half skips it and is put in place by
    // the loop below.
    if (halves.size() == 2) {
        auto aim = [&](VisualDirector& director) {
            director.SetData(board, owner, halves[0].Card, halves[1].Card);
            // The ends are the places in the hand, not where the objects are now, since the halves
            // came in from the start position.
            director.SetPosition(VisualDirectorPosition::Target, halves[0].Place());
            director.SetPosition(VisualDirectorPosition::ProgrammaticStart, halves[1].Place());
        };
        co_await PlayFx(board, {.Definition = SequenceDataLookup::FindDefaultFxDefinition(DefaultSplitMoveFx_),
                                .Owner = owner,
                                .Source = halves[0].Card,
                                .Aim = aim});
    }
    // Runs with or without the effect, so that no half stays off its place or marked as animating.
    for (const Half& half : halves) {
        half.Card->Transform().SetPosition(half.Place());
        half.Card->SetAnimating(false);
    }
    board->OnNewCardsCreated();
}
