/*
 * Decides whether a player has lost, and so whether the match is over. HasLost asks the loss
 * conditions through DidPlayerLose and falls back on a dying avatar when that list is empty.
 * IsDecided is true as soon as one player has lost.
 */
#include "rules/triggers/MatchResult.h"

#include <algorithm>

#include "rules/effects/ConditionalArguments.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

bool MatchResult::DidPlayerLose(const std::vector<Ptr<IPlayerRequirement>>& lossConditions, PlayerState& potentialLoser,
                                PlayerState* otherPlayer, ServerCardCatalog& cardCatalog) {
    if (potentialLoser.ForceLoss)
        return true;
    // The player under test is both self and inciter, and the other one fills the target and
    // opponent roles.
    const PlayerConditionalArguments players{.CardCatalog = &cardCatalog,
                                             .SelfPlayerState = &potentialLoser,
                                             .InciterPlayerState = &potentialLoser,
                                             .EventTargetPlayerState = otherPlayer,
                                             .OpponentPlayerState = otherPlayer};
    const CardConditionalArguments cards{.CardCatalog = &cardCatalog};
    return std::ranges::any_of(lossConditions, [&](const Ptr<IPlayerRequirement>& condition) {
        PlayerConditionalLog silent;
        return condition->IsRequirementMet(silent, players, cards, {});
    });
}

bool MatchResult::HasLost(const TriggerGameState& gameState, PlayerState& player) {
    // Without a condition list nobody loses, not even by ForceLoss, which is read further down.
    if (!gameState.LossConditions)
        return false;
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    if (DidPlayerLose(*gameState.LossConditions, player, gameState.FindOtherPlayer(player.NetId), catalog))
        return true;
    // Content without a rule of its own ends with the avatar.
    const ServerCard* avatar = gameState.LossConditions->empty() ? catalog.FindAvatar(player.NetId) : nullptr;
    // With conditions in the list no avatar was looked up, so the test above has the last word.
    return avatar && avatar->IsDying();
}

bool MatchResult::IsDecided(const TriggerGameState& gameState) {
    return std::ranges::any_of(gameState.Players, [&](PlayerState* player) { return HasLost(gameState, *player); });
}
