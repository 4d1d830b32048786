// How a match starts, and how each turn starts and ends.

#include <algorithm>

#include "match/protocol/HistoryUtilities.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/commands/CardCommandUtilities.h"
#include "rules/effects/DiscardUtilities.h"
#include "rules/effects/cards/HealthAndRemovalActions.h"
#include "rules/effects/players/DrawActions.h"
#include "rules/effects/players/PlayerStateActions.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/host/Simulation.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/triggers/ServerEffectUtilities.h"

using PlayerActions::DrawCards;
using PlayerActions::SetAttribute;
using ServerEffectUtilities::TriggerDirectEffectEvent;
using ServerEffectUtilities::TriggerEffectEvent;

static constexpr int32_t OpeningHandSize = 3;

static void RunPlayerActions(const TriggerGameState& gameState, const std::vector<PlayerEffectAction>& actions,
                             PlayerState& self) {
    ServerEffectUtilities::ExecutePlayerEffectActions(
        gameState, actions, CardCommandUtilities::MakeActor(*gameState.CardCatalog, self, gameState.Players),
        {.CardCatalog = gameState.CardCatalog}, {});
}

// ---- The start of the match ----

Simulation::SequenceStatus Simulation::ProcessStartGame(TurnState& turnState) {
    // Each call carries out one stage. The function does not advance the stage itself, and a
    // number past Deal lands in the default branch, which reports the sequence as complete.
    enum class Stage { ShowBoard, StartActions, Deal };
    const TriggerGameState gameState = MakeTriggerGameState();
    switch (turnState.CurrentSequence->StageAs<Stage>()) {
        case Stage::ShowBoard:
            // The event opened here is not closed in this function. The flag records on the
            // sequence that it is open.
            turnState.CurrentSequence->EventStarted = true;
            HistoryLog.StartEvent({.Type = CcgRpc::EVENT_GAME_START,
                                   .AssetHash = _skipIntroCheat ? HistoryUtilities::StartWithoutIntro : -1});
            ShowBoard();
            return SequenceStatus::Processing;
        case Stage::StartActions:
            // Once for both players: content tells the first one from the opponent.
            RunPlayerActions(gameState, _gameProperties->GameStartActions, *Players[0]);
            TriggerEffectEvent(gameState, TriggerEvent(EffectTriggerType::WhenGameStarts));
            return SequenceStatus::Processing;
        case Stage::Deal:
            for (PlayerState* player : Players)
                DealOpeningHand(*player);
            return SequenceStatus::Processing;
        default:
            return SequenceStatus::Complete;
    }
}

// Moves it like a transformed card, whose arrival no other card answers.
static ServerCard* PlaceAvatar(const TriggerGameState& gameState, const PlayerState& player) {
    // With no avatar in the deck the result is null and nothing moves, so callers that use the
    // card must test it. If there are several, the first one is placed.
    CardList avatars = gameState.CardCatalog->GatherCardsInZone(player.NetId, GameZoneName::AvatarDeck);
    if (avatars.empty())
        return nullptr;
    ServerCard& avatar = *avatars.front();
    gameState.CardCatalog->MoveCard(gameState, avatar, {player.NetId, GameZoneType::Board}, 0,
                                    CardInsertionType::Bottom, ServerCardCatalog::MoveOperationType::TransformCard);
    return &avatar;
}

// The intro builds the clients' boards, so it comes before anything about cards.
void Simulation::ShowBoard() {
    // Without an intro, one full state replaces the separate items below. The avatars are placed
    // first so that this state already shows them on the board.
    if (_skipIntroCheat) {
        for (PlayerState* player : Players)
            PlaceAvatar(MakeTriggerGameState(), *player);
        HistoryItemPtr item = CreateFullStateItem();
        // Some sends exclude full states, as the timer refresh does. This one carries the whole
        // starting board, so it is marked as never to be left out.
        item->mutable_full_game_state()->set_never_exclude(true);
        for (const PlayerState* player : Players)
            *item->add_match_intro_players() = player->HistoryCreate_FullPlayerDescription(*CardCatalog);
        return HistoryLog.AddFullGameState(std::move(item));
    }
    HistoryLog.AddInstant(CreateIntro());
    HistoryItemPtr arrivals = NewHistoryItem(CcgRpc::ACTION_MOVE_CARDS);
    for (PlayerState* player : Players) {
        if (const ServerCard* avatar = PlaceAvatar(MakeTriggerGameState(), *player))
            AddFullCard(*arrivals, *avatar, *CardCatalog);
    }
    // Avatars were added in the loop above, so they are passed over here. Otherwise they would be
    // listed twice.
    for (const ServerCard* card : CardCatalog->GatherInPlayCardList()) {
        if (card->CurrentGameZoneName != GameZoneName::AvatarBoard)
            AddFullCard(*arrivals, *card, *CardCatalog);
    }
    // A hand can already hold cards at this point, the case in which DealOpeningHand deals
    // nothing. The predicate accepts every card, so the hands of all players are included.
    for (const ServerCard* card :
         CardCatalog->GatherCardsInZone([](const ServerCard&) { return true; }, GameZoneName::Hand))
        AddFullCard(*arrivals, *card, *CardCatalog);
    HistoryLoggingUtilities::AddWithDeckCounts(MakeTriggerGameState(), std::move(arrivals));
    // Each attribute is written back with the value it already has. The rules gain nothing new
    // from this; it is done for the log that is passed along. An attribute the player lacks is
    // skipped rather than created.
    for (PlayerState* player : Players) {
        for (AttributeType name : {AttributeType::RingUsesLeft, AttributeType::CanUseRing}) {
            if (auto value = player->GetAttribute(name))
                SetAttribute::StaticExecute(&HistoryLog, *player, name, value->Value);
        }
    }
}

HistoryItemPtr Simulation::CreateIntro() const {
    HistoryItemPtr intro = NewHistoryItem(CcgRpc::ACTION_MATCH_INTRO);
    intro->set_is_bonus_match(_isBonusMatch);
    intro->set_is_mirethal_match(_isMirethalMatch);
    intro->set_mulligan_disabled(_gameProperties->MulliganDisabled);
    for (const PlayerState* player : Players)
        *intro->add_match_intro_players() = player->HistoryCreate_FullPlayerDescription(*CardCatalog);
    // The lanes are described once, from the board of the first player, and not repeated for each
    // player.
    const PlayerUniqueId first = Players.front()->NetId;
    for (int32_t lane = 0; lane < CardCatalog->FindLaneCount(GameZoneName::CreatureBoard, first); lane++)
        *intro->add_match_intro_lanes() =
            CardCatalog->GetBasicDynamicLaneInformation(first, GameZoneName::CreatureBoard, lane);
    return intro;
}

void Simulation::DealOpeningHand(PlayerState& player) {
    // A scenario may have dealt it already.
    if (CardCatalog->FindCardCount(GameZoneName::Hand, player.NetId) > 0)
        return;
    // The mulligan state is set before the draw, so whatever reacts to these cards already finds
    // the player in it.
    if (!_gameProperties->MulliganDisabled)
        player.MulliganState = PlayerMulliganState::Mulligan_Draw;
    DrawCards::StaticExecute(MakeTriggerGameState(), player, OpeningHandSize, {});
}

// The turn of seat 0 is pushed first because that sets CurrentPlayer, which must be valid before
// the summon triggers run. With the mulligan disabled, these triggers are not raised here.
void Simulation::AddFirstMainLoopTurnState() {
    BeginTurnOf(0);
    if (!_gameProperties->MulliganDisabled)
        Guarded([&] { ProcessGameStartSummons(); });
}

void Simulation::ProcessGameStartSummons() {
    if (_gameProperties->SkipGameStartSummonTrigger)
        return;
    const TriggerGameState gameState = MakeTriggerGameState();
    // The list is gathered once, before any trigger runs. A card that reaches the board through
    // one of these effects is therefore not handled again by the loops below.
    const CardList cards = CardCatalog->GatherCardList(
        [](const ServerCard& card) { return card.CurrentGameZoneType == GameZoneType::Board; });
    // The three passes are kept apart on purpose of order: every card gets its own Summon before
    // any card is told that another has arrived. In a single loop, the first card's arrival would
    // be announced while later cards had not yet been summoned.
    for (ServerCard* card : cards)
        TriggerDirectEffectEvent(gameState, {EffectTriggerType::Summon, card, Players});
    for (ServerCard* card : cards)
        TriggerEffectEvent(gameState, {EffectTriggerType::WhenCardMoveComplete, card, card, Players});
    for (ServerCard* card : cards)
        ServerEffectUtilities::TriggerWhenCardEntersBoard(gameState, *card);
}

// ---- Turns ----

void Simulation::BeginTurnOf(int32_t seat) {
    TurnState turn;
    turn.ActivePlayerIndex = seat;
    turn.CurrentSequence = std::make_unique<SequenceData>();
    turn.CurrentSequence->Type = SequenceType::StartTurn;
    PushTurnState(std::move(turn));
}

// The old turn is popped before the new one is pushed. If it stayed beneath, PushTurnState would
// copy its TurnPlayerIndex and the new turn would belong to the wrong player. With two players,
// seat 1 gives (1 + 1) % 2 = 0, so play returns to seat 0.
void Simulation::BeginNextTurn() {
    const TurnState ended = PopTurnState();
    BeginTurnOf((ended.TurnPlayerIndex + 1) % static_cast<int32_t>(Players.size()));
}

// The cast yields null for any other kind of action. A single match is enough to make
// ProcessStartTurn leave out its own draw.
static bool HasDrawAction(const std::vector<PlayerEffectAction>& actions) {
    return std::ranges::any_of(
        actions, [](const PlayerEffectAction& action) { return dynamic_cast<const DrawCards*>(action.Action.Get()); });
}

static void RegenerateCreatures(const TriggerGameState& gameState, const PlayerState& player) {
    // Undamaged creatures are filtered out, so no heal is run for them. A creature at 2 of 5
    // health is picked and healed in full; one at 5 of 5 is not.
    auto regenerates = [](const ServerCard& card) {
        return card.Has(AttributeType::Regenerate) &&
               card.CurrentHealth < card.QueryAttribute(AttributeType::MaxHealth).Value;
    };
    for (ServerCard* creature :
         gameState.CardCatalog->GatherCardsInZone(regenerates, player.NetId, GameZoneName::CreatureBoard))
        CardActions::Heal::StaticExecute(
            gameState, creature, OneCard(creature),
            {.FullHeal = true, .AssetHash = creature->FindOverrideOrDefaultAssetHash(CardFxAction::Heal)});
}

// A player without an avatar is left alone, and the mana stays as it was.
static void RefillMana(const TriggerGameState& gameState, PlayerState& player) {
    ServerCard* avatar = gameState.CardCatalog->FindAvatar(player.NetId);
    if (!avatar)
        return;
    // The maximum grows by one each turn until it reaches the cap. A value that is already at or
    // above the cap is neither raised nor cut back.
    if (avatar->QueryAttribute(AttributeType::MaxMana).Value < Simulation::MaxManaUnbuffed_) {
        avatar->AddMaxManaBuff(gameState, 1);
        // The buff has to be worked into the card before the maximum is read again below. A
        // maximum of 3 then reads as 4 and the player gets 4 mana, or 10 if CheatMana is 10.
        avatar->RecalculateEnchantmentsWithTriggers(gameState, nullptr);
    }
    HistoryLoggingUtilities::LogFullCardRefresh(gameState, OneCard(avatar), ClientLog::Ignores);
    const int32_t maximum = avatar->QueryAttribute(AttributeType::MaxMana).Value;
    PlayerActions::SetMana::StaticExecute(gameState, player, std::max(maximum, player.CheatMana));
}

static void RefreshPlayer(const TriggerGameState& gameState, PlayerState& player) {
    // All players are visited, so exactly one ends up with IsMyTurn set, and the cards played by
    // opponents are counted afresh too.
    for (PlayerState* other : gameState.Players) {
        other->IsMyTurn = other == &player;
        other->NumCardsPlayedThisTurn = 0;
    }
    // PenalizeIdleness reads this flag when the turn ends, so it has to start out cleared.
    player.TookAction = false;
    // The count goes up before anything else in the turn asks for it. WaxAndWane takes its parity
    // and WakeFirstCreatures looks for the value 1.
    SetAttribute::StaticExecute(gameState.Log, player, AttributeType::TurnCount,
                                player.QueryAttribute(AttributeType::TurnCount).Value + 1);
    // Also those out of the game: what happened this turn is counted over all cards.
    for (ServerCard* card : gameState.CardCatalog->GatherCardList())
        card->OnStartTurn(player.NetId, gameState);
    RegenerateCreatures(gameState, player);
    RefillMana(gameState, player);
    // With no uses left, CanUseRing is not touched.
    if (player.QueryAttribute(AttributeType::RingUsesLeft).Value > 0)
        SetAttribute::StaticExecute(gameState.Log, player, AttributeType::CanUseRing, 1);
}

// The odd turns of a player are wax, the even ones wane.
static void WaxAndWane(const TriggerGameState& gameState, const PlayerState& player) {
    // On turn 1 the cards wax and on turn 2 they wane. With the override above zero both happen in
    // the same turn, wax first.
    const bool isBoth = player.QueryAttribute(AttributeType::WaxWaneOverride).Value > 0;
    const bool isWax = player.QueryAttribute(AttributeType::TurnCount).Value % 2 == 1;
    auto raise = [&](EffectTriggerType own, EffectTriggerType general) {
        for (ServerCard* card : gameState.CardCatalog->GatherInPlayCardList()) {
            // Owner and zone are tested when the card's turn comes, not when the list is made,
            // because the trigger of an earlier card may have moved or removed it. The general
            // event follows only if the card's own trigger reported success.
            if (card->OwnerNetId == player.NetId && card->CurrentGameZoneType == GameZoneType::Board &&
                TriggerDirectEffectEvent(gameState, {own, card, gameState.Players}))
                TriggerEffectEvent(gameState, {general, card, card, gameState.Players});
        }
    };
    if (isWax || isBoth)
        raise(EffectTriggerType::Wax, EffectTriggerType::WhenCardWaxes);
    if (!isWax || isBoth)
        raise(EffectTriggerType::Wane, EffectTriggerType::WhenCardWanes);
}

Simulation::SequenceStatus Simulation::ProcessStartTurn(TurnState& turnState) {
    enum class Stage { Refresh, StartActions, CleanUp, Draw };
    const TriggerGameState gameState = MakeTriggerGameState();
    // The reference is taken once, so the rest of the stage keeps to this player even if
    // CurrentPlayer is pointed at another one while effects run.
    PlayerState& player = *CurrentPlayer;
    switch (turnState.CurrentSequence->StageAs<Stage>()) {
        case Stage::Refresh:
            turnState.CurrentSequence->EventStarted = true;
            HistoryLog.StartEvent({.Type = CcgRpc::EVENT_TURN_START, .ActingPlayer = player.NetId});
            RefreshPlayer(gameState, player);
            return SequenceStatus::Processing;
        case Stage::StartActions:
            // The actions from the game properties come first, then the cards that answer the
            // start of the turn, and wax or wane last. Effects can depend on this order.
            RunPlayerActions(gameState, _gameProperties->TurnStartActions, player);
            TriggerEffectEvent(gameState, {EffectTriggerType::WhenPlayerTurnStarts, &player});
            WaxAndWane(gameState, player);
            return SequenceStatus::Processing;
        case Stage::CleanUp:
            TriggerEffectEvent(gameState, {EffectTriggerType::WhenPlayerTurnStartsCleanup, &player});
            return SequenceStatus::Processing;
        case Stage::Draw:
            // Content that lists its own draw among the turn start actions replaces the usual
            // single card. Without this test the player would draw twice.
            if (!HasDrawAction(_gameProperties->TurnStartActions))
                DrawCards::StaticExecute(gameState, player, 1,
                                         {.OperationType = ServerCardCatalog::MoveOperationType::DefaultDraw});
            return SequenceStatus::Processing;
        default:
            return SequenceStatus::Complete;
    }
}

// Usually, creatures rest in the turn in which they arrive.
void Simulation::WakeFirstCreatures(const PlayerState& player) {
    // The players are compared by address, so the argument must be the object held in Players and
    // not a copy. The test for turn 1 holds only after RefreshPlayer has raised the count from 0.
    if (!_gameProperties->NoSleepOnFirstPlayerTurn || &player != Players.front() ||
        player.QueryAttribute(AttributeType::TurnCount).Value != 1)
        return;
    for (ServerCard* creature : CardCatalog->GatherCardsInZone(player.NetId, GameZoneName::CreatureBoard))
        creature->NumTurns = std::max(creature->NumTurns, 1);
}

static void TriggerExpertise(const TriggerGameState& gameState, PlayerState& player) {
    if (player.QueryAttribute(AttributeType::ShouldTriggerExpertise).Value <= 0)
        return;
    for (ServerCard* card : gameState.CardCatalog->GatherInPlayCardList()) {
        // Quest progress is one per card, and only for a card whose Expertise trigger reported
        // success.
        if (card->OwnerNetId == player.NetId && card->CurrentGameZoneType == GameZoneType::Board &&
            TriggerDirectEffectEvent(gameState, {EffectTriggerType::Expertise, card, gameState.Players}))
            ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::ExpertiseCount, gameState, card, card, 1);
    }
    // The flag is cleared even if no card answered. Left standing, it would set off Expertise
    // again at the end of the player's next turn.
    SetAttribute::StaticExecute(gameState.Log, player, AttributeType::ShouldTriggerExpertise, 0);
}

Simulation::SequenceStatus Simulation::ProcessEndTurn(TurnState& turnState) {
    enum class Stage { EndActions, Discard, CleanUp };
    const TriggerGameState gameState = MakeTriggerGameState();
    PlayerState& player = *CurrentPlayer;
    switch (turnState.CurrentSequence->StageAs<Stage>()) {
        case Stage::EndActions:
            turnState.CurrentSequence->EventStarted = true;
            HistoryLog.StartEvent({.Type = CcgRpc::EVENT_TURN_END, .ActingPlayer = player.NetId});
            // Cards answer the end of the turn first, then Expertise runs, and the actions from
            // the game properties close the stage.
            TriggerEffectEvent(gameState, {EffectTriggerType::WhenPlayerTurnEnds, &player});
            TriggerExpertise(gameState, player);
            RunPlayerActions(gameState, _gameProperties->TurnEndActions, player);
            return SequenceStatus::Processing;
        case Stage::Discard:
            if (_gameProperties->DiscardToHandSizeAtTurnEnd) {
                DiscardToHandSize(player);
                return SequenceStatus::Processing;
            }
            // This call goes on into CleanUp, so the stage number has to follow, from 1 to 2. If
            // it still named Discard on return, the next step would lead to CleanUp again and
            // OnEndTurn would run twice on every card.
            turnState.CurrentSequence->Stage++;
            [[fallthrough]];
        case Stage::CleanUp:
            // Cards update their own state before the cleanup trigger, so effects that answer it
            // see the result.
            for (ServerCard* card : CardCatalog->GatherCardList())
                card->OnEndTurn(player.NetId, gameState);
            TriggerEffectEvent(gameState, {EffectTriggerType::WhenPlayerTurnEndsCleanup, &player});
            return SequenceStatus::Processing;
        default:
            HistoryLog.AddFloatingCardItem(GenerateEmptyFloatingCardHistoryItem());
            // This has to happen before the player's next turn begins, since RefreshPlayer clears
            // TookAction.
            PenalizeIdleness(player);
            player.IsMyTurn = false;
            turnState.Phase = TurnPhase::End;
            return SequenceStatus::Complete;
    }
}

void Simulation::DiscardToHandSize(const PlayerState& player) {
    const CardList hand = CardCatalog->GatherCardsInZone(player.NetId, GameZoneName::Hand);
    // The count must lie between 0 and the size of the hand, because the span below does not check
    // it. With 12 cards and 2 too many, the last two of the list go; with 0 the span is empty.
    const int32_t tooMany = DiscardUtilities::CalculateRequiredDiscardCount(*CardCatalog, player);
    // The cards that came last are discarded.
    DiscardUtilities::DiscardFromFullHand(MakeTriggerGameState(), CardSpan(hand).last(static_cast<size_t>(tooMany)));
}

// A player who lets a whole turn pass gets less time for the next ones.
void Simulation::PenalizeIdleness(PlayerState& player) {
    // Only humans under a time limit are penalized. The penalty is set here but never lifted here,
    // so a later active turn does not undo it in this method.
    if (player.IsHuman && !player.TookAction && IsUsingTimeLimits())
        player.TimerPenalty = true;
}
