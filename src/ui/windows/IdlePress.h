#pragma once

#include <functional>

#include "engine/Routine.h"

class Component;

// The next press that nothing on the screen takes, for what says "Click anywhere":
//
//     co_await IdlePress(*this).Or(isOver);
//
class IdlePress {
public:
    // `shown` is what the player looks at: covered by something else, it hears no press.
    explicit IdlePress(Component& shown);
    IdlePress(const IdlePress&) = delete;
    ~IdlePress() { _listening.Stop(); }

    bool HasCome() const { return !_listening.IsRunning(); }
    // Whichever comes first.
    RoutineWait Or(std::function<bool()> isOver) const;

private:
    RoutineHandle _listening;
};
