#pragma once

#include "engine/Ref.h"

class BoardState;
class Card3D;
class SceneObject;

// A card among the things of a canvas. The holder turns it upright and gives it its size. None when there are no card
// templates yet.
Ref<Card3D> MakeCanvasCard(SceneObject& holder, const BoardState& board);
