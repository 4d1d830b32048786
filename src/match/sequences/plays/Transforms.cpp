/*
 * Replaces cards on the board with others while an effect covers the change. For a transformation,
 * a helper first sorts the records into old and new cards and puts the new ones where the old one
 * lay; the sequence then plays an effect for each new card and returns the old ones to the pool.
 * For a change of premium look, a replacement is built beside the card, kept in step with it
 * during the effect and put into its slot at the end. Where no effect plays, the card is changed
 * in place.
 */
#include "base/Format.h"
#include "base/Log.h"
#include "cards/MatchCardPool.h"
#include "match/board/BoardState.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"

using namespace SequenceFxUtils;
using namespace SequenceUtils;

// --- New cards take the place of old ones ---

namespace {

// Gathers what the records change before an effect is played. It has to be built before the first
// Take, which may remove the very card whose place it remembers.
struct Transformation {
    Transformation(Ref<BoardState> board, Ref<Card3D> target);

    void Take(const CcgRpc::HistoryCard& record);
    void TakeOld(const CcgRpc::HistoryCard& record, Ref<Card3D> card);
    void MakeNew(const CcgRpc::HistoryCard& record);

    Ref<BoardState> Board;
    // Where and how the transformed card lay.
    std::optional<Vector3> Position;
    Quaternion Rotation;
    // The layout to end with. While the effect plays, a card that lay face down is shown in the
    // Default layout instead.
    CardVisualLayoutType Layout = CardVisualLayoutType::Default;

    // In the order of their records. The sequence pairs them with their effects by index.
    std::vector<Ref<Card3D>> Created;
    std::vector<Ref<Card3D>> Old;
    // A card of a hand, which the effect may show.
    Ref<Card3D> ShownOld;
};

// Without a target Position stays empty, and new cards appear directly in their slots.
Transformation::Transformation(Ref<BoardState> board, Ref<Card3D> target) : Board(board) {
    if (!target)
        return;
    Position = target->Transform().Position();
    Rotation = target->Transform().Rotation();
    Layout = target->CardUI->GetLayoutStyle();
    // Turns the old card over for the effect. Layout keeps BackShowing, so the new cards can be
    // turned back at the end.
    if (Layout == CardVisualLayoutType::BackShowing)
        target->SetLayoutStyle(CardVisualLayoutType::Default);
}

// Sorts a record by two questions: does it go to Purgatory, and does the board have an object for
// it? Yes to both makes an old card, no to both a new one. One that leaves without an object is
// removed from the piles' data only.
void Transformation::Take(const CcgRpc::HistoryCard& record) {
    Ref<Card3D> card = Board->FindCardByNetUid(record.card_net_uid());
    bool leaves = GameZoneType(record.current_position().game_zone_type()) == GameZoneType::Purgatory;
    if (leaves && card) {
        TakeOld(record, card);
    } else if (leaves) {
        // The record is that of an item, which goes with its bearer.
        Board->Piles.RemoveNonVisualClientCard(record.card_net_uid());
    } else if (card) {
        Log::Warning(
            Format("ActionTransformCard history card already exists on the client and isn't being moved to "
                   "purgatory; that's an invalid operation for this action. Net Uid: {0}",
                   record.card_net_uid()));
    } else {
        MakeNew(record);
    }
}

void Transformation::TakeOld(const CcgRpc::HistoryCard& record, Ref<Card3D> card) {
    // Decided while the card is still in its zone. Only the first card from a hand with a full
    // record is kept for showing; a second one goes to Old like the rest.
    bool isShown = !ShownOld && record.is_full_state() && card->ClientCard->GameZoneName == GameZoneName::Hand;
    if (!Board->RemoveAndGetCard(record.card_net_uid()))
        return;
    if (!isShown)
        return Old.push_back(card);
    ShownOld = card;
    // Stays hidden until an effect turns out to have taken it. The record is applied meanwhile, so
    // that the card has its face by then.
    card->Object().SetActive(false);
    card->SetCardAndRefreshVisuals(CreateBestClientCard(record, card, nullptr), Board);
}

void Transformation::MakeNew(const CcgRpc::HistoryCard& record) {
    // A record whose zone has no lane on this board gets no object and so no effect.
    auto zone = Board->FindLane(ZoneOf(record), SideOf(record), LaneOf(record));
    Ref<Card3D> card = zone ? Board->MatchCardPool->GetLaneCard(ZoneOf(record)) : nullptr;
    if (!card)
        return;
    card->ResetScale();
    card->SetLayoutStyle(Layout == CardVisualLayoutType::BackShowing ? CardVisualLayoutType::Default : Layout);
    card->SetCardAndRefreshVisuals(
        CreateBestClientCard(record, nullptr, Board->Piles.FindNonVisualClientCard(record.card_net_uid())), Board);
    // The lane assigns the slot at once and tells where it is, but the card starts at the old
    // card's place if there was one. The sequence ends the animating state later.
    Vector3 slot = zone->AddCardAnimating(card, record.current_position().position_index());
    card->Transform().SetPosition(Position.value_or(slot));
    card->Transform().SetRotation(Rotation);
    card->Object().SetActive(true);
    Created.push_back(card);
}

}  // namespace

SEQUENCE(SequenceTransformCard, ACTION_TRANSFORM_CARD) {
    // Reads the target's place and layout before the loop below can take it off the board.
    Transformation change(board, board->FindCardByNetUid(data->ActionData->target_card_net_uid()));
    for (const CcgRpc::HistoryCard& record : data->ActionData->affected_cards_array())
        change.Take(record);

    PlayerControllerType owner = SideOf(data->HeaderContext->acting_player_instance_id());
    // An old card from the hand is itself the source of the effects. Otherwise it is the acting
    // card, which may not be found.
    Ref<Card3D> source =
        change.ShownOld ? change.ShownOld : board->FindCardByNetUid(data->HeaderContext->actor_card_net_uid());
    auto repeats = NewRepeatHandle();
    // All loads are requested before the first is awaited, and effects[i] belongs to Created[i].
    std::vector<Ptr<FxDefinitionLoadResult>> effects;
    for (Ref<Card3D> card : change.Created)
        effects.push_back(LoadCardFx(board, FindFxDefinition(*data), ModelOf(source), card->ClientCard, {}, repeats));

    for (size_t i = 0; i < effects.size(); i++) {
        co_await effects[i];
        if (Ref<VisualDirector> effect = effects[i]->Visual) {
            effect->SetData(board, owner, source, change.Created[i]);
            effect->Play();
            // An effect that has no use for the old card has not taken it.
            if (change.ShownOld && change.ShownOld->Object().IsOrLiesUnder(effect->Object()))
                change.ShownOld->Object().SetActive(true);
        }
    }
    // These go as soon as the effects have been started, while the hand card has to wait for their
    // end because it may lie under one of them.
    for (Ref<Card3D> card : change.Old)
        board->MatchCardPool->ReturnCard(card);
    for (const auto& effect : effects)
        co_await VisualDirector::WaitForComplete(effect->Visual);
    if (change.ShownOld)
        board->MatchCardPool->ReturnCard(change.ShownOld);

    // Ends what MakeNew began: the cards stop counting as animating and get the remembered layout,
    // which turns them face down again if the old card was.
    for (Ref<Card3D> card : change.Created) {
        card->SetAnimating(false);
        card->SetLayoutStyle(change.Layout);
        card->RefreshStatusVisuals();
    }
    board->OnNewCardsCreated();
}

// --- A card gets or loses its premium look ---

static void KeepInStep(FxLoadedData& effect) {
    // Lifts the replacement a little, so that the two cards don't lie in the same plane: with the
    // target at height 2 it is at 2.1.
    constexpr Vector3 JustAbove{0, 0.1f, 0};
    effect.TokenCard->Transform().SetPosition(effect.TargetCard->Transform().Position() + JustAbove);
    Ref<Animator> leader = effect.TargetCard->CardUI->Animator, follower = effect.TokenCard->CardUI->Animator;
    // Takes over both the state and the point reached in it, so that the two cards move alike.
    if (leader && follower)
        follower->Play(leader->Current().Hash, 0, leader->Current().NormalisedTime);
}

// The way without an exchange of objects: the old card stays, and the replacement goes back
// unused. A partial record changes only the premium flag.
static void ChangeInPlace(BoardState& board, FxLoadedData& effect) {
    if (effect.HistoryCard.is_full_state())
        FullCardRefreshSingle(board, effect.HistoryCard);
    else if (auto model = ModelOf(effect.TargetCard))
        model->Premium = effect.HistoryCard.is_premium();
    board.MatchCardPool->ReturnCard(effect.TokenCard);
}

static void Exchange(BoardState& board, FxLoadedData& effect) {
    // The replacement was made a child of the effect before it played. It has to be released
    // before the lane takes it over.
    if (auto director = effect.Visual())
        director->ReleaseProgrammaticCardChildren();
    int32_t netUid = effect.HistoryCard.card_net_uid();
    // Looked up before the removal, after which the card could no longer be found.
    int slot = effect.DestinationLane->FindIndexForCard(netUid);
    // An avatar never leaves its zone.
    if (effect.DestinationLane->RemoveAndRecycleCard(board, netUid))
        effect.DestinationLane->AddCard(effect.TokenCard, slot);
    else
        ChangeInPlace(board, effect);
}

SEQUENCE(SequenceChangePremium, ACTION_CHANGE_PREMIUM) {
    int32_t sourceUid = data->HeaderContext->actor_card_net_uid();
    FxSeries series(board, FindFxDefinition(*data));
    for (const CcgRpc::HistoryCard& record : data->ActionData->affected_cards_array()) {
        Ref<Card3D> target = board->FindCardByNetUid(record.card_net_uid());
        // With no card to play on, the record is only applied to the data.
        if (!ModelOf(target)) {
            FullCardRefreshSingle(*board, record);
            continue;
        }
        Ref<Card3D> replacement = board->MatchCardPool->GetLaneCard(target->ClientCard->GameZoneName);
        Ptr<ClientCard> model = CreateBestClientCard(record, target, nullptr);
        // Set separately, so that the look follows the record whichever model was chosen above.
        model->Premium = record.is_premium();
        replacement->SetLayoutStyle(target->CardUI->GetLayoutStyle());
        replacement->Transform().SetRotation(target->Transform().Rotation());
        // Awaited, so that the replacement is complete before an effect can show it.
        co_await replacement->SetCardAndRefreshVisuals(model, board);

        auto loaded = series.Load(FindModel(*board, sourceUid), target->ClientCard);
        co_await loaded;
        // TargetCard is the card that lies there now and TokenCard the one to replace it. The lane
        // is found here, while the old card is still in it, and Exchange relies on it later.
        co_await series.PlayLoadedFxIndividual({
            .LoadResult = loaded,
            .HistoryCard = record,
            .SourceCard = board->FindCardByNetUid(sourceUid),
            .TargetCard = target,
            .TokenCard = replacement,
            .DestinationLane = board->FindGameZoneWithCard(target),
            .OnEachPrePlay =
                [board](FxLoadedData& effect) {
                    effect.Visual()->SetData(board, SideOf(effect.HistoryCard), effect.SourceCard, effect.TargetCard);
                    effect.Visual()->AddProgrammaticCardChild(effect.TokenCard);
                },
            .OnEachStartPlay = [](FxLoadedData& effect) { effect.TokenCard->Object().SetActive(true); },
            .OnEachUpdate = &KeepInStep,
            .OnEachComplete = [board](FxLoadedData& effect) { Exchange(*board, effect); },
            .OnNonFxExecute = [board](FxLoadedData& effect) { ChangeInPlace(*board, effect); },
        });
    }
    co_await series.WaitForAll();
}
