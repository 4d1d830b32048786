#pragma once

#include "engine/Singleton.h"
#include "menu/ScreenLook.h"

class Light;
class StateMachine;

// What lies behind the canvas of the menus: the backdrop and the lights, as the current screen wants them.
class MenuWorld : public Singleton<MenuWorld> {
    DESCRIBED(MenuWorld, Component)

public:
    // Keeps the lights on while it lives, for a window that shows things in the world.
    class Lit {
    public:
        Lit();
        Lit(const Lit&) = delete;
        ~Lit();

    private:
        Ref<MenuWorld> _world = Instance();
    };

    void Init(StateMachine& stateMachine);
    void SetBackgroundAndLighting(BackgroundType type, bool lightsEnabled);
    // Called when the player leaves the first page to play.
    void SetOut();

private:
    void SwitchLights();

    Ref<SceneObject> _spaceBgWithNoScroll;
    Ref<SceneObject> _scrollBg;
    Ref<Animator> _lampTown;
    Ref<Light> _directionalLight;
    Ref<Light> _fillLight;

    bool _isScreenLit = false;
    int _litWindows = 0;
};
