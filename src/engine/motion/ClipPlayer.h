#pragma once

#include <string_view>

#include "engine/Component.h"
#include "engine/motion/AnimatorController.h"

class ClipBinding;

// Plays single clips of a controller by name, once, without its states.
class ClipPlayer : public Component {
    DESCRIBED(ClipPlayer, Component)

public:
    // From its start, in place of the one that plays. An unknown one is logged and changes nothing.
    void Play(std::string_view clip);
    // Everything stays where it is.
    void Stop();
    bool IsPlaying() const { return _playing.Get() != nullptr; }
    bool IsPlaying(std::string_view clip) const { return _playing && _playing->Name == clip; }

    // The engine calls it in each frame.
    static void AdvanceAll();

protected:
    void Disabled() override { Stop(); }

private:
    // False when the clip is over.
    bool Step();

    Asset<AnimatorController> _clips;

    Ptr<AnimationClip> _playing;
    Ptr<ClipBinding> _binding;
    double _since = 0;
    // Events up to this time of the clip have been called; below 0 also those at its start are still to come.
    double _heard = 0;
};
