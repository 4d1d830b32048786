#include "menu/StateLoading.h"

#include "engine/Bound.h"
#include "menu/StateMachine.h"

StateLoading::StateLoading(State& state, const LoadingScreenOptions& options)
    : LoadingScreenRequest(state.Name(), options) {
    // The main menu works behind such a screen, too: to begin anew ends that work.
    SetWayBack(Bound(&state, [&state] {
        state.SetIsLocked(false);
        if (state.StateMachine())
            state.StateMachine()->LeaveFor({"MainMenu"});
    }));
}
