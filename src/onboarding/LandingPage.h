#pragma once

#include "engine/Transform.h"
#include "modes/landing/MainMenuLandingWin.h"

// The first page of the main menu, as far as a new player is led over it.
namespace LandingPage {

// Its controls can be reached: the menu is the current screen, and the page is loaded.
bool IsOpen();
void SetBtnsInteractable(LandingButtons usable);
Ref<Transform> GetMenuPlayBtnTransform();
Ref<Transform> GetStoreBtnTransform();

}  // namespace LandingPage
