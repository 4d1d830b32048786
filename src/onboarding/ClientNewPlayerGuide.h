#pragma once

#include "menu/hints/NewPlayerGuide.h"
#include "onboarding/MenuOnboardingProgress.h"
#include "onboarding/lessons/PackLessons.h"

class ClientNewPlayerGuide : public NewPlayerGuide {
    void GoToNextState() override { MenuOnboardingProgress::Instance()->GoToNextState(); }
    void OnAvatarSelected() override { MenuOnboardingProgress::Instance()->OnAvatarSelected(); }
    bool CanStartShopTutorial(bool showLogs) override {
        auto lessons = PackLessons::Instance();
        return lessons && lessons->CanStartShopTutorial(showLogs);
    }
};
