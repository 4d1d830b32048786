#pragma once

#include <memory>
#include <optional>
#include <string>

#include "base/OrderedMap.h"
#include "config/cards/AttributeType.h"
#include "config/cards/CardSubtype.h"
#include "match/protocol/Messages.h"
#include "rules/state/CardRecords.h"

class ServerCardCatalog;

ENUM(PlayerMulliganState, int32_t, Mulligan_Draw, Mulligan_Redraw, Mulligan_Complete);
ENUM(PlayerType, int32_t, Normal, AiOpponent, All);

// What a match counts of each player.
ENUM(PlayerMatchStatType, int32_t, ArrowsFired, CreaturesBurned, CreaturesHealed, CreaturesMummified,
     FiendishArtifactsCast, DamageDealt, ElixirsDrank, IllusionsCast, ImperialGruntsSummon, ItemsPlundered,
     KeywordsGranted, LionsTamed, MostDamageDealtInOneAttack, StonesThrown, UniqueCardsPlayed, WardsBroken,
     WeaponsSilenced, ActionsPlayed, CardsDrawn, CreaturesSummoned, HealthRecovered, ItemsEquipped,
     MostDamageInOneFullTurn, NumPilfers, PropheciesUsed, RunesBroken, TotalDamageInflictedToFace,
     UniqueLegendariesPlayed, CountOf);

struct PlayerAttribute {
    AttributeType Name = AttributeType::None;
    int32_t Value = 0;
};
using PlayerAttributeQueryResult = CardAttributeQueryResult;

// One player of a match, who lives as long as it does.
class PlayerState {
public:
    std::optional<PlayerAttribute> GetAttribute(AttributeType name) const;
    PlayerAttributeQueryResult QueryAttribute(AttributeType name) const;
    // Values are kept at 0 or more.
    void SetAttribute(AttributeType name, int32_t value);
    void ModifyAttribute(AttributeType name, int32_t addend);
    int32_t FindHandSize() const { return QueryAttribute(AttributeType::HandSize).Value; }

    CardAttributeQueryResult QueryAttribute(RareAttributeType name) const;
    void SetRareAttribute(RareAttributeType name, int32_t value);

    // Which of a card's play abilities the player has reached.
    int32_t GetActionLevel(int32_t cardId) const;
    // Stops at the card's last ability.
    void IncrementActionLevel(int32_t cardId);

    void AddToMatchStat(PlayerMatchStatType type, int32_t amount) {
        MatchStatValues[static_cast<size_t>(type)] += amount;
    }

    // For the start of the match. Defined in HistoryPlayerDiffLogger.cpp.
    CcgRpc::HistoryPlayerDescription HistoryCreate_FullPlayerDescription(const ServerCardCatalog& cardCatalog) const;

    // Identity
    PlayerUniqueId NetId;
    std::string Name;
    bool IsHuman = false;
    int32_t PlayerType = 0;
    int32_t Rank = 0;
    int32_t LegendRank = 0;
    bool ArenaBonusMatch = false;
    UniqueResourceReference AiOpponentReference;
    std::string VoAvatarOverride;
    OrderedMap<std::string, std::string> AccountInventory;

    // The deck as it was at the start
    std::vector<int32_t> StartingDeck;
    std::vector<bool> StartingDeckPremiums;
    std::vector<CardSubtype> StartingDeckColors;
    std::vector<CardSubtype> DeckDisplayColors;
    int32_t DeckModifiedTime = 0;

    // Values that effects read and change
    std::vector<PlayerAttribute> Attributes;
    OrderedMap<RareAttributeType, int32_t> RareAttributes;
    // By card.
    OrderedMap<int32_t, int32_t> ActionLevels;
    // By `PlayerMatchStatType`.
    std::vector<int32_t> MatchStatValues = std::vector<int32_t>(static_cast<size_t>(PlayerMatchStatType::CountOf));

    // The course of the match
    bool IsMyTurn = false;
    bool ForceLoss = false;
    PlayerMulliganState MulliganState = PlayerMulliganState::Mulligan_Complete;
    int32_t NumCardsPlayedThisTurn = 0;
    int32_t LastCardPlayedId = -1;
    std::vector<int32_t> PlayedCardTypes;
    std::vector<int32_t> ShownDialogues;
    // Chapter events of the story.
    std::vector<int32_t> CompletedEvents;
    int32_t ScenarioLossStreak = 0;
    bool AiNoMulligan = false;

    // The player at the other end of the connection
    std::shared_ptr<CcgRpc::CardCommandItem> LastSentCommandItem;  // None before the first.
    // Plays under the shorter penalty time.
    bool TimerPenalty = false;
    bool TookAction = false;
    int32_t FirstConnectionSeconds = -1;
    std::vector<std::string> AttachedSpectators;
    // Spectators who see both players' cards.
    std::vector<std::string> AttachedDualSpectators;
    std::vector<std::string> KickedSpectators;  // Their keys.

    // Set by cheats
    int32_t CheatMana = 0;
    bool CheatDisableQuests = false;
};
