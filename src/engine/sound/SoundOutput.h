#pragma once

// Plays what the frames ask for, on a thread of its own. Without a device, or when it is lost, nothing is heard, and
// another one is looked for now and then.
namespace SoundOutput {

void Start();
void End();
// Hands over all sounds as they are in this frame.
void PlayFrame();

}  // namespace SoundOutput
