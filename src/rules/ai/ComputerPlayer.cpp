#include "rules/ai/ComputerPlayer.h"

#include "match/protocol/PlayerService.pb.h"
#include "rules/NotBuilt.h"

CcgRpc::Decision ComputerPlayer::Decide(const TriggerGameState& gameState, PlayerState& player,
                                        const CcgRpc::CardCommandList& commandList, const TriggerContext* effectContext,
                                        bool mayAttack) {
    return NotBuilt<CcgRpc::Decision>("ComputerPlayer.Decide");
}
