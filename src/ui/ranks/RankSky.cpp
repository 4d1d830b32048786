/*
 * Builds a constellation from copies of one star and one line, then lets it grow in. Show sends
 * the old figures away, places the new ones and hands over to Light, which also runs by itself
 * whenever the component is enabled.
 */
#include "ui/ranks/RankSky.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Rectangle.h"
#include "ui/ranks/RankStars.h"

DESCRIBE(RankSky, _star, _line, _isHeard);

static constexpr float GoingOutSeconds = 0.2f;

// The list is emptied at once, so new figures can be added while the old ones still shrink. A
// running tween is stopped first, as it would pull at the same scale.
static void GoOut(std::vector<Ref<SceneObject>>& figures) {
    for (const Ref<SceneObject>& figure : std::exchange(figures, {})) {
        Tween::StopAll(*figure);
        Tween::Scale(figure->Transform(), Vector3::Zero,
                     {.Seconds = GoingOutSeconds, .OnEnd = [figure] { SceneObject::Destroy(figure.Get()); }});
    }
}

void RankSky::Show(int32_t rank) {
    if (std::exchange(_rank, rank) == rank)
        return;
    // Has to be read before GoOut empties the list. The new stars wait only if there are old ones
    // to shrink.
    const float delay = _stars.empty() ? 0 : GoingOutSeconds;
    GoOut(_stars);
    GoOut(_lines);
    auto add = [this](const Ref<SceneObject>& original, Vector2 place) {
        Ref<SceneObject> copy = SceneObject::Copy(*original, &Object());
        copy->SetActive(true);
        Rectangle::Of(copy->Transform()).SetAnchoredPosition(place);
        return copy;
    };
    constexpr float BadgeWidth = 200;
    std::vector<Vector2> places = RankStars(rank);
    // RankStars counts downwards on a badge 200 wide, so y is turned round and the place scaled:
    // at a width of 300, {40, 30} becomes {60, -45}.
    for (Vector2& place : places)
        place = Vector2{place.x, -place.y} * (Rectangle::Of(*this).Width() / BadgeWidth);
    // Joins each star to the next without closing the ring. Writing i + 1 on the left avoids the
    // unsigned wrap of size() - 1 on an empty list.
    for (size_t i = 0; i + 1 < places.size(); i++) {
        const Vector2 way = places[i + 1] - places[i];
        _lines.push_back(add(_line, (places[i] + places[i + 1]) / 2));
        Rectangle& line = Rectangle::Of(_lines.back()->Transform());
        line.SetSize({way.Length(), line.Height()});
        line.SetLocalEulerAngles({0, 0, std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>});
    }
    for (const Vector2& place : places)
        _stars.push_back(add(_star, place));
    // An inactive sky is left for Enabled to light.
    if (Object().IsActive())
        Light(delay);
}

void RankSky::Light(float delay) {
    constexpr float SecondsApart = 0.08f;
    static constexpr int Notes = 9;
    for (int i = 0; i < std::ssize(_stars); i++) {
        auto ring = [this, i] {
            if (_isHeard)
                AudioPlaybackManager::PlayFxSfxAudio(Format("constellation_star_{0}", std::min(i + 1, Notes)), 0);
        };
        ::Transform& star = _stars[i]->Transform();
        star.SetLocalScale(Vector3::Zero);
        Tween::Scale(star, Vector3::One,
                     {.Seconds = 0.2f,
                      .Delay = delay + SecondsApart * static_cast<float>(i),
                      .Curve = Curve::EaseOutBack,
                      .OnBegin = ring});
    }
    // Lines stretch lengthwise once the last star has begun: with 7 stars, that star starts at
    // 0.48 seconds and the lines at 0.56, plus the delay.
    for (const Ref<SceneObject>& line : _lines) {
        line->Transform().SetLocalScale({0, 1, 1});
        Tween::Scale(line->Transform(), Vector3::One,
                     {.Seconds = 0.3f,
                      .Delay = delay + SecondsApart * static_cast<float>(_stars.size()),
                      .Curve = Curve::EaseOut});
    }
}
