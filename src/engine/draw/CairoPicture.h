#pragma once

#include "engine/draw/Picture.h"
#include "engine/draw/Sprite.h"

using cairo_t = struct _cairo;
using cairo_surface_t = struct _cairo_surface;

enum class ColumnsAPixel { One = 1, Four = 4 };
// Each pixel is the mean of its columns of the surface.
Picture PictureOf(cairo_surface_t* surface, ColumnsAPixel columns);
// `place` has y upwards, the canvas downwards.
void PaintSprite(cairo_t* canvas, const Sprite& sprite, const Rect& place, float alpha);
