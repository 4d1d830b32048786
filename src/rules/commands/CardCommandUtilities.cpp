#include "rules/commands/CardCommandUtilities.h"

#include "rules/NotBuilt.h"

namespace CardCommandUtilities {

bool TargetRequirementsMet(PlayTargetingType targetingType, bool hasValidTarget) {
    return NotBuilt<bool>("CardCommandUtilities.TargetRequirementsMet");
}

BoardLaneMask GatherRepositionBoardLanes(const ServerCardCatalog& catalog, const ServerCard& card,
                                         BoardLaneMask openLanes) {
    return NotBuilt<BoardLaneMask>("CardCommandUtilities.GatherRepositionBoardLanes");
}

bool PlayerRequirementsMet(const std::vector<Ptr<IPlayerRequirement>>& requirements,
                           const PlayerConditionalArguments& playerArguments,
                           const CardConditionalArguments& cardArguments) {
    return NotBuilt<bool>("CardCommandUtilities.PlayerRequirementsMet");
}

bool CardRequirementsMet(const std::vector<Ptr<ICardRequirement>>& requirements,
                         const CardConditionalArguments& cardArguments,
                         const PlayerConditionalArguments& playerArguments) {
    return NotBuilt<bool>("CardCommandUtilities.CardRequirementsMet");
}

bool LaneRequirementsMet(const std::vector<Ptr<ILaneRequirement>>& requirements,
                         const LaneConditionalArguments& laneArguments, const CardConditionalArguments& cardArguments,
                         const PlayerConditionalArguments& playerArguments) {
    return NotBuilt<bool>("CardCommandUtilities.LaneRequirementsMet");
}

bool ManaRequirementsMet(const ServerCard& card, const PlayerConditionalArguments& playerArguments) {
    return NotBuilt<bool>("CardCommandUtilities.ManaRequirementsMet");
}

bool HasManaCostRestriction(const ServerCard& card, PlayerUniqueId playerId, const ServerCardCatalog& catalog) {
    return NotBuilt<bool>("CardCommandUtilities.HasManaCostRestriction");
}

bool ManaRingRequirementsMet(const PlayerState& player) {
    return NotBuilt<bool>("CardCommandUtilities.ManaRingRequirementsMet");
}

bool PlayCardPrerequisitesMet(ServerCard& card, const Card& cardDefinition, BoardLaneMask& legalLanes,
                              const PlayerConditionalArguments& playerArguments, bool testBetray) {
    return NotBuilt<bool>("CardCommandUtilities.PlayCardPrerequisitesMet");
}

bool AttackCardPrerequisitesMet(ServerCardCatalog& catalog, PlayerState& player, PlayerState* opponent,
                                ServerCard& attacker) {
    return NotBuilt<bool>("CardCommandUtilities.AttackCardPrerequisitesMet");
}

bool StrongHintPrerequisitesMet(ServerCardCatalog& catalog, PlayerState& player, PlayerState* opponent,
                                ServerCard& card) {
    return NotBuilt<bool>("CardCommandUtilities.StrongHintPrerequisitesMet");
}

bool ActiveAbilityPrerequisitesMet(ServerCard& card, const PlayerConditionalArguments& playerArguments) {
    return NotBuilt<bool>("CardCommandUtilities.ActiveAbilityPrerequisitesMet");
}

CardList GatherAttackTargets(ServerCardCatalog& catalog, PlayerState& player, PlayerState* opponent,
                             ServerCard& attacker, bool allowImmuneTargets) {
    return NotBuilt<CardList>("CardCommandUtilities.GatherAttackTargets");
}

bool IsValidSpellTarget(ServerCard& card, const std::vector<Ptr<Effect>>& effects,
                        const std::vector<DecisionConditionalExpression>& targetSelectors, ServerCard* targetCard,
                        ServerCardCatalog& catalog, PlayerSpan players, bool isDamageOnly) {
    return NotBuilt<bool>("CardCommandUtilities.IsValidSpellTarget");
}

bool IsValidSpellTarget(ServerCard& card, const std::vector<Ptr<Effect>>& effects,
                        const std::vector<DecisionConditionalExpression>& targetSelectors, ServerCard* targetCard,
                        ServerCardCatalog& catalog, const PlayerConditionalArguments& playerArguments,
                        bool isDamageOnly) {
    return NotBuilt<bool>("CardCommandUtilities.IsValidSpellTarget");
}

bool IsValidSpellTarget(ServerCard& card, const std::vector<DecisionConditionalExpression>& targetSelectors,
                        const LaneIdentifier& lane, ServerCardCatalog& catalog, PlayerSpan players) {
    return NotBuilt<bool>("CardCommandUtilities.IsValidSpellTarget");
}

bool IsValidSpellTarget(ServerCard& card, const std::vector<DecisionConditionalExpression>& targetSelectors,
                        const LaneIdentifier& lane, ServerCardCatalog& catalog,
                        const PlayerConditionalArguments& playerArguments) {
    return NotBuilt<bool>("CardCommandUtilities.IsValidSpellTarget");
}

}  // namespace CardCommandUtilities
