#pragma once

#include <array>
#include <memory>
#include <optional>

#include "config/match/MatchMode.h"
#include "config/match/RandomIntegerGenerator.h"
#include "config/match/Scenario.h"
#include "match/protocol/Messages.h"
#include "rules/ai/AiAttention.h"
#include "rules/state/PlayerState.h"

// How a match is set up.
namespace MatchConfiguration {

constexpr int32_t PlayerCount_ = 2;

// One seat.
struct User {
    std::vector<uint8_t> EncryptionKey;
    std::vector<uint8_t> ObserverEncryptionKey;
    PlayerType Type = PlayerType::Normal;
    // What the player logs in with.
    std::string SecretKey;
    std::shared_ptr<const CcgRpc::PlayerDescription> CustomDeck;
    std::shared_ptr<const CcgRpc::RetryInfo> RetryInfo;
    // How well a computer plays, and which version of the scenario's deck it gets. Without it, the scenario decides.
    std::optional<DeckDifficulty> Difficulty;
    // How well a computer pays attention. Without it, the difficulty decides.
    std::optional<AiAttention> Attention;
    int32_t Rank = 0;
    int32_t LegendRank = 0;
    // May send cheats.
    bool AllowTP = false;
    bool ArenaBonusMatch = false;
};

struct ExtraZoneCards {
    GameZoneName ZoneName = GameZoneName::None;
    std::vector<DeckCardInfo> CardsToAdd;
};

struct StartInfo {
    Ptr<RandomIntegerGenerator> RandomNumberGenerator;
    int32_t ScenarioId = 0;
    int32_t SkipIntro = 0;
    int32_t ScenarioLossStreak = 0;
    bool IsBonusMatch = false;
    bool IsMirethalMatch = false;
    ::MatchMode MatchMode = ::MatchMode::None;
    ::MatchType MatchType = ::MatchType::Solo;
    std::array<User, PlayerCount_> Users;
    // By seat.
    std::vector<std::vector<int32_t>> MatchStats;
    std::array<std::optional<GameZoneOverride>, PlayerCount_> OptionalCreatureBoardOverride;
    int32_t PlayerHealthOverride = 0;
    std::vector<ExtraZoneCards> OptionalExtraCards;
    std::vector<int32_t> CompletedEvents;
    std::vector<int32_t> ExcludedCardIds;
};

// Turns a developer's list of lanes into creature boards for both seats. A lane without a size is left out, unless no
// sizes are given at all; `laneCards` may be shorter than the list of lanes.
void AddCustomLanesToStartInfo(const std::vector<std::string>& laneTypeOverrides,
                               const std::optional<std::vector<int32_t>>& laneSizes,
                               const std::vector<std::vector<DeckCardInfo>>& laneCards,
                               const std::vector<DeckCardInfo>& handCards, StartInfo& startInfo);

}  // namespace MatchConfiguration
