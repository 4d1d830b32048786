#include "rules/state/ServerCardCatalog.h"

#include "rules/NotBuilt.h"

bool ServerCardCatalog::AreTargetRequirementsMet(const Card& cardDefinition, ServerCard& card, PlayerState& player,
                                                 PlayerState* opponent, PlayerSpan players, PlayTargets& targets) {
    return NotBuilt<bool>("ServerCardCatalog.AreTargetRequirementsMet");
}

CardList ServerCardCatalog::GatherSpellCardTargets(ServerCard& card, PlayTargetingType targetingType,
                                                   const std::vector<Ptr<Effect>>& effects,
                                                   const std::vector<DecisionConditionalExpression>& targetSelectors,
                                                   PlayerSpan players, bool isDamageOnly, bool useItemOwnerAsSource) {
    return NotBuilt<CardList>("ServerCardCatalog.GatherSpellCardTargets");
}

std::vector<CcgRpc::BoardLaneTarget> ServerCardCatalog::GatherSpellLaneTargets(
    ServerCard& card, PlayTargetingType targetingType,
    const std::vector<DecisionConditionalExpression>& targetSelectors, PlayerState& player, PlayerState* opponent) {
    return NotBuilt<std::vector<CcgRpc::BoardLaneTarget>>("ServerCardCatalog.GatherSpellLaneTargets");
}

std::vector<CcgRpc::BoardLaneTarget> ServerCardCatalog::GatherMobilizeLaneTargets(const ServerCard& card,
                                                                                  const PlayerState& player) {
    return NotBuilt<std::vector<CcgRpc::BoardLaneTarget>>("ServerCardCatalog.GatherMobilizeLaneTargets");
}

bool ServerCardCatalog::TestBetrayRequirements(ServerCard& card, PlayerState& player, PlayerState* opponent,
                                               PlayerSpan players) {
    return NotBuilt<bool>("ServerCardCatalog.TestBetrayRequirements");
}
