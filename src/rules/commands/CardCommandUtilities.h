#pragma once

#include "config/effects/Abilities.h"
#include "rules/commands/BoardLaneMask.h"
#include "rules/effects/ConditionalArguments.h"

// At what the text of a card may be aimed. Holds references into that text.
struct TargetRules {
    PlayTargetingType Type;
    const std::vector<Ptr<Effect>>& Effects;
    const std::vector<DecisionConditionalExpression>& Selectors;
    bool IsDamageOnly = false;

    static TargetRules Of(const PlayCardAbility& ability) {
        return {ability.PlayTargetingType, ability.EffectGroup.Effects, ability.TargetSelectors, ability.IsDamageOnly};
    }
};

// Whether a card can be played, attack, use its ability or hit a target. Command lists are built with these tests, and
// decisions are checked with them. The player arguments are those of `MakeActor`.
namespace CardCommandUtilities {

// The key of what a player is told when a card has no words of its own for its target.
inline constexpr const char* GeneralTargetPrompt = "selection.prompts.chooseTarget";

// The arguments for a player who may give a command, before anything is chosen.
PlayerConditionalArguments MakeActor(ServerCardCatalog& catalog, PlayerState& player, PlayerSpan players);
// What playing the card does at the level that its player has reached. None for a card without such a text.
const PlayCardAbility* FindPlayAbility(const ServerCard& card, const PlayerState& player);
// The lane that a player's decision names. Invalid for none, and for the opponent's when there is no opponent.
LaneIdentifier FindTargetedLane(CcgRpc::BoardLaneTarget target, const PlayerState* player, const PlayerState* opponent);
// 0 for a left lane and 1 for a right one, on whichever half of the board.
int32_t FindLaneIndex(CcgRpc::BoardLaneTarget target);
bool TargetRequirementsMet(PlayTargetingType targetingType, bool hasValidTarget);
BoardLaneMask GatherRepositionBoardLanes(const ServerCardCatalog& catalog, const ServerCard& card,
                                         BoardLaneMask openLanes);

bool PlayerRequirementsMet(const std::vector<Ptr<IPlayerRequirement>>& requirements,
                           const PlayerConditionalArguments& playerArguments,
                           const CardConditionalArguments& cardArguments);
bool CardRequirementsMet(const std::vector<Ptr<ICardRequirement>>& requirements,
                         const CardConditionalArguments& cardArguments,
                         const PlayerConditionalArguments& playerArguments);
bool LaneRequirementsMet(const std::vector<Ptr<ILaneRequirement>>& requirements,
                         const LaneConditionalArguments& laneArguments, const CardConditionalArguments& cardArguments,
                         const PlayerConditionalArguments& playerArguments);

bool ManaRequirementsMet(const ServerCard& card, const PlayerConditionalArguments& playerArguments);
// An enemy card on the board forbids the card's cost.
bool HasManaCostRestriction(const ServerCard& card, PlayerUniqueId playerId, const ServerCardCatalog& catalog);
bool ManaRingRequirementsMet(const PlayerState& player);

// Leaves aside where the card is to go.
bool PlayCardPrerequisitesMet(ServerCard& card, const PlayerConditionalArguments& playerArguments);
// The lanes of the player's board that let the card in, also full ones.
BoardLaneMask FindLegalLanes(ServerCard& card, const PlayerConditionalArguments& playerArguments);
bool AttackCardPrerequisitesMet(ServerCard& attacker, const PlayerConditionalArguments& playerArguments);
bool StrongHintPrerequisitesMet(ServerCard& card, const PlayerConditionalArguments& playerArguments);
bool ActiveAbilityPrerequisitesMet(ServerCard& card, const PlayerConditionalArguments& playerArguments);

// Counts a target that is immune, too.
bool HasAttackTarget(ServerCard& attacker, const PlayerConditionalArguments& playerArguments);
CardList GatherAttackTargets(ServerCard& attacker, const PlayerConditionalArguments& playerArguments);

// The target may be none.
bool IsValidSpellTarget(ServerCard& card, const TargetRules& rules, ServerCard* targetCard,
                        const PlayerConditionalArguments& playerArguments);
bool IsValidSpellTarget(ServerCard& card, const TargetRules& rules, const LaneIdentifier& lane,
                        const PlayerConditionalArguments& playerArguments);

}  // namespace CardCommandUtilities
