#include "ui/neighbours/UiAnswers.h"

// Of those that InstallNeighbours connects, the ones of this floor.
[[maybe_unused]] static const bool isInstalled = (InstallUiAnswers(), true);
