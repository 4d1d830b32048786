#pragma once

#include <algorithm>
#include <vector>

#include "engine/Guarded.h"

// Components that have something to do in a step of each frame. They may come and go while it runs; newcomers get their
// first turn in the next one.
template <class T>
class RunningList {
public:
    void Add(T& component) {
        if (std::ranges::find(_all, &component) == _all.end())
            _all.push_back(&component);
    }
    void Remove(T& component) { std::ranges::replace(_all, &component, nullptr); }

    // `call` answers whether the component stays.
    template <class Call>
    void Run(Call call) {
        size_t count = _all.size();
        for (size_t i = 0; i < count; i++) {
            T* component = _all[i];
            if (!component || component->IsDestroyed())
                continue;
            bool stays = true;
            Guarded(component->Name(), [&] { stays = call(*component); });
            if (!stays && _all[i] == component)
                _all[i] = nullptr;
        }
        std::erase(_all, nullptr);
    }

private:
    std::vector<T*> _all;
};
