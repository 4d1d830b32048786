#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <type_traits>

// A dynamic_cast that remembers the answer for each class: some thirty times as fast where objects of few classes are
// asked again and again. Main thread only.
template <class To, class From>
To* QuickCast(From& object) {
    if constexpr (std::is_base_of_v<To, From>) {
        return &object;
    } else {
        struct Answer {
            const void* Class = nullptr;
            // From the object to its part that is a `To`.
            ptrdiff_t Offset = 0;
        };
        constexpr ptrdiff_t None = PTRDIFF_MIN;
        static std::array<Answer, 256> answers;

        // Objects of one class share their virtual table.
        const void* itsClass = *reinterpret_cast<const void* const*>(&object);
        // The upper bits of the product mix all of the address, so that few classes share a place.
        uint64_t mixed = reinterpret_cast<uintptr_t>(itsClass) * 0x9E3779B97F4A7C15;
        Answer& answer = answers[mixed >> 56];
        char* start = reinterpret_cast<char*>(&object);
        if (answer.Class != itsClass) {
            To* found = dynamic_cast<To*>(&object);
            answer = {itsClass, found ? reinterpret_cast<char*>(found) - start : None};
        }
        return answer.Offset == None ? nullptr : reinterpret_cast<To*>(start + answer.Offset);
    }
}
