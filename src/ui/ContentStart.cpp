#include "ui/ContentStart.h"

#include "assets/AssetCatalog.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(ContentStart) {}

void ContentStart::Created() {
    Object().KeepOverSceneChanges();
    Object().AddComponent<AssetCatalog>();
}

void ContentStart::FirstFrame() {
    StartRoutine(Run());
}

Routine ContentStart::Run() {
    auto settings = SettingsManager::Instance();
    if (settings)
        LocalizationManager::Initialize(settings->GetCurrentLanguage());
    auto catalog = AssetCatalog::Instance();
    co_await catalog->InitializeLocalResources();
    co_await catalog->Initialize("");
    co_await catalog->BeginPreload(false, true);
    if (settings)
        LocalizationManager::SetLanguage(settings->GetCurrentLanguage(), false);
}
