/*
 * Answers questions about onboarding from the flags of the profile and asks the profile to set new
 * ones. The queries return false while the services or the profile do not exist.
 */
#include "menu/hints/NewPlayer.h"

#include "config/GameManager.h"
#include "services/core/ServicesManager.h"

bool NewPlayer::Has(Flag flag) {
    auto services = ServicesManager::Instance();
    return services && services->Profile && services->Profile->HasOnboardingProgress(flag);
}

void NewPlayer::Request(Flag flag) {
    ServicesManager::Instance()->Profile->SetOnboardingProgress(flag, [](const auto&) {});
}

bool NewPlayer::IsKnown() {
    auto services = ServicesManager::Instance();
    return services && services->Profile && services->Profile->IsReady() && GameManager::Instance().HasCards();
}

bool NewPlayer::IsOnboardingComplete() {
    // Starts at 1, so the flag with value 0 is not asked for, and `Count` is the end, not a flag.
    for (int32_t flag = 1; flag < int32_t(Flag::Count); flag++) {
        if (!Has(Flag(flag)))
            return false;
    }
    return true;
}

void NewPlayer::OnSoloArenaComplete() {
    if (!Has(Flag::HasUnlockedVersusArena))
        Request(Flag::HasUnlockedVersusArena);
}
