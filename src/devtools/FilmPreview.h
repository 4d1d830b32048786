#pragma once

#include "engine/Component.h"

class CinematicPlayer;

// Plays the films of the game, to try them out.
class FilmPreview : public Component {
    DESCRIBED(FilmPreview, Component)

private:
    void Created() override;
    Routine OfferFilms();
    void Show(const std::string& film);

    Ref<CinematicPlayer> _player;
    // A button for each film, with its name.
    Ref<SceneObject> _films;
    Ref<Toggle> _coversScreen;
};
