/*
 * Turns signs about their z axis and fits the chains behind them, anew in each frame. A sign's
 * angle is the sum of a wind that follows from the clock and a swing that fades after the last
 * push; only the time and strength of that push are kept between frames.
 */
#include "ui/display/HangingSign.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/ui/Rectangle.h"

DESCRIBE(HangingSign, _delay);
DESCRIBE(SignChains) {}

void HangingSign::Push(double degrees) {
    _pushedAt = GameTime::ExactNow();
    _swing = degrees;
}

void HangingSign::EachFrame() {
    constexpr double Round = 2 * std::numbers::pi;
    constexpr double Sway = 0.7, SwayPeriod = 2.5, Gust = 5, Calm = 9, SwingPeriod = 0.8, Swings = 2;
    double angle = 0;
    // A cycle lasts 14 seconds. With a delay of 2, clock 19 gives 3, which is in the gust, and
    // clock 24 gives 8, which is calm. Before the delay has passed the remainder is negative and
    // no wind blows.
    const double inWind = std::fmod(GameTime::ExactNow() - _delay, Gust + Calm);
    if (inWind > 0 && inWind < Gust)
        angle = Sway * std::sin(Round * inWind / SwayPeriod) * std::sin(Round / 2 * inWind / Gust);
    const double sincePush = GameTime::ExactNow() - _pushedAt;
    // By then the swing has faded to e^-8, about 0.0003 of its strength, so the cut is not seen.
    if (sincePush < Swings)
        angle += _swing * std::exp(-4 * sincePush) * std::sin(Round * sincePush / SwingPeriod);
    // Steps of less than a pixel, because each is drawn anew.
    Transform().SetLocalEulerAngles({0, 0, static_cast<float>(std::round(10 * angle) / 10)});
}

void SignChains::EachFrame() {
    constexpr float BehindTheSign = 50, AboveTheColumn = 50;
    const Ref<Rectangle> column = Object().Parent()->GetComponent<Rectangle>();
    float lowest = column->Area().Max().y;
    for (const Ref<SceneObject>& sign : column->Object().Children()) {
        const Rectangle& rectangle = Rectangle::Of(sign->Transform());
        // The chains are a child of the column too. Counted in, they would take their own length
        // for that of a sign.
        if (sign.Get() != &Object() && sign->IsActiveSelf())
            lowest = std::min(lowest, rectangle.LocalPosition().y + rectangle.Area().y);
    }
    Rectangle::Of(*this).SetOffsets({0, lowest - column->Area().y + BehindTheSign}, {0, AboveTheColumn});
}
