#pragma once

#include <string_view>

#include "engine/draw/Mesh.h"

// The common text form of 3D programs (.obj), with points, texture points, normals and faces. Throws
// std::runtime_error.
Ptr<Mesh> ReadObj(std::string_view text);
