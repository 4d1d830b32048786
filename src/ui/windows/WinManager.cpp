/*
 * Loads windows from templates by name, shows, hides and destroys them, and works out which one is
 * in front. ShowWindow() and PreloadWin() start routines that share LoadWin(), which puts the copy
 * into _wins, where later lookups by name find it. Windows with a QuorrinWindow report when they
 * are enabled or disabled; such a report, or a change of order, picks the foreground window again,
 * and the next EachFrame() tells it of its focus. Dialogs come from a pool that grows on demand,
 * and the stack of open ones decides who gets Escape and Return. OnRegistration() has to run
 * first, since it sets the canvas root.
 */
#include "ui/windows/WinManager.h"

#include <optional>

#include "base/ClassWide.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/device/Browser.h"
#include "engine/draw/Markup.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DropdownRow.h"
#include "engine/ui/Selection.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/neighbours/Tutorial.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/DrawOrder.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/UiInputController.h"

DESCRIBE(WinManager, _popupWinTemplate, _dynamicUiRoot);

namespace {

// Still fading out, and then destroyed.
ClassWide<std::vector<Ref<SceneObject>>> leavingWindows;

// Phones have their own form of some windows. The form for all others may have an ending to its name, too.
std::string FormOf(const std::string& window) {
    // On a phone "StoreWin" is tried as "StoreWin_Mobile" and then "StoreWinMobile", elsewhere as
    // "StoreWin_Desktop" and then as "StoreWin" itself.
    const bool isPhone = PlatformUtils::IsMobileLayout();
    for (const char* form : {isPhone ? "_Mobile" : "_Desktop", isPhone ? "Mobile" : ""}) {
        if (AssetCache::Has<ObjectTemplate>(window + form))
            return window + form;
    }
    // Comes back even when no template has this name, so that LoadWin() fails on it and logs the
    // error.
    return window;
}

}  // namespace

void WinManager::OnRegistration() {
    // The scene must therefore place the dynamic root directly below the canvas root.
    _canvasRoot = _dynamicUiRoot->Parent();
    _uiInputController = GetComponent<UiInputController>();
    if (_uiInputController)
        _uiInputController->RegisterUiRoot(*_canvasRoot);
    Browser::OnNoAnswer().Add(this, [this](const std::string& address) {
        // The address is escaped, so that characters in it are not read as markup by the dialog's
        // text.
        Popup()->Show({.TitleText = Localized("error.generic.title"),
                       .BodyText = Localized("error.generic.noBrowser", Markup::Escape(address)),
                       .ConfirmBtnText = Localized("common.dialog.okay"),
                       .ClickingBackgroundTriggersHide = true});
    });
    // A gamepad stays in the window in front, which takes the selection back. Keys reach all that nothing covers.
    Selection::SetLimit([manager = Ref(this)](const SceneObject& object) {
        if (!SettingsManager::UseGamepad())
            return !UiInputController::IsCovered(object);
        // Without a foreground window everything may be selected; otherwise only what that window
        // allows.
        return !manager || !manager->_foregroundQuorrinWindow ||
               manager->_foregroundQuorrinWindow->IsGameobjectAllowedChild(object);
    });
}

void WinManager::FirstFrame() {
    Ref<SceneObject> scratch = SceneObject::Make("ScratchTransform", _canvasRoot.Get());
    ScratchTransform = &Rectangle::Of(scratch->Transform());
    // Windows of the same scene may have woken before this manager.
    for (const auto& window : SceneObject::FindAll<QuorrinWindow>()) {
        // Windows that have reported themselves already are skipped, as a second entry would count
        // them twice in VisibleQuorrinWinCount().
        if (!Lists::Contains(_visibleQuorrinWindows, window))
            OnQuorrinWinEnabled(window);
    }
}

void WinManager::EachFrame() {
    // Emptied before the call, so that a focus is announced once and a change made inside
    // OnWindowFocus() is kept for the next frame. Of several changes within one frame just the
    // last is announced.
    if (auto focused = std::exchange(_newlyFocusedQuorrinWindow, nullptr))
        focused->OnWindowFocus();
    if (_foregroundQuorrinWindow)
        _foregroundQuorrinWindow->UpdateAsFrontWindow();

    auto width = static_cast<float>(Screen::Width());
    auto height = static_cast<float>(Screen::Height());
    // The stored size starts at 0, so the first frame with a real screen size raises OnResize,
    // too.
    if (width == _lastScreenWidth && height == _lastScreenHeight)
        return;
    _lastScreenWidth = width;
    _lastScreenHeight = height;
    OnResize();
}

// --- Windows by name ---

WinManager::WindowAnswer WinManager::ShowWindow(const std::string& name, WindowAction onCompleteAction,
                                                ShowWindowOptions options) {
    // May be returned before it has a value; Show() gives it one when the window is there or could
    // not be loaded.
    WindowAnswer answer;
    StartRoutine(Show(name, std::move(onCompleteAction), options, answer));
    return answer;
}

// The name, the action and the answer are taken by value, because the routine can go on after the
// caller's own variables have ended.
Routine WinManager::Show(std::string name, WindowAction onCompleteAction, ShowWindowOptions options,
                         WindowAnswer answer) {
    // A window that is closing for good has put away what it showed, so a new one takes its place.
    if (auto leaving = GetWindow(name); leaving && Lists::Contains(*leavingWindows, leaving)) {
        // Takes the old window out of _wins, so that the lookup below no longer returns it and a
        // new copy can be loaded.
        DestroyWindow(name);
        co_await NextFrame();
    }
    // Stays until the window's owner has begun, who may want it, too.
    std::optional<LoadingScreenRequest> loadingScreen;
    if (!GetWindow(name)) {
        // This is a multiset, so two calls that load the same name have an entry each, and the
        // first to finish does not make IsWindowActive() false for the other.
        auto wanted = _windowsInProcessOfBeingLoaded.insert(name);
        // Begun here to learn whether the template is at hand already, in which case no loading
        // screen comes up. LoadWin() begins the same one and waits for it.
        const auto load = AssetCache::Begin<ObjectTemplate>(FormOf(name));
        if (!load->IsDone())
            loadingScreen.emplace(name);
        co_await LoadWin(name, {.IsForNow = true, .IsFront = options.IsFront});
        // Erasing by iterator removes this call's entry alone; erasing by name would remove those
        // of other calls as well.
        _windowsInProcessOfBeingLoaded.erase(wanted);
    }
    Ref<SceneObject> window = GetWindow(name);
    // Answers after a failed load as well, with none and false, because GoOnWhenMissing() waits
    // for it.
    answer(window, static_cast<bool>(window));
    if (!window)
        co_return;
    (options.FadeInOnly ? AnimationUtils::PlayFadeInAnimation : AnimationUtils::PlayStandardInAnimation)(*window, {});
    // A window loaded with IsFront lies directly under the canvas root. One that was there before
    // keeps its parent, and so comes to the front only among its siblings.
    if (options.IsFront)
        SetWindowAsLastSibling(*window);
    if (onCompleteAction)
        onCompleteAction(*window);
}

WinManager::WindowAnswer WinManager::PreloadWin(const std::string& name, WindowAction onCompleteAction) {
    WindowAnswer answer;
    StartRoutine(PreloadWinCoroutine(name, std::move(onCompleteAction), answer));
    return answer;
}

// A window that exists already is handed over as it is; if it is being shown, it stays so.
Routine WinManager::PreloadWinCoroutine(std::string name, WindowAction onCompleteAction, WindowAnswer answer) {
    // Callers may rely on getting their window in a later frame.
    if (GetWindow(name))
        co_await NextFrame();
    // Looked up again, since the window may have been destroyed during the frame of waiting. A
    // preload makes no entry among the windows being loaded, so IsWindowActive() stays false for
    // it.
    if (!GetWindow(name))
        co_await LoadWin(name, {});
    Ref<SceneObject> window = GetWindow(name);
    answer(window, static_cast<bool>(window));
    if (window && onCompleteAction)
        onCompleteAction(*window);
}

Routine WinManager::LoadWin(std::string name, LoadOptions options) {
    const std::string form = FormOf(name);
    auto load = AssetCache::Begin<ObjectTemplate>(form);
    co_await load;
    // The window may have been made meanwhile, by a second press of the same button or by a preload.
    if (GetWindow(name))
        co_return;
    auto original = load->Get<ObjectTemplate>();
    if (!original) {
        Log::Error("There is no window \"" + name + "\"; nothing is shown.");
        co_return;
    }
    // The holder is looked up by the plain name, not by the form, so "StoreWin_Mobile" goes into
    // "StoreWinHolder" as well.
    Ref<SceneObject> window = SceneObject::Copy(original, options.IsFront ? _canvasRoot.Get() : &GetRoot(name));
    // The form's name begins with the plain one, which is how GetWindow("StoreWin") finds
    // "StoreWin_Mobile".
    window->SetName(form);
    _wins.push_back(window);
    window->SetActive(options.IsForNow);
}

void WinManager::WhenMissing(const WindowAnswer& window, std::function<void()> action) {
    StartRoutine(GoOnWhenMissing(window, std::move(action)));
}

Routine WinManager::GoOnWhenMissing(WindowAnswer window, std::function<void()> action) {
    co_await window;
    // Tests the flag and not the window, so one that was shown and has been destroyed since does
    // not count as missing.
    if (!window.Value<1>() && action)
        action();
}

void WinManager::HideWindow(const std::string& name) {
    if (auto window = GetWindow(name))
        AnimationUtils::PlayFadeOutAnimation(*window);
}

void WinManager::HideAndDestroyWindow(const std::string& name, HideWindowOptions options) {
    auto window = GetWindow(name);
    if (!window)
        return;
    // Marked before the animation begins, so that Show() replaces the window during its way out
    // instead of using it again, and so that DestroyWindow() finds the mark to remove.
    leavingWindows->push_back(window);
    (options.HasUsualMovement ? AnimationUtils::PlayStandardOutAnimation : AnimationUtils::PlayFadeOutAnimation)(
        *window, {.CompleteCallback = [this, name] { DestroyWindow(name); }});
}

void WinManager::DestroyWindow(const std::string& name) {
    // Looked up first, because the name no longer leads to the window once it is erased from
    // _wins.
    Ref<SceneObject> window = GetWindow(name);
    std::erase(_wins, window);
    std::erase(*leavingWindows, window);
    SceneObject::Destroy(window);
}

bool WinManager::IsWindowActive(const std::string& name) const {
    // While loading, the exact name is needed; a loaded window is found by the beginning of its
    // name.
    return _windowsInProcessOfBeingLoaded.contains(name) || IsWindowVisible(name);
}

bool WinManager::IsWindowVisible(const std::string& name) const {
    // A window on its way out still counts as visible while its object is active;
    // WindowUtils::IsThere() is stricter for those with a QuorrinWindow.
    Ref<SceneObject> window = GetWindow(name);
    return window && window->IsActive();
}

Ref<SceneObject> WinManager::GetWindow(const std::string& name) const {
    // "Store" would find "StoreWin", too, and when several names fit, the one added first wins.
    // Entries that read as none are passed over.
    return Lists::FindIf(_wins, [&](const auto& window) { return window && window->Name().starts_with(name); });
}

// --- Their order ---

void WinManager::SetWindowAsFirstSibling(SceneObject& window) {
    window.SetAsFirstSibling();
    // Comes before the listeners are told, so that GetForegroundWindow() is up to date when they
    // ask.
    OrderChanged(window);
    OnOccluderChange(UiHideOnOcclude::OccluderChangeType::WindowOrderChanged);
}

void WinManager::SetWindowAsLastSibling(SceneObject& window) {
    window.SetAsLastSibling();
    OrderChanged(window);
    OnOccluderChange(UiHideOnOcclude::OccluderChangeType::WindowOrderChanged);
}

void WinManager::SetWindowSiblingIndex(SceneObject& window, int siblingIndex) {
    window.SetSiblingIndex(siblingIndex);
    OrderChanged(window);
}

void WinManager::OrderChanged(const SceneObject& window) {
    // A hidden window, or one without a QuorrinWindow, is no candidate for the foreground, so
    // moving it calls for no new choice.
    if (window.IsActive() && window.GetComponent<QuorrinWindow>())
        DetermineForegroundQuorrinWindow();
}

void WinManager::BringToFront(SceneObject& window) {
    window.SetParent(_canvasRoot.Get(), Placement::KeepWorld);
    SetWindowAsLastSibling(window);
}

void WinManager::MoveToFront(SceneObject& window) {
    window.SetParent(_canvasRoot.Get(), Placement::KeepLocal);
    SetWindowAsLastSibling(window);
}

void WinManager::OnQuorrinWinEnabled(const Ref<QuorrinWindow>& window) {
    _visibleQuorrinWindows.push_back(window);
    DetermineForegroundQuorrinWindow();
}

void WinManager::OnQuorrinWinDisabled(const Ref<QuorrinWindow>& window) {
    // A window that is being destroyed reads as none already.
    std::erase_if(_visibleQuorrinWindows, [&](const auto& visible) { return !visible || visible == window; });
    DetermineForegroundQuorrinWindow();
}

// Keeps the visible window with the highest place in the drawing order. Windows that are fading
// out do not count, so the one behind can take over before they are gone. The result is none when
// no candidate is left.
void WinManager::DetermineForegroundQuorrinWindow() {
    auto placeOf = [this](const SceneObject& window) { return DrawOrder::PlaceOf(window, _canvasRoot.Get()); };
    auto liesOnCanvas = [this](const SceneObject& window) { return _canvasRoot && window.IsOrLiesUnder(*_canvasRoot); };

    Ref<QuorrinWindow> front;
    for (const auto& window : _visibleQuorrinWindows) {
        if (!window || window->AnimState() == QuorrinWindow::AnimationState::FadeOut)
            continue;
        // Places are compared only between windows that are both on the canvas or both off it. The
        // first candidate in the list decides which; one from the other side is logged and passed
        // over.
        if (front && liesOnCanvas(front->Object()) != liesOnCanvas(window->Object())) {
            Log::Warning(
                Format("WinManager.DetermineForegroundQuorrinWindow() curWin:{0} and foregroundWin:{1} don't "
                       "have common ancestor.",
                       window->Name(), front->Name()));
            continue;
        }
        // With A behind B behind C and a list of B, C, A, B is taken first, C replaces it and A
        // changes nothing. For equal places the earlier entry stays.
        if (!front || placeOf(front->Object()) < placeOf(window->Object()))
            front = window;
    }
    // Set only on a change, so a window that stays in front gets no second focus. When no window
    // is left, this also drops a focus that was still waiting.
    if (front != _foregroundQuorrinWindow)
        _newlyFocusedQuorrinWindow = front;
    _foregroundQuorrinWindow = front;
}

void WinManager::OnOccluderChange(UiHideOnOcclude::OccluderChangeType change) {
    // Goes through a copy, because a listener may register or sign off while it is told, which
    // would upset a loop over the member itself.
    for (const auto& listener : std::vector(_hideOnOccludeArray)) {
        if (listener)
            listener->OnOccluderChange(change);
    }
}

// --- Dialogs ---

Ref<UIPopupWindow> WinManager::Popup() {
    // On the stack before it is shown, so PopupCount() includes it at once and another call of
    // Popup() gets a different dialog.
    _popupStack.push_back(TakeFreePopup());
    // A free dialog may be older than those that are open, and would lie behind them.
    _popupStack.back()->Object().SetAsLastSibling();
    return _popupStack.back();
}

// Those that were made after the free one stay in sight, behind it.
Ref<UIPopupWindow> WinManager::TakeFreePopup() {
    // With A, B and C in the pool and A and C open, A is hidden, B is returned and C is never
    // reached.
    for (const auto& popup : _popupPool) {
        if (!Lists::Contains(_popupStack, popup))
            return popup;
        popup->ToggleVisuals(false);
    }
    // Reached when the pool is empty or all of its dialogs are open. The copy gets the template's
    // parent, so that the dialogs are siblings and can be ordered among themselves.
    const SceneObject& original = _popupWinTemplate->Object();
    Ref<SceneObject> copy = SceneObject::Copy(original, original.Parent().Get());
    _popupPool.push_back(copy->GetComponent<UIPopupWindow>());
    return _popupPool.back();
}

void WinManager::OnPopupClose(const Ref<UIPopupWindow>& popup) {
    // Noted before the erase, which changes the top. With A below B, closing B brings A back into
    // sight, while closing A leaves B as it is.
    bool wasOnTop = !_popupStack.empty() && _popupStack.back() == popup;
    std::erase(_popupStack, popup);
    if (wasOnTop && !_popupStack.empty())
        _popupStack.back()->ToggleVisuals(true);
}

bool WinManager::OnEscape(const std::function<void()>& onNonCancellablePopupVisible) {
    if (_popupStack.empty())
        return false;
    // The callback runs when the dialog on top refuses to handle Escape; the key counts as used
    // all the same.
    if (!_popupStack.back()->HandleEscape() && onNonCancellablePopupVisible)
        onNonCancellablePopupVisible();
    return true;
}

void WinManager::OnReturn() const {
    if (_popupStack.empty())
        return;
    // A Ref of its own and not a reference into the stack, which can change when the dialog is
    // submitted.
    const Ref<UIPopupWindow> dialog = _popupStack.back();
    // A selected list has used Return already, and so has a toggle to which the keys have led. A slider doesn't use it.
    const Ref<SceneObject> selected = Selection::Current();
    // Idle means that Return is left to the dialog although something is selected: a slider, or a
    // toggle that was not reached by keyboard.
    const bool isIdle = selected && (selected->GetComponent<Slider>() ||
                                     (selected->GetComponent<Toggle>() && !Selection::IsByKeyboard()));
    // Its rows lie in front of all windows.
    const bool isListOpen = selected && selected->GetComponent<DropdownRow>();
    // A selected button inside the dialog keeps Return for itself. Something selected in another
    // window does not, nor does anything without a handler for submitting.
    const bool isTaken = isListOpen || (selected && !isIdle && selected->IsOrLiesUnder(dialog->Object()) &&
                                        UiEvents::Handles<::SubmitHandler>(*selected));
    // Options and other windows may lie over the dialog, which then hears nothing.
    if (!isTaken && UiInputController::Hears(*dialog, Key::Return))
        dialog->Submit();
}

bool WinManager::IsNavChangeAllowed() const {
    return _popupStack.empty() && !Tutorial::Get().IsConfirmTextboxVisible();
}

bool WinManager::IsInputElementActive() {
    Ref<SceneObject> selected = Selection::Current();
    return selected && selected->IsActive() && selected->GetComponent<TextField>();
}

// --- Shared things ---

SceneObject& WinManager::GetRoot(const std::string& name) const {
    // Only direct children of the canvas root are searched, and the name must fit exactly; without
    // a holder the window goes under the dynamic root.
    std::string holder = name + "Holder";
    for (const Ref<SceneObject>& child : _canvasRoot->Children()) {
        if (child->Name() == holder)
            return *child;
    }
    return *_dynamicUiRoot;
}

Ref<Camera> WinManager::GetUICamera() const {
    return _canvasRoot->GetComponent<Canvas>()->Camera();
}
