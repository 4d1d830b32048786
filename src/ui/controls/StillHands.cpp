#include "ui/controls/StillHands.h"

#include "engine/ui/Pointer.h"

DESCRIBE(StillHands) {}

// Presses outside its object count, too.
bool StillHands::AcceptsPress() const {
    return Pointer::RowOfPressesBegan() - AwaitingSince() >= Pointer::SecondsToRest;
}

void StillHands::TakeAsSeen() {
    if (HasBeenSeen())
        EndWait();
}
