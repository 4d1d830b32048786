#pragma once

#include "engine/Transform.h"
#include "modes/landing/MainMenuLandingWin.h"

// The first page of the main menu, as far as a new player is led over it.
namespace LandingPage {

// True while the menu is the current screen and the page is loaded. Only then the calls below reach its controls.
bool IsOpen();
// False also while the choice of a match has taken its place.
bool IsInSight();
void SetBtnsInteractable(LandingButtons usable);
Ref<Transform> GetMenuPlayBtnTransform();
Ref<Transform> GetStoreBtnTransform();

}  // namespace LandingPage
