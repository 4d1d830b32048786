#pragma once

// True, after telling so, when the client runs as a demonstration: then most ways of the menus are closed.
bool RefusesInDemo();
