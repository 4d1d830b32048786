#include "menu/navigation/MainMenuNavChangeAnimator.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "base/ClassWide.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/ui/CanvasGroup.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "ui/windows/WinManager.h"

DESCRIBE(MainMenuNavChangeAnimator, _navId, DestroyVisualsOnExit);

using Pages = std::vector<Ref<MainMenuNavChangeAnimator>>;

// Pages that were left stay as they are until the next one is there.
static Pages& PagesLeft() {
    static ClassWide<Pages> pages;
    std::erase(*pages, nullptr);
    return *pages;
}

// A fade that never begins keeps the page as it is, and the player from using it.
static constexpr float Never = 1e9f;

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
        AnimationUtils::PlaySlideInAnimation(Object(), navigation->MinorSlideDirection(), {.Immediate = true});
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

// --- Coming ---

void MainMenuNavChangeAnimator::DoShow(SlideDirection direction) {
    if (_takingOver.IsRunning())
        return;
    const bool isStillThere = std::erase(PagesLeft(), this) > 0;
    // A page that comes back on its way out goes on from there.
    const float alpha = _isHiding && Object().IsActive() ? GetComponent<CanvasGroup>()->Alpha() : 0;
    // The hide was cut short, so its end will never reset this.
    _isHiding = false;
    AnimationUtils::StopAnimations(*this);
    // A page that was still growing would stay as small as it was.
    Transform().SetLocalScale(AnimationUtils::GetDefaultScale(Object()));
    if (IsPage())
        return ShowPage(isStillThere, alpha);
    // A part of a page that is still hidden needs no movement of its own: it comes with the page.
    const Ref<SceneObject> above = Object().Parent();
    AnimationUtils::PlaySlideInAnimation(Object(), direction, {.Immediate = above && !above->IsActive()});
}

void MainMenuNavChangeAnimator::ShowPage(bool isStillThere, float alpha) {
    HidePartsLeft();
    if (isStillThere)
        return AnimationUtils::PlayFadeInAnimation(Object(), {.Immediate = true});
    if (PagesLeft().empty())
        return AnimationUtils::PlayFadeInAnimation(Object(), {.Alpha = alpha});
    Object().SetActive(true);
    // On the first activation `Init` has started the routine already.
    if (!_takingOver.IsRunning())
        _takingOver = StartRoutine(TakeOver(alpha));
}

Routine MainMenuNavChangeAnimator::TakeOver(float alpha) {
    // The first frame of a page takes long, and a fade would be over before anything is drawn.
    constexpr float HardlySeen = 0.001f;
    AnimationUtils::PlayFadeInAnimation(Object(), {.Delay = Never, .Alpha = std::max(alpha, HardlySeen)});
    co_await NextFrame();
    HidePagesLeft();
    AnimationUtils::PlayFadeInAnimation(Object(), {.Alpha = alpha});
}

// --- Going ---

void MainMenuNavChangeAnimator::DoHide(SlideDirection direction) {
    _isHiding = true;
    if (HidesWithPage())
        return;
    _takingOver.Stop();
    AnimationUtils::StopAnimations(*this);
    AnimationUtils::Options options{.Immediate = !Object().IsActive(),
                                    .CompleteCallback = Bound(this, &MainMenuNavChangeAnimator::HandleHidden)};
    if (IsPage() && !options.Immediate) {
        PagesLeft().push_back(this);
        options.Delay = Never;
    }
    if (direction == SlideDirection::NONE)
        AnimationUtils::PlayFadeOutAnimation(Object(), options);
    else
        AnimationUtils::PlaySlideOutAnimation(Object(), direction, options);
}

void MainMenuNavChangeAnimator::HidePagesLeft(const AnimationUtils::Options& options) {
    for (const auto& page : std::exchange(PagesLeft(), {})) {
        AnimationUtils::Options hide = options;
        hide.CompleteCallback = Bound(page.Get(), &MainMenuNavChangeAnimator::HandleHidden);
        AnimationUtils::PlayFadeOutAnimation(page->Object(), hide);
    }
}

// The page around this part is being hidden already, and takes the part along.
bool MainMenuNavChangeAnimator::HidesWithPage() const {
    const Ref<SceneObject> above = Object().Parent();
    const auto page = above ? above->GetComponentInParents<MainMenuNavChangeAnimator>(Inactive::Include) : nullptr;
    return page && page->IsHiding();
}

void MainMenuNavChangeAnimator::HidePartsLeft() {
    for (const auto& part : Object().GetComponentsInChildren<MainMenuNavChangeAnimator>(Inactive::Include)) {
        if (part != this && part->IsHiding())
            part->DoHide(SlideDirection::NONE);
    }
}

void MainMenuNavChangeAnimator::HandleHidden() {
    _isHiding = false;
    std::erase(PagesLeft(), this);
    HidePartsLeft();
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
