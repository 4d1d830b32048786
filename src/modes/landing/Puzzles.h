#pragma once

#include <cstdint>
#include <string>

// The one campaign whose acts are puzzles, for the screens that lead there.
namespace Puzzles {

// 0 when the content has none.
int32_t FindCampaignId();
// After a press on its tile. 0, after telling the player or the log, when it cannot be opened now.
int32_t FindCampaignToOpen(const std::string& caller);

struct Verdict {
    bool IsOwned = false;
    // For the log, when the content has nothing to play there.
    std::string Fault = {};
};
Verdict Judge(int32_t campaignId, int32_t actId);

}  // namespace Puzzles
