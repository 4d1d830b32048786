#pragma once

#include <functional>

#include "engine/Routine.h"

class Component;

// The next press that nothing on the screen takes. It ends a pause in which the player only looks or listens, and does
// nothing else:
//
//     const IdlePress press(*this);
//     co_await press.Or(2);
//
class IdlePress {
public:
    // `shown` is what the player looks at: covered by something else, it hears no press.
    explicit IdlePress(Component& shown);
    IdlePress(const IdlePress&) = delete;
    ~IdlePress() { _listening.Stop(); }

    bool HasCome() const { return !_listening.IsRunning(); }
    // Whichever comes first: the press, or the end of so many seconds.
    RoutineWait Or(float seconds) const;
    RoutineWait Or(std::function<bool()> isOver) const;

private:
    RoutineHandle _listening;
};
