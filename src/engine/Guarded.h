#pragma once

#include <string>

#include "base/Log.h"

// The catch around every callback: one that throws is logged and ends only itself. `context` names what it is about.
template <class Call>
void Guarded(const std::string& context, Call&& call) {
    try {
        call();
    } catch (...) {
        Log::CurrentException(context);
    }
}
