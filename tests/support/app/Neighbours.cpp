/*
 * Calls InstallNeighbours once, while the program's static objects are being initialised.
 */
#include "app/Neighbours.h"

[[maybe_unused]] static const bool isInstalled = (InstallNeighbours(), true);
