/*
 * Binds interfaces to the classes that implement them, so that code can call through an interface
 * without including the implementing class. The small adapters defined here forward to a manager
 * or a static query, while the other implementations come from the included headers.
 * InstallNeighbours does the binding in one place, and a call through one of these interfaces
 * depends on it having run before.
 */
#include "app/Neighbours.h"

#include "app/InitializationState.h"
#include "app/information/LegalController.h"
#include "app/information/LegalWin.h"
#include "assets/AssetCatalog.h"
#include "base/ClassWide.h"
#include "devtools/match/DebugRuntime.h"
#include "match/board/effects/MenuCardEffects.h"
#include "match/session/ClientRunningMatch.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "onboarding/ClientNewPlayerGuide.h"
#include "onboarding/ClientTutorial.h"
#include "services/core/neighbours/StartUp.h"
#include "services/features/progress/LoadedProfile.h"
#include "social/friends/ClientFriendsPanel.h"
#include "ui/neighbours/AccountWindows.h"
#include "ui/neighbours/MenuNavigation.h"
#include "ui/neighbours/UiAnswers.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/WinManager.h"

namespace {

class ClientStartUp : public StartUp {
    bool LocalResourcesAvailable() override { return AssetCatalog::LocalResourcesAvailable(); }
    bool IsIniting() override { return InitializationState::IsIniting(); }
    void QuitApplication() override { SettingsManager::Instance()->QuitApplication(); }
};

ClassWide<LegalController> legalDocuments;

class ClientAccountWindows : public AccountWindows {
    void GetLegalDocument(const std::string& country, LegalTextType type, AddressCallback callback) override {
        // The callback also gets an answer when there is no entry: it is then called with an empty
        // address.
        legalDocuments->GetLegalDocEntry(
            country, type, [callback](const LegalController::Entry& entry) { callback(entry ? entry->url : ""); });
    }
    void ShowLegalText(const std::string& url, bool showEsrb) override {
        // Captures by value, so the address and the flag stay valid even if the window is set up
        // after this call has returned.
        auto show = [=](SceneObject& window) { window.GetComponent<LegalWin>()->SetData(url, showEsrb); };
        WinManager::Instance()->ShowWindow("LegalWin", show, {.IsFront = true});
    }
};

class ClientMenuNavigation : public MenuNavigation {
    // Just the sign of the step counts: -1 and -3 both move one tab to the left, and 0 moves to
    // the right. Without a navigation manager nothing happens.
    void MoveTab(int step) override {
        if (auto navigation = MainMenuNavManager::Instance())
            step < 0 ? navigation->HandleOnGamepadTabLeft() : navigation->HandleOnGamepadTabRight();
    }

    void MovePage(int step) override {
        if (auto navigation = MainMenuNavManager::Instance())
            step < 0 ? navigation->HandleOnGamepadPageLeft() : navigation->HandleOnGamepadPageRight();
    }
};

}  // namespace

void InstallNeighbours() {
    InstallUiAnswers();
    StartUp::Install<ClientStartUp>();
    OwnProfile::Install<LoadedProfile>();
    RunningMatch::Install<ClientRunningMatch>();
    CardEffects::Install<MenuCardEffects>();
    MenuNavigation::Install<ClientMenuNavigation>();
    DeveloperTools::Install<DebugRuntimeInterface>();
    FriendsPanel::Install<ClientFriendsPanel>();
    Tutorial::Install<ClientTutorial>();
    NewPlayerGuide::Install<ClientNewPlayerGuide>();
    AccountWindows::Install<ClientAccountWindows>();
}
