#pragma once

#include <cstdint>

#include "base/Enum.h"

// What a new player has seen and done. The backend keeps one bit for each.
ENUM(OnboardingProgressType, int32_t, None, HasSeenIntroVideo, HasSelectedAvatar, HasWonFirstMatch, HasSeenWelcomePopup,
     HasUnlockedMenu, IsPackOpenTutorialComplete, IsDeckBuilderNoviceTutorialComplete,
     IsDeckBuilderAdvancedTutorialComplete, HasUnlockedSoloArena, HasSeenSoloArenaIntro, HasSeenSoloArenaClassSelect,
     HasSeenSoloArenaDraftScreen, HasSeenSoloArenaDraftSecondPick, HasSeenSoloArenaPlayScreen,
     HasSeenSoloArenaDraftPrize, HasSeenSoloArenaPlayScreenAfterWin, HasSeenSoloArenaPlayScreenAfterLoss,
     HasUnlockedVersusArena, HasSeenMainMenu, HasSeenPlayerProfile, HasSeenRewardSoulGem, HasSeenRewardTicket,
     HasSeenSoulSummon, HasSeenSoulTrapExtras, HasSeenStoryPickerWin, HasUnlockedDailyQuests,
     HasSeenVersusArenaUnlockMsg, HasSeenQuest_CompleteKVLAct2, HasSeenQuest_CompleteKVLAct3,
     HasSeenQuest_CompleteSoloArena, HasSeenQuest_PlayMode, IsShopTutorialComplete, HasSeenRankedResult,
     HasSeenRankedLossEnabledStar, HasSeenRankedLegendary, HasSeenRankedSerpent, HasSeenRankedBonus,
     IsDailyQuestTutorialComplete, HasMadeTriColorDeck, HasSeenEarlyVsWarning, Count);

constexpr int64_t BitOf(OnboardingProgressType progressType) {
    // A number that the client doesn't know must not shift beyond the last bit.
    constexpr uint32_t Bits = 64;
    return static_cast<int64_t>(uint64_t{1} << (static_cast<uint32_t>(progressType) % Bits));
}
