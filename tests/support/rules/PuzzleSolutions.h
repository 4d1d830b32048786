/*
 * Holds a scenario name and a line of winning moves for each puzzle, as constants that are ready
 * at compile time.
 */
#pragma once

#include <array>

// The one way through each puzzle, in the words of `PuzzleSearch`.
struct PuzzleSolution {
    // The resource name, as UniqueResourceId::FromName takes it.
    const char* Scenario;
    // In the order of play, parted by semicolons, since a move may have a comma of its own, as in
    // "Kettle Ram, left".
    const char* Moves;
};

// The words contain card names, and strength and lane where cards are alike, so a change to a card
// or to the wording of moves has to be made here too.
inline constexpr std::array PuzzleSolutions = {
    PuzzleSolution{"puzzle_ram",
                   "Kettle Ram, left; Headlong > Kettle Ram; Iron Ladle > Kettle Ram; "
                   "Kettle Ram attacks their Lamp Novice"},
    PuzzleSolution{"puzzle_guard",
                   "Headlong > Ridge Boar; Ridge Boar attacks their Lamp Novice; Bitter Bargain; give up Ridge Boar; "
                   "Bitter Bargain"},
    PuzzleSolution{"puzzle_breath",
                   "Iron Ladle > Thrifty Miller; Bull's Breath > Thrifty Miller; Reed Rat attacks them; Lift the Fog; "
                   "Thrifty Miller attacks them; Kettle Ram attacks them"},
    PuzzleSolution{"puzzle_blot",
                   "Blot > Pastry Golem; Change of Course > their Ferry Toad; Pastry Golem attacks them; "
                   "Bitter Bargain; give up Pastry Golem; Bitter Bargain"},
    PuzzleSolution{"puzzle_lane",
                   "Change of Course > Hidden Oarsman; Reed Rat attacks them; Revolving Stage; use Hidden Oarsman; "
                   "Bull's Breath > Hidden Oarsman; Lane Hopper attacks them; Hidden Oarsman attacks them"},
    PuzzleSolution{"puzzle_swap",
                   "Topsy-Turvy > their Bell Warden; Kettle Ram attacks their Bell Warden; Dig Up; Kettle Ram, left; "
                   "Lamp Novice attacks them; Kettle Ram attacks them; Kitchen Fire > MY_LEFT_LANE; "
                   "Bull's Breath > Stubborn Goat; Stubborn Goat attacks them"},
};
