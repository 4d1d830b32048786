#pragma once

#include "ui/loading/LoadingScreenRequest.h"

class State;

// The loading screen while a state works. A player who has waited too long may leave the state for the main menu.
class StateLoading : public LoadingScreenRequest {
public:
    explicit StateLoading(State& state, const LoadingScreenOptions& options = {});
};
