/*
 * Declares an icon made for reuse: after one Initialize, Show and Clear can alternate as it enters
 * and leaves a row.
 */
#pragma once

#include <vector>

#include "audio/TimelineAudioAssetReceiptHelper.h"
#include "config/looks/CardSharedGraphics.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/motion/Director.h"

// Ties a shape to the parts that present it. Each reference may be none and is tested before use.
struct MechanicIconMeshShape {
    DESCRIBED(MechanicIconMeshShape)

    CardMechanicTypeShape Type = CardMechanicTypeShape::Circle;
    Ref<SceneObject> ShapeObject;
    Ref<MeshRenderer> ShapeRenderer;
    Ref<Director> IconFlash;
};

// One icon in a card's row of mechanics.
class MechanicIconVisual : public Component {
    DESCRIBED(MechanicIconVisual, Component)

public:
    // The row finds its icons by this value. Clear leaves it as it was, so it means nothing for an
    // icon in the cache.
    UIGameMechanicTypes MechanicType = UIGameMechanicTypes::Generic;

    CardMechanicTypeShape Type() const { return _type; }
    // To be called once, by whoever makes the icon.
    void Initialize();
    void Show(CardMechanicTypeShape shape, const Asset<Texture>& texture, UIGameMechanicTypes mechanic);
    void Clear();
    void SetPersistentFxEnabled(const CardMechanicKeywordStyle* style, bool enabled);
    bool IsPlayingFx() const;
    void TriggerMechanicIcon();
    void TriggerPowerOfFiveFx();

private:
    void Destroyed() override;
    Routine LoadPersistentFx(std::vector<ListString> paths);

    Ref<Director> _playableDirector;
    std::vector<MechanicIconMeshShape> _shapes;

    CardMechanicTypeShape _type = CardMechanicTypeShape::Circle;
    // Holds the effects that stay; none until they are asked for.
    Ref<SceneObject> _persistentFx;
    // Kept so that Clear can stop a load that is still under way.
    RoutineHandle _persistentFxRoutine;
    // Collected once in Initialize, so directors inside effects loaded later do not count as
    // playing.
    std::vector<Ref<Director>> _allPlayableDirectors;
    Ptr<TimelineAudioAssetReceiptHelper> _fxSfxHelper;
};
