#pragma once

#include "config/cards/CardReferences.h"
#include "config/cards/Deck.h"
#include "config/cards/Entity.h"
#include "config/effects/TriggeredEffect.h"
#include "config/looks/PlaymatType.h"
#include "config/match/GameProperties.h"
#include "config/match/GameZone.h"
#include "config/match/MatchIntroModalData.h"
#include "config/modes/Doinkers.h"

ENUM(SinglePlayerFirstToAct, int32_t, Random, HumanPlayer, AiPlayer);
ENUM(AiBehaviorType, int32_t, Default);

// An override applies to each player who shares a bit with its mask.
ENUM(PlayerSlotMask, int32_t, FirstPlayer = 1 << 0, SecondPlayer = 1 << 1, BothPlayers = FirstPlayer | SecondPlayer,
     Human = 1 << 2, Ai = 1 << 3);

constexpr PlayerSlotMask operator|(PlayerSlotMask a, PlayerSlotMask b) {
    return static_cast<PlayerSlotMask>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}

constexpr bool ShareSlots(PlayerSlotMask a, PlayerSlotMask b) {
    return (static_cast<int32_t>(a) & static_cast<int32_t>(b)) != 0;
}

struct AvatarOverride {
    DESCRIBED(AvatarOverride)

    PlayerSlotMask SlotMask = PlayerSlotMask();
    SimpleCardReference Override;
};

// Names a `CustomDeck`.
struct DeckOverride {
    DESCRIBED(DeckOverride)

    PlayerSlotMask SlotMask = PlayerSlotMask();
    DeckDifficulty Difficulty = DeckDifficulty::Normal;
    UniqueResourceReference Override;
};

struct PlayerOverride {
    DESCRIBED(PlayerOverride)

    PlayerSlotMask SlotMask = PlayerSlotMask();
    Ptr<PlayerDefinition> Override = Make<PlayerDefinition>();
};

struct LaneOverride {
    DESCRIBED(LaneOverride)

    // None unless authored.
    Ptr<ICardLane> Lane;
    std::vector<DeckCardInfo> StartingCards;
};

struct GameZoneOverride {
    DESCRIBED(GameZoneOverride)

    GameZoneName ZoneToOverride = GameZoneName::None;
    std::vector<LaneOverride> LaneOverrides;
};

struct GameZoneOverrideList {
    DESCRIBED(GameZoneOverrideList)

    PlayerSlotMask SlotMask = PlayerSlotMask();
    std::vector<GameZoneOverride> ZoneList;
};

// How a match is set up: a story match, an arena match, a tutorial, an event.
struct Scenario : Record {
    DESCRIBED(Scenario, Record)

    UniqueResourceId ResourceId;
    std::string DisplayName;
    std::string DisplayDescription;
    bool IsEventScenario = false;
    Ptr<::GameProperties> GameProperties = Make<::GameProperties>();
    std::vector<AvatarOverride> AvatarOverrides;
    std::vector<DeckOverride> DeckOverrides;
    std::vector<PlayerOverride> PlayerOverrides;
    std::vector<GameZoneOverrideList> GameZoneOverrides;
    std::vector<Ptr<TriggeredEffect>> TriggeredEffects;
    // The match lies on `PlaymatType` instead of a random mat.
    bool IsSinglePlayer = false;
    SinglePlayerFirstToAct StartingPlayer = SinglePlayerFirstToAct::Random;
    AiBehaviorType AiType = AiBehaviorType::Default;
    UniqueResourceReference AiOpponent;
    Ptr<MatchIntroModalData> IntroModalData = Make<MatchIntroModalData>();
    std::vector<UniqueResourceReference> MatchEndDialogues;
    std::vector<Ptr<DoinkerClientEventData>> DoinkerClientEvents;
    std::vector<ClientRestrictionData> ClientRestrictions;
    bool NoQuestProgressAllowed = false;
    bool AllowStoryAndHiddenQuestProgress = false;
    UniqueResourceReference PlayerAvatarDataOverride;
    // What the opponent's avatar shows when the local player wins.
    CardFxAction AiDeathAction = CardFxAction::Death;
    // Shown before the closing lines; `CountOf` stands for none.
    CardFxAction MatchEndDialogueAction = CardFxAction::CountOf;
    uint32_t ContentPackIndex = 0;
    ::PlaymatType PlaymatType = PlaymatType::Original;

    // False when the scenario brings the human player's deck.
    bool ScenarioAllowsUserDeckSelection() const;
};
