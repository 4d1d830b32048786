/*
 * Gives onboarding a way to the landing page and the main menu behind it. Both are looked up anew
 * on each call, so no reference can go stale. While the page is not loaded, its buttons are left
 * alone and its transforms come back as null.
 */
#include "app/landing/ClientLandingPage.h"

#include "app/landing/MainMenu.h"
#include "app/landing/MainMenuLandingWin.h"
#include "menu/StateMachine.h"
#include "modes/play/PlayWin.h"
#include "ui/windows/WinManager.h"

// Also while another screen is the current one.
static MainMenu& Menu() {
    // Needs a loaded state machine with a link named MainMenu; a missing link makes at() throw.
    return *SceneObject::FindAll<StateMachine>().front()->StateLinks().at("MainMenu")->GetComponent<MainMenu>();
}

// None before it is loaded.
static Ref<MainMenuLandingWin> FindPage() {
    Ref<SceneObject> window = WinManager::Instance()->GetWindow(MainMenu::GetLandingWinName());
    return window ? window->GetComponent<MainMenuLandingWin>() : nullptr;
}

bool ClientLandingPage::IsOpen() {
    // Both are needed: the menu can be active before its page has loaded.
    return Menu().IsActiveAndEnabled() && FindPage();
}

void ClientLandingPage::SetBtnsInteractable(bool misc, bool store, bool events) {
    if (auto page = FindPage())
        page->SetBtnsInteractable(misc, store, events);
}

Ref<Transform> ClientLandingPage::GetMenuPlayBtnTransform() {
    auto page = FindPage();
    return page ? page->GetMenuPlayBtnTransform() : nullptr;
}

Ref<Transform> ClientLandingPage::GetStoreBtnTransform() {
    auto page = FindPage();
    return page ? page->GetStoreBtnTransform() : nullptr;
}

Ref<PlayWin> ClientLandingPage::GetPlayWin() {
    return Menu().GetPlayWin();
}

void ClientLandingPage::ShowQuests() {
    MainMenu::ShowQuestWin(true, nullptr);
}

void ClientLandingPage::OnOnboardingUnlockMainMenu() {
    Menu().OnOnboardingUnlockMainMenu();
}
