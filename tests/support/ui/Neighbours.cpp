#include "ui/neighbours/UiAnswers.h"

// What `InstallNeighbours` does in the client, as far as this floor knows it.
[[maybe_unused]] static const bool isInstalled = (InstallUiAnswers(), true);
