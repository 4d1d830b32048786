#pragma once

#include <span>

#include "base/Math.h"
#include "engine/Ref.h"

class Camera;
class Card3D;

// Where the camera's ray through a point of the screen meets a plane, also behind the camera. Zero without a camera.
Vector3 RaycastToVirtualPlane(const Camera* camera, Vector2 screenPosition, const Vector3& normalFacing,
                              const Vector3& normalPosition);
