/*
 * Passes the menus' calls on to MenuOnboardingProgress and PackLessons. The two calls that lead
 * the player on need the MenuOnboardingProgress instance to exist, while the two questions answer
 * false when theirs is missing.
 */
#pragma once

#include "menu/hints/NewPlayerGuide.h"
#include "onboarding/MenuOnboardingProgress.h"
#include "onboarding/lessons/PackLessons.h"

// What the menus reach of the first run and its lessons.
class ClientNewPlayerGuide : public NewPlayerGuide {
    void GoToNextState() override { MenuOnboardingProgress::Instance()->GoToNextState(); }
    void OnAvatarSelected() override { MenuOnboardingProgress::Instance()->OnAvatarSelected(); }
    bool IsLeadingOn() override {
        auto progress = MenuOnboardingProgress::Instance();
        return progress && progress->IsLeadingOn();
    }
    bool CanStartShopTutorial(bool showLogs) override {
        auto lessons = PackLessons::Instance();
        return lessons && lessons->CanStartShopTutorial(showLogs);
    }
};
