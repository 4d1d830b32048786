/*
 * Turns what the player does into protobuf messages and writes them to the match's connection.
 * Answers to a command list start from MakeDecision; small helpers then take the decision by
 * value, fill in one aspect and hand it on, until SendDecision writes it. What answers no list,
 * such as conceding, travels as an interrupt through SendInterrupt. The writers check IsConnected
 * first and queue nothing, so callers get no sign that a message was dropped.
 */
#include "match/protocol/CheatService.pb.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/session/GameNetworkManager.h"
#include "rules/state/ServerCard.h"
#include "services/core/ServicesManager.h"

namespace {

// Uids that a decision does not need keep the default CardNetUid, whose Id is written all the
// same. EndTurn, for example, sends the default for both actor and target.
CcgRpc::Decision MakeDecision(int32_t listUid, CcgRpc::DecisionType type, CardNetUid actor = {},
                              CardNetUid target = {}) {
    CcgRpc::Decision decision;
    decision.set_command_uid(listUid);
    decision.set_type(type);
    decision.set_actor_card_net_uid(actor.Id);
    decision.set_target_card_net_uid(target.Id);
    return decision;
}

// Names the lane as a whole. Lane index and position index stay unset, unlike with At.
CcgRpc::Decision OnLane(CcgRpc::Decision decision, CcgRpc::BoardLaneTarget lane) {
    decision.set_lane_target(lane);
    return decision;
}

CcgRpc::Decision At(CcgRpc::Decision decision, int32_t laneIndex, int32_t positionIndex) {
    decision.set_lane_index(laneIndex);
    decision.set_position_index(positionIndex);
    return decision;
}

// Writes the invalid index into both fields instead of leaving them out: an unset protobuf integer
// reads as its default, normally 0, which looks like an index.
CcgRpc::Decision Nowhere(CcgRpc::Decision decision) {
    return At(std::move(decision), ServerCard::InvalidPositionIndex, ServerCard::InvalidPositionIndex);
}

// The creature has a field of its own, so the target stays free for what the item is aimed at;
// PlayEquipCardWithTarget fills both.
CcgRpc::Decision On(CcgRpc::Decision decision, CardNetUid creature) {
    decision.set_equip_card_net_uid(creature.Id);
    return decision;
}

// Appends to a repeated field. Discards, sacrifices and mulligan cards share it, and the
// decision's type tells them apart.
CcgRpc::Decision GivingUp(CcgRpc::Decision decision, CardNetUid card) {
    decision.add_discard_card_net_uids(card.Id);
    return decision;
}

}  // namespace

using CcgRpc::BoardLaneTarget, CcgRpc::Decision, CcgRpc::InputVisualization, CcgRpc::Interrupt;
using enum CcgRpc::DecisionType;
using enum CcgRpc::InterruptType;

void GameNetworkManager::PlayCard(int32_t listUid, CardNetUid card, int32_t laneIndex, int32_t positionIndex) {
    SendDecision(At(MakeDecision(listUid, PLAY, card), laneIndex, positionIndex));
}

void GameNetworkManager::PlayCardOnLane(int32_t listUid, CardNetUid card, BoardLaneTarget lane) {
    SendDecision(OnLane(MakeDecision(listUid, PLAY, card), lane));
}

void GameNetworkManager::PlayCardToHand(int32_t listUid, CardNetUid card) {
    SendDecision(MakeDecision(listUid, TO_HAND, card));
}

void GameNetworkManager::PlayCardWithTarget(int32_t listUid, CardNetUid card, CardNetUid target, int32_t laneIndex,
                                            int32_t positionIndex) {
    SendDecision(At(MakeDecision(listUid, PLAY, card, target), laneIndex, positionIndex));
}

// The helpers run from the inside out, but they write different fields, so their nesting could
// change without changing the message.
void GameNetworkManager::PlayCardWithDiscard(int32_t listUid, CardNetUid card, CardNetUid discard, int32_t laneIndex,
                                             int32_t positionIndex) {
    SendDecision(At(GivingUp(MakeDecision(listUid, PLAY, card), discard), laneIndex, positionIndex));
}

void GameNetworkManager::PlayInstantCardWithTarget(int32_t listUid, CardNetUid card, CardNetUid target) {
    SendDecision(Nowhere(MakeDecision(listUid, PLAY, card, target)));
}

void GameNetworkManager::PlayInstantCardNoTarget(int32_t listUid, CardNetUid card) {
    SendDecision(Nowhere(MakeDecision(listUid, PLAY, card)));
}

void GameNetworkManager::PlayEquipCard(int32_t listUid, CardNetUid item, CardNetUid creature) {
    SendDecision(On(MakeDecision(listUid, PLAY, item), creature));
}

void GameNetworkManager::PlayEquipCardWithTarget(int32_t listUid, CardNetUid item, CardNetUid creature,
                                                 CardNetUid target) {
    SendDecision(On(MakeDecision(listUid, PLAY, item, target), creature));
}

// Accepting and declining have the same type, BETRAY. A card in the discard list means that the
// offer is accepted.
void GameNetworkManager::BetrayChoice(int32_t listUid, CardNetUid card, CardNetUid sacrifice) {
    SendDecision(GivingUp(MakeDecision(listUid, BETRAY, card), sacrifice));
}

// Differs from BetrayChoice only by the empty discard list, and from DeclineDecision by naming the
// card and keeping the type BETRAY.
void GameNetworkManager::BetrayDecline(int32_t listUid, CardNetUid card) {
    SendDecision(MakeDecision(listUid, BETRAY, card));
}

void GameNetworkManager::ActivateAbilityOnLane(int32_t listUid, CardNetUid card, BoardLaneTarget lane) {
    SendDecision(OnLane(MakeDecision(listUid, ACTIVATE, card), lane));
}

void GameNetworkManager::ActivateAbilityWithTarget(int32_t listUid, CardNetUid card, CardNetUid target) {
    SendDecision(MakeDecision(listUid, ACTIVATE, card, target));
}

void GameNetworkManager::ActivateAbilityNoTarget(int32_t listUid, CardNetUid card) {
    SendDecision(MakeDecision(listUid, ACTIVATE, card));
}

void GameNetworkManager::AttackCard(int32_t listUid, CardNetUid attacker, CardNetUid target) {
    SendDecision(MakeDecision(listUid, ATTACK, attacker, target));
}

// The list alone tells whether the turn ends or an offer is declined.
void GameNetworkManager::EndTurn(int32_t listUid) {
    SendDecision(MakeDecision(listUid, NO_COMMAND));
}

void GameNetworkManager::DeclineDecision(int32_t listUid) {
    SendDecision(MakeDecision(listUid, NO_COMMAND));
}

void GameNetworkManager::UseRing(int32_t listUid) {
    SendDecision(MakeDecision(listUid, USE_RING));
}

void GameNetworkManager::CustomChoice(int32_t listUid, int32_t choiceIndex) {
    Decision decision = MakeDecision(listUid, CUSTOM_CHOICE);
    decision.set_custom_choice(choiceIndex);
    SendDecision(decision);
}

// Sends 0 in place of a list id, as the callers have none to give. The whole selection goes along
// with either type: two cards with isFinal set become one MULLIGAN_COMMIT with two uids, and an
// empty vector becomes a decision without cards.
void GameNetworkManager::SendMulliganDecision(const std::vector<CardNetUid>& cards, bool isFinal) {
    Decision decision = MakeDecision(0, isFinal ? MULLIGAN_COMMIT : MULLIGAN);
    for (CardNetUid card : cards)
        decision.add_discard_card_net_uids(card.Id);
    SendDecision(decision);
}

// The other decisions end up here. _sinceDecision restarts only after a write, so a dropped
// decision does not start a wait for history that it cannot cause.
void GameNetworkManager::SendDecision(const Decision& decision) {
    if (!IsConnected())
        return;
    _tcpClient->WriteMessage(MatchMessageType::Decision, decision);
    // Both players have their mulligan at once, so the match may go on only much later.
    if (decision.type() != MULLIGAN && decision.type() != MULLIGAN_COMMIT)
        _sinceDecision.Restart();
}

// ---- Outside of the command lists ----

void GameNetworkManager::PlayerExitGameRequested() {
    constexpr int32_t MostAttempts = 5;
    // Counts before it compares: requests 1 to 5 send a concession, the 6th ends the match here.
    // Requests without a connection count too, although SendInterrupt drops their message, so a
    // player who is cut off still gets out.
    if (++_exitAttempts > MostAttempts)
        return InterruptMatch();
    SendConcession();
}

void GameNetworkManager::SendConcession() {
    Interrupt interrupt;
    interrupt.set_type(CONCEDE);
    SendInterrupt(interrupt);
}

// An empty vector leaves the list of names empty, which stands for all spectators. A caller that
// filters names must therefore not call this when nobody is left.
void GameNetworkManager::KickSpectators(const std::vector<std::string>& userNames, const std::string& reason) {
    Interrupt interrupt;
    interrupt.set_type(KICK_SPECTATORS);
    interrupt.set_kick_reason(reason);
    for (const std::string& name : userNames)
        interrupt.add_usernames(name);
    SendInterrupt(interrupt);
}

// An interrupt rather than a decision: the list stays unanswered, and _sinceDecision is not
// restarted.
void GameNetworkManager::NotifyControlStarted(int32_t listUid) {
    Interrupt interrupt;
    interrupt.set_type(CONTROL_STARTED);
    interrupt.set_command_uid(listUid);
    SendInterrupt(interrupt);
}

void GameNetworkManager::SendInterrupt(const Interrupt& interrupt) {
    if (IsConnected())
        _tcpClient->WriteMessage(MatchMessageType::Interrupt, interrupt);
}

// In a solo match there is no human opponent to show the pointer to, so it is sent only when
// somebody watches. In other match types hasSpectators makes no difference.
void GameNetworkManager::SendInputVisualization(const InputVisualization& input, bool hasSpectators) {
    if (IsConnected() && (_matchType != MatchType::Solo || hasSpectators))
        _tcpClient->WriteMessage(MatchMessageType::InputVisualization, input);
}

// Without AllowTP the request is dropped as silently as without a connection.
void GameNetworkManager::SendCheat(const CcgCheat::CheatRequest& cheat) {
    if (ServicesManager::AllowTP() && IsConnected())
        _tcpClient->WriteMessage(MatchMessageType::CheatRequest, cheat);
}
