#pragma once

#include "base/Neighbour.h"
#include "engine/SceneObject.h"

class PlayWin;

// The first page of the main menu, as far as a new player is led over it.
class LandingPage : public Neighbour<LandingPage> {
public:
    // Its controls can be reached: the menu is the current screen, and the page is loaded.
    virtual bool IsOpen() { return false; }
    virtual void SetBtnsInteractable(bool /*misc*/, bool /*store*/, bool /*events*/) {}
    virtual Ref<Transform> GetMenuPlayBtnTransform() { return nullptr; }
    virtual Ref<Transform> GetStoreBtnTransform() { return nullptr; }

    virtual Ref<PlayWin> GetPlayWin() { return nullptr; }
    // Opens them with the last one expanded.
    virtual void ShowQuests() {}
    // Goes on with what the menu checks when the player arrives.
    virtual void OnOnboardingUnlockMainMenu() {}
};
