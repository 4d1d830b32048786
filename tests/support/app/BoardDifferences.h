#pragma once

#include <string>
#include <vector>

class BoardState;

namespace CcgRpc {
class FullGameState;
}

// What is wrong on a board that has shown all that it was told, a line for each fault.
namespace BoardDifferences {

// `state` is the host's, as the local player may see it.
std::vector<std::string> From(const CcgRpc::FullGameState& state, BoardState& board);
// Card objects that are neither at rest in their zone nor in the pool.
std::vector<std::string> StrayCards(const BoardState& board);

}  // namespace BoardDifferences
