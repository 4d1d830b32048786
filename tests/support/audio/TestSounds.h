#pragma once

#include <gtest/gtest.h>

#include "config/GameManager.h"
#include "engine/sound/SoundGroup.h"
#include "tests/support/assets/TestBundles.h"
#include "tests/support/engine/TestSound.h"

// A client whose sounds come from bundles. Add the loaders, then start the catalog.
class TestSounds : public testing::Test {
protected:
    TestSounds() {
        content.Write("sounds/Tone.wav", ToneFile(2));
        GameManager::Instance().Config = Make<GameConfiguration>();
        GameManager::Instance().Config->ContentPackData.push_back({.directory = "Common000"});
    }

    // An object that brings in a sound of 2 seconds.
    void AddLoader(const std::string& path, const std::string& sound) {
        content.Write("templates/" + path + ".yaml",
                      "Loader: {components: {SoundGroupLoader: {name: " + sound + ", clip: Tone}}}");
    }
    void Start() {
        content.Pack();
        content.StartCatalog(client);
    }

    static bool Knows(const std::string& sound) { return SoundGroup::Find(sound) != nullptr; }
    static bool Plays(const std::string& sound) { return Knows(sound) && SoundGroup::Find(sound)->IsPlaying(); }

    TestBundles content;
    TestClient client;
};
