/*
 * Runs coroutines step by step on behalf of host components. A start takes a record from the
 * scheduler, puts the coroutine on the record's stack of frames and runs it until it has to wait;
 * the wait goes into a list that is run once a frame, or to the routine that is waited for. No
 * list is searched to cancel a wait: each entry carries a wait number, and raising that of the
 * routine voids it. Records are reused, so handles compare a generation in the same way.
 */
#include "engine/Routines.h"

#include <array>
#include <deque>
#include <vector>

#include "base/Log.h"
#include "engine/Component.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"

// A routine with the nested ones that it is inside of. Their frames form a stack, of which only the top is resumed.
struct StartedRoutine {
    // A wait that is going on. Void once the routine's `WaitNumber` is another.
    struct Wait {
        StartedRoutine* Routine;
        uint32_t Number;
        RoutineWait::Kind What = RoutineWait::Kind::NextFrame;
        // Count of begun frames from which the wait may end; 0 sets no bound.
        int64_t FirstFrame = 0;
        double Until = 0;

        bool IsValid() const { return Routine->WaitNumber == Number && Routine->Host; }
        bool IsOver() const;
    };

    static RoutineHandle Start(Component& host, Routine first);
    static StartedRoutine* Find(const RoutineHandle& handle);
    static void StopAll(Component& host, uint64_t startedUpTo);

    void Push(Routine nested);
    void Pop();
    void Resume();
    // `asPlanned`: by itself and without a fault. Then whoever waits for the end goes on in the same step, and
    // otherwise in the next one.
    void FinishStep(bool asPlanned);
    void End(bool asPlanned);
    void Free();
    void EndMembersOfDestroyed();

    // Each begins to wait, unless that is over already: then it answers true.
    bool Await(RoutineWait wait);
    bool Await(Routine nested);
    bool Await(const RoutineHandle& other);
    void ContinueInNextStep();

    RoutinePromise* Top = nullptr;
    Ref<Component> Host;
    // Handles with an earlier number name a routine that has ended.
    uint32_t Generation = 1;
    // Raised by each step, so that entries left from an earlier wait are skipped when a list comes
    // to them.
    uint32_t WaitNumber = 0;
    // Frames are running or being destroyed; one that is stopped meanwhile is freed afterwards.
    bool IsStepping = false;
    bool IsStopped = false;
    std::function<bool()> IsDone;
    std::vector<Wait> Waiters;

    // Place in the list of the host.
    uint64_t Number = 0;
    StartedRoutine* Next = nullptr;
    // Points to the pointer that leads here, in the host or in the previous routine, so that `End`
    // unlinks without a search.
    StartedRoutine** Link = nullptr;
};

namespace {

class WaitList {
public:
    void Add(const StartedRoutine::Wait& wait) { _waits.push_back(wait); }

    void Run() {
        // What begins to wait meanwhile is looked at in the next run.
        _current.swap(_waits);
        for (const StartedRoutine::Wait& wait : _current) {
            if (!wait.IsValid())
                continue;
            if (wait.IsOver())
                wait.Routine->Resume();
            else
                Add(wait);
        }
        // Has to be empty before the next swap, or finished waits would return to `_waits`.
        _current.clear();
    }

private:
    std::vector<StartedRoutine::Wait> _waits;
    std::vector<StartedRoutine::Wait> _current;
};

struct Scheduler {
    // Never freed: handles may point to ended routines for ever.
    std::deque<StartedRoutine> All;
    std::vector<StartedRoutine*> Unused;
    uint64_t LastStart = 0;

    WaitList Waits;
    WaitList EndOfFrameWaits;
    bool IsRunningFrame = false;
};
Scheduler& scheduler = *new Scheduler;

std::coroutine_handle<RoutinePromise> FrameOf(RoutinePromise* promise) {
    return std::coroutine_handle<RoutinePromise>::from_promise(*promise);
}

}  // namespace

// --- Starting, stepping, ending ---

RoutineHandle StartedRoutine::Start(Component& host, Routine first) {
    if (!first)
        return {};
    if (host.IsDestroyed() || !host.Object().IsActive()) {
        Log::Error("A routine was not started, because " + host.Name() + " is not active.", host.Name());
        return {};
    }
    if (scheduler.Unused.empty())
        scheduler.Unused.push_back(&scheduler.All.emplace_back());
    StartedRoutine& routine = *scheduler.Unused.back();
    scheduler.Unused.pop_back();

    routine.Host = &host;
    routine.Number = ++scheduler.LastStart;
    routine.Next = host._firstRoutine;
    routine.Link = &host._firstRoutine;
    if (routine.Next)
        routine.Next->Link = &routine.Next;
    host._firstRoutine = &routine;

    // Taken before the first step, which may already end the routine and raise `Generation`; the
    // caller then gets a handle that isn't running.
    RoutineHandle handle;
    handle._routine = &routine;
    handle._generation = routine.Generation;
    routine.Push(std::move(first));
    routine.Resume();
    return handle;
}

StartedRoutine* StartedRoutine::Find(const RoutineHandle& handle) {
    StartedRoutine* routine = handle._routine;
    return routine && routine->Generation == handle._generation ? routine : nullptr;
}

void StartedRoutine::StopAll(Component& host, uint64_t startedUpTo) {
    StartedRoutine* routine = host._firstRoutine;
    while (routine) {
        if (routine->Number > startedUpTo) {
            routine = routine->Next;
            continue;
        }
        // Locals that are destroyed may start and stop others.
        routine->End(false);
        // Starts over, since the neighbours may be gone by now. With 7 as the limit and 9, 7, 5 in
        // the list, 9 is passed, 7 ended, 9 passed again and 5 ended.
        routine = host._firstRoutine;
    }
}

void StartedRoutine::Push(Routine nested) {
    // The record owns the frame from here on; the emptied `nested` no longer destroys it.
    RoutinePromise& promise = std::exchange(nested._routine, nullptr).promise();
    promise._routine = this;
    promise._caller = Top;
    Top = &promise;
}

void StartedRoutine::Pop() {
    RoutinePromise* ended = Top;
    Top = ended->_caller;
    FrameOf(ended).destroy();
}

// One step: until whatever lies on top has to wait.
void StartedRoutine::Resume() {
    WaitNumber++;
    IsStepping = true;
    bool asPlanned = true;
    // A frame that ends lets its caller go on in the same step. One whose component is gone is
    // popped without being resumed, and after an exception the caller has to wait for the next
    // step.
    while (Top && asPlanned && !IsStopped) {
        if (!Top->IsMemberGone()) {
            FrameOf(Top).resume();
            if (!FrameOf(Top).done())
                break;
            asPlanned = !Top->_hasThrown;
        }
        Pop();
    }
    FinishStep(asPlanned);
}

void StartedRoutine::FinishStep(bool asPlanned) {
    IsStepping = false;
    // `End` has already unlinked it and told its waiters; what remained were the frames, which
    // couldn't be destroyed while running.
    if (IsStopped)
        Free();
    else if (!Top)
        End(asPlanned);
    else if (!asPlanned)
        ContinueInNextStep();
}

void StartedRoutine::End(bool asPlanned) {
    // Comes first, so that a second stop through a handle finds nothing.
    Generation++;
    *Link = Next;
    if (Next)
        Next->Link = Link;
    // Taken out before `Free`, after which a new start may reuse the record.
    std::vector<Wait> waiters = std::exchange(Waiters, {});
    if (IsStepping)
        IsStopped = true;
    else
        Free();

    for (const Wait& waiter : waiters) {
        if (!waiter.IsValid())
            continue;
        if (asPlanned && scheduler.IsRunningFrame)
            waiter.Routine->Resume();
        else
            waiter.Routine->ContinueInNextStep();
    }
}

void StartedRoutine::Free() {
    WaitNumber++;
    while (Top)
        Pop();
    IsStopped = false;
    IsDone = nullptr;
    // Comes last, because destructors of locals may start routines, which must not get this record
    // while it still has frames.
    scheduler.Unused.push_back(this);
}

void StartedRoutine::EndMembersOfDestroyed() {
    RoutinePromise* lowest = nullptr;
    // Ends with the outermost frame whose component is gone, as everything above it runs on its
    // behalf. If A waits for B and B for C, and B's component is gone, C and B are destroyed and A
    // goes on in the next step.
    for (RoutinePromise* frame = Top; frame; frame = frame->_caller) {
        if (frame->IsMemberGone())
            lowest = frame;
    }
    if (!lowest)
        return;
    RoutinePromise* waiter = lowest->_caller;
    IsStepping = true;
    while (Top != waiter)
        Pop();
    FinishStep(false);
}

// --- Waiting ---

bool StartedRoutine::Wait::IsOver() const {
    // Sums of frame times rarely hit a whole number of seconds exactly.
    constexpr double Rounding = 1e-6;
    switch (What) {
        // Asked this way round, a wait for NaN seconds ends, too.
        case RoutineWait::Kind::Seconds:
            // A wait until 1.0 is over at 0.9999995, as that isn't below 0.999999.
            return GameTime::FramesBegun() >= FirstFrame && !(GameTime::ExactNow() < Until - Rounding);
        case RoutineWait::Kind::RealSeconds:
            return GameTime::FramesBegun() >= FirstFrame && !(GameTime::RealSinceStart() < Until - Rounding);
        case RoutineWait::Kind::Until:
            // The question may use the component, so it isn't asked once that is gone; `Resume`
            // then pops the frame.
            return Routine->Top->IsMemberGone() || Routine->Top->Ask(Routine->IsDone);
        default:
            return GameTime::FramesBegun() >= FirstFrame;
    }
}

bool StartedRoutine::Await(RoutineWait wait) {
    // A wait begun in frame 10 gets 11, so that even `WaitSeconds(0)` lets a frame pass.
    Wait entry{this, WaitNumber, wait.What, GameTime::FramesBegun() + 1};
    switch (wait.What) {
        case RoutineWait::Kind::EndOfFrame:
            // Without a bound it ends in this very frame if `RunEndOfFrame` is still to come.
            entry.FirstFrame = 0;
            scheduler.EndOfFrameWaits.Add(entry);
            return false;
        case RoutineWait::Kind::Seconds:
            entry.Until = GameTime::ExactNow() + wait.Time;
            break;
        case RoutineWait::Kind::RealSeconds:
            entry.Until = GameTime::RealSinceStart() + wait.Time;
            break;
        case RoutineWait::Kind::Until:
            // Asked inside the routine, so an exception leaves straight from its `co_await`; later
            // questions go through `Ask`.
            if (wait.IsDone())
                return true;
            IsDone = std::move(wait.IsDone);
            break;
        case RoutineWait::Kind::NextFrame:
            break;
    }
    scheduler.Waits.Add(entry);
    return false;
}

bool StartedRoutine::Await(Routine nested) {
    if (!nested)
        return Await(NextFrame());
    Push(std::move(nested));
    if (!Top->IsMemberGone()) {
        // Runs at once, inside the step of the waiting routine, up to its own first wait.
        FrameOf(Top).resume();
        if (!FrameOf(Top).done())
            return false;
    }
    bool hasThrown = Top->_hasThrown;
    Pop();
    if (hasThrown)
        ContinueInNextStep();
    return !hasThrown;
}

bool StartedRoutine::Await(const RoutineHandle& other) {
    if (!other._routine)
        return Await(NextFrame());
    StartedRoutine* running = Find(other);
    if (running)
        running->Waiters.push_back({this, WaitNumber});
    return !running;
}

void StartedRoutine::ContinueInNextStep() {
    // The new number voids whatever the routine waited for before, so that it isn't resumed for
    // both.
    scheduler.Waits.Add({this, ++WaitNumber});
}

// --- What others see ---

RoutineHandle Routines::Start(Component& host, Routine routine) {
    return StartedRoutine::Start(host, std::move(routine));
}

uint64_t Routines::LastStart() {
    return scheduler.LastStart;
}

void Routines::StopAll(Component& host, uint64_t startedUpTo) {
    StartedRoutine::StopAll(host, startedUpTo);
}

size_t Routines::RunningCount() {
    return scheduler.All.size() - scheduler.Unused.size();
}

void Routines::RunFrame() {
    scheduler.IsRunningFrame = true;
    scheduler.Waits.Run();
    scheduler.IsRunningFrame = false;
}

void Routines::RunEndOfFrame() {
    // `IsRunningFrame` stays false here, so waiters of a routine that ends now go on in the next
    // `RunFrame`.
    scheduler.EndOfFrameWaits.Run();
}

// Goes by index, as a new start may make the deque grow, which invalidates iterators. Unused
// records have no frames and are passed over.
void Routines::EndMembersOfDestroyed() {
    // Locals that are destroyed may start more.
    for (size_t i = 0; i < scheduler.All.size(); i++)
        scheduler.All[i].EndMembersOfDestroyed();
}

bool RoutineHandle::IsRunning() const {
    return StartedRoutine::Find(*this) != nullptr;
}

void RoutineHandle::Stop() const {
    if (StartedRoutine* routine = StartedRoutine::Find(*this))
        routine->End(false);
}

Routine::~Routine() {
    if (_routine)
        _routine.destroy();
}

// The exception goes no further than the log: the frame counts as done, and `_hasThrown` makes its
// caller go on a step later.
void RoutinePromise::unhandled_exception() {
    _hasThrown = true;
    Log::CurrentException(_routine->Host ? _routine->Host->Name() : "");
}

RoutinePromise::Awaiter RoutinePromise::await_transform(RoutineWait wait) {
    return {*this, _routine->Await(std::move(wait))};
}

RoutinePromise::Awaiter RoutinePromise::await_transform(Routine routine) {
    return {*this, _routine->Await(std::move(routine))};
}

RoutinePromise::Awaiter RoutinePromise::await_transform(RoutineHandle routine) {
    return {*this, _routine->Await(routine)};
}

RoutinePromise::Awaiter RoutinePromise::await_transform(const Ptr<AsyncOperation>& operation) {
    return await_transform(operation ? WaitUntil([operation] { return operation->IsDone(); }) : NextFrame());
}

bool RoutinePromise::Ask(const std::function<bool()>& isDone) {
    try {
        return isDone();
    } catch (...) {
        // The scheduler asks outside the coroutine, so the exception is kept until `await_resume`
        // throws it at the `co_await`.
        _fault = std::current_exception();
        return true;
    }
}

// --- Frames ---

#if __has_feature(address_sanitizer)
// A pool would hide the use of ended frames.
void* RoutinePromise::operator new(size_t size) {
    return ::operator new(size);
}
void RoutinePromise::operator delete(void* frame, size_t size) {
    ::operator delete(frame, size);
}
#else
namespace {

constexpr size_t FrameUnit = 64;
struct FreeFrame {
    FreeFrame* Next;
};
// Free blocks by size in units: a frame of 200 bytes takes 4 units, 256 bytes. Frames of 32 units
// or more bypass the pool.
std::array<FreeFrame*, 32> freeFrames;

}  // namespace

void* RoutinePromise::operator new(size_t size) {
    size_t units = (size + FrameUnit - 1) / FrameUnit;
    // Rounded up, so that the block fits every later frame of as many units.
    if (units >= freeFrames.size() || !freeFrames[units])
        return ::operator new(units * FrameUnit);
    FreeFrame* frame = freeFrames[units];
    freeFrames[units] = frame->Next;
    return frame;
}

void RoutinePromise::operator delete(void* frame, size_t size) {
    size_t units = (size + FrameUnit - 1) / FrameUnit;
    if (units >= freeFrames.size())
        return ::operator delete(frame);
    freeFrames[units] = new (frame) FreeFrame{freeFrames[units]};
}
#endif
