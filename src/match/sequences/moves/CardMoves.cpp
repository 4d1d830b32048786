/*
 * Turns the records of one action into flights and other effects of cards, and plays them as one
 * group. `Prepare` picks a method by the zone that the record names, and most of these methods
 * take the card from its old place, load an effect and add an entry with callbacks to `_entries`.
 * `Play` sorts the entries, plays them and leaves the list empty, so each `Prepare` has to be
 * complete before it. The callbacks hold copies, since the preparing routine has ended when they
 * run. Piles marked dirty on the way are redrawn when a flight starts, or at the end.
 */
#include "match/sequences/moves/CardMoves.h"

#include "base/Lists.h"
#include "cards/Card3D.h"
#include "cards/MatchCardPool.h"
#include "match/board/BoardState.h"
#include "match/board/effects/VisualDirector.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/board/zones/GameBoardLane.h"
#include "match/sequences/SequenceUtils.h"

using CcgRpc::HistoryCard;
using namespace SequenceFxUtils;
using namespace SequenceUtils;

namespace {

// With these effects each card stays in its lane until it is its turn to fly to the deck.
constexpr uint32_t BoardToDeckRepeatableFx[] = {0x477F536A, 0xF78B446B};
// Effects that may stand in for the usual draw. No name in the content hashes to one of them yet.
constexpr uint32_t DrawFx[] = {0xA431D799, 0xE19498FD, 0x8E66E402, 0xC3A73FE7, 0x65787A7A};
constexpr uint32_t OpponentDrawFx = 0x03BA9EB7;

bool AllowsDrawFx(PlayerControllerType side, uint32_t assetHash) {
    // The hashes in the list pass for both sides, the last one only when the opponent draws.
    return std::ranges::count(DrawFx, assetHash) > 0 ||
           (side == PlayerControllerType::Opponent && assetHash == OpponentDrawFx);
}

FxVariantTestOverrides Between(GameZoneName from, GameZoneName to, bool isRevealed = false) {
    return {.IsMoveZoneEffect = true, .MoveFromZone = from, .MoveToZone = to, .ForceRevealed = isRevealed};
}

// The layout is set before the model, so that the refresh already fills the right one. Preparing
// routines await the handle; callbacks can't wait and let it run.
RoutineHandle ShowFor(GameZoneName zone, Card3D& card, Ptr<ClientCard> model, Ref<BoardState> board) {
    const bool isWhole = zone == GameZoneName::Hand || zone == GameZoneName::View || zone == GameZoneName::Deck;
    card.SetLayoutStyle(isWhole ? CardVisualLayoutType::Default : CardVisualLayoutType::Board);
    return card.SetCardAndRefreshVisuals(std::move(model), board);
}

// Looks through both sides, since a card may lie in a pile other than that of the side in its
// record. It only finds the model and leaves it in the pile.
Ptr<ClientCard> FindDiscarded(BoardState& board, int32_t netUid) {
    for (PlayerControllerType side : BothPlayers) {
        auto isWanted = [&](const Ptr<ClientCard>& model) { return model->NetUid.Id == netUid; };
        if (auto model = Lists::FindIf(board.Piles.Graveyard(side), isWanted))
            return model;
    }
    return nullptr;
}

// Places are told as they are when all cards have arrived, so each zone has to be entered by rising place.
void SortArrivals(std::vector<FxLoadedData>& entries) {
    // Only entries of the same lane change places, so the spots that belong to other lanes, or to
    // none, stay as they are. Lane A place 2, lane B place 0, lane A place 1 becomes A1, B0, A2.
    // Up to `later`, each lane is in order after every round.
    for (auto later = entries.begin(); later != entries.end(); ++later) {
        for (auto earlier = entries.begin(); later->DestinationLane && earlier != later; ++earlier) {
            if (earlier->DestinationLane == later->DestinationLane &&
                earlier->HistoryCard.current_position().position_index() >
                    later->HistoryCard.current_position().position_index())
                std::iter_swap(earlier, later);
        }
    }
}

}  // namespace

CardMoves::CardMoves(Ptr<MatchLogAnimationData> data, Ref<BoardState> board)
    : _data(std::move(data)),
      _board(board),
      _source(board->FindCardByNetUid(_data->ActionData->actor_card_net_uid())) {}

// Takes the card away from where it is, so a second call for the same card finds nothing. At most
// one of the two results is set: the object from the board, or else the model from a discard pile.
CardMoves::FoundCardData CardMoves::GetCardData(BoardState& board, int32_t netUid) {
    if (auto card = board.RemoveAndGetCard(netUid))
        return {card, nullptr};
    auto model = FindDiscarded(board, netUid);
    for (PlayerControllerType side : BothPlayers) {
        if (model && std::erase(board.Piles.Graveyard(side), model) > 0)
            board.Piles.SetGraveyardUiDirty(side);
    }
    return {nullptr, model};
}

// The record is taken by value, here and in the other routines, because it has to outlast their
// waits.
Routine CardMoves::Prepare(HistoryCard card) {
    using enum GameZoneName;
    // Whatever goes anywhere but to `ItemBoard` has no bearer any more.
    if (ZoneOf(card) != ItemBoard)
        _board->Piles.UpdateItemOwner(card, CardNetUid::GetInvalid());
    switch (ZoneOf(card)) {
        case CreatureBoard:
        case Deck:
        case Hand:
        case SupportBoard:
        case View:
            co_return co_await PrepareMove(card);
        case Cemetery:
            co_return co_await PrepareDiscard(card);
        case RemoveFromGame:
            co_return co_await PrepareBanishment(card);
        case Deathrattle:
            co_return co_await PrepareDeath(card);
        case Prophecy:
            co_return co_await InitProphecyDrawFx(card);
        case Betray:
            co_return co_await InitBetrayDrawFx(card);
        case AvatarBoard:
            co_return PrepareAvatar(card);
        case AvatarCemetery:
            co_return;
        default:
            // A zone without a case of its own counts as out of sight: the card is taken away
            // without an effect.
            PrepareRemoval(card);
    }
}

Routine CardMoves::Play() {
    SortArrivals(_entries);
    // The list is emptied before the effects start, so nothing of this group can be played again
    // by a later call.
    co_await PlayLoadedFx(_board, std::exchange(_entries, {}));
    // Catches piles that were changed by completion callbacks, or by moves that had nothing to
    // play.
    _board->Piles.UpdateDirtyGraveyardUi();
}

// ---- To a lane, a hand, the view or the deck ----

// The card enters its zone when its flight starts.
static void AimMove(Ref<BoardState> board, const FxLoadedData& flight) {
    const HistoryCard& record = flight.HistoryCard;
    const Ref<Card3D> card = flight.TargetCard, source = flight.SourceCard ? flight.SourceCard : card;
    // `AddCardAnimating` does more than tell the goal: it puts the card into the zone. So this may
    // run only once per flight, and after the card has left its old zone.
    const Vector3 goal = flight.DestinationLane ? flight.DestinationLane->AddCardAnimating(
                                                      card, record.current_position().position_index())
                                                : board->FindLocatorPosition(ZoneOf(record), SideOf(record));
    // Without a source the flight starts where the card itself stands.
    flight.Visual()->SetPosition(VisualDirectorPosition::ProgrammaticStart, source->Transform().Position());
    flight.Visual()->SetData(board, SideOf(record), card, goal, flight.DestinationLane);
}

Routine CardMoves::PrepareMove(HistoryCard historyCard) {
    const Ref<BoardState> board = _board;
    const int32_t uid = historyCard.card_net_uid();
    const auto assetHash = static_cast<uint32_t>(_data->ActionData->asset_hash());
    const PlayerControllerType side = SideOf(historyCard);
    const GameZoneName to = ZoneOf(historyCard);

    const Ref<Card3D> inLane = board->FindCardByNetUid(uid);
    const bool leavesLate = inLane && std::ranges::count(BoardToDeckRepeatableFx, assetHash) > 0;
    // A card that leaves late is only looked up and keeps its place in the lane. All others are
    // taken out at once.
    const FoundCardData found = leavesLate ? FoundCardData{inLane, nullptr} : GetCardData(*board, uid);
    Ref<Card3D> card = found.BoardCard;
    const Ptr<ClientCard> known = card ? card->ClientCard : found.CemeteryCard;
    // A card without a known model tells nothing about its old zone, so this is derived from the
    // record.
    const GameZoneName from = known ? known->GameZoneName : PileLeftBy(historyCard);
    // An unknown card that goes to a hand is a draw. One from the discard pile is not, and goes on
    // below as an ordinary move.
    if (to == GameZoneName::Hand && !known && from != GameZoneName::Cemetery)
        co_return co_await PrepareDraw(historyCard, AllowsDrawFx(side, assetHash));

    // Asked before the card gets its new model, so the choice of the variant sees it as it was
    // when it left.
    const bool wasRevealed = card && card->IsRevealed();
    const Ptr<ClientCard> model = CreateBestClientCard(historyCard, card, found.CemeteryCard);
    const Ref<IClientGameZone> zone = board->FindLane(to, side, LaneOf(historyCard));
    const Ptr<CardFxDefinition> definition = FindFxDefinition(*_data);
    // A new object is worth making only when it will stay in a zone or the effect has something to
    // show. A card that goes from the discard pile to the deck without an effect gets none, and
    // the method ends.
    if (!card && (zone || (definition && !definition->IsEmpty())))
        card = MakeCardAt(from, side, to);
    if (!card)
        co_return;
    // A card that leaves late is still seen in its lane, so its new look waits for `leave`.
    if (!leavesLate)
        co_await ShowFor(to, *card, model, board);

    co_await Load({.HistoryCard = historyCard, .SourceCard = _source, .TargetCard = card, .DestinationLane = zone},
                  definition, model, nullptr, Between(from, to, wasRevealed));
    auto leave = [=] {
        // Does nothing when the card is no longer on the board.
        if (leavesLate && board->RemoveAndGetCard(uid))
            ShowFor(to, *card, model, board);
    };
    // This reference lasts only until the next entry is added, so the callbacks work on the entry
    // they are given.
    Entry& entry = _entries.back();
    entry.PlaySummonVO = entry.LoadResult->PlaysSummonVO();
    entry.OnEachPrePlay = [=](Entry& flight) {
        board->Piles.UpdateDirtyGraveyardUi();
        // Has to come before `AimMove`: the card is removed by its id, and afterwards that would
        // take it out of its new zone.
        leave();
        AimMove(board, flight);
    };
    // A card from the pool is shown only now, when it has been aimed, and not while its effect is
    // loading.
    entry.OnEachStartPlay = [card](Entry&) { card->Object().SetActive(true); };
    // With no zone to stay in, the card goes to the pool with or without an effect. `RecycleCard`
    // also takes it out of a zone, which covers a card that leaves late but has no effect to call
    // `leave`.
    if (!zone)
        co_return RecycleAfterwards(card);
    entry.OnEachComplete = [card](Entry&) { card->RefreshStatusVisuals(); };
    entry.OnNonFxExecute = [=](Entry& placed) {
        leave();
        PlaceAtOnce(card, *zone, placed.HistoryCard.current_position().position_index());
    };
}

void CardMoves::PrepareAvatar(const HistoryCard& historyCard) {
    if (auto card = _board->RemoveAndGetCard(historyCard.card_net_uid())) {
        Log::Error(Format(
            "Moving a visible card *to* avatar board should never happen. We should only move *from* the avatar deck, "
            "which is a hidden zone. FromZone: {0}",
            card->ClientCard->GameZoneName));
        RecycleCard3D(*_board, card);
    }
    auto show = [board = _board](Entry& entry) {
        if (auto zone = board->FindAvatarZone(SideOf(entry.HistoryCard)))
            zone->SetAllCards(*board, {CreateClientCard(entry.HistoryCard)}, {});
    };
    // There is no load result, so `PlayEntry` goes straight to this callback. The avatar thus
    // appears in its turn among the other entries and not during preparation.
    _entries.push_back({.HistoryCard = historyCard, .OnNonFxExecute = show});
}

// ---- Out of sight ----

void CardMoves::PrepareRemoval(const HistoryCard& historyCard) {
    // The card leaves its zone or pile now, but its object goes to the pool only when the entry's
    // turn comes.
    _entries.push_back({.TargetCard = GetCardData(*_board, historyCard.card_net_uid()).BoardCard,
                        .OnNonFxExecute = [board = _board](Entry& entry) { RecycleCard3D(*board, entry.TargetCard); }});
}

// There are three cases: a card that is in no discard pile yet is put there when its turn comes,
// one that is already in the right pile only gets its new model, and one in the other side's pile
// flies across.
Routine CardMoves::PrepareDiscard(HistoryCard historyCard) {
    const Ref<BoardState> board = _board;
    const PlayerControllerType side = SideOf(historyCard);
    const Ptr<ClientCard> discarded = FindDiscarded(*board, historyCard.card_net_uid());
    if (!discarded) {
        auto discard = [=](Entry& entry) {
            RecycleCard(*board, entry.TargetCard);
            board->Piles.Discard(CreateClientCard(entry.HistoryCard), side);
        };
        co_return _entries.push_back({.HistoryCard = historyCard,
                                      .TargetCard = board->RemoveAndGetCard(historyCard.card_net_uid()),
                                      .OnNonFxExecute = discard});
    }
    const PlayerControllerType sideBefore = SideOf(discarded->OwnerNetId);
    const Ptr<ClientCard> model = CreateBestClientCard(historyCard, nullptr, discarded);
    // The new model takes the very spot of the old one, so the order of the pile stays, and there
    // is nothing to play.
    if (sideBefore == side)
        co_return (void) std::ranges::replace(board->Piles.Graveyard(side), discarded, model);

    // `FindDiscarded` has left the old model in its pile, so it must go before the new one is
    // added on the other side.
    board->Piles.RemoveNonVisualClientCard(historyCard.card_net_uid());
    const Ref<Card3D> card = MakeCardAt(GameZoneName::Cemetery, sideBefore, GameZoneName::Cemetery);
    // If the pool gives no object, the card changes piles without a flight.
    if (!card)
        co_return board->Piles.Discard(model, side);
    card->SetLayoutStyle(CardVisualLayoutType::Default);
    co_await card->SetCardAndRefreshVisuals(model, board, {.DontRefreshStatus = true});
    co_await Load({.HistoryCard = historyCard, .TargetCard = card}, FindFxDefinition(*_data), model, nullptr,
                  Between(GameZoneName::Cemetery, GameZoneName::Cemetery));
    Entry& entry = _entries.back();
    entry.OnEachPrePlay = [=](Entry& flight) {
        flight.Visual()->SetData(board, side, card, board->FindLocatorPosition(GameZoneName::Cemetery, side));
    };
    entry.OnEachStartPlay = [card](Entry&) { card->Object().SetActive(true); };
    // The model joins the new pile when the flight ends. Using the same callback for both cases
    // makes sure that it also gets there when there is no effect.
    entry.OnEachComplete = entry.OnNonFxExecute = [=](Entry&) {
        RecycleCard(*board, card);
        board->Piles.Discard(model, side);
    };
}

Routine CardMoves::PrepareBanishment(HistoryCard historyCard) {
    const Ref<Card3D> card = GetCardData(*_board, historyCard.card_net_uid()).BoardCard;
    // A card without an object has nothing to show. If it lay in a discard pile, `GetCardData` has
    // already taken it out.
    if (!card)
        co_return;
    const Ref<Card3D> source = FindSource();
    co_await Load({.HistoryCard = historyCard, .SourceCard = source, .TargetCard = card}, FindFxDefinition(*_data),
                  ModelOf(source), card->ClientCard);
    _entries.back().OnEachPrePlay = [board = _board, card](Entry& entry) {
        board->Piles.UpdateDirtyGraveyardUi();
        entry.Visual()->SetData(board, SideOf(card->OwnerNetId), entry.SourceCard, card);
    };
    RecycleAfterwards(card);
}

Routine CardMoves::PrepareDeath(HistoryCard historyCard) {
    // The gap stays for a while, or the neighbours would slide over the card before anybody has seen it burst.
    constexpr float LongestPreparation = 3, SecondsToBurst = 0.55f;
    // The lane can be found only while the card is still in it, and the gap has to be held before
    // the card is taken out. For a card outside the lanes, such as one in a hand, there is no
    // lane.
    const auto lane = _board->FindGameZoneWithCard<GameBoardLane>(historyCard.card_net_uid());
    if (lane)
        lane->KeepGaps(LongestPreparation);
    const auto [card, discarded] = GetCardData(*_board, historyCard.card_net_uid());
    if (discarded)
        co_return;
    // Has to be read before the card gets the new model, whose zone is set to `Cemetery` below.
    const bool wasInHand = card && card->ClientCard->GameZoneName == GameZoneName::Hand;
    const Ptr<ClientCard> model = CreateBestClientCard(historyCard, card, nullptr);
    _board->Piles.RemoveNonVisualClientCard(historyCard.card_net_uid());
    model->GameZoneName = GameZoneName::Cemetery;
    // Of the cards without an object, only those from the deck are shown, as milling.
    if (!card) {
        if (PileLeftBy(historyCard) == GameZoneName::Deck)
            co_await PrepareMilling(historyCard, model);
        co_return;
    }

    const PlayerControllerType owner = SideOf(card->OwnerNetId);
    // The place is noted while the object still stands there, as it goes back to the pool after
    // the effect.
    _board->DeadCardCache.push_back({card->NetUid().Id, card->Transform().Position()});
    if (wasInHand && owner == PlayerControllerType::Opponent)
        card->SetLayoutStyle(CardVisualLayoutType::Default);
    co_await card->SetCardAndRefreshVisuals(model, _board);

    const int32_t assetHash = _data->ActionData->asset_hash();
    // The action's own effect goes first. Only if it names none is the card's override for dying
    // used, and if either search finds nothing, the default follows.
    auto definition = assetHash == CardFxRelationData::InvalidAssetHash_
                          ? model->GetFxDefinitionOverride(CardFxAction::Death)
                          : SequenceDataLookup::GetCardFxDefinition(assetHash);
    if (!definition)
        definition = SequenceDataLookup::FindDefaultFxDefinition(CardFxAction::Death);
    // Spoken before the effect is loaded, so the line doesn't wait for it. Even the default may be
    // none.
    if (definition && definition->PlayDeathVO)
        PlayCardVO(card, CardVOType::Death);
    co_await Load({.HistoryCard = historyCard, .TargetCard = card}, definition, ModelOf(FindSource()), model);
    _entries.back().OnEachPrePlay = [board = _board, owner, lane](Entry& entry) {
        // Loading is over, so the long hold of 3 seconds is replaced by the 0.55 seconds that the
        // card needs until it bursts.
        if (lane)
            lane->KeepGaps(SecondsToBurst);
        entry.Visual()->SetData(board, owner, nullptr, entry.TargetCard);
    };
    RecycleAfterwards(card);
}

// From the deck straight to the discard pile.
Routine CardMoves::PrepareMilling(HistoryCard historyCard, Ptr<ClientCard> model) {
    const PlayerControllerType side = SideOf(historyCard);
    const Ref<Card3D> card = MakeCardAt(GameZoneName::Deck, side, GameZoneName::Deathrattle);
    if (!card)
        co_return;
    co_await ShowFor(GameZoneName::Deck, *card, model, _board);
    co_await Load({.HistoryCard = historyCard, .TargetCard = card}, FindFxDefinition(*_data), model, nullptr,
                  Between(GameZoneName::Deck, GameZoneName::Cemetery));
    _entries.back().OnEachPrePlay = [board = _board, card, side](Entry& entry) {
        board->Piles.UpdateDirtyGraveyardUi();
        entry.Visual()->SetData(board, side, card, board->FindLocatorPosition(GameZoneName::Cemetery, side));
        // The new card becomes visible only when it has been aimed, or it would lie on the deck
        // while the effect loads.
        card->Object().SetActive(true);
    };
    RecycleAfterwards(card);
}

// A card that was drawn into a full hand.
Routine CardMoves::PrepareBurning(HistoryCard historyCard) {
    const PlayerControllerType side = SideOf(historyCard);
    Ref<Card3D> card = _board->RemoveAndGetCard(historyCard.card_net_uid());
    const Ptr<ClientCard> model = CreateBestClientCard(historyCard, card, nullptr);
    // Uses the object from the board if there is one, and else takes one from the pool. If that
    // fails too, nothing is shown.
    if (!card && !(card = _board->MatchCardPool->GetLaneCard(GameZoneName::Hand)))
        co_return;
    // Even a card that had an object starts from the deck, as if it had just been drawn.
    card->Transform().SetPosition(_board->FindLocatorPosition(GameZoneName::Deck, side));
    co_await ShowFor(GameZoneName::Hand, *card, model, _board);
    co_await Load({.HistoryCard = historyCard, .TargetCard = card}, FindFxDefinition(*_data), model, nullptr);
    Entry& entry = _entries.back();
    entry.OnEachPrePlay = [board = _board, side, card](Entry& fire) {
        fire.Visual()->SetData(board, side, card, nullptr);
    };
    entry.OnEachStartPlay = [card](Entry&) { card->Object().SetActive(true); };
    RecycleAfterwards(card);
}

// ---- Shared ----

Routine CardMoves::Load(Entry entry, Ptr<CardFxDefinition> definition, Ptr<ClientCard> source, Ptr<ClientCard> target,
                        FxVariantTestOverrides overrides) {
    // All entries of this object share `_repeats`, so several cards with the same effect can form
    // one repeatable chain.
    entry.LoadResult = LoadCardFx(_board, definition, source, target, overrides, _repeats);
    co_await entry.LoadResult;
    // Added only when loading is complete. The caller relies on this: right after it has awaited
    // `Load`, `_entries.back()` is its own entry.
    _entries.push_back(std::move(entry));
}

// Works on the newest entry, so it has to follow directly on `Load`. It replaces both callbacks,
// and the card returns to the pool whether or not there was an effect.
void CardMoves::RecycleAfterwards(Ref<Card3D> card) {
    Entry& entry = _entries.back();
    entry.OnEachComplete = entry.OnNonFxExecute = [board = _board, card](Entry&) { RecycleCard(*board, card); };
}

// The object is of the kind that `forZone` needs but stands at `pile`, where its flight begins. It
// may be none, so callers have to check.
Ref<Card3D> CardMoves::MakeCardAt(GameZoneName pile, PlayerControllerType side, GameZoneName forZone) const {
    Ref<Card3D> card = _board->MatchCardPool->GetLaneCard(forZone);
    if (card)
        card->Transform().SetPosition(_board->FindLocatorPosition(pile, side));
    return card;
}

Ref<Card3D> CardMoves::FindSource() {
    // The action's actor goes before that of the header. A source that is found is kept; while
    // there is none, each call looks again.
    if (!_source)
        _source = _board->FindCardByNetUid(_data->HeaderContext->actor_card_net_uid());
    return _source;
}

void CardMoves::PlaceAtOnce(Ref<Card3D> card, IClientGameZone& zone, int slot) {
    // `AddCard` puts the card into the zone and tells its place there. Since no flight will end
    // the movement, the animating state is switched off by hand.
    card->Transform().SetPosition(zone.AddCard(card, slot));
    card->SetAnimating(false);
    card->Object().SetActive(true);
    card->RefreshStatusVisuals();
}
