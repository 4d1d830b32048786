#pragma once

#include <functional>
#include <string>

#include "services/features/matches/MatchRecords.h"

// What a screen asks of the matchmaking.
struct MatchRequest {
    // 0 in arenas and events.
    int64_t DeckId = 0;
    int64_t EventId = 0;
    MatchType Type = MatchType::Solo;
    MatchMode Mode = MatchMode::None;
    IAiDifficulty Difficulty = IAiDifficulty::None;
    ICampaignMatchDesc Story = {};
    int32_t ArenaMatchOrderIndex = 0;
    std::string FriendOuid = {};
    bool UsesTurnTimers = false;

    // For playing the match again. Before `Send`, since a refusal clears it.
    void Remember() const;

    // False when it was refused inside the call. An answer to the player's own cancel has `IsCancelled`.
    using Answered = std::function<void(const ClientMatchRequestResult& answer)>;
    bool Send(Answered answered) const;

    // Leads to the end of the season, or tells the player. `onDismissed` follows the dialog only.
    void ShowRefusal(const ClientMatchRequestResult& answer, std::function<void()> onDismissed = {}) const;
};
