#pragma once

#include <optional>

#include "menu/navigation/MainMenuNavWin.h"
#include "menu/overlay/MainMenuOverlayView.h"
#include "services/core/social/Presence.h"

ENUM(BackgroundType, int32_t, Scroll_Background, Space_Background, No_Background);

// What surrounds a screen of the menus, and how the player comes and goes. It stands in the template of the state.
struct ScreenLook {
    DESCRIBED(ScreenLook)

    BackgroundType Backdrop = BackgroundType::Space_Background;
    // Things in the world need the lights.
    bool IsLit = false;
    // Back button, title and tabs.
    MainMenuNavWin::MainMenuNavWinStyle Navigation = MainMenuNavWin::MainMenuNavWinStyle::HIDE_NONE;
    // The bars with what the player owns.
    MainMenuOverlayView::MainMenuOverlayStyle Bars = MainMenuOverlayView::MainMenuOverlayStyle::MINIMAL;
    // The same while the purchase picker lies over the screen.
    MainMenuOverlayView::MainMenuOverlayStyle BarsOfPicker = MainMenuOverlayView::MainMenuOverlayStyle::STORE;
    // What friends see of the player.
    Presence::UserPresence Status = Presence::UserPresence::online;

    // The place of the navigation that leads here.
    MainMenuNavData::Id Tab = MainMenuNavData::Id::Invalid;
    // Back and Escape leave the screen, also where the navigation shows no button for that.
    bool IsRoot = false;
    // The page of its tab that opens when Back returns to the screen. With none, Back does not go through the
    // navigation.
    std::optional<MainMenuNavData::Id> PageOnReturn;
    bool IsInDemo = true;

    // Between a flat screen and one in the world, the change happens in the dark.
    bool IsIn3d = false;
    bool AlwaysThroughBlack = false;
};
