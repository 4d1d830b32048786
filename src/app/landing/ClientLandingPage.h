/*
 * Implements the onboarding interface to the landing page; the overrides are private, so callers
 * reach them through LandingPage and not through this class.
 */
#pragma once

#include "onboarding/LandingPage.h"

class MainMenuLandingWin;

class ClientLandingPage : public LandingPage {
    bool IsOpen() override;
    void SetBtnsInteractable(bool misc, bool store, bool events) override;
    Ref<Transform> GetMenuPlayBtnTransform() override;
    Ref<Transform> GetStoreBtnTransform() override;
    Ref<PlayWin> GetPlayWin() override;
    void ShowQuests() override;
    void OnOnboardingUnlockMainMenu() override;
};
