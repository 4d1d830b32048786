// How the host comes to know what a player wants: by the lists that it offers, and by the answers to them.

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "rules/ai/ComputerPlayer.h"
#include "rules/commands/OfferedDecisions.h"
#include "rules/host/Simulation.h"
#include "rules/triggers/ServerEffectUtilities.h"

using DecisionPtr = std::shared_ptr<const CcgRpc::Decision>;
using enum HistoryLog::FullGameStateSendRule;

// Only the type is set. Such a decision carries no list uid, so it must not be sent through
// ValidateDecision, which is meant for answers from clients.
static std::shared_ptr<CcgRpc::Decision> MakeDecision(CcgRpc::DecisionType type) {
    auto decision = std::make_shared<CcgRpc::Decision>();
    decision->set_type(type);
    return decision;
}

// ---- Lists ----

void Simulation::OfferCommands(TurnState& state, CcgRpc::CardCommandItem item) {
    // The list is stored before it is sent, as it is what the answers will be checked against.
    state.CurrentCommandItem = std::make_shared<CcgRpc::CardCommandItem>(std::move(item));
    HistoryLog.AddFloatingCardItem(GenerateFloatingCardHistoryItem());
    SendSequenceHistoryToClients(Exclude);
}

// ---- Answers ----

void Simulation::SelectDecision(TurnState& currentState, DecisionPtr decision) {
    // With no effect waiting, the answer is a move of its own and starts a new sequence. Otherwise
    // it belongs to the waiting effect and stays in TriggerDecision until ContinueChoice takes it.
    if (currentState.EffectTriggerQueues.Active.empty()) {
        currentState.CurrentSequence = std::make_unique<SequenceData>();
        currentState.CurrentSequence->Type = SequenceType::Decision;
        currentState.CurrentSequence->PlayerDecision = std::move(decision);
    } else {
        currentState.TriggerDecision = std::move(decision);
    }
    // Either way the list has been answered and is closed.
    currentState.CurrentCommandItem.reset();
}

// Catches answers that crossed with a newer list: one that names list 7 is no good once list 8 is
// open.
bool Simulation::ValidateDecision(const CcgRpc::Decision& decision, const CcgRpc::CardCommandList& commandList) {
    return decision.command_uid() == commandList.list_uid();
}

// Returns the decision of the acting seat, or null when there is none yet or the answer was
// refused. Computers, granted decisions and expired time are settled before the queue of the
// client is looked at.
DecisionPtr Simulation::GetPlayerDecision(TurnState& turnState) {
    const auto seat = static_cast<size_t>(turnState.ActivePlayerIndex);
    // This refers into the open list. RefuseDecision drops that list, so the uid has to be logged
    // before it is called.
    const CcgRpc::CardCommandList& list = turnState.CurrentCommandItem->command_list();
    DropForeignDecisions(seat);
    if (!IsWaitingOnHumanDecision(turnState) || _giveAiDecision[seat]) {
        // A granted decision counts once. After it, a human seat is back to deciding for itself.
        _giveAiDecision[seat] = false;
        return DecideForPlayer(turnState);
    }
    // Once the time is up, an answer that still waits in the queue no longer counts.
    if (IsTimeUp(turnState))
        return MakeDecision(CcgRpc::NO_COMMAND);
    while (std::shared_ptr<CcgRpc::Decision> decision = Connections.PlayerServiceClients[seat]->PopNextDecision()) {
        if (!ValidateDecision(*decision, list)) {
            Log::Warning(Format("{0} answered list {1}, but {2} is open", CurrentPlayer->Name, decision->command_uid(),
                                list.list_uid()));
            // An answer to another list is skipped without closing the open one, and the next in
            // the queue gets its turn.
            continue;
        }
        // Any answer to the open list shows that the player is present, so this is noted even if
        // the list turns out not to offer it.
        CurrentPlayer->TookAction = true;
        CurrentPlayer->TimerPenalty = false;
        if (OfferedDecisions::Contain(list, *decision))
            return decision;
        // Not the whole decision: what the list doesn't offer may be of any length.
        Log::Warning(Format("{0} asked for what list {1} does not offer: {2} of card {3}, target {4}",
                            CurrentPlayer->Name, list.list_uid(), CcgRpc::DecisionType_Name(decision->type()),
                            decision->actor_card_net_uid(), decision->target_card_net_uid()));
        RefuseDecision(turnState, *decision);
        return nullptr;
    }
    return nullptr;
}

// The answer has used up the list, so another one will be offered.
void Simulation::RefuseDecision(TurnState& turnState, const CcgRpc::Decision& decision) {
    turnState.CurrentCommandItem.reset();
    TakeBackPlay(turnState, decision);
}

// A client shows a played card on its board before the host agrees.
void Simulation::TakeBackPlay(const TurnState& turnState, const CcgRpc::Decision& decision) {
    PlayerServiceClient& client = *Connections.PlayerServiceClients[static_cast<size_t>(turnState.ActivePlayerIndex)];
    if (decision.type() != CcgRpc::PLAY || !client.IsTrueNetworkConnection())
        return;
    // The pending history goes out first, so that the full state arrives last and replaces the
    // card that the client has already shown.
    SendUnsentHistory(Exclude);
    SendFullStateToSpecificClient(client, false);
}

void Simulation::DropForeignDecisions(size_t actingSeat) {
    // Emptying these queues in every step keeps a decision made out of turn from being taken up
    // later. The seat is compared first, so nothing is ever popped from the acting player's queue.
    for (size_t seat = 0; seat < Players.size(); seat++) {
        while (seat != actingSeat && Connections.PlayerServiceClients[seat]->PopNextDecision())
            Log::Warning(Players[seat]->Name + " decided, but another player acts");
    }
}

DecisionPtr Simulation::DecideForPlayer(const TurnState& turnState) {
    // Only a choice has an effect behind it. Otherwise the context stays empty, and the computer
    // is given a null pointer instead of its address.
    const TriggerContext context = turnState.Question == TurnQuestion::Choice ? GetAiEffectContext() : TriggerContext();
    ComputerPlayer& computer = *_computers[static_cast<size_t>(turnState.ActivePlayerIndex)];
    auto decision = std::make_shared<const CcgRpc::Decision>(
        computer.Decide(MakeTriggerGameState(), *CurrentPlayer, turnState.CurrentCommandItem->command_list(),
                        context.TriggeredEffect ? &context : nullptr, !_disableAiAttacking));
    // Lets clients pause before the computer's next move. Before the end of its turn they do so anyway.
    const bool endsTurn = turnState.Question == TurnQuestion::None && decision->type() == CcgRpc::NO_COMMAND;
    if (!endsTurn) {
        HistoryLog.StartEvent({.Type = CcgRpc::EVENT_AI_DECISION, .ActingPlayer = CurrentPlayer->NetId});
        HistoryLog.EndEvent();
    }
    return decision;
}

// Returns a copy of the effect that is being asked about. When there is none, the result has no
// TriggeredEffect, which DecideForPlayer tests for.
TriggerContext Simulation::GetAiEffectContext() const {
    if (_turnStateStack.empty()) {
        Log::Error("AI asked for effect context when there's no turn state");
        return {};
    }
    const TriggerQueues& queues = _turnStateStack.back()->EffectTriggerQueues;
    if (queues.Active.empty()) {
        Log::Error("AI asked for effect context when there's no active context");
        return {};
    }
    return queues.Active.front();
}

// ---- Choices that effects ask for ----

PlayerState& Simulation::FindChooser(const TriggerContext& context) {
    // The owner of the card chooses. Without one it is the player who set off the event, and
    // failing that the current player. OpponentChooses turns this round, unless there is no other
    // player to be found.
    const TriggerGameState gameState = MakeTriggerGameState();
    PlayerState* owner = gameState.FindOwner(context.EffectOwner);
    if (!owner)
        owner = context.TriggerEvent.InciterPlayerState ? context.TriggerEvent.InciterPlayerState : CurrentPlayer;
    PlayerState* other = context.TriggeredEffect->OpponentChooses ? gameState.FindOtherPlayer(owner->NetId) : nullptr;
    return other ? *other : *owner;
}

CcgRpc::CardCommandItem Simulation::GenerateChoice(const TriggerContext& context,
                                                   const std::vector<CustomDisplayCard>& offers) {
    return CardCatalog->GenerateEffectCommandItem(context, FindChooser(context), Players, offers);
}

// Targets on cards come before lanes. If neither is offered, the decision has no target at all.
static std::shared_ptr<CcgRpc::Decision> AimAtFirst(const CcgRpc::CardCommandState& offered) {
    std::shared_ptr<CcgRpc::Decision> decision = MakeDecision(CcgRpc::ACTIVATE);
    if (offered.active_ability_targets_size() > 0)
        decision->set_target_card_net_uid(offered.active_ability_targets(0));
    else if (offered.lane_targets_size() > 0)
        decision->set_lane_target(static_cast<CcgRpc::BoardLaneTarget>(offered.lane_targets(0)));
    return decision;
}

// Answers a question without asking when the answer is already clear. Null means that somebody has
// to be asked, while NO_COMMAND means that there is nothing to choose.
DecisionPtr Simulation::CheckForAutoDecision(TurnState& turnState, const TriggerContext& context) {
    const TriggeredEffect& effect = *context.TriggeredEffect;
    // After the main effects, only a custom choice can be open. It is made at once if there is a
    // single offer and a single group at most, and if it is neither a plain question nor optional.
    if (context.DidMainEffectsRun) {
        const bool isOnlyOffer = turnState.CustomUICards.size() == 1 && effect.CustomUiEffectGroups.size() <= 1 &&
                                 !ServerEffectUtilities::IsPlainQuestion(effect.CustomUiType) &&
                                 !effect.OptionalCustomUiType;
        return isOnlyOffer ? MakeDecision(CcgRpc::CUSTOM_CHOICE) : nullptr;
    }
    const SequenceData* sequence = turnState.CurrentSequence.get();
    // The player's aim counts only for the card that was played, not for effects of other cards
    // that it sets off.
    const DecisionPtr given =
        sequence && sequence->PlayedCard == context.EffectOwner ? sequence->PlayerDecision : nullptr;
    const bool isAimed = given && (given->target_card_net_uid() != 0 || given->lane_target() != CcgRpc::NONE);
    // The aim of an ability is taken as it was given, without a look at the targets that are
    // offered now.
    if (isAimed && effect.TriggerType == EffectTriggerType::AbilityEffect)
        return given;
    if (!ServerEffectUtilities::TestBeforeTargetingEffectConditions(MakeTriggerGameState(), context))
        return MakeDecision(CcgRpc::NO_COMMAND);

    const CcgRpc::CardCommandItem choice = GenerateChoice(context, {});
    const CcgRpc::CardCommandState& state = choice.command_list().valid_commands(0);
    if (isAimed && effect.TriggerType == EffectTriggerType::ActionEffect) {
        // An action's aim must still be among the targets, as the match may have changed since the
        // card was played.
        if (OfferedDecisions::ContainTarget(state, *given))
            return given;
        // The target has gone since the card was played. Another one, perhaps its player's own, was never meant. For
        // other cards than actions, the lane is only their place.
        if (given->target_card_net_uid() != 0 || context.EffectOwner->HasSubtype(CardSubtype::Spell))
            return MakeDecision(CcgRpc::NO_COMMAND);
    }
    // No target skips the effect, and a single one is taken at once if it is required. A single
    // optional target is still asked about, because the player may decline it, and so are two or
    // more.
    const int32_t targetCount = state.active_ability_targets_size() + state.lane_targets_size();
    if (targetCount == 0)
        return MakeDecision(CcgRpc::NO_COMMAND);
    if (targetCount > 1 || effect.ClientTargetingType != PlayTargetingType::RequiredTarget)
        return nullptr;
    return AimAtFirst(state);
}

// Puts a turn state for the question on top of the one that asks. ContinueChoice works on it and
// takes it off again.
TurnState& Simulation::CreateAndPushDecisionState(TurnState& turnState, const TriggerContext& context) {
    const PlayerState& chooser = FindChooser(context);
    TurnState choice;
    // The search compares addresses, so the chooser has to be one of the match's own players.
    choice.ActivePlayerIndex = static_cast<int32_t>(std::ranges::find(Players, &chooser) - Players.begin());
    choice.Phase = TurnPhase::Interrupt;
    choice.Question = TurnQuestion::Choice;
    // The effect goes to the front of the new state's queue, where both the offer and the computer
    // look for it.
    choice.EffectTriggerQueues.Active.push_back(context);
    // The offers move to the question for as long as it is open. ContinueChoice hands them back.
    choice.CustomUICards = std::move(turnState.CustomUICards);
    if (context.DidMainEffectsRun)
        AnnounceCustomChoice(context, chooser);
    PushTurnState(std::move(choice));
    return *GetTopTurnState();
}

// Lets the other player see that somebody chooses.
void Simulation::AnnounceCustomChoice(const TriggerContext& context, const PlayerState& chooser) {
    // The announcement needs a card to show and an open event to stand in.
    if (!context.EffectOwner || HistoryLog.OpenEventCount() == 0)
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_START_CUSTOM_UI, context.EffectOwner,
                                         context.EffectOwner->FindOverrideOrDefaultAssetHash(CardFxAction::CustomUi));
    item->set_acting_player_instance_id(chooser.NetId.Id);
    HistoryLog.AddInstant(std::move(item));
}

void Simulation::PopDecisionState(const TriggerContext& context) {
    PopTurnState();
    if (!context.TriggeredEffect || context.TriggeredEffect->CustomUiType == CustomCardUiType::None)
        return;
    // What asks before the first turn has no event around its choice.
    const bool isOnItsOwn = HistoryLog.OpenEventCount() == 0;
    if (isOnItsOwn)
        HistoryLog.StartEvent({.Type = CcgRpc::EVENT_TRIGGER});
    HistoryLog.AddInstant(NewHistoryItem(CcgRpc::ACTION_END_CUSTOM_UI, context.EffectOwner));
    if (isOnItsOwn)
        HistoryLog.EndEvent();
}

// Runs twice for a choice. The first time there is no answer, so the list is offered and the state
// stays. Once SelectDecision has stored an answer, the state is taken off and the effect goes on
// with it.
void Simulation::ContinueChoice(TurnState& choice) {
    if (!choice.TriggerDecision)
        return OfferCommands(choice, GenerateChoice(choice.EffectTriggerQueues.Active.front(), choice.CustomUICards));
    // The context, the answer and the offers are all taken out before the state is popped, since
    // they live in it. CompleteChoice comes before the offers are moved, because it may still need
    // them.
    TriggerContext context = std::move(choice.EffectTriggerQueues.Active.front());
    DecisionPtr decision = CompleteChoice(choice, context);
    std::vector<CustomDisplayCard> offers = std::move(choice.CustomUICards);
    PopDecisionState(context);
    // With the question gone, the top is again the state that asked. It gets its offers back
    // before the effect runs on.
    TurnState& asking = *GetTopTurnState();
    asking.CustomUICards = std::move(offers);
    RunEffect(asking, std::move(context), std::move(decision));
}

// Whoever lets the time run out can't avoid what must be chosen: the first answer is taken. An exalt, which
// costs magica, is not bought that way.
DecisionPtr Simulation::CompleteChoice(const TurnState& choice, const TriggerContext& context) {
    const TriggeredEffect& effect = *context.TriggeredEffect;
    // Only a missing answer has to be completed. Everything else passes through as it is.
    if (choice.TriggerDecision->type() != CcgRpc::NO_COMMAND)
        return choice.TriggerDecision;
    if (context.DidMainEffectsRun) {
        const bool mayStayOpen =
            ServerEffectUtilities::MayDeclineCustomChoice(effect) || effect.CustomUiType == CustomCardUiType::Exalt;
        return mayStayOpen ? choice.TriggerDecision : MakeDecision(CcgRpc::CUSTOM_CHOICE);
    }
    // A target that isn't required may be left out, so the empty answer stands.
    if (effect.ClientTargetingType != PlayTargetingType::RequiredTarget)
        return choice.TriggerDecision;
    // SelectDecision has already closed the list, so the choice is generated again to find its
    // first target.
    return AimAtFirst(GenerateChoice(context, choice.CustomUICards).command_list().valid_commands(0));
}
