#include "menu/navigation/MainMenuNavChangeAnimator.h"

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "menu/navigation/MainMenuNavData.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/windows/WinManager.h"

DESCRIBE(MainMenuNavChangeAnimator, _navId, DestroyVisualsOnExit);

static void DestroyWindow(SceneObject& window) {
    auto manager = WinManager::Instance();
    if (manager->GetWindow(window.Name()) == &window)
        manager->DestroyWindow(window.Name());
    else
        SceneObject::Destroy(&window);
}

void MainMenuNavChangeAnimator::Init() {
    using NavId = MainMenuNavData::Id;
    auto navigation = MainMenuNavManager::Instance();
    if (_isInitialized || !navigation)
        return;
    if (_navId == NavId::Invalid)
        return Log::Error(
            "MainMenuNavChangeAnimator.Init() called, but _navId is INVALID. Skipping initialization. " + Name(),
            Name());
    _isInitialized = true;

    // Windows of the top level fade where they stand.
    auto follow = [this](auto& event, void (MainMenuNavChangeAnimator::*animate)(SlideDirection), bool slides) {
        event.Add(this, [=, this](NavId id, SlideDirection direction) {
            if (id == _navId)
                (this->*animate)(slides ? direction : SlideDirection::NONE);
        });
    };
    follow(navigation->OnNavEnterMajor, &MainMenuNavChangeAnimator::DoShow, false);
    follow(navigation->OnNavEnterMinor, &MainMenuNavChangeAnimator::DoShow, true);
    follow(navigation->OnNavExitMajor, &MainMenuNavChangeAnimator::DoHide, false);
    follow(navigation->OnNavExitMinor, &MainMenuNavChangeAnimator::DoHide, true);

    for (const auto& animator : Object().GetComponentsInChildren<MainMenuNavChangeAnimator>(true)) {
        if (animator != this)
            animator->Init();
    }

    if (_navId == navigation->MajorNavId())
        DoShow(SlideDirection::NONE);
    else if (_navId == navigation->MinorNavId())
        DoShow(navigation->MinorSlideDirection());
}

void MainMenuNavChangeAnimator::DoShow(SlideDirection direction) {
    // The end of a hide that is cut short never comes.
    _isHiding = false;
    AnimationUtils::StopAnimations(*this);
    // One that was growing to its size would stay as it was.
    Transform().SetLocalScale(AnimationUtils::GetDefaultScale(Object()));
    AnimationUtils::PlaySlideInAnimation(Object(), direction);
}

void MainMenuNavChangeAnimator::DoHide(SlideDirection direction) {
    _isHiding = true;
    AnimationUtils::StopAnimations(*this);
    AnimationUtils::Options options{.Immediate = !Object().IsActive(),
                                    .CompleteCallback = Bound(this, &MainMenuNavChangeAnimator::HandleHidden)};
    if (direction == SlideDirection::NONE)
        AnimationUtils::PlayFadeOutAnimation(Object(), options);
    else
        AnimationUtils::PlaySlideOutAnimation(Object(), direction, options);
}

void MainMenuNavChangeAnimator::HandleHidden() {
    _isHiding = false;
    if (DestroyVisualsOnExit)
        DestroyWindow(Object());
}

void MainMenuNavChangeAnimator::EnsureWindowGetsHidden(const Ref<SceneObject>& window, bool destroyOnHide,
                                                       std::function<void()> onHidden) {
    if (!window)
        return;
    auto animator = window->GetComponent<MainMenuNavChangeAnimator>();
    if (!animator) {
        Log::Warning(
            Format("MainMenuNavChangeAnimator.EnsureWindowGetsHidden() failed to find MainMenuNavChangeAnimator "
                   "component windGo:{0}, going to manually hide & destroy window",
                   window->Name()));
        auto finish = [=] {
            if (destroyOnHide)
                DestroyWindow(*window);
            if (onHidden)
                onHidden();
        };
        return AnimationUtils::PlayStandardOutAnimation(*window, {.CompleteCallback = finish});
    }
    if (!animator->_isHiding) {
        animator->DestroyVisualsOnExit = destroyOnHide;
        animator->DoHide(SlideDirection::NONE);
    }
    if (onHidden)
        onHidden();
}
