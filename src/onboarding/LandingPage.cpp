#include "onboarding/LandingPage.h"

#include "engine/ui/CanvasGroup.h"
#include "modes/play/PlayRoutes.h"
#include "ui/windows/WinManager.h"

// None before it is loaded.
static Ref<MainMenuLandingWin> FindPage() {
    Ref<SceneObject> window = WinManager::Instance()->GetWindow(MainMenuLandingWin::GetLandingWinName());
    return window ? window->GetComponent<MainMenuLandingWin>() : nullptr;
}

bool LandingPage::IsOpen() {
    return PlayRoutes::IsInMainMenu() && FindPage();
}

bool LandingPage::IsInSight() {
    return IsOpen() && FindPage()->Object().IsActive();
}

void LandingPage::SetBtnsInteractable(LandingButtons usable) {
    if (auto page = FindPage())
        page->SetBtnsInteractable(usable);
}

Ref<Transform> LandingPage::GetMenuPlayBtnTransform() {
    auto page = FindPage();
    return page ? page->GetMenuPlayBtnTransform() : nullptr;
}

// The caption of the tile, because an arrow above the whole tile would hide the game's name.
Ref<Transform> LandingPage::GetStoreBtnTransform() {
    auto page = FindPage();
    return page ? &page->GetStoreBtnTransform()->Object().FindChild("Caption")->Transform() : nullptr;
}
