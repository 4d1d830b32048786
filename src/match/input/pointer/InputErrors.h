#pragma once

#include "match/input/BoardInput.h"
#include "match/input/InputCommand.h"
#include "match/input/pointer/InputState.h"
#include "match/input/pointer/RawInput.h"

namespace InputErrors {

// The most likely reason why a gesture with that card came to nothing; `IET_None` when there is nothing to tell.
InputErrorType BestGuessForInputError(InputStateType state, const RawInput& raw, const Ref<Card3D>& inputCard,
                                      const BoardInput& input);

}  // namespace InputErrors
