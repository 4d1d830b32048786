#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/Answer.h"
#include "engine/Singleton.h"
#include "ui/windows/UiHideOnOcclude.h"

class QuorrinWindow;
class UIPopupWindow;
class UiInputController;

struct ShowWindowOptions {
    // Without the usual movement.
    bool FadeInOnly = false;
    bool IsFront = false;
};

struct HideWindowOptions {
    // Else it only fades.
    bool HasUsualMovement = false;
};

// Opens and closes all windows, by the names of their templates, and lends the standard dialog to everybody.
class WinManager : public Singleton<WinManager> {
    DESCRIBED(WinManager, Component)

public:
    using WindowAction = std::function<void(SceneObject& window)>;
    // The window, and whether there was one: it may be closed again before anybody looks.
    using WindowAnswer = Answer<Ref<SceneObject>, bool>;

    // --- Windows by name ---

    // Loads the window when it is needed for the first time. The action gets it as soon as it begins to appear. A
    // window that does not exist is a logged error: the action is not called, and the answer is none. On phones
    // "StoreWin" is "StoreWin_Mobile", if there is one.
    WindowAnswer ShowWindow(const std::string& name, WindowAction onCompleteAction = {},
                            ShowWindowOptions options = {});
    // The window is there, but hidden, until it is shown. However often it is asked for, there is one.
    WindowAnswer PreloadWin(const std::string& name, WindowAction onCompleteAction = {});
    // The same as a routine of the caller's own.
    Routine PreloadWinCoroutine(std::string name, WindowAction onCompleteAction = {}, WindowAnswer answer = {});
    // Calls back when the window could not be shown, so that whoever waits for its answer can go on without it.
    void WhenMissing(const WindowAnswer& window, std::function<void()> action);
    // A hidden window stays loaded.
    void HideWindow(const std::string& name);
    void HideAndDestroyWindow(const std::string& name, HideWindowOptions options = {});
    void DestroyWindow(const std::string& name);

    // Also true while it is being loaded.
    bool IsWindowActive(const std::string& name) const;
    bool IsWindowVisible(const std::string& name) const;
    // The first whose name begins so; none when it is not loaded.
    Ref<SceneObject> GetWindow(const std::string& name) const;
    void RegisterWin(const Ref<SceneObject>& window) { _wins.push_back(window); }

    // --- Their order ---

    void SetWindowAsFirstSibling(SceneObject& window);
    void SetWindowAsLastSibling(SceneObject& window);
    void SetWindowSiblingIndex(SceneObject& window, int siblingIndex);
    // Both put the window in front of all others. The first keeps its place on the screen, the second that in its
    // parent.
    void BringToFront(SceneObject& window);
    void MoveToFront(SceneObject& window);

    Ref<QuorrinWindow> GetForegroundWindow() const { return _foregroundQuorrinWindow; }
    int VisibleQuorrinWinCount() const { return static_cast<int>(_visibleQuorrinWindows.size()); }
    void OnQuorrinWinEnabled(const Ref<QuorrinWindow>& window);
    void OnQuorrinWinDisabled(const Ref<QuorrinWindow>& window);

    // What hides behind large windows registers here.
    void RegisterHideOnOcclude(const Ref<UiHideOnOcclude>& listener) { _hideOnOccludeArray.push_back(listener); }
    void UnRegisterHideOnOcclude(const Ref<UiHideOnOcclude>& listener) { std::erase(_hideOnOccludeArray, listener); }
    void OnOccluderChange(UiHideOnOcclude::OccluderChangeType change);

    // --- Dialogs ---

    // A free one, in front of those that are open. Show it with one of its operations.
    Ref<UIPopupWindow> Popup();
    int PopupCount() const { return static_cast<int>(_popupStack.size()); }
    // The last dialog lies on top.
    const std::vector<Ref<UIPopupWindow>>& OpenPopups() const { return _popupStack; }
    static bool IsPopupWinAvailable() { return Instance() && Instance()->_popupWinTemplate; }
    void OnPopupClose(const Ref<UIPopupWindow>& popup);
    // True when a dialog is open: then Escape is for that one only.
    bool OnEscape(const std::function<void()>& onNonCancellablePopupVisible = {});
    // Presses the main button of the dialog that is open.
    void OnReturn() const;
    // Neither a dialog nor the tutorial keeps the player where he is.
    bool IsNavChangeAllowed() const;
    // True while the player is writing.
    static bool IsInputElementActive();

    // --- Shared things ---

    // Where a window goes: into the holder of its name, if there is one.
    SceneObject& GetRoot(const std::string& name) const;
    Ref<SceneObject> GetDynamicUiRoot() const { return _dynamicUiRoot; }
    Ref<SceneObject> GetCanvasTransform() const { return _canvasRoot; }
    Ref<Camera> GetUICamera() const;
    Ref<UiInputController> GetUiInputController() const { return _uiInputController; }
    // For whoever needs a rectangle for a moment.
    Ref<Rectangle> ScratchTransform;
    Event<> OnResize;
    // Leads to the end of the season when that is why a match was refused. Set at the start of the client.
    std::function<void()> TriggerSeasonRollover;

private:
    struct LoadOptions {
        // The player waits for the window.
        bool IsForNow = false;
        bool IsFront = false;
    };

    void OnRegistration() override;
    void FirstFrame() override;
    void EachFrame() override;

    Routine Show(std::string name, WindowAction onCompleteAction, ShowWindowOptions options, WindowAnswer answer);
    Routine LoadWin(std::string name, LoadOptions options);
    static Routine GoOnWhenMissing(WindowAnswer window, std::function<void()> action);
    void DetermineForegroundQuorrinWindow();
    void OrderChanged(const SceneObject& window);
    Ref<UIPopupWindow> TakeFreePopup();

    Ref<UIPopupWindow> _popupWinTemplate;
    Ref<SceneObject> _dynamicUiRoot;

    std::vector<Ref<SceneObject>> _wins;
    std::multiset<std::string> _windowsInProcessOfBeingLoaded;
    std::vector<Ref<QuorrinWindow>> _visibleQuorrinWindows;
    Ref<QuorrinWindow> _foregroundQuorrinWindow;
    Ref<QuorrinWindow> _newlyFocusedQuorrinWindow;

    // In order of their making; they are never destroyed.
    std::vector<Ref<UIPopupWindow>> _popupPool;
    std::vector<Ref<UIPopupWindow>> _popupStack;

    std::vector<Ref<UiHideOnOcclude>> _hideOnOccludeArray;
    Ref<UiInputController> _uiInputController;
    Ref<SceneObject> _canvasRoot;
    float _lastScreenWidth = 0;
    float _lastScreenHeight = 0;
};
