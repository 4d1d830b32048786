#pragma once

#include <vector>

class Drawable;

// All that are shown now, in the order in which they appeared.
const std::vector<Drawable*>& ShownDrawables();
