#pragma once

#include <string>

#include "engine/draw/Picture.h"

// A PNG of at most 256 colours, a fifth of the usual size.
std::string EncodeIndexedPng(const Picture& picture);
