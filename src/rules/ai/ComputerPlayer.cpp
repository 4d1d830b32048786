/*
 * Answers a list of offered commands with one decision, reckoned on a battle model that is built
 * anew for the question. Decide sorts the offers: a choice that an effect asks for, a creature to
 * give up, a card for free, or the open turn, where planned attacks are set against card moves.
 * These helpers return a single step, even if the plan behind it holds more. Between calls there
 * remain the count of moves, the last target and the generator of guesses; the last target has to
 * be stored after one decision so that a later choice of effects can use it.
 */
#include "rules/ai/ComputerPlayer.h"

#include <algorithm>

#include "config/GameManager.h"
#include "match/protocol/CardCommand.h"
#include "rules/ai/AttackPlanner.h"
#include "rules/ai/Battle.h"
#include "rules/ai/MovePlanner.h"
#include "rules/ai/ServerAiUtils.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

using CardCommandStateUtilities::LogicalAnd;
using ServerAiUtils::CostOf;

namespace {

// Whatever content makes possible, a turn ends.
constexpr int32_t MostMovesPerTurn = 60;
// Cards that cost so much are no use in the opening hand.
constexpr int32_t LateCost = 5;

CcgRpc::Decision MakeDecision(CcgRpc::DecisionType type, int32_t actor = 0) {
    CcgRpc::Decision decision;
    decision.set_type(type);
    decision.set_actor_card_net_uid(actor);
    return decision;
}

// Needs a plan that has an attack, since both indices must lead to fighters with a card in the
// match. Callers test HasAttack first.
CcgRpc::Decision MakeDecision(const Battle& battle, const AttackPlanner::Plan& attacks) {
    CcgRpc::Decision decision = MakeDecision(CcgRpc::ATTACK, battle.CardOf(attacks.Attacker)->NetUid.Id);
    decision.set_target_card_net_uid(battle.CardOf(attacks.Target)->NetUid.Id);
    return decision;
}

CcgRpc::Decision ChooseTarget(const AiView& view, const CcgRpc::CardCommandState& offer, const TriggerContext& asking) {
    const TriggeredEffect& effect = *asking.TriggeredEffect;
    const MovePlanner planner(view);
    auto find = [&](const AiTargetRules& rules) {
        return planner.FindBestTarget(
            {*asking.EffectOwner, effect.EffectGroup.Effects, effect.EffectTargetWeight, rules}, offer);
    };
    // The first search keeps to the rules that the effect sets for the computer. Declining is
    // weighed before those rules are dropped, so an optional question without a fitting target is
    // declined, while a compulsory one is searched again with empty rules.
    std::optional<AiMove> move = find(effect.AiTargetRules);
    if (LogicalAnd(&offer, CardCommand::DeclineToPlay) && (!move || move->Worth <= 0))
        return MakeDecision(CcgRpc::NO_COMMAND);
    // When the rules leave none, any will do.
    if (!move)
        move = find({});
    // The planner's decision is kept for its target; type and actor are overwritten, because this
    // answers an effect instead of playing a card. If even the second search finds nothing, an
    // answer without a target goes out.
    CcgRpc::Decision decision = move ? std::move(move->Decision) : CcgRpc::Decision();
    decision.set_type(CcgRpc::ACTIVATE);
    decision.set_actor_card_net_uid(offer.card_net_uid());
    return decision;
}

// The dearest of the cards on offer.
int32_t ChooseCard(const CcgRpc::CardCommandState& offer) {
    int32_t best = 0;
    // Starts below zero so that a card for 0 can still win. The comparison is strict, so the first
    // of equals stays: costs of 3, 5 and 5 give index 1. An empty list gives 0.
    int32_t highestCost = -1;
    for (int32_t i = 0; i < offer.display_cards_size(); i++) {
        const Ptr<Card> card = GameManager::Instance().GetCard(offer.display_cards(i).card_id());
        const int32_t cost = card ? card->GetIntegerAttribute(AttributeType::ManaCost) : 0;
        if (cost > highestCost) {
            highestCost = cost;
            best = i;
        }
    }
    return best;
}

// An action that was played may be played again, for the price of a creature.
CcgRpc::Decision ChooseSacrifice(const AiView& view, const CcgRpc::CardCommandState& offer) {
    ServerCard* action = view.Find(offer.card_net_uid());
    CcgRpc::Decision decision = MakeDecision(CcgRpc::NO_COMMAND);
    if (!action)
        return decision;
    // The bar is the worth of giving up nothing. It rises with each better sacrifice, so the last
    // decision stored is the best one.
    float highest = MovePlanner(view).WorthNow();
    for (int32_t uid : offer.active_ability_targets()) {
        const size_t creature = view.Battle->Find(view.Find(uid));
        if (creature == Battle::Nobody)
            continue;
        // The death is tried on a copy, which must be judged again before a planner can start from
        // its worth.
        Battle::Position without = view.Battle->Now();
        view.Battle->Destroy(without, creature);
        view.Battle->Judge(without);
        CcgRpc::CardCommandState again;
        again.set_card_net_uid(action->NetUid.Id);
        view.GameState.CardCatalog->FillPlayCardCommandStateNoPrerequisites(again, *action, view.Me,
                                                                            view.GameState.Players, {});
        // The targets were gathered from the match itself, where the creature still lives. Without
        // this step the second play could be aimed at the very creature that paid for it.
        auto& targets = *again.mutable_play_targets();
        targets.erase(std::remove(targets.begin(), targets.end(), uid), targets.end());
        const MovePlanner planner(view, without);
        const std::optional<AiMove> move = planner.FindBestUse(again);
        // A move's worth is a gain on top of the planner's position, hence the sum. With 10 now
        // and 7 without the creature, a gain of 5 makes 12 and is taken; a gain of 3 merely equals
        // 10 and is not.
        if (!move || planner.WorthNow() + move->Worth <= highest)
            continue;
        highest = planner.WorthNow() + move->Worth;
        decision = MakeDecision(CcgRpc::BETRAY, offer.card_net_uid());
        decision.add_discard_card_net_uids(uid);
    }
    return decision;
}

// A card that costs nothing now: a prophecy, or an action for the second time.
CcgRpc::Decision ChooseFreePlay(const AiView& view, const CcgRpc::CardCommandState& offer) {
    if (std::optional<AiMove> move = MovePlanner(view).FindBestUse(offer))
        return std::move(move->Decision);
    const bool mayKeep = LogicalAnd(&offer, CardCommand::PlayToHand) != 0;
    return mayKeep ? MakeDecision(CcgRpc::TO_HAND, offer.card_net_uid()) : MakeDecision(CcgRpc::NO_COMMAND);
}

}  // namespace

CcgRpc::Decision ComputerPlayer::Decide(const TriggerGameState& gameState, PlayerState& player,
                                        const CcgRpc::CardCommandList& commandList, const TriggerContext* effectContext,
                                        bool mayAttack) {
    const auto& commands = commandList.valid_commands();
    const CcgRpc::CardCommandState* offer = commands.empty() ? nullptr : &commands[0];
    // A question in the midst of the turn doesn't list the attacks that may follow.
    CcgRpc::CardCommandItem turn;
    // A list that doesn't offer the end of the turn is a question. That includes an empty list.
    const bool isQuestion = std::ranges::none_of(commands, [](const CcgRpc::CardCommandState& command) {
        return LogicalAnd(&command, CardCommand::EndTurn) != 0;
    });
    if (isQuestion && player.IsMyTurn)
        turn = gameState.CardCatalog->GenerateCardCommandItem(player, gameState.Players);
    AiView view{gameState,
                player,
                gameState.FindOtherPlayer(player.NetId),
                turn.has_command_list() ? turn.command_list() : commandList,
                _attention,
                _guesses};
    // Battle and view refer to each other: the battle keeps a reference to the view, and the view
    // then gets a pointer to the battle. Both must live until the decision is made, and the
    // pointer isn't set yet while the battle is being built.
    Battle battle(view);
    view.Battle = &battle;
    CcgRpc::Decision decision = MakeDecision(CcgRpc::NO_COMMAND);
    if (effectContext && offer) {
        decision = ChooseOffer(view, *offer, *effectContext);
    } else if (LogicalAnd(offer, CardCommand::BetrayChoice)) {
        decision = ChooseSacrifice(view, *offer);
    } else if (LogicalAnd(offer, CardCommand::BetrayPlay | CardCommand::PlayToHand)) {
        decision = ChooseFreePlay(view, *offer);
    } else {
        // Counts from 0, so 60 calls may decide something. The next one fails the test, leaves
        // NO_COMMAND standing and thereby sets the count back for the next turn.
        if (_movesThisTurn++ < MostMovesPerTurn)
            decision = DecideMainPhase(view, mayAttack);
        if (decision.type() == CcgRpc::NO_COMMAND)
            _movesThisTurn = 0;
    }
    decision.set_command_uid(commandList.list_uid());
    // A custom choice names no target. Storing it would wipe out the creature that FindBestEffect
    // needs if the same card asks again.
    if (decision.type() != CcgRpc::CUSTOM_CHOICE)
        _lastTarget = CardNetUid(decision.target_card_net_uid());
    return decision;
}

std::optional<int32_t> ComputerPlayer::FindBestEffect(const AiView& view, const TriggerContext& asking) const {
    const TriggeredEffect& effect = *asking.TriggeredEffect;
    // With fewer than two groups there is nothing to compare. The caller then falls back on the
    // cards shown or on a guess.
    if (effect.CustomUiEffectGroups.size() < 2 || !asking.EffectOwner)
        return {};
    return MovePlanner(view).FindBestChoice(
        {*asking.EffectOwner, effect.EffectGroup.Effects, effect.EffectTargetWeight, effect.AiTargetRules},
        effect.CustomUiEffectGroups, view.Find(_lastTarget.Id));
}

CardList ComputerPlayer::ChooseMulligan(const CardList& hand) {
    CardList late;
    std::ranges::copy_if(hand, std::back_inserter(late),
                         [](const ServerCard* card) { return CostOf(*card) >= LateCost; });
    return late;
}

CcgRpc::Decision ComputerPlayer::DecideMainPhase(const AiView& view, bool mayAttack) {
    const Battle& battle = *view.Battle;
    AttackPlanner::Plan attacks;
    if (mayAttack)
        attacks = AttackPlanner::FindBest(view, battle.Now());
    // An attack plan that ends with the opponent dead goes ahead of any card.
    if (attacks.HasAttack() && attacks.Position.Stances[battle.OpponentsAvatar()].Health <= 0)
        return MakeDecision(battle, attacks);
    const MovePlanner planner =
        mayAttack && view.Attention.PlansAttacks ? MovePlanner(view, attacks.Worth) : MovePlanner(view);
    std::optional<AiMove> move = planner.FindNext();
    if (!move)
        return attacks.HasAttack() ? MakeDecision(battle, attacks) : MakeDecision(CcgRpc::NO_COMMAND);
    // Cards come before attacks, which then reckon with them. But attacks may make room in a full lane for a card, or
    // strengthen it.
    const ServerCard* card = view.Find(move->Decision.actor_card_net_uid());
    // A move that discards something, or a card with HasEmpower, waits while an attack is left.
    // The plan is made afresh at the next call, so the card gets its turn once the attacks run
    // out.
    const bool isLater =
        !move->Decision.discard_card_net_uids().empty() || (card && card->Has(AttributeType::HasEmpower));
    return isLater && attacks.HasAttack() ? MakeDecision(battle, attacks) : std::move(move->Decision);
}

CcgRpc::Decision ComputerPlayer::ChooseOffer(const AiView& view, const CcgRpc::CardCommandState& offer,
                                             const TriggerContext& asking) {
    if (!LogicalAnd(&offer, CardCommand::EffectGroupChoice))
        return ChooseTarget(view, offer, asking);
    CcgRpc::Decision decision = MakeDecision(CcgRpc::CUSTOM_CHOICE, offer.card_net_uid());
    const auto groups = static_cast<int32_t>(asking.TriggeredEffect->CustomUiEffectGroups.size());
    switch (asking.TriggeredEffect->CustomUiType) {
        case CustomCardUiType::Exalt:
            // The first answer says yes.
            break;
        case CustomCardUiType::DiscardChoice:
        case CustomCardUiType::DiscardViewZone: {
            // The second answer throws the card away, if it could not be played soon.
            constexpr int32_t TurnsToWait = 3;
            const CardList seen = view.GameState.CardCatalog->GatherCardsInZone(view.Me.NetId, GameZoneName::View);
            // On turn 4 the reach is 7: a card for 8 is thrown away, one for 7 is kept. With no
            // card in view the answer is 0.
            const int32_t reach = view.Me.QueryAttribute(AttributeType::TurnCount).Value + TurnsToWait;
            decision.set_custom_choice(!seen.empty() && CostOf(*seen.front()) > reach ? 1 : 0);
            break;
        }
        default:
            // The index of a shown card serves as the answer only if it can't exceed the groups.
            // With 3 groups and 5 cards it might be 4, so a guess from 0 to 2 is made instead.
            if (const std::optional<int32_t> best = FindBestEffect(view, asking))
                decision.set_custom_choice(*best);
            else if (offer.display_cards_size() > 0 && (groups <= 1 || offer.display_cards_size() <= groups))
                decision.set_custom_choice(ChooseCard(offer));
            else if (groups > 1)
                decision.set_custom_choice(_guesses.GenerateInRange(0, groups - 1));
    }
    return decision;
}
