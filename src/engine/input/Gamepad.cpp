/*
 * Reads a game controller through SDL, with axes and buttons looked up by name. Each reading goes
 * through Controller(), which opens a device when there is none and refreshes its state, so
 * callers need no setup and no order of calls. The open device is the only state kept here.
 */
#include "engine/input/Gamepad.h"

#include <algorithm>
#include <cmath>

#include <SDL.h>

#include "base/Lists.h"

namespace {

// Found again when it was unplugged. Nothing is searched for until somebody asks.
SDL_GameController* Controller() {
    static SDL_GameController* controller = nullptr;
    // The first call starts SDL's controller part. If that fails, everything reads as 0 or not
    // held, and the next call tries again.
    if (!SDL_WasInit(SDL_INIT_GAMECONTROLLER) && SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0)
        return nullptr;
    // An unplugged controller keeps its handle, which must be closed before the search below can
    // run.
    if (controller && !SDL_GameControllerGetAttached(controller)) {
        SDL_GameControllerClose(controller);
        controller = nullptr;
    }
    // Ends at the first device that opens; one that is no controller or fails to open leaves null,
    // and the search goes on.
    for (int i = 0; !controller && i < SDL_NumJoysticks(); i++)
        controller = SDL_IsGameController(i) ? SDL_GameControllerOpen(i) : nullptr;
    // Brings the readings up to date without waiting for SDL's events to be handled.
    SDL_GameControllerUpdate();
    return controller;
}

bool IsHeld(SDL_GameControllerButton button) {
    SDL_GameController* controller = Controller();
    return controller && SDL_GameControllerGetButton(controller, button);
}

// Sticks never rest quite in their middle.
float ValueOf(SDL_GameControllerAxis axis) {
    constexpr float DeadZone = 0.19f;
    SDL_GameController* controller = Controller();
    float value = controller ? static_cast<float>(SDL_GameControllerGetAxis(controller, axis)) / 32767 : 0;
    // What lies beyond the dead zone is stretched to the full range, so values grow from 0 without
    // a jump: 0.5 becomes 0.31 / 0.81 = 0.38.
    float beyond = std::max(std::abs(value) - DeadZone, 0.f) / (1 - DeadZone);
    // The lowest raw value, -32768, would come out slightly beyond -1, hence the limit.
    return std::copysign(std::min(beyond, 1.f), value);
}

struct NamedAxis {
    std::string_view Name;
    SDL_GameControllerAxis Axis;
};
// IsInUse goes through this table too, so an axis added here also counts there. The cross is
// missing because SDL tells of it as buttons.
constexpr NamedAxis Axes[] = {
    {"axis_x", SDL_CONTROLLER_AXIS_LEFTX},       {"axis_y", SDL_CONTROLLER_AXIS_LEFTY},
    {"axis_4", SDL_CONTROLLER_AXIS_RIGHTX},      {"axis_5", SDL_CONTROLLER_AXIS_RIGHTY},
    {"axis_9", SDL_CONTROLLER_AXIS_TRIGGERLEFT}, {"axis_10", SDL_CONTROLLER_AXIS_TRIGGERRIGHT},
};

struct NamedButton {
    std::string_view Name;
    SDL_GameControllerButton Button;
};
constexpr NamedButton Buttons[] = {
    {"button_0", SDL_CONTROLLER_BUTTON_A},
    {"button_1", SDL_CONTROLLER_BUTTON_B},
    {"button_2", SDL_CONTROLLER_BUTTON_X},
    {"button_3", SDL_CONTROLLER_BUTTON_Y},
    {"button_4", SDL_CONTROLLER_BUTTON_LEFTSHOULDER},
    {"button_5", SDL_CONTROLLER_BUTTON_RIGHTSHOULDER},
    {"button_6", SDL_CONTROLLER_BUTTON_BACK},
    {"button_7", SDL_CONTROLLER_BUTTON_START},
    {"button_8", SDL_CONTROLLER_BUTTON_LEFTSTICK},
    {"button_9", SDL_CONTROLLER_BUTTON_RIGHTSTICK},
};

// Opposite directions held together cancel out to 0.
float CrossValue(SDL_GameControllerButton above, SDL_GameControllerButton below) {
    return static_cast<float>(IsHeld(above)) - static_cast<float>(IsHeld(below));
}

}  // namespace

float Gamepad::Axis(std::string_view name) {
    if (name == "axis_6")
        return CrossValue(SDL_CONTROLLER_BUTTON_DPAD_RIGHT, SDL_CONTROLLER_BUTTON_DPAD_LEFT);
    if (name == "axis_7")
        return CrossValue(SDL_CONTROLLER_BUTTON_DPAD_UP, SDL_CONTROLLER_BUTTON_DPAD_DOWN);
    const NamedAxis* axis = Lists::Find(Axes, name, &NamedAxis::Name);
    return axis ? ValueOf(axis->Axis) : 0;
}

bool Gamepad::IsButtonHeld(std::string_view name) {
    const NamedButton* button = Lists::Find(Buttons, name, &NamedButton::Name);
    return button && IsHeld(button->Button);
}

bool Gamepad::IsInUse() {
    // Controller() would start SDL's controller part by itself, so this asks first whether it is
    // running.
    SDL_GameController* controller = SDL_WasInit(SDL_INIT_GAMECONTROLLER) ? Controller() : nullptr;
    if (!controller)
        return false;
    // Goes through all of SDL's buttons, not just the named ones, and so covers the cross.
    for (int button = 0; button < SDL_CONTROLLER_BUTTON_MAX; button++) {
        if (SDL_GameControllerGetButton(controller, static_cast<SDL_GameControllerButton>(button)))
            return true;
    }
    return std::ranges::any_of(Axes, [](const NamedAxis& axis) { return ValueOf(axis.Axis) != 0; });
}
