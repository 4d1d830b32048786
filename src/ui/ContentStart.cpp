/*
 * Keeps one object alive across scenes and, at each change of the active scene, prepares texts and
 * then content. The steps of the routine wait for one another: local resources, the catalogue, the
 * preload.
 */
#include "ui/ContentStart.h"

#include "assets/AssetCatalog.h"
#include "engine/Scenes.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(ContentStart) {}

void ContentStart::Created() {
    // The object would otherwise go with its first scene, and its handler with it.
    Object().KeepOverSceneChanges();
    Object().AddComponent<AssetCatalog>();
    Scenes::OnActiveSceneChanged->Add(this, &ContentStart::HandleNewScene);
}

void ContentStart::HandleNewScene() {
    if (auto settings = SettingsManager::Instance())
        LocalizationManager::Initialize(settings->GetCurrentLanguage());
    StartRoutine(Run());
}

Routine ContentStart::Run() {
    auto catalog = AssetCatalog::Instance();
    co_await catalog->InitializeLocalResources();
    co_await catalog->Initialize("");
    co_await catalog->BeginPreload();
    // The language was first set before the content was loaded, so it is set again now.
    if (auto settings = SettingsManager::Instance())
        LocalizationManager::SetLanguage(settings->GetCurrentLanguage());
}
