#include "app/RebootHandler.h"

#include "audio/AudioPlaybackManager.h"
#include "cards/effects/FXFactory.h"
#include "engine/Scenes.h"
#include "engine/content/AssetCache.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/ServicesManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/ServiceDialogs.h"

DESCRIBE(RebootHandler) {}

void RebootHandler::Created() {
    ServiceDialogs::ForgetDisconnect();
    if (auto session = GameNetworkManager::Instance())
        SceneObject::DestroyNow(&session->Object());
    if (auto services = ServicesManager::Instance()) {
        services->OnRebootApplication();
        // No sign-on before the first scene is back, because its questions would have no window here.
        services->SetAllowReconnect(false);
    }
    // The content may have changed by the time of the restart.
    if (auto templates = FXFactory::Instance())
        templates->Flush();
    if (auto settings = SettingsManager::Instance()) {
        settings->HasGameLoaded = false;
        settings->HasShownQuests = false;
        settings->GameCompletionType = SettingsData::EndGameType::None;
        settings->ClearAllLastData();
    }
    AudioPlaybackManager::FadeBgMusicVolumeOut(&LoadFirstScene);
}

void RebootHandler::LoadFirstScene() {
    AudioPlaybackManager::StopAllCoroutines();
    AssetCache::UnloadUnused();
    Scenes::Load("MainMenu");
}
