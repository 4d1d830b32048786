#pragma once

#include <string>

// Chance without a seed, for what need not repeat. Matches use their own seeded generator.
namespace Random {

// In [0, limit); 0 for a limit of 0.
int Below(int limit);
// Both ends may come.
float Between(float from, float to);
// "0b6c1d0e-...": lower case with hyphens.
std::string Guid();

// The numbers of this thread repeat from now on; ids never do.
void SeedForTest(unsigned seed);

}  // namespace Random
