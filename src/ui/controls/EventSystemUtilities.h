#pragma once

// Tells 3D things whether UI lies between them and the pointer.
namespace EventSystemUtilities {

// While the player uses touch, the first finger counts in place of the mouse.
bool IsPointerOverUi();

}  // namespace EventSystemUtilities
