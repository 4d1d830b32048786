#pragma once

#include <string_view>

#include <gtest/gtest.h>

#include "engine/Scenes.h"
#include "tests/support/engine/TestClient.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

// A client that shows the start menu, with the real windows.
template <class Client = TestClient>
class TestWindows : public testing::Test {
protected:
    template <class... Options>
    explicit TestWindows(Options... options) : client(options...) {
        Scenes::Load("MainMenu");
        EXPECT_TRUE(client.RunUntil([] { return WinManager::Instance() != nullptr; }));
        client.Run(0.1);
    }

    static WinManager& Manager() { return *WinManager::Instance(); }
    // Anywhere below the topmost objects of the scene.
    static Ref<SceneObject> Find(std::string_view path) { return Manager().GetCanvasTransform()->FindChild(path); }
    static Ref<SceneObject> Button(const Ref<UIPopupWindow>& popup, std::string_view name) {
        return popup->Object().FindChild("_window/Buttons")->FindChild(name);
    }

    Client client;
};
