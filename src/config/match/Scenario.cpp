/*
 * Describes the fields of a scenario and its overrides, and decides whether the human player may
 * choose a deck. That decision turns the starting player into a slot mask and tests it against the
 * masks of the overrides.
 */
#include "config/match/Scenario.h"

#include <algorithm>

DESCRIBE(AvatarOverride, SlotMask, Override);
DESCRIBE(DeckOverride, SlotMask, Difficulty, Override);
DESCRIBE(PlayerOverride, SlotMask, Override);
DESCRIBE(LaneOverride, Lane, StartingCards);
DESCRIBE(GameZoneOverride, ZoneToOverride, LaneOverrides);
DESCRIBE(GameZoneOverrideList, SlotMask, ZoneList);

// Fields marked NotBinary are left out of the binary form, so a scenario read from it keeps their
// defaults.
DESCRIBE(Scenario) {
    FIELD(ResourceId);
    FIELD(DisplayName, NotBinary);
    FIELD(DisplayDescription, NotBinary);
    FIELDS(IsEventScenario, GameProperties);
    FIELD(AvatarOverrides, NotBinary);
    FIELD(DeckOverrides);
    FIELD(PlayerOverrides, NotBinary);
    FIELDS(GameZoneOverrides, TriggeredEffects, IsSinglePlayer, StartingPlayer, AiType, AiOpponent, IntroModalData,
           MatchEndDialogues, DoinkerClientEvents, ClientRestrictions, NoQuestProgressAllowed,
           AllowStoryAndHiddenQuestProgress, PlayerAvatarDataOverride, AiDeathAction, MatchEndDialogueAction,
           ContentPackIndex, PlaymatType);
}

// If the human starts, the mask is 4 + 1 = 5, which meets an override for BothPlayers (3) in bit
// 1. If the AI starts, it is 4 + 2 = 6, which misses one for FirstPlayer.
static PlayerSlotMask SlotsOfHuman(SinglePlayerFirstToAct startingPlayer) {
    switch (startingPlayer) {
        case SinglePlayerFirstToAct::HumanPlayer:
            return PlayerSlotMask::Human | PlayerSlotMask::FirstPlayer;
        case SinglePlayerFirstToAct::AiPlayer:
            return PlayerSlotMask::Human | PlayerSlotMask::SecondPlayer;
        case SinglePlayerFirstToAct::Random:
            // The seat is not known yet: only what names the human counts, and not what is for both seats.
            break;
    }
    return PlayerSlotMask::Human;
}

bool Scenario::ScenarioAllowsUserDeckSelection() const {
    PlayerSlotMask human = SlotsOfHuman(StartingPlayer);
    bool bringsDeck =
        std::ranges::any_of(DeckOverrides, [&](const DeckOverride& deck) { return ShareSlots(deck.SlotMask, human); });
    // Naming the Deck zone is enough to count, even if the override lists no lanes or cards.
    bool fillsDeckZone = std::ranges::any_of(GameZoneOverrides, [&](const GameZoneOverrideList& zones) {
        return ShareSlots(zones.SlotMask, human) &&
               std::ranges::find(zones.ZoneList, GameZoneName::Deck, &GameZoneOverride::ZoneToOverride) !=
                   zones.ZoneList.end();
    });
    return !bringsDeck && !fillsDeckZone;
}
