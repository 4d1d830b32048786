/*
 * Turns changes of objects and components into callbacks, and holds back the memory of destroyed
 * ones for a while. Entering or switching a tree first settles its activity flags, then wakes the
 * collected components or puts them to sleep. A woken one with frame callbacks waits among the
 * newcomers, and its first frame puts it on the lists that the per-frame runs go through.
 * Destroying marks at once, gives the last callbacks later or, for DestroyNow and Replaced, right
 * away, and frees last. The stage bits of a component tie these paths together.
 */
#include "engine/Lifecycle.h"

#include <algorithm>
#include <cstring>
#include <functional>
#include <memory>
#include <utility>

#include "engine/Guarded.h"
#include "engine/Routines.h"
#include "engine/gui/GuiTree.h"

namespace {

// What a component has been through.
enum Stage : uint8_t {
    // Also decides about the end: a component that never got Created gets no Destroyed either.
    WasCreated = 1,
    IsOn = 2,  // Enabled was called, Disabled was not yet.
    HadFirstFrame = 4,
    // Stands among the newcomers. Keeps one that is switched off and on again before its first
    // frame from being entered twice.
    AwaitsFirstFrame = 8,
};

// The components that want one of the per-frame callbacks. One that leaves during a run leaves a gap, one that enters
// is first called in the next run.
class CallbackList {
public:
    // The returned place is the key for Remove, so the caller has to keep it, and to renew it
    // whenever CloseGaps reports a new one.
    uint32_t Add(Component& component) {
        _components.push_back(&component);
        return static_cast<uint32_t>(_components.size() - 1);
    }

    void Remove(uint32_t place) {
        // Erasing would shift the later components, which would spoil their stored places and make
        // a run in progress skip one.
        _components[place] = nullptr;
        _hasGaps = true;
    }

    template <auto Callback, class MovedTo>
    void Run(MovedTo movedTo) {
        if (_hasGaps)
            CloseGaps(movedTo);
        // Fixed before the first call, so additions wait for the next run. Going by index also
        // holds when an addition moves the vector's memory.
        size_t count = _components.size();
        for (size_t i = 0; i < count; i++) {
            Component* component = nullptr;
            // One guard around many calls: it is only left after a fault.
            try {
                for (; i < count; i++) {
                    component = _components[i];
                    if (component)
                        std::invoke(Callback, *component);
                }
            } catch (...) {
                // The inner loop stopped at the component that threw; the outer one steps past it
                // and goes on with the next.
                Log::CurrentException(component->Name());
            }
        }
    }

private:
    template <class MovedTo>
    void CloseGaps(MovedTo movedTo) {
        uint32_t kept = 0;
        for (Component* component : _components) {
            if (!component)
                continue;
            // The order stays and places only move down: of A, gap, C, the last goes from place 2
            // to 1, and its component is told so.
            movedTo(*component, kept);
            _components[kept++] = component;
        }
        _components.resize(kept);
        _hasGaps = false;
    }

    std::vector<Component*> _components;
    bool _hasGaps = false;
};

struct World {
    std::vector<SceneObject*> SceneRoots;
    std::vector<SceneObject*> KeptRoots;
    // These are references because a newcomer may be destroyed, and its memory freed, before its
    // first frame comes.
    std::vector<Ref<Component>> Newcomers;
    // One for each of Fixed, Each, Late and Gui. FirstFrame has none, since it is called straight
    // from the newcomers.
    std::array<CallbackList, 4> Lists;
    std::vector<Lifecycle::Doomed> Marked;
    // Calls in progress may still use these.
    std::vector<std::unique_ptr<Referable>> Unused;
    // Nothing wakes any more.
    bool IsEnding = false;
};

// Never freed: objects may outlive the end of `main`.
World& world = *new World;

}  // namespace

// --- Frame callbacks ---

struct Lifecycle::FrameCallbacks {
    // The values serve as index into All and into the lists, and as bit number in _frameCallbacks,
    // so the order must match All, and First must stay behind those that have a list.
    enum Which : uint8_t { Fixed, Each, Late, Gui, First };
    static constexpr void (Component::* All[])() = {&Component::FixedStep, &Component::EachFrame, &Component::LateFrame,
                                                    &Component::GuiPass, &Component::FirstFrame};

    // The function that a call of this callback reaches. A pointer to a virtual member holds its offset in the virtual
    // table (x86 adds 1).
    static const void* Reached(const Component& component, void (Component::*callback)()) {
        uintptr_t offset;
        std::memcpy(&offset, &callback, sizeof(offset));
        // Entries of the table are 8 bytes apart, so the low three bits carry no offset: 17
        // becomes 16, the third entry.
        offset &= ~uintptr_t{7};
        const char* table = *reinterpret_cast<const char* const*>(&component);
        return *reinterpret_cast<const void* const*>(table + offset);
    }

    // One bit for each callback that the component's class overrides.
    static uint8_t OverriddenBy(const Component& component) {
        // A bare component shows what each entry holds when nothing overrides it; any other
        // address means an override.
        static const Component plain;
        uint8_t overridden = 0;
        for (size_t i = 0; i < std::size(All); i++) {
            if (Reached(component, All[i]) != Reached(plain, All[i]))
                overridden |= 1 << i;
        }
        return overridden;
    }

    static void List(Component& component) {
        for (size_t i = 0; i < world.Lists.size(); i++) {
            if (component._frameCallbacks & (1 << i))
                component._places[i] = world.Lists[i].Add(component);
        }
    }

    static void Unlist(Component& component) {
        for (size_t i = 0; i < world.Lists.size(); i++) {
            if (component._frameCallbacks & (1 << i))
                world.Lists[i].Remove(component._places[i]);
        }
    }

    template <Which I, auto Callback = All[I]>
    static void Run() {
        // Closing gaps moves components, so their stored places are renewed here; with an old one,
        // a later Remove would strike out somebody else.
        world.Lists[I].Run<Callback>([](Component& component, uint32_t place) { component._places[I] = place; });
    }

    // Controls are told apart by the component that asks for them.
    static void CallGuiPass(Component& component) {
        GuiTree::Current().Begin(component.Id());
        component.GuiPass();
    }
};

void Lifecycle::RunFixedStep() {
    FrameCallbacks::Run<FrameCallbacks::Fixed>();
}
void Lifecycle::RunEachFrame() {
    FrameCallbacks::Run<FrameCallbacks::Each>();
}
void Lifecycle::RunLateFrame() {
    FrameCallbacks::Run<FrameCallbacks::Late>();
}
void Lifecycle::RunGuiPass() {
    FrameCallbacks::Run<FrameCallbacks::Gui, &FrameCallbacks::CallGuiPass>();
}

void Lifecycle::RunFirstFrames() {
    // Grows while it runs: what a first frame makes gets its own in the same step.
    for (size_t i = 0; i < world.Newcomers.size(); i++) {
        Component* component = world.Newcomers[i].Get();
        if (!component)
            continue;
        // Cleared even when the component is off, so that switching it on later enters it among
        // the newcomers again.
        component->_stage &= ~AwaitsFirstFrame;
        if (!(component->_stage & IsOn))
            continue;
        // Set and listed before the callback: when FirstFrame switches its own component off,
        // TurnOff then finds it on the lists and takes it off.
        component->_stage |= HadFirstFrame;
        FrameCallbacks::List(*component);
        Guarded(component->Name(), [&] { component->FirstFrame(); });
    }
    world.Newcomers.clear();
}

// --- Waking and sleeping ---

std::vector<SceneObject*>& Lifecycle::SceneRoots() {
    return world.SceneRoots;
}
std::vector<SceneObject*>& Lifecycle::KeptRoots() {
    return world.KeptRoots;
}

SceneObject& Lifecycle::MakeAsleep(std::string name, SceneObject* sleepingParent) {
    auto* object = new SceneObject(std::move(name));
    if (sleepingParent)
        object->Attach(sleepingParent, sleepingParent->_children);
    return *object;
}

// All roots are attached and flagged before the first callback, so Created already sees every tree
// in its place. A tree that enters below a destroyed parent is destroyed at once instead of
// waking.
void Lifecycle::Enter(std::span<SceneObject* const> roots, SceneObject* parent) {
    Components woken;
    for (SceneObject* root : roots) {
        root->Attach(parent, parent ? parent->_children : world.SceneRoots);
        if (parent && parent->IsDestroyed())
            Destroy(*root);
        else if (root->ShouldBeActive())
            ChangeActivity(*root, true, woken);
    }
    Wake(woken);
}

void Lifecycle::Enter(SceneObject& root, SceneObject* parent) {
    SceneObject* roots[] = {&root};
    Enter(roots, parent);
}

void Lifecycle::Update(SceneObject& object) {
    bool active = object.ShouldBeActive();
    // Nothing to tell when the outcome is the same, as for an object switched on below an inactive
    // parent.
    if (active == object.IsActive())
        return;
    Components changed;
    ChangeActivity(object, active, changed);
    if (active)
        Wake(changed);
    else
        Sleep(changed);
}

// Switching a single component ends in TurnOn or TurnOff alone. Unlike Sleep, this neither calls
// ObjectDeactivated nor stops its routines.
void Lifecycle::Update(Component& component) {
    if (component.IsActiveAndEnabled())
        TurnOn(component);
    else
        TurnOff(component);
}

void Lifecycle::Added(Component& component) {
    // Has to come before waking, because TurnOn decides by these bits whether the component
    // becomes a newcomer. On an inactive object, waking is left to the later activation.
    component._frameCallbacks = FrameCallbacks::OverriddenBy(component);
    if (component.Object().IsActive())
        Wake({&component});
}

// The old component gets Disabled and Destroyed before the new one gets Created, without waiting
// for RunDestructions. Only its memory waits.
void Lifecycle::Replaced(Component& old, Component& replacement) {
    Mark(old);
    End({{&old.Object(), &old}});
    Added(replacement);
}

// Sets the flags of the whole tree and collects its components, parents first, without calling any
// of them. A child that is switched off itself is passed over with all below it, since its
// activity does not change.
void Lifecycle::ChangeActivity(SceneObject& object, bool active, Components& changed) {
    object._isActiveInScene = active;
    changed.insert(changed.end(), object._components.begin(), object._components.end());
    for (SceneObject* child : object._children) {
        if (child->_isActive)
            ChangeActivity(*child, active, changed);
    }
}

// Callbacks may switch anything on and off again, so each component is looked at when its turn comes.
void Lifecycle::Wake(const Components& components) {
    if (world.IsEnding)
        return;
    // Created runs for all before Enabled runs for any, so Enabled may count on the others in the
    // tree. Whatever an earlier callback destroyed or deactivated is left out.
    for (Component* component : components) {
        if (component->IsDestroyed() || component->_stage & WasCreated || !component->Object().IsActive())
            continue;
        // Set before the call, so that a nested wake from within Created does not call it again.
        component->_stage |= WasCreated;
        Guarded(component->Name(), [&] { component->Created(); });
    }
    for (Component* component : components) {
        if (component->IsActiveAndEnabled())
            TurnOn(*component);
    }
}

void Lifecycle::Sleep(const Components& components) {
    // Their callbacks may wake them again and start new routines; those stay.
    uint64_t lastStart = Routines::LastStart();
    for (Component* component : components) {
        TurnOff(*component);
        // Looked at again after Disabled, which may have switched the object back on; then it was
        // not deactivated after all.
        if (component->_stage & WasCreated && !component->IsDestroyed() && !component->Object().IsActive())
            Guarded(component->Name(), [&] { component->ObjectDeactivated(); });
    }
    // A separate pass after all callbacks. The number taken at the start spares routines that
    // those callbacks started.
    for (Component* component : components)
        Routines::StopAll(*component, lastStart);
}

void Lifecycle::TurnOn(Component& component) {
    // A component that was not created yet is in a tree that is waking right now, and gets its turn there.
    if (component.IsDestroyed() || !(component._stage & WasCreated) || component._stage & IsOn)
        return;
    // Set before Enabled runs, so a component that switches itself off in there gets its Disabled.
    component._stage |= IsOn;
    // After its first frame a component goes straight back on the lists. Before that it waits
    // among the newcomers, and one without frame callbacks does neither.
    if (component._stage & HadFirstFrame) {
        FrameCallbacks::List(component);
    } else if (component._frameCallbacks && !(component._stage & AwaitsFirstFrame)) {
        component._stage |= AwaitsFirstFrame;
        world.Newcomers.push_back(&component);
    }
    Guarded(component.Name(), [&] { component.Enabled(); });
}

void Lifecycle::TurnOff(Component& component) {
    if (!(component._stage & IsOn))
        return;
    component._stage &= ~IsOn;
    // Mark has already taken a destroyed component off the lists. Its old place may belong to
    // another by now, so a second removal could silence that one.
    if (component._stage & HadFirstFrame && !component.IsDestroyed())
        FrameCallbacks::Unlist(component);
    Guarded(component.Name(), [&] { component.Disabled(); });
}

// --- Destruction ---

void Lifecycle::Mark(SceneObject& object) {
    object.MarkDestroyed();
    for (Component* component : object._components)
        Mark(*component);
    for (SceneObject* child : object._children)
        Mark(*child);
}

// Ends the frame callbacks at once but leaves the IsOn bit, by which End later knows that Disabled
// is still owed.
void Lifecycle::Mark(Component& component) {
    if (component._stage & IsOn && component._stage & HadFirstFrame)
        FrameCallbacks::Unlist(component);
    component.MarkDestroyed();
}

// The tree leaves its parent and counts as destroyed right away; Disabled and Destroyed follow
// when RunDestructions gets to it.
void Lifecycle::Destroy(SceneObject& object) {
    object.Detach();
    Mark(object);
    world.Marked.push_back({&object});
}

void Lifecycle::Destroy(Component& component) {
    // Off the object's own list, so that Collect does not find it a second time when the whole
    // object is destroyed in the same frame.
    std::erase(component.Object()._components, &component);
    Mark(component);
    world.Marked.push_back({&component.Object(), &component});
}

void Lifecycle::DestroyNow(SceneObject& object) {
    object.Detach();
    Mark(object);
    // What was marked earlier below this object cannot outlive it.
    auto first = std::stable_partition(world.Marked.begin(), world.Marked.end(),
                                       [&](const Doomed& doomed) { return !doomed.Object->IsOrLiesUnder(object); });
    std::vector<Doomed> doomed(first, world.Marked.end());
    // Taken out of the waiting list because they end here. A component destroyed earlier in the
    // frame on this object would otherwise be ended again by RunDestructions.
    world.Marked.erase(first, world.Marked.end());
    doomed.push_back({&object});
    End(doomed);
}

// Gives the last callbacks in passes: Disabled for all that are on, then Destroyed for all that
// were created, so no component is destroyed while another still waits for Disabled. Routines stop
// after that, which also catches those started in these callbacks.
void Lifecycle::End(const std::vector<Doomed>& doomed) {
    Components components;
    for (const Doomed& one : doomed) {
        if (one.Part)
            components.push_back(one.Part);
        else
            Collect(*one.Object, components);
    }
    for (Component* component : components)
        TurnOff(*component);
    for (Component* component : components) {
        if (component->_stage & WasCreated)
            Guarded(component->Name(), [&] { component->Destroyed(); });
    }
    for (Component* component : components)
        Routines::StopAll(*component);
    // Ownership passes to the unused list here. The pointers stay valid for callers further up
    // until FreeMemory runs.
    for (const Doomed& one : doomed)
        world.Unused.emplace_back(one.Part ? static_cast<Referable*>(one.Part) : one.Object);
}

void Lifecycle::Collect(const SceneObject& object, Components& found) {
    found.insert(found.end(), object._components.begin(), object._components.end());
    for (const SceneObject* child : object._children)
        Collect(*child, found);
}

void Lifecycle::RunDestructions() {
    // The list is swapped for an empty one first, so callbacks may mark more while this batch
    // ends. Those wait for the next call.
    End(std::exchange(world.Marked, {}));
    FreeMemory();
}

void Lifecycle::DestroyRoots(const std::vector<SceneObject*>& roots) {
    // Goes over a copy, because Destroy detaches each root and so changes the list itself.
    for (SceneObject* root : std::vector(roots))
        Destroy(*root);
}

void Lifecycle::DestroyScene() {
    DestroyRoots(world.SceneRoots);
    RunDestructions();
}

void Lifecycle::DestroyEverything() {
    // Last callbacks may make or mark more.
    world.IsEnding = true;
    // Repeats until nothing is left, since Disabled and Destroyed may add roots or marks. With
    // IsEnding set these get no Created, and so no Destroyed that could go on making more.
    while (!world.SceneRoots.empty() || !world.KeptRoots.empty() || !world.Marked.empty()) {
        DestroyRoots(world.KeptRoots);
        DestroyScene();
    }
    FreeMemory();
    // Objects made from now on wake as usual again.
    world.IsEnding = false;
}

void Lifecycle::FreeMemory() {
    if (world.Unused.empty())
        return;
    // Has to come while the destroyed objects still have their memory.
    Routines::EndMembersOfDestroyed();
    // Destructors may let go of the last reference to a template, whose objects end here too.
    while (!world.Unused.empty())
        std::exchange(world.Unused, {}).clear();
}

// --- Messages to all ---

template <class Tell>
void Lifecycle::TellAll(Tell tell) {
    // Collected first, because a callback may change the tree that is being visited. Each
    // component is then checked again, as an earlier one may have destroyed or deactivated it.
    Components told;
    SceneObject::VisitActive([&](Component& component) {
        told.push_back(&component);
        return true;
    });
    for (Component* component : told) {
        if (!component->IsDestroyed() && component->Object().IsActive())
            Guarded(component->Name(), [&] { tell(*component); });
    }
}

void Lifecycle::TellPaused(bool paused) {
    TellAll([&](Component& component) { component.Paused(paused); });
}
void Lifecycle::TellQuitting() {
    TellAll([](Component& component) { component.Quitting(); });
}
void Lifecycle::TellLowMemory() {
    TellAll([](Component& component) { component.LowMemory(); });
}
