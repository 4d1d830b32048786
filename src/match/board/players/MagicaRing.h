#pragma once

#include <optional>
#include <vector>

#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/input/Collider.h"

class ClipPlayer;
class TooltipTrigger3D;

// The ring of the player who goes second. Each use gives mana and costs a gem; with the last one the ring breaks.
class MagicaRing : public Component, public MouseHandler {
    DESCRIBED(MagicaRing, Component)

public:
    // Raised only while the ring is usable.
    Event<> OnPressed;

    void ToggleUsable(bool toggle, bool showGlow);
    // A hidden ring changes silently.
    void UpdateRemainingUses(int32_t count);

    void OnMouseEnter() override;
    void OnMouseExit() override;
    void OnMouseDown() override;
    void OnMouseClick() override;

private:
    void Created() override;
    void Press();
    Routine BurstGem(Ref<ParticleSystem> burst, bool breaksRing);
    void GlowTowards(float intensity);
    Routine UpdateIntensity(float target);

    Ref<MeshRenderer> Glow;
    Ref<SceneObject> RingObject;
    Ref<SceneObject> DestroyedObject;
    Ref<ClipPlayer> AnimComp;
    std::vector<Ref<SceneObject>> Gems;
    // One for each gem.
    std::vector<Ref<ParticleSystem>> GemUseFx;
    Ref<TooltipTrigger3D> TooltipTrigger;
    float GlowHoverIntensity = 4;
    float GlowHoverSpeed = 10;

    Asset<Material> _glowMaterial;
    float _glowBaseIntensity = 0;
    RoutineHandle _glowing;
    bool _usable = false;
    // When the finger came down: one that rests for long only reads the tooltip. None for the mouse, which hovers.
    std::optional<double> _touchedSince;
};
