#pragma once

#include <string>
#include <vector>

#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundSource.h"

// Makes a sound group known as long as this object lives. As a source it tells the length of its clip.
//
//     MouseClickBtn:
//       components: {SoundGroupLoader: {clip: UI/Click, voices: 3}}
class SoundGroupLoader : public SoundSource {
    DESCRIBED(SoundGroupLoader, SoundSource)

protected:
    void FieldsWritten() override;
    void Created() override;
    void Destroyed() override { SoundGroup::Remove(_name); }

private:
    // Empty = that of the object.
    std::string _name;
    // Besides the first one.
    std::vector<Asset<SoundClip>> _otherClips;
    int _voices = 1;
    float _fadeInTime = 0;
    float _fadeOutTime = 0;
    bool _usesOwnFades = false;
    bool _isSpeech = false;
};
