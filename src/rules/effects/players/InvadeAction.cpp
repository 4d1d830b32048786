/*
 * Spends a number of invasions on the target players: one who has no gate gets it made on the
 * creature board, and the invasions left over are raised as events at the strongest gate.
 * `Invade::Execute` drives this, and its helpers work on the match state that comes with the
 * arguments. Making a gate uses up one invasion, and made or met, each invasion is counted for the
 * player.
 */
#include "rules/effects/players/InvadeAction.h"

#include <algorithm>
#include <tuple>

#include "rules/effects/Amounts.h"
#include "rules/effects/References.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

// What a gate costs that comes back to a hand.
static constexpr int32_t PriceOfGate = 3;

namespace PlayerActions {

DESCRIBE(Invade, GateReference, TimesToInvade, IsSummonInvade);

static CardList CreateGate(const PlayerActionArguments& arguments, const EditorCardReference& gateReference,
                           const PlayerState& player) {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    // A new gate goes to the right lane when the player's board has more than one lane, otherwise
    // to the left. If that lane is full, the other one may take it.
    const bool hasRightLane = catalog.FindLaneCount(GameZoneName::CreatureBoard, player.NetId) > 1;
    const InsertPosition place{.Lane = hasRightLane ? LaneIndexEnum::Right : LaneIndexEnum::Left,
                               .UseOtherLaneIfFull = true};
    const GameZone::Position position = place.EvaluateValue(arguments.CardArguments, player.NetId,
                                                            GameZoneName::CreatureBoard, *gameState.RandomGenerator);
    const Card* gate = EvaluateReference(gateReference, arguments, nullptr);
    if (!gate)
        return {};
    ServerCard* self = arguments.CardArguments.SelfCard;
    const Ptr<Enchantment> price = EnchantmentUtilities::CreateEnchantment(
        {EnchantmentAttributeModificationType::Set, AttributeType::ManaCost, PriceOfGate});
    return CreateToken::StaticExecuteWithBuffs(
        gameState, {.Creator = self,
                    .TokenCard = gate,
                    .IsPremium = self && self->Premium,
                    .InsertionPosition = position,
                    .NewOwnerNetId = player.NetId,
                    .PermanentEnchantments = {Make<EnchantmentInstance>(price, 1, 0, nullptr)},
                    .AssetHash = self ? self->FindOverrideOrDefaultAssetHash(CardFxAction::CreateToken) : -1});
}

// Ranks by gate level, then by the higher lane index, then by the lower card index, which is
// negated for that. Of two gates of level 2 in one lane at indices 1 and 3, the first wins, as -1
// is greater than -3. Null when there are no gates.
static ServerCard* FindStrongestGate(const ServerCardCatalog& catalog, const CardList& gates) {
    auto rank = [&](const ServerCard* gate) {
        const GameZone::Position position = catalog.FindCardPosition(*gate);
        return std::tuple(gate->QueryAttribute(AttributeType::UmbrathGateLevel).Value, position.LaneIndex,
                          -position.CardIndex);
    };
    return gates.empty() ? nullptr : *std::ranges::max_element(gates, {}, rank);
}

static void CountInvasion(const TriggerGameState& gameState, PlayerState& player, ServerCard* invader) {
    // The counter goes up before the event is raised, so whatever answers the event reads a number
    // that includes this invasion. Without an acting card only the counter changes.
    player.SetRareAttribute(RareAttributeType::InvadeCounter,
                            player.QueryAttribute(RareAttributeType::InvadeCounter).Value + 1);
    if (!invader)
        return;
    ServerEffectUtilities::TriggerEffectEvent(gameState,
                                              {EffectTriggerType::WhenCardInvades, invader, gameState.Players});
    ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::InvadeCount, gameState, invader, nullptr, 1);
}

void Invade::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    ServerCard* invader = actionArguments.CardArguments.SelfCard;
    // The number counts for all players together.
    int32_t invasions = EvaluateValue(TimesToInvade, actionArguments);
    for (PlayerState* target : actionArguments.ValidTargetList) {
        CardList gates =
            catalog.GatherCardsInZone([](const ServerCard& card) { return card.HasSubtype(CardSubtype::UmbrathGate); },
                                      target->NetId, GameZoneName::CreatureBoard);
        // On a full board without a gate none is made; `gate` then stays null and the invasions
        // are only counted.
        if (gates.empty() && catalog.GetEmptySlotsInZone(GameZoneName::CreatureBoard, target->NetId) > 0) {
            gates = CreateGate(actionArguments, GateReference, *target);
            CountInvasion(gameState, *target, invader);
            invasions--;
        }
        ServerCard* gate = FindStrongestGate(catalog, gates);
        // With 3 invasions and a new gate, making it takes one and the loop spends the other 2 at
        // that same gate.
        for (; invasions > 0; invasions--) {
            if (gate)
                ServerEffectUtilities::TriggerDirectEffectEvent(
                    gameState, {EffectTriggerType::Invade, gate, nullptr, gameState.Players, IsSummonInvade});
            CountInvasion(gameState, *target, invader);
        }
    }
}

}  // namespace PlayerActions
