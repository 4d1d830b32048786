/*
 * Prepares the arrivals of cards from a pile: the plain draw, the prophecy and the betray card.
 * Each routine gets a card object, gives it its model and ends in `AddArrival`, which adds an
 * entry with its effect loaded and sets the entry's hooks. Nothing flies during preparation; the
 * hooks run later, when the entries are played, so they capture by value what they need. The
 * prophecy draw then wraps one of those hooks, which only works after `AddArrival`.
 */
#include "cards/Card3D.h"
#include "cards/MatchCardPool.h"
#include "match/board/BoardState.h"
#include "match/board/effects/VisualDirector.h"
#include "match/hud/MatchUI.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/moves/CardMoves.h"
#include "ui/settings/SettingsManager.h"

using CcgRpc::HistoryCard;
using namespace SequenceFxUtils;
using namespace SequenceUtils;

// The one effect that may stand in for the usual draw of a prophecy.
static constexpr uint32_t ProphecyDrawFx = 0x72F8B74D;

// The item's own effect wins if it is allowed and found. The result can still be null, so callers
// must cope with that.
static Ptr<CardFxDefinition> ChooseDrawFx(const MatchLogAnimationData& data, bool allowsOwnEffect, const char* usual) {
    auto own = allowsOwnEffect ? FindFxDefinition(data) : nullptr;
    return own ? own : FindFxDefinition(usual);
}

int CardMoves::FindDrawnCardPosition(const HistoryCard& card, const IClientGameZone& hand) {
    if (card.has_current_position())
        return card.current_position().position_index();
    Log::Error(
        "Card Drawn without a valid CurrentPosition. Adding to the end of the array, which _should_ be correct.");
    // One past the last card: with four cards, at 0 to 3, this gives 4.
    return hand.GetCardCount();
}

// The deck that the card leaves: usually its owner's. A stolen card leaves the other one, which has shrunk by the
// counts of its item.
static PlayerControllerType DeckLeftBy(const HistoryCard& card, const CcgRpc::HistoryItem& move,
                                       const BoardState& board) {
    // A side has shrunk if the item states a valid deck count for it below the one the HUD shows.
    // That needs the HUD's count from before the item. Without a HUD neither side shrinks, and the
    // owner's deck is taken.
    auto shrinks = [&](PlayerControllerType side) {
        return board.MatchUI &&
               std::ranges::any_of(move.affected_players_array(), [&](const CcgRpc::HistoryPlayer& player) {
                   return SideOf(player.player_uid()) == side && player.valid_deck_count() &&
                          player.deck_card_count() < board.MatchUI->DeckCount(side);
               });
    };
    using enum PlayerControllerType;
    const PlayerControllerType owner = SideOf(card), other = owner == Player ? Opponent : Player;
    // If the HUD shows 20 for the owner and 18 for the other side, and the item says 20 and 17,
    // the card leaves the other deck. If both have shrunk, or neither, it leaves the owner's.
    return shrinks(other) && !shrinks(owner) ? other : owner;
}

Routine CardMoves::PrepareDraw(HistoryCard historyCard, bool allowsOwnEffect) {
    // Checked before a card is taken from the pool, so this exit has none to give back.
    if (!_board->FindLane(GameZoneName::Hand, SideOf(historyCard)))
        co_return Log::Error("Hand controller is null. Skipping move card to hand sequence.");
    const PlayerControllerType deck = DeckLeftBy(historyCard, *_data->ActionData, *_board);
    const Ref<Card3D> card = MakeCardAt(GameZoneName::Deck, deck, GameZoneName::Hand);
    if (!card)
        co_return Log::Error("Card3D is null in DrawOpponentCards from GetLaneCard");
    // Has to come before `AddArrival`, which reads the card's model to load the effect.
    ShowInHand(*card, CreateClientCard(historyCard), *_board);

    const auto definition = ChooseDrawFx(*_data, allowsOwnEffect, "card_draw_player");
    // A null definition is passed on too: the entry is what brings the card into the hand, with or
    // without a flight.
    co_await AddArrival(historyCard, card, definition);
    const std::string name = card->ClientCard->BaseCard ? card->ClientCard->BaseCard->Name : "";
    if (!definition) {
        Log::Error(
            Format("SequenceMoveCards fallback def was null for draw: {0} with card {1}", "card_draw_player", name));
        Log::Error(Format("SequenceMoveCards fx definition was null with card: {0}", name));
    } else if (!_entries.back().Visual()) {
        Log::Error(Format("SequenceMoveCards LoadCardFx was null for draw definition: {0} with card {1}",
                          definition->Name, name));
    }
}

Routine CardMoves::InitProphecyDrawFx(HistoryCard historyCard) {
    const Ref<BoardState> board = _board;
    const PlayerControllerType side = SideOf(historyCard);
    // A prophecy with an object on the board keeps it. Otherwise one from the pool starts on the
    // deck of its side.
    Ref<Card3D> card = board->RemoveAndGetCard(historyCard.card_net_uid());
    if (!card && !(card = MakeCardAt(GameZoneName::Deck, side, GameZoneName::Prophecy)))
        co_return;
    // Read before `ShowInHand` refreshes the card, so that the effect's variant follows how the
    // card lay until now.
    const bool wasRevealed = card->IsRevealed();
    ShowInHand(
        *card,
        CreateBestClientCard(historyCard, card, board->Piles.RemoveNonVisualClientCard(historyCard.card_net_uid())),
        *board);

    // Any other hash on the item is ignored, and the usual prophecy draw plays.
    const bool allowsOwnEffect = static_cast<uint32_t>(_data->ActionData->asset_hash()) == ProphecyDrawFx;
    co_await AddArrival(historyCard, card, ChooseDrawFx(*_data, allowsOwnEffect, "card_draw_prophecy"),
                        {.ForceRevealed = wasRevealed});
    Entry& entry = _entries.back();
    // Only a card that flies calls these, and for such a card `AddArrival` has set the first one.
    entry.OnEachStartPlay = [board, show = entry.OnEachStartPlay,
                             showsBanner = _data->ActionData->use_prophecy_banner()](Entry& flight) {
        if (showsBanner)
            board->MatchUI->ShowPlayerTurnWidgetProphecy();
        // The hook from `AddArrival`, copied before this one replaced it. Without the call nothing
        // here would make the card visible.
        show(flight);
    };
    entry.OnEachComplete = [board, side](Entry&) {
        board->MatchUI->HidePlayerTurnWidget();
        if (side == PlayerControllerType::Player && SettingsManager::Instance()->LastArenaType != ArenaType::Unknown)
            board->ArenaVOState.OnPlayerProphecyPlayed();
    };
}

Routine CardMoves::InitBetrayDrawFx(HistoryCard historyCard) {
    // `GetCardData` is called for taking the card out of its zone or pile. The flight uses another
    // object, which starts on the discard pile.
    RecycleCard(*_board, GetCardData(*_board, historyCard.card_net_uid()).BoardCard);
    _board->Piles.UpdateDirtyGraveyardUi();
    const Ref<Card3D> card = MakeCardAt(GameZoneName::Cemetery, SideOf(historyCard), GameZoneName::Betray);
    if (!card)
        co_return;
    ShowInHand(*card, CreateClientCard(historyCard), *_board);
    co_await AddArrival(historyCard, card, FindFxDefinition("card_draw_betray"));
}

// The card enters its zone when its flight starts, and follows its place while others arrive.
Routine CardMoves::AddArrival(HistoryCard historyCard, Ref<Card3D> card, Ptr<CardFxDefinition> definition,
                              FxVariantTestOverrides overrides) {
    const PlayerControllerType side = SideOf(historyCard);
    const Ref<IClientGameZone> zone = _board->FindLane(ZoneOf(historyCard), side);
    co_await Load({.HistoryCard = historyCard, .TargetCard = card, .DestinationLane = zone},
                  zone ? definition : nullptr, card->ClientCard, nullptr, overrides);
    // `RecycleAfterwards` works on the last entry, so `Load` has to add one even for a card
    // without a zone.
    if (!zone)
        co_return RecycleAfterwards(card);

    // Good only until the next entry is added, as the vector may then move its elements. The hooks
    // therefore get their entry as a parameter.
    Entry& entry = _entries.back();
    // The place is worked out when the flight is about to start, not during preparation, so it
    // counts the cards that entered the zone in between.
    entry.OnEachPrePlay = [board = _board, side, card, zone](Entry& flight) {
        const Vector3 goal = zone->AddCardAnimating(card, FindDrawnCardPosition(flight.HistoryCard, *zone));
        flight.Visual()->SetData(board, side, card, goal, zone);
    };
    entry.OnEachStartPlay = [card](Entry&) { card->Object().SetActive(true); };
    entry.OnEachUpdate = [zone](Entry& flight) {
        flight.Visual()->SetPosition(VisualDirectorPosition::Target,
                                     zone->FindCardPosition(flight.HistoryCard.card_net_uid()));
    };
    entry.OnNonFxExecute = [card, zone](Entry& placed) {
        PlaceAtOnce(card, *zone, FindDrawnCardPosition(placed.HistoryCard, *zone));
    };
}
