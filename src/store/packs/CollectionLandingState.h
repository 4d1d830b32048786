#pragma once

#include "menu/State.h"

class CollectionLandingWin;

// The menu's place for the collection, from where the player goes on to cards or packs.
class CollectionLandingState : public State {
    DESCRIBED(CollectionLandingState, State)

public:
    Routine StartExiting(std::string newState) override;

private:
    void Created() override;
    void Enabled() override;
    void HideForPurchasePicker() override;
    void ShowAfterPurchasePicker() override;

    void HandleWindowLoaded(SceneObject& window);

    Ref<CollectionLandingWin> _landingWin;
};
