#pragma once

#include <vector>

#include "base/FunctionRef.h"
#include "engine/Singleton.h"
#include "menu/hints/DoinkerArrow.h"

// Places and removes the arrows of all hints. A target has one arrow at most: a second request aims it anew.
class DoinkerArrowManager : public Singleton<DoinkerArrowManager> {
    DESCRIBED(DoinkerArrowManager, Component)

public:
    // Answers the id of the arrow's object; 0 when there is none.
    int32_t ShowArrow(DoinkerArrowTargetData target, DoinkerArrowDirection direction, bool showInvisibleArrow);
    void HideArrowByInstanceId(int32_t instanceId);
    void HideArrowsByTargetType(DoinkerArrowTargetType type);
    void HideAllArrows();

private:
    struct ArrowPool {
        Asset<ObjectTemplate> Template;
        Ref<SceneObject> Parent;
        std::vector<Ref<DoinkerArrowCommon>> Arrows = {};

        // The one that the target has, else an idle one.
        DoinkerArrowCommon& GetArrow(int32_t targetInstanceId);
        void DeactivateArrows(FunctionRef<bool(const DoinkerArrowCommon&)> isMeant);
    };

    void OnRegistration() override;
    void HideArrows(FunctionRef<bool(const DoinkerArrowCommon&)> isMeant);
    Vector3 GetDebugOffset(DoinkerArrowTargetType type, DoinkerArrowDirection direction) const;

    Asset<ObjectTemplate> _canvasArrowTemplate;
    Asset<ObjectTemplate> _boardArrowTemplate;
    // Holds the canvas arrows, and covers the screen.
    Ref<SceneObject> _canvas;

    // From a target to the tip of its arrow.
    Vector3 DEBUG_DoinkerDragCardOffset{0, -0.25f, 2.75f};
    Vector3 DEBUG_DoinkerHandInspectCardOffset{0, 0.5f, 2};
    Vector3 DEBUG_DoinkerBoardInspectRightCardOffset{-2, 0.5f, 2};
    Vector3 DEBUG_DoinkerBoardInspectLeftCardOffset{2, 0.5f, 2};
    Vector3 DEBUG_DoinkerHandCardOffset{0, -1, 2.75f};
    Vector3 DEBUG_DoinkerOpponentHealthOffset{0, 1.25f, -0.65f};
    Vector3 DEBUG_DoinkerPlayerHealthOffset{0, 1.25f, -0.65f};
    Vector3 DEBUG_DoinkerMagicaRingOffset{0, 0.25f, 0.1f};
    Vector3 DEBUG_DoinkerLaneOffset{0, 0.5f, 0};
    Vector3 DEBUG_DoinkerUnopenedPackOffset{0, 1, 2};

    ArrowPool _2dArrowPool;
    ArrowPool _3dArrowPool;
};
