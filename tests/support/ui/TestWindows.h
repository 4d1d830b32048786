#pragma once

#include <string_view>

#include <gtest/gtest.h>

#include "engine/Scenes.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ContentSource.h"
#include "engine/content/ObjectTemplate.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/ui/TestTexts.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

// A client that shows the first menu, with the real windows, without having started everything else.
template <class Client = TestClient>
class TestWindows : public testing::Test {
protected:
    template <class... Options>
    explicit TestWindows(Options... options) : client(options...) {
        LoadTexts();
        LoadScene();
        client.Run(0.1);
    }

    // In place of the scene before, if there is one.
    void LoadScene() {
        ContentSource::AlsoLookIn("tests/gallery");
        Ref<WinManager> before = WinManager::Instance();
        Scenes::Load("Windows");
        EXPECT_TRUE(client.RunUntil([&] { return !before && WinManager::Instance(); }));
        _welcome = AssetCache::Load<ObjectTemplate>("WelcomeWin");
        ContentSource::AlsoLookIn("");
    }

    static WinManager& Manager() { return *WinManager::Instance(); }
    // Anywhere below the topmost objects of the scene.
    static Ref<SceneObject> Find(std::string_view path) { return Manager().GetCanvasTransform()->FindChild(path); }
    static Ref<SceneObject> Button(const Ref<UIPopupWindow>& popup, std::string_view name) {
        return popup->Object().FindChild("_window/Buttons")->FindChild(name);
    }

    Client client;

private:
    // Of the gallery; it stays loaded for the tests that open it.
    Asset<ObjectTemplate> _welcome;
};
