#pragma once

#include <functional>
#include <string>

#include "base/Stopwatch.h"
#include "engine/Event.h"
#include "engine/Singleton.h"
#include "services/core/PubSub.h"
#include "services/core/ResultCode.h"

// How two friends agree on a match: the challenger's match request makes the backend ask the friend, and the answers of
// both sides travel as push messages. There is one challenge at a time. It belongs to the menus, so the next scene ends
// it without a message.
class ChallengeFlow : public Singleton<ChallengeFlow> {
    DESCRIBED(ChallengeFlow, Component)

public:
    // A friend waits for an answer; the player chooses a deck; the match request has left.
    enum class Phase { None, Asked, Choosing, Sent };

    struct Question {
        std::string FriendOuid;
        std::function<void(bool isAccepted)> Answer;
    };
    Event<const Question&> OnAsked;
    // The player has challenged a friend, or accepted.
    Event<> OnEntered;
    // The player chooses a deck for the match, perhaps once more.
    Event<> OnChoosing;

    struct Ending {
        Phase During;
        std::string FriendOuid;
        // The key of a text with the friend's name. Empty when the player has left.
        std::string ReasonKey;
    };
    // The challenge has ended without a match.
    Event<const Ending&> OnEnded;

    Phase CurrentPhase() const { return _phase; }
    // Empty when there is no challenge.
    const std::string& FriendOuid() const { return _inChallengeFlowWithOuid; }
    bool UsesTurnTimers() const { return _useChallengeTurnTimers; }

    void ShowPlayWinForChallenge(const std::string& ouid, bool useTurnTimers);
    void ReEnterChallengePlayWin();
    // The backend has taken the match request; the wait for the other side begins.
    void HandleChallengeSent();
    void OnChallengeMatchmakingError(ResultCode resultCode);
    // The player leaves: the friend is told, and the match request cancelled. False when there is no challenge.
    bool HandleFlowCancelled();
    // The player has turned to something else while a deck was to be chosen.
    void LeaveChoice();

private:
    struct ChallengeMessage {
        std::string ouid;
        std::string type;
    };

    void OnRegistration() override;
    void FixedStep() override;

    void Begin(const std::string& ouid, Phase phase);
    bool IsChoiceOpen() const;
    void End(const std::string& reasonKey);
    void Leave(const std::string& reasonKey);
    void HandleChallengePush(const std::string& type, const std::string& payload);
    Routine Hear(ChallengeMessage message);
    void HandleChallengeMessage(const ChallengeMessage& message);
    void HandleChallengeRequest(const std::string& ouid);
    void HandleAnswer(const std::string& ouid, int question, bool isAccepted);
    void HandleChallengeEnded(const ChallengeMessage& message, const std::string& reasonKey);
    bool IsAskedByRequest(const std::string& ouid) const;
    const char* FindRefusal(const std::string& ouid) const;
    bool InValidChallengeState() const;

    Phase _phase = Phase::None;
    std::string _inChallengeFlowWithOuid;
    bool _requestWasFromFriend = false;
    bool _useChallengeTurnTimers = false;
    Stopwatch _challengeTimer;
    // Grows with each question. An answer may come when its challenge is over.
    int _question = 0;
    // The last match request that has asked a friend.
    struct Request {
        std::string Id;
        std::string FriendOuid;
    };
    Request _request;
};
