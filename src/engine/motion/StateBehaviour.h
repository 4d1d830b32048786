#pragma once

#include "base/Fields.h"

class Animator;

// Code that an animator runs while it is in a state. Content names the class at the state and may set its fields; each
// animator has its own one.
class StateBehaviour : public Record {
    DESCRIBED(StateBehaviour, Record)

public:
    virtual void Entered([[maybe_unused]] Animator& animator) {}
    virtual void EachFrame([[maybe_unused]] Animator& animator) {}
    virtual void Left([[maybe_unused]] Animator& animator) {}
};
