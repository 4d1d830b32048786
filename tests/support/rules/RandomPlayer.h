/*
 * Picks a random command from a list and builds a decision for it, filling in targets, lanes and
 * choices by further draws. Decide is the way in: it sends the mulligan and the normal commands
 * down separate paths and then sets the uid of the list. All draws come from one generator, so the
 * same seed and the same lists give the same answers, as long as the order of the draws stays as
 * it is. With a card catalog, it can also play into a full lane by giving up a creature there.
 */
#pragma once

#include "config/match/RandomIntegerGenerator.h"
#include "match/protocol/CardCommand.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/state/ServerCardCatalog.h"

// Answers a command list with any of the decisions that it allows. Without the cards of the match it knows no more than
// a client is told in the list, and leaves full lanes alone.
class RandomPlayer {
public:
    // The catalog is not owned and has to outlive the player.
    explicit RandomPlayer(int32_t seed, const ServerCardCatalog* cards = nullptr) : _generator(seed), _cards(cards) {}

    CcgRpc::Decision Decide(const CcgRpc::CardCommandList& list) {
        CcgRpc::Decision decision = list.is_mulligan_phase() ? DecideMulligan(list) : DecideCommand(list);
        // Clients name no list in the mulligan.
        decision.set_command_uid(list.is_mulligan_phase() ? 0 : list.list_uid());
        return decision;
    }

private:
    using Uids = google::protobuf::RepeatedField<int32_t>;

    // True once in `sides` times on average.
    bool Roll(int32_t sides) { return _generator.GenerateInRange(1, sides) == 1; }
    // The list must not be empty, as there would be nothing to draw from.
    int32_t OneOf(const Uids& uids) { return uids[_generator.GenerateInRange(0, uids.size() - 1)]; }
    static bool Has(const CcgRpc::CardCommandState& state, CardCommand command) {
        return CardCommandStateUtilities::LogicalAnd(&state, command) != 0;
    }
    // An actor of 0 stands for no card, as when passing or using the ring.
    static CcgRpc::Decision Make(CcgRpc::DecisionType type, int32_t actor = 0) {
        CcgRpc::Decision decision;
        decision.set_type(type);
        decision.set_actor_card_net_uid(actor);
        return decision;
    }

    CcgRpc::Decision DecideMulligan(const CcgRpc::CardCommandList& list) {
        CcgRpc::Decision decision = Make(CcgRpc::MULLIGAN_COMMIT);
        // Each card offered goes back with a chance of one half, so none or all may go.
        for (const CcgRpc::CardCommandState& state : list.valid_commands()) {
            if (Roll(2))
                decision.add_discard_card_net_uids(state.card_net_uid());
        }
        return decision;
    }

    // A target or a lane.
    void Aim(CcgRpc::Decision& decision, const Uids& cards, const google::protobuf::RepeatedField<int>& lanes) {
        // A single draw over both lists makes each target equally likely. With two cards and two
        // lanes, 3 means the second lane, as 3 - 2 is 1.
        const int32_t count = cards.size() + lanes.size();
        if (count == 0)
            return;
        const int32_t choice = _generator.GenerateInRange(0, count - 1);
        if (choice < cards.size())
            decision.set_target_card_net_uid(cards[choice]);
        else
            decision.set_lane_target(static_cast<CcgRpc::BoardLaneTarget>(lanes[choice - cards.size()]));
    }

    // The list has to offer at least one command. A command may allow several things, and the
    // first test that holds decides.
    CcgRpc::Decision DecideCommand(const CcgRpc::CardCommandList& list) {
        const CcgRpc::CardCommandState& state =
            list.valid_commands(_generator.GenerateInRange(0, list.valid_commands_size() - 1));
        const int32_t card = state.card_net_uid();
        // Declining, like keeping a card in hand below, is taken one time in four, so that the
        // other uses of the command come up more often.
        if (Has(state, CardCommand::EndTurn) || (Has(state, CardCommand::DeclineToPlay) && Roll(4)))
            return Make(CcgRpc::NO_COMMAND);
        if (Has(state, CardCommand::UseRing))
            return Make(CcgRpc::USE_RING);
        if (Has(state, CardCommand::PlayToHand) && Roll(4))
            return Make(CcgRpc::TO_HAND, card);
        if (Has(state, CardCommand::EffectGroupChoice)) {
            CcgRpc::Decision decision = Make(CcgRpc::CUSTOM_CHOICE, card);
            decision.set_custom_choice(_generator.GenerateInRange(0, state.num_action_choices() - 1));
            return decision;
        }
        if (Has(state, CardCommand::BetrayChoice)) {
            CcgRpc::Decision decision = Make(CcgRpc::BETRAY, card);
            decision.add_discard_card_net_uids(OneOf(state.active_ability_targets()));
            return decision;
        }
        if (Has(state, CardCommand::Attack)) {
            CcgRpc::Decision decision = Make(CcgRpc::ATTACK, card);
            decision.set_target_card_net_uid(OneOf(state.attack_targets()));
            return decision;
        }
        if (Has(state, CardCommand::ActiveAbility | CardCommand::ChooseTarget)) {
            CcgRpc::Decision decision = Make(CcgRpc::ACTIVATE, card);
            Aim(decision, state.active_ability_targets(), CardCommandStateUtilities::FindLanesToAimAt(state));
            return decision;
        }
        return Play(list, state);
    }

    CcgRpc::Decision Play(const CcgRpc::CardCommandList& list, const CcgRpc::CardCommandState& state) {
        CcgRpc::Decision decision = Make(CcgRpc::PLAY, state.card_net_uid());
        Aim(decision, state.play_targets(), CardCommandStateUtilities::FindLanesToAimAt(state));
        // Equips whenever there is no lane to aim at, otherwise half the time. A lane that Aim may
        // have drawn is then taken back.
        if (!state.equip_targets().empty() && (state.lane_targets().empty() || Roll(2))) {
            decision.set_equip_card_net_uid(OneOf(state.equip_targets()));
            decision.clear_lane_target();
        }
        // No lanes to choose from means that the card is played without a place.
        if (state.valid_board_lanes() == 0)
            return decision;
        // Bit 0 is lane 0 and bit 1 is lane 1. With both valid, 3, and lane 0 full, 1, a player
        // without the catalog is left with 2, which is lane 1 only.
        const int32_t lanes = state.valid_board_lanes() & ~(_cards ? 0 : state.full_board_lanes());
        if (lanes == 0)
            return Make(CcgRpc::NO_COMMAND);
        int32_t lane = _generator.GenerateInRange(0, 1);
        // At least one bit is set here, so if the drawn lane is not allowed the other one is.
        if ((lanes >> lane & 1) == 0)
            lane = 1 - lane;
        decision.set_lane_index(lane);
        // Without the catalog, full lanes are already masked out, so GiveUpPlace is only called
        // when `_cards` is set.
        if ((state.full_board_lanes() >> lane & 1) != 0)
            GiveUpPlace(list, state.card_net_uid(), lane, decision);
        return decision;
    }

    // Chooses among the listed cards that lie in the zone and lane the played card goes to and are
    // not indestructible. If there are none, the decision stays without a card to give up.
    void GiveUpPlace(const CcgRpc::CardCommandList& list, int32_t played, int32_t lane, CcgRpc::Decision& decision) {
        const GameZoneName zone = _cards->FindServerCard(CardNetUid(played))->FindGameZoneName(GameZoneType::Board);
        Uids there;
        for (int32_t uid : list.full_lane_card_uids()) {
            const ServerCard* card = _cards->FindServerCard(CardNetUid(uid));
            if (card->CurrentGameZoneName == zone && card->CurrentLaneIndex == lane &&
                card->QueryAttribute(AttributeType::Indestructible).Value == 0)
                there.Add(uid);
        }
        if (!there.empty())
            decision.add_discard_card_net_uids(OneOf(there));
    }

    RandomIntegerGenerator _generator;
    // Null when the player is to know no more than the list tells.
    const ServerCardCatalog* _cards;
};
