/*
 * Shows the uses left as gems, and reports a press while the ring is usable. A spent gem bursts in
 * a routine of its own, which also swaps the ring for its broken form after the last use. Hovering
 * drives one material property through a second routine, which is restarted whenever the goal
 * changes.
 */
#include "match/board/players/MagicaRing.h"

#include "audio/AudioPlaybackManager.h"
#include "engine/GameTime.h"
#include "engine/input/Touches.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/ParticleSystem.h"
#include "ui/controls/TooltipTrigger3D.h"
#include "ui/localisation/LocalizationManager.h"

constexpr const char* EnableAnim_ = "RingEnable";
constexpr const char* DisableAnim_ = "RingDisable";
constexpr const char* IntensityProperty = "_Tex2_Brightness";
constexpr const char* RiseAudio_ = "playmat_magicaring_rise";
constexpr const char* DropAudio_ = "playmat_magicaring_drop";
constexpr const char* GemDeathAudio_ = "playmat_magicaring_gemdeath";
constexpr const char* RingDeathAudio_ = "playmat_magicaring_ringdeath";

DESCRIBE(MagicaRing, Glow, RingObject, DestroyedObject, AnimComp, Gems, GemUseFx, TooltipTrigger, GlowHoverIntensity,
         GlowHoverSpeed);

void MagicaRing::Created() {
    _glowMaterial = Glow->OwnMaterial();
    // Read before any hover changes it, since this is the value that the glow returns to.
    _glowBaseIntensity = _glowMaterial->Float(IntensityProperty);
}

void MagicaRing::ToggleUsable(bool toggle, bool showGlow) {
    // Repeating the same state does nothing at all, so a new showGlow counts only when usability
    // changes too.
    if (std::exchange(_usable, toggle) == toggle)
        return;
    Glow->Object().SetActive(showGlow);
    if (!RingObject->IsActive())
        return;
    AnimComp->Play(toggle ? EnableAnim_ : DisableAnim_);
    AudioPlaybackManager::PlayFxSfxAudio(toggle ? RiseAudio_ : DropAudio_, 0);
}

void MagicaRing::UpdateRemainingUses(int32_t count) {
    // Gems are spent from the front. With three gems and a count of 2, used is 1: the first gem
    // bursts and the other two stay. If several go at once, only the last of them bursts and the
    // rest just vanish.
    int32_t used = static_cast<int32_t>(Gems.size()) - count;
    for (size_t i = 0; i < Gems.size(); i++) {
        auto number = static_cast<int32_t>(i) + 1;
        if (number == used && Gems[i]->IsActive())
            StartRoutine(BurstGem(GemUseFx[i], count == 0));
        Gems[i]->SetActive(number > used);
    }
    // At 0 nothing is swapped here, because the ring must stay whole until BurstGem has finished.
    if (count > 0) {
        RingObject->SetActive(true);
        DestroyedObject->SetActive(false);
    }
    TooltipTrigger->SetLocalizedMessages({Localized("ring.magica.tooltip", count)});
}

Routine MagicaRing::BurstGem(Ref<ParticleSystem> burst, bool breaksRing) {
    AudioPlaybackManager::PlayFxSfxAudio(GemDeathAudio_, 0);
    // The ring waits with its own movement, and then begins it anew.
    const bool wasMoving = AnimComp->IsPlaying();
    AnimComp->Stop();
    burst->Play();
    co_await WaitSeconds(burst->Duration());
    burst->StopEmitting();
    // Usability is read after the wait, so a change during the burst decides which clip is played.
    if (wasMoving)
        AnimComp->Play(_usable ? EnableAnim_ : DisableAnim_);
    if (!breaksRing)
        co_return;
    // The ring finishes its movement before the broken one takes its place.
    co_await WaitUntil([this] { return !AnimComp->IsPlaying(); });
    RingObject->SetActive(false);
    AudioPlaybackManager::PlayFxSfxAudio(RingDeathAudio_, 0);
    DestroyedObject->SetActive(true);
}

void MagicaRing::OnMouseEnter() {
    if (_usable)
        GlowTowards(GlowHoverIntensity);
}

void MagicaRing::OnMouseExit() {
    GlowTowards(_glowBaseIntensity);
}

void MagicaRing::OnMouseDown() {
    // A mouse presses at once, on the way down. Clearing the time of an earlier touch keeps the
    // click that follows from pressing a second time.
    _touchedSince.reset();
    if (Touches::Count() > 0)
        _touchedSince = GameTime::Now();
    else
        Press();
}

// A finger that rests on the ring until its tooltip appears only wants to read, and doesn't use the ring.
void MagicaRing::OnMouseClick() {
    if (_touchedSince && GameTime::Now() - *_touchedSince < TooltipTrigger->TooltipSettings.delaySeconds)
        Press();
}

void MagicaRing::Press() {
    if (_usable)
        OnPressed();
}

void MagicaRing::GlowTowards(float intensity) {
    // Two routines with different goals would pull the same property back and forth.
    _glowing.Stop();
    if (Object().IsActive())
        _glowing = StartRoutine(UpdateIntensity(intensity));
}

Routine MagicaRing::UpdateIntensity(float target) {
    constexpr float Unseen = 0.01f;
    for (float now = _glowMaterial->Float(IntensityProperty); std::abs(now - target) > Unseen;) {
        // Each frame closes a share of the gap that is left: at a speed of 10, a frame of 0.02
        // seconds closes a fifth. The cap at 1 keeps a long frame from overshooting.
        now = std::lerp(now, target, std::min(GameTime::Delta() * GlowHoverSpeed, 1.0f));
        _glowMaterial->SetFloat(IntensityProperty, now);
        co_await NextFrame();
    }
    _glowMaterial->SetFloat(IntensityProperty, target);
}
