#pragma once

#include "menu/WindowState.h"

class CollectionLandingWin;

// The menu's place for the collection, from where the player goes on to cards or packs.
class CollectionLandingState : public WindowState {
    DESCRIBED(CollectionLandingState, WindowState)

    void Created() override;
    void Enabled() override { OpenWindow("CollectionLandingWin"); }
    void HandleOnWindowLoaded(SceneObject& window) override;

    Ref<CollectionLandingWin> _landingWin;
};
