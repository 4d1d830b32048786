#include "audio/BackgroundMusic.h"

#include "base/ClassWide.h"
#include "engine/SceneObject.h"
#include "engine/sound/SoundSource.h"

DESCRIBE(BackgroundMusic) {}

static ClassWide<bool> firstLaunch{true};

void BackgroundMusic::Created() {
    Object().KeepOverSceneChanges();
    if (std::exchange(*firstLaunch, false))
        GetComponent<SoundSource>()->Play();
}
