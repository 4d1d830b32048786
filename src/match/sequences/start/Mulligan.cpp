/*
 * Plays the exchange of opening hands, from the first deal to the replacements. Both draw
 * sequences sort the item's cards with SortDraws; the local player's then go through DealToStage,
 * the opponent's through CardMoves. IntroSettings carries the state between sequences: the first
 * draw fills CardsForMulligan, which the start hands to the stage and EndMulliganPhase makes
 * visible, and CardsForRedraw gives the replacements their places. The phase is closed by the
 * response when nothing was given back, or else by RedrawPlayerCards. The stage may be null
 * throughout, and the hand is then dealt without it.
 */
#include "cards/Card3D.h"
#include "cards/MatchCardPool.h"
#include "match/board/BoardState.h"
#include "match/board/MatchIntroSettings.h"
#include "match/board/effects/VisualDirector.h"
#include "match/board/zones/CardHandController.h"
#include "match/hud/MatchUI.h"
#include "match/hud/mulligan/MulliganController.h"
#include "match/hud/speech/UserEmotesWin.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/moves/CardMoves.h"
#include "match/sequences/start/MatchStart.h"

using CcgRpc::HistoryCard;
using namespace MatchStart;
using namespace SequenceFxUtils;
using namespace SequenceUtils;

namespace {

// The replacements lie open for a while, then move to the hand, and the match goes on a little later.
constexpr float SecondsToShow = 2;
// Includes the move.
constexpr float SecondsToSettle = 2;
// Effects that may stand in for the usual draw of the opponent's replacements.
constexpr uint32_t OpponentRedrawFx[] = {0xE19498FD, 0x03BA9EB7};

// May be null: DealToStage then logs an error and deals nothing, and EndMulliganPhase skips
// clearing the hand.
Ref<CardHandController> FindLocalHand(const BoardState& board) {
    return board.FindLane<CardHandController>(GameZoneName::Hand, PlayerControllerType::Player);
}

// The new cards of each hand. All others that the item names leave the board.
PerPlayer<std::vector<HistoryCard>> SortDraws(BoardState& board, const CcgRpc::HistoryItem& item) {
    PerPlayer<std::vector<HistoryCard>> draws;
    board.DeadCardCache.clear();
    for (const HistoryCard& card : item.affected_cards_array()) {
        if (ZoneOf(card) != GameZoneName::ItemBoard)
            board.Piles.UpdateItemOwner(card, CardNetUid::GetInvalid());
        // Looked up before recycling, and for drawn cards too: a card that comes to the hand gets
        // a fresh object there, so its old one has to go.
        const CardMoves::FoundCardData found = CardMoves::GetCardData(board, card.card_net_uid());
        RecycleCard3D(board, found.BoardCard);
        // Cards that come out of a cemetery are not draws. Of three cards, one going from deck to
        // hand, one from cemetery to hand and one to the deck, only the first is returned, though
        // all three went through the recycling above.
        if (ZoneOf(card) == GameZoneName::Hand && !found.CemeteryCard && PileLeftBy(card) != GameZoneName::Cemetery)
            draws[SideOf(card)].push_back(card);
    }
    board.Piles.UpdateDirtyGraveyardUi();
    return draws;
}

// Still inactive: the mulligan's controller shows it.
Ref<Card3D> DealToStage(BoardState& board, const HistoryCard& historyCard, std::optional<int> place = {}) {
    // The hand is looked for first, so that no card is taken from the pool when there is no hand
    // to hold it.
    auto hand = FindLocalHand(board);
    auto card = hand ? board.MatchCardPool->GetLaneCard(GameZoneName::Hand) : nullptr;
    if (!card) {
        Log::Error(hand ? "Card3D is null in DrawPlayerCards from GetLaneCard" : "Player hand controller is null");
        return nullptr;
    }
    card->SetLayoutStyle(CardVisualLayoutType::Default);
    card->SetCardAndRefreshVisuals(CreateClientCard(historyCard), &board);
    // A given place wins, place 0 included, since the optional is tested and not its number. The
    // drawn position is worked out in either case, because value_or evaluates its argument.
    hand->AddCardMulligan(card, place.value_or(CardMoves::FindDrawnCardPosition(historyCard, *hand)));
    card->ResetScale();
    card->Transform().SetLocalRotation(Quaternion::Identity);
    return card;
}

// Prepares the cards one after another, then plays them with a single Play. The cards come by
// value because the redraw starts this routine and goes on beside it, so they have to live in the
// routine's own frame. An empty list needs no hand.
Routine DrawOpponentCards(Ptr<MatchLogAnimationData> data, Ref<BoardState> board, std::vector<HistoryCard> cards,
                          bool allowsOwnEffect) {
    if (!cards.empty() && !board->FindLane(GameZoneName::Hand, PlayerControllerType::Opponent))
        co_return Log::Error("Opponent hand controller is null");
    CardMoves moves(data, board);
    for (const HistoryCard& card : cards)
        co_await moves.PrepareDraw(card, allowsOwnEffect);
    co_await moves.Play();
}

// Each takes the place of a card that was given back.
Routine RedrawPlayerCards(Ptr<MatchLogAnimationData> data, Ref<BoardState> board, std::vector<HistoryCard> cards) {
    co_await WaitForMulliganController(board);
    const Ref<MulliganController> stage = board->MatchUI->MulliganController;
    // A copy, so that the places stay the same over the waits below, whatever happens to the
    // settings meanwhile.
    const std::vector<int32_t> places = board->IntroSettings->CardsForRedraw;
    // With three cards and two places, two cards take the noted places and the third finds its
    // own. Without a stage the count is 0 and all of them find their own.
    const size_t placed = stage ? std::min(cards.size(), places.size()) : 0;
    std::vector<Ref<Card3D>> replacements;
    for (size_t i = 0; i < cards.size(); i++) {
        if (auto card = DealToStage(*board, cards[i], i < placed ? std::optional(places[i]) : std::nullopt)) {
            replacements.push_back(card);
            card->SetAnimating(true);
        }
    }
    // The deck comes into sight before the sequence ends.
    SetPlayerDeckCardCounts(*data, *board);
    for (size_t i = 0; i < std::min(placed, replacements.size()); i++)
        stage->RedrawCard(replacements[i], places[i]);
    // With a stage the phase ends 2 + 2 = 4 seconds after the cards are laid out; without one it
    // ends at once.
    if (stage) {
        co_await WaitSeconds(SecondsToShow);
        stage->MinimizeCards();
        co_await WaitSeconds(SecondsToSettle);
    }
    // EndMulliganPhase shows only what is in CardsForMulligan, and the replacements are never
    // added there, so they are made visible here. This also undoes the SetAnimating from the
    // dealing loop.
    for (const auto& card : replacements) {
        card->SetAnimating(false);
        card->Object().SetActive(true);
    }
    EndMulliganPhase(*board);
    MakeRoomForDraw(*board);
}

Routine ReturnToDeck(Ptr<MatchLogAnimationData> data, Ref<BoardState> board, HistoryCard historyCard, Ref<Card3D> card,
                     Ref<Card3D> source, RepeatHandle repeats) {
    // Read before the refresh below, which gives the card data from an item that already places it
    // in the deck.
    const GameZoneName from = card->ClientCard->GameZoneName;
    const PlayerControllerType side = SideOf(historyCard);
    card->SetLayoutStyle(CardVisualLayoutType::Board);
    co_await card->SetCardAndRefreshVisuals(CreateBestClientCard(historyCard, card, nullptr), &*board);
    // Captures by reference, which holds because PlayFx is awaited and keeps this frame alive.
    // Without a source, the start that SetData leaves is kept.
    auto aim = [&](VisualDirector& director) {
        director.SetData(board, side, card, board->FindLocatorPosition(GameZoneName::Deck, side));
        if (source)
            director.SetPosition(VisualDirectorPosition::ProgrammaticStart, source->Transform().Position());
    };
    co_await PlayFx(board,
                    {.Definition = FindFxDefinition(*data),
                     .Source = card,
                     .Overrides = {.IsMoveZoneEffect = true, .MoveFromZone = from, .MoveToZone = GameZoneName::Deck},
                     .Repeats = repeats,
                     .SourceSpeaks = true,
                     .Aim = aim});
    RecycleCard(*board, card);
}

// A card counts as moving while a VisualDirector sits above it in the object tree. Cards that
// can't be found don't count, so they never hold up the wait.
bool AreCardsAnimatingToHand(const BoardState& board, const CcgRpc::HistoryItem& response) {
    return std::ranges::any_of(response.affected_cards_array(), [&](const HistoryCard& historyCard) {
        auto card = board.FindCardByNetUid(historyCard.card_net_uid());
        return card && card->Object().GetComponentInParents<VisualDirector>();
    });
}

void RefreshHighlights(BoardState& board) {
    board.OnNewCardsCreated();
    board.Highlights.UpdateHighlightedCards();
}

}  // namespace

// Waits for the HUD to finish loading, which doesn't promise a controller: MulliganController may
// still be null afterwards and has to be tested.
Routine MatchStart::WaitForMulliganController(Ref<BoardState> board) {
    co_await WaitUntil([board] { return board->MatchUI->InitLoadComplete(); });
}

// Works at any point of the mulligan and without a stage, so the end of the match can use it to
// break off an open choice. The cards are shown before the settings are told that the phase is
// complete.
void MatchStart::EndMulliganPhase(BoardState& board) {
    if (board.MatchUI->MulliganController)
        board.MatchUI->MulliganController->OnMulliganPhaseComplete();
    // Without the mulligan's stage, the cards are still hidden.
    for (const auto& card : board.IntroSettings->CardsForMulligan) {
        if (card && card->ClientCard)
            card->Object().SetActive(true);
    }
    board.IntroSettings->CompleteMulliganPhase();
    board.Highlights.UpdateHighlightedCards();
    board.MatchUI->UserEmotesWin->Object().SetActive(true);
    if (auto hand = FindLocalHand(board))
        hand->ClearMulliganCards();
}

// The opening hands.
SEQUENCE(SequenceMulliganDraw, ACTION_DRAW_FOR_MULLIGAN) {
    const auto draws = SortDraws(*board, *data->ActionData);
    for (const HistoryCard& historyCard : draws[PlayerControllerType::Player]) {
        if (auto card = DealToStage(*board, historyCard))
            board->IntroSettings->CardsForMulligan.push_back(card);
    }
    // Awaited before the highlights are refreshed, so both hands are dealt by then.
    co_await DrawOpponentCards(data, board, draws[PlayerControllerType::Opponent], false);
    RefreshHighlights(*board);
}

// The player chooses while the match goes on.
SEQUENCE(SequenceMulliganStart, EVENT_MULLIGAN_START) {
    co_await WaitForMulliganController(board);
    board->MatchUI->DisableLaneTooltips();
    // The stage gets its own copy of the list, so later changes to CardsForMulligan don't reach
    // it. The lane tooltips stay off until the response turns them on again.
    if (auto stage = board->MatchUI->MulliganController)
        stage->OnMulliganStart(*board, std::vector(board->IntroSettings->CardsForMulligan),
                               board->IntroSettings->IsPlayerFirst);
}

// When the player gives cards back, the mulligan ends with their replacements; otherwise it ends here.
SEQUENCE(SequenceMulliganResponse, EVENT_MULLIGAN_RESPONSE) {
    const CcgRpc::HistoryItem& response = *data->HeaderContext;
    if (SideOf(response.acting_player_instance_id()) == PlayerControllerType::Opponent) {
        // The opponent has no stage here; the sequence only holds until no card of the response is
        // in flight.
        co_await WaitUntil([&] { return !AreCardsAnimatingToHand(*board, response); });
        co_return co_await NextFrame();
    }

    co_await WaitForMulliganController(board);
    const Ref<MulliganController> stage = board->MatchUI->MulliganController;
    co_await WaitUntil([stage] { return !stage || !stage->AreMulliganAnimationsRunning() || stage->IsMinimized(); });
    std::vector<CardNetUid> givenBack;
    for (const HistoryCard& card : response.affected_cards_array())
        givenBack.emplace_back(card.card_net_uid());
    // With cards given back but no stage, neither branch does anything, and the phase stays open
    // until RedrawPlayerCards ends it.
    if (givenBack.empty()) {
        if (stage)
            stage->OnMulliganRejected();
        EndMulliganPhase(*board);
        MakeRoomForDraw(*board);
    } else if (stage) {
        co_await stage->OnMulliganResponseReceived(givenBack);
    }
    board->MatchUI->EnableLaneTooltips();
    co_await NextFrame();
}

// Only the opponent's cards fly to their deck, side by side; the mulligan's controller has taken the player's.
SEQUENCE(SequenceMulliganDiscard, ACTION_DISCARD_FOR_MULLIGAN) {
    board->DeadCardCache.clear();
    const Ref<Card3D> source = board->FindCardByNetUid(data->ActionData->actor_card_net_uid());
    const RepeatHandle repeats = NewRepeatHandle();
    std::vector<RoutineHandle> flights;
    for (const HistoryCard& historyCard : data->ActionData->affected_cards_array()) {
        const Ref<Card3D> card = CardMoves::GetCardData(*board, historyCard.card_net_uid()).BoardCard;
        // The player's own cards, and those not bound for the deck, are recycled at once instead
        // of flying.
        if (card && ZoneOf(historyCard) == GameZoneName::Deck &&
            SideOf(card->OwnerNetId) == PlayerControllerType::Opponent)
            flights.push_back(StartRoutine(ReturnToDeck(data, board, historyCard, card, source, repeats)));
        else
            RecycleCard3D(*board, card);
    }
    board->Piles.UpdateDirtyGraveyardUi();
    // The flights have all been started by now, so the wait is as long as the longest: three of
    // one second each take about one second, not three.
    for (const RoutineHandle& flight : flights)
        co_await flight;
}

SEQUENCE(SequenceMulliganRedraw, ACTION_REDRAW_FOR_MULLIGAN) {
    const auto draws = SortDraws(*board, *data->ActionData);
    // The cast matters for an entry above 0x7FFFFFFF, such as the first: held in a signed 32-bit
    // number, the same bits would read as negative.
    const bool allowsOwnEffect =
        std::ranges::count(OpponentRedrawFx, static_cast<uint32_t>(data->ActionData->asset_hash())) > 0;
    const RoutineHandle opponents =
        StartRoutine(DrawOpponentCards(data, board, draws[PlayerControllerType::Opponent], allowsOwnEffect));
    // The opponent's draw is already running, so both hands fill side by side. With no cards for
    // the player, EndMulliganPhase is not called from here; the response has done so if nothing
    // was given back.
    if (!draws[PlayerControllerType::Player].empty())
        co_await RedrawPlayerCards(data, board, draws[PlayerControllerType::Player]);
    co_await opponents;
    RefreshHighlights(*board);
}
