#include "menu/StateLoading.h"

#include "engine/Bound.h"
#include "menu/StateMachine.h"

StateLoading::StateLoading(State& state, const LoadingScreenOptions& options)
    : LoadingScreenRequest(state.Name(), options) {
    // The main menu itself may be waiting behind this screen: entering it anew ends that wait.
    SetWayBack(Bound(&state, [&state] {
        state.SetIsLocked(false);
        if (state.StateMachine())
            state.StateMachine()->LeaveFor({"MainMenu"});
    }));
}
