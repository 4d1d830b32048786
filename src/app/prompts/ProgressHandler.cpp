/*
 * Keeps a loading screen up while the services report progress, with a label for the current step.
 * The last code and the open request are both held outside the instances, because `OnProgress` is
 * static. A change of code replaces the request, and None gives it up.
 */
#include "app/prompts/ProgressHandler.h"

#include <array>

#include "base/ClassWide.h"
#include "base/Log.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/localisation/LocalizationManager.h"

DESCRIBE(ProgressHandler) {}

// The index is a ProgressCode.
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

std::string ProgressLocMappings::GetLocKey(ProgressCode progressCode) {
    const auto index = static_cast<size_t>(progressCode);
    // There are ten entries, so 1 to 9 have a text: 8 gives "loading.message.saving". A negative
    // code becomes a huge index in the cast and fails here too.
    if (index > 0 && index < LocKeys.size())
        return LocKeys[index];
    Log::Error("Did not find an entry for error " + ToString(progressCode) + " in ProgressLocMappings");
    return "";
}

static ClassWide<ProgressCode> _progressCode;

void ProgressHandler::OnProgress(ProgressCode progressCode) {
    // While there is no loading window the code is not stored, so the same code can still take
    // effect later.
    if (!LoadingScreenManager::IsLoadingWinAvailable() || progressCode == *_progressCode)
        return;
    *_progressCode = progressCode;
    // On a change the new request is made before the assignment destroys the old one, which leaves
    // no gap between two steps.
    static ClassWide<std::unique_ptr<LoadingScreenRequest>> loadingScreen;
    if (progressCode == ProgressCode::None)
        return loadingScreen->reset();
    *loadingScreen = std::make_unique<LoadingScreenRequest>("ProgressHandler");
    (*loadingScreen)->SetLabelText(Localized(ProgressLocMappings::GetLocKey(progressCode)));
}
