#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "config/modes/Campaign.h"
#include "localserver/LocalBackend.h"

namespace LocalServer {

// Gathers what one step in a story brings, and grants it as one reward.
class StoryRewards {
public:
    // By a key of the campaigns; an empty one brings nothing.
    void AddBundle(std::string_view key);
    void AddTitle(const UniqueResourceReference& title);
    void AddGold(int64_t gold);

    // It waits until the player claims it. Answers a list with the reward as clients get it, or an empty one.
    JsonValue Grant(LocalBackend& backend, const std::string& ouid) const;

private:
    std::vector<RewardPart> _parts;
};

}  // namespace LocalServer
