#pragma once

#include <ostream>

#include "base/Enum.h"

// Precompiled for every test, so that failures show names in place of bytes.
template <DescribedEnum E>
void PrintTo(const E& value, std::ostream* stream) {
    *stream << ToString(value);
}
