#include "match/session/ClientRunningMatch.h"

// Of those that InstallNeighbours connects, the ones of this floor.
[[maybe_unused]] static const bool isInstalled = (RunningMatch::Install<ClientRunningMatch>(), true);
