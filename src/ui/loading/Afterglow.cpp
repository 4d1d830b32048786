/*
 * Holds a screenshot and a round cutout of it in a variable shared by the whole class, so they
 * outlive any single component. Keep fills it, Enabled lays the pictures out on the screen, and
 * EachFrame derives darkening, glow and growth from the time since the capture. Open dissolves the
 * board and fades the portrait, and Close puts both back at once. With nothing kept, Enabled and
 * EachFrame do nothing.
 */
#include "ui/loading/Afterglow.h"

#include <algorithm>
#include <optional>

#include "base/ClassWide.h"
#include "engine/GameTime.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Image.h"
#include "ui/animation/AnimationUtils.h"

DESCRIBE(Afterglow, _board, _glow, _portrait);

namespace {

constexpr const char* Dissolved = "_dissolveamount";

struct LastPicture {
    // Both are none when the client draws without a window.
    Asset<Sprite> Board;
    Asset<Sprite> Portrait;
    // The middle and the radii of the portrait, in parts of the screen.
    Vector2 Centre;
    Vector2 Reach;
    // Real time since the start, so the effect goes on from the same age in the next scene.
    double Since;
};
ClassWide<std::optional<LastPicture>> last;

Asset<Sprite> ToSprite(Picture picture) {
    return picture.IsEmpty() ? nullptr : Make<Sprite>(Make<Texture>(std::move(picture)));
}

Picture CutRound(const Picture& from, Vector2 centre, float radius) {
    const int size = static_cast<int>(2 * radius);
    if (from.IsEmpty() || size <= 0)
        return {};
    Picture round(size, size);
    for (int y = 0; y < size; y++) {
        for (int x = 0; x < size; x++) {
            const Vector2 way{static_cast<float>(x) + 0.5f - radius, static_cast<float>(y) + 0.5f - radius};
            // Where the circle reaches beyond the picture, the nearest pixel at the edge is
            // repeated.
            const int fromX = std::clamp(static_cast<int>(centre.x + way.x), 0, from.Width - 1);
            const int fromY = std::clamp(static_cast<int>(centre.y + way.y), 0, from.Height - 1);
            std::copy_n(from.At(fromX, fromY), 3, round.At(x, y));
            // Softens the rim over one pixel: with a radius of 10, a distance of 9 or less is
            // opaque, 9.5 gives 127, and 10 or more is transparent.
            round.At(x, y)[3] = static_cast<uint8_t>(255 * std::clamp(radius - way.Length(), 0.0f, 1.0f));
        }
    }
    return round;
}

}  // namespace

void Afterglow::Keep(Vector2 portrait, float radius) {
    const Vector2 screen{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    Picture board = Drawing::Screenshot();
    // The cutout must be made before the board is moved into its sprite below.
    Picture round = CutRound(board, portrait, radius);
    *last = {.Board = ToSprite(std::move(board)),
             .Portrait = ToSprite(std::move(round)),
             .Centre = {portrait.x / screen.x, portrait.y / screen.y},
             .Reach = {radius / screen.x, radius / screen.y},
             .Since = GameTime::RealSinceStart()};
}

bool Afterglow::IsKept() {
    return last->has_value();
}

void Afterglow::Forget() {
    last->reset();
}

void Afterglow::Created() {
    // Its own copy, so that the centre and the dissolving set here don't show on other images with
    // the same material.
    _board->SetMaterial(_board->Material()->Copy());
}

void Afterglow::Enabled() {
    if (!IsKept())
        return;
    const LastPicture& picture = **last;
    _board->SetSprite(picture.Board);
    _portrait->SetSprite(picture.Portrait);
    for (const Ref<Image>& part : {_glow, _portrait}) {
        // Anchors in parts of the screen, with no extra size, make the image fill exactly the
        // portrait's square.
        part->Rectangle().SetAnchors(picture.Centre - picture.Reach, picture.Centre + picture.Reach);
        part->Rectangle().SetSizeDelta({});
    }
    // In widths of the screen: its height, and the way from the portrait to the farthest corner.
    const float height = picture.Reach.x / picture.Reach.y;
    // On a screen of 1000 by 500, with the portrait in the middle and a radius of 50, the reach is
    // 0.05 by 0.1. The height is then 0.5, and the farthest corner lies about 0.56 away.
    const Vector2 farthest{std::max(picture.Centre.x, 1 - picture.Centre.x),
                           std::max(picture.Centre.y, 1 - picture.Centre.y) * height};
    _board->Material()->SetVector("_Centre", {picture.Centre.x, picture.Centre.y, height, farthest.Length()});
    // In time for this frame's picture.
    EachFrame();
}

void Afterglow::EachFrame() {
    if (!IsKept())
        return;
    constexpr Colour Dusk{0.5f, 0.46f, 0.62f};
    constexpr float SecondsToDusk = 0.3f, SecondsToGlow = 0.6f, GrowthPerSecond = 0.06f, LargestGrowth = 1.3f;
    const auto seconds = static_cast<float>(GameTime::RealSinceStart() - (*last)->Since);
    _board->SetColour(Lerp(Colour::White, Dusk, std::min(seconds / SecondsToDusk, 1.0f)));
    // Fades in over 0.6 seconds, while the sine lets the full glow swing between 0.7 and 1.
    _glow->SetAlpha(std::min(seconds / SecondsToGlow, 1.0f) * (0.85f + 0.15f * std::sin(3 * seconds)));
    // The limit of 1.3 is reached after 5 seconds.
    const float growth = std::min(1 + (GrowthPerSecond * seconds), LargestGrowth);
    _portrait->Rectangle().SetLocalScale({growth, growth, 1});
}

void Afterglow::Open() {
    constexpr float OpeningSeconds = AnimationUtils::defaultDuration;
    _opening = Tween::MaterialFloat(_board->Material(), Dissolved, 1,
                                    {.From = 0, .Seconds = OpeningSeconds, .Curve = Curve::EaseInOut});
    // Glow and portrait are gone after a third of the time, well before the board has dissolved.
    for (const Ref<Image>& part : {_glow, _portrait})
        part->CrossFadeAlpha(0, OpeningSeconds / 3);
}

void Afterglow::Close() {
    // Stopped first, or a running tween would write over the 0 set next.
    _opening.Stop();
    _board->Material()->SetFloat(Dissolved, 0);
    for (const Ref<Image>& part : {_glow, _portrait})
        part->CrossFadeAlpha(1, 0);
}
