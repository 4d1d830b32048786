#pragma once

#include "menu/ModeState.h"

class CollectionLandingWin;

// The menu's place for the collection, from where the player goes on to cards or packs.
class CollectionLandingState : public ModeState {
    DESCRIBED(CollectionLandingState, ModeState)

public:
    Routine StartExiting(std::string newState) override;

private:
    void Created() override;
    void Enabled() override;
    void HideForPurchasePicker() override;
    void ShowAfterPurchasePicker() override;

    void HandleWindowLoaded(SceneObject& window);
    void HandleOnPackOpen();

    Ref<CollectionLandingWin> _landingWin;
};
