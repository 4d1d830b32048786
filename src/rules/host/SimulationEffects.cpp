// What the steps of a match leave behind: effects that wait, choices that they ask for, deaths and broken runes.

#include <algorithm>

#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/DiscardUtilities.h"
#include "rules/effects/players/PlayerStateActions.h"
#include "rules/host/Simulation.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/EnchantmentUtilities.h"
#include "rules/triggers/ServerEffectUtilities.h"

// Null when no sequence runs, and also when the running one has no newcomer, so callers test or
// compare the result before they use it.
static const ServerCard* FindNewcomer(const TurnState& state) {
    return state.CurrentSequence ? state.CurrentSequence->Newcomer : nullptr;
}

// ---- The order of things ----

// Whatever happens is shown within an event. One in which nothing happens leaves no trace.
bool Simulation::ResolveWithinEvent(TurnState& state) {
    // Inside an open event the step simply becomes part of it.
    if (HistoryLog.OpenEventCount() > 0)
        return ResolveNext(state);
    // An unsettled board is worth a look even with empty queues, because a death or a broken rune
    // may turn up there.
    if (_isBoardSettled && state.EffectTriggerQueues.IsEmpty())
        return false;
    HistoryLog.StartEvent({.Type = CcgRpc::EVENT_TRIGGER});
    const bool hasResolved = ResolveNext(state);
    HistoryLog.EndEvent();
    return hasResolved;
}

// Does at most one thing per call and returns true if it did, so the next call starts again from
// the top. The order is Active, Pending, the board, waiting draws, After and last the deathrattle
// zone. An effect that queues something more urgent is therefore overtaken by it.
bool Simulation::ResolveNext(TurnState& state) {
    TriggerQueues& queues = state.EffectTriggerQueues;
    if (!queues.Active.empty()) {
        // Taken out before it runs, because RunEffect may push the same context back to the front
        // of this queue.
        TriggerContext context = std::move(queues.Active.front());
        queues.Active.pop_front();
        RunWaitingEffect(state, std::move(context));
        return true;
    }
    // The board is looked at only once Pending is empty, as a successful RunFirstOf cuts the
    // condition short.
    if (RunFirstOf(state, queues.Pending) || SettleBoard())
        return true;
    // A new creature's summon and exalt come before any Prophecy that answers it.
    if (FindNewcomer(state) || (state.CurrentSequence && state.CurrentSequence->AwaitsExalt))
        return FlushDeathrattleZoneIfAny();
    // One draw per call. The rest wait until whatever this one sets off has been worked off.
    if (!queues.CardDrawInterrupt.empty()) {
        CardInterruptContext context = std::move(queues.CardDrawInterrupt.front());
        queues.CardDrawInterrupt.erase(queues.CardDrawInterrupt.begin());
        StartCardInterrupt(std::move(context));
        return true;
    }
    // After effects run only when no draw is left waiting, and the deathrattle zone is flushed
    // only when they are gone too.
    return RunFirstOf(state, queues.After) || FlushDeathrattleZoneIfAny();
}

// Picks the smallest by SortComparison at the moment of running, so late arrivals are ranked with
// the others. Among equals min_element takes the first, so they run in the order in which they
// were queued.
bool Simulation::RunFirstOf(TurnState& state, std::vector<TriggerContext>& queue) {
    if (queue.empty())
        return false;
    auto first = std::ranges::min_element(queue, [](const TriggerContext& a, const TriggerContext& b) {
        return TriggerContext::SortComparison(a, b) < 0;
    });
    // Moved out and erased before the run, because the effect may add to this vector and make the
    // iterator invalid.
    TriggerContext context = std::move(*first);
    queue.erase(first);
    RunWaitingEffect(state, std::move(context));
    return true;
}

// Looks through the whole stack, as states below the top keep their own waiting effects.
bool Simulation::AnyQueuedEffectsExist() const {
    return std::ranges::any_of(
        _turnStateStack, [](const std::unique_ptr<TurnState>& state) { return !state->EffectTriggerQueues.IsEmpty(); });
}

// Deaths and broken runes wait until the effects before them have run. Each may start new effects.
bool Simulation::SettleBoard() {
    if (_isBoardSettled)
        return false;
    // Auras come first, so that deaths and runes are judged with the bonuses that hold now.
    EnchantmentUtilities::RecalculateAuras(MakeTriggerGameState(), MakeTriggerGameState().FindTurnPlayer());
    // Runes are checked only when no card has left. After a success the flag stays false, so the
    // next call looks at the board once more.
    if (ProcessDiscards() || CheckForRuneBreaks())
        return true;
    _isBoardSettled = true;
    return false;
}

// ---- Effects ----

static bool IsCardText(const TriggerContext& context) {
    return context.TriggerEvent.Type == EffectTriggerType::ActionEffect ||
           context.TriggerEvent.Type == EffectTriggerType::AbilityEffect;
}

// Runs the effect at once if it needs no choice or the choice can be made automatically. Otherwise
// a new turn state is pushed that asks the player, and the effect doesn't run in this call.
void Simulation::RunWaitingEffect(TurnState& state, TriggerContext context) {
    _isBoardSettled = false;
    if (!ServerEffectUtilities::IsPlayerDecisionRequired(context, &state.CustomUICards))
        return RunEffect(state, std::move(context), nullptr);
    if (std::shared_ptr<const CcgRpc::Decision> decision = CheckForAutoDecision(state, context))
        return RunEffect(state, std::move(context), decision);
    CreateAndPushDecisionState(state, context);
}

// May see the same context twice. The first pass runs the main effects. If the effect has a custom
// UI and a choice is then required, the context goes back into Active with DidMainEffectsRun set,
// and the second pass carries out the answer.
void Simulation::RunEffect(TurnState& state, TriggerContext context, std::shared_ptr<const CcgRpc::Decision> decision) {
    const TriggerGameState gameState = MakeTriggerGameState();
    // Read now, because the flag is set further down for the second pass.
    const bool wasChoice = context.DidMainEffectsRun;
    if (IsCardText(context)) {
        // The text of a played card runs within the event of its play, and opens none of its own.
        ResolveCardText(state, context, decision.get());
    } else {
        ServerEffectUtilities::StartTriggerEventLog(gameState.Log, context);
        ServerEffectUtilities::TestAndExecuteTriggeredEffectFromQueue(gameState, context, decision.get());
        ServerEffectUtilities::EndTriggerEventLog(gameState, context);
    }
    // The offered cards are cleared once no choice can follow, so that they don't show up in the
    // next effect's choice.
    if (wasChoice || context.TriggeredEffect->CustomUiType == CustomCardUiType::None) {
        state.CustomUICards.clear();
        return;
    }
    // The context is made ready for its second pass. Put at the front of Active, it comes before
    // everything else that waits in this state.
    context.DidMainEffectsRun = true;
    context.StartLogged = context.EndLogged = false;
    if (ServerEffectUtilities::IsPlayerDecisionRequired(context, &state.CustomUICards))
        state.EffectTriggerQueues.Active.push_front(std::move(context));
    // A played card has arrived only when nothing is left to choose.
    else if (context.TriggerEvent.Type == EffectTriggerType::ActionEffect && context.EffectOwner)
        ServerEffectUtilities::TriggerWhenCardEntersBoard(gameState, *context.EffectOwner);
}

// The targets came with the decision that played the card, or were asked for afterwards.
void Simulation::ResolveCardText(TurnState& state, const TriggerContext& context, const CcgRpc::Decision* decision) {
    // Tells what the decision answers: the choice in the second pass, the targets in the first.
    const bool isChoice = context.DidMainEffectsRun;
    std::shared_ptr<const CcgRpc::Decision> play;
    if (state.CurrentSequence)
        play = state.CurrentSequence->PlayerDecision;
    // The play is shared and const, so the new targets go into a copy. The copy replaces the
    // decision of the sequence, so that later stages see the same targets.
    if (play && decision && !isChoice) {
        auto aimed = std::make_shared<CcgRpc::Decision>(*play);
        aimed->set_target_card_net_uid(decision->target_card_net_uid());
        aimed->set_lane_target(decision->lane_target());
        state.CurrentSequence->PlayerDecision = play = std::move(aimed);
    }
    auto run = context.TriggerEvent.Type == EffectTriggerType::ActionEffect
                   ? ServerEffectUtilities::ExecuteOnPlayCardEffects
                   : ServerEffectUtilities::ExecuteOnActivateCardEffects;
    // Targets are already part of the play here, so the decision itself is handed on only when it
    // answers a choice.
    run(MakeTriggerGameState(), context, play.get(), isChoice ? decision : nullptr);
}

// ---- Deaths ----

bool Simulation::ProcessDiscards() {
    // The newcomer of the running sequence is spared for now, even if it should already be
    // discarded.
    const ServerCard* newcomer = FindNewcomer(*GetTopTurnState());
    // The match ends with its avatar; until then it stays where everybody looks for it.
    auto leaves = [&](const ServerCard& card) {
        return &card != newcomer && card.ShouldBeDiscarded(*CardCatalog) && !card.HasSubtype(CardSubtype::Avatar);
    };
    if (!CardCatalog->ExistsOnBoard(leaves))
        return false;
    CardList discards;
    for (ServerCard* card : CardCatalog->GatherInPlayCardList()) {
        // Items go before the card that carries them, and go with it even if they wouldn't leave
        // by themselves. The searches keep the list free of duplicates: if X is an item of A and
        // both should leave, the result is X, A, whichever comes first.
        if (!leaves(*card) || std::ranges::find(discards, card) != discards.end())
            continue;
        for (ServerCard* item : CardCatalog->GatherItemsOf(*card)) {
            if (std::ranges::find(discards, item) == discards.end())
                discards.push_back(item);
        }
        discards.push_back(card);
    }
    const TriggerGameState gameState = MakeTriggerGameState();
    DiscardUtilities::DiscardCards(gameState, discards);
    // What the dead gave to others is over before anybody answers their death.
    if (std::ranges::any_of(discards, [](const ServerCard* card) { return !card->Auras.empty(); }))
        EnchantmentUtilities::RecalculateAuras(gameState, gameState.FindTurnPlayer());
    // False when no card could leave: such cards would die over and over.
    return std::ranges::any_of(discards,
                               [](const ServerCard* card) { return card->CurrentGameZoneType != GameZoneType::Board; });
}

bool Simulation::FlushDeathrattleZoneIfAny() {
    const bool isAny = std::ranges::any_of(Players, [&](const PlayerState* player) {
        return CardCatalog->FindCardCount(GameZoneName::Deathrattle, player->NetId) > 0;
    });
    // Waits while an interrupt or a choice lies on the stack. False is needed then, since a true
    // without a flush would make ResolveNext report progress for nothing.
    if (!isAny || _turnStateStack.size() != 1)
        return false;
    FlushDeathrattleZone();
    _isBoardSettled = false;
    return true;
}

void Simulation::FlushDeathrattleZone() {
    if (_turnStateStack.size() == 1)
        CardCatalog->FlushDeathrattleZone(MakeTriggerGameState());
}

// ---- Runes ----

static void BreakRune(const TriggerGameState& gameState, PlayerState& player, ServerCard& avatar) {
    using PlayerActions::SetAttribute;
    // Both attributes, the statistic, the quest and the announcement belong to this event. The
    // draw is queued after it and runs later.
    gameState.Log->StartEvent({.Type = CcgRpc::EVENT_RUNE_BREAK, .ActingPlayer = player.NetId, .Actor = avatar.NetUid});
    SetAttribute::StaticExecute(gameState.Log, player, AttributeType::NumRunes,
                                player.QueryAttribute(AttributeType::NumRunes).Value - 1);
    SetAttribute::StaticExecute(gameState.Log, player, AttributeType::NumRunesLost,
                                player.QueryAttribute(AttributeType::NumRunesLost).Value + 1);
    for (PlayerState* other : gameState.Players) {
        if (other != &player)
            other->AddToMatchStat(PlayerMatchStatType::RunesBroken, 1);
    }
    // The rune counts for the opponent, even when the player's own card has broken it.
    ServerCard* breaker = avatar.LastDamagedByCard;
    // If a player's own card did the damage, its owner isn't the opponent, so the opponent's
    // avatar takes its place as the breaker.
    const PlayerState* opponent = gameState.FindOtherPlayer(player.NetId);
    if (opponent && gameState.FindOwner(breaker) != opponent)
        breaker = gameState.CardCatalog->FindAvatar(opponent->NetId);
    ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::RunesBrokenCount, gameState, breaker, &avatar, 1);
    PlayerActions::AnnounceBrokenRune(gameState, player, avatar);
    gameState.Log->EndEvent();
    if (PlayerActions::FindRuneRule(player, avatar, AttributeType::BlockDrawsFromRuneBreak) > 0)
        return;
    // Only queued here. ResolveNext starts it when Active and Pending are empty, the board is
    // settled and no newcomer is on its way.
    CardInterruptContext draw;
    draw.PlayerId = player.NetId;
    draw.FromRuneBreak = true;
    draw.RequireProphecyToPlay =
        PlayerActions::FindRuneRule(player, avatar, AttributeType::PropheciesFromRuneBreak) <= 0;
    gameState.TriggerQueues->CardDrawInterrupt.push_back(std::move(draw));
}

// Breaks at most one rune per call, so that its effects run before the next one breaks.
// SettleBoard comes back until none is due.
bool Simulation::CheckForRuneBreaks() {
    if (_gameState.GamePhase != GamePhase::MainLoop)
        return false;
    for (PlayerState* player : Players) {
        const int32_t runes = player->QueryAttribute(AttributeType::NumRunes).Value;
        ServerCard* avatar = CardCatalog->FindAvatar(player->NetId);
        if (!avatar || avatar->IsDying())
            continue;
        // Uses the lowest health on record, so healing doesn't save a rune. With 5 runes, a rune
        // health of 5, a lowest health of 18 and 22 now, 18 is within 25 and then within 20, so
        // two runes break. At 3 runes 18 is above 15 and the record is cleared.
        const int32_t lowest = std::min(avatar->CurrentHealth, avatar->LowestHealth.value_or(avatar->CurrentHealth));
        if (runes <= 0 || lowest > runes * player->QueryAttribute(AttributeType::RuneHealth).Value) {
            avatar->LowestHealth.reset();
            continue;
        }
        BreakRune(MakeTriggerGameState(), *player, *avatar);
        return true;
    }
    return false;
}
