#pragma once

#include "app/State.h"

class CollectionLandingWin;

// The menu's place for the collection, from where the player goes on to cards or packs.
class CollectionLandingState : public State {
    DESCRIBED(CollectionLandingState, State)

public:
    void StartExiting(const std::string& newState) override;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    void HandleWindowLoaded(SceneObject& window);
    void HandleOnPackOpen();
    void HandlePickerOpens();
    void HandlePickerClosed();

    Ref<CollectionLandingWin> _landingWin;
    bool _isCurrent = false;
};
