#pragma once

// When the client runs as a demonstration, tells the player that this way is closed, and answers true.
bool RefusesInDemo();
