#include "menu/StateLoading.h"

#include "engine/Bound.h"
#include "menu/State.h"

StateLoading::StateLoading(State& state, const LoadingScreenOptions& options)
    : LoadingScreenRequest(state.Name(), options) {
    SetWayBack(Bound(&state, [&state] {
        state.SetIsLocked(false);
        state.ChangeState("MainMenu");
    }));
}
