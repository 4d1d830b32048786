#pragma once

#include <deque>
#include <functional>
#include <span>
#include <vector>

#include "config/cards/Keywords.h"
#include "config/effects/EffectTriggerType.h"
#include "config/effects/TriggeredEffect.h"
#include "config/match/CardLaneType.h"
#include "config/match/GameZone.h"
#include "match/protocol/Messages.h"
#include "rules/history/HistoryItems.h"
#include "rules/history/HistoryPlayerDiffLogger.h"

namespace google::protobuf {
template <class Element>
class RepeatedPtrField;
}

class PlayerServiceClient;

// Opens an event of the history.
struct HistoryEvent {
    CcgRpc::HistoryType Type;
    PlayerUniqueId ActingPlayer;
    CardNetUid Actor;
    CardNetUid Target;
    int32_t AssetHash = -1;
    bool IgnoredByClientLog = false;
    EffectTriggerType TriggerType = EffectTriggerType::Invalid;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
    std::span<const CcgRpc::HistoryCard> AffectedCards;
    UIGameMechanicTypes MechanicType = UIGameMechanicTypes::Invalid;
    int32_t ActingLaneIndex = -1;
    int32_t ActingLaneType = -1;

    // Most lanes act for nobody; these are shown as the source of what their player sets off.
    bool IsShownAtLane() const {
        return ActingLaneType == static_cast<int32_t>(CardLaneType::Mania) ||
               ActingLaneType == static_cast<int32_t>(CardLaneType::Dementia);
    }
};

// Who a copy of the history is for.
struct HistoryReader {
    PlayerUniqueId Player;
    // Sees the cards of both players.
    bool IsDualObserver = false;
};

// Everything that happened in a match, in the order in which the clients show it: events that may hold events, and
// instants within them. Holds the full truth; what a recipient must not know is taken out when it is sent.
class HistoryLog {
public:
    NESTED_ENUM(FullGameStateSendRule, int32_t, Exclude, Include);

    HistoryPlayerDiffLogger PlayerDiffLogger;
    // Makes an item with the full state of the match, which is sent under every rule. Without it a client that comes
    // back reads the past with today's cards.
    std::function<HistoryItemPtr()> DescribeMatch;

    // ---- Writing: HistoryLog.cpp ----

    void StartEvent(const HistoryEvent& event);
    // Refused outside of events.
    void AddInstant(HistoryItemPtr instantItem);
    // Takes back what was not sent yet.
    void RemoveInstant(const HistoryItemPtr& instantItem);
    // False for an empty event of a triggered effect, which leaves no trace.
    bool EndEvent();
    void TryEndAllEvents();
    int32_t OpenEventCount() const { return _openHeaderCount; }

    // Joins the last two instants when they differ in cards and players only.
    void AttemptInstantItemMerge();
    // Joins the event just closed to the one before it when they differ in cards only.
    void AttemptEffectEventMerge();

    // These stand outside of events, too.
    void AddCardCommandItem(HistoryItemPtr item);
    void AddInitialGamestate(HistoryItemPtr item);
    void AddFullGameState(HistoryItemPtr item);
    void AddFloatingCardItem(HistoryItemPtr item);
    void AddTurnTimingItem(HistoryItemPtr item);

    void SetProcessingCheat(bool processing) { _processingCheat = processing; }

    // The header's own index, with a log line, when the event is not closed.
    static int32_t FindEventFooterIndex(std::span<const HistoryItemPtr> itemList, int32_t headerIndex);

    // ---- Sending: HistoryLogSending.cpp. Each recipient gets a copy without what it may not know ----

    CcgRpc::HistoryQueue GenerateHistoryQueue(int32_t firstIndex, int32_t lastIndex, const PlayerServiceClient& client,
                                              FullGameStateSendRule fullGameStateSendRule) const;
    void SendUnsentMessages(std::span<PlayerServiceClient* const> clients,
                            std::span<PlayerServiceClient* const> observerClients,
                            FullGameStateSendRule fullGameStateSendRule);
    // Empty as long as the log holds a single item.
    CcgRpc::HistoryQueue GenerateFullReplayForPlayer(const PlayerServiceClient& client,
                                                     FullGameStateSendRule fullGameStateSendRule) const;
    CcgRpc::HistoryQueue GetCompleteHistoryQueue(const PlayerServiceClient& client) const;
    // What a client that comes back has missed: the state before it, then the events.
    void AddPastHistoryToFullState(CcgRpc::FullGameState& fullGameState, const PlayerServiceClient& client) const;

    static bool IsCardVisibleToMessageRecipient(const CcgRpc::HistoryCard& card, const GameZone& zoneConfig,
                                                PlayerUniqueId recipientId, PlayerUniqueId actorId,
                                                SanitizeRule sanitizeRule);
    static void SanitizeCard(CcgRpc::HistoryCard& card, const HistoryReader& reader, PlayerUniqueId actorId,
                             SanitizeRule sanitizeRule);
    static void SanitizeCardList(google::protobuf::RepeatedPtrField<CcgRpc::HistoryCard>& cards,
                                 const HistoryReader& reader, PlayerUniqueId actorId, SanitizeRule sanitizeRule);
    static void SanitizeFullGameState(CcgRpc::FullGameState& gameState, const HistoryReader& reader);
    static void SanitizeCardCommandItem(bool ownedByOpponent, CcgRpc::HistoryItem& itemToSanitize,
                                        bool isDualSpectator);

private:
    // A client that comes back is told at least so many events again. The match is described once for as many, because
    // that takes longer than an event.
    static constexpr size_t RecoveryPoints = 20;

    struct RecoveryPoint {
        int32_t HeaderIndex;
        // Only the first point and each 20th one have it, if `DescribeMatch` is set.
        HistoryItemPtr StateBefore;
    };

    void AddRecoveryPoint();
    void CopyHistory(CcgRpc::HistoryQueue& queue, int32_t firstIndex, int32_t lastIndex,
                     const PlayerServiceClient& client, FullGameStateSendRule fullGameStateSendRule) const;
    int32_t LastIndex() const { return static_cast<int32_t>(_messageLog.size()) - 1; }
    bool IsLastUnsent(CcgRpc::HistoryType type) const;
    void RemoveEvent(int32_t headerIndex);
    void AddStateItem(HistoryItemPtr item, CcgRpc::HistoryType type, const char* operation);
    void LogLastTypes() const;

    std::vector<HistoryItemPtr> _messageLog;
    int32_t _openHeaderCount = 0;
    // What is sent stays as it is: recipients count on it.
    int32_t _lastMessageSentIndex = -1;
    // Where the latest events on the top level begin.
    std::deque<RecoveryPoint> _recoveryPoints;
    bool _processingCheat = false;
};
