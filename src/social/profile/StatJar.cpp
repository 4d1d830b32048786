/*
 * Shows a number as a jar that fills up from empty, with pictures chosen by the last part of the
 * statistic's name.
 */
#include "social/profile/StatJar.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"

DESCRIBE(StatJar, _kinds, _beadPictures, _topPictures, _signPictures, _signColours, _beads, _top, _sign);

void StatJar::Show(const std::string& statistic, int32_t value, int32_t most, int index) {
    // "games_won" gives "won". Without an underscore, npos + 1 wraps to 0 and the whole name is
    // kept.
    const std::string kind = statistic.substr(statistic.rfind('_') + 1);
    // An unknown kind is found at the end, one past the last entry, and is brought back to the
    // last.
    const size_t look = std::min<size_t>(std::ranges::find(_kinds, kind) - _kinds.begin(), _kinds.size() - 1);
    _beads->SetSprite(_beadPictures.at(look));
    _top->SetSprite(_topPictures.at(look));
    _sign->SetSprite(_signPictures.at(look));
    _sign->SetColour(_signColours.at(look));

    // The curve keeps small numbers visible, and leaves room for the cork.
    const float part = most > 0 ? static_cast<float>(std::max(value, 0)) / static_cast<float>(most) : 0;
    // The largest number reaches 0.09 + 0.66 = 0.75; 1 of 100 still gets about 0.13.
    const float height = value > 0 ? 0.09f + 0.66f * std::pow(part, 0.62f) : 0;
    _top->Object().SetActive(value > 0);
    Fill(0);
    Tween::Value(*this, height, [this](float now) { Fill(now); },
                 {.Seconds = 0.6f, .Delay = 0.05f * static_cast<float>(index), .Curve = Curve::EaseOut});
}

void StatJar::Fill(float height) {
    _beads->SetFillAmount(height);
    // Keeps the top picture on the surface of the beads as they rise.
    _top->Rectangle().SetAnchoredPosition({0, height * _beads->Rectangle().Height()});
}
