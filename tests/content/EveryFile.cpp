/*
 * Loads the files of each asset loader's folder that carry one of its extensions, builds and
 * destroys the scenes among them, and reports the collected error lines under the running test.
 */
#include <algorithm>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/content/AssetCache.h"
#include "engine/content/AssetLoader.h"
#include "engine/content/SceneFile.h"
#include "tests/support/engine/TestClient.h"

// Any mistake in a file of `content/` becomes an error line when that file is loaded.
TEST(Content, EveryFileLoadsWithoutAnError) {
    TestClient client;
    for (const AssetLoader* loader : AssetLoader::All()) {
        std::string folder = Files::Join(Files::ContentFolder(), loader->Folder);
        for (const std::string& file : Files::List(folder)) {
            if (std::ranges::find(loader->Extensions, Files::ExtensionOf(file)) == loader->Extensions.end())
                continue;
            auto asset = AssetCache::Load(loader->Class(), Files::WithoutExtension(file.substr(folder.size() + 1)));
            EXPECT_TRUE(asset) << file;
            if (auto scene = asset.As<SceneFile>()) {
                for (SceneObject* root : scene->Build())
                    SceneObject::DestroyNow(root);
            }
            // Taken after the scene is built, so errors from building count too.
            for (const std::string& error : client.TakeErrors())
                ADD_FAILURE() << error;
            // The reference must go first, or the asset would still be in use and stay loaded.
            asset = nullptr;
            AssetCache::UnloadUnused();
        }
    }
}
