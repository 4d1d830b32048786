#pragma once

// What the X server refuses, such as a picture without a graphics driver, or a resolution that it doesn't have.
namespace DisplayFaults {

// By default the X library ends the process, and nobody learns why. From now on the log tells, and the client goes on.
void Outlive();

}  // namespace DisplayFaults
