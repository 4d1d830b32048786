#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/sound/SoundClip.h"

// Music that goes together. It can be chosen by its name while a loader object with this component lives.
class Playlist : public Component {
    DESCRIBED(Playlist, Component)

public:
    struct Content {
        std::string Name;
        std::vector<Asset<SoundClip>> Clips;
        // From one clip to the next, in seconds.
        float CrossFadeTime = 1;

        // -1 = none. Clips are named by the last part of their path, in capitals or not.
        int Find(std::string_view clip) const;
    };

    // The youngest of that name that has clips.
    static const Content* Find(std::string_view name);

protected:
    void Created() override;
    void Destroyed() override;

private:
    std::string _name;
    std::vector<Asset<SoundClip>> _clips;
    float _crossFadeTime = 1;

    Content _content;
};
