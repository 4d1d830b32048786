#pragma once

#include "Relief.h"

Relief::Shape Box(float x, float y, float width, float height, float radius);
// Corners are bitten off, as on old labels.
Relief::Shape Plaque(float x, float y, float width, float height, float bite);
Relief::Shape Disc(float x, float y, float radius);
Relief::Shape Star(float x, float y, float reach, float waist, int rays);
// What lies between two shapes.
Relief::Shape Between(const Relief::Shape& outer, const Relief::Shape& inner);
Relief::Shape At(const Relief::Shape& shape, double x, double y, double scale);
// Several as one: each that is laid by itself takes as long as all together.
Relief::Shape Together(const std::vector<Relief::Shape>& shapes);
