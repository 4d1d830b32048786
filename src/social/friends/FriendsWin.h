#pragma once

#include "engine/Component.h"

class MatchSeekingWin;
class PlayWin;

// Friends, their challenges, and the chat.
// STAND-IN
class FriendsWin : public Component {
    DESCRIBED(FriendsWin, Component)

public:
    NESTED_ENUM(Mode, int32_t, Uninitialized, MainMenu, Match);

    void Initialize(Mode, const Ref<PlayWin>&, const Ref<MatchSeekingWin>&) {}
    bool IsFriendsPanelVisible() const { return false; }
    void ToggleFriendsPanel() {}
    void ToggleChatWin() {}
    void HideFriendsPanelAndChatWin() {}
    void ReEnterChallengePlayWin() {}
    static void HandleChallengeSent() {}
    // True when a challenge was under way, whose request it has cancelled.
    static bool HandleFlowCancelled() { return false; }
};
