#pragma once

#include <cstdint>
#include <string>

// The one campaign whose acts are puzzles, for the screens that lead there.
namespace Puzzles {

// 0 when the content has none.
int32_t FindCampaignId();
// To be called when its tile is pressed. When it cannot be opened now, this tells the player or the log and answers 0.
int32_t FindCampaignToOpen(const std::string& caller);

// Whether the player owns an act of the puzzles.
struct Verdict {
    bool IsOwned = false;
    // What the log should tell when the content has nothing to play there.
    std::string Fault = {};
};
Verdict Judge(const std::string& caller, int32_t campaignId, int32_t actId);

}  // namespace Puzzles
