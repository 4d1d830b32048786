/*
 * Shows the background that the current screen asks for and switches the lights. They are on while
 * the screen wants them or at least one Lit object counts for a window.
 */
#include "menu/world/MenuWorld.h"

#include "engine/draw/Light.h"
#include "engine/motion/Animator.h"
#include "menu/StateMachine.h"

DESCRIBE(MenuWorld, _spaceBgWithNoScroll, _scrollBg, _lampTown, _directionalLight, _fillLight);

void MenuWorld::Init(StateMachine& stateMachine) {
    // Takes any arguments, so that one function serves both events. It holds the state machine by
    // reference, which must therefore outlive the subscriptions.
    auto follow = [this, &stateMachine](auto&&...) {
        const ScreenLook look = stateMachine.Look();
        SetBackgroundAndLighting(look.Backdrop, look.IsLit);
    };
    stateMachine.OnStateEntered.Add(this, follow);
    stateMachine.OnSubStateChanged.Add(this, follow);
    // Catches up with the state that was entered before Init.
    follow();
}

void MenuWorld::SetBackgroundAndLighting(BackgroundType type, bool lightsEnabled) {
    _spaceBgWithNoScroll->SetActive(type == BackgroundType::Space_Background);
    _scrollBg->SetActive(type == BackgroundType::Scroll_Background);
    _isScreenLit = lightsEnabled;
    SwitchLights();
}

void MenuWorld::SetOut() {
    if (_lampTown->IsActiveAndEnabled())
        _lampTown->SetTrigger("SetOut");
}

void MenuWorld::SwitchLights() {
    const bool areOn = _isScreenLit || _litWindows > 0;
    for (const Ref<Light>& light : {_directionalLight, _fillLight}) {
        if (light)
            light->SetEnabled(areOn);
    }
}

MenuWorld::Lit::Lit() {
    // Only the first window switches the lights and only the last one switches them back, so
    // overlapping windows do not disturb each other.
    if (_world && ++_world->_litWindows == 1)
        _world->SwitchLights();
}

MenuWorld::Lit::~Lit() {
    if (_world && --_world->_litWindows == 0)
        _world->SwitchLights();
}
