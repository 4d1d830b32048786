/*
 * Starts its sound source at the first launch, then hands over to the game's music: at the same
 * place in the piece if that music is stopped, otherwise by a fade.
 */
#include "audio/BackgroundMusic.h"

#include <cmath>

#include "base/ClassWide.h"
#include "engine/SceneObject.h"
#include "engine/sound/Music.h"
#include "engine/sound/SoundSource.h"

DESCRIBE(BackgroundMusic) {}

static ClassWide<bool> firstLaunch{true};
// Each later object destroys the one before it, so at most one silent object is kept.
static ClassWide<Ref<SceneObject>> newestSilent;

void BackgroundMusic::Created() {
    Object().KeepOverSceneChanges();
    if (std::exchange(*firstLaunch, false))
        return GetComponent<SoundSource>()->Play();
    // Each return to the menu brings another one.
    SceneObject::Destroy(std::exchange(*newestSilent, &Object()));
}

void BackgroundMusic::EachFrame() {
    auto source = GetComponent<SoundSource>();
    if (!source->IsPlaying())
        return;
    // The same piece goes on without a seam.
    if (Music::State() == MusicState::Stopped)
        return Music::ContinueAt(source->Clip()->Name(), std::fmod(source->Position(), source->Clip()->Length()));
    constexpr float FadeTime = 1.5f;
    // Beginning sets the goal to 0, so the fade isn't started again in each frame.
    if (_volume.Goal() > 0)
        _volume.Begin(0, FadeTime);
    source->SetVolume(_volume.Value());
    if (_volume.IsOver())
        source->Stop();
}
