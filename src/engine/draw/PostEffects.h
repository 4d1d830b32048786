#pragma once

#include "engine/draw/PostProcessing.h"

// Changes what the screen's buffer holds.
class PostEffects {
public:
    static void Apply(const PostProcessing::Settings& settings, int width, int height);
    static void Close();
};
