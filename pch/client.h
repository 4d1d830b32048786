// Precompiled for the services and all above them. Only what nearly all of them include and what seldom changes.
#include "rules.h"
//
#include "base/Json.h"
#include "config/GameConfiguration.h"
#include "engine/Component.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/Singleton.h"
#include "engine/Transform.h"
