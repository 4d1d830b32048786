#pragma once

// Plays what the frames ask for, on a thread of its own. Without a device nothing is heard; when one is lost, another
// is looked for now and then.
namespace SoundOutput {

void Start();
void End();
// Hands over all sounds as they are in this frame.
void PlayFrame();

}  // namespace SoundOutput
