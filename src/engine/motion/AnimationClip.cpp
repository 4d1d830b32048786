/*
 * Describes the fields of clips, reads curves at a given time and sends a clip's events. At and
 * SwitchedAt search the keys by halving, so Keys must be sorted by rising Time. SendEvents picks
 * the events within a span and leaves each to AnimationEvent::Send, which calls the named
 * operation on the components that have it.
 */
#include "engine/motion/AnimationClip.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/Guarded.h"
#include "engine/SceneObject.h"

DESCRIBE(AnimationCurve::Key) {
    PROPERTIES(Time, Value, Ease);
}

DESCRIBE(AnimationCurve) {
    PROPERTIES(Path, Component, Field, Keys);
}

DESCRIBE(AnimationEvent) {
    PROPERTIES(Time, Call, Number, Text);
}

DESCRIBE(AnimationClip) {
    PROPERTIES(Length, Rate, Curves, Events);
}

Vector4 AnimationCurve::At(float time) const {
    auto next = std::ranges::upper_bound(Keys, time, {}, &Key::Time);
    // Before the first key its value holds already, as the last one's does after the end.
    if (next == Keys.begin())
        return Keys.empty() ? Vector4() : Keys.front().Value;
    const Key& from = *std::prev(next);
    if (next == Keys.end())
        return from.Value;
    // The later key's Ease shapes the way to it. Between value 10 at time 1 and 20 at time 3, time
    // 2 asks for Ease.At(0.5); if that gives 0.5, the result is 15. The divisor is above 0 even if
    // keys share a time, because next lies strictly after time.
    float share = next->Ease.At((time - from.Time) / (next->Time - from.Time));
    auto between = [&](float a, float b) { return a + (b - a) * share; };
    const Vector4 &a = from.Value, &b = next->Value;
    return {between(a.x, b.x), between(a.y, b.y), between(a.z, b.z), between(a.w, b.w)};
}

Vector4 AnimationCurve::SwitchedAt(float time) const {
    // Frames rarely add up to the time of a key exactly, and after the last frame of a clip no other one comes.
    constexpr float Rounding = 1e-4f;
    auto next = std::ranges::upper_bound(Keys, time + Rounding, {}, &Key::Time);
    if (next == Keys.begin())
        return Keys.empty() ? Vector4() : Keys.front().Value;
    // No blending: the last key reached holds until the next. One at 0.5 counts as reached at
    // 0.49995.
    return std::prev(next)->Value;
}

bool AnimationCurve::IsConstant() const {
    // A curve without keys is constant, too; front() is not called then.
    return std::ranges::all_of(Keys, [&](const Key& key) { return key.Value == Keys.front().Value; });
}

void AnimationEvent::Send(const SceneObject& to) const {
    bool isHeard = false;
    for (const auto& component : to.GetComponents<::Component>()) {
        const ClassOperation* operation = component ? component->GetClass().FindOperation(Call) : nullptr;
        if (!operation)
            continue;
        isHeard = true;
        OperationArgument argument{Number, Text};
        // An enumeration may be given by name; a name it does not know falls back to Number.
        if (operation->Argument && operation->Argument->Kind == FieldKind::Enumeration && !Text.empty())
            argument.Number = operation->Argument->Enumeration().Find(Text).value_or(Number);
        Guarded(to.Name(), [&] { operation->Call(dynamic_cast<void*>(component.Get()), argument); });
    }
    if (!isHeard)
        Log::Error("A clip calls " + Call + ", which no component of " + to.Name() + " has.", to.Name());
}

bool AnimationClip::IsStill() const {
    return Events.empty() && std::ranges::all_of(Curves, &AnimationCurve::IsConstant);
}

void AnimationClip::SendEvents(const SceneObject& to, double after, double until, FunctionRef<bool()> goesOn) const {
    for (const AnimationEvent& event : Events) {
        // The start of the span is left out and its end included, so an event at 1.0 goes out with
        // the span 0.5 to 1.0 and not again with 1.0 to 1.5. Asking goesOn before each due event
        // lets an earlier one stop the rest.
        if (event.Time > after && event.Time <= until && goesOn())
            event.Send(to);
    }
}
