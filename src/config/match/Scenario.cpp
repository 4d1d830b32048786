#include "config/match/Scenario.h"

#include <algorithm>

DESCRIBE(AvatarOverride) {
    FIELD(SlotMask);
    FIELD(Override);
}

DESCRIBE(DeckOverride) {
    FIELD(SlotMask);
    FIELD(Difficulty);
    FIELD(Override);
}

DESCRIBE(PlayerOverride) {
    FIELD(SlotMask);
    FIELD(Override);
}

DESCRIBE(LaneOverride) {
    FIELD(Lane);
    FIELD(StartingCards);
}

DESCRIBE(GameZoneOverride) {
    FIELD(ZoneToOverride);
    FIELD(LaneOverrides);
}

DESCRIBE(GameZoneOverrideList) {
    FIELD(SlotMask);
    FIELD(ZoneList);
}

DESCRIBE(Scenario) {
    FIELD(ResourceId);
    FIELD(DisplayName, NotBinary);
    FIELD(DisplayDescription, NotBinary);
    FIELD(IsEventScenario);
    FIELD(GameProperties);
    FIELD(AvatarOverrides, NotBinary);
    FIELD(DeckOverrides);
    FIELD(PlayerOverrides, NotBinary);
    FIELD(GameZoneOverrides);
    FIELD(TriggeredEffects);
    FIELD(IsSinglePlayer);
    FIELD(StartingPlayer);
    FIELD(AiType);
    FIELD(AiOpponent);
    FIELD(IntroModalData);
    FIELD(MatchEndDialogues);
    FIELD(DoinkerClientEvents);
    FIELD(ClientRestrictions);
    FIELD(NoQuestProgressAllowed);
    FIELD(AllowStoryAndHiddenQuestProgress);
    FIELD(PlayerAvatarDataOverride);
    FIELD(AiDeathAction);
    FIELD(MatchEndDialogueAction);
    FIELD(ContentPackIndex);
    FIELD(PlaymatType);
}

namespace {

bool ShareSlots(PlayerSlotMask a, PlayerSlotMask b) {
    return (static_cast<int32_t>(a) & static_cast<int32_t>(b)) != 0;
}

PlayerSlotMask SlotsOfHuman(SinglePlayerFirstToAct startingPlayer) {
    switch (startingPlayer) {
        case SinglePlayerFirstToAct::HumanPlayer:
            return PlayerSlotMask(static_cast<int32_t>(PlayerSlotMask::Human) |
                                  static_cast<int32_t>(PlayerSlotMask::FirstPlayer));
        case SinglePlayerFirstToAct::AiPlayer:
            return PlayerSlotMask(static_cast<int32_t>(PlayerSlotMask::Human) |
                                  static_cast<int32_t>(PlayerSlotMask::SecondPlayer));
        case SinglePlayerFirstToAct::Random:
            break;
    }
    return PlayerSlotMask::Human;
}

}  // namespace

bool Scenario::ScenarioAllowsUserDeckSelection() const {
    PlayerSlotMask human = SlotsOfHuman(StartingPlayer);
    bool bringsDeck =
        std::ranges::any_of(DeckOverrides, [&](const DeckOverride& deck) { return ShareSlots(deck.SlotMask, human); });
    bool fillsDeckZone = std::ranges::any_of(GameZoneOverrides, [&](const GameZoneOverrideList& zones) {
        return ShareSlots(zones.SlotMask, human) &&
               std::ranges::find(zones.ZoneList, GameZoneName::Deck, &GameZoneOverride::ZoneToOverride) !=
                   zones.ZoneList.end();
    });
    return !bringsDeck && !fillsDeckZone;
}
