/*
 * Draws the figure of a rank and lights a path along its stars, from the place last seen to the
 * present one. SetData brings both numbers into the range of the points and starts Animate, which
 * places the borrowed stars, sets their states and lights the path step by step. Animate and
 * Appear share one routine handle, so starting either of them ends the other.
 */
#include "social/ranks/RankedConstellation.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/SceneObject.h"
#include "engine/draw/LineRenderer.h"
#include "engine/ui/Image.h"
#include "ui/animation/AnimationUtils.h"

DESCRIBE(RankedConstellationStar, _disableStar, _enabledStar, _activeStar);

void RankedConstellationStar::SetState(StarState state) {
    _disableStar->SetActive(state == StarState::Disabled);
    _enabledStar->SetActive(state != StarState::Disabled);
    _activeStar->SetActive(state == StarState::Active);
}

DESCRIBE(RankedConstellation, _points, _trail, _trailFull, _image, _halo, _hasSerpent);

void RankedConstellation::SetData(int32_t stars, int32_t starsSeen, const Stars& starPool) {
    // Serpent stars count up towards -1: -2 becomes point 0 and -1 becomes point 1. A seen star of
    // 0 or more has no point here, so the path then stands at the present star without moving.
    if (stars < 0) {
        stars += SERPENT_STAR_COUNT;
        starsSeen = starsSeen < 0 ? starsSeen + SERPENT_STAR_COUNT : stars;
    }
    Object().SetActive(true);
    _animation.Stop();
    _animation = StartRoutine(Animate(Limit(stars), Limit(starsSeen), starPool));
}

int32_t RankedConstellation::Limit(int32_t star) const {
    if (star > LastStar())
        Log::Warning(Format("The constellation {0} has no star {1}; its last one is shown.", Name(), star));
    // Negative numbers become 0 without a warning. Clamping needs at least one point.
    return std::clamp(star, 0, LastStar());
}

Routine RankedConstellation::Animate(int32_t stars, int32_t starsSeen, Stars starPool) {
    using State = RankedConstellationStar::StarState;
    constexpr float Pause = 0.75f, SecondsPerStar = 1.5f;

    auto standAt = [&](int32_t present) {
        LightPath(static_cast<float>(present));
        for (int32_t i = 0; const auto& star : starPool) {
            star->Object().SetActive(i <= LastStar());
            star->SetState(i < present ? State::Enabled : i == present ? State::Active : State::Disabled);
            if (i <= LastStar())
                star->Transform().SetLocalPosition(Vector3(_points[static_cast<size_t>(i)], 0));
            i++;
        }
    };
    SetTrailsActive(true);
    // `_trailFull` draws the whole figure here just so that `_trail` can copy its points;
    // `standAt` then cuts it back to the seen star.
    LightPath(static_cast<float>(LastStar()));
    _trail->SetPoints(_trailFull->Points());
    standAt(starsSeen);
    co_await WaitSeconds(Pause);

    while (starsSeen != stars) {
        const int32_t next = starsSeen + (starsSeen < stars ? 1 : -1);
        co_await AnimationUtils::TweenValue(static_cast<float>(starsSeen), static_cast<float>(next), SecondsPerStar,
                                            {.easeInOut = false}, [this](float place, float) { LightPath(place); });
        AudioPlaybackManager::PlayFxSfxAudio("constellation_starpath_move", 0);
        // The sounds rise from star to star.
        AudioPlaybackManager::PlayFxSfxAudio(Format("constellation_star_{0}", std::max(starsSeen, next)), 0);
        standAt(starsSeen = next);
    }
}

void RankedConstellation::LightPath(float place) {
    const auto passed = static_cast<size_t>(place);
    std::vector<Vector3> path;
    for (size_t i = 0; i <= passed; i++)
        path.emplace_back(_points[i], 0);
    // Place 2.25 gives points 0 to 2 and one a quarter of the way to point 3. At a whole number no
    // further point is read, which keeps the last star within range.
    if (float part = place - static_cast<float>(passed); part > 0)
        path.emplace_back(_points[passed] + (_points[passed + 1] - _points[passed]) * part, 0);
    _trailFull->SetPoints(std::move(path));
}

void RankedConstellation::Appear(float seconds) {
    for (const Ref<Image>& light : {_image, _halo}) {
        light->CrossFadeAlpha(0, 0);
        light->CrossFadeAlpha(1, seconds);
    }
    SetTrailsActive(true);
    _animation.Stop();
    _animation =
        StartRoutine(AnimationUtils::TweenValue(0, static_cast<float>(LastStar()), seconds, {.easeInOut = true},
                                                [this](float place, float) { LightPath(place); }));
}

void RankedConstellation::UpdateConstelationImage(const Ranks::Tints& tints) {
    _image->SetMaterial(Ranks::Tinted(*_image->Material(), tints));
}

void RankedConstellation::SetTrailsActive(bool isActive) {
    _trail->Object().SetActive(isActive);
    _trailFull->Object().SetActive(isActive);
}

void RankedConstellation::SetTrailsAlphaOut(bool isOut) {
    // Switches the renderers and not their objects, so SetTrailsActive can run meanwhile without
    // bringing the paths back.
    _trail->SetEnabled(!isOut);
    _trailFull->SetEnabled(!isOut);
}
