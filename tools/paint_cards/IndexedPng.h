#pragma once

#include <string>

#include "engine/draw/Picture.h"

enum class Gradients { Stepped, Dithered };

// A PNG of at most 256 colours, a fifth of the usual size. Dithered gradients and shadows look smooth, and take a
// little more.
std::string EncodeIndexedPng(const Picture& picture, Gradients gradients);
