#pragma once

// A driver that draws on the processor keeps textures in our own memory, and the first touch of new memory takes far
// longer than all that is written there later. So another thread touches enough for the next large texture in advance.
// Other drivers have memory of their own, and nothing happens.
namespace TextureMemory {

// Right before the driver makes a large texture, and after the last one.
void Give();
// Afterwards, for the next one.
void Refill();

}  // namespace TextureMemory
