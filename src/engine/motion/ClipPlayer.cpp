/*
 * Plays one clip at a time by the game's clock. Play binds the curves and enters the running list;
 * each step poses the clip, sends the events that have come due, and stops at the end.
 */
#include "engine/motion/ClipPlayer.h"

#include "base/Log.h"
#include "engine/FrameSystem.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/motion/ClipBinding.h"
#include "engine/motion/RunningList.h"

DESCRIBE(ClipPlayer) {
    PROPERTY(_clips);
}

static RunningList<ClipPlayer> playing;
static const FrameSystem advancesClipPlayers(FrameStep::Animators, &ClipPlayer::AdvanceAll);

void ClipPlayer::AdvanceAll() {
    playing.Run([](ClipPlayer& player) { return player.Step(); });
}

void ClipPlayer::Play(std::string_view name) {
    int index = _clips ? _clips->FindClip(name) : -1;
    if (index < 0)
        return Log::Warning("The clip player of " + Name() + " has no clip " + std::string(name) + ".", Name());
    if (!IsActiveAndEnabled())
        return;
    _playing = _clips->Clips()[index];
    _binding = Make<ClipBinding>(_playing, _playing->Curves, Object());
    _since = GameTime::ExactNow();
    _heard = -1;
    playing.Add(*this);
}

void ClipPlayer::Stop() {
    _playing = nullptr;
    _binding = nullptr;
    playing.Remove(*this);
}

bool ClipPlayer::Step() {
    constexpr double Rounding = 1e-6;
    auto clip = _playing;
    // An event may stop the player or start another clip. These pointers keep the old one alive
    // meanwhile, and a changed binding shows that the rest of this step no longer applies.
    auto binding = _binding;
    double time = GameTime::ExactNow() - _since;
    // The upper bound of this step becomes the lower bound of the next.
    double heard = std::exchange(_heard, time + Rounding);
    binding->Pose(static_cast<float>(time));
    clip->SendEvents(Object(), heard, time + Rounding, [&] { return _binding == binding; });
    if (_binding != binding)
        return IsPlaying();
    if (time + Rounding >= clip->Length)
        Stop();
    return IsPlaying();
}
