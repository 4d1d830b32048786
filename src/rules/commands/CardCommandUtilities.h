#pragma once

#include "config/effects/Abilities.h"
#include "rules/commands/BoardLaneMask.h"
#include "rules/effects/ConditionalArguments.h"

struct Card;

// Whether a card can be played, attack, use its ability or hit a target. Command lists are built with these tests, and
// decisions are checked with them. The opponent may be none.
namespace CardCommandUtilities {

// The key of what a player is told when a card has no words of its own for its target.
inline constexpr const char* GeneralTargetPrompt = "selection.prompts.chooseTarget";

// A player who may give a command, before anything is chosen.
PlayerConditionalArguments MakeActor(ServerCardCatalog& catalog, PlayerState& player, PlayerState* opponent);
// What playing the card does at the level that its player has reached. None for a card without such a text.
const PlayCardAbility* FindPlayAbility(const ServerCard& card, const PlayerState& player);
// The lane that a player's decision names. Invalid for none, and for the opponent's when there is no opponent.
LaneIdentifier FindTargetedLane(CcgRpc::BoardLaneTarget target, const PlayerState* player, const PlayerState* opponent);
// 0 for the left one, whose board it may be.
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

// Takes out of `legalLanes` what the card may not be played to.
bool PlayCardPrerequisitesMet(ServerCard& card, const Card& cardDefinition, BoardLaneMask& legalLanes,
                              const PlayerConditionalArguments& playerArguments, bool testBetray);
bool AttackCardPrerequisitesMet(ServerCardCatalog& catalog, PlayerState& player, PlayerState* opponent,
                                ServerCard& attacker);
bool StrongHintPrerequisitesMet(ServerCardCatalog& catalog, PlayerState& player, PlayerState* opponent,
                                ServerCard& card);
bool ActiveAbilityPrerequisitesMet(ServerCard& card, const PlayerConditionalArguments& playerArguments);

bool HasAttackTarget(ServerCardCatalog& catalog, PlayerState& player, PlayerState* opponent, ServerCard& attacker,
                     bool allowImmuneTargets);
CardList GatherAttackTargets(ServerCardCatalog& catalog, PlayerState& player, PlayerState* opponent,
                             ServerCard& attacker, bool allowImmuneTargets);

bool IsValidSpellTarget(ServerCard& card, const std::vector<Ptr<Effect>>& effects,
                        const std::vector<DecisionConditionalExpression>& targetSelectors, ServerCard* targetCard,
                        ServerCardCatalog& catalog, PlayerSpan players, bool isDamageOnly);
bool IsValidSpellTarget(ServerCard& card, const std::vector<Ptr<Effect>>& effects,
                        const std::vector<DecisionConditionalExpression>& targetSelectors, ServerCard* targetCard,
                        ServerCardCatalog& catalog, const PlayerConditionalArguments& playerArguments,
                        bool isDamageOnly);
// The same for a lane.
bool IsValidSpellTarget(ServerCard& card, const std::vector<DecisionConditionalExpression>& targetSelectors,
                        const LaneIdentifier& lane, ServerCardCatalog& catalog, PlayerSpan players);
bool IsValidSpellTarget(ServerCard& card, const std::vector<DecisionConditionalExpression>& targetSelectors,
                        const LaneIdentifier& lane, ServerCardCatalog& catalog,
                        const PlayerConditionalArguments& playerArguments);

}  // namespace CardCommandUtilities
