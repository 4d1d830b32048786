/*
 * Shows the playmat once it is ready, and fades a haze over the cameras in scenarios whose board
 * effect asks for it, except on mobile platforms.
 */
#include "match/sequences/start/MatchStart.h"

#include "config/GameManager.h"
#include "match/board/BoardState.h"
#include "match/board/mat/PlaymatSelector.h"
#include "match/board/mat/PostProcessAnimator.h"
#include "match/session/GameNetworkManager.h"
#include "ui/PlatformUtils.h"

Routine MatchStart::ShowPlaymat() {
    co_await WaitUntil(&PlaymatSelector::IsPlaymatReady);
    GameNetworkManager::Instance()->OnReadyToShowPlaymat();
}

void MatchStart::FadeMemoryHaze(const BoardState& board, bool isIn) {
    auto scenario = GameManager::Instance().FindScenario(board.ScenarioId());
    if (PlatformUtils::IsMobilePlatform() || !scenario ||
        scenario->GameProperties->BoardPostProcessEffect != BoardPostProcessEffect::MemoryHaze)
        return;
    // Each camera is handled by itself: one that is absent or has no animator is passed over.
    for (const char* camera : {"CameraBackground", "Camera_Main"}) {
        auto object = SceneObject::Find(camera);
        auto haze = object ? object->GetComponent<PostProcessAnimator>() : nullptr;
        if (haze && !isIn)
            haze->FadeOut();
        else if (haze && !haze->IsActive())
            haze->FadeIn();
    }
}
