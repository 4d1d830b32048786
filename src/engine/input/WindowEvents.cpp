/*
 * Translates SDL's events into the engine's own and controls its text input. TakeWindowEvents has
 * the window pass events to TakeEvent, which sorts them by type; keys, mouse and fingers are
 * brought into the engine's terms and go to InputEvents::Add. Written text is put into
 * DeviceState's waiting list directly, because its place among the keys matters. The letters an
 * input method is composing are remembered between events, and EndWriting sets them aside so that
 * they are not written twice.
 */
#include "engine/input/WindowEvents.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include <SDL.h>

#include "base/ClassWide.h"
#include "engine/Engine.h"
#include "engine/device/Device.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "engine/input/DeviceState.h"
#include "engine/input/InputEvents.h"

namespace {

// Keys that follow each other here and there, or a single one. By their place on the keyboard.
struct KeyRange {
    Key Start;
    SDL_Scancode First;
    SDL_Scancode Last = First;
};
// Keys of a range must follow each other in the same order in both enumerations. That is why the
// digits are split: Key has 0 before 1, SDL has it after 9.
constexpr KeyRange Ranges[] = {
    {Key::A, SDL_SCANCODE_A, SDL_SCANCODE_Z},
    {Key::Number1, SDL_SCANCODE_1, SDL_SCANCODE_9},
    {Key::Number0, SDL_SCANCODE_0},
    {Key::F1, SDL_SCANCODE_F1, SDL_SCANCODE_F12},
    {Key::Keypad1, SDL_SCANCODE_KP_1, SDL_SCANCODE_KP_9},
    {Key::Keypad0, SDL_SCANCODE_KP_0},
    {Key::Return, SDL_SCANCODE_RETURN},
    {Key::Escape, SDL_SCANCODE_ESCAPE},
    {Key::Backspace, SDL_SCANCODE_BACKSPACE},
    {Key::Tab, SDL_SCANCODE_TAB},
    {Key::Space, SDL_SCANCODE_SPACE},
    {Key::Minus, SDL_SCANCODE_MINUS},
    {Key::Equals, SDL_SCANCODE_EQUALS},
    {Key::LeftBracket, SDL_SCANCODE_LEFTBRACKET},
    {Key::RightBracket, SDL_SCANCODE_RIGHTBRACKET},
    {Key::Backslash, SDL_SCANCODE_BACKSLASH},
    {Key::Semicolon, SDL_SCANCODE_SEMICOLON},
    {Key::Quote, SDL_SCANCODE_APOSTROPHE},
    {Key::Backquote, SDL_SCANCODE_GRAVE},
    {Key::Comma, SDL_SCANCODE_COMMA},
    {Key::Period, SDL_SCANCODE_PERIOD},
    {Key::Slash, SDL_SCANCODE_SLASH},
    {Key::CapsLock, SDL_SCANCODE_CAPSLOCK},
    {Key::Insert, SDL_SCANCODE_INSERT},
    {Key::Delete, SDL_SCANCODE_DELETE},
    {Key::Home, SDL_SCANCODE_HOME},
    {Key::End, SDL_SCANCODE_END},
    {Key::PageUp, SDL_SCANCODE_PAGEUP},
    {Key::PageDown, SDL_SCANCODE_PAGEDOWN},
    {Key::Left, SDL_SCANCODE_LEFT},
    {Key::Right, SDL_SCANCODE_RIGHT},
    {Key::Up, SDL_SCANCODE_UP},
    {Key::Down, SDL_SCANCODE_DOWN},
    {Key::LeftShift, SDL_SCANCODE_LSHIFT},
    {Key::RightShift, SDL_SCANCODE_RSHIFT},
    {Key::LeftControl, SDL_SCANCODE_LCTRL},
    {Key::RightControl, SDL_SCANCODE_RCTRL},
    {Key::LeftAlt, SDL_SCANCODE_LALT},
    {Key::RightAlt, SDL_SCANCODE_RALT},
    {Key::LeftCommand, SDL_SCANCODE_LGUI},
    {Key::RightCommand, SDL_SCANCODE_RGUI},
    {Key::KeypadEnter, SDL_SCANCODE_KP_ENTER},
    {Key::KeypadPlus, SDL_SCANCODE_KP_PLUS},
    {Key::KeypadMinus, SDL_SCANCODE_KP_MINUS},
    {Key::KeypadMultiply, SDL_SCANCODE_KP_MULTIPLY},
    {Key::KeypadDivide, SDL_SCANCODE_KP_DIVIDE},
    {Key::KeypadPeriod, SDL_SCANCODE_KP_PERIOD},
    {Key::PrintScreen, SDL_SCANCODE_PRINTSCREEN},
    {Key::Pause, SDL_SCANCODE_PAUSE},
    {Key::Menu, SDL_SCANCODE_APPLICATION},
};

Key Offset(Key start, int steps) {
    return static_cast<Key>(static_cast<int>(start) + steps);
}

// The player's settings may have moved keys without a letter, such as Escape or Control to the one for capitals.
SDL_Scancode PlaceOf(const SDL_Keysym& key) {
    switch (key.sym) {
        // The keysyms of these five are plain characters without the mask, so each needs a case of
        // its own.
        case SDLK_RETURN:
            return SDL_SCANCODE_RETURN;
        case SDLK_ESCAPE:
            return SDL_SCANCODE_ESCAPE;
        case SDLK_BACKSPACE:
            return SDL_SCANCODE_BACKSPACE;
        case SDLK_TAB:
            return SDL_SCANCODE_TAB;
        case SDLK_DELETE:
            return SDL_SCANCODE_DELETE;
        default:
            break;
    }
    // Dead accents have the mask alone.
    const bool namesPlace = key.sym & SDLK_SCANCODE_MASK && key.sym != SDLK_SCANCODE_MASK;
    // With the mask taken off, the rest of the keysym is a scancode: SDLK_LCTRL becomes
    // SDL_SCANCODE_LCTRL, wherever the key lies. Digits and punctuation have no mask and go by
    // their physical place.
    return namesPlace ? static_cast<SDL_Scancode>(key.sym & ~SDLK_SCANCODE_MASK) : key.scancode;
}

Key KeyOf(const SDL_Keysym& key) {
    // The keysym is the letter itself: on a French keyboard the key at the place of the English Q
    // gives SDLK_a, and so Key::A.
    if (key.sym >= SDLK_a && key.sym <= SDLK_z)
        return Offset(Key::A, key.sym - SDLK_a);
    const SDL_Scancode place = PlaceOf(key);
    for (const KeyRange& range : Ranges) {
        // The distance from the start of the range carries over: F5 lies 4 after F1 in SDL, so it
        // becomes Key::F1 plus 4, which is Key::F5.
        if (place >= range.First && place <= range.Last)
            return Offset(range.Start, place - range.First);
    }
    return Key::None;
}

// The system counts from the upper left, and not always in pixels.
Vector2 ToPixels(Uint32 windowId, int x, int y) {
    int width = 0, height = 0;
    if (SDL_Window* window = SDL_GetWindowFromID(windowId))
        SDL_GetWindowSize(window, &width, &height);
    // A window that is gone or has no area gives 0, 0 instead of a division by zero.
    if (width <= 0 || height <= 0)
        return {};
    // In a window of 800 by 600 units with 1600 by 1200 pixels, the point 200, 150 has the shares
    // 0.25 and 0.25. With y turned over they are 0.25 and 0.75, which makes 400, 900 in pixels.
    Vector2 share{static_cast<float>(x) / static_cast<float>(width),
                  static_cast<float>(y) / static_cast<float>(height)};
    return Vector2{share.x, 1 - share.y}.ScaledBy(Window::Size());
}

// Fingers get small numbers, the first free one each.
int FingerOf(SDL_FingerID id, bool isLifted) {
    // The index in this list is the finger's number. The list never shrinks; a lifted finger
    // leaves Free in its place. With the ids 7 and 9 down as 0 and 1, lifting 7 and putting down
    // 12 gives 12 the number 0.
    static std::vector<SDL_FingerID> fingers;
    constexpr SDL_FingerID Free = -1;
    auto place = std::find(fingers.begin(), fingers.end(), id);
    if (place == fingers.end())
        place = std::find(fingers.begin(), fingers.end(), Free);
    if (place == fingers.end())
        place = fingers.insert(place, id);
    *place = isLifted ? Free : id;
    // The event that lifts a finger still gets its old number, since only the entry was freed.
    return static_cast<int>(place - fingers.begin());
}

void TakeWindowEvent(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            // New windows expect text. A field that has the focus begins again by itself.
            SDL_StopTextInput();
            return InputEvents::SetFocus(true);
        case SDL_WINDOWEVENT_FOCUS_LOST:
            return InputEvents::SetFocus(false);
        case SDL_WINDOWEVENT_LEAVE:
            return InputEvents::Add({.Kind = InputKind::MouseLeft});
        case SDL_WINDOWEVENT_MINIMIZED:
            return Engine::SetPaused(true);
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_MAXIMIZED:
            return Engine::SetPaused(false);
        default:
            break;
    }
}

// A client that was started as on a phone: there the left button is a finger, and nothing hovers.
void TakeMouseAsFinger(InputKind kind, Vector2 position, int button) {
    // Must not be -1, which FingerOf keeps for free places.
    constexpr SDL_FingerID Finger = -2;
    static bool isDown = false;
    // A movement without a press is no touch, and neither is a release whose press was not taken.
    if (button != SDL_BUTTON_LEFT || (kind != InputKind::MouseDown && !isDown))
        return;
    // Has to be set before the event is built, because both the freeing of the number and the
    // phase depend on it.
    isDown = kind != InputKind::MouseUp;
    InputEvents::Add({.Kind = InputKind::TouchChanged,
                      .Position = position,
                      .Finger = FingerOf(Finger, !isDown),
                      .Phase = kind == InputKind::MouseDown ? TouchPhase::Began
                               : isDown                     ? TouchPhase::Moved
                                                            : TouchPhase::Ended});
}

// A template, because SDL's motion and button events are different types that share the fields
// used here. A motion names no button; the default lets it pass the range check and the one in
// TakeMouseAsFinger.
template <class MouseEvent>
void TakeMouse(InputKind kind, const MouseEvent& event, int button = SDL_BUTTON_LEFT) {
    // In SDL's order, where left is 1, middle 2, right 3 and X1 4, so that the right button finds
    // MouseButton::Right at index 3 - 1 = 2.
    constexpr MouseButton Buttons[] = {MouseButton::Left, MouseButton::Middle, MouseButton::Right, MouseButton::Fourth};
    // The system tells each touch twice: as itself, and as a mouse.
    if ((event.which == SDL_TOUCH_MOUSEID && !DeviceState::The->TouchesAreMouse) || button < SDL_BUTTON_LEFT ||
        button > SDL_BUTTON_X1)
        return;
    const Vector2 position = ToPixels(event.windowID, event.x, event.y);
    if (Device::Platform() == PlatformKind::Mobile)
        return TakeMouseAsFinger(kind, position, button);
    InputEvents::Add({.Kind = kind, .Position = position, .Button = Buttons[button - SDL_BUTTON_LEFT]});
}

void TakeTouch(const SDL_TouchFingerEvent& event, TouchPhase phase) {
    // A finger that is already down goes on as a touch.
    if (DeviceState::The->TouchesAreMouse && phase == TouchPhase::Began)
        return;
    // SDL gives the place of a finger as shares of the window from 0 to 1, counted from the upper
    // left, so only y is turned over before scaling.
    InputEvents::Add({.Kind = InputKind::TouchChanged,
                      .Position = Vector2{event.x, 1 - event.y}.ScaledBy(Window::Size()),
                      .Finger = FingerOf(event.fingerId, phase == TouchPhase::Ended),
                      .Phase = phase});
}

// What an input method composed last, such as a Korean syllable, until it hands that in.
ClassWide<std::string> composed;
// The same once the player has left the text, which keeps those letters by itself.
ClassWide<std::string> settled;

void TakeKey(const SDL_KeyboardEvent& event) {
    // A new key press ends the wait for letters that come late, or the same letters typed anew
    // would be dropped by TakeWritten.
    if (event.type == SDL_KEYDOWN)
        settled->clear();
    InputEvents::Add({.Kind = event.type == SDL_KEYDOWN ? InputKind::KeyDown : InputKind::KeyUp,
                      .Key = KeyOf(event.keysym),
                      .IsRepeat = event.repeat != 0});
}

void TakeComposed(const char* text) {
    // An empty text leaves composed as it is, because TakeWritten may still have to compare the
    // last letters with what is handed in.
    if (*text) {
        *composed = text;
        settled->clear();
    }
    InputEvents::Add({.Kind = InputKind::Composed, .Text = text});
}

// Text equal to settled was already kept by the field that the player left, so it is dropped. That
// happens once at most for each, as the comparison empties settled whatever it finds.
void TakeWritten(const char* text) {
    // The next text has the focus by now.
    if (std::exchange(*settled, {}) == text)
        return;
    std::vector<InputEvent>& waiting = DeviceState::The->Waiting;
    auto place = waiting.end();
    // A space or Return makes an input method hand in its letters. SDL tells of the key first.
    if (*composed == text) {
        composed->clear();
        // The text goes in before the first key press that waits, so a Return that ended a
        // syllable acts after the syllable is written. When no press waits, find gives the end and
        // the text is appended as usual.
        place = std::ranges::find(waiting, InputKind::KeyDown, &InputEvent::Kind);
    }
    waiting.insert(place, {.Kind = InputKind::Written, .Text = text});
}

void TakeEvent(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            return Engine::Quit();
        case SDL_APP_LOWMEMORY:
            return Engine::ReportLowMemory();
        case SDL_WINDOWEVENT:
            return TakeWindowEvent(event.window);
        case SDL_MOUSEMOTION:
            return TakeMouse(InputKind::MouseMoved, event.motion);
        case SDL_MOUSEBUTTONDOWN:
            return TakeMouse(InputKind::MouseDown, event.button, event.button.button);
        case SDL_MOUSEBUTTONUP:
            return TakeMouse(InputKind::MouseUp, event.button, event.button.button);
        case SDL_MOUSEWHEEL:
            // Position carries the turn of the wheel here and no place on the screen, with the
            // fractions of a notch that smooth wheels give.
            return InputEvents::Add(
                {.Kind = InputKind::Wheel, .Position = {event.wheel.preciseX, event.wheel.preciseY}});
        case SDL_FINGERDOWN:
            return TakeTouch(event.tfinger, TouchPhase::Began);
        case SDL_FINGERMOTION:
            return TakeTouch(event.tfinger, TouchPhase::Moved);
        case SDL_FINGERUP:
            return TakeTouch(event.tfinger, TouchPhase::Ended);
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            return TakeKey(event.key);
        case SDL_TEXTINPUT:
            return TakeWritten(event.text.text);
        case SDL_TEXTEDITING:
            return TakeComposed(event.edit.text);
        case SDL_TEXTEDITING_EXT:
            // The receiver owns the text of this kind and has to free it, but not before
            // TakeComposed has read it.
            TakeComposed(event.editExt.text);
            return SDL_free(event.editExt.text);
        default:
            break;
    }
}

}  // namespace

void TakeWindowEvents() {
    Window::TakeEvents(&TakeEvent);
}

void InputEvents::BeginWriting(const Rect& where) {
    if (!Window::IsOpen())
        return;
    // The rectangle comes in pixels from the lower left, while SDL wants window units from the
    // upper left. With 2 pixels to a unit, a window 1200 pixels high and a field from y 100 to
    // 160, SDL gets the y (1200 - 160) / 2 = 520 and the height 30.
    const float pixels = Window::PixelsPerUnit();
    SDL_Rect area{static_cast<int>(where.x / pixels), static_cast<int>((Window::Size().y - where.Max().y) / pixels),
                  static_cast<int>(where.width / pixels), static_cast<int>(where.height / pixels)};
    // Set on each call, so that the input method can follow a field that moves; text input itself
    // is started only when it is off.
    SDL_SetTextInputRect(&area);
    if (!SDL_IsTextInputActive())
        SDL_StartTextInput();
}

// Letters still being composed move to settled before SDL stops, since the input method may then
// hand them in as written text, which TakeWritten has to recognise.
void InputEvents::EndWriting() {
    *settled = std::exchange(*composed, {});
    if (Window::IsOpen())
        SDL_StopTextInput();
}
