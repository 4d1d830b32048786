#pragma once

// Connects all calls that lead upwards through the floors. Once, before the client starts.
void InstallNeighbours();
