#pragma once

// Hands the memory back to the system that was freed inside the process. Takes some frames' time: for loading screens.
void ReturnFreedMemory();
