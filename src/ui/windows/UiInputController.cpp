#include "ui/windows/UiInputController.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <ranges>
#include <utility>

#include "base/ClassWide.h"
#include "base/Lists.h"
#include "engine/input/InputEvents.h"
#include "engine/input/Touches.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Selection.h"
#include "ui/input/EventTriggers.h"
#include "ui/input/GamepadInputManager.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/loading/LoadingWin.h"
#include "ui/neighbours/Tutorial.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/DrawOrder.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(UiInputController) {}

// From the oldest on.
static std::vector<UiInputController::EscHandler*> escHandlers;

UiInputController::EscHandler::EscHandler() {
    escHandlers.push_back(this);
}

UiInputController::EscHandler::~EscHandler() {
    std::erase(escHandlers, this);
}

Ref<SceneObject> UiInputController::EscHandler::EscapeFace() const {
    auto component = dynamic_cast<const Component*>(this);
    return component ? &component->Object() : nullptr;
}

// The standard dialogs, which the window manager lends and takes back.
struct UiInputController::Dialogs : EscHandler {
    explicit Dialogs(UiInputController& controller) : Controller(controller) {}

    bool HandleEscape() override {
        return WinManager::Instance()->OnEscape([this] { Controller.OnOptions(); });
    }

    Ref<SceneObject> EscapeFace() const override {
        std::vector<Ref<SceneObject>> windows = WinManager::Instance()->GetCanvasTransform()->Children();
        auto top = std::ranges::find_if(windows.rbegin(), windows.rend(), [](const auto& window) {
            return window->IsActiveSelf() && window->template GetComponent<UIPopupWindow>();
        });
        return top == windows.rend() ? nullptr : *top;
    }

    UiInputController& Controller;
};

void UiInputController::RegisterUiRoot(SceneObject& rootUi) {
    _dialogs = std::make_unique<Dialogs>(*this);
    rootUi.AddComponent<CancelEventTrigger>()->Handler = [this](UiEvent& event) { HandleOnGamepadCancel(event); };
    auto forward = [](Move move, int step) { return [=](UiEvent& event) { HandleOnGamepadMove(event, move, step); }; };
    rootUi.AddComponent<TabLeftEventTrigger>()->Handler = forward(&MenuNavigation::MoveTab, -1);
    rootUi.AddComponent<TabRightEventTrigger>()->Handler = forward(&MenuNavigation::MoveTab, 1);
    rootUi.AddComponent<PageLeftEventTrigger>()->Handler = forward(&MenuNavigation::MovePage, -1);
    rootUi.AddComponent<PageRightEventTrigger>()->Handler = forward(&MenuNavigation::MovePage, 1);
}

// --- What the player did in this frame ---

// Events that a tool of the developers has taken are no longer among those of the frame, but keys still count as down.
static bool WentDown(Key key) {
    return std::ranges::any_of(InputEvents::OfFrame(), [key](const InputEvent& event) {
        const Key meant = event.Key == Key::KeypadEnter ? Key::Return : event.Key;
        return event.Kind == InputKind::KeyDown && meant == key && !event.IsRepeat;
    });
}

static bool WasPressed(std::initializer_list<MouseButton> buttons) {
    return std::ranges::any_of(InputEvents::OfFrame(), [buttons](const InputEvent& event) {
        const bool isFinger = event.Kind == InputKind::TouchChanged && event.Phase == TouchPhase::Began;
        return (isFinger || event.Kind == InputKind::MouseDown) &&
               Lists::Contains(buttons, isFinger ? MouseButton::Left : event.Button);
    });
}

// --- What lies in front of what ---

namespace {

bool IsOnCanvas(const SceneObject* object) {
    const auto manager = WinManager::Instance();
    const Ref<SceneObject> canvas = manager ? manager->GetCanvasTransform() : nullptr;
    return object && canvas && object->IsOrLiesUnder(*canvas);
}

bool IsAsked(const UiInputController::EscHandler& handler) {
    auto component = dynamic_cast<const Component*>(&handler);
    if (component && !component->IsActiveAndEnabled())
        return false;
    Ref<SceneObject> face = handler.EscapeFace();
    return !IsOnCanvas(face.Get()) || face->IsActive();
}

// None for what is not on the canvas, or not to be seen; that lies behind all else.
std::optional<DrawOrder::Place> VisiblePlaceOf(const SceneObject* object) {
    if (!IsOnCanvas(object) || !object->IsActive())
        return std::nullopt;
    return DrawOrder::PlaceOf(*object, WinManager::Instance()->GetCanvasTransform().Get());
}

std::optional<DrawOrder::Place> PlaceOfLoadingScreen() {
    auto screen = LoadingScreenManager::IsLoadingWinAvailable() ? LoadingScreenManager::Instance() : nullptr;
    return screen && screen->IsShown() ? VisiblePlaceOf(&screen->LoadingWin()->Object()) : std::nullopt;
}

std::vector<UiInputController::EscHandler*> FromFrontToBack() {
    std::vector<std::pair<std::optional<DrawOrder::Place>, UiInputController::EscHandler*>> seen;
    for (UiInputController::EscHandler* handler : std::views::reverse(escHandlers)) {
        if (IsAsked(*handler))
            seen.emplace_back(VisiblePlaceOf(handler->EscapeFace().Get()), handler);
    }
    std::ranges::stable_sort(seen, std::greater(), [](const auto& entry) { return entry.first; });
    auto handlers = std::views::values(seen);
    return {handlers.begin(), handlers.end()};
}

bool Covers(const SceneObject& window) {
    const CanvasGroup::Sum group = CanvasGroup::Over(window);
    // A window that fades out lets the pointer through, but it still covers what lies behind it from the press that has
    // just closed it.
    return group.BlocksPointer || group.Alpha >= 1;
}

std::vector<Ref<SceneObject>> FindCoveringWindows() {
    std::vector<Ref<SceneObject>> windows;
    for (const UiInputController::EscHandler* handler : FromFrontToBack()) {
        const Ref<SceneObject> face = handler->EscapeFace();
        if (VisiblePlaceOf(face.Get()) && Covers(*face))
            windows.push_back(face);
    }
    return windows;
}

// None while nothing is held.
ClassWide<std::optional<std::vector<Ref<SceneObject>>>> windowsAtPress;

// Below a window that opens meanwhile, a held card or pack would follow the pointer, and be dropped unseen.
void LetGoBehindNewWindow() {
    if (Touches::Count() == 0 && !Mouse::IsHeld(MouseButton::Left))
        return windowsAtPress->reset();
    const std::vector<Ref<SceneObject>> windows = FindCoveringWindows();
    if (!*windowsAtPress)
        *windowsAtPress = windows;
    else if (!windows.empty() && !Lists::Contains(**windowsAtPress, windows.front()))
        InputEvents::LetGo();
}

}  // namespace

// --- The frame ---

void UiInputController::EachFrame() {
    DeselectButton();
    LetGoBehindNewWindow();
    if (GamepadInputManager::Instance().GetActionThisFrame(GamepadInput::ActionType::Options))
        OnGamepadOptions();
    if (WentDown(Key::Escape) && !Selection::HasUsedEscape()) {
        if (AskEscHandlers())
            return;
        OnOptions();
    }
    if (!WentDown(Key::Return) || WinManager::IsInputElementActive())
        return;
    // The keypad's Enter only answers dialogs.
    if (Keyboard::WentDown(Key::Return))
        OnEnter();
    // A Return that ended a line of text is used up: a dialog that has come up over it must not take it for its answer.
    if (!Selection::HasUsedReturn())
        WinManager::Instance()->OnReturn();
}

// A button that was pressed loses the selection, so that a later Return doesn't press it again. Other controls keep it.
void UiInputController::DeselectButton() {
    if (SettingsManager::UseGamepad())
        return;
    Ref<SceneObject> selected = Selection::Current();
    if (selected && selected != _lastSelectedGameObject && selected->GetComponent<Button>())
        Selection::Clear();
    _lastSelectedGameObject = Selection::Current();
}

bool UiInputController::AskEscHandlers() {
    const auto loadingScreen = PlaceOfLoadingScreen();
    for (EscHandler* handler : FromFrontToBack()) {
        // A handler that was asked before may have closed this one.
        if (std::ranges::count(escHandlers, handler) == 0 || !IsAsked(*handler))
            continue;
        // A window behind the loading screen is about to go, and no longer answers to Escape.
        if (loadingScreen && VisiblePlaceOf(handler->EscapeFace().Get()) < loadingScreen)
            return true;
        if (handler->HandleEscape())
            return true;
    }
    return loadingScreen.has_value();
}

// --- Who hears the player ---

template <class Condition>
static bool IsBehindWindow(const SceneObject& object, Condition condition) {
    const auto place = VisiblePlaceOf(&object);
    // What is hidden lies behind nothing.
    if (!place && IsOnCanvas(&object))
        return false;
    return std::ranges::any_of(escHandlers, [&](const UiInputController::EscHandler* handler) {
        const Ref<SceneObject> face = IsAsked(*handler) ? handler->EscapeFace() : nullptr;
        return VisiblePlaceOf(face.Get()) > place && !face->IsOrLiesUnder(object) && condition(*face);
    });
}

bool UiInputController::IsBehindLoadingScreen(const SceneObject& object) {
    const auto loadingScreen = PlaceOfLoadingScreen();
    return loadingScreen && VisiblePlaceOf(&object) < loadingScreen;
}

bool UiInputController::IsCovered(const SceneObject& object) {
    return IsBehindWindow(object, &Covers);
}

RoutineWait UiInputController::UntilSeen(Ref<SceneObject> object) {
    // The caller may itself keep up the loading screen while it waits, and the player cannot close what lies behind
    // that.
    auto isInSight = [](const SceneObject& window) { return !IsBehindLoadingScreen(window); };
    return WaitUntil([=] { return !object || !IsBehindWindow(*object, isInSight); });
}

static bool IsWithinHearing(const SceneObject& object) {
    return !UiInputController::IsBehindLoadingScreen(object) && !UiInputController::IsCovered(object);
}

bool UiInputController::Hears(const Component& listener, Key key) {
    return WentDown(key) && IsWithinHearing(listener.Object());
}

bool UiInputController::HearsPress(const Component& listener, std::initializer_list<MouseButton> buttons) {
    return WasPressed(buttons) && IsWithinHearing(listener.Object());
}

void UiInputController::HandleOnGamepadCancel(UiEvent& event) {
    if (!SettingsManager::UseGamepad() || event.IsUsed())
        return;
    event.Use();
    if (!WinManager::Instance()->OnEscape() && !Tutorial::Get().IsConfirmTextboxVisible())
        AskEscHandlers();
}

void UiInputController::HandleOnGamepadMove(UiEvent& event, Move move, int step) {
    if (!SettingsManager::UseGamepad() || event.IsUsed())
        return;
    event.Use();
    (MenuNavigation::Get().*move)(step);
}
