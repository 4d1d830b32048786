#pragma once

#include "services/features/progress/Profile.h"

// How far a new player has come. All that lasts of it are the flags of the profile; without a profile, none is set.
namespace NewPlayer {

using Flag = Profile::OnboardingProgressType;

// In the shop's catalog: the pack that the first purchase is about.
inline constexpr const char* ShopIndividualPackItemKey_ = "packs_core_1";

// The story that every player begins with.
constexpr int32_t GetOnboardingCampaignId() {
    return 838862610;
}
// The end of this chapter unlocks the main menu.
inline constexpr int32_t MenuUnlockChapterId = -983951786;

bool Has(Flag flag);
// When the backend refuses the flag, the hint only comes again another time.
void Request(Flag flag);
// The player's profile and the game's content are loaded.
bool IsKnown();
bool IsOnboardingComplete();
// The first finished run opens the other arena.
void OnSoloArenaComplete();

inline bool CheckProgress_IsMainMenuUnlocked() {
    return Has(Flag::HasUnlockedMenu);
}
inline bool CheckProgress_HasSeenMainMenu() {
    return Has(Flag::HasSeenMainMenu);
}
inline bool CheckProgress_HasSelectedAvatar() {
    return Has(Flag::HasSelectedAvatar);
}
inline bool CheckProgres_IsShopTutorialComplete() {
    return Has(Flag::IsShopTutorialComplete);
}
inline bool CheckProgres_IsPackOpenTutorialComplete() {
    return Has(Flag::IsPackOpenTutorialComplete);
}
inline bool CheckProgress_IsDeckBuilderNoviceComplete() {
    return Has(Flag::IsDeckBuilderNoviceTutorialComplete);
}
inline bool CheckProgress_IsDeckBuilderAdvancedComplete() {
    return Has(Flag::IsDeckBuilderAdvancedTutorialComplete);
}

}  // namespace NewPlayer
