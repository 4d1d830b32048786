#pragma once

#include <string>
#include <vector>

#include "engine/Asset.h"
#include "engine/Component.h"

// A number as beads in a jar.
class StatJar : public Component {
    DESCRIBED(StatJar, Component)

public:
    // `most` is the largest number of all jars. They fill one after another, in the order of `index`.
    void Show(const std::string& statistic, int32_t value, int32_t most, int index);

private:
    void Fill(float height);

    // What may be counted, such as "losses" or "agility", and the looks of each. The last is that of all others.
    std::vector<std::string> _kinds;
    std::vector<Asset<Sprite>> _beadPictures;
    std::vector<Asset<Sprite>> _topPictures;
    std::vector<Asset<Sprite>> _signPictures;
    std::vector<Colour> _signColours;
    Ref<Image> _beads;
    Ref<Image> _top;
    Ref<Image> _sign;
};
