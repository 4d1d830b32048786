#pragma once

// Whether the desktop may darken or lock the screen.
namespace ScreenSaver {

void Allow(bool isAllowed);

}
