#pragma once

#include <string>
#include <vector>

#include "engine/Answer.h"
#include "services/features/progress/Rewards.h"

class Card3D;
class RewardContainer;

// Turns rewards into things on the table.
namespace Rewards3dFactory {

// More entries than these are listed in a window.
inline constexpr size_t CardCountToTriggerCollectionUi = 5;

std::string GetContainerName(RewardContainerType type, RewardRarity rarity);
// A pack, coins, gems or tickets; empty for anything else.
std::string GetRewardPrefabPath(const AcceptRewardResult& result);
std::vector<AcceptRewardResult::ItemType> CardItemsOf(const AcceptRewardResult& result);

// Inactive. A plain book stands in for one that cannot be loaded; none when that fails too.
Routine GetRewardContainer(RewardContainerType type, RewardRarity rarity, Ref<SceneObject> parent,
                           Answer<Ref<RewardContainer>> loaded);
// As many as there are copies, ready to be looked at.
std::vector<Ref<Card3D>> CloneCards(const std::vector<AcceptRewardResult::ItemType>& items);

}  // namespace Rewards3dFactory
