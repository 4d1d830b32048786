/*
 * Defines the catalog's methods for command items, command states and floating cards. Each body is
 * a single call to NotBuilt with the method's qualified name, and none of them reads its arguments
 * or touches the catalog. The methods don't call each other, so no order of calls matters among
 * them.
 */
#include "rules/state/ServerCardCatalog.h"

#include "match/protocol/PlayerService.pb.h"
#include "rules/NotBuilt.h"

// The return type has to be given to NotBuilt explicitly, because the name is its only argument
// and the type can't be deduced from that.
CcgRpc::CardCommandItem ServerCardCatalog::GenerateMulliganCardCommandItem(const PlayerState& player) {
    return NotBuilt<CcgRpc::CardCommandItem>("ServerCardCatalog.GenerateMulliganCardCommandItem");
}

CcgRpc::CardCommandItem ServerCardCatalog::GenerateCardCommandItem(PlayerState& player, PlayerState* opponent,
                                                                   PlayerSpan players) {
    return NotBuilt<CcgRpc::CardCommandItem>("ServerCardCatalog.GenerateCardCommandItem");
}

CcgRpc::CardCommandItem ServerCardCatalog::GenerateProphecyCardCommandItem(PlayerState& player, PlayerState* opponent,
                                                                           PlayerSpan players, ServerCard& prophecyCard,
                                                                           bool allowPlayToHand) {
    return NotBuilt<CcgRpc::CardCommandItem>("ServerCardCatalog.GenerateProphecyCardCommandItem");
}

CcgRpc::CardCommandItem ServerCardCatalog::GenerateBetrayCardCommandItem(PlayerState& player, PlayerState* opponent,
                                                                         PlayerSpan players, ServerCard& actionCard) {
    return NotBuilt<CcgRpc::CardCommandItem>("ServerCardCatalog.GenerateBetrayCardCommandItem");
}

CcgRpc::CardCommandItem ServerCardCatalog::GenerateEffectCommandItem(
    const TriggerContext& context, PlayerState& player, PlayerState* opponent, PlayerSpan players,
    const std::vector<CustomDisplayCard>& displayCards) {
    return NotBuilt<CcgRpc::CardCommandItem>("ServerCardCatalog.GenerateEffectCommandItem");
}

// With no value to return, NotBuilt is called without a type. The command state is not written to
// in this body.
void ServerCardCatalog::FillPlayCardCommandState(CcgRpc::CardCommandState& commandState, ServerCard& card,
                                                 PlayerState& player, PlayerState* opponent, PlayerSpan players) {
    NotBuilt("ServerCardCatalog.FillPlayCardCommandState");
}

void ServerCardCatalog::FillPlayCardCommandStateNoPrerequisites(CcgRpc::CardCommandState& commandState,
                                                                ServerCard& card, const Card& cardDefinition,
                                                                PlayerState& player, PlayerState* opponent,
                                                                PlayerSpan players, BoardLaneMask legalLanes,
                                                                BoardLaneMask filledLanes) {
    NotBuilt("ServerCardCatalog.FillPlayCardCommandStateNoPrerequisites");
}

// The method is const, unlike the others here, so a body may change the command list that it is
// given but not the catalog's own members.
void ServerCardCatalog::AttachFullLaneCardsToCommandList(const PlayerState& player,
                                                         CcgRpc::CardCommandList& commandList) const {
    NotBuilt("ServerCardCatalog.AttachFullLaneCardsToCommandList");
}

// Both overloads pass the same name, so that text alone doesn't tell which of them was called. The
// argument types decide: players here, a finished command list below.
CcgRpc::FloatingCards ServerCardCatalog::GenerateFloatingCardList(PlayerState& player, PlayerState* opponent) {
    return NotBuilt<CcgRpc::FloatingCards>("ServerCardCatalog.GenerateFloatingCardList");
}

CcgRpc::FloatingCards ServerCardCatalog::GenerateFloatingCardList(const CcgRpc::CardCommandList& commandList) {
    return NotBuilt<CcgRpc::FloatingCards>("ServerCardCatalog.GenerateFloatingCardList");
}
