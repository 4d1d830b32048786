/*
 * Starts a film when the button that bears its name is clicked. `Created` sets the language and
 * the configuration up, and `OfferFilms` connects the buttons once the assets are there. `Show`
 * then finds the film by the id of its name.
 */
#include "devtools/FilmPreview.h"

#include "assets/AssetCatalog.h"
#include "cinematics/CinematicPlayer.h"
#include "config/GameManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(FilmPreview, _player, _films, _coversScreen);

void FilmPreview::Created() {
    LocalizedLanguage language = SettingsManager::Instance()->GetCurrentLanguage();
    LocalizationManager::Initialize(language);
    LocalizationManager::SetLanguage(language);
    GameManager::Instance().InitializeForSim();
    StartRoutine(OfferFilms());
}

Routine FilmPreview::OfferFilms() {
    co_await WaitUntil(&AssetCatalog::PreLoadComplete);
    for (const Ref<Button>& film : _films->GetComponentsInChildren<Button>())
        film->OnClick.Add(this, [this, name = film->Name()] { Show(name); });
}

void FilmPreview::Show(const std::string& film) {
    int32_t id = UniqueResourceId::FromName(film).Id;
    // A button whose name fits no film does nothing.
    if (auto found = FindById(GameManager::Instance().Config->Cinematics, id)) {
        // Works on a copy, so that the fullscreen choice does not alter the shared configuration.
        auto cinematic = Make<CinematicData>(*found);
        cinematic->IsFullscreen = _coversScreen->IsOn();
        // Ends the film that may still be playing.
        _player->StopPlayback();
        StartRoutine(_player->Initialize(cinematic));
    }
}
