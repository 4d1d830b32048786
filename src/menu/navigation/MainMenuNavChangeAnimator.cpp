/*
 * Shows and hides one window or page as the navigation enters and leaves the id it belongs to.
 * Init adds handlers to four events of MainMenuNavManager; they drop other ids than `_navId` and
 * pass the rest on to DoShow or DoHide, which play the animation. A hide that runs to its end
 * reaches HandleHidden, which may destroy the window. EnsureWindowGetsHidden is a second way in,
 * for callers that hold just the window.
 */
#include "menu/navigation/MainMenuNavChangeAnimator.h"

#include <utility>

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "ui/windows/WinManager.h"

DESCRIBE(MainMenuNavChangeAnimator, _navId, DestroyVisualsOnExit);

ClassWide<bool> MainMenuNavChangeAnimator::IncludeExtraLogs_;

// Asks the manager by name only if that name leads to this very object. Otherwise another window
// of the same name would be destroyed in its place.
static void DestroyWindow(SceneObject& window) {
    auto manager = WinManager::Instance();
    if (manager->GetWindow(window.Name()) == &window)
        manager->DestroyWindow(window.Name());
    else
        SceneObject::Destroy(&window);
}

// May run more than once, as Created calls it and so does an animator further up. Without a
// manager it returns before `_isInitialized` is set, so a later call can still do the work.
void MainMenuNavChangeAnimator::Init() {
    auto navigation = MainMenuNavManager::Instance();
    if (_isInitialized || !navigation)
        return;
    if (_navId == MainMenuNavData::Id::Invalid)
        return Log::Error(
            "MainMenuNavChangeAnimator.Init() called, but _navId is INVALID. Skipping initialization. " + Name(),
            Name());
    // From here on a second call returns at the top, so no handler is added twice.
    _isInitialized = true;

    navigation->OnNavEnterMajor.Add(this, &MainMenuNavChangeAnimator::HandleOnNavEnterMajor);
    navigation->OnNavEnterMinor.Add(this, &MainMenuNavChangeAnimator::HandleOnNavEnterMinor);
    navigation->OnNavExitMajor.Add(this, &MainMenuNavChangeAnimator::HandleOnNavExitMajor);
    navigation->OnNavExitMinor.Add(this, &MainMenuNavChangeAnimator::HandleOnNavExitMinor);
    // Inactive children are included, as their own Created may not have run yet, and without
    // handlers they would miss the event that is to show them. The search can also find this
    // component, hence the check.
    for (const auto& animator : Object().GetComponentsInChildren<MainMenuNavChangeAnimator>(Inactive::Include)) {
        if (animator != this)
            animator->Init();
    }

    // The manager may have entered this place before the handlers were added, and that event does
    // not come again. It is made up for here, with the direction that the manager kept.
    if (_navId == navigation->MajorNavId()) {
        LogExtra("Init() manually calling handler ENTER MAJOR. name:{0} dir:{1}", navigation->MajorSlideDirection());
        HandleOnNavEnterMajor(_navId, navigation->MajorSlideDirection());
    } else if (_navId == navigation->MinorNavId()) {
        LogExtra("Init() manually calling handler ENTER MINOR. name:{0} dir:{1}", navigation->MinorSlideDirection());
        HandleOnNavEnterMinor(_navId, navigation->MinorSlideDirection());
    }
}

void MainMenuNavChangeAnimator::LogExtra(const std::string& text, SlideDirection direction) const {
    if (*IncludeExtraLogs_)
        Log::Info(Format("MainMenuNavChangeAnimator." + text, Name(), direction));
}

// Pages of the top level never slide to a side.
void MainMenuNavChangeAnimator::HandleOnNavEnterMajor(MainMenuNavData::Id id, SlideDirection direction) {
    if (id != _navId)
        return;
    LogExtra("EnterMajor {0}:{1}", direction);
    DoShow(SlideDirection::NONE);
}

void MainMenuNavChangeAnimator::HandleOnNavEnterMinor(MainMenuNavData::Id id, SlideDirection direction) {
    if (id != _navId)
        return;
    LogExtra("EnterMinor {0}:{1}", direction);
    DoShow(direction);
}

void MainMenuNavChangeAnimator::HandleOnNavExitMajor(MainMenuNavData::Id id, SlideDirection) {
    if (id != _navId)
        return;
    LogExtra("ExitMajor {0}:{1}", SlideDirection::NONE);
    DoHide(SlideDirection::NONE);
}

void MainMenuNavChangeAnimator::HandleOnNavExitMinor(MainMenuNavData::Id id, SlideDirection direction) {
    if (id != _navId)
        return;
    LogExtra("ExitMinor {0}:{1}", direction);
    DoHide(direction);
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
    // Set before the animation starts: should an immediate hide call back at once, setting it
    // afterwards would leave the flag true on a window that is already hidden.
    _isHiding = true;
    AnimationUtils::StopAnimations(*this);
    // Fade and slide share these options, so both end in HandleHidden. A window that is inactive
    // already asks for the immediate form.
    const AnimationUtils::Options options{.Immediate = !Object().IsActive(),
                                          .CompleteCallback = Bound(this, &MainMenuNavChangeAnimator::HandleHidden)};
    if (direction == SlideDirection::NONE)
        AnimationUtils::PlayFadeOutAnimation(Object(), options);
    else
        AnimationUtils::PlaySlideOutAnimation(Object(), direction, options);
}

// The flag is cleared first, because DestroyWindow takes away the object that holds this
// component. No member may be used after that call.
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
        // Captures copies, since it runs when the animation ends and this call is long over. Here
        // `onHidden` waits for that end, unlike on the path with an animator.
        auto finish = [=] {
            if (onceHidden == OnceHidden::Destroy)
                DestroyWindow(*window);
            if (onHidden)
                onHidden();
        };
        return AnimationUtils::PlayStandardOutAnimation(*window, {.CompleteCallback = finish});
    }
    // A hide under way is left alone, with the direction and the destroy setting it began with.
    if (!animator->_isHiding) {
        // Stays set on the component, so later hides through the navigation follow it too.
        animator->DestroyVisualsOnExit = onceHidden == OnceHidden::Destroy;
        animator->DoHide(SlideDirection::NONE);
    }
    if (onHidden)
        onHidden();
}
