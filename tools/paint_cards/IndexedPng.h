#pragma once

#include <string>

#include "engine/draw/Picture.h"

// A PNG of at most 256 colours, a fifth of the usual size. Transparency is lost.
std::string EncodeIndexedPng(const Picture& picture);
