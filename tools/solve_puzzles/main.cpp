// solve_puzzles [SCENARIO...]: tries every way through the puzzles, or through the scenarios of these names. Prints
// those that win, of which a good puzzle has one, and some that fail by the least.
#include <iostream>

#include "base/Format.h"
#include "base/Log.h"
#include "base/Text.h"
#include "tests/support/rules/PuzzleSearch.h"

int main(int count, char** arguments) {
    constexpr size_t MostMisses = 5;
    Log::SetConsole(false);
    GameManager::Instance().InitializeForSim();
    std::vector<std::string> names(arguments + 1, arguments + count);
    if (names.empty()) {
        for (const Ptr<Scenario>& scenario : GameManager::Instance().Config->Scenarios) {
            if (scenario->ResourceId.UniqueName.starts_with("puzzle_"))
                names.push_back(scenario->ResourceId.UniqueName);
        }
    }
    for (const std::string& name : names) {
        const PuzzleSearch search(UniqueResourceId::FromName(name).Id);
        std::cout << Format("{0}: {1} ways in {2} positions{3}\n", name, search.Ways().size(), search.PositionCount(),
                            search.AsksChance() ? ", some of them by chance" : "");
        for (const PuzzleSearch::Way& way : search.Ways())
            std::cout << Format("    {0} decisions: {1}\n", way.size(), Text::Join(way, "; "));
        std::vector<PuzzleSearch::Way> misses = search.Misses();
        misses.resize(std::min(misses.size(), MostMisses));
        for (const PuzzleSearch::Way& miss : misses)
            std::cout << Format("    {0} short: {1}\n", search.NearestMiss(), Text::Join(miss, "; "));
    }
}
