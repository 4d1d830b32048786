#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "base/ClassWide.h"
#include "engine/Component.h"
#include "menu/navigation/MainMenuNavData.h"
#include "ui/animation/AnimationUtils.h"

// What becomes of a window that is being hidden.
enum class OnceHidden : uint8_t { Keep, Destroy };

// On a window or page that belongs to one place of the navigation: lets it come and go with that place. It ends at
// local position 0, so offsets go on children. Pages of the top level fade. What belongs to no place has the id `Root`,
// and whoever owns it calls DoShow and DoHide.
class MainMenuNavChangeAnimator : public Component {
    DESCRIBED(MainMenuNavChangeAnimator, Component)

public:
    // For a state that is being left. Calls back at once where the window has an animator, and never without a window.
    static void EnsureWindowGetsHidden(const Ref<SceneObject>& window, OnceHidden onceHidden = OnceHidden::Keep,
                                       std::function<void()> onHidden = {});

    void DoShow(SlideDirection direction);
    void DoHide(SlideDirection direction);
    bool IsHiding() const { return _isHiding; }

    bool DestroyVisualsOnExit = false;
    // For developers: logs what brings windows in and out.
    static ClassWide<bool> IncludeExtraLogs_;

private:
    void Created() override { Init(); }
    void Init();
    void HandleOnNavEnterMajor(MainMenuNavData::Id id, SlideDirection direction);
    void HandleOnNavEnterMinor(MainMenuNavData::Id id, SlideDirection direction);
    void HandleOnNavExitMajor(MainMenuNavData::Id id, SlideDirection direction);
    void HandleOnNavExitMinor(MainMenuNavData::Id id, SlideDirection direction);
    // `text` takes the window's name and the direction.
    void LogExtra(const std::string& text, SlideDirection direction) const;
    void HandleHidden();

    MainMenuNavData::Id _navId = MainMenuNavData::Id::Invalid;

    bool _isInitialized = false;
    bool _isHiding = false;
};
