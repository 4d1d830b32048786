#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "base/FixedDate.h"
#include "base/Random.h"
#include "tests/support/app/TestGame.h"

// What tests share that play for many minutes and through much that goes wrong.

// The same seed brings the same shuffles, packs and quests, on any day.
struct SameEachTime {
    explicit SameEachTime(unsigned seed) { Random::SeedForTest(seed); }
    FixedDate Date{DateTime::FromDate(2025, 5, 14, 18)};
};

// A logged error that is to be expected where calls fail.
bool TellsOfFailedCall(const std::string& error);

// What a player owns: currencies, cards, packages, and the cards in each deck by its id.
using Holdings = std::map<std::string, int64_t>;
Holdings HeldByBackend(TestGame& game);
Holdings ShownByClient(TestGame& game);
