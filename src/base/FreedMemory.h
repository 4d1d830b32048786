#pragma once

// Hands the memory back to the system that was freed inside the process. Takes longer than a frame: for when the
// screen is dark or covered.
void ReturnFreedMemory();
