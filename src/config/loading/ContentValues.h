#pragma once

#include "base/Fields.h"

// Small values in the shape in which content stores them.

struct ListString {
    DESCRIBED(ListString)

    std::string Value;
};

struct GenericColor {
    DESCRIBED(GenericColor)

    float a = 0;
    float b = 0;
    float g = 0;
    float r = 0;
};

struct Float3 {
    DESCRIBED(Float3)

    float x = 0;
    float y = 0;
    float z = 0;
};
