#pragma once

// For 3D things that the pointer reaches through the UI.
namespace EventSystemUtilities {

// While the player uses touch, the first finger counts in place of the mouse.
bool IsPointerOverUi();

}  // namespace EventSystemUtilities
