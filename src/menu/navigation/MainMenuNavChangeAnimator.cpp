#include "menu/navigation/MainMenuNavChangeAnimator.h"

#include <utility>

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "menu/navigation/MainMenuNavManager.h"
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
    auto navigation = MainMenuNavManager::Instance();
    if (_isInitialized || !navigation)
        return;
    if (_navId == MainMenuNavData::Id::Invalid)
        return Log::Error(
            "MainMenuNavChangeAnimator.Init() called, but _navId is INVALID. Skipping initialization. " + Name(),
            Name());
    _isInitialized = true;

    Follow(*navigation);
    for (const auto& animator : Object().GetComponentsInChildren<MainMenuNavChangeAnimator>(Inactive::Include)) {
        if (animator != this)
            animator->Init();
    }

    if (_navId == navigation->MajorNavId())
        DoShow(SlideDirection::NONE);
    else if (_navId == navigation->MinorNavId())
        DoShow(navigation->MinorSlideDirection());
}

void MainMenuNavChangeAnimator::Follow(MainMenuNavManager& navigation) {
    // Pages of the top level never slide to a side.
    auto follow = [this](auto& event, void (MainMenuNavChangeAnimator::*animate)(SlideDirection), bool slides) {
        event.Add(this, [=, this](MainMenuNavData::Id id, SlideDirection direction) {
            if (id == _navId)
                (this->*animate)(slides ? direction : SlideDirection::NONE);
        });
    };
    follow(navigation.OnNavEnterMajor, &MainMenuNavChangeAnimator::DoShow, false);
    follow(navigation.OnNavEnterMinor, &MainMenuNavChangeAnimator::DoShow, true);
    follow(navigation.OnNavExitMajor, &MainMenuNavChangeAnimator::DoHide, false);
    follow(navigation.OnNavExitMinor, &MainMenuNavChangeAnimator::DoHide, true);
}

void MainMenuNavChangeAnimator::DoShow(SlideDirection direction) {
    // The hide was cut short, so its end will never reset this.
    _isHiding = false;
    AnimationUtils::StopAnimations(*this);
    // A page that was still growing would stay as small as it was.
    Transform().SetLocalScale(AnimationUtils::GetDefaultScale(Object()));
    AnimationUtils::PlaySlideInAnimation(Object(), direction);
}

void MainMenuNavChangeAnimator::DoHide(SlideDirection direction) {
    _isHiding = true;
    AnimationUtils::StopAnimations(*this);
    const AnimationUtils::Options options{.Immediate = !Object().IsActive(),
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

void MainMenuNavChangeAnimator::EnsureWindowGetsHidden(const Ref<SceneObject>& window, OnceHidden onceHidden,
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
            if (onceHidden == OnceHidden::Destroy)
                DestroyWindow(*window);
            if (onHidden)
                onHidden();
        };
        return AnimationUtils::PlayStandardOutAnimation(*window, {.CompleteCallback = finish});
    }
    if (!animator->_isHiding) {
        animator->DestroyVisualsOnExit = onceHidden == OnceHidden::Destroy;
        animator->DoHide(SlideDirection::NONE);
    }
    if (onHidden)
        onHidden();
}
