#pragma once

#include <string>
#include <string_view>

#include "engine/Component.h"
#include "engine/motion/AnimatorController.h"

// Plays single clips of a controller by name, without its states.
class ClipPlayer : public Component {
    DESCRIBED(ClipPlayer, Component)

public:
    // From its start, in place of the one that plays. An unknown one is logged and changes nothing.
    void Play(std::string_view clip);
    // Everything stays where it is.
    void Stop();
    bool IsPlaying() const;
    bool IsPlaying(std::string_view clip) const;

private:
    Asset<AnimatorController> _clips;
};
