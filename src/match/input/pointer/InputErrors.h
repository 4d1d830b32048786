#pragma once

#include "match/input/BoardInput.h"
#include "match/input/InputCommand.h"

// The most likely reason why a gesture came to nothing; `IET_None` when there is nothing to tell.
namespace InputErrors {

// A card was not allowed to leave the hand.
InputErrorType GuessForHandCard(const BoardInput& input, const Ref<Card3D>& card);
// An own card on the board was not allowed to act.
InputErrorType GuessForBoardCard(const BoardInput& input, const Ref<Card3D>& card);
// A dragged card was let go over `target`, which may be none.
InputErrorType GuessForDrop(const BoardInput& input, const Ref<Card3D>& card, const Ref<Card3D>& target);

}  // namespace InputErrors
