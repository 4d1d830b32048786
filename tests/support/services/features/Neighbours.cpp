#include "services/features/progress/LoadedProfile.h"

// Of those that InstallNeighbours connects, the ones of this floor.
[[maybe_unused]] static const bool isInstalled = (OwnProfile::Install<LoadedProfile>(), true);
