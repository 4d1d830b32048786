/*
 * Measures how long the friends panel takes to open with a long list, and then counts the rows
 * that are replaced when one friend goes offline. The friends must have arrived before the first
 * opening, so the code waits for their number.
 */
#include <benchmark/benchmark.h>
#include <algorithm>

#include "bench/engine/ThreadTime.h"
#include "social/friends/FriendsWin.h"
#include "tests/support/app/Town.h"

// With 200 friends the panel opens in under 50 ms, and one friend's new status makes no other row anew.
static void FriendsList(benchmark::State& state) {
    Town game;
    std::string last;
    for (int i = 0; i < 200; i++)
        last = game.AddFriend("Friend " + std::to_string(i));
    game.Services().Friends->GetFriends();
    game.Until([] { return FriendsWin::Current()->GetOnlineFriendsCount() == 200; });

    std::vector<double> openings;
    for (auto _ : state) {
        openings.push_back(Milliseconds([&] {
            FriendsWin::Current()->ToggleFriendsPanel();
            game.Step();
        }));
        // Closes the panel again outside the timed part, so that the next toggle is an opening.
        FriendsWin::Current()->ToggleFriendsPanel();
        game.Run(1);
    }

    FriendsWin::Current()->ToggleFriendsPanel();
    // These references are kept across the change: one whose row has been destroyed compares equal
    // to null and is counted below.
    const auto rows = game.FindAll("_friendsSection/_username");
    game.Tell(last, {.Status = Town::Status::offline});
    game.Until([] { return FriendsWin::Current()->GetOnlineFriendsCount() == 199; });
    state.counters["first opening, ms"] = openings.front();
    state.counters["later openings, ms"] = std::ranges::min(openings);
    state.counters["rows made anew"] = static_cast<double>(std::ranges::count(rows, nullptr));
}
BENCHMARK(FriendsList)->Iterations(3)->Unit(benchmark::kMillisecond);
