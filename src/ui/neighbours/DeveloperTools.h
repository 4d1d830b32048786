#pragma once

#include "base/Neighbour.h"
#include "config/match/MatchIds.h"
#include "match/protocol/Messages.h"

class BoardState;

// The windows that only testers get.
class DeveloperTools : public Neighbour<DeveloperTools> {
public:
    // A match's scene has come up.
    virtual void SetBoardState(BoardState&) {}
    virtual void DebugCardClick(CardNetUid) {}
    virtual void NotifyUpdatePlayerStates(const CcgRpc::FullGameState&) {}
    // In seconds, as the HUD was told.
    virtual void SetTurnTimeLength(bool /*isPlayer*/, float /*time*/, float /*initialTimeAllowed*/) {}
};
