#include "app/prompts/ProgressHandler.h"

#include <array>

#include "app/LoadingScreenManager.h"
#include "app/LoadingWin.h"
#include "base/ClassWide.h"
#include "ui/localisation/LocalizationManager.h"

DESCRIBE(ProgressHandler) {}

// By ProgressCode.
static constexpr std::array LocKeys{"",
                                    "login.loading.message.loading",
                                    "login.loading.message.authenticating",
                                    "login.loading.message.authenticating",
                                    "login.loading.message.authenticating",
                                    "login.loading.message.authenticating",
                                    "login.loading.message.authenticating",
                                    "login.loading.message.loading",
                                    "loading.message.saving",
                                    "loading.message.deliveringpackage"};

static ClassWide<ProgressCode> _progressCode;

void ProgressHandler::OnProgress(ProgressCode progressCode) {
    if (!LoadingScreenManager::IsLoadingWinAvailable() || progressCode == *_progressCode)
        return;
    *_progressCode = progressCode;
    bool isBusy = progressCode != ProgressCode::None;
    auto loadingScreen = LoadingScreenManager::Instance();
    loadingScreen->SetLoadingWinActive(isBusy, "ProgressHandler", false, false, false, 1);
    if (isBusy)
        loadingScreen->LoadingWin()->SetLabelText(
            LocalizationManager::GetText(LocKeys[static_cast<size_t>(progressCode)]));
}
