#pragma once

// Tells colliders what the mouse or the first finger does over them.
namespace MouseOnColliders {

// For the frame.
void SendEvents();

}  // namespace MouseOnColliders
