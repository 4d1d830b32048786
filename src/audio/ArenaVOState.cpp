/*
 * Gives each of the first three prophecies of a match its own comment; from the fourth on only the
 * count goes up and nothing is said.
 */
#include "audio/ArenaVOState.h"

#include "audio/ArenaVOManager.h"

void ArenaVOState::OnPlayerProphecyPlayed() {
    using enum ArenaAudioTriggerType;
    constexpr ArenaAudioTriggerType Comments[] = {MatchPlayerEvent_Prophecy1, MatchPlayerEvent_Prophecy2,
                                                  MatchPlayerEvent_Prophecy3};
    if (_playerProphecyCount < static_cast<int32_t>(std::size(Comments)))
        ArenaVOManager::OnEventTriggered(Comments[_playerProphecyCount]);
    _playerProphecyCount++;
}
