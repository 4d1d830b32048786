#pragma once

#include <coroutine>
#include <cstddef>
#include <cstdint>
#include <exception>
#include <functional>
#include <type_traits>
#include <utility>

#include "base/Ptr.h"
#include "engine/Ref.h"

class RoutinePromise;
struct StartedRoutine;

// An operation that goes on by itself and is asked whether it has ended: a load, a download, a scene change.
class AsyncOperation : public Record {
public:
    virtual bool IsDone() const = 0;
};

// Names a started routine. Cheap to copy, and may outlive the routine.
class RoutineHandle {
public:
    // False also for an empty handle.
    bool IsRunning() const;
    // Legal from inside the running routine too: its step ends, then it is never resumed. Its locals are destroyed.
    void Stop() const;

private:
    friend struct StartedRoutine;

    StartedRoutine* _routine = nullptr;
    uint32_t _generation = 0;
};

// What a frame routine waits for. Next-frame and timed waits end at the earliest in the next frame.
struct RoutineWait {
    enum class Kind : uint8_t { NextFrame, Seconds, RealSeconds, EndOfFrame, Until } What = Kind::NextFrame;
    float Time = 0;
    std::function<bool()> IsDone = {};
};

inline RoutineWait NextFrame() {
    return {};
}
// Of scaled game time.
inline RoutineWait WaitSeconds(float seconds) {
    return {RoutineWait::Kind::Seconds, seconds};
}
inline RoutineWait WaitRealSeconds(float seconds) {
    return {RoutineWait::Kind::RealSeconds, seconds};
}
// After drawing, when all sizes are final.
inline RoutineWait EndOfFrame() {
    return {RoutineWait::Kind::EndOfFrame};
}
// Asked once a frame; costs no frame when it is true at once.
inline RoutineWait WaitUntil(std::function<bool()> isDone) {
    return {RoutineWait::Kind::Until, 0, std::move(isDone)};
}

// A function that runs over several frames:
//
//     Routine NoticeBoard::ShowAll() {
//         while (ShowNext())
//             co_await WaitSeconds(4);
//     }
//
// It may wait for a RoutineWait, another routine (which costs no frame of its own), the handle of one started earlier,
// or an AsyncOperation; what has ended already costs no frame, an empty one costs one. A member of a component
// ends when that component is gone, whoever runs it, and its waiter goes on.
// Arguments are taken by value, because a routine outlives the call.
class [[nodiscard]] Routine {
public:
    using promise_type = RoutinePromise;

    Routine() = default;
    explicit Routine(std::coroutine_handle<RoutinePromise> routine) : _routine(routine) {}
    Routine(Routine&& other) noexcept : _routine(std::exchange(other._routine, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(_routine, other._routine);
        return *this;
    }
    // A routine that was never started is thrown away unrun.
    ~Routine();

    explicit operator bool() const { return _routine != nullptr; }

private:
    friend struct StartedRoutine;

    std::coroutine_handle<RoutinePromise> _routine;
};

// How the compiler drives a routine; nothing here is called by hand.
class RoutinePromise {
public:
    RoutinePromise() = default;
    // A member of a component remembers it.
    template <class Owner, class... Arguments>
    explicit RoutinePromise(Owner& owner, Arguments&...) {
        if constexpr (std::is_base_of_v<Referable, Owner>)
            _member = const_cast<std::remove_const_t<Owner>*>(&owner);
        _isMember = std::is_base_of_v<Referable, Owner>;
    }

    struct Awaiter {
        RoutinePromise& Promise;
        bool IsReady;

        bool await_ready() const noexcept { return IsReady; }
        void await_suspend(std::coroutine_handle<>) const noexcept {}
        void await_resume() const {
            if (Promise._fault)
                std::rethrow_exception(std::exchange(Promise._fault, nullptr));
        }
    };

    Routine get_return_object() { return Routine(std::coroutine_handle<RoutinePromise>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();

    Awaiter await_transform(RoutineWait wait);
    Awaiter await_transform(Routine routine);
    Awaiter await_transform(RoutineHandle routine);
    Awaiter await_transform(const Ptr<AsyncOperation>& operation);
    template <class Operation>
        requires std::is_base_of_v<AsyncOperation, Operation>
    Awaiter await_transform(const Ptr<Operation>& operation) {
        return await_transform(Ptr<AsyncOperation>(operation));
    }

    // Frames come from a pool: routines start and end all the time.
    static void* operator new(size_t size);
    static void operator delete(void* frame, size_t size);

private:
    friend struct StartedRoutine;

    bool IsMemberGone() const { return _isMember && !_member; }
    // A question that throws counts as answered; the routine gets the exception.
    bool Ask(const std::function<bool()>& isDone);

    Ref<Referable> _member;
    bool _isMember = false;
    bool _hasThrown = false;
    StartedRoutine* _routine = nullptr;
    // The one that waits for this one.
    RoutinePromise* _caller = nullptr;
    // Thrown by what it waited for.
    std::exception_ptr _fault;
};
