/*
 * Decides whether a decision matches something in the command list that was offered. Contain first
 * singles out a lone request for a target and hands it to ContainTarget; otherwise it finds the
 * actor's command and lets the decision's type choose which flags and ids to compare. Only the
 * list and the decision are read, never the match, so a yes means that the move was offered and
 * not that the rules still allow it.
 */
#include "rules/commands/OfferedDecisions.h"

#include <algorithm>

#include "base/Lists.h"
#include "match/protocol/CardCommand.h"
#include "match/protocol/PlayerService.pb.h"

using CardCommandStateUtilities::FindLanesToAimAt;
using CcgRpc::CardCommandList;
using CcgRpc::CardCommandState;
using CcgRpc::Decision;
using Numbers = google::protobuf::RepeatedField<int32_t>;

namespace {

// Several flags can be joined, and one of them is enough. Contain reads a command's fields only
// after this has said yes.
bool Has(const CardCommandState* command, CardCommand flags) {
    return CardCommandStateUtilities::LogicalAnd(command, flags) != 0;
}

// 0 names no card and no lane. Whether the move can do without, it finds out itself.
bool IsNoneOrAmong(int32_t value, const Numbers& offered) {
    return value == 0 || Lists::Contains(offered, value);
}

// At most one sacrifice is taken: two are refused even if both were offered, while a single 0
// counts as none.
bool IsSacrificeAmong(const Decision& decision, const Numbers& offered) {
    const Numbers& sacrifices = decision.discard_card_net_uids();
    return sacrifices.empty() || (sacrifices.size() == 1 && IsNoneOrAmong(sacrifices[0], offered));
}

bool IsPlayOffered(const CardCommandList& list, const CardCommandState& command, const Decision& decision) {
    // When bearers are offered, the decision must name one or else name a lane.
    const bool lacksBearer = !command.equip_targets().empty() && decision.equip_card_net_uid() == 0 &&
                             decision.lane_target() == CcgRpc::NONE;
    // Sacrifices are compared with the cards in full lanes only if the command has full lanes.
    // Otherwise the list is empty, and naming a sacrifice refuses the play.
    return IsNoneOrAmong(decision.target_card_net_uid(), command.play_targets()) &&
           IsNoneOrAmong(decision.lane_target(), FindLanesToAimAt(command)) &&
           IsNoneOrAmong(decision.equip_card_net_uid(), command.equip_targets()) && !lacksBearer &&
           IsSacrificeAmong(decision, command.full_board_lanes() != 0 ? list.full_lane_card_uids() : Numbers());
}

}  // namespace

bool OfferedDecisions::Contain(const CardCommandList& list, const Decision& decision) {
    using enum CardCommand;
    const auto& commands = list.valid_commands();
    // A choice or a target is asked for by a list with exactly one command.
    const CardCommandState* only = commands.size() == 1 ? &commands[0] : nullptr;
    // Clients name a target with one type of decision or another.
    if (Has(only, ChooseTarget))
        return ContainTarget(*only, decision);

    const CardCommandState* command =
        CardCommandStateUtilities::FindCardCommandState(commands, decision.actor_card_net_uid());
    switch (decision.type()) {
        // Passing needs no offer here. For a target it does, and ContainTarget has dealt with that
        // above.
        case CcgRpc::NO_COMMAND:
            return true;
        case CcgRpc::USE_RING:
            // The ring isn't tied to the actor, so the flag may be on any command.
            return std::ranges::any_of(commands, [](const CardCommandState& any) { return Has(&any, UseRing); });
        case CcgRpc::CUSTOM_CHOICE:
            // Choices count from 0: of three, 0 to 2 pass and 3 is refused.
            return Has(only, EffectGroupChoice) && decision.custom_choice() >= 0 &&
                   decision.custom_choice() < only->num_action_choices();
        case CcgRpc::PLAY:
            return Has(command, PlayToPosition | PlayPositionless | PlayToEquip | PlayToLane) &&
                   IsPlayOffered(list, *command, decision);
        case CcgRpc::ATTACK:
            // An attack can't do without a target, so 0 gets no exception.
            return Has(command, Attack) && Lists::Contains(command->attack_targets(), decision.target_card_net_uid());
        case CcgRpc::ACTIVATE:
            return Has(command, ActiveAbility) &&
                   IsNoneOrAmong(decision.target_card_net_uid(), command->active_ability_targets()) &&
                   IsNoneOrAmong(decision.lane_target(), FindLanesToAimAt(*command));
        case CcgRpc::TO_HAND:
            return Has(command, PlayToHand);
        case CcgRpc::BETRAY:
            // For a betrayal, the ability targets are the cards that may be sacrificed.
            return Has(command, BetrayChoice) && IsSacrificeAmong(decision, command->active_ability_targets());
        default:
            return false;
    }
}

bool OfferedDecisions::ContainTarget(const CardCommandState& command, const Decision& decision) {
    if (decision.type() == CcgRpc::NO_COMMAND)
        return Has(&command, CardCommand::DeclineToPlay);
    // Without a card the lane is the target itself, so it must be among those offered. With a card
    // it may be left out.
    if (decision.target_card_net_uid() == 0)
        return Lists::Contains(FindLanesToAimAt(command), decision.lane_target());
    return Lists::Contains(command.active_ability_targets(), decision.target_card_net_uid()) &&
           IsNoneOrAmong(decision.lane_target(), FindLanesToAimAt(command));
}
