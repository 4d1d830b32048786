#include "rules/host/MatchConfiguration.h"

#include "rules/NotBuilt.h"

namespace MatchConfiguration {

void AddCustomLanesToStartInfo(const std::vector<std::string>& laneTypeOverrides, const std::vector<int32_t>& laneSizes,
                               const std::vector<std::vector<DeckCardInfo>>& laneCards,
                               const std::vector<DeckCardInfo>& handCards, StartInfo& startInfo) {
    NotBuilt("MatchConfiguration.AddCustomLanesToStartInfo");
}

}  // namespace MatchConfiguration
